// Whether a race runs on one of the three seeds that the cities were laid out for.
#pragma once

#include "game/meta/cups/skyline/SkylineCupArms.h"

namespace flumeway {

struct SkylinePinnedSeeds {
    static constexpr uint32_t Race1 = 423;
    static constexpr uint32_t Race2 = 532;
    static constexpr uint32_t Race3 = 974;
    static constexpr int RaceCount = 3;

    static bool TryGet(int raceInCup, uint32_t& seed);  // false and 0 for any other race
};

struct SkylinePinInput {
    SkylineCupArm Arm = SkylineCupArm::None;
    bool IsNormalMode = false;
    int CupNumber = 0;  // from 1, over all passes
    int RaceInCup = 0;  // from 1; 0 while the cup is locked
    bool IsAreasActive = false;
    bool IsLatched = false;
    int QualifiedRaces = 0;
    bool HasCupOneRaceSeeds = false;  // a race of the first cup was played before
};

struct SkylinePinDecision {
    bool IsReported = false;
    bool ShouldLatch = false;
    bool IsPinned = false;
    uint32_t Seed = 0;
    std::string SkipReason;  // empty where it is not reported

    static SkylinePinDecision NotReported() { return {}; }
    static SkylinePinDecision Skipped(std::string reason);
    static SkylinePinDecision Pinned(uint32_t seed, bool shouldLatch);
    bool operator==(const SkylinePinDecision&) const = default;
};

struct SkylinePinGate {
    static constexpr int CupOne = 1;
    static constexpr int FirstRace = 1;

    static SkylinePinDecision Decide(const SkylinePinInput& input);
};

}  // namespace flumeway
