/*
 * Turns the stick into a pitch angle and passes its effect on to the body, the particles and the
 * visible rider. OnLateFrame samples the stick into `pitch`; OnPhysicsStep reads that value, so a
 * physics step works with the pitch of the latest late frame. SetEnabled is where the flight goes
 * on or off, and the events for pool, finish and death all lead to its off side. While the feature
 * is inactive, all three return at once.
 */
#include "game/race/riders/FlyController.h"

#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RiderRecords.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/effects/DynamicSpeedEffectController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/FlyGlideDiveConfig.h"
#include "game/race/riders/PlayerCharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/VirtualJoystick.h"

namespace flumeway {

using namespace engine;

FIELDS(FlyController, characterVisuals, enableCameraFov, maxPitchAngle, visualMaxRollAngle, visualRollSmoothSpeed,
       flyGlideConfig)

bool FlyController::FeatureIsActive() { return FeatureManager::IsOn(&FeatureConfiguration::FlyGlideDiveConfig); }

void FlyController::OnCreate() {
    CameraController& camera = *CameraController::Instance();
    glidingParticles = EmissionRateController(camera.GetGlidingParticles());
    divingParticles = EmissionRateController(camera.GetDivingParticles());
    if (camera.speedFovController) camera.speedFovController->SetEnabled(false);
    SetupRemoteConfig();
    EventBus::OnEnterPool.Add(this, &FlyController::Disable);
    EventBus::OnGameCompleted.Add(this, &FlyController::Disable);
    EventBus::OnDie.Add(this, &FlyController::Disable);
    EventBus::OnCountDownStart.Add(this, &FlyController::OnCountDownStart);
}

// Without a configuration the factors stay as they are, at first speed 1 and gravity 0, which
// leaves the flight unchanged at any tilt.
void FlyController::SetupRemoteConfig() {
    if (!FeatureManager::HasConfiguration()) return;
    const FlyGlideDiveRemoteConfig& config = FeatureManager::Configuration().FlyGlideDiveConfig.Config();
    SetupConfig(config.GlidingSpeed, config.DivingSpeed, config.GlidingGravity, config.DivingGravity);
}

void FlyController::SetupConfig(float glidingSpeed, float divingSpeed, float glidingGravity, float divingGravity) {
    gliding = {glidingSpeed, glidingGravity};
    diving = {divingSpeed, divingGravity};
}

void FlyController::OnCountDownStart() {
    const Ref<CameraController> camera = CameraController::Registered();
    if (enableCameraFov && FeatureIsActive() && camera && camera->speedFovController)
        camera->speedFovController->Init(this);
}

void FlyController::SetEnabled(bool on) {
    // A repeated call ends here, so pose, particles and pitch are reset only on a real change.
    // Several of the events above may therefore ask for off in the same race.
    if (!FeatureIsActive() || on == isOn) return;
    if (characterVisuals) characterVisuals->SetLocalRotation({});
    SetFxEmissionRate(0);
    if (const Ref<CameraController> camera = CameraController::Registered()) {
        camera->SetDivingFx(on);
        camera->SetGlidingFx(on);
        if (enableCameraFov && camera->speedFovController) camera->speedFovController->SetEnabled(on);
    }
    isOn = on;
    pitch = 0;
    if (const Ref<VirtualJoystick> joystick = VirtualJoystick::Registered()) joystick->SetEnabled(on);
}

Vector2 FlyController::JoystickInput() const {
    const Ref<VirtualJoystick> joystick = VirtualJoystick::Registered();
    return joystick ? joystick->InputDirection() : Vector2{};
}

// A zero maximum angle would divide by zero, so it counts as no tilt. With 45 degrees at most, a
// pitch of -22.5 gives 0.5; the sign is lost, and callers look at `pitch` for the direction.
float FlyController::CurrentTiltRate() const { return maxPitchAngle != 0 ? Abs(pitch / maxPitchAngle) : 0; }

void FlyController::OnPhysicsStep() {
    if (!isOn || !FeatureIsActive()) return;
    const Ref<PlayerController> player = PlayerController::Registered();
    // Looked up until it is found and then kept, as the player or its parts may not be there yet
    // in the first steps.
    if (!charRigidController && player && player->characterController)
        charRigidController = player->characterController->charRigidController;
    if (!charRigidController) return;
    // A pitch of exactly 0 picks gliding, which doesn't matter: the tilt is 0 then as well.
    const Factors& full = pitch > 0 ? diving : gliding;
    const float tilt = Clamp01(CurrentTiltRate());
    charRigidController->GlideControlGravity = full.gravity * tilt;
    // Speed blends from 1, gravity from 0, so a centred stick changes nothing. With a full dive
    // speed of 1.5, half a tilt gives 1.25.
    charRigidController->GliderForwardSpeed = 1 + (full.speed - 1) * tilt;
}

void FlyController::OnLateFrame() {
    if (!isOn || !FeatureIsActive()) return;
    const Vector2 stick = JoystickInput();
    pitch = stick.y * maxPitchAngle;
    SetFxEmissionRate(CurrentTiltRate());
    if (!characterVisuals) return;
    // Where the flight itself leans the rider into its turns, that lean stays.
    const bool leansByItself =
        FeatureManager::Configuration().CorePolishConfig.Config().IsAirTurnLeanActive(LevelManager::HasNormalLevel());
    const Quaternion target =
        Quaternion::Euler(pitch, 0, leansByItself ? characterVisuals->LocalEuler().z : -visualMaxRollAngle * stick.x);
    // The exponential makes the turn equally quick at any frame rate: with a smoothing speed of
    // 10, a frame of 0.02 seconds covers about 18 percent of what is left.
    characterVisuals->SetLocalRotation(
        Slerp(characterVisuals->LocalRotation(), target, 1 - Exp(-visualRollSmoothSpeed * Time::Delta())));
}

// With the dive straight down its particles are the dive's own.
void FlyController::SetFxEmissionRate(float rate) {
    // Only the side that the pitch points to gets the rate; the other gets 0, so a change from
    // gliding to diving stops the first stream.
    glidingParticles.SetEmissionRate(pitch < 0 ? rate : 0);
    if (!FeatureManager::Configuration().VerticalDiveConfig) divingParticles.SetEmissionRate(pitch > 0 ? rate : 0);
}

}  // namespace flumeway
