/*
 * Turns a percentage into the factor for speed. A debug override comes first, then the remote
 * configuration, and 0 if there is no configuration.
 */
#include "game/race/flow/VelocityPercentageScale.h"

#include "engine/core/Static.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"

namespace flumeway {

namespace {
engine::Static<std::optional<int>> debugOverride;
}

std::optional<int> VelocityPercentageScale::DebugOverridePercentage() { return *debugOverride; }
void VelocityPercentageScale::SetDebugOverridePercentage(std::optional<int> percentage) { debugOverride = percentage; }

int VelocityPercentageScale::GetConfigPercentage() {
    return FeatureManager::HasConfiguration() ? FeatureManager::Configuration().SpeedCapAbTest.Config().IncreasePercentageVelocity : 0;
}
// An override of 0 still counts as one and hides the configured value; only an empty optional lets
// that through.
int VelocityPercentageScale::GetEffectivePercentage() { return debugOverride->value_or(GetConfigPercentage()); }

float VelocityPercentageScale::GetMultiplier() {
    constexpr int MIN_PERCENTAGE = -50, MAX_PERCENTAGE = 100;
    // 20 gives 1.2, while 250 is held at 100 and gives 2, and -80 is held at -50 and gives 0.5.
    return 1 + float(engine::Clamp(GetEffectivePercentage(), MIN_PERCENTAGE, MAX_PERCENTAGE)) / 100;
}

}  // namespace flumeway
