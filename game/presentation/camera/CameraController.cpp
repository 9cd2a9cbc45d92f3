#include "game/presentation/camera/CameraController.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/picture/ParticleSystem.h"
#include "game/foundation/FeatureConfiguration.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/TutorialSlowMotion.h"
#include "game/foundation/records/CameraPositionRemoteConfig.h"
#include "game/presentation/camera/CameraFOVAdjustment.h"
#include "game/presentation/effects/DynamicSpeedEffectController.h"
#include "game/presentation/effects/KoOnScreenPresenter.h"
#include "game/presentation/quality/UrpCameraSetup.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharacterBody.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(CameraTubeTransform, tubeType, position, rotation)
FIELDS(ShakeCameraValuesClass, duration, strength, randomness, vibrato)
FIELDS(CameraController, camera, effectCamera, cameraFOVAdjustment, speedFovController, koOnScreenPresenterRef, speedFx,
       flyingFx, glidingFx, divingFx, cameraTubeTransforms, levelStartDefaultPosition, levelStartDefaultRotation,
       startCameraControllerPosition, startCameraControllerRotation, startCameraLocalRotation, failScreeCamLocalPos,
       failScreenCamLocalRot, divePosition, poolPosition, stagePosition, stageLookHeight, stageFieldOfView, airPosition,
       airRotation, slingshotAirPosition, slingshotAirRotation, slingshotAirDeltaPos, cameraSmoothFollowRot,
       camXFollowReaction, camSmoothDeltaRotSpeed, camDriftK, jumpTransitionSpeed, landingTransitionSpeed,
       gameFeelAirMaxPitchDeg, animatorOptimizerDistance, tubeCollisionLayerMask, cameraCollisionRadius,
       cameraCollisionSkin, shakeCameraValues, shakeDuration, slideAnimationDuration, slideAnimationDistance)

namespace {
constexpr float ViewEase = 0.5f, StartEase = 0.6f;  // seconds until it follows with all its speed
}  // namespace

void CameraController::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance() || !camera) return;
    defaultFoV = camera->fieldOfView;
    defaultFarClipPlane = camera->farPlane;
    defaultNearClipPlane = camera->nearPlane;
    cameraLocalPositionTarget = cameraLocalPositionCache = Lens().LocalPosition();
    cameraLocalRotationTarget = cameraLocalRotationCache = Lens().LocalEuler();
    UrpCameraSetup::Register(effectCamera);
    if (speedFx) _speedFxAuthoredLocalPosition = speedFx->Owner().LocalPosition();
    SpeedLines();
    if (!divingFx) return;
    _divingFxSystems = divingFx->Owner().FindAllBelow<ParticleSystem>(true);
    for (const Ref<ParticleSystem>& system : _divingFxSystems) _divingFxBaseRates.push_back(system->rateOverTime);
}

void CameraController::OnStart() { ResolveFollowReaction(); }

void CameraController::OnEnable() { EventBus::OnNextLevel.Add(this, &CameraController::OnNextLevel); }

void CameraController::OnDisable() {
    chase.RestoreLivePose();
    CancelCameraMotion();
    EventBus::OnNextLevel.Remove(this, &CameraController::OnNextLevel);
}

// It takes on the speed of what it follows apart from closing in on it, and so never swings beyond it.
void CameraController::GlideTo(Vector3 place, float share) {
    constexpr float LongestStep = 2;    // metres; more was a jump to another place
    constexpr float LeastPace = 0.25f;  // of the difference in speed, a step
    const double since = Time::PhysicsNow() - std::exchange(rigMovedAt, Time::PhysicsNow());
    const Vector3 aimStep = place - std::exchange(rigAim, place);
    Vector3 onwards = Owner().Position();
    if (since > 1.5 * double(Time::FixedStep())) {
        rigStep = {};
    } else if (since > 0) {  // once a step
        if (aimStep.Length() < LongestStep) rigStep = Lerp(rigStep, aimStep, Max(share, LeastPace));
        onwards += rigStep;
    }
    Owner().SetPosition(Lerp(onwards, place, share));
}

void CameraController::OnNextLevel() {
    chase.EndChaseRace();
    ResetCamera();
    ResetPosition();
    ResetRotation();
}

void CameraController::ResolveFollowReaction() {
    const Ref<RemoteConfigsManager> configs = RemoteConfigsManager::Instance();
    if (!configs) return;
    const float reaction = configs->GetCameraPositionRemoteConfig().CamXFollowReaction;
    if (reaction > 0) camXFollowReaction = reaction;  // a camera that never follows is no setting
}

