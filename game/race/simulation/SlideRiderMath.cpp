/*
 * Moves a rider along its tube's spline and derives three poses from the new place: the follower
 * on the spline, the control pose with its smoothed heading and roll, and the visual pose on the
 * surface below. The angles start from those the last step left in the rider and are written back,
 * so they go on turning even when the travel is 0.
 */
#include "game/race/simulation/SlideRiderMath.h"

#include "engine/space/CollisionWorld.h"
#include "game/race/simulation/SlideTube.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr CollisionFilter SurfaceFilter{SlidePhysicsCategories::Character, SlidePhysicsCategories::SlideRide};

// A rider that waits comes to rest on its target instead of creeping towards it.
float Settle(float angle, float target, bool waiting) {
    constexpr float SettleDegrees = 0.001f;
    return waiting && Abs(DeltaAngle(angle, target)) < SettleDegrees ? target : angle;
}

}  // namespace

SlideRiderPose SlideRiderMath::Step(SlideRider& rider, const SlideTube& tube, const CollisionWorld& collisions,
                                    float deltaTime, float travel) {
    if (travel > 0) rider.Percent = tube.Spline.Travel(rider.Percent, tube.Backward ? -travel : travel);

    const SplineSample sample = tube.Spline.Evaluate(rider.Percent);
    SlideRiderPose pose;
    pose.Percent = rider.Percent;
    pose.FollowerPosition = pose.ControlPosition = sample.position;
    pose.FollowerRotation = Quaternion::LookRotation(tube.Backward ? -sample.forward : sample.forward, sample.up);

    const Vector3 course = pose.FollowerRotation.ToEuler();
    const bool waiting = !rider.Moving;
    const float roll =
        Settle(LerpAngle(rider.ControlRoll, rider.TargetRoll, rider.RollRate * deltaTime), rider.TargetRoll, waiting);
    float yaw = course.y;
    if (rider.YawSmoothRate > 0) {
        // The share depends on the time passed: rate 5 over 0.02 seconds closes 1 - e^-0.1, about
        // 0.095 of the gap.
        const float part = 1 - Exp(-Max(rider.YawSmoothRate, 0.01f) * Max(deltaTime, 0.0001f));
        yaw = Settle(LerpAngle(rider.ControlYaw, yaw, part), yaw, waiting);
    }
    pose.ControlRotation = Quaternion::Euler(course.x, yaw, roll);
    // Stored within one turn, so the angles do not grow from step to step.
    rider.ControlYaw = Repeat(yaw, 360);
    rider.ControlRoll = Repeat(roll, 360);

    // The visible rider stands on the slide below and leans with it.
    const Vector3 up = pose.ControlRotation * Vector3::Up();
    ClosestHit below(sample.position);
    // Down is meant as the control pose has it, not the world, so a rider rolled up the side finds
    // the wall beneath it.
    collisions.Ray(sample.position, up * -rider.SurfaceRayLength, SurfaceFilter, below);
    // Without a surface the visual roll stays where it was, ready for the next hit.
    if (!below) return pose;
    const float lean = Angle(below.hit.normal, up);
    const bool toTheLeft = Dot(pose.ControlRotation * Vector3::Right(), below.hit.normal) < 0;
    // The lean is added to the roll: a roll of 350 with 20 to the left gives 370, which is stored
    // as 10 once reached.
    const float target = (toTheLeft ? lean : -lean) + Repeat(roll, 360);
    const float visualRoll =
        Settle(LerpAngle(rider.VisualRoll, target, rider.NormalReactionRate * deltaTime), target, waiting);
    pose.SurfaceHit = true;
    pose.VisualPosition = below.hit.point;
    pose.VisualRotation = Quaternion::Euler(course.x, yaw, visualRoll);
    rider.VisualRoll = Repeat(visualRoll, 360);
    return pose;
}

}  // namespace flumeway
