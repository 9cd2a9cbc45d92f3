// Events of cups and their rounds.
#include "engine/core/Format.h"
#include "game/sdk/TolvexBrume.h"
#include "game/services/AnalyticsController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

// Only milestones have a token in the attribution account.
void AnalyticsController::TrackCupCompleteAdjust(int cupNumber) {
    constexpr int Milestones[] = {1,  2,  3,   4,   5,   8,   10,  15,  25,   30,   40,
                                  50, 80, 100, 150, 200, 300, 500, 800, 1000, 1500, 2000};
    constexpr AnalyticsProvider Attribution[] = {AnalyticsProvider::Adjust};
    if (std::ranges::binary_search(Milestones, cupNumber))
        TolvexBrume::TrackCustomEventWithContext(Format("cup_complete_{0}", cupNumber), Json(), {}, Attribution);
}

void AnalyticsController::TrackRvMeterMultiplierUsed(int multiplier, int coinsValue) {
    Json context = GetDefaultContext();
    context.Set("multiplier", multiplier);
    context.Set("coins_value", coinsValue);
    TolvexBrume::TrackCustomEventWithContext("rv_meter_multiplier_used", context, "custom", Providers);
}

}  // namespace flumeway
