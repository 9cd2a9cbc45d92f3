// The flight routine: a glide at constant speed along the body's heading, and the player's dive straight down.
#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/CameraPositionRemoteConfig.h"
#include "game/foundation/records/RiderRecords.h"
#include "game/modes/slingshot/SlingshotFlyController.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/FovManager.h"
#include "game/presentation/effects/NewVFXRuntimeSwap.h"
#include "game/race/flow/mechanics/VelocityPercentageScale.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/FlyController.h"
#include "game/race/riders/GameInputManager.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/riders/ViewPulse.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/VirtualJoystick.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float DiveReleaseThreshold = -0.05f;  // of the drag; the finger is not pulled down
constexpr float DIVE_RETURN_ROTATION_DURATION = 0.2f;

SceneObject* HumanoidOf(const CharController& rider) {
    const Ref<CharVisualController> visual = rider.charVisualController;
    return visual && visual->humanoidController ? &visual->humanoidController->Owner() : nullptr;
}

void Show(const Ref<SceneObject>& object, bool on) {
    if (object) object->SetActive(on);
}

}  // namespace

void CharRigidController::StartFlightControl() {
    StopFlyingRoutineC();
    FlyingRoutineC = StartRoutine(FlyingRoutine());
}

void CharRigidController::StopFlyingRoutineC() {
    if (charController && charController->CharVisualContainer) {
        const Vector3 angles = charController->CharVisualContainer->LocalEuler();
        charController->CharVisualContainer->SetLocalEuler({angles.x, 0, 0});
    }
    FlyingRoutineC.Stop();
    _airSpeed.Clear();
    Show(flyPedalFX, false);
    Show(flyFallFX, false);
    const Ref<CameraController> camera = CameraController::Registered();
    if (IsPlayer() && camera) camera->StopCamDiveParticles();
}

Routine CharRigidController::FlyingRoutine() {
    const Ref<RemoteConfigsManager> remote = RemoteConfigsManager::Registered();
    const CameraPositionRemoteConfig* const config = remote ? &remote->GetCameraPositionRemoteConfig() : nullptr;
    startSpeed = config && config->NewFlyingControlEnabled
                     ? VelocityPercentageScale::ScaleHorizontalSpeed(config->FlyingSpeed)
                     : JumpStartVelocity.XZ().Length();
    useGravity = false;  // from here on the vertical speed is the routine's
    _airborneTime = flightTime = 0;
    _diveArmed = false;
    for (;;) {
        FlyingStep();
        co_await NextPhysicsStep();
    }
}

void CharRigidController::FlyingStep() {
    const float step = Time::FixedStep(), now = RaceDeterminism::Time();
    flightTime += step;
    if (Body().IsKinematic()) return;
    const Vector3 forward = Owner().Forward();
    const Vector2 heading = forward.XZ().Normalized();
    const float speed = startSpeed * ForwardSpeed * GliderForwardSpeed * charController->PowerTierLaunchMultiplier *
                        _airSpeed.GetMultiplier(now);

    _airborneTime += step;
    const float gravity = now < _bounceGravitySuppressUntil ? 0
                                                            : (GliderGravity + GlideControlGravity) * GravityForce *
                                                                  FlyingGravityMultiplier(_airborneTime);
    const Vector3 current = Body().LinearVelocity();
    const float gliding = FlightModel::Glide(current.y, gravity, step, _velocityLimitY);
    if (charController->GetCharacterStatus() == CharacterStatus::InSlingshot) {
        const float kept = current.XZ().Length();
        return Body().SetLinearVelocity({heading.x * kept, gliding, heading.y * kept});
    }
    // The modifier works along the world's z alone; who plans flights counts on it.
    Body().SetLinearVelocity(
        {heading.x * speed, DiveStep(gliding), heading.y * speed * charController->flyForwardModifier});
}

// A finger that is pulled down dives, but not one that was down already when the flight began.
float CharRigidController::DiveStep(float gliding) {
    constexpr float MaxJoystickXForDive = 0.85f;
    const Ref<GameInputManager> input = GameInputManager::Registered();
    const Ref<VirtualJoystick> joystick = VirtualJoystick::Registered();
    const float drag = input ? input->StepTouchDirectionY() : 0;
    if (drag >= DiveReleaseThreshold) {
        _diveArmed = true;
        _diveLockedUntilRelease = false;
    }
    const bool mayDive = _verticalDiveEnabled && _diveArmed && !_diveLockedUntilRelease &&
                         flightTime >= FlightModel::DiveGraceSeconds &&
                         !(joystick && Abs(joystick->InputDirection().x) > MaxJoystickXForDive);
    const bool wasDiving = dive.isDiving;
    const float diveSpeed =
        FeatureManager::HasConfiguration() ? FeatureManager::Configuration().VerticalDiveConfig.Config().DiveSpeed : 0;
    const float result = dive.Step(mayDive ? Clamp01(-drag) : 0, Body().LinearVelocity().y, gliding,
                                   RaceDeterminism::Time() > _bounceDiveSuppressUntil, diveSpeed, Time::FixedStep());
    PitchHumanoid();
    if (dive.isDiving != wasDiving) ShowDiveDash(dive.isDiving);
    return result;
}

