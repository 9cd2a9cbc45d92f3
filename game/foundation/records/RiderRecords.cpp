/*
 * Lists the rider records' members for their field tables. FlyGlideDiveRemoteConfig and
 * VirtualJoystickRemoteConfig have no FirstTimeAppearance, so none is listed for them; a new
 * member must be added here as well.
 */
#include "game/foundation/records/RiderRecords.h"

namespace flumeway {

FIELDS(AirControlRemoteConfig, IsEnabled, FirstTimeAppearance, ControlActivationDelaySeconds, MaxAirYawDegreesPerSecond,
       InitialJumpHeightMultiplier)
FIELDS(CorePolishRemoteConfig, IsEnabled, FirstTimeAppearance, AirTurnMaxRollAngle, AirTurnYawRateForMaxRoll,
       AirTurnRollSmoothSpeed, AirTurnYawRateSmoothSpeed)
FIELDS(FlyGlideDiveRemoteConfig, IsEnabled, GlidingSpeed, GlidingGravity, DivingSpeed, DivingGravity)
FIELDS(VerticalDiveRemoteConfig, IsEnabled, FirstTimeAppearance, DiveSpeed)
FIELDS(VirtualJoystickRemoteConfig, isEnabled)
FIELDS(CharacterBehaviorRemoteConfig, IsEnabled, FirstTimeAppearance)

}  // namespace flumeway
