// Where a rider steers to on the slide and in the air, and the pose that follows from it.
#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/PowerRecords.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/braids/BraidRouter.h"
#include "game/race/braids/TrackBraids.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/DistanceFromCamera.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/riders/PlayerInputSettings.h"
#include "game/race/simulation/SlideRider.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float charNormalReaction = 15;  // per second: how fast the visible rider leans with the slide
constexpr float SurfaceRayLength = 10;
constexpr std::string_view SlideTag = "tube";

float Wrapped(float degrees) { return degrees > 180 ? degrees - 360 : degrees; }
float NormalReactionSmoothing() { return Clamp01(charNormalReaction * Time::FixedStep()); }

}  // namespace

void CharController::SetCurrentRotation(float rot) {
    constexpr float RotationLimit = 85;
    steeredRoll = IsRotationClamped() ? Clamp(rot, -RotationLimit, RotationLimit) : rot;
    absoluteRoll = Abs(currRot());
    riderSpeed.UpdateSpeedWithWater();
}

void CharController::SnapControlRoll(float rot) {
    SetCurrentRotation(rot);
    const Vector3 angles = charControlGo->LocalEuler();
    charControlGo->SetLocalEuler({angles.x, angles.y, currRot()});
}

void CharController::ControlCharacter(float rot, float totalDeltaTouch, float tilt) {
    if (!CharacterAlive() || !rotationUnlocked || _cutTubeGuidedJumpActive) return;
    charRigidController->doGlider = false;
    if (IsPlayer()) charRigidController->SetFlyControllerEnabled(!IsOnTube());
    if (IsOnTube()) ControlInTube(rot);
    else if (characterStatus == CharacterStatus::TrampolineJump)
        charRigidController->ControlInTrampAir(totalDeltaTouch);
    else if (characterStatus == CharacterStatus::ControlJumped || IsPlayer()) ControlInAir(totalDeltaTouch, tilt);
}

void CharController::ControlInAir(float rot, float tilt) {
    constexpr float HybridLift = -0.015f;  // of the gravity, for this step
    const Ref<PlayerController> player = PlayerController::Registered();
    const float tiltSpeed = player && player->inputSettings ? player->inputSettings->characterTiltAnimationSpeed : 0;
    currentTilt = Lerp(currentTilt, tilt, tiltSpeed * Time::Delta());
    charRigidController->AirControl(rot, currentTilt);
    if (!FeatureManager::IsOn(&FeatureConfiguration::HybridMeta)) return;
    CharacterBody& body = Body();
    body.AddForce(Physics::Gravity() * (HybridLift * body.mass * body.mass), CharacterBody::Force);
}

// The glider.

void CharController::OpenGlider() {
    if (std::exchange(hasGliderOpen, true)) return;
    if (const Ref<ScoreManager> score = ScoreManager::Registered()) score->GliderUsed();
    charRigidController->GliderPhysics();
    charVisualController->CharacterAnimationGlider();
}

void CharController::RotateGlider(float xRot) {
    const Vector3 angles = charRigidContainer->Euler();
    const float pitch = Clamp(Wrapped(angles.x) + xRot, 0.0f, maxGliderRotation);
    charRigidContainer->SetEuler({pitch, angles.y, angles.z});
    if (pitch > 0 && pitch < maxGliderRotation)
        charRigidController->ChangeGlideControlGravity(pitch / maxGliderRotation * maxGliderFallSpeed);
}

// Lanes that part: a rider stays on its own, and the player may roll over into the next.

void CharController::ApplyBraidLaneKeeping() {
    constexpr float BraidSplitMaxCrossRoll = 85;
    PathFollower::RollLimits limits;
    if (!pathFollower->TryGetBraidRollLimits(limits)) return;
    bool left = false, right = false;
    if (IsPlayer() && pathFollower->TryGetBraidSplitNeighbours(left, right)) {
        if (left) limits.left = Max(limits.left, BraidSplitMaxCrossRoll);
        if (right) limits.right = Max(limits.right, BraidSplitMaxCrossRoll);
    }
    steeredRoll = Clamp(currRot(), -limits.left, limits.right);
}

void CharController::ResolveBraidSplitLane() {
    constexpr float BraidSplitPushedDeg = 3;
    const TrackBraids* const braids = IsPlayer() ? TrackBraids::WithSections() : nullptr;
    if (!braids || !pathFollower->IsFollowing() || !IsOnTube() || !tubeAtBottomExists) return;
    const float roll = Wrapped(charControlGo->LocalEuler().z), yaw = charControlGo->Euler().y;
    PathFollower::RollLimits limits;
    const bool isLimited = pathFollower->TryGetBraidRollLimits(limits);
    const int pushedSide = !isLimited                                    ? 0
                           : roll < -(limits.left + BraidSplitPushedDeg) ? -1
                           : roll > limits.right + BraidSplitPushedDeg   ? 1
                                                                         : 0;
    PathFollower::BraidSplitMove move;
    if (!pathFollower->TryFindBraidSplitStrandUnder(charRigidContainer->Position(), pushedSide,
                                                    braids->BraidSideRollThresholdDeg(), yaw, move))
        return;
    const Quaternion frame = Quaternion::Euler(move.AxisRotation.ToEuler().x, yaw, 0);
    const float lead = DeltaAngle(roll, currRot());  // of the steering over what is seen
    const float newRoll = BraidRouter::RollTowards(move.AxisPosition, frame, move.BodyPoint);
    SnapControlRoll(newRoll);
    SetCurrentRotation(newRoll + lead);
    pathFollower->MoveToBraidSplitStrand(move);
}