SceneObject& CameraController::Body() const { return *characterController->charRigidController->Body().Transform(); }
CameraController::Transform CameraController::Visual() const {
    if (!characterController) return nullptr;
    return characterController->CharVisualContainer ? characterController->CharVisualContainer
                                                    : characterController->charRigidContainer;
}
float CameraController::DiveIntensity() const {
    return characterController && characterController->charRigidController
               ? characterController->charRigidController->DiveIntensity()
               : 0;
}

float CameraController::StepSeconds() const { return Time::FixedStep() * TutorialSlowMotion::CameraTimeScale(); }
float CameraController::FollowFactor(float rate) const { return Clamp01(rate * StepSeconds()); }

float CameraController::Roll() const {
    if (_closedTubeRiderOnShell) return 0;
    const float roll = characterController->GetCurrentRotation();
    return Abs(roll) > playerRotationWithoutChangeCameraPositionLimit ? roll / localCameraFollowerRotationDivider : 0;
}

void CameraController::InitCamera() {
    chase.EndChaseRace();
    CancelCameraMotion();
    Owner().SetPosition(startCameraControllerPosition);
    Owner().SetLocalEuler(startCameraControllerRotation);
    Lens().SetLocalEuler(startCameraLocalRotation);

    playerRotationWithoutChangeCameraPositionLimit = 35;
    localCameraFollowerRotationDivider = 30;
    const Ref<RemoteConfigsManager> configs = RemoteConfigsManager::Instance();
    if (configs && configs->GetCameraPositionRemoteConfig().IsEnabled) {
        const CameraPositionRemoteConfig& record = configs->GetCameraPositionRemoteConfig();
        playerRotationWithoutChangeCameraPositionLimit = record.PlayerRotationWithoutChangeCameraPositionLimit;
        localCameraFollowerRotationDivider = record.LocalCameraFollowerRotationDivider;
    }
    isCameraFollowing = false;
    ResetClosedTubeOrbit(false);
    const Ref<LevelManager> levels = LevelManager::Instance();
    camEnabled = !levels || !levels->IsSlingshotMode();
    playerPowerUpOffset = {};
    ResolveFollowReaction();
    StopCamSpeedParticles();
}

void CameraController::StartCamera() {
    chase.BeginChaseRace();
    isCameraFollowing = false;
    _cameraCollisionPull = 0;
    ResetClosedTubeOrbit(false);
    SetLevelStartView();
    ResetFoV();
    ResetFarClipPlane();
    ApplyLevelGenerationClipPlanes();
}

void CameraController::SwitchToPlayCamera() {
    isCameraFollowing = true;
    followSeconds = 0;
}

void CameraController::SetLevelStartView() {
    if (!characterController || !playerSplineFollowerGo) {
        Log::Warning("[CameraController] SetLevelStartView called before camera target was set — skipping.");
        return;
    }
    _cameraMotions.Kill();
    cameraTargetYOffset = 0;
    sideways = Roll();
    Lens().SetLocalPosition({sideways, levelStartDefaultPosition.y, levelStartDefaultPosition.z});
    Lens().SetLocalEuler(levelStartDefaultRotation);
    Owner().SetPosition(playerSplineFollowerGo->Position());
    Owner().SetLocalEuler({0, playerSplineFollowerGo->LocalEuler().y, 0});
    RememberTrackRotation();
}

void CameraController::RememberTrackRotation() {
    camSmoothDeltaYaw = 0;
    if (playerSplineFollowerGo) camPrevYaw = playerSplineFollowerGo->LocalEuler().y;
}

void CameraController::ResetCamera() {
    chase.RestoreLivePose();
    _cameraMotions.Kill();
    cameraLocalPositionTarget = cameraLocalPositionCache;
    cameraLocalRotationTarget = cameraLocalRotationCache;
    Lens().SetLocalPosition(cameraLocalPositionCache);
    Lens().SetLocalEuler(cameraLocalRotationCache);
    cameraTargetYOffset = 0;
}
void CameraController::ResetPosition() { Lens().SetLocalPosition(DefaultCameraTubeTransform().position); }
void CameraController::ResetRotation() {
    chase.RestoreLivePose();
    Lens().SetLocalEuler(DefaultCameraTubeTransform().rotation);
}
void CameraController::SetPlayView() {
    chase.RestoreLivePose();
    Lens().SetLocalPosition(DefaultCameraTubeTransform().position);
    Lens().SetLocalEuler(DefaultCameraTubeTransform().rotation);
}

void CameraController::PrepareForMainMenuView() {
    chase.EndChaseRace();
    CancelCameraMotion();
    isCameraFollowing = false;
}
void CameraController::CancelCameraMotion() {
    airFollow.Stop();
    finishFollow.Stop();
    landing.Stop();
    _cameraMotions.Kill();
}

