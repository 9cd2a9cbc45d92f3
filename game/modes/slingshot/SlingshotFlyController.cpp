#include "game/modes/slingshot/SlingshotFlyController.h"

#include "engine/core/Time.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/effects/DynamicSpeedEffectController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharRigidController.h"

namespace flumeway {

using namespace engine;

FIELDS(SlingshotFlyController, characterVisuals, enableCameraFov, maxPitchAngle, visualRollSmoothSpeed)

void SlingshotFlyController::OnCreate() {
    CameraController& camera = *CameraController::Instance();
    divingEmissionRateController = EmissionRateController(camera.GetDivingParticles());
    glidingEmissionRateController = EmissionRateController(camera.GetGlidingParticles());
    if (camera.speedFovController) camera.speedFovController->SetEnabled(false);
    EventBus::OnEnterPool.Add(this, &SlingshotFlyController::Disable);
    EventBus::OnGameCompleted.Add(this, &SlingshotFlyController::Disable);
    EventBus::OnDie.Add(this, &SlingshotFlyController::Disable);
    EventBus::OnSlingshotPlay.Add(this, &SlingshotFlyController::OnSlingshotPlay);
}

bool SlingshotFlyController::IsSlingshotMode() {
    const Ref<SlingshotModeManager> mode = SlingshotModeManager::Registered();
    return mode && mode->CurrentPhase != SlingshotPhase::Disabled && mode->EnableGlideDiveForSlingshot();
}

void SlingshotFlyController::OnSlingshotPlay() {
    const Ref<CameraController> camera = CameraController::Registered();
    if (enableCameraFov && camera && camera->speedFovController) camera->speedFovController->Init(this);
}

void SlingshotFlyController::SetEnabled(bool on) {
    if (on == isEnabled) return;
    if (!on) return ForceDisable();
    if (!IsSlingshotMode()) return;
    ShowCameraEffects(true);
    isEnabled = true;
}

void SlingshotFlyController::ForceDisable() {
    if (characterVisuals) characterVisuals->SetLocalRotation({});
    divingEmissionRateController.SetEmissionRate(0);
    glidingEmissionRateController.SetEmissionRate(0);
    ShowCameraEffects(false);
    isEnabled = false;
}

void SlingshotFlyController::ShowCameraEffects(bool on) const {
    const Ref<CameraController> camera = CameraController::Registered();
    if (!camera) return;
    camera->SetDivingFx(on);
    camera->SetGlidingFx(on);
    if (enableCameraFov && camera->speedFovController) camera->speedFovController->SetEnabled(on);
}

float SlingshotFlyController::CurrentTiltRate() const { return maxPitchAngle == 0 ? 0 : Abs(tilt / maxPitchAngle); }

void SlingshotFlyController::OnLateFrame() {
    if (!isEnabled || !IsSlingshotMode()) return;
    const SlingshotModeConfig& config = *SlingshotModeManager::Instance()->ActiveConfig();
    const float speed = GetComponent<CharRigidController>()->Body().LinearVelocity().XZ().Length();
    tilt = Lerp(-maxPitchAngle, maxPitchAngle,
                InverseLerp(config.ForwardSpeedForMinAngle, config.ForwardSpeedForMaxAngle, speed));
    if (characterVisuals)
        characterVisuals->SetLocalRotation(Slerp(characterVisuals->LocalRotation(), Quaternion::Euler(-tilt, 0, 0),
                                                 Time::FixedStep() * visualRollSmoothSpeed));
    glidingEmissionRateController.SetEmissionRate(tilt < 0 ? CurrentTiltRate() : 0);
    divingEmissionRateController.SetEmissionRate(tilt > 0 ? CurrentTiltRate() : 0);
}

}  // namespace flumeway
