/*
 * Measures flights against a lane's samples and the pool, without keeping any state. The two
 * ceiling checks share one path: TryGetTubeCheckSampleSpan picks the stretch of slide, CeilingTest
 * collects points of the arc or items, and IsOverCorridor gives each point's height over its
 * nearest sample. Where there is nothing to measure, both checks answer false.
 */
#include "game/race/skyroutes/planning/SkyRouteGeometry.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float SLIDE_SURFACE_PROXIMITY = 0.85f;
constexpr float NEAR_ZERO = SkyRouteConstants::NEAR_ZERO;

// Over the slide somewhere, and nowhere down at it.
class CeilingTest {
public:
    CeilingTest(const SkyLane& lane, int from, int to, float radius) : lane(lane), from(from), to(to), radius(radius) {}
    void Add(Vector3 point) {
        float height = 0;
        if (!SkyRouteGeometry::IsOverCorridor(lane, from, to, point, radius, height)) return;
        isOver = true;
        // Once set, this stays set, so one low point rules out a ceiling. Points below the slide
        // have a negative height and count as at it too.
        isAtSlide |= height <= SLIDE_SURFACE_PROXIMITY;
    }
    bool IsAtSlide() const { return isAtSlide; }
    bool IsCeiling() const { return isOver && !isAtSlide; }

private:
    const SkyLane& lane;
    const int from, to;
    const float radius;
    bool isOver = false, isAtSlide = false;
};

}  // namespace

float SkyRouteGeometry::GetPolylineLength(Points points) {
    float length = 0;
    for (size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
    return length;
}

Vector3 SkyRouteGeometry::GetExitForward(Points arc) {
    if (arc.size() < 2) return Vector3::Forward();
    const Vector3 way = arc.back() - arc[arc.size() - 2], flat{way.x, 0, way.z};
    // A last segment that runs straight up or down has no level direction, so world forward stands
    // in, as it does for an arc of fewer than two points.
    return flat.LengthSquared() > NEAR_ZERO ? flat.Normalized() : Vector3::Forward();
}

float SkyRouteGeometry::GetSignedTurn(Vector3 from, Vector3 to) {
    const Vector3 a{from.x, 0, from.z}, b{to.x, 0, to.z};
    if (a.LengthSquared() < NEAR_ZERO || b.LengthSquared() < NEAR_ZERO) return 0;
    return SignedAngle(a, b, Vector3::Up());
}

float SkyRouteGeometry::GetLandingAngle(Vector3 arrival, Vector3 slide) { return Angle(arrival.XZ(), slide.XZ()); }

bool SkyRouteGeometry::IsInsidePoolXZ(const Bounds& pool, Vector3 point, float margin) {
    constexpr float MIN_SIZE_SQR = 0.01f;
    // Bounds with a diagonal under 0.1 count as no pool at all.
    if (pool.Size().LengthSquared() < MIN_SIZE_SQR) return false;
    const Vector3 low = pool.Min(), high = pool.Max();
    // The margin shrinks the pool on each side: from 0 to 20 with a margin of 2, points from 2 to
    // 18 pass. Height is not looked at.
    return low.x + margin <= point.x && point.x <= high.x - margin && low.z + margin <= point.z &&
           point.z <= high.z - margin;
}

int SkyRouteGeometry::GetNearestSampleIndex(const SkyLane& lane, int from, int to, Vector3 point) {
    int nearest = from;
    float best = Infinity;
    for (int i = from; i <= to; ++i) {
        const float distance = (lane[i].position - point).LengthSquared();
        // Distance is taken in all three dimensions, which tells apart stretches of slide that
        // cross above each other. On a tie the earlier sample stays.
        if (distance < best) best = distance, nearest = i;
    }
    return nearest;
}

bool SkyRouteGeometry::TryGetTubeCheckSampleSpan(const SkyLane& lane, int launch, int landing, int exempt, int& from,
                                                 int& to) {
    from = launch + exempt;
    to = landing - exempt;
    // At least two samples must remain: launch 10, landing 40 and exempt 5 give 15 to 35, while
    // landing 20 gives 15 to 15 and fails.
    if (from < to && lane.Count() > 0) return true;
    from = to = 0;
    return false;
}

bool SkyRouteGeometry::IsOverCorridor(const SkyLane& lane, int from, int to, Vector3 point, float corridorRadius,
                                      float& height) {
    const Vector3 slide = lane[GetNearestSampleIndex(lane, from, to, point)].position;
    const bool isOver = GetHorizontalDistance(point, slide) <= corridorRadius;
    height = isOver ? point.y - slide.y : 0;
    return isOver;
}

bool SkyRouteGeometry::TryTrimArc(Points arc, size_t& first, size_t& end) {
    constexpr float ABOVE_TUBE_ARC_END_TRIM = 0.1f;
    // Rounded up, so 25 points lose 3 at each end and leave indexes 3 to 21. Fewer than three
    // points leave nothing.
    first = size_t(CeilToInt(float(arc.size()) * ABOVE_TUBE_ARC_END_TRIM));
    end = arc.size() - first;
    return first < end;
}

bool SkyRouteGeometry::IsCompletelyAboveTube(const SkyLane& lane, int launch, int landing, Points arc, int exempt,
                                             float corridorRadius) {
    int from = 0, to = 0;
    size_t first = 0, end = 0;
    if (!TryGetTubeCheckSampleSpan(lane, launch, landing, exempt, from, to) || !TryTrimArc(arc, first, end))
        return false;
    CeilingTest test(lane, from, to, corridorRadius);
    // Points outside the corridor are passed over, so a flight that swings wide still counts if
    // one tested point was over the slide and none was down at it.
    for (size_t i = first; i < end && !test.IsAtSlide(); i += ABOVE_TUBE_ARC_STRIDE) test.Add(arc[i]);
    return test.IsCeiling();
}

bool SkyRouteGeometry::IsRouteFloatingCeilingAboveTube(const SkyLane& lane, int launch, int landing,
                                                       std::span<const SkyRouteItem> items, int exempt,
                                                       float corridorRadius) {
    constexpr float CEILING_ITEM_MIN_ARC_T = 0.15f, CEILING_ITEM_MAX_ARC_T = 0.85f;
    int from = 0, to = 0;
    if (!TryGetTubeCheckSampleSpan(lane, launch, landing, exempt, from, to)) return false;
    CeilingTest test(lane, from, to, corridorRadius);
    // Items near launch and landing are naturally close to the slide and would hide a ceiling in
    // between.
    for (const SkyRouteItem& item : items)
        if (item.arcT >= CEILING_ITEM_MIN_ARC_T && item.arcT <= CEILING_ITEM_MAX_ARC_T) test.Add(item.position);
    return test.IsCeiling();
}

}  // namespace flumeway