void CharRigidController::PitchHumanoid() {
    constexpr float MaxDivePitchDegrees = 100, Least = 0.001f;
    SceneObject* const humanoid = HumanoidOf(*charController);
    if (!humanoid || dive.intensity < Least) return;
    if (!preDiveHumanoid) {
        _diveRotationHandle.Cancel();
        charController->charVisualController->CancelObstacleHitSpin();
        preDiveHumanoid = Pose{humanoid->LocalPosition(), humanoid->LocalRotation()};
    }
    if (!_diveRotationHandle.IsActive())
        humanoid->SetLocalRotation(preDiveHumanoid->rotation *
                                   Quaternion::AngleAxis(dive.intensity * MaxDivePitchDegrees, Vector3::Right()));
}

void CharRigidController::ShowDiveDash(bool on) {
    CharVisualController& visual = *charController->charVisualController;
    const Ref<CameraController> camera = CameraController::Registered();
    if (on) {
        _preDiveCollisionDetectionMode = std::exchange(Body().collisionDetectionMode, 3);
        visual.CharacterAnimationDiveDashStart();
        ViewPulse::Start(AnimatedFOVType::Diving);
        if (camera) camera->CamDiveParticles();
    } else {
        Body().collisionDetectionMode = _preDiveCollisionDetectionMode;
        visual.CharacterAnimationDiveDashStop();
        visual.CharacterAnimationFall();
        ViewPulse::Start(AnimatedFOVType::Jump);
        if (camera) camera->StopCamDiveParticles();
    }
}

void CharRigidController::SetFlyControllerEnabled(bool enabled) {
    if (slingshotFlyController) slingshotFlyController->SetEnabled(enabled);
    const bool isSlingshotFlight = slingshotFlyController && slingshotFlyController->IsOn();
    if (flyController) flyController->SetEnabled(enabled && !isSlingshotFlight);
    _verticalDiveEnabled = enabled && !isSlingshotFlight && charController && !charController->isFinishJump() &&
                           FeatureManager::IsOn(&FeatureConfiguration::VerticalDiveConfig);
    if (!_verticalDiveEnabled) EndDive(false);
}

void CharRigidController::SnapOutOfDivePose() {
    EndDive(true);
    const Ref<CameraController> camera = CameraController::Registered();
    if (IsPlayer() && camera) camera->StopCamDiveParticles();
}

void CharRigidController::TurnHumanoidBack() {
    _diveRotationHandle.Complete();
    if (preDiveHumanoid) HumanoidOf(*charController)->SetLocalRotation(preDiveHumanoid->rotation);
}

// The humanoid turns back to the pose that it had before the dive.
void CharRigidController::EndDive(bool atOnce) {
    SceneObject* const humanoid = charController ? HumanoidOf(*charController) : nullptr;
    if (const auto before = std::exchange(preDiveHumanoid, std::nullopt); before && humanoid) {
        _diveRotationHandle.Cancel();
        if (atOnce) {
            humanoid->SetLocalPlace(before->position, before->rotation);
        } else {
            const Ref<SceneObject> turned = humanoid;
            const Pose from{humanoid->LocalPosition(), humanoid->LocalRotation()}, to = *before;
            _diveRotationHandle = Tween(0.0f, 1.0f, DIVE_RETURN_ROTATION_DURATION,
                                        [=](float t) {
                                            turned->SetLocalPlace(Lerp(from.position, to.position, t),
                                                                  Slerp(from.rotation, to.rotation, t));
                                        })
                                      .Link(*humanoid)
                                      .Start();
        }
    }
    if (dive.isDiving) {
        Body().collisionDetectionMode = _preDiveCollisionDetectionMode;
        charController->charVisualController->CharacterAnimationDiveDashStop();
    }
    dive = {};
    _diveArmed = _diveLockedUntilRelease = false;
}

// The visible rider leans into its turns.
void CharRigidController::OnLateFrame() {
    if (!FlyingRoutineC.IsRunning() || !IsPlayer() || !FeatureManager::HasConfiguration()) return;
    const CorePolishRemoteConfig& polish = FeatureManager::Configuration().CorePolishConfig.Config();
    const Ref<SceneObject> container = charController->CharVisualContainer;
    const Ref<CameraController> camera = CameraController::Registered();
    if (polish.IsAirTurnLeanActive(LevelManager::HasNormalLevel()) && container && camera) {
        const float turning =
            Clamp(camera->AirYawRateDegPerSec() / Max(polish.AirTurnYawRateForMaxRoll, 1.0f), -1.0f, 1.0f);
        const float part = Clamp01(1 - Exp(-Max(polish.AirTurnRollSmoothSpeed, 0.0f) * Time::Delta()));
        const Vector3 angles = container->LocalEuler();
        container->SetLocalEuler(
            {angles.x, angles.y, LerpAngle(angles.z, -turning * polish.AirTurnMaxRollAngle, part)});
    }
    const Ref<NewVFXRuntimeSwap> effects = NewVfx();
    if (FeatureManager::Configuration().CorePolishConfig && effects)
        effects->RefreshCharacterTrailEmitPositionsAfterLean();
}

}  // namespace flumeway
