// Moves the camera's rig after what it follows, once in a physics step. No change of what it follows is a jolt.
#pragma once

#include "engine/core/Maths.h"

#include <optional>

namespace flumeway {

class RigGlide {
public:
    // It goes on as it moved and turns towards the place, the more the larger the share; at 1 it is there.
    engine::Vector3 Next(engine::Vector3 at, engine::Vector3 place, float share);
    // It is there already, and stays. Where a slide splits into lanes, the place leaps from the middle of the slide to that
    // of a lane: there it arrives a little later.
    engine::Vector3 Stay(engine::Vector3 place);

private:
    std::optional<engine::Vector3> WayTo(engine::Vector3 place);

    engine::Vector3 step, aim;  // the way that it expects to go in a physics step, and where it was to be then
    engine::Vector3 aside;      // what is left of the place's leaps
    double movedAt = -1;        // on the physics clock
};

}  // namespace flumeway
