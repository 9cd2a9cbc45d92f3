// How racers find their way where lanes part.
#pragma once

#include "engine/core/Maths.h"

namespace flumeway {

struct BraidRouter {
    // The roll, in degrees, that leads from a slide's axis to a point: 0 straight below it, 90 to the frame's right.
    static float RollTowards(engine::Vector3 axisPoint, engine::Quaternion frame, engine::Vector3 point) {
        const engine::Vector3 way = point - axisPoint;
        const float right = Dot(way, frame * engine::Vector3::Right()), up = Dot(way, frame * engine::Vector3::Up());
        return right * right + up * up < 1e-10f ? 0 : engine::Atan2(right, -up) * engine::RadiansToDegrees;
    }
};

}  // namespace flumeway
