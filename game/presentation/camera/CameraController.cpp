/*
 * Follows the watched rider along the slide and resets the rig between races. A race goes through
 * InitCamera, StartCamera and SwitchToPlayCamera, with SetCameraTarget before StartCamera, which
 * takes its pose from the rider. In a physics step the shake and the chase pose are taken off
 * first; then Follow moves the rig, turns it with the track and eases the lens towards the view of
 * the current tube. The late frame lays chase and shake on top again. Follow eases from the poses
 * it finds, so whatever was laid over them must be gone before it runs.
 */
#include "game/presentation/camera/CameraController.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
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
#include "game/race/track/LevelManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(CameraTubeTransform, tubeType, position, rotation)
FIELDS(ShakeCameraValuesClass, duration, strength, randomness, vibrato)
FIELDS(CameraController, camera, effectCamera, cameraFOVAdjustment, speedFovController, koOnScreenPresenterRef, speedFx,
       flyingFx, glidingFx, divingFx, cameraTubeTransforms, levelStartDefaultPosition, levelStartDefaultRotation,
       startCameraControllerPosition, startCameraControllerRotation, startCameraLocalRotation, failScreeCamLocalPos,
       failScreenCamLocalRot, flightPosition, divePosition, poolPosition, stagePosition, stageLookHeight,
       stageFieldOfView, airPosition, airRotation, slingshotAirPosition, slingshotAirRotation, slingshotAirDeltaPos,
       cameraSmoothFollowRot, camXFollowReaction, camSmoothDeltaRotSpeed, camDriftK, jumpTransitionSpeed,
       landingTransitionSpeed, gameFeelAirMaxPitchDeg, animatorOptimizerDistance, tubeCollisionLayerMask,
       cameraCollisionRadius, cameraCollisionSkin, shakeCameraValues, shakeDuration, slideAnimationDuration,
       slideAnimationDistance)

namespace {

constexpr float ViewEase = 0.5f, StartEase = 0.6f;  // seconds until it follows with all its speed

// Null while no config manager is registered; callers then keep their own values.
const CameraPositionRemoteConfig* PositionRecord() {
    const Ref<RemoteConfigsManager> configs = RemoteConfigsManager::Registered();
    return configs ? &configs->GetCameraPositionRemoteConfig() : nullptr;
}

}  // namespace

void CameraController::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance() || !camera) return;
    defaultFoV = camera->fieldOfView;
    defaultFarClipPlane = camera->farPlane;
    defaultNearClipPlane = camera->nearPlane;
    // The lens pose found here is what ResetCamera goes back to, so it has to be read before
    // anything moves the lens.
    wanted = authored = {Lens().LocalPosition(), Lens().LocalEuler()};
    UrpCameraSetup::Register(effectCamera);
    speedLines.Use(speedFx);
    diveStreaks.Use(divingFx);
}

void CameraController::OnStart() { ResolveFollowReaction(); }

void CameraController::OnEnable() { Listen(EventBus::OnNextLevel, &CameraController::OnNextLevel); }

void CameraController::OnDisable() {
    chase.RestoreLivePose();
    CancelCameraMotion();
}

// The order matters: ResetCamera puts the lens at its authored pose, and the two calls after it
// replace that with the first tube view.
void CameraController::OnNextLevel() {
    chase.EndChaseRace();
    ResetCamera();
    ResetPosition();
    ResetRotation();
}

void CameraController::ResolveFollowReaction() {
    const CameraPositionRemoteConfig* const record = PositionRecord();
    if (record && record->CamXFollowReaction > 0)  // a camera that never follows is no setting
        camXFollowReaction = record->CamXFollowReaction;
}

