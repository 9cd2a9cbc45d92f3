// The way of who falls through the air towards a pool, as exactly as a picture needs it.
#pragma once

#include "engine/core/Maths.h"

namespace flumeway {

struct DiveArc {
    engine::Vector3 place, speed;  // now; metres, and metres per second

    float SecondsTo(float height) const;  // until he falls through it; 0: he has
    engine::Vector3 After(float seconds) const;
};

}  // namespace flumeway
