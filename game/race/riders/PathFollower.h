// Carries one object along the track's tubes. A racer that the race world drives keeps its follower component only
// as a record of its inputs: whether it moves, and how fast.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class SplineFollower;
}

namespace flumeway {

class PathFollower : public engine::Component {
    COMPONENT_TYPE(PathFollower, engine::Component)

public:
    engine::Ref<engine::SplineFollower> splineFollower;

    void StopFollow();

    // The race world takes the racer over, and gives it back.
    void AttachDots();
    void DetachDots();
    bool IsDotsDriven() const { return dotsDriven; }
    void SetDotsPercent(double percent) { dotsPercent = percent; }

private:
    bool dotsDriven = false;
    double dotsPercent = 0;  // on the current tube, written by the race world in each step
};

}  // namespace flumeway