void CameraController::InitCamera() {
    chase.EndChaseRace();
    CancelCameraMotion();
    Owner().SetPosition(startCameraControllerPosition);
    Owner().SetLocalEuler(startCameraControllerRotation);
    Lens().SetLocalEuler(startCameraLocalRotation);

    // Set anew for each race, so that values from an earlier record don't linger when the record
    // is gone or switched off.
    playerRotationWithoutChangeCameraPositionLimit = 35;
    localCameraFollowerRotationDivider = 30;
    if (const CameraPositionRemoteConfig* const record = PositionRecord(); record && record->IsEnabled) {
        playerRotationWithoutChangeCameraPositionLimit = record->PlayerRotationWithoutChangeCameraPositionLimit;
        localCameraFollowerRotationDivider = record->LocalCameraFollowerRotationDivider;
    }
    isCameraFollowing = false;
    orbit.Reset();
    const Ref<LevelManager> levels = LevelManager::Registered();
    // In slingshot mode Follow stays idle, even with isCameraFollowing set, until camEnabled is
    // turned on.
    camEnabled = !levels || !levels->IsSlingshotMode();
    playerPowerUpOffset = {};
    ResolveFollowReaction();
    StopCamSpeedParticles();
}

void CameraController::StartCamera() {
    chase.BeginChaseRace();
    isCameraFollowing = false;
    slidePull.Release();
    orbit.Reset();
    SetLevelStartView();
    ResetFoV();
    ResetFarClipPlane();
    ApplyLevelGenerationClipPlanes();
}

void CameraController::SwitchToPlayCamera() {
    isCameraFollowing = true;
    // Restarts the ease of StartEase seconds in Follow, so the rig glides from the start view
    // instead of jumping.
    followSeconds = 0;
}

// Needs a complete rider. Without one the pose is left alone, while StartCamera still resets the
// field of view and the clip planes.
void CameraController::SetLevelStartView() {
    if (!rider.IsComplete()) {
        Log::Warning("[CameraController] SetLevelStartView called before camera target was set — skipping.");
        return;
    }
    _cameraMotions.Kill();
    cameraTargetYOffset = 0;
    // Takes the full shift at once; Follow later eases from this value, so the lens doesn't drift
    // sideways at the start.
    sideways = Roll();
    Lens().SetLocalPosition({sideways, levelStartDefaultPosition.y, levelStartDefaultPosition.z});
    Lens().SetLocalEuler(levelStartDefaultRotation);
    Owner().SetPosition(rider.playerSplineFollowerGo->Position());
    Owner().SetLocalEuler({0, rider.playerSplineFollowerGo->LocalEuler().y, 0});
    // Without this, the first FollowRotation would measure its turn from the yaw of wherever the
    // rig was before.
    RememberTrackRotation();
}

void CameraController::ResetCamera() {
    chase.RestoreLivePose();
    _cameraMotions.Kill();
    wanted = authored;
    Lens().SetLocalPosition(authored.position);
    Lens().SetLocalEuler(authored.rotation);
    cameraTargetYOffset = 0;
}
void CameraController::ResetPosition() { Lens().SetLocalPosition(DefaultCameraTubeTransform().position); }
void CameraController::ResetRotation() {
    chase.RestoreLivePose();
    Lens().SetLocalEuler(DefaultCameraTubeTransform().rotation);
}
void CameraController::SetPlayView() {
    chase.RestoreLivePose();
    ResetPosition();
    ResetRotation();
}
void CameraController::LevelRig() {
    const Vector3 angles = Owner().LocalEuler();
    Owner().SetLocalEuler({angles.x, angles.y, 0});
}

void CameraController::PrepareForMainMenuView() {
    chase.EndChaseRace();
    CancelCameraMotion();
    isCameraFollowing = false;
}
// Stops the moments that own the rig, and tracked tweens. It leaves isCameraFollowing as it is, so
// following on the slide can go on.
void CameraController::CancelCameraMotion() {
    airFollow.Stop();
    pool.Stop();
    landing.Stop();
    _cameraMotions.Kill();
}