void CameraController::SetCameraTarget(Racer charController, Transform splineFollower) {
    chase.RestartChaseRig();
    characterController = charController;
    playerSplineFollowerGo = splineFollower;
}
bool CameraController::IsCharacterCameraTarget(Racer charController) const {
    return charController && characterController == charController;
}
void CameraController::SetPowerUpOffset(bool enable) {
    const Ref<RemoteConfigsManager> configs = RemoteConfigsManager::Instance();
    playerPowerUpOffset =
        enable && configs
            ? Vector3Utils::ParseSerializable(configs->GetCameraPositionRemoteConfig().PowerUpOffsetPosition)
            : Vector3();
}
float CameraController::DistanceFromCamera(const SceneObject& target) const {
    return Distance(Owner().Position(), target.Position());
}
const CameraTubeTransform& CameraController::GetCameraTubeTransform(TubeType type) const {
    for (const CameraTubeTransform& entry : cameraTubeTransforms)
        if (entry.tubeType == type) return entry;
    return DefaultCameraTubeTransform();
}

std::string CameraController::PreviewChaseCameraMode() {
    std::string mode;
    ChaseCamera::DecideChaseRace(mode);
    return mode;
}

void CameraController::SetCameraActive(bool isActive) { camera->SetEnabled(isActive); }
void CameraController::SetFoV(float fov) {
    if (cameraFOVAdjustment) cameraFOVAdjustment->SetEnabled(false);
    camera->fieldOfView = fov;
}
void CameraController::ResetFoV() {
    if (cameraFOVAdjustment) cameraFOVAdjustment->SetEnabled(true);
}
void CameraController::SetFarClipPlane(float farClipPlane) { camera->farPlane = farClipPlane; }
void CameraController::ResetFarClipPlane() { camera->farPlane = defaultFarClipPlane; }
void CameraController::ApplyLevelGenerationClipPlanes() {
    const bool near = bool(FeatureManager::Configuration().LevelGeneration);
    camera->nearPlane = near ? Min(defaultNearClipPlane, 0.3f) : defaultNearClipPlane;
}

void CameraController::OnPhysicsStep() {
    TakeBackImpactShake();
    chase.RestoreLivePose();
    chase.liveWriter = ChaseLiveWriter::None;
    if (!isReviveCamera && isCameraFollowing) Follow();
}

void CameraController::Follow() {
    if (!characterController || !playerSplineFollowerGo || !camera) {
        isCameraFollowing = false;
        return;
    }
    if (!camEnabled || !characterController->IsOnTube() || !characterController->Owner().IsActiveInTree()) return;

    const CameraTubeTransform& view = GetCameraTubeTransform(characterController->GetCurrentTubeType());
    cameraLocalPositionTarget = view.position + playerPowerUpOffset;
    cameraLocalRotationTarget = view.rotation;
    if (std::exchange(viewOf, view.tubeType) != view.tubeType) viewSeconds = 0;
    StepClosedTubeOrbit();
    const float react = FollowFactor(camXFollowReaction) * SmoothStep(0, 1, (viewSeconds += StepSeconds()) / ViewEase);
    cameraTargetYOffset = Lerp(cameraTargetYOffset, view.tubeType == TubeType::Closed ? ClosedTubeLift() : 0, react);
    GlideTo(OrbitedPosition(playerSplineFollowerGo->Position() + Vector3::Up() * cameraTargetYOffset),
            (followSeconds += StepSeconds()) / StartEase);
    FollowRotation();

    sideways = Lerp(sideways, Roll(), FollowFactor(camXFollowReaction));
    const Vector3 target(sideways, cameraLocalPositionTarget.y, cameraLocalPositionTarget.z);
    Lens().SetLocalPosition(Lerp(Lens().LocalPosition(), target, react));
    Lens().SetLocalRotation(Slerp(Lens().LocalRotation(), Quaternion::Euler(cameraLocalRotationTarget.x, 0, 0), react));
    PullOnSlide();
    chase.liveWriter = ChaseLiveWriter::Slide;
}

void CameraController::FollowRotation(float share) {
    const float yaw = playerSplineFollowerGo->LocalEuler().y;
    camSmoothDeltaYaw = LerpAngle(camSmoothDeltaYaw, yaw - camPrevYaw, camSmoothDeltaRotSpeed * StepSeconds());
    const float ahead = yaw + camSmoothDeltaYaw / (camDriftK * Time::FixedStep());  // the faster the bend, the further
    const float next = LerpAngle(Owner().LocalEuler().y, ahead, cameraSmoothFollowRot * StepSeconds() * share);
    Owner().SetLocalEuler({0, next, ClosedTubeRigRoll()});
    camPrevYaw = yaw;
}

void CameraController::OnLateFrame() {
    if (!camera) return;
    DriveDiveEffect();
    if (effectCamera) effectCamera->fieldOfView = camera->fieldOfView;
    chase.Apply(false);
    ApplyImpactShake();
    AlignSpeedLines();
}

}  // namespace flumeway
