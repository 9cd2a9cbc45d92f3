// Whether a slide can be laid along a lane. In a bend that is narrower than itself its inner rim would run backwards,
// and what riders see is a knot.
#pragma once

#include "game/race/braids/geometry/LaneLine.h"

namespace flumeway {

struct LaneShape {
    static constexpr float LeastRadius = 6;  // a slide reaches almost 5 to each side, and its rim needs some room

    // It neither bends too tightly, nor comes back to itself.
    static bool CanBeRidden(const LaneLine& lane, const LaneEnd& start, const LaneEnd& end);
    // Of the tightest bend in the plan, those in which it leaves its start and reaches its end among them.
    static float TightestRadius(const LaneLine& lane, const LaneEnd& start, const LaneEnd& end);
};

}  // namespace flumeway
