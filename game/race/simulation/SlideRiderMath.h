// Moves one rider along its tube and finds its pose there.
#pragma once

#include "game/race/simulation/SlideRider.h"

namespace engine {
class CollisionWorld;
}

namespace flumeway {

struct SlideTube;

class SlideRiderMath {
public:
    // `travel` is the way to go along the spline; 0 places the rider where it is.
    static SlideRiderPose Step(SlideRider& rider, const SlideTube& tube, const engine::CollisionWorld& collisions,
                               float deltaTime, float travel);
};

}  // namespace flumeway
