/*
 * Moves the camera's field of view for a moment and hands it back. DoAnimatedFOV switches
 * CameraFOVAdjustment off and runs a tween to the configured value. A timer, a death or a caller
 * then leads to StopAnimatedFOV, which eases to the adjustment's target and switches it on again.
 * The three handles are cancelled before a new change, so that one tween at a time writes the
 * value.
 */
#include "game/presentation/camera/FovManager.h"

#include "game/foundation/FeatureConfiguration.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/CameraFOVAdjustment.h"
#include "game/race/flow/EventBus.h"

namespace flumeway {

using namespace engine;

FIELDS(FovManager)
FIELDS(AnimatedFOVvalues, IsEnabled, FIELD_AS(animatedFOVType, "AnimatedFOVType"), EaseMode, EaseDuration, FOVValue,
       StopAfterXSeconds)
FIELDS(AnimatedFOVConfig, stopEaseDuration, stopEaseMode, animatedFOVvalues)
FIELDS(AnimatedFOVManager, Config)

float WideTubeFieldOfView() {
    // 1 leaves a field of view as it is, which is the answer without a configuration or with the
    // feature off.
    if (!FeatureManager::HasConfiguration()) return 1;
    const Feature<WideTubeRemoteConfig>& wide = FeatureManager::Configuration().WideTube;
    return wide ? wide.Config().CameraFOVMultiplier : 1;
}

float FieldOfViewIn(float aspect, float fieldOfView) {
    constexpr float Usual = 9.0f / 16;
    // Widens the vertical angle until the sides show what they do at 9 : 16. For 60 degrees at an
    // aspect of 0.45 that is 2 * Atan(0.577 * 0.5625 / 0.45), about 71.6. In wider pictures the
    // result is smaller and Max keeps the given angle.
    return Max(fieldOfView, 2 * Atan2(Tan(fieldOfView * 0.5f * DegreesToRadians) * Usual, aspect) * RadiansToDegrees);
}

const AnimatedFOVvalues* AnimatedFOVConfig::GetAnimatedFOVvalues(AnimatedFOVType type) const {
    // An entry that is off is passed over, so a later one of the same type can still serve.
    for (const AnimatedFOVvalues& values : animatedFOVvalues)
        if (values.IsEnabled && values.animatedFOVType == type) return &values;
    return nullptr;
}

void AnimatedFOVManager::OnStart() { EventBus::OnDie.Add(this, &AnimatedFOVManager::StopAnimatedFOV); }

TweenHandle AnimatedFOVManager::Move(float to, float duration, Ease ease, std::function<void()> then) {
    const Ref<Camera> camera = CameraController::Instance()->MainCamera();
    Tween move(camera->fieldOfView, to, duration, [=](float value) { camera->fieldOfView = value; });
    if (then) move.OnComplete(std::move(then));
    return move.Ease(ease).Link(*this).Start();
}

void AnimatedFOVManager::DoAnimatedFOV(AnimatedFOVType type) {
    const Ref<CameraController> rig = CameraController::Registered();
    const AnimatedFOVvalues* const values = Config ? Config->GetAnimatedFOVvalues(type) : nullptr;
    if (!rig || !values) return;
    // Has to come before the next line, because Kill switches the adjustment on.
    Kill();
    rig->cameraFOVAdjustment->SetFOVAdjustmentEnabled(false);
    _doAnimatedFovHandle = Move(values->FOVValue * WideTubeFieldOfView(), values->EaseDuration, values->EaseMode);
    if (values->StopAfterXSeconds > 0)
        _stopTimer = After(values->StopAfterXSeconds, *this, [this] { StopAnimatedFOV(); });
}

// Ends the change that runs, and its timer, so that neither touches the way back.
void AnimatedFOVManager::StopAnimatedFOV() {
    const Ref<CameraController> rig = CameraController::Registered();
    if (!rig) return;
    _stopTimer.Cancel();
    _doAnimatedFovHandle.Cancel();
    _stopAnimatedFovHandle.Cancel();
    const Ref<CameraFOVAdjustment> adjustment = rig->cameraFOVAdjustment;
    // The adjustment takes over only when the way back is complete. If another change cancels this
    // tween, that change decides when it does.
    _stopAnimatedFovHandle =
        Move(adjustment->TargetFOV(), Config ? Config->stopEaseDuration : 0,
             Config ? Config->stopEaseMode : Ease::Linear, [=] { adjustment->SetFOVAdjustmentEnabled(true); });
}

// Sets no field of view itself: with the tweens gone, the adjustment is switched on at once.
void AnimatedFOVManager::Kill() {
    _stopTimer.Cancel();
    _doAnimatedFovHandle.Cancel();
    _stopAnimatedFovHandle.Cancel();
    if (const Ref<CameraController> rig = CameraController::Registered())
        rig->cameraFOVAdjustment->SetFOVAdjustmentEnabled(true);
}

}  // namespace flumeway
