/*
 * Poses a rider on the slide in two stages. Steering sets a wished roll, which charControlGo
 * approaches step by step at the follower's place; a cast down from that control then finds the
 * surface on which the visible body is set, leaning with its normal. The same result can come from
 * the race world instead, through ReadDotsRiderInputs and ApplyDotsRiderPose. The casts share one
 * hit, so each overwrites the last, and the control must be placed before a cast means anything.
 */
#include "game/race/riders/RiderPose.h"

#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/braids/BraidRouter.h"
#include "game/race/braids/TrackBraids.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/DistanceFromCamera.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/riders/RiderDuties.h"
#include "game/race/simulation/SlideRider.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float charNormalReaction = 15;  // per second: how fast the visible rider leans with the slide
// Limits the casts that pose the body; IsSlideBelow looks down without limit.
constexpr float SurfaceRayLength = 10;

// Euler angles here run from 0 to 360, but roll limits are signed: 350 becomes -10.
float Wrapped(float degrees) { return degrees > 180 ? degrees - 360 : degrees; }
// At a step of 0.02 this is 0.3 of the remaining angle; the clamp keeps a long step from
// overshooting.
float NormalReactionSmoothing() { return Clamp01(charNormalReaction * Time::FixedStep()); }

}  // namespace

float RiderPose::ScaledWithSlideWidth(float degrees) {
    const bool isWide = FeatureManager::IsOn(&FeatureConfiguration::WideTube);
    return isWide ? FeatureManager::Configuration().WideTube.Config().ScaleAngleWithSlideWidth(degrees) : degrees;
}

bool RiderPose::IsOnWater() const {
    constexpr float WaterAbsRotationBase = 45;
    return rider.IsOnTube() && absoluteRoll < ScaledWithSlideWidth(WaterAbsRotationBase);
}

void RiderPose::SetCurrentRotation(float rot) {
    constexpr float RotationLimit = 85;
    // A roll of 100 is held at 85 if the rider is clamped, and stays 100 otherwise.
    steeredRoll = rider.IsRotationClamped() ? Clamp(rot, -RotationLimit, RotationLimit) : rot;
    absoluteRoll = Abs(steeredRoll);
    // Comes last, because whether the rider is on water depends on the absolute roll just set.
    duties.speed.UpdateSpeedWithWater();
}

// Shows the roll at once, where CharControlUpdatePos would ease towards it. It writes steeredRoll
// and not rot, so the clamp holds for the control too.
void RiderPose::SnapControlRoll(float rot) {
    SetCurrentRotation(rot);
    const Vector3 angles = rider.charControlGo->LocalEuler();
    rider.charControlGo->SetLocalEuler({angles.x, angles.y, steeredRoll});
}

// Lanes that part: a rider stays on its own, and the player may roll over into the next.

void RiderPose::ApplyBraidLaneKeeping() {
    constexpr float BraidSplitMaxCrossRoll = 85;
    PathFollower::RollLimits limits;
    if (!rider.pathFollower->TryGetBraidRollLimits(limits)) return;
    bool left = false, right = false;
    if (rider.IsPlayer() && rider.pathFollower->TryGetBraidSplitNeighbours(left, right)) {
        // Max can only widen a limit. Both sides are positive sizes: with 40 and 40 and a
        // neighbour on the left, the roll may run from -85 to 40.
        if (left) limits.left = Max(limits.left, BraidSplitMaxCrossRoll);
        if (right) limits.right = Max(limits.right, BraidSplitMaxCrossRoll);
    }
    steeredRoll = Clamp(steeredRoll, -limits.left, limits.right);
}

