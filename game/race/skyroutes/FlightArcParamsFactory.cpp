/*
 * Gathers the figures for foretelling a flight in layers: the defaults for the rules' launch
 * speed, then the physics step, the rider's body, the remote flying control and the feature
 * configuration. A layer whose source is absent is skipped and leaves the earlier values standing,
 * so a usable set comes back even without a rider or remote configuration. The result is returned
 * by value and does not follow later changes of its sources.
 */
#include "game/race/skyroutes/FlightArcParamsFactory.h"

#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/CameraPositionRemoteConfig.h"
#include "game/foundation/records/RiderRecords.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/flow/mechanics/VelocityPercentageScale.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/skyroutes/FlyingRouteRules.h"

namespace flumeway {

using namespace engine;

namespace {

// All four values are taken or none: without a rider or its body the defaults remain, so figures
// of a real rider never mix with default ones here.
void ApplyRig(FlightArcParams& params) {
    const Ref<CharController> rider = PlayerController::Rider();
    const Ref<CharRigidController> body = rider ? rider->charRigidController : nullptr;
    if (!body) return;
    params.forwardSpeed = body->ForwardSpeed;
    params.gravityForce = body->GravityForce;
    params.velocityLimitY = body->_velocityLimitY;
    params.flyForwardModifier = rider->flyForwardModifier;
}

void ApplyFeatures(FlightArcParams& params, const FeatureConfiguration& features) {
    // The gravity ramp and the dive speed are copied without a test; verticalDiveEnabled tells
    // whether the vertical dive is switched on.
    params.flyingGravityRamp = features.LevelGeneration.Config().flyingGravityRamp;
    params.verticalDiveEnabled = bool(features.VerticalDiveConfig);
    params.diveSpeed = features.VerticalDiveConfig.Config().DiveSpeed;
    // The yaw limit is overwritten only when its feature is on; otherwise the one from
    // CreateDefault stays.
    if (features.AirControlAbConfig)
        params.maxAirYawDegreesPerSecond = features.AirControlAbConfig.Config().MaxAirYawDegreesPerSecond;
    // Nothing but the tilt settings may follow this return, since whatever comes after is skipped
    // when the feature is off.
    if (!features.FlyGlideDiveConfig) return;
    const FlyGlideDiveRemoteConfig& tilt = features.FlyGlideDiveConfig.Config();
    params.tiltEnabled = true;
    params.tiltDivingGravity = tilt.DivingGravity;
    params.tiltDivingForwardSpeed = tilt.DivingSpeed;
    params.tiltGlidingGravity = tilt.GlidingGravity;
    params.tiltGlidingForwardSpeed = tilt.GlidingSpeed;
}

}  // namespace

FlightArcParams FlightArcParamsFactory::CreateFromRuntime(const FlyingRouteRules& rules) {
    FlightArcParams params = FlightArcParams::CreateDefault(rules.launchSpeed);
    params.fixedDeltaTime = Time::FixedStep();
    ApplyRig(params);
    const Ref<RemoteConfigsManager> remote = RemoteConfigsManager::Registered();
    // The manager can be missing, so it is tested before its configuration is read. Flag and speed
    // are set together, and the speed passes through VelocityPercentageScale, so it is not the raw
    // configured number.
    if (remote && remote->GetCameraPositionRemoteConfig().NewFlyingControlEnabled) {
        params.useFlyingSpeedOverride = true;
        params.flyingSpeedOverride =
            VelocityPercentageScale::ScaleHorizontalSpeed(remote->GetCameraPositionRemoteConfig().FlyingSpeed);
    }
    // Last of the layers, so a value set here wins over one of the same name set before.
    if (FeatureManager::HasConfiguration()) ApplyFeatures(params, FeatureManager::Configuration());
    return params;
}

}  // namespace flumeway
