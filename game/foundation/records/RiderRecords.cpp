#include "game/foundation/records/RiderRecords.h"

#include "game/race/track/LevelManager.h"

namespace flumeway {

FIELDS(AirControlRemoteConfig, IsEnabled, FirstTimeAppearance, ControlActivationDelaySeconds, MaxAirYawDegreesPerSecond,
       InitialJumpHeightMultiplier)
FIELDS(CorePolishRemoteConfig, IsEnabled, FirstTimeAppearance, AirTurnMaxRollAngle, AirTurnYawRateForMaxRoll,
       AirTurnRollSmoothSpeed, AirTurnYawRateSmoothSpeed)
FIELDS(FlyGlideDiveRemoteConfig, IsEnabled, GlidingSpeed, GlidingGravity, DivingSpeed, DivingGravity)
FIELDS(VerticalDiveRemoteConfig, IsEnabled, FirstTimeAppearance, DiveSpeed)
FIELDS(VirtualJoystickRemoteConfig, isEnabled)
FIELDS(CharacterBehaviorRemoteConfig, IsEnabled, FirstTimeAppearance)

bool CorePolishRemoteConfig::IsAirTurnLeanActive() const {
    if (!IsEnabled) return false;
    const engine::Ref<LevelManager> level = LevelManager::Instance();
    return level && !level->IsSlingshotMode();
}

}  // namespace flumeway
