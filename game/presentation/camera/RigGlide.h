// Moves the camera's rig after what it follows: it goes on as it moved and turns towards the place, the more the larger
// the share; at 1 it is there. So no change of what it follows is a jolt.
#pragma once

#include "engine/core/Maths.h"

namespace flumeway {

class RigGlide {
public:
    engine::Vector3 Next(engine::Vector3 at, engine::Vector3 place, float share);

private:
    engine::Vector3 step, aim;  // the way that it expects to go in a physics step, and where it was to be then
    double movedAt = -1;        // on the physics clock
};

}  // namespace flumeway
