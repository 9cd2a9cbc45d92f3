/*
 * Measures the rider's turn from the yaw of one physics step to the next, and eases it where the
 * configuration asks for that.
 */
#include "game/presentation/camera/AirTurn.h"

#include "engine/core/Maths.h"
#include "engine/core/Time.h"
#include "game/foundation/FeatureConfiguration.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RiderRecords.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

void AirTurn::Forget() { *this = {}; }

void AirTurn::Sample(float yaw) {
    const float dt = Time::FixedStep();
    // DeltaAngle goes the short way round: 350 to 10 degrees in 0.02 s is 20 degrees, so 1000 per
    // second. A first sample gives 0.
    float rate = _hasAirYawSample && dt > 0 ? DeltaAngle(_prevAirYaw, yaw) / dt : 0;
    _hasAirYawSample = true;
    _prevAirYaw = yaw;
    const CorePolishRemoteConfig& polish = FeatureManager::Configuration().CorePolishConfig.Config();
    if (polish.IsAirTurnLeanActive(LevelManager::HasNormalLevel())) {
        // A smoothing speed of 0 or less makes the share 0, and the eased rate stands still.
        const float share = Clamp01(1 - Exp(-Max(polish.AirTurnYawRateSmoothSpeed, 0.0f) * dt));
        rate = _smoothedAirYawRateDegPerSec += (rate - _smoothedAirYawRateDegPerSec) * share;
    }
    AirYawRateDegPerSec = rate;
}

}  // namespace flumeway
