// Carries its object along a spline, in the physics step and before everything that looks where it is. It moves by
// the size of its speed in its direction, whatever the speed's sign, and stops at the ends.
#pragma once

#include "engine/space/Spline.h"

namespace engine {

enum class SplineDirection { Backward = -1, Forward = 1 };
ENUM_NAMES(SplineDirection, Backward, Forward)

class SplineFollower final : public Component {
    COMPONENT_TYPE(SplineFollower, Component)

public:
    static constexpr int ExecutionOrder = -100;

    Ref<Spline> spline;
    SplineDirection direction = SplineDirection::Forward;
    float followSpeed = 0;  // units per second
    bool follow = false;

    double Percent() const { return percent; }  // of the spline, whatever the direction
    void SetPercent(double value);              // places the object at once, also while disabled
    void Rebuild() { SetPercent(percent); }     // after another spline or direction was set

protected:
    void OnPhysicsStep() override;

private:
    double percent = 0;
};

// Position and rotation of something at a percent of the curve, looking the way that it travels.
Pose PoseOn(const SplineCurve& curve, double percent, SplineDirection direction);

}  // namespace engine
