/*
 * Describes a strand as a function of the way forward z: a steady descent with smooth ramps added
 * sideways and in height. Position and Derivative sum the same ramps, so places, tangents and arc
 * lengths agree. EqualiseLengths should run before ExportBezier, because it finds the height of
 * the sideways bump that brings shorter strands up to the longest. Until then the bump has no
 * effect.
 */
#include "game/race/braids/geometry/BraidStrandCurve.h"

#include "game/race/braids/geometry/LaneLine.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

// The ends are tested before the division, so a ramp with Z0 equal to Z1 is a plain jump and does
// not divide by zero.
float BraidRamp::Value(float z) const {
    return z <= Z0 ? 0 : z >= Z1 ? Delta : Delta * LaneLines::Smoothstep((z - Z0) / (Z1 - Z0));
}

float BraidRamp::Slope(float z) const {
    if (z <= Z0 || z >= Z1) return 0;
    const float t = (z - Z0) / (Z1 - Z0);
    // The derivative of Delta * (3t² - 2t³) by z. A ramp of 3 over 10 units is steepest in its
    // middle: 6 * 3 * 0.25 / 10 = 0.45.
    return 6 * Delta * t * (1 - t) / (Z1 - Z0);
}

BraidStrandCurve& BraidStrandCurve::WithLateral(float z0, float z1, float delta) {
    Lateral.push_back({z0, z1, delta});
    return *this;
}

BraidStrandCurve& BraidStrandCurve::WithVertical(float z0, float z1, float delta) {
    Vertical.push_back({z0, z1, delta});
    return *this;
}

BraidStrandCurve& BraidStrandCurve::WithEqualiser(float z0, float z1, float sign) {
    HasEqualiser = true;
    EqualiserZ0 = z0;
    EqualiserZ1 = z1;
    // Only the side is kept from `sign`; how far the bump goes is EqualiserAmplitude.
    EqualiserSign = Sign(sign);
    return *this;
}

BraidStrandCurve BraidStrandCurve::Mirrored() const {
    BraidStrandCurve mirrored(-EntryX, EntryY);
    for (const BraidRamp& ramp : Lateral) mirrored.WithLateral(ramp.Z0, ramp.Z1, -ramp.Delta);
    mirrored.Vertical = Vertical;
    if (HasEqualiser) mirrored.WithEqualiser(EqualiserZ0, EqualiserZ1, -EqualiserSign);
    return mirrored;
}

// Out to the full height at the middle and back by the same amount, so the strand is where it
// would have been from EqualiserZ1 on.
std::vector<BraidRamp> BraidStrandCurve::GetEqualiserRamps() const {
    if (!HasEqualiser || EqualiserAmplitude == 0) return {};
    const float middle = (EqualiserZ0 + EqualiserZ1) / 2, height = EqualiserSign * EqualiserAmplitude;
    return {{EqualiserZ0, middle, height}, {middle, EqualiserZ1, -height}};
}

Vector3 BraidStrandCurve::Position(float z) const {
    Vector3 position{EntryX, EntryY - BaseSlope * z, z};
    for (const BraidRamp& ramp : Lateral) position.x += ramp.Value(z);
    for (const BraidRamp& ramp : GetEqualiserRamps()) position.x += ramp.Value(z);
    for (const BraidRamp& ramp : Vertical) position.y += ramp.Value(z);
    return position;
}

Vector3 BraidStrandCurve::Derivative(float z) const {
    // z is the parameter itself, so its part is 1 and a strand is at least as long as its way
    // forward.
    Vector3 derivative{0, -BaseSlope, 1};
    for (const BraidRamp& ramp : Lateral) derivative.x += ramp.Slope(z);
    for (const BraidRamp& ramp : GetEqualiserRamps()) derivative.x += ramp.Slope(z);
    for (const BraidRamp& ramp : Vertical) derivative.y += ramp.Slope(z);
    return derivative;
}