void RiderPose::ResolveBraidSplitLane() {
    constexpr float BraidSplitPushedDeg = 3;
    const TrackBraids* const braids = rider.IsPlayer() ? TrackBraids::WithSections() : nullptr;
    if (!braids || !rider.pathFollower->IsFollowing() || !rider.IsOnTube() || !tubeAtBottomExists) return;
    const float roll = Wrapped(rider.charControlGo->LocalEuler().z), yaw = rider.charControlGo->Euler().y;
    PathFollower::RollLimits limits;
    const bool isLimited = rider.pathFollower->TryGetBraidRollLimits(limits);
    // Three degrees of slack keep a rider at the limit from counting as pushed: with a limit of
    // 40, a roll of 42 gives 0, 44 gives 1 and -44 gives -1.
    const int pushedSide = !isLimited                                    ? 0
                           : roll < -(limits.left + BraidSplitPushedDeg) ? -1
                           : roll > limits.right + BraidSplitPushedDeg   ? 1
                                                                         : 0;
    PathFollower::BraidSplitMove move;
    if (!rider.pathFollower->TryFindBraidSplitStrandUnder(rider.charRigidContainer->Position(), pushedSide,
                                                          braids->BraidSideRollThresholdDeg(), yaw, move))
        return;
    // Pitch comes from the new strand and yaw from the rider, with no roll, so the roll found next
    // is the full one about the new axis.
    const Quaternion frame = Quaternion::Euler(move.AxisRotation.ToEuler().x, yaw, 0);
    // Kept across the change so that steering is not lost: seen at 50 and steered to 56, the lead
    // is 6, and a new roll of -30 is steered on to -24.
    const float lead = DeltaAngle(roll, steeredRoll);  // of the steering over what is seen
    const float newRoll = BraidRouter::RollTowards(move.AxisPosition, frame, move.BodyPoint);
    // Sets both rolls to the new one; the next line then moves only the steered roll ahead of it.
    SnapControlRoll(newRoll);
    SetCurrentRotation(newRoll + lead);
    rider.pathFollower->MoveToBraidSplitStrand(move);
}

// The race world's way of posing a rider.

void RiderPose::ReadDotsRiderInputs(SlideRider& inputs, bool readTransforms) {
    // Must precede the reading of steeredRoll, or the race world would aim beyond the lane's
    // limits.
    ApplyBraidLaneKeeping();
    inputs.TargetRoll = steeredRoll;
    // If false, the three rolls and yaws already in inputs stay as they are.
    if (readTransforms) {
        inputs.ControlRoll = rider.charControlGo->LocalEuler().z;
        inputs.ControlYaw = rider.charControlGo->Euler().y;
        inputs.VisualRoll = rider.charRigidContainer->Euler().z;
    }
    inputs.RollRate = rider.controlDelay;
    // CharControlUpdatePos likewise smooths only the player's yaw.
    inputs.YawSmoothRate = rider.IsPlayer() ? rider.splineDirectionSmoothRate : 0;
    inputs.NormalReactionRate = charNormalReaction;
}

void RiderPose::ApplyDotsRiderPose(const SlideRiderPose& pose) {
    rider.charControlGo->SetPlace(pose.ControlPosition, pose.ControlRotation);
    // The control is placed in any case, the body only if the rider accepts the visual pose.
    if (rider.DotsAppliesVisualPose(pose)) rider.charRigidContainer->SetPlace(pose.VisualPosition, pose.VisualRotation);
    NoteDotsRiderPose(pose);
}

void RiderPose::NoteDotsRiderPose(const SlideRiderPose& pose) {
    rider.charVisualController->RollAnimation();
    tubeAtBottomExists = pose.SurfaceHit;
    // Measured after the body has been placed, since it reads the body's position.
    if (rider.DotsAppliesVisualPose(pose)) KeepFromControl();
}

// The rider's own way, by the same rules.

void RiderPose::CharControlUpdatePos() {
    ApplyBraidLaneKeeping();
    const float step = Time::FixedStep();
    const Vector3 course = rider.pathFollower->Owner().Euler();
    const float roll = LerpAngle(rider.charControlGo->LocalEuler().z, steeredRoll, step * rider.controlDelay);
    // Exponential easing turns equally far per second whatever the step: a rate of 10 and a step
    // of 0.02 give 0.18. The lower bounds keep the share above zero, so the yaw always moves on.
    const float part = 1 - Exp(-Max(0.01f, rider.splineDirectionSmoothRate) * Max(0.0001f, step));
    const float yaw = rider.IsPlayer() ? LerpAngle(rider.charControlGo->Euler().y, course.y, part) : course.y;
    rider.charControlGo->SetPlace(rider.pathFollower->Owner().Position(), Quaternion::Euler(course.x, yaw, roll));
}

void RiderPose::SnapCharControlAlignmentToSpline() {
    // A bot's yaw already equals the course after CharControlUpdatePos; the player's lags behind
    // and is brought level here.
    if (!rider.IsPlayer()) return;
    const Vector3 course = rider.pathFollower->Owner().Euler();
    rider.charControlGo->SetPlace(rider.pathFollower->Owner().Position(),
                                  Quaternion::Euler(course.x, course.y, steeredRoll));
}

void RiderPose::TurnBodyAlongControl() {
    const Vector3 course = rider.charControlGo->Euler();
    // The body keeps its own roll, which is eased towards the slide elsewhere.
    rider.charRigidContainer->SetEuler({course.x, course.y, rider.charRigidContainer->Euler().z});
}

