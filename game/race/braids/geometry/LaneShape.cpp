/*
 * Finds the tightest bend of a lane, with the turns out of its start and into its end measured
 * apart from the rest, and combines that with a test of the lane against itself. The self test
 * needs 30 units at each end and 40 between, so it cannot fail a lane shorter than 100.
 */
#include "game/race/braids/geometry/LaneShape.h"

#include "game/race/braids/geometry/DownhillShortcutGeometry.h"
#include "game/race/braids/geometry/IntertwinedClearance.h"

namespace flumeway {

using namespace engine;
using namespace LaneLines;

namespace {

// Curves with short handles turn between their first points, which stand too close together to show a bend.
template <class Iterator>
float EndRadius(Iterator end, Iterator otherEnd, Vector2 heading) {
    constexpr float Reach = 6;
    Vector2 way;
    for (Iterator point = end; point != otherEnd && way.Length() < Reach; ++point) way = (*point - *end).XZ();
    const float aside = Abs(Dot(way, Right(heading)));
    if (Dot(way, heading) < 0) return 0;
    // The radius of the circle that touches the heading at the end and passes through the point
    // reached. A point 6 away and 3 aside gives 36 / 6 = 6, which just meets LeastRadius.
    return aside > 0.001f ? way.LengthSquared() / (2 * aside) : Infinity;
}

}  // namespace

bool LaneShape::CanBeRidden(const LaneLine& lane, const LaneEnd& start, const LaneEnd& end) {
    std::string crossing;
    return TightestRadius(lane, start, end) >= LeastRadius &&
           IntertwinedClearance::LanesClear(std::span(&lane, 1), crossing);
}

float LaneShape::TightestRadius(const LaneLine& lane, const LaneEnd& start, const LaneEnd& end) {
    const float ends = Min(EndRadius(lane.begin(), lane.end(), PlanHeading(start.direction)),
                           EndRadius(lane.rbegin(), lane.rend(), -PlanHeading(end.direction)));
    return Min(ends, DownhillShortcutGeometry::PlanRadius(lane));
}

}  // namespace flumeway
