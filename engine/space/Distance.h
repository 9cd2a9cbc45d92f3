// How far apart two convex bodies are. A body is the hull of a few points, grown by a radius: a
// point is a sphere, two make a capsule, eight a box.
#pragma once

#include "engine/core/Maths.h"

#include <span>

namespace engine {

struct Gap {
    float distance = 0;  // between the hulls, without any radius; 0 when they touch or overlap
    Vector3 away;        // unit vector from the second hull to the first; zero when they touch or overlap
    Vector3 point;       // of the second hull, nearest to the first
};

Gap Between(std::span<const Vector3> first, std::span<const Vector3> second);

}  // namespace engine
