/*
 * Turns three flown arcs into a space in which points can be placed or tested by fraction of
 * flight, side offset and height. The constructor lays a table of lengths along the neutral arc
 * and tables of horizontal distance from the launch along the two edges. Each query first finds
 * its place on the neutral arc by length, then reads the edge's height at the same horizontal
 * distance. Nothing changes after construction, and the arcs must not be empty.
 */
#include "game/race/skyroutes/planning/SkyArcBand.h"

#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float NEAR_ZERO = SkyRouteConstants::NEAR_ZERO;

// How far `target` is between two values of a table.
float PartOf(const std::vector<float>& table, size_t from, size_t to, float target) {
    // Equal entries, as at a table's end where both indices are the same, give 0, which avoids a
    // division by zero and keeps the first point.
    const float length = table[to] - table[from];
    return length > NEAR_ZERO ? (target - table[from]) / length : 0;
}

}  // namespace

// The heading is flattened before it is normalised, so a steep flight still gives an axis one
// metre long and side offsets stay true metres.
Vector3 SideAxisOf(Vector3 heading) {
    const Vector3 flat{heading.x, 0, heading.z};
    return flat.LengthSquared() > NEAR_ZERO ? Cross(Vector3::Up(), flat.Normalized()) : Vector3::Right();
}

// Members are set in the order in which the class declares them: the launch point must come before
// the horizontal tables, which measure from it, and the cumulative table before the total length.
SkyArcBand::SkyArcBand(Arc neutralArc, Arc lowerEdge, Arc upperEdge)
    : neutral(std::move(neutralArc)),
      lower(std::move(lowerEdge)),
      upper(std::move(upperEdge)),
      _launchPosition(neutral.front()),
      _neutralCumulative(BuildCumulative(neutral)),
      _lowerHorizontal(BuildHorizontal(lower)),
      _upperHorizontal(BuildHorizontal(upper)),
      totalLength(_neutralCumulative.back()) {}

SkyArcBand::Table SkyArcBand::BuildCumulative(const Arc& arc) {
    Table lengths(arc.size());
    for (size_t i = 1; i < arc.size(); ++i) lengths[i] = lengths[i - 1] + Distance(arc[i - 1], arc[i]);
    return lengths;
}

SkyArcBand::Table SkyArcBand::BuildHorizontal(const Arc& arc) const {
    Table distances;
    distances.reserve(arc.size());
    for (const Vector3& point : arc) distances.push_back(GetHorizontal(point));
    return distances;
}

float SkyArcBand::GetHorizontal(Vector3 point) const { return Distance(point.XZ(), _launchPosition.XZ()); }

// The last entry that is not beyond the target. A bisection, since an edge may turn back and its table need not rise.
size_t SkyArcBand::FindSegment(const Table& table, float target) {
    // `low` is 0 or an entry not beyond the target; `high` is the end or an entry beyond it. With
    // 0, 2, 5 and target 3 the search ends at index 1.
    size_t low = 0, high = table.size();
    while (low + 1 < high) {
        const size_t middle = (low + high) / 2;
        (target >= table[middle] ? low : high) = middle;
    }
    return low;
}

Vector3 SkyArcBand::EvaluateNeutral(float arcT) const {
    Vector3 heading;
    return EvaluateNeutral(arcT, heading);
}

Vector3 SkyArcBand::EvaluateNeutral(float arcT, Vector3& heading) const {
    const float distance = Clamp01(arcT) * totalLength;
    const size_t from = FindSegment(_neutralCumulative, distance), to = Min(from + 1, neutral.size() - 1);
    heading = neutral[to] - neutral[from];
    // At the arc's end, or where points coincide, the step has no direction; the last earlier step
    // that has one is used.
    for (size_t i = from; heading.LengthSquared() < NEAR_ZERO && i > 0; --i) heading = neutral[i] - neutral[i - 1];
    heading = heading.LengthSquared() > NEAR_ZERO ? heading.Normalized() : Vector3::Forward();
    return Lerp(neutral[from], neutral[to], PartOf(_neutralCumulative, from, to, distance));
}

float SkyArcBand::SampleYAtHorizontal(const Arc& edge, const Table& horizontal, float target) {
    // An edge may end nearer to the launch than the neutral arc does; from there on its last
    // height holds.
    if (target >= horizontal.back()) return edge.back().y;
    const size_t from = FindSegment(horizontal, target), to = Min(from + 1, edge.size() - 1);
    return Lerp(edge[from].y, edge[to].y, PartOf(horizontal, from, to, target));
}

float SkyArcBand::GetUpperRoom(float arcT, float minHalfHeight) const {
    const Vector3 middle = EvaluateNeutral(arcT);
    // With the middle at height 10 and the edge at 13 the room is 3; with the edge at 10 or lower
    // it is `minHalfHeight`.
    return Max(minHalfHeight, SampleYAtHorizontal(upper, _upperHorizontal, GetHorizontal(middle)) - middle.y);
}

float SkyArcBand::GetLowerRoom(float arcT, float minHalfHeight) const {
    const Vector3 middle = EvaluateNeutral(arcT);
    return Max(minHalfHeight, middle.y - SampleYAtHorizontal(lower, _lowerHorizontal, GetHorizontal(middle)));
}

Vector3 SkyArcBand::GetBandPoint(float arcT, float sideOffset, float height, float maxSideOffset,
                                 float minHalfHeight) const {
    Vector3 heading;
    const Vector3 middle = EvaluateNeutral(arcT, heading);
    height = Clamp(height, -1.0f, 1.0f);
    // The sign of the height selects which room scales it: 0.5 with 4 metres above gives 2 metres
    // up, -0.5 with 2 metres below gives 1 metre down.
    const float room = height >= 0 ? GetUpperRoom(arcT, minHalfHeight) : GetLowerRoom(arcT, minHalfHeight);
    return middle + SideAxisOf(heading) * Clamp(sideOffset, -maxSideOffset, maxSideOffset) +
           Vector3::Up() * (height * room);
}

// The item is measured against the neutral point at `arcT` alone, by side and height; a distance
// along the flight is not tested, so the caller must pass the fraction that belongs to the item.
bool SkyArcBand::IsInsideBand(Vector3 item, float arcT, float maxSideOffset, float minHalfHeight) const {
    constexpr float BAND_EPSILON = SkyRouteConstants::BAND_EPSILON;
    Vector3 heading;
    const Vector3 offset = item - EvaluateNeutral(arcT, heading);
    return Abs(Dot(offset, SideAxisOf(heading))) <= maxSideOffset + BAND_EPSILON &&
           offset.y >= -BAND_EPSILON - GetLowerRoom(arcT, minHalfHeight) &&
           offset.y <= GetUpperRoom(arcT, minHalfHeight) + BAND_EPSILON;
}

}  // namespace flumeway
