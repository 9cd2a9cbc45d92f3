/*
 * Moves an object along a curve: each physics step turns the speed into a distance, Travel() turns
 * that into a new percent, and SetPercent() stores it and places the object.
 */
#include "engine/space/SplineFollower.h"

#include "engine/core/Time.h"

#include <algorithm>

namespace engine {

FIELDS(SplineFollower, spline, direction, followSpeed, follow, percent)

Pose PoseOn(const SplineCurve& curve, double percent, SplineDirection direction) {
    const SplineSample sample = curve.Evaluate(percent);
    const float side = direction == SplineDirection::Backward ? -1 : 1;
    return {sample.position, Quaternion::LookRotation(sample.forward * side, sample.up)};
}

void SplineFollower::SetPercent(double value) {
    percent = std::clamp(value, 0.0, 1.0);
    // The percent is kept even without a spline, so Rebuild() can apply it once one is set.
    if (!spline) return;
    const Pose pose = PoseOn(spline->Curve(), percent, direction);
    Owner().SetPlace(pose.position, pose.rotation);
}

void SplineFollower::OnPhysicsStep() {
    if (!follow || !spline) return;
    const float distance = Abs(followSpeed) * Time::FixedStep();
    SetPercent(spline->Curve().Travel(percent, direction == SplineDirection::Backward ? -distance : distance));
}

}  // namespace engine
