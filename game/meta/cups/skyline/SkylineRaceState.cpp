/*
 * Fills the record of one race in two steps: Begin replaces every field, so no city value of an
 * earlier race survives, and SetCity later adds the city's outcome.
 */
#include "game/meta/cups/skyline/SkylineRaceState.h"

namespace flumeway {

using namespace engine;

void SkylineRaceState::Begin(SkylineCupArm arm, const SkylinePinDecision& decision) {
    *this = {.IsReported = decision.IsReported,
             .Arm = arm,
             .IsPinned = decision.IsPinned,
             .SkipReason = decision.SkipReason};
}

void SkylineRaceState::SetCity(bool isShown, std::string_view skipReason, int detail) {
    IsCityShown = isShown;
    Detail = detail;
    if (!isShown && !skipReason.empty()) SkipReason = skipReason;
}

}  // namespace flumeway
