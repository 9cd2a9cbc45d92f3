/*
 * Decides from plain values, without touching live game state, whether a race is left unreported,
 * skipped with a reason or pinned to a seed. Decide asks in that order, and its caller carries out
 * the latching.
 */
#include "game/meta/cups/skyline/SkylinePinGate.h"

namespace flumeway {

using namespace engine;

// Race 2 reads Seeds[1], 532; races 0 and 4 give 0. As 0 means no seed, a pinned seed must not be
// 0.
bool SkylinePinnedSeeds::TryGet(int raceInCup, uint32_t& seed) {
    constexpr uint32_t Seeds[RaceCount] = {Race1, Race2, Race3};
    seed = raceInCup >= 1 && raceInCup <= RaceCount ? Seeds[raceInCup - 1] : 0;
    return seed != 0;
}

SkylinePinDecision SkylinePinDecision::Skipped(std::string reason) {
    return {.IsReported = true, .SkipReason = std::move(reason)};
}

SkylinePinDecision SkylinePinDecision::Pinned(uint32_t seed, bool shouldLatch) {
    return {.IsReported = true,
            .ShouldLatch = shouldLatch,
            .IsPinned = true,
            .Seed = seed,
            .SkipReason = SkylineSkipReasons::None};
}

SkylinePinDecision SkylinePinGate::Decide(const SkylinePinInput& input) {
    uint32_t seed = 0;
    if (input.Arm == SkylineCupArm::None || !input.IsNormalMode || input.CupNumber != CupOne ||
        !SkylinePinnedSeeds::TryGet(input.RaceInCup, seed))
        return SkylinePinDecision::NotReported();
    // Asked before the latch, so active areas stop even a latched player.
    if (input.IsAreasActive) return SkylinePinDecision::Skipped(SkylineSkipReasons::Areas);
    if (input.IsLatched) return SkylinePinDecision::Pinned(seed, false);
    const bool isFresh = input.RaceInCup == FirstRace && input.QualifiedRaces == 0 && !input.HasCupOneRaceSeeds;
    return isFresh ? SkylinePinDecision::Pinned(seed, true)
                   : SkylinePinDecision::Skipped(SkylineSkipReasons::LateAssignment);
}

}  // namespace flumeway