void CameraController::SetCameraTarget(Racer charController, Transform splineFollower) {
    chase.RestartChaseRig();
    rider = {charController, splineFollower};
}
// A null racer is no match, even while nobody is watched.
bool CameraController::IsCharacterCameraTarget(Racer charController) const {
    return charController && rider.characterController == charController;
}
void CameraController::SetPowerUpOffset(bool enable) {
    const CameraPositionRemoteConfig* const record = enable ? PositionRecord() : nullptr;
    playerPowerUpOffset = record ? Vector3Utils::ParseSerializable(record->PowerUpOffsetPosition) : Vector3();
}
float CameraController::DistanceFromCamera(const SceneObject& target) const {
    return Distance(Owner().Position(), target.Position());
}
// A type without an entry gets the first one. The list must not be empty, since at(0) throws then.
const CameraTubeTransform& CameraController::GetCameraTubeTransform(TubeType type) const {
    for (const CameraTubeTransform& entry : cameraTubeTransforms)
        if (entry.tubeType == type) return entry;
    return DefaultCameraTubeTransform();
}

// Writes the mode into a string of its own, so the mode of the running race stays as it was.
std::string CameraController::PreviewChaseCameraMode() {
    std::string mode;
    ChaseCamera::DecideChaseRace(mode);
    return mode;
}

void CameraController::SetCameraActive(bool isActive) { camera->SetEnabled(isActive); }
// The adjustment is switched off first, or it could change the value again. ResetFoV only switches
// it back on and sets no angle itself.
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
    // Only ever brings the plane closer: a default of 0.5 becomes 0.3, while 0.1 stays.
    camera->nearPlane = near ? Min(defaultNearClipPlane, 0.3f) : defaultNearClipPlane;
}

// Undoes the late frame in reverse: the shake went on last, so it comes off first. The writer is
// None unless Follow gets to its end.
void CameraController::OnPhysicsStep() {
    if (camera) impact.TakeBack(Lens());
    chase.RestoreLivePose();
    chase.liveWriter = ChaseLiveWriter::None;
    if (!isReviveCamera && isCameraFollowing) Follow();
}

void CameraController::OnLateFrame() {
    if (!camera) return;
    if (rider.characterController) diveStreaks.Drive(rider.DiveIntensity());
    if (effectCamera) effectCamera->fieldOfView = camera->fieldOfView;
    // Chase before shake, so that the shake moves the pose that is shown; the speed lines then
    // align with the final lens.
    chase.Apply(false);
    impact.Apply(Lens());
    speedLines.Align(Lens(), rider.Visual());
    pool.ClearTheView();
}

float CameraController::StepSeconds() { return Time::FixedStep() * TutorialSlowMotion::CameraTimeScale(); }
// A rate of 10 in a step of 0.02 s gives 0.2. The clamp keeps high rates from overshooting the
// target.
float CameraController::FollowFactor(float rate) const { return Clamp01(rate * StepSeconds()); }
Vector3 CameraController::Ahead() const { return Quaternion::Euler(0, Owner().Euler().y, 0) * Vector3::Forward(); }

// With a limit of 35 and a divider of 30, a rotation of 60 gives 2 and one of 35 gives 0. The
// value leaps as the limit is passed, which is why Follow eases it.
float CameraController::Roll() const {
    if (orbit.IsRiderOnShell()) return 0;
    const float roll = rider.characterController->GetCurrentRotation();
    return Abs(roll) > playerRotationWithoutChangeCameraPositionLimit ? roll / localCameraFollowerRotationDivider : 0;
}

void CameraController::GlideTo(Vector3 place, float share) {
    Owner().SetPosition(glide.Next(Owner().Position(), place, share));
}

