/*
 * Samples a spline evenly in its parameter and answers questions about place, distance and
 * nearness from the samples. Build() makes two passes: the first takes position, direction, normal
 * and size from the points, the second sums distances and repairs directions, for which it needs
 * the neighbours. Evaluate() then interpolates between two samples, and PercentAt() and Project()
 * rely on distances that never fall along the row.
 */
#include "engine/space/SplineCurve.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// The share of the way from a to b that is nearest to a point.
float NearestShare(Vector3 point, Vector3 a, Vector3 b) {
    const Vector3 way = b - a;
    const float square = way.LengthSquared();
    return square > 0 ? Clamp01(Dot(point - a, way) / square) : 0;
}

// The part of `up` across `forward`, at full length; zero where there is next to none.
Vector3 Across(Vector3 up, Vector3 forward) {
    const Vector3 across = up - forward * Dot(up, forward);
    // The limit is on the squared length, so for unit vectors it is an angle of about 0.6 degrees.
    // Below it, Build() turns to the neighbour's normal.
    return across.LengthSquared() > 1e-4f ? across.Normalized() : Vector3{};
}

// How fast the normal turns at a point. It rests at the ends, so that curves in a row bank without a crease.
Vector3 NormalSlope(const std::vector<SplinePoint>& points, int index) {
    // Also catches the index past the end that Build() passes for a spline of one point.
    if (index <= 0 || index >= int(points.size()) - 1) return {};
    return (points[size_t(index) + 1].normal - points[size_t(index) - 1].normal) * 0.5f;
}

}  // namespace

void SplineCurve::Build(std::span<const SplinePoint> points, SplineType type, int rate, const Matrix4& toWorld) {
    samples.clear();
    sampleRate = Max(1, rate);
    const int count = static_cast<int>(points.size());
    if (count == 0) return;

    std::vector<SplinePoint> placed(points.begin(), points.end());
    for (int i = 0; i < count; i++) {
        if (type == SplineType::Hermite) {
            // A handle lies a third of the tangent away. Inside, the tangent is half the way
            // between both neighbours, hence 1/6; at an end it is the way to the one neighbour,
            // hence 1/3. Points at 0, 3 and 6 give handles at 1, 2, 4 and 5.
            const Vector3 third = (points[Min(i + 1, count - 1)].position - points[Max(i - 1, 0)].position) *
                                  (i == 0 || i == count - 1 ? 1.0f / 3 : 1.0f / 6);
            placed[i].handleIn = points[i].position - third;
            placed[i].handleOut = points[i].position + third;
        }
    }
    for (SplinePoint& point : placed) {
        point.position = toWorld.Point(point.position);
        point.handleIn = toWorld.Point(point.handleIn);
        point.handleOut = toWorld.Point(point.handleOut);
        point.normal = toWorld.Direction(point.normal).Normalized();
    }

    const int total = (count - 1) * sampleRate + 1;
    samples.resize(total);
    for (int i = 0; i < total; i++) {
        // The last sample would begin a stretch that does not exist. With 3 points at rate 20, i =
        // 40 gives 2, is held at 1 and gets t = 1 there.
        const int stretch = Min(i / sampleRate, Max(0, count - 2));
        const SplinePoint &a = placed[stretch], &b = placed[Min(stretch + 1, count - 1)];
        const float t = static_cast<float>(i - stretch * sampleRate) / static_cast<float>(sampleRate), r = 1 - t;
        SplineSample& sample = samples[i];
        sample.percent = total > 1 ? static_cast<double>(i) / (total - 1) : 0;
        sample.position = a.position * (r * r * r) + a.handleOut * (3 * r * r * t) + b.handleIn * (3 * r * t * t) +
                          b.position * (t * t * t);
        // The curve's derivative without its factor of 3, which normalising would remove.
        sample.forward = ((a.handleOut - a.position) * (r * r) + (b.handleIn - a.handleOut) * (2 * r * t) +
                          (b.position - b.handleIn) * (t * t))
                             .Normalized();
        sample.up = HermiteAt(a.normal, NormalSlope(placed, stretch), b.normal, NormalSlope(placed, stretch + 1), t);
        sample.size = LerpUnclamped(a.size, b.size, t);
    }
    for (int i = 0; i < total; i++) {
        SplineSample& sample = samples[i];
        if (i > 0) sample.distance = samples[i - 1].distance + Distance(samples[i - 1].position, sample.position);
        if (sample.forward == Vector3{}) {  // a handle that lies on its point says nothing
            sample.forward = (samples[Min(i + 1, total - 1)].position - samples[Max(i - 1, 0)].position).Normalized();
        }
        // Going upwards, the sample before already has its final direction and up, so a run of
        // samples on one spot inherits them.
        if (sample.forward == Vector3{}) sample.forward = i > 0 ? samples[i - 1].forward : Vector3::Forward();
        // Where the normal runs along the curve, the neighbour before knows best.
        Vector3 up = Across(sample.up, sample.forward);
        if (up == Vector3{} && i > 0) up = Across(samples[i - 1].up, sample.forward);
        sample.up = up != Vector3{} ? up : Quaternion::LookRotation(sample.forward) * Vector3::Up();
    }
}

