// What takes the rig over for a while: flights, landings, the finish, a fall, a revival, aiming.
#include "engine/core/Time.h"
#include "engine/picture/Environment.h"
#include "game/foundation/records/CameraPositionRemoteConfig.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float DefaultAirDeltaY = 1.4f;                      // of the rig above the body
constexpr float FullDivePitchDeg = 25, DivePullbackZ = 1.5f;  // at full dive
constexpr float SlingshotAimPitchDeg = 25, SlingshotAimHeightOffset = 2, SlingshotAimPullback = 10;
constexpr Vector3 SlingshotAhead{0, 2, -3};  // in the rider's own space
constexpr const char* ClosedTubeShellLayerName = "tubeOuter";

bool IsSlingshot() {
    const Ref<LevelManager> levels = LevelManager::Registered();
    return levels && levels->IsSlingshotMode();
}

}  // namespace

Vector3 CameraController::AirOffset() {
    const Ref<RemoteConfigsManager> configs = RemoteConfigsManager::Registered();
    const bool remote = configs && configs->GetCameraPositionRemoteConfig().IsEnabled;
    return {0, remote ? configs->GetCameraPositionRemoteConfig().AirDeltaPosY : DefaultAirDeltaY, 0};
}

void CameraController::StartCameraAirFollow() {
    chase.RestoreLivePose();
    airPull.Release();
    airTurn.Forget();
    if (landing.IsRunning()) {
        landing.Stop();
        camEnabled = true;
    }
    _cameraMotions.Kill();
    airFollow.Stop();
    airFollow = StartRoutine(AirFollow());
}

Routine CameraController::AirFollow() {
    const bool slingshot = IsSlingshot();
    wanted = slingshot ? LensPose{slingshotAirPosition, slingshotAirRotation} : LensPose{airPosition, airRotation};
    const Ref<SlingshotModeManager> mode = SlingshotModeManager::Registered();
    const float duration = slingshot && mode ? mode->CameraTransitionDuration() : 1 / Max(jumpTransitionSpeed, 0.01f);
    for (float elapsed = 0; elapsed < duration && GameManager::GameStarted(); elapsed += StepSeconds()) {
        if (slingshot) SlingshotAirStep(elapsed / duration);
        else AirStep(elapsed / duration);
        co_await NextPhysicsStep();
    }
    if (slingshot) Lens().SetLocalPlace(wanted.position, Quaternion::Euler(wanted.rotation));
    for (;;) {
        if (slingshot) SlingshotAirStep(1);
        else AirStep(1);
        co_await NextPhysicsStep();
    }
}

// t: share of the way from the slide's view to the air's.
void CameraController::AirStep(float t) {
    const SceneObject& body = rider.Body();
    constexpr float Quickest = 240;  // degrees per second; a shark turns towards its slide at once, the view does not
    const float before = Owner().LocalEuler().y;
    const float yaw = MoveTowardsAngle(before, LerpAngle(before, body.LocalEuler().y, t), Quickest * StepSeconds());
    GlideTo(body.Position() + AirOffset(), t);
    airTurn.Sample(yaw);
    Owner().SetLocalEuler({0, yaw, orbit.EaseOut(StepSeconds())});

    const float dive = rider.DiveIntensity();
    const Vector3 angles = wanted.rotation;
    const float pitch =
        Clamp(DeltaAngle(0, angles.x + FullDivePitchDeg * dive), -gameFeelAirMaxPitchDeg, gameFeelAirMaxPitchDeg);
    if (t < 1) {
        Lens().SetLocalPosition(Lerp(Lens().LocalPosition(), wanted.position, t));
        const Quaternion turned = Slerp(Lens().LocalRotation(), Quaternion::Euler(angles), t);
        Lens().SetLocalRotation(Slerp(turned, Quaternion::Euler(pitch, angles.y, angles.z), t));
        Vector3 place = Lens().LocalPosition();
        place.z = Lerp(place.z, wanted.position.z - DivePullbackZ * dive, t);
        Lens().SetLocalPosition(place);
    } else {
        Lens().SetLocalRotation(Quaternion::Euler(pitch, angles.y, angles.z));
        Lens().SetLocalPosition({0, wanted.position.y, wanted.position.z - DivePullbackZ * dive});
    }
    PullInAir(body.Position());
    StayAboveSea();
    chase.liveWriter = ChaseLiveWriter::Air;
}

// Only a closed tube that hides the rider draws it in; then other slides do, too.
void CameraController::PullInAir(Vector3 body) {
    if (!camera || !tubeCollisionLayerMask.bits) return;
    const int shellLayer = Layers::Find(ClosedTubeShellLayerName);
    const LayerMask shell{shellLayer >= 0 ? 1u << shellLayer : 0};
    Vector3 place = Lens().Position();
    const float length = Distance(body, place);
    RaceHit hit;
    const bool isHidden = length > 0 && shell.bits &&
                          RacePhysics::Raycast(body, (place - body) / length, hit, length, shell, TriggerRule::Ignore);
    const LayerMask layers{isHidden ? tubeCollisionLayerMask.bits | shell.bits : 0};
    if (airPull.Draw(body, place, layers, StepSeconds())) Lens().SetPosition(place);
}

