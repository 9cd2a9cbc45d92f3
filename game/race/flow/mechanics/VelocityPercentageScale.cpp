#include "game/race/flow/mechanics/VelocityPercentageScale.h"

#include "engine/core/Static.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"

namespace flumeway {

namespace {
engine::Static<std::optional<int>> _debugOverridePercentage;
}

std::optional<int> VelocityPercentageScale::DebugOverridePercentage() { return *_debugOverridePercentage; }
void VelocityPercentageScale::SetDebugOverridePercentage(std::optional<int> percentage) {
    _debugOverridePercentage = percentage;
}

int VelocityPercentageScale::GetConfigPercentage() {
    const FeatureConfiguration* const features = FeatureManager::ConfigurationOrNone();
    return features ? features->SpeedCapAbTest.Config().IncreasePercentageVelocity : 0;
}
int VelocityPercentageScale::GetEffectivePercentage() {
    return _debugOverridePercentage->value_or(GetConfigPercentage());
}

float VelocityPercentageScale::GetMultiplier() {
    constexpr int MIN_PERCENTAGE = -50, MAX_PERCENTAGE = 100, PERCENT_DIVISOR = 100;
    return 1 + float(engine::Clamp(GetEffectivePercentage(), MIN_PERCENTAGE, MAX_PERCENTAGE)) / PERCENT_DIVISOR;
}

}  // namespace flumeway