// The race world's way of posing a rider.

void CharController::ReadDotsRiderInputs(SlideRider& rider, bool readTransforms) {
    ApplyBraidLaneKeeping();
    rider.TargetRoll = currRot();
    if (readTransforms) {
        rider.ControlRoll = charControlGo->LocalEuler().z;
        rider.ControlYaw = charControlGo->Euler().y;
        rider.VisualRoll = charRigidContainer->Euler().z;
    }
    rider.RollRate = controlDelay;
    rider.YawSmoothRate = IsPlayer() ? splineDirectionSmoothRate : 0;
    rider.NormalReactionRate = charNormalReaction;
}

void CharController::ApplyDotsRiderPose(const SlideRiderPose& pose) {
    charControlGo->SetPlace(pose.ControlPosition, pose.ControlRotation);
    charVisualController->RollAnimation();
    tubeAtBottomExists = pose.SurfaceHit;
    if (!DotsAppliesVisualPose(pose)) return;
    charRigidContainer->SetPlace(pose.VisualPosition, pose.VisualRotation);
    charVisualControlR = CharVisualContainer->Position() - charControlGo->Position();
}

// The rider's own way, by the same rules.

void CharController::CharControlUpdatePos() {
    ApplyBraidLaneKeeping();
    const float step = Time::FixedStep();
    const Vector3 course = Follower().Euler();
    const float roll = LerpAngle(charControlGo->LocalEuler().z, currRot(), step * controlDelay);
    const float part = 1 - Exp(-Max(0.01f, splineDirectionSmoothRate) * Max(0.0001f, step));
    const float yaw = IsPlayer() ? LerpAngle(charControlGo->Euler().y, course.y, part) : course.y;
    charControlGo->SetPlace(Follower().Position(), Quaternion::Euler(course.x, yaw, roll));
}

void CharController::SnapCharControlAlignmentToSpline() {
    if (!IsPlayer()) return;
    const Vector3 course = Follower().Euler();
    charControlGo->SetPlace(Follower().Position(), Quaternion::Euler(course.x, course.y, currRot()));
}

bool CharController::RaycastDown(float range) {
    return RacePhysics::Raycast(charControlGo->Position(), -charControlGo->Up(), hit, range, layerMask,
                                TriggerRule::Ignore);
}

bool CharController::RaycastSphere(float range) {
    constexpr float raycastSphereRadius = 0.05f;  // finds the seam that a ray slips through
    return RacePhysics::SphereCast(charControlGo->Position(), raycastSphereRadius, -charControlGo->Up(), hit, range,
                                   layerMask, TriggerRule::Ignore);
}

bool CharController::RaycastBelow() { return RaycastDown(SurfaceRayLength) || RaycastSphere(SurfaceRayLength); }

void CharController::RaycastCharVisualPos() {
    if (TryApplyFarBotVisualPose()) return;
    tubeAtBottomExists = RaycastBelow();
    if (tubeAtBottomExists && IsOnTube() && hit.collider->Owner().HasTag(SlideTag)) UpdateCharVisualPosRaycasted();
}

void CharController::UpdateCharVisualPosRaycasted() {
    const float lean = Angle(hit.normal, charControlGo->Up());
    const float side = Angle(charControlGo->Right(), hit.normal) > 90 ? 1.0f : -1.0f;
    const Vector3 control = charControlGo->Euler();
    const float roll = LerpAngle(charRigidContainer->Euler().z, control.z + lean * side, NormalReactionSmoothing());
    charRigidContainer->SetPlace(hit.point, Quaternion::Euler(control.x, control.y, roll));
    charVisualControlR = CharVisualContainer->Position() - charControlGo->Position();
}

// A bot that nobody sees closely never loses the slide for want of a hit.
bool CharController::TryApplyFarBotVisualPose() {
    constexpr float FarFromCamera = 40, FarFromPlayer = 45;
    if (IsPlayer() || !IsOnTube() || !GameManager::GameStarted() || !CameraController::Registered() ||
        !distanceFromCamera)
        return false;
    if (distanceFromCamera->GetDistanceFromCamera() < FarFromCamera) return false;
    const Ref<PlayerController> player = PlayerController::Registered();
    if (player && player->characterController &&
        Distance(player->characterController->charRigidContainer->Position(), charRigidContainer->Position()) <
            FarFromPlayer)
        return false;
    tubeAtBottomExists = true;
    if (RaycastBelow() && hit.collider->Owner().HasTag(SlideTag)) {
        UpdateCharVisualPosRaycasted();
        return true;
    }
    const Vector3 control = charControlGo->Euler();
    const float roll = LerpAngle(charRigidContainer->Euler().z, control.z, NormalReactionSmoothing());
    charRigidContainer->SetPlace(charControlGo->Position(), Quaternion::Euler(control.x, control.y, roll));
    charVisualControlR = CharVisualContainer->Position() - charControlGo->Position();
    return true;
}

void CharController::CharVelocityCalculate() {
    const Vector3 at = CharVisualContainer->Position();
    if (NearlyEqual(at, lastPos)) return;
    const double now = Time::PhysicsNow();
    if (const float seconds = float(now - lastTime); seconds > 0) poseVelocity = (at - lastPos) / seconds;
    lastPos = at;
    lastTime = now;
}

}  // namespace flumeway