// Who falls into it is seen from above.
void CameraController::StayAboveSea() {
    constexpr float Least = 2;
    const Vector3 place = Lens().Position();
    Lens().SetPosition({place.x, Max(place.y, Environment::Current().seaLevel + Least), place.z});
}

void CameraController::SlingshotAirStep(float t) {
    const SceneObject &body = rider.Body(), &visual = *rider.Visual();
    const Ref<SlingshotModeManager> mode = SlingshotModeManager::Registered();
    const Vector3 place = body.Position() + slingshotAirDeltaPos + visual.Rotation() * SlingshotAhead;
    const Quaternion turn =
        Quaternion::Euler(visual.Euler().x + (mode ? mode->CameraRotationOffset() : 0), body.Euler().y, 0);
    const Quaternion lens = Quaternion::Euler(wanted.rotation);
    if (t >= 1) airTurn.Sample(body.LocalEuler().y);
    Owner().SetPosition(Lerp(Owner().Position(), place, t));
    Owner().SetRotation(t < 1 ? Lerp(Owner().Rotation(), turn, t) : turn);
    if (t < 1) Lens().SetLocalPosition(Lerp(Lens().LocalPosition(), wanted.position, t));
    Lens().SetLocalRotation(Slerp(Lens().LocalRotation(), lens, t < 1 ? t : camXFollowReaction * Time::Delta()));
}

void CameraController::CharacterLandedStartFollow() {
    chase.RestoreLivePose();
    airTurn.Forget();
    camPrevYaw = Owner().LocalEuler().y;
    RememberTrackRotation();
    airFollow.Stop();
    landing.Stop();
    landing = StartRoutine(LandingTransition());
}

Routine CameraController::LandingTransition() {
    camEnabled = false;
    const float duration = 1 / Max(landingTransitionSpeed, 0.01f);
    for (float elapsed = 0; elapsed < duration; elapsed += StepSeconds()) {
        const float t = elapsed / duration;
        GlideTo(PlaceOnSlide(GetCameraTubeTransform(rider.characterController->GetCurrentTubeType()), t), t);
        FollowRotation(SmoothStep(0, 1, t * 2));  // who lands across the slide turns at once; the view does not
        Lens().SetLocalPosition(Lerp(Lens().LocalPosition(), wanted.position + Vector3(Roll(), 0, 0), t));
        Lens().SetLocalRotation(Slerp(Lens().LocalRotation(), Quaternion::Euler(wanted.rotation), t));
        if (orbit.IsRiderOnShell()) PullOnSlide();
        chase.liveWriter = ChaseLiveWriter::Landing;
        co_await NextPhysicsStep();
    }
    Lens().SetLocalEuler(wanted.rotation);
    sideways = Lens().LocalPosition().x;
    RememberTrackRotation();
    camEnabled = true;
    Follow();
}

void CameraController::CharacterLanded() {
    airFollow.Stop();
    camEnabled = false;
    SetPlayView();
}

void CameraController::FinishJump() {
    chase.HandOverChase();
    airFollow.Stop();
    landing.Stop();
    orbit.Reset();
    LevelRig();
    pool.Follow();
}

void CameraController::GameOverCamera() {
    chase.HandOverChase();
    airFollow.Stop();
    landing.Stop();
    isCameraFollowing = false;
    orbit.Reset();
    LevelRig();
    ShakeCamera([this] {
        const Ref<SceneObject> lens = &Lens();
        _cameraMotions.Track(Tween(lens->LocalPosition(), failScreeCamLocalPos, shakeDuration,
                                   [=](Vector3 place) { lens->SetLocalPosition(place); })
                                 .Link(lens)
                                 .Start());
        _cameraMotions.Track(Tween(lens->LocalEuler(), failScreenCamLocalRot, shakeDuration,
                                   [=](Vector3 angles) { lens->SetLocalEuler(angles); })
                                 .Link(lens)
                                 .Start());
    });
}

void CameraController::ReviveCamera() {
    chase.ResetChaseForRevive();
    airFollow.Stop();
    landing.Stop();
    RememberTrackRotation();
    isCameraFollowing = camEnabled = true;
    orbit.Reset();
    Owner().SetLocalEuler({0, camPrevYaw, 0});  // along the track, in whatever direction he fell
    Follow();                                   // in this picture already
}

void CameraController::FocusOnTarget(Vector3 targetPosition) {
    chase.HandOverChase();
    CancelCameraMotion();
    camEnabled = isCameraFollowing = false;
    orbit.Reset();
    ResetFarClipPlane();
    Owner().SetPlace(targetPosition, Quaternion::Identity());
    const Quaternion aim = Quaternion::Euler(SlingshotAimPitchDeg, 0, 0);
    Lens().SetLocalPlace(Vector3::Down() * SlingshotAimHeightOffset + aim * Vector3::Back() * SlingshotAimPullback,
                         aim);
}

}  // namespace flumeway
