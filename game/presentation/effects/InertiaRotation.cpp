/*
 * Lets the yaw of a rig swing after the turns of a target in two smoothed stages: the target's
 * turning speed becomes an offset, and the yaw then follows that offset from its place of rest.
 * Init supplies the objects and the rest angles, and OnLateFrame does the work once the frame's
 * other movement is done. The settings can change with the tube that the rider is in. The end of
 * the game and a snap both put the rig back to rest.
 */
#include "game/presentation/effects/InertiaRotation.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/track/TubeSceneController.h"

#include <limits>

namespace flumeway {

using namespace engine;

FIELDS(IntertiaRotationConfig, FIELD_AS(tubeType, "TubeType"), turnDetectionDeadzone, localTurnStrengthFactor,
       reactionSmoothTime, directFollowDampFactor, followSmoothTime)
FIELDS(InertiaRotation, rig, defaultRotationConfig, _configs)

void InertiaRotation::OnCreate() {
    EventBus::OnGameCompleted.Add(this, &InertiaRotation::OnGameCompleted);
    // Empty slots are skipped; of two settings for one tube type, the later one holds.
    for (const Ref<IntertiaRotationConfig>& config : _configs)
        if (config) _configsMap[config->tubeType] = config;
}
void InertiaRotation::OnDestroy() {
    // The fallback is created in GetCurrentConfig by this component, which therefore has to
    // destroy it.
    if (fallback) Destroy(fallback);
}

void InertiaRotation::Init(Ref<CharController> charController, Transform target, Ref<PathFollower> pathFollower) {
    _charController = charController;
    _target = target;
    _pathFollower = pathFollower;
    // A refusal logs its reason and disables the component, though the references passed in are
    // already stored. A missing follower is no refusal, since the default settings can stand in.
    const auto refuse = [this](const char* why) {
        Log::Error("{0}", why);
        SetEnabled(false);
    };
    if (!charController) return refuse("CameraInertia: CharController is null in Init! Disabling script.");
    if (!target) return refuse("CameraInertia: Target is null in Init! Disabling script.");
    if (!pathFollower) Log::Warning("CameraInertia: PathFollower is null in Init. Will use default config only.");
    if (!rig) return refuse("CameraInertia: Rig Transform is not assigned in the Inspector! Disabling script.");
    if (!defaultRotationConfig)
        return refuse("CameraInertia: defaultRotationConfig is not assigned in the Inspector! Disabling script.");
    // Whatever the rig shows at this moment becomes its rest, so calling Init in the middle of a
    // swing would make the swung yaw permanent.
    restAngles = rig->LocalEuler();
    // Without this, the first step would take the target's whole yaw for a turn.
    _lastTargetYaw = target->Euler().y;
    Rest();
    SetEnabled(true);
}

Ref<IntertiaRotationConfig> InertiaRotation::GetCurrentConfig() {
    // The choice goes from the tube's own settings to the default, and last to an object with the
    // values that the class declares. The result is never null, and Swing relies on that.
    const Ref<TubeSceneController> tube = _pathFollower ? _pathFollower->CurrentSpline() : nullptr;
    if (tube)
        if (const auto own = _configsMap.find(tube->GetTubeType()); own != _configsMap.end()) return own->second;
    if (defaultRotationConfig) return defaultRotationConfig;
    if (tube)
        Log::Error("CameraInertia: Configuration for TubeType {0} not found and defaultRotationConfig is null!",
                   EnumName(tube->GetTubeType()));
    else Log::Error("CameraInertia: defaultRotationConfig is not assigned!");
    if (!fallback) fallback = new IntertiaRotationConfig;  // as it is by itself
    return fallback;
}

void InertiaRotation::OnLateFrame() {
    if (!_charController || !_target || !rig) return;
    if (GameManager::GameStarted()) Swing();
    else
        _smoothedTurnOffset = SmoothDampAngle(_smoothedTurnOffset, 0, _turnOffsetVelocity,
                                              GetCurrentConfig()->reactionSmoothTime, Infinity, Time::Delta());
    Apply();
}

void InertiaRotation::Swing() {
    const IntertiaRotationConfig& config = *GetCurrentConfig();
    const float seconds = Time::Delta(), yaw = _target->Euler().y;
    // The difference goes the short way round: from 359 to 2 degrees is a turn of 3, not of -357.
    // The last yaw is renewed off the tube as well, so coming back does not count as one large
    // turn.
    const float turned = DeltaAngle(std::exchange(_lastTargetYaw, yaw), yaw);
    float aim = 0;
    // Off the tube the aim stays 0 and the yaw's speed is damped besides: at a factor of 100, a
    // frame of 0.005 seconds halves it.
    if (!_charController->IsOnTube())
        _angularVelocityY = Lerp(_angularVelocityY, 0, seconds * config.directFollowDampFactor);
    else if (Abs(turned) > config.turnDetectionDeadzone && seconds > std::numeric_limits<float>::min())
        aim = turned / seconds * config.localTurnStrengthFactor;
    _smoothedTurnOffset =
        SmoothDampAngle(_smoothedTurnOffset, aim, _turnOffsetVelocity, config.reactionSmoothTime, Infinity, seconds);
    _orbitalLocalYaw = SmoothDampAngle(_orbitalLocalYaw, _smoothedTurnOffset + restAngles.y, _angularVelocityY,
                                       config.followSmoothTime, Infinity, seconds);
}

void InertiaRotation::Apply() { rig->SetLocalEuler({restAngles.x, _orbitalLocalYaw, restAngles.z}); }

void InertiaRotation::Rest() {
    // The speeds are cleared along with the offset; left over, they would push the rig out of its
    // rest in the next frame.
    _smoothedTurnOffset = _turnOffsetVelocity = _angularVelocityY = 0;
    _orbitalLocalYaw = restAngles.y;
    if (rig) Apply();
}
void InertiaRotation::OnGameCompleted() { Rest(); }

void InertiaRotation::SnapRigLocalRotation(Quaternion localRotation) {
    if (!rig) return;
    // The rotation is stored as the new rest, and Rest then applies it, so later swings also
    // return to it.
    restAngles = localRotation.ToEuler();
    _lastTargetYaw = _target ? _target->Euler().y : 0;
    Rest();
}

}  // namespace flumeway