bool RiderPose::RaycastDown(float range) {
    // Down is the control's own, so its roll decides which part of the slide is met.
    return RacePhysics::Raycast(rider.charControlGo->Position(), -rider.charControlGo->Up(), hit, range,
                                rider.layerMask, TriggerRule::Ignore);
}

bool RiderPose::RaycastSphere(float range) {
    constexpr float raycastSphereRadius = 0.05f;  // finds the seam that a ray slips through
    return RacePhysics::SphereCast(rider.charControlGo->Position(), raycastSphereRadius, -rider.charControlGo->Up(),
                                   hit, range, rider.layerMask, TriggerRule::Ignore);
}

// The sphere is cast only when the ray misses, and hit then holds the sphere's result.
bool RiderPose::RaycastBelow() { return RaycastDown(SurfaceRayLength) || RaycastSphere(SurfaceRayLength); }

void RiderPose::RaycastCharVisualPos() {
    if (TryApplyFarBotVisualPose()) return;
    tubeAtBottomExists = RaycastBelow();
    // Whatever the mask lets through counts as ground, but only a collider tagged as a slide moves
    // the body.
    if (tubeAtBottomExists && rider.IsOnTube() && hit.collider->Owner().HasTag(TubeTag)) UpdateCharVisualPosRaycasted();
}

void RiderPose::UpdateCharVisualPosRaycasted() {
    const float lean = Angle(hit.normal, rider.charControlGo->Up());
    // Angle has no sign, so the side supplies it: a normal tilted 20 degrees to the left stands
    // 110 from Right and adds 20 to the control's roll.
    const float side = Angle(rider.charControlGo->Right(), hit.normal) > 90 ? 1.0f : -1.0f;
    const Vector3 control = rider.charControlGo->Euler();
    const float roll =
        LerpAngle(rider.charRigidContainer->Euler().z, control.z + lean * side, NormalReactionSmoothing());
    rider.charRigidContainer->SetPlace(hit.point, Quaternion::Euler(control.x, control.y, roll));
    KeepFromControl();
}

// A bot that nobody sees closely never loses the slide for want of a hit.
bool RiderPose::TryApplyFarBotVisualPose() {
    constexpr float FarFromCamera = 40, FarFromPlayer = 45;
    if (rider.IsPlayer() || !rider.IsOnTube() || !GameManager::GameStarted() || !CameraController::Registered() ||
        !rider.distanceFromCamera)
        return false;
    // A bot must be at least 40 from the camera and, if there is a player, 45 from that one too.
    if (rider.distanceFromCamera->GetDistanceFromCamera() < FarFromCamera) return false;
    const Ref<PlayerController> player = PlayerController::Registered();
    if (player && player->characterController &&
        Distance(player->characterController->charRigidContainer->Position(), rider.charRigidContainer->Position()) <
            FarFromPlayer)
        return false;
    // Set before the cast, so a miss still counts as having the slide below.
    tubeAtBottomExists = true;
    if (RaycastBelow() && hit.collider->Owner().HasTag(TubeTag)) {
        UpdateCharVisualPosRaycasted();
        return true;
    }
    // With no slide met there is no normal to lean on, so the body goes to the control itself and
    // eases to its roll.
    const Vector3 control = rider.charControlGo->Euler();
    const float roll = LerpAngle(rider.charRigidContainer->Euler().z, control.z, NormalReactionSmoothing());
    rider.charRigidContainer->SetPlace(rider.charControlGo->Position(), Quaternion::Euler(control.x, control.y, roll));
    KeepFromControl();
    return true;
}

void RiderPose::KeepFromControl() {
    charVisualControlR = rider.CharVisualContainer->Position() - rider.charControlGo->Position();
}

// The hit is read only after the ray has met something. The first collider met must be the slide;
// anything else in the mask above it gives false.
bool RiderPose::IsSlideBelow() { return RaycastDown(Infinity) && hit.collider->Owner().HasTag(TubeTag); }

void RiderPose::CharVelocityCalculate() {
    const Vector3 at = rider.CharVisualContainer->Position();
    // A rider at rest keeps its last velocity and time, so the next move is divided by the whole
    // pause: 1 unit after 0.1 seconds gives 10.
    if (NearlyEqual(at, lastPos)) return;
    const double now = Time::PhysicsNow();
    // Two calls within one physics step have no time between them, and the test avoids dividing by
    // zero.
    if (const float seconds = float(now - lastTime); seconds > 0) velocity = (at - lastPos) / seconds;
    lastPos = at;
    lastTime = now;
}

}  // namespace flumeway
