/*
 * Pure decisions of the experiment: which arm applies and which world it may use, from the values
 * passed in. The one thing stored is the latch, a flag in the player's preferences. Callers read
 * it and hand it to UseDeckWorld.
 */
#include "game/meta/cups/skyline/SkylineCupArms.h"

#include "game/foundation/data/PlayerPrefsVar.h"

namespace flumeway {

using namespace engine;

namespace {
PlayerPrefsBool Latched() { return {SkylineLatchStore::Key, false}; }
}  // namespace

SkylineCupArm SkylineCupArms::Resolve(SkylineCupForce force, bool isEnabled, bool pinnedSeedsEnabled,
                                      bool cityEnabled) {
    // A forced arm wins even if the experiment is disabled. Otherwise the remote flags count, and
    // with both set City goes before Seeds.
    if (force == SkylineCupForce::City) return SkylineCupArm::City;
    if (force == SkylineCupForce::Seeds) return SkylineCupArm::Seeds;
    if (force != SkylineCupForce::RemoteConfig || !isEnabled) return SkylineCupArm::None;
    if (cityEnabled) return SkylineCupArm::City;
    return pinnedSeedsEnabled ? SkylineCupArm::Seeds : SkylineCupArm::None;
}

const char* SkylineCupArms::ToAnalyticsName(SkylineCupArm arm) {
    if (arm == SkylineCupArm::City) return CityName;
    return arm == SkylineCupArm::Seeds ? SeedsName : nullptr;
}

bool SkylineLatchStore::IsLatched() { return Latched().Value(); }
void SkylineLatchStore::Latch() { Latched().SetValue(true); }
void SkylineLatchStore::Clear() { Latched().Clean(); }

bool SkylineWorldGate::UseCityWorld(SkylineCupArm arm, bool isPinned, std::span<const SkylineGuard> guards,
                                    std::string& skipReason) {
    // Cleared first, so a refusal for the arm or a missing pin leaves it empty; only guards give a
    // reason.
    skipReason.clear();
    if (arm != SkylineCupArm::City || !isPinned) return false;
    // With pool_size and cup_config both tripped, only the earlier in the list is named.
    const auto tripped = std::ranges::find_if(guards, &SkylineGuard::isTripped);
    if (tripped == guards.end()) return true;
    skipReason = SkylineSkipReasons::ConfigGuardPrefix + std::string(tripped->name);
    return false;
}

bool SkylineWorldGate::UseDeckWorld(SkylineCupArm arm, bool isLatched, int cupNumber, std::string_view worldId,
                                    std::string_view cupOneWorldId) {
    // Only the second cup changes its world, and only if it would have looked like the first.
    return arm == SkylineCupArm::City && isLatched && cupNumber == 2 && worldId == cupOneWorldId;
}

}  // namespace flumeway