SplineSample SplineCurve::Evaluate(double percent) const {
    if (samples.size() < 2) return samples.empty() ? SplineSample{} : samples[0];
    percent = percent < 1 ? std::max(percent, 0.0) : 1.0;
    const double place = percent * static_cast<double>(samples.size() - 1);
    // Held one short of the last sample so that b exists: with 41 samples, percent 1 gives index
    // 39 and t = 1.
    const size_t index = std::min(static_cast<size_t>(place), samples.size() - 2);
    const SplineSample &a = samples[index], &b = samples[index + 1];
    const float t = static_cast<float>(place - static_cast<double>(index));
    return {percent,
            LerpUnclamped(a.position, b.position, t),
            LerpUnclamped(a.forward, b.forward, t).Normalized(),
            LerpUnclamped(a.up, b.up, t).Normalized(),
            LerpUnclamped(a.size, b.size, t),
            LerpUnclamped(a.distance, b.distance, t)};
}

SplineSample SplineCurve::EvaluatePoint(int index) const {
    if (samples.empty()) return {};
    return samples[Clamp(index * sampleRate, 0, static_cast<int>(samples.size()) - 1)];
}

double SplineCurve::PercentAt(float distance) const {
    if (samples.size() < 2 || !(distance > 0)) return 0;
    // Also answers for a curve without length, and leaves upper_bound() a sample beyond the
    // distance to find.
    if (distance >= Length()) return 1;
    // The first sample strictly beyond, so b.distance is greater than a.distance and the division
    // holds even where samples share a place.
    const auto next = std::upper_bound(samples.begin(), samples.end(), distance,
                                       [](float value, const SplineSample& sample) { return value < sample.distance; });
    const SplineSample &a = *(next - 1), &b = *next;
    return a.percent + (b.percent - a.percent) * ((distance - a.distance) / (b.distance - a.distance));
}

double SplineCurve::Project(Vector3 point, double from, double to) const {
    from = std::clamp(from, 0.0, 1.0);
    to = std::clamp(to, from, 1.0);
    if (samples.size() < 2) return from;
    const double last = static_cast<double>(samples.size() - 1);
    const int first = static_cast<int>(from * last), end = static_cast<int>(std::ceil(to * last));

    // No part of a block is further from its first sample than the block is long, so blocks that start too far away
    // for what is known to be near can be left out.
    constexpr int Block = 16;
    float known = Infinity;
    for (int i = first; i <= end; i += Block) {
        // Only samples inside the range may set the bound; a nearer one outside could rule out
        // blocks that hold the answer. If none counts, it stays infinite and no block is skipped.
        if (samples[i].percent >= from && samples[i].percent <= to)
            known = Min(known, Distance(point, samples[i].position));
    }
    known = known * 1.0001f + 0.001f;

    double best = from;
    float nearest = Infinity;
    for (int block = first; block < end; block += Block) {
        const int blockEnd = Min(block + Block, end);
        const float length = samples[blockEnd].distance - samples[block].distance;
        if (Distance(point, samples[block].position) - length > known) continue;
        for (int i = block; i < blockEnd; i++) {
            const Vector3 a = samples[i].position, b = samples[i + 1].position;
            // The ends of the range as shares of this segment: with 10 segments and from = 0.25,
            // segment 2 has low = 0.5, so its first half is left out.
            const float low = static_cast<float>(from * last - i), high = static_cast<float>(to * last - i);
            const float t = Clamp(NearestShare(point, a, b), Max(0, low), Min(1, high));
            const float square = (point - LerpUnclamped(a, b, t)).LengthSquared();
            if (square < nearest) {
                nearest = square;
                best = std::clamp((i + static_cast<double>(t)) / last, from, to);
            }
        }
    }
    return best;
}

}  // namespace engine
