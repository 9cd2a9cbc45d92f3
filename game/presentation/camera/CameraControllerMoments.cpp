// What takes the rig over for a while: flights, landings, the finish, a fall, a revival, aiming.
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/picture/Environment.h"
#include "game/foundation/FeatureConfiguration.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/CameraPositionRemoteConfig.h"
#include "game/foundation/records/RiderRecords.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float DefaultAirDeltaY = 1.4f;                      // of the rig above the body
constexpr float FullDivePitchDeg = 25, DivePullbackZ = 1.5f;  // at full dive
constexpr float SlingshotAimPitchDeg = 25, SlingshotAimHeightOffset = 2, SlingshotAimPullback = 10;
constexpr Vector3 SlingshotAhead{0, 2, -3};  // in the rider's own space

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
    _airCameraCollisionPull = 0;
    ForgetAirYaw();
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
    cameraLocalPositionTarget = slingshot ? slingshotAirPosition : airPosition;
    cameraLocalRotationTarget = slingshot ? slingshotAirRotation : airRotation;
    const Ref<SlingshotModeManager> mode = SlingshotModeManager::Registered();
    const float duration = slingshot && mode ? mode->CameraTransitionDuration() : 1 / Max(jumpTransitionSpeed, 0.01f);
    for (float elapsed = 0; elapsed < duration && GameManager::GameStarted(); elapsed += StepSeconds()) {
        if (slingshot) SlingshotAirStep(elapsed / duration);
        else AirStep(elapsed / duration);
        co_await NextPhysicsStep();
    }
    if (slingshot) Lens().SetLocalPlace(cameraLocalPositionTarget, Quaternion::Euler(cameraLocalRotationTarget));
    for (;;) {
        if (slingshot) SlingshotAirStep(1);
        else AirStep(1);
        co_await NextPhysicsStep();
    }
}

// t: share of the way from the slide's view to the air's.
void CameraController::AirStep(float t) {
    const SceneObject& body = Body();
    const float yaw = LerpAngle(Owner().LocalEuler().y, body.LocalEuler().y, t);
    GlideTo(body.Position() + AirOffset(), t);
    SampleAirYaw(yaw);
    Owner().SetLocalEuler({0, yaw, EaseOutClosedTubeOrbit()});

    const float dive = DiveIntensity();
    const Vector3 angles = cameraLocalRotationTarget;
    const float pitch =
        Clamp(DeltaAngle(0, angles.x + FullDivePitchDeg * dive), -gameFeelAirMaxPitchDeg, gameFeelAirMaxPitchDeg);
    if (t < 1) {
        Lens().SetLocalPosition(Lerp(Lens().LocalPosition(), cameraLocalPositionTarget, t));
        const Quaternion turned = Slerp(Lens().LocalRotation(), Quaternion::Euler(angles), t);
        Lens().SetLocalRotation(Slerp(turned, Quaternion::Euler(pitch, angles.y, angles.z), t));
        Vector3 place = Lens().LocalPosition();
        place.z = Lerp(place.z, cameraLocalPositionTarget.z - DivePullbackZ * dive, t);
        Lens().SetLocalPosition(place);
    } else {
        Lens().SetLocalRotation(Quaternion::Euler(pitch, angles.y, angles.z));
        Lens().SetLocalPosition({0, cameraLocalPositionTarget.y, cameraLocalPositionTarget.z - DivePullbackZ * dive});
    }
    PullInAir(body.Position());
    StayAboveSea();
    chase.liveWriter = ChaseLiveWriter::Air;
}

// Who falls into it is seen from above.
void CameraController::StayAboveSea() {
    constexpr float Least = 2;
    const Vector3 place = Lens().Position();
    Lens().SetPosition({place.x, Max(place.y, Environment::Current().seaLevel + Least), place.z});
}

void CameraController::SlingshotAirStep(float t) {
    const SceneObject& body = Body();
    const SceneObject& visual = *Visual();
    const Ref<SlingshotModeManager> mode = SlingshotModeManager::Registered();
    const Vector3 place = body.Position() + slingshotAirDeltaPos + visual.Rotation() * SlingshotAhead;
    const Quaternion turn =
        Quaternion::Euler(visual.Euler().x + (mode ? mode->CameraRotationOffset() : 0), body.Euler().y, 0);
    const Quaternion lens = Quaternion::Euler(cameraLocalRotationTarget);
    if (t >= 1) SampleAirYaw(body.LocalEuler().y);
    Owner().SetPosition(Lerp(Owner().Position(), place, t));
    Owner().SetRotation(t < 1 ? Lerp(Owner().Rotation(), turn, t) : turn);
    if (t < 1) Lens().SetLocalPosition(Lerp(Lens().LocalPosition(), cameraLocalPositionTarget, t));
    Lens().SetLocalRotation(Slerp(Lens().LocalRotation(), lens, t < 1 ? t : camXFollowReaction * Time::Delta()));
}

