/*
 * Turns curve ids into indices and a curve's control points into a sampled line in the world. An
 * id is parsed to a number, the number picks a curve from a lane's list, and Build carries its
 * points from the start's own frame into the world and runs a smooth path through them. Problem
 * then judges such a sampled path, not the control points. Turn and FromLine go the other way and
 * make control points, from an arc or from an existing line. No state is kept between calls.
 */
#include "game/race/braids/custom/CustomBraidCurves.h"

#include "engine/core/Format.h"
#include "game/foundation/texts/PlainText.h"
#include "game/race/braids/custom/CustomBraidLanes.h"
#include "game/race/braids/geometry/DownhillShortcutGeometry.h"

#include <charconv>

namespace flumeway {

using namespace engine;

namespace {

constexpr std::string_view TokenPrefix = "Curve:";
constexpr int MinStepsPerSpan = 4;
constexpr float ClimbTolerance = 0.01f, TurnDegreesPerPoint = 30;

}  // namespace

std::string CustomBraidCurves::Token(int index) { return Format("{0}{1}", TokenPrefix, index); }

// Spaces around the number and one plus sign are allowed, so "Curve: +3" gives 3. A missing,
// negative or overflowing number fails, and so does text after the digits, as in "Curve:3x". On
// failure index is -1.
bool CustomBraidCurves::TryParse(std::string_view id, int& index) {
    index = -1;
    if (!id.starts_with(TokenPrefix)) return false;
    std::string_view digits = PlainText::Trim(id.substr(TokenPrefix.size()));
    if (digits.starts_with('+')) digits.remove_prefix(1);
    int number = -1;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    if (error != std::errc() || end != digits.data() + digits.size() || number < 0) return false;
    index = number;
    return true;
}

bool CustomBraidCurves::IsToken(std::string_view id) {
    int index = -1;
    return TryParse(id, index);
}

// The pointer leads into the caller's vector, so it lasts only until that vector changes its
// storage.
const BraidCurve* CustomBraidCurves::Get(const std::vector<BraidCurve>& curves, std::string_view id) {
    int index = -1;
    return TryParse(id, index) && index < int(curves.size()) ? &curves[index] : nullptr;
}

Vector3 CustomBraidCurves::ToWorld(Vector3 start, Vector2 heading, Vector3 local) {
    return start + LaneLines::AtHeight(LaneLines::Right(heading) * local.x + heading * local.z, local.y);
}

// Undoes ToWorld by projecting on the heading and its right, which is exact only while heading has
// unit length.
Vector3 CustomBraidCurves::ToLocal(Vector3 start, Vector2 heading, Vector3 world) {
    const Vector3 way = world - start;
    return {Dot(way.XZ(), LaneLines::Right(heading)), way.y, Dot(way.XZ(), heading)};
}

// Between two knots it is a cubic whose handles reach a third of the way, in the plan and in height.
LaneLine CustomBraidCurves::Build(Vector3 start, Vector2 heading, float startSlope, const BraidCurve& curve,
                                  Vector3& endDirection) {
    // Set before the early return, so that the caller gets an end direction even for a curve
    // without points.
    const Vector3 endWay = LaneLines::AtHeight(CustomBraidLanes::Rotate(heading, curve.EndYaw), curve.EndGrade);
    endDirection = endWay.Normalized();
    if (curve.Points.empty()) return {};
    LaneLine knots{start};
    for (const Vector3 point : curve.Points) knots.push_back(ToWorld(start, heading, point));
    const std::vector<float> along = LaneLines::PlanAlong(knots);
    // One tangent for each knot: the start's comes from startSlope, the last from the curve's yaw
    // and grade, and those between from the chord of both neighbours. With a single control point
    // the loop is skipped and only the two ends remain.
    LaneLine ways{LaneLines::AtHeight(heading, startSlope)};  // for each unit of plan
    for (size_t j = 1; j + 1 < knots.size(); ++j) {
        const Vector3 chord = knots[j + 1] - knots[j - 1];
        const float run = along[j + 1] - along[j - 1];
        ways.push_back(LaneLines::AtHeight(chord.XZ().LengthSquared() > 1e-8f ? chord.XZ().Normalized() : heading,
                                           run > 1e-6f ? chord.y / run : 0));
    }
    ways.push_back(endWay);

    LaneLine path{start};
    for (size_t j = 0; j + 1 < knots.size(); ++j) {
        const float run = LaneLines::PlanDistance(knots[j], knots[j + 1]);
        const Vector3 out = knots[j] + ways[j] * (run / 3), in = knots[j + 1] - ways[j + 1] * (run / 3);
        // About one sample for each unit of plan, but at least four: a run of 12.3 gives 13 steps,
        // one of 2.5 gives 4.
        const int steps = Max(MinStepsPerSpan, CeilToInt(run));
        // Starts at 1 because the knot at step 0 is already in the path, as its start or as the
        // last sample of the span before.
        for (int step = 1; step <= steps; ++step) {
            const float t = float(step) / float(steps), r = 1 - t;
            path.push_back(knots[j] * (r * r * r) + out * (3 * r * r * t) + in * (3 * r * t * t) +
                           knots[j + 1] * (t * t * t));
        }
    }
    return path;
}

// Only the first problem found is told. Fewer than two points is what Build returns for a curve
// without control points.
std::string CustomBraidCurves::Problem(const LaneLine& points) {
    if (points.size() < 2) return "the curve needs at least one control point";
    if (const float radius = DownhillShortcutGeometry::PlanRadius(points); radius < CustomBraidLanes::CloserMinRadius)
        return Format("the curve bends at radius {0:F1}, tighter than {1}: spread its points or turn it less", radius,
                      CustomBraidLanes::CloserMinRadius);
    for (size_t i = 1; i < points.size(); ++i)
        if (points[i].y > points[i - 1].y + ClimbTolerance)
            return Format(
                "the curve climbs near ({0:F0}, {1:F0}, {2:F0}): lower that point or raise the ones before it",
                points[i].x, points[i].y, points[i].z);
    if (DownhillShortcutGeometry::SteepestGrade(points) > DownhillShortcutGeometry::MaxDownhillGrade)
        return Format("the curve is steeper than {0}° (the steepest control slide): lengthen it or drop less",
                      DownhillShortcutGeometry::MaxDownhillGradeDegrees);
    return {};
}

BraidCurve CustomBraidCurves::Turn(float degrees, float radius, float slopeDegrees) {
    BraidCurve curve{.EndYaw = degrees};
    const int count = Max(1, CeilToInt(Abs(degrees) / TurnDegreesPerPoint));
    for (int i = 1; i <= count; ++i) {
        const float angle = Abs(degrees) * DegreesToRadians * float(i) / float(count);
        curve.Points.push_back(
            Vector3(Sign(degrees) * (1 - Cos(angle)), -angle * Tan(Abs(slopeDegrees) * DegreesToRadians), Sin(angle)) *
            radius);
    }
    return curve;
}

BraidCurve CustomBraidCurves::FromLine(const LaneLine& line, Vector2 heading, Vector3 endDirection, int innerPoints) {
    BraidCurve curve{
        .EndYaw = CustomBraidLanes::YawBetween(heading, CustomBraidLanes::PlanHeading(endDirection, heading)),
        .EndGrade = LaneLines::Slope(endDirection)};
    const int last = int(line.size()) - 1;
    for (int i = 1; i <= innerPoints && last >= 2; ++i) {
        // Picks are even by index, not by distance: with 13 points and innerPoints 2 they are 4
        // and 8. The clamp keeps them off both ends, since the start is implied and the last point
        // is added below.
        const int index = Clamp(RoundToInt(float(i * last) / float(innerPoints + 1)), 1, last - 1);
        curve.Points.push_back(ToLocal(line[0], heading, line[index]));
    }
    if (last >= 1) curve.Points.push_back(ToLocal(line[0], heading, line.back()));
    return curve;
}

}  // namespace flumeway
