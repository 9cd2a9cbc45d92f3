/*
 * Finds loops and straights in the track's centre line, mostly as seen from above, and tests
 * whether a tower or a tunnelled building fits there. FindLoops gathers runs of bends to one side
 * and passes them to TryFitLoop, which fits a circle through FitCircle and Solve3. FindStraights
 * slides a window along the line and passes it to TryStraight. Nothing is kept between calls, and
 * the results hold indices, so later checks such as BuildingClear need the same line that the
 * search was given.
 */
#include "game/meta/cups/skyline/authoring/SkylineClashRules.h"

#include <cmath>
#include <span>

namespace flumeway {

using namespace engine;

namespace {

// Both ends are included, hence the + 1: 3 to 5 gives three points.
std::span<const Vector3> WindowOf(const SkylinePolyline& line, int first, int last) {
    return std::span(line).subspan(size_t(first), size_t(last - first + 1));
}

float LevelStep(const SkylinePolyline& line, size_t from) { return Distance(line[from].XZ(), line[from + 1].XZ()); }

// The sign tells to which side `way` lies; with a unit direction the size is the sideways
// distance.
float Across(Vector2 direction, Vector2 way) { return direction.x * way.y - direction.y * way.x; }

}  // namespace

Vector2 SkylineStraight::Direction() const { return SkylineClashRules::Normal(Yaw); }

Vector2 SkylineClashRules::Axis(float yaw) { return {Cos(yaw * DegreesToRadians), -Sin(yaw * DegreesToRadians)}; }
Vector2 SkylineClashRules::Normal(float yaw) { return {Sin(yaw * DegreesToRadians), Cos(yaw * DegreesToRadians)}; }

// Half the width of the turned footprint as projected on the axis: 10 by 6 at yaw 0 reaches 5
// along x and 3 along z.
float SkylineClashRules::Reach(const SkylinePlacement& placement, Vector2 axis) {
    return (placement._footprint.x * Abs(Dot(axis, Axis(placement._yaw))) +
            placement._footprint.y * Abs(Dot(axis, Normal(placement._yaw)))) /
           2;
}

// Two rectangles are apart if one of their four side directions separates them. Two 10 m squares
// at yaw 0, 12 m apart along x, are clear with a gap of 1 (12 > 11) but overlap with a gap of 2,
// since equality counts as overlap. Height plays no part.
bool SkylineClashRules::Overlaps(const SkylinePlacement& a, const SkylinePlacement& b, float gap) {
    const Vector2 between = Flat(b._position - a._position);
    for (const Vector2 axis : {Axis(a._yaw), Normal(a._yaw), Axis(b._yaw), Normal(b._yaw)})
        if (Abs(Dot(between, axis)) > gap + Reach(a, axis) + Reach(b, axis)) return false;
    return true;
}

std::vector<SkylineLoop> SkylineClashRules::FindLoops(const SkylinePolyline& line) {
    // Indices into the line, without points that lie almost on top of the last kept one: so short
    // a step has no dependable direction and would inflate the curvature.
    std::vector<size_t> kept;
    for (size_t i = 0; i < line.size(); ++i)
        if (kept.empty() || Distance(Flat(line[i]), Flat(line[kept.back()])) >= MinSegment) kept.push_back(i);
    std::vector<float> turns(kept.size());  // signed; 0 where the bend is too gentle
    for (size_t k = 1; k + 1 < kept.size(); ++k) {
        const Vector2 in = Flat(line[kept[k]] - line[kept[k - 1]]), out = Flat(line[kept[k + 1]] - line[kept[k]]);
        // Curvature is the bend per metre. Between two 5 m steps, 15 degrees gives about 0.052 and
        // counts, while 9 degrees gives about 0.031, below 1/30, and stays 0.
        const float angle = Angle(in, out), curvature = angle * DegreesToRadians / ((in.Length() + out.Length()) / 2);
        if (curvature >= 1 / MaxLoopRadius) turns[k] = angle * Sign(Across(in, out));
    }
    std::vector<SkylineLoop> loops;
    for (size_t k = 1; k + 1 < kept.size();) {
        if (turns[k] == 0) {
            ++k;
            continue;
        }
        const size_t before = k - 1;
        float turn = 0;
        // Sums one run to the same side; a gentle bend or a change of side ends it. The last entry
        // of turns is 0, so k cannot run past the end.
        for (const float side = Sign(turns[k]); turns[k] * side > 0; ++k) turn += Abs(turns[k]);
        SkylineLoop loop;
        // The window reaches from the point before the run to the one after it, and both count as
        // samples.
        if (turn >= MinLoopTurn && int(k - before) + 1 >= MinLoopSamples &&
            TryFitLoop(line, int(kept[before]), int(kept[k]), turn, loop))
            loops.push_back(loop);
    }
    return loops;
}

// Writes to `loop` on success only. One point too far from the fitted circle rejects the whole
// window.
bool SkylineClashRules::TryFitLoop(const SkylinePolyline& line, int first, int last, float turn, SkylineLoop& loop) {
    SkylineLoop fitted{
        .First = first, .Last = last, .MinRadius = Infinity, .MinY = Infinity, .MaxY = -Infinity, .Turn = turn};
    float radius = 0;
    if (!FitCircle(line, first, last, fitted.Centre, radius)) return false;
    for (const Vector3 point : WindowOf(line, first, last)) {
        const float distance = Distance(Flat(point), fitted.Centre);
        if (Abs(distance - radius) > LoopRoundness) return false;
        // The nearest real point, not the fitted radius, because the tower's room is measured from
        // it.
        fitted.MinRadius = Min(fitted.MinRadius, distance);
        fitted.MinY = Min(fitted.MinY, point.y);
        fitted.MaxY = Max(fitted.MaxY, point.y);
    }
    loop = fitted;
    return true;
}

// Least squares of x² + z² + Dx + Ez + F, seen from the first point.
bool SkylineClashRules::FitCircle(const SkylinePolyline& line, int first, int last, Vector2& centre, float& radius) {
    // The sums hold cubes of the coordinates, so working from a nearby origin preserves precision
    // far out in the world.
    const Vector3 origin = line.at(size_t(first));
    Equations rows{};
    for (const Vector3 point : WindowOf(line, first, last)) {
        const double x = double(point.x) - origin.x, z = double(point.z) - origin.z,
                     terms[] = {x, z, 1, -(x * x + z * z)};
        // Builds the three normal equations; the fourth column is their right-hand side.
        for (size_t row = 0; row < 3; ++row)
            for (size_t column = 0; column < 4; ++column) rows[row][column] += terms[row] * terms[column];
    }
    centre = {};
    radius = 0;
    double d = 0, e = 0, f = 0;
    if (!Solve3(rows, d, e, f)) return false;
    // Completing the square puts the centre at (-D/2, -E/2) from the origin. With D = -10 and E =
    // F = 0 that is 5 m along x, with radius 5.
    centre = {float(origin.x - d / 2), float(origin.z - e / 2)};
    const double squared = d * d / 4 + e * e / 4 - f;
    if (squared > 0) radius = float(std::sqrt(squared));
    return squared > 0;
}

// Gauss-Jordan elimination on its own copy of the rows. Swapping up the largest pivot limits
// rounding errors.
bool SkylineClashRules::Solve3(Equations rows, double& a, double& b, double& c) {
    for (size_t pivot = 0; pivot < 3; ++pivot) {
        size_t largest = pivot;
        for (size_t row = pivot + 1; row < 3; ++row)
            if (Abs(rows[row][pivot]) > Abs(rows[largest][pivot])) largest = row;
        std::swap(rows[pivot], rows[largest]);
        // No usable pivot means no single solution, as when the points lie on one straight line.
        if (Abs(rows[pivot][pivot]) < 1e-9) return false;
        for (size_t row = 0; row < 3; ++row) {
            const double factor = row == pivot ? 0 : rows[row][pivot] / rows[pivot][pivot];
            for (size_t column = pivot; column < 4; ++column) rows[row][column] -= factor * rows[pivot][column];
        }
    }
    a = rows[0][3] / rows[0][0];
    b = rows[1][3] / rows[1][1];
    c = rows[2][3] / rows[2][2];
    return true;
}

float SkylineClashRules::TowerRadius(const SkylineLoop& loop) {
    // A nearest point at 12 m leaves 12 - 3.16 - 1.5 = 7.34 m. At 8 m the 3.34 m left is too
    // little and gives 0; at 20 m the cap of 9 applies.
    const float radius = Min(loop.MinRadius - TubeHalfWidth - TowerGap, MaxTowerRadius);
    return radius < MinTowerRadius ? 0 : radius;
}

// Tests the whole line, not just the loop, since other track may cross here. Points at least
// TubeRimHeight above the top are ignored.
bool SkylineClashRules::TowerClear(const SkylinePolyline& line, Vector2 centre, float radius, float topY) {
    return std::ranges::none_of(line, [&](Vector3 point) {
        return point.y < topY + TubeRimHeight && Distance(Flat(point), centre) < radius + TubeHalfWidth + TowerGap;
    });
}

std::vector<SkylineStraight> SkylineClashRules::FindStraights(const SkylinePolyline& line, float length) {
    std::vector<SkylineStraight> straights;
    // A length of 0 or less finds nothing; it would otherwise yield windows of a single point.
    for (size_t first = 0; length > 0 && first + 1 < line.size(); ++first) {
        size_t last = first;
        float way = 0;
        while (way < length && last + 1 < line.size()) way += LevelStep(line, last++);
        // Later starts have even less track ahead, so the search can end.
        if (way < length) break;
        if (SkylineStraight straight; TryStraight(line, int(first), int(last), straight)) straights.push_back(straight);
    }
    return straights;
}

bool SkylineClashRules::TryStraight(const SkylinePolyline& line, int first, int last, SkylineStraight& straight) {
    const Vector3 a = line.at(size_t(first)), b = line.at(size_t(last));
    const Vector2 chord = Flat(b - a);
    const float length = chord.Length(), drop = a.y - b.y;
    // Over a 40 m chord the track may fall by 4.8 m but rise by only 0.5 m. The minimum length
    // also protects the division by it below.
    if (length < MinSegment || drop > MaxSlope * length || drop < -MaxRise) return false;
    // Yaw takes x before y in Atan2 to match Normal, so Direction() points along the chord: a
    // chord along +x has yaw 90.
    SkylineStraight found{.First = first,
                          .Last = last,
                          .Centre = Flat(a + b) / 2,
                          .Yaw = Atan2(chord.x, chord.y) * RadiansToDegrees,
                          .Length = length,
                          .MinY = Infinity,
                          .MaxY = -Infinity};
    for (const Vector3 point : WindowOf(line, first, last)) {
        if (Abs(Across(chord / length, Flat(point - a))) > MaxLateral) return false;
        found.MinY = Min(found.MinY, point.y);
        found.MaxY = Max(found.MaxY, point.y);
        found.MeanY += point.y;
    }
    found.MeanY /= float(last - first + 1);
    straight = found;
    return true;
}

// For heights from 10 to 12 the radius is 1 + 3.16 + 3 = 7.16 and the centre lies at 12.5, so the
// building must be at least 20.32 wide with its top at 25.66.
float SkylineClashRules::TunnelRadius(const SkylineStraight& straight) {
    return (straight.MaxY - straight.MinY) / 2 + TubeHalfWidth + TunnelRoom;
}
float SkylineClashRules::TunnelCentreY(const SkylineStraight& straight) {
    return (straight.MaxY + straight.MinY) / 2 + TunnelLift;
}
float SkylineClashRules::MinBuildingWidth(const SkylineStraight& straight) {
    return 2 * (TunnelRadius(straight) + MinWall);
}
float SkylineClashRules::MinBuildingTop(const SkylineStraight& straight) {
    return TunnelCentreY(straight) + TunnelRadius(straight) + MinRoof;
}

// Level distance along the track from the nearer end of the window, and 0 inside it. It tells the
// tunnel's own approaches from track that comes back later.
std::vector<float> SkylineClashRules::ArcFromWindow(const SkylinePolyline& line, int first, int last) {
    std::vector<float> arcs(line.size());
    for (size_t i = size_t(first); i > 0; --i) arcs[i - 1] = arcs[i] + LevelStep(line, i - 1);
    for (size_t i = size_t(last); i + 1 < line.size(); ++i) arcs[i + 1] = arcs[i] + LevelStep(line, i);
    return arcs;
}

bool SkylineClashRules::BuildingClear(const SkylinePolyline& line, const SkylineStraight& straight, float length,
                                      float width, float topY) {
    constexpr float Margin = TubeHalfWidth + TowerGap;
    const std::vector<float> arcs = ArcFromWindow(line, straight.First, straight.Last);
    const Vector2 direction = straight.Direction();
    for (size_t i = 0; i < line.size(); ++i) {
        const Vector2 way = Flat(line[i]) - straight.Centre;
        const float side = Abs(Across(direction, way)), along = Abs(Dot(direction, way));
        const bool isInside = side < width / 2 && along < length / 2;
        if (int(i) >= straight.First && int(i) <= straight.Last) {
            // The tunnel's own stretch must leave MinWall beside the tube: in a building 20.32
            // wide it may lie up to 4 m off the middle.
            if (isInside && side + TubeHalfWidth > width / 2 - MinWall) return false;
        } else if (line[i].y < topY + TubeRimHeight && along < length / 2 + Margin && side < width / 2 + Margin &&
                   (arcs[i] > PassageArc || isInside)) {
            return false;
        }
    }
    return true;
}

}  // namespace flumeway