void CameraController::SampleAirYaw(float yaw) {
    const float dt = Time::FixedStep();
    float rate = _hasAirYawSample && dt > 0 ? DeltaAngle(_prevAirYaw, yaw) / dt : 0;
    _hasAirYawSample = true;
    _prevAirYaw = yaw;
    const CorePolishRemoteConfig& polish = FeatureManager::Configuration().CorePolishConfig.Config();
    if (polish.IsAirTurnLeanActive(LevelManager::HasNormalLevel())) {
        const float share = Clamp01(1 - Exp(-Max(polish.AirTurnYawRateSmoothSpeed, 0.0f) * dt));
        rate = _smoothedAirYawRateDegPerSec += (rate - _smoothedAirYawRateDegPerSec) * share;
    }
    AirYawRateDegPerSec = rate;
}
void CameraController::ForgetAirYaw() {
    _hasAirYawSample = false;
    AirYawRateDegPerSec = _smoothedAirYawRateDegPerSec = 0;
}

void CameraController::CharacterLandedStartFollow() {
    chase.RestoreLivePose();
    ForgetAirYaw();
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
        const CameraTubeTransform& view = GetCameraTubeTransform(characterController->GetCurrentTubeType());
        cameraLocalPositionTarget = view.position + playerPowerUpOffset;
        cameraLocalRotationTarget = view.rotation;
        StepClosedTubeOrbit();
        cameraTargetYOffset = Lerp(cameraTargetYOffset, view.tubeType == TubeType::Closed ? ClosedTubeLift() : 0, t);
        const Vector3 place = OrbitedPosition(playerSplineFollowerGo->Position() + Vector3::Up() * cameraTargetYOffset);
        GlideTo(place, t);
        FollowRotation(SmoothStep(0, 1, t * 2));  // who lands across the slide turns at once; the view does not
        Lens().SetLocalPosition(Lerp(Lens().LocalPosition(), cameraLocalPositionTarget + Vector3(Roll(), 0, 0), t));
        Lens().SetLocalRotation(Slerp(Lens().LocalRotation(), Quaternion::Euler(cameraLocalRotationTarget), t));
        if (_closedTubeRiderOnShell) PullOnSlide();
        chase.liveWriter = ChaseLiveWriter::Landing;
        co_await NextPhysicsStep();
    }
    Lens().SetLocalEuler(cameraLocalRotationTarget);
    sideways = Lens().LocalPosition().x;
    RememberTrackRotation();
    camEnabled = true;
    Follow();
}

void CameraController::CharacterLanded() {
    chase.RestoreLivePose();
    airFollow.Stop();
    camEnabled = false;
    ResetPosition();
    ResetRotation();
}

void CameraController::FinishJump() {
    chase.RestoreLivePose();
    chase.HandOverChase();
    finishFollow.Stop();
    airFollow.Stop();
    landing.Stop();
    ResetClosedTubeOrbit(true);
    finishFollow = StartRoutine(FinishFollow());
}

void CameraController::DiveAfterRider() {
    isUnderWater = true;
    StandByPool(poolPosition, 1);
    Lens().LookAt(Body().Position());
}

// Above the surface or below it, never in it: that would be seen edge-on.
void CameraController::StandByPool(Vector3 stand, float share) {
    constexpr float Below = 1.4f, Above = 2.4f, Near = 9;  // metres from the surface
    constexpr float Room = 1.2f;  // of the pool's radius: inside its basin, and before the crowd
    Lens().SetLocalPosition(stand);
    const Ref<GameManager> game = GameManager::Registered();
    Bounds water;
    if (!game || !game->poolController || !game->poolController->TryGetWaterSurfaceBounds(water)) return;
    const float surface = water.center.y + water.extents.y;
    const float height = Body().Position().y - surface;
    Vector3 place = Lens().Position();
    place.y = isUnderWater ? Min(place.y, surface - Below) : Max(place.y, surface + Above);
    const Vector3 out{place.x - water.center.x, 0, place.z - water.center.z};
    const float tooFar = Max(out.Length() - water.extents.x * Room, 0.0f);
    place -= out.Normalized() * (tooFar * share * SmoothStep(0, 1, 1 - height / Near));
    const float pulledIn = stand.XZ().Length() - (place - Owner().Position()).XZ().Length();
    if (!isUnderWater) place.y += Max(pulledIn, 0.0f);  // it looks down on who dives by the rim, from no nearer
    Lens().SetPosition(place);
}

