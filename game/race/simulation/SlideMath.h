// Where a ray meets a slide's exact surface: its cross-section at one place of the spline, drawn out along the
// spline's direction. What riders stand on is the mesh made from it, with a ring each metre.
#pragma once

#include "engine/space/SlideSurface.h"

namespace flumeway {

struct SlideSurfaceHit {
    engine::Vector3 Point, Normal;  // the normal faces the ray
    float Distance = 0;             // in lengths of the direction
    int SegmentIndex = 0;           // of the cross-section: from this point to the next
    float SegmentT = 0;             // the place between the two
};

class SlideMath {
public:
    static bool RaycastSurface(const engine::SlideSection& section, const engine::SplineSample& frame,
                               engine::Vector3 origin, engine::Vector3 direction, float maxDistance,
                               SlideSurfaceHit& hit);
};

}  // namespace flumeway