void CameraController::Follow() {
    // A missing rider or camera ends the following until it is switched on again. The checks below
    // merely skip the step, and following resumes by itself.
    if (!rider.IsComplete() || !camera) {
        isCameraFollowing = false;
        return;
    }
    const CharController& character = *rider.characterController;
    if (!camEnabled || !character.IsOnTube() || !character.Owner().IsActiveInTree()) return;

    const CameraTubeTransform& view = GetCameraTubeTransform(character.GetCurrentTubeType());
    // Stores the new type while comparing it with the old one; a change of tube starts the ease of
    // the view from 0.
    if (std::exchange(viewOf, view.tubeType) != view.tubeType) viewSeconds = 0;
    // Half-way through ViewEase, at 0.25 s, SmoothStep gives 0.5, so a factor of 0.2 becomes 0.1.
    const float react = FollowFactor(camXFollowReaction) * SmoothStep(0, 1, (viewSeconds += StepSeconds()) / ViewEase);
    const Vector3 place = PlaceOnSlide(view, react);
    // The share grows with time: 0.5 after 0.3 s, then the rig stays on its place.
    if ((followSeconds += StepSeconds()) < StartEase) GlideTo(place, followSeconds / StartEase);
    else Owner().SetPosition(glide.Stay(place));
    // Comes after PlaceOnSlide, whose orbit step settles the roll used here.
    FollowRotation();

    sideways = Lerp(sideways, Roll(), FollowFactor(camXFollowReaction));
    const Vector3 target(sideways, wanted.position.y, wanted.position.z);
    Lens().SetLocalPosition(Lerp(Lens().LocalPosition(), target, react));
    Lens().SetLocalRotation(Slerp(Lens().LocalRotation(), Quaternion::Euler(wanted.rotation.x, 0, 0), react));
    // Last, because it corrects the lens in world space; the local pose set above would overwrite
    // it.
    PullOnSlide();
    chase.liveWriter = ChaseLiveWriter::Slide;
}

Vector3 CameraController::PlaceOnSlide(const CameraTubeTransform& view, float share) {
    wanted = {view.position + playerPowerUpOffset, view.rotation};
    orbit.Step(rider, Ahead(), StepSeconds(), !IsChaseCameraRace());
    // Outside closed tubes the goal is 0, so a lift left from one fades out instead of dropping.
    cameraTargetYOffset = Lerp(cameraTargetYOffset, view.tubeType == TubeType::Closed ? orbit.Lift(rider) : 0, share);
    return orbit.Turned(rider.playerSplineFollowerGo->Position() + Vector3::Up() * cameraTargetYOffset, Ahead());
}

// Turns the rig towards a yaw ahead of the track's. The turn is stored per usual step: a stored 1
// degree is 0.5 in a step of 0.01 s. With a camDriftK of 5, that leads by 0.5 / 0.05 = 10 degrees,
// the same as 1 / 0.1 in a full step.
void CameraController::FollowRotation(float share) {
    constexpr float UsualStep = 0.02f;  // seconds
    constexpr float SharpestBend = 8;   // degrees in a step; more is the beginning of a lane that leads elsewhere
    const float yaw = rider.playerSplineFollowerGo->LocalEuler().y, turned = DeltaAngle(camPrevYaw, yaw);
    const float part = Time::FixedStep() / UsualStep;  // slow motion shortens the steps, and the turn in each
    // A leap of 8 degrees or more keeps the former bend, so it doesn't throw the lead far out. The
    // rig still eases to the new yaw, from which the lead is counted.
    const float before = camSmoothDeltaYaw * part, bend = Abs(turned) < SharpestBend ? turned : before;
    const float turn = LerpAngle(before, bend, camSmoothDeltaRotSpeed * StepSeconds());
    camSmoothDeltaYaw = turn / part;
    const float ahead = yaw + turn / (camDriftK * Time::FixedStep());  // the faster the bend, the further
    const float next = LerpAngle(Owner().LocalEuler().y, ahead, cameraSmoothFollowRot * StepSeconds() * share);
    Owner().SetLocalEuler({0, next, orbit.Roll()});
    camPrevYaw = yaw;
}

void CameraController::RememberTrackRotation() {
    camSmoothDeltaYaw = 0;
    if (rider.playerSplineFollowerGo) camPrevYaw = rider.playerSplineFollowerGo->LocalEuler().y;
}

void CameraController::PullOnSlide() {
    // With no layers in the mask there is nothing to collide with, and the lens stays where Follow
    // put it.
    if (!camera || !rider.characterController->IsOnTube() || !tubeCollisionLayerMask.bits) return;
    Vector3 place = Lens().Position();
    if (slidePull.Draw(Owner().Position(), place, tubeCollisionLayerMask, StepSeconds())) Lens().SetPosition(place);
}

}  // namespace flumeway
