/*
 * Finds where a ray meets a slide by projecting it onto the right and up axes of the spline frame,
 * where the cross-section is a chain of segments. The nearest crossing is then carried back into
 * space; the projection keeps the ray's parameter, so the distance holds there too.
 */
#include "game/race/simulation/SlideMath.h"

namespace flumeway {

using namespace engine;

namespace {

float Cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }

}  // namespace

bool SlideMath::RaycastSurface(const SlideSection& section, const SplineSample& frame, Vector3 origin,
                               Vector3 direction, float maxDistance, SlideSurfaceHit& hit) {
    constexpr float ParallelEpsilon = 1e-8f;
    const Vector3 right = frame.Right();
    const auto across = [&](Vector3 v) { return Vector2{Dot(v, right), Dot(v, frame.up)}; };
    hit = {};
    const Vector2 way = across(direction), from = across(origin - section.Center(frame));
    if (way.LengthSquared() < 1e-12f) return false;  // along the slide

    const float scale = section.usesSampleSize ? frame.size : 1;
    const auto point = [&](int i) { return section.scaled[size_t(i)] * scale + section.fixed[size_t(i)]; };
    Vector2 met;
    float nearest = maxDistance;
    for (int i = 0; i + 1 < section.Count(); ++i) {
        const Vector2 segment = point(i + 1) - point(i), toSegment = point(i) - from;
        const float denominator = Cross(way, segment);
        if (Abs(denominator) < ParallelEpsilon) continue;
        // Solves from + way * distance = point(i) + segment * t. From (0, 0) with way (0, -1), the
        // segment (-1, -2) to (1, -2) has denominator 2, which gives t 0.5 and distance 2.
        const float t = Cross(toSegment, way) / denominator, distance = Cross(toSegment, segment) / denominator;
        if (!(t >= 0 && t <= 1 && distance >= 0 && distance <= nearest)) continue;
        nearest = distance;
        met = segment;
        hit.SegmentIndex = i;
        hit.SegmentT = t;
    }
    // An accepted segment has a denominator other than zero and so cannot be zero itself, which
    // makes `met` a sure sign of a hit.
    if (met == Vector2{}) return false;
    hit.Distance = nearest;
    hit.Point = origin + direction * nearest;
    hit.Normal = Cross(frame.forward, right * met.x + frame.up * met.y).Normalized();
    if (Dot(direction, hit.Normal) > 0) hit.Normal = -hit.Normal;
    return true;
}

}  // namespace flumeway