// Comes down to the rider and circles it, for as long as the pool has the picture.
Routine CameraController::FinishFollow() {
    constexpr float duration = 3, turnEase = 0.8f;  // seconds
    constexpr float sideOffset = -1.5f, mostAside = 0.1f, forwardOffset = -0.5f;
    constexpr float stretchedOut = 1.4f;                 // so far before its body is the middle of who dives
    const auto turnRate = float(Random::Range(20, 30));  // degrees per second
    const double start = Time::Now();
    const Vector3 from = Lens().LocalPosition();
    isUnderWater = false;
    Vector3 look;
    for (float t = 0; t < 1; t = float((Time::Now() - start) / double(duration))) {
        const SceneObject& body = Body();
        GlideTo(body.Position(), t);
        Circle(turnRate);
        StandByPool(isUnderWater ? poolPosition : Lerp(from, divePosition, t), t);
        look = body.Position() + YawOnly(body.Rotation()) * Vector3::Forward() * (forwardOffset + stretchedOut);
        const Quaternion before = Lens().Rotation();
        Lens().LookAt(look);
        Lens().SetRotation(Slerp(before, Lens().Rotation(), t * duration / turnEase));
        co_await NextPhysicsStep();
    }
    for (;;) {
        Circle(turnRate * 0.5f);
        Owner().SetPosition(Body().Position());
        StandByPool(isUnderWater ? poolPosition : divePosition, 1);
        const float away = Distance(Lens().Position(), Owner().Position());  // from close by it must aim closer, too
        const Vector3 target = Owner().Position() + Owner().Right() * Max(sideOffset, -mostAside * away);
        const Vector3 eased = Lerp(look, target, 12 * Time::Delta());
        look = {eased.x, target.y, eased.z};
        Lens().LookAt(look);
        co_await NextPhysicsStep();
    }
}

void CameraController::Circle(float degreesPerSecond) {
    Vector3 angles = Owner().LocalEuler();
    angles.y -= degreesPerSecond * Time::FixedStep();
    Owner().SetLocalEuler(angles);
}

void CameraController::WatchStage(Transform stage) {
    finishFollow.Stop();
    finishFollow = StartRoutine(StageFollow(stage));
}

// Sways from one side of the stage's middle to the other.
Routine CameraController::StageFollow(Transform stage) {
    constexpr float aside = 9, pace = 0.8f;  // degrees; radians per second
    const float widest = Atan2(Tan(stageFieldOfView * 0.5f * DegreesToRadians) * 0.5625f, camera->Aspect());
    SetFoV(Max(stageFieldOfView, 2 * widest * RadiansToDegrees));  // narrow pictures show as much to the sides
    for (float seconds = 0; stage; seconds += Time::FixedStep()) {
        const float yaw = stage->Euler().y + 180 + aside * Cos(pace * seconds);
        Owner().SetPlace(stage->Position(), Quaternion::Euler(0, yaw, 0));
        Lens().SetLocalPosition(stagePosition);
        Lens().LookAt(stage->Position() + Vector3::Up() * stageLookHeight);
        co_await NextPhysicsStep();
    }
}

void CameraController::GameOverCamera() {
    chase.RestoreLivePose();
    chase.HandOverChase();
    airFollow.Stop();
    landing.Stop();
    isCameraFollowing = false;
    ResetClosedTubeOrbit(true);
    _cameraMotions.Kill();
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
    ResetClosedTubeOrbit(true);
}

void CameraController::FocusOnTarget(Vector3 targetPosition) {
    chase.RestoreLivePose();
    chase.HandOverChase();
    CancelCameraMotion();
    camEnabled = isCameraFollowing = false;
    ResetClosedTubeOrbit(false);
    ResetFarClipPlane();
    Owner().SetPlace(targetPosition, Quaternion::Identity());
    const Quaternion aim = Quaternion::Euler(SlingshotAimPitchDeg, 0, 0);
    Lens().SetLocalPlace(Vector3::Down() * SlingshotAimHeightOffset + aim * Vector3::Back() * SlingshotAimPullback,
                         aim);
}

}  // namespace flumeway