std::vector<float> BraidStrandCurve::CollectKnots(float length) const {
    std::vector<float> knots{0, length};
    for (const std::vector<BraidRamp>& ramps : {Lateral, Vertical, GetEqualiserRamps()})
        for (const BraidRamp& ramp : ramps)
            for (const float z : {ramp.Z0, ramp.Z1})
                if (z > 0 && z < length) knots.push_back(z);
    return knots;
}

namespace authoring {

// By Simpson's rule.
float BraidCurve::ArcLength(const BraidStrandCurve& strand, float length, int intervals) {
    // The rule needs an even number of intervals, so 5 becomes 6. `intervals` must be above 0.
    const int count = intervals + intervals % 2;
    const float step = length / float(count);
    double sum = 0;
    for (int i = 0; i <= count; ++i) {
        const double weight = i == 0 || i == count ? 1 : i % 2 == 1 ? 4 : 2;
        sum += weight * strand.Derivative(float(i) * step).Length();
    }
    return float(sum * step / 3);
}

void BraidCurve::EqualiseLengths(std::span<BraidStrandCurve> strands, float length) {
    constexpr int Fine = 2048, Coarse = 512, Iterations = 40;
    constexpr float MostAmplitude = 30;
    float target = 0;
    // The bumps are cleared before measuring, so a second run starts afresh. The longest bare
    // strand sets the target, which has to be known before any strand is changed.
    for (BraidStrandCurve& strand : strands) {
        strand.EqualiserAmplitude = 0;
        target = Max(target, ArcLength(strand, length, Fine));
    }
    for (BraidStrandCurve& strand : strands) {
        if (!strand.HasEqualiser || ArcLength(strand, length, Fine) >= target) continue;
        // Halves the range around the wanted amplitude: 15 first, then 22.5 if that was too short.
        // This relies on the length growing with the amplitude. A strand that needs more than 30
        // ends up at about 30 and stays shorter.
        float low = 0, high = MostAmplitude;
        for (int i = 0; i < Iterations; ++i) {
            strand.EqualiserAmplitude = (low + high) / 2;
            (ArcLength(strand, length, Coarse) < target ? low : high) = strand.EqualiserAmplitude;
        }
        strand.EqualiserAmplitude = (low + high) / 2;
    }
}

std::vector<BraidBezierKnot> BraidCurve::ExportBezier(const BraidStrandCurve& strand, float length) {
    std::vector<float> wanted = strand.CollectKnots(length);
    std::sort(wanted.begin(), wanted.end());
    std::vector<float> places{wanted.front()};
    for (const float z : wanted) {
        const float last = places.back(), gap = z - last;
        // Drops repeats and knots that nearly coincide, which would give segments of almost no
        // length.
        if (gap < 0.01f) continue;
        // A gap of 50 is cut into 3 steps of about 16.7, within MaxKnotSpacing.
        const int steps = CeilToInt(gap / MaxKnotSpacing);
        for (int i = 1; i < steps; ++i) places.push_back(last + gap * float(i) / float(steps));
        places.push_back(z);
    }
    std::vector<BraidBezierKnot> knots;
    for (size_t k = 0; k < places.size(); ++k) {
        // The first and last knots have one neighbour and use its gap for both handles; a lone
        // knot uses 1.
        const float before = k > 0 ? places[k] - places[k - 1] : places.size() > 1 ? places[1] - places[0] : 1;
        const float after = k + 1 < places.size() ? places[k + 1] - places[k] : before;
        const Vector3 position = strand.Position(places[k]), tangent = strand.Derivative(places[k]);
        // Handles a third of the gap away give the Bezier the same derivative as the strand at its
        // knots. Between ramp ends the strand is a cubic in z, so the two also agree in between.
        knots.push_back({position, position - tangent * (before / 3), position + tangent * (after / 3)});
    }
    return knots;
}

}  // namespace authoring
}  // namespace flumeway
