// Turning about a tube's axis: where a rider is on a closed tube's inner wall, and where the camera goes with it.
#pragma once

#include "engine/core/Maths.h"

namespace flumeway {

struct ClosedTubeOrbit {
    static constexpr float MinPlaneSqrMagnitude = 0.000001f;

    // Degrees from the tube's bottom to the rider, about the axis; the fallback where no angle can be told.
    static float RiderAngle(engine::Vector3 riderOffset, engine::Vector3 axis, float fallbackDeg);
    static engine::Vector3 OrbitAround(engine::Vector3 position, engine::Vector3 center, engine::Vector3 axis,
                                       float angleDeg);
};

}  // namespace flumeway
