/*
 * Draws lanes as plans, gives them heights and flattens what is too steep. Plans come from Hermite
 * curves, from corners cut round, or from a line shifted sideways, and are resampled to steps of
 * at most about one unit, so that windows counted in points stand for distances. WithHeights then
 * lets a plan descend from one end to the other. FitDescent bends those heights to the slopes of
 * the ends and moves excess drop elsewhere through LimitDrops, which braid lanes use too. Bridge
 * searches for its own curve, while the other lanes are drawn from a given shape.
 */
#include "game/race/braids/geometry/DownhillShortcutGeometry.h"

#include <array>

namespace flumeway {

using namespace engine;
using namespace LaneLines;

namespace {

constexpr int HermiteSteps = 200, BridgeHermiteSteps = 300;
constexpr int BridgeMinHandle = 20, BridgeMaxHandle = 400, BridgeHandleStep = 10;
constexpr float BridgeMinRadius = 35, BridgeRadiusCap = 80;
// Counted in points: a radius is taken over five to each side, at every third point.
constexpr size_t RadiusSpan = 5, RadiusStride = 3;
constexpr int OffsetTangentWindow = 10;
constexpr int ChaikinIterations = 4, ParallelKnotStride = 15, SwingSmoothing = 5;

// Gives the length that it added.
float AppendResampled(PlanLine& line, Vector2 a, Vector2 b) {
    const float length = Distance(a, b);
    // Points that coincide are skipped, as steps without length have no direction.
    if (length < 0.00001f) return 0;
    // A length of 2.3 becomes three steps of about 0.77. The end b is always kept, so corners
    // survive.
    const int steps = length <= 1 ? 1 : CeilToInt(length);
    for (int j = 1; j < steps; ++j) line.push_back(LerpUnclamped(a, b, float(j) / float(steps)));
    line.push_back(b);
    return length;
}

// Needs RadiusSpan points on both sides of i; callers see to that.
float RadiusAround(const PlanLine& line, size_t i) {
    return Circumradius(line[i - RadiusSpan], line[i], line[i + RadiusSpan]);
}

struct BridgeCandidate {
    int number = -1;  // in the order of the search; -1: none
    float radius = Infinity;
    float length = 0;

    bool IsGood() const { return radius >= BridgeMinRadius; }
    // Up to the cap, one unit of radius outweighs 1000 of length; above it only length counts. A
    // radius of 50 with a length of 200 scores 49800, and 90 with 300 scores 79700.
    float Score() const { return Min(radius, BridgeRadiusCap) * 1000 - length; }
    // Anything beats no candidate, and a wide enough radius beats one that is not, whatever the
    // scores. Ties go to the lower number, so that visiting some candidates early in the coarse
    // round does not decide them.
    bool Beats(const BridgeCandidate& other) const {
        if (other.number < 0) return true;
        if (IsGood() != other.IsGood()) return IsGood();
        return Score() > other.Score() || (Score() == other.Score() && number < other.number);
    }
};

// A few points of a curve make it look shorter than it is, and no tighter: one that loses even so is not worth drawing.
template <class Curve>
bool MayBeat(Curve pointAt, BridgeCandidate sketch, const BridgeCandidate& best) {
    constexpr int Stride = 15;
    constexpr float Doubt = 1.05f;
    // Twenty chords stand for the curve. The stride must divide BridgeHermiteSteps, or the end
    // would be left out. Doubt and the 0.01 taken off the length err in the sketch's favour, and
    // it is a copy, so the real candidate is not touched.
    Vector2 before = pointAt(0), middle = pointAt(Stride);
    sketch.length = Distance(before, middle) - 0.01f;
    for (int step = 2 * Stride; step <= BridgeHermiteSteps; step += Stride) {
        const Vector2 after = pointAt(step);
        sketch.radius = Min(sketch.radius, Circumradius(before, middle, after) * Doubt);
        sketch.length += Distance(middle, after);
        if (!sketch.Beats(best)) return false;
        before = std::exchange(middle, after);
    }
    return true;
}

}  // namespace

// Plans.

PlanLine DownhillShortcutGeometry::Hermite(Vector2 from, Vector2 fromHeading, Vector2 to, Vector2 toHeading,
                                           Handles handles, int steps) {
    // Gives steps + 1 points, both ends among them.
    PlanLine line;
    for (int i = 0; i <= steps; ++i)
        line.push_back(HermiteAt(from, fromHeading * handles.out, to, toHeading * handles.in, float(i) / float(steps)));
    return line;
}

PlanLine DownhillShortcutGeometry::ResamplePlan(const PlanLine& line) {
    if (line.empty()) return {};
    PlanLine resampled{line.front()};
    for (size_t i = 1; i < line.size(); ++i) AppendResampled(resampled, line[i - 1], line[i]);
    return resampled;
}

// Each pass puts two points on every segment and keeps both ends, so the number of points doubles:
// 5 become 160 in five passes. The line must not be empty.
PlanLine DownhillShortcutGeometry::Chaikin(PlanLine line, int iterations) {
    for (int pass = 0; pass < iterations; ++pass) {
        PlanLine cut{line.front()};
        for (size_t i = 1; i < line.size(); ++i)
            for (const float share : {0.25f, 0.75f}) cut.push_back(LerpUnclamped(line[i - 1], line[i], share));
        cut.push_back(line.back());
        line = std::move(cut);
    }
    return line;
}

// The direction is taken from ten points before to ten after, which evens out small kinks. Near an
// end the window is cut off and looks to one side.
Vector2 DownhillShortcutGeometry::OffsetAt(const PlanLine& line, int index, float toTheRight) {
    const Vector2 way =
        line[Min(index + OffsetTangentWindow, int(line.size()) - 1)] - line[Max(index - OffsetTangentWindow, 0)];
    return line[index] + Right(way.Normalized()) * toTheRight;
}

float DownhillShortcutGeometry::MinRadius(const PlanLine& line) {
    // Fewer than 11 points leave nothing to measure, and the radius stays infinite.
    float least = Infinity;
    for (size_t i = RadiusSpan; i + RadiusSpan < line.size(); i += RadiusStride)
        least = Min(least, RadiusAround(line, i));
    return least;
}

float DownhillShortcutGeometry::MaxRightOf(const LaneLine& lane, Vector3 origin, Vector2 heading) {
    // Below 0 if the whole lane keeps to the left, and minus infinity if it has no points.
    float most = -Infinity;
    for (const Vector3 point : lane) most = Max(most, Dot((point - origin).XZ(), Right(heading)));
    return most;
}

// Heights.

LaneLine DownhillShortcutGeometry::WithHeights(const PlanLine& line, float fromY, float toY) {
    const PlanLine plan = ResamplePlan(line);
    const std::vector<float> along = Along(plan);
    LaneLine lane;
    for (size_t i = 0; i < plan.size(); ++i) {
        const float share = along.back() > 0 ? along[i] / along.back() : 0;
        // Half an even slope and half an eased one: the ends are half as steep as the mean and the
        // middle 1.25 times. With 20 to drop, about 4.1 is gone after a quarter of the way.
        lane.push_back(AtHeight(plan[i], Lerp(fromY, toY, 0.5f * share + 0.5f * Smoothstep(share))));
    }
    return lane;
}

float DownhillShortcutGeometry::SteepestGrade(const LaneLine& lane) {
    // Climbs do not count, so a lane that never descends gives 0.
    float steepest = 0;
    for (size_t i = 1; i < lane.size(); ++i) steepest = Max(steepest, -Slope(lane[i] - lane[i - 1]));
    return steepest;
}

void DownhillShortcutGeometry::MatchEndSlopes(LaneLine& lane, float startSlope, float endSlope) {
    if (lane.size() < 2) return;
    const std::vector<float> along = PlanAlong(lane);
    const float length = along.back(), top = lane.front().y, bottom = lane.back().y;
    // Only a descent is reshaped. The clamp below also needs its lower bound to be under 0.
    if (length <= 0 || top <= bottom) return;
    // A cubic whose end slopes are at most three times the mean does not turn back up. A drop of
    // 10 over 100 allows slopes from -0.3 to 0, and an end that climbs counts as level. The length
    // turns a slope into a tangent for a parameter from 0 to 1.
    const auto tangent = [&](float slope) { return Clamp(slope, 3 * (bottom - top) / length, 0.0f) * length; };
    // Both ends keep their heights, and the Min stops rounding from making a small climb.
    for (size_t i = 1; i + 1 < lane.size(); ++i)
        lane[i].y =
            Min(lane[i - 1].y, HermiteAt(top, tangent(startSlope), bottom, tangent(endSlope), along[i] / length));
}

bool DownhillShortcutGeometry::LimitGrade(LaneLine& lane, float maxGrade, float keep) {
    if (lane.size() <= 2) return true;
    std::vector<float> drops(lane.size()), caps(lane.size());
    for (size_t i = 1; i < lane.size(); ++i) {
        drops[i] = lane[i - 1].y - lane[i].y;
        caps[i] = PlanDistance(lane[i - 1], lane[i]) * maxGrade;
    }
    if (!LimitDrops(drops, caps, PlanAlong(lane), keep)) return false;
    // The last point is not written: the drops still add up to the same total, so it fits where it
    // stands.
    double height = lane[0].y;
    for (size_t i = 1; i + 1 < lane.size(); ++i) lane[i].y = float(height -= drops[i]);
    return true;
}

// Cuts each drop to its cap and shares the excess among steps with room, so the sum stays the same
// to within a rounding error. Entry i is the step from point i - 1 to i, and entry 0 is not used.
// On false the drops may be half changed.
bool DownhillShortcutGeometry::LimitDrops(std::vector<float>& drops, const std::vector<float>& caps,
                                          const std::vector<float>& along, float keep) {
    constexpr int MostPasses = 64;
    float spare = 0;
    // If all the caps together cannot hold the drop, no sharing will help. A climb counts as 0 and
    // lends no extra room.
    for (size_t i = 1; i < drops.size(); ++i) spare += caps[i] - Max(drops[i], 0.0f);
    if (spare < 0) return false;

    const auto roomAt = [&](size_t i) {
        // Steps within keep of an end may be cut but are given nothing, so the slopes there stay
        // near those of the junction.
        const bool isSpreadable = keep < along[i] && along[i] < along.back() - keep;
        return isSpreadable ? Max(caps[i] - Max(drops[i], 0.0f), 0.0f) : 0;
    };
    const auto headroom = [&] {
        float sum = 0;
        for (size_t i = 1; i < drops.size(); ++i) sum += roomAt(i);
        return sum;
    };
    for (int pass = 0; pass < MostPasses; ++pass) {
        float excess = 0;
        for (size_t i = 1; i < drops.size(); ++i) {
            excess += Max(drops[i] - caps[i], 0.0f);
            drops[i] = Min(drops[i], caps[i]);
        }
        if (excess < 0.0001f) return true;
        // Once the middle is full the ends must help after all. The lambdas hold keep by
        // reference, so they see the change.
        if (headroom() < 0.000001f) keep = 0;
        const float room = headroom();
        if (room < 0.000001f) return false;
        // Shared in proportion to room. With caps of 1, drops of 1.4, 0.2 and 0.6 have an excess
        // of 0.4 and rooms of 0, 0.8 and 0.4, and become 1, 0.47 and 0.73. If the excess is
        // greater than the room, steps go over their caps and the next pass cuts them again.
        for (size_t i = 1; i < drops.size(); ++i) drops[i] += roomAt(i) * excess / room;
    }
    return false;  // the lane would end above where it must
}

bool DownhillShortcutGeometry::FitDescent(LaneLine& lane, const LaneEnd& start, const LaneEnd& end, float keep) {
    // This redraws all heights between the ends, so it has to come before the limit.
    MatchEndSlopes(lane, Slope(start.direction), Slope(end.direction));
    return LimitGrade(lane, MaxDownhillGrade, keep);
}

// Inner points look from the neighbour before to the one after; the ends take the given
// directions, so that they meet what they join. The lane needs at least one point.
LaneLine DownhillShortcutGeometry::Tangents(const LaneLine& lane, Vector3 startDirection, Vector3 endDirection) {
    LaneLine tangents(lane.size());
    for (size_t i = 1; i + 1 < lane.size(); ++i) tangents[i] = (lane[i + 1] - lane[i - 1]).Normalized();
    tangents.front() = startDirection.Normalized();
    tangents.back() = endDirection.Normalized();
    return tangents;
}

// Lanes.

LaneLine DownhillShortcutGeometry::SideLane(const LaneEnd& start, const LaneEnd& end, Handles handles) {
    return WithHeights(Hermite(start.position.XZ(), PlanHeading(start.direction), end.position.XZ(),
                               PlanHeading(end.direction), handles, HermiteSteps),
                       start.position.y, end.position.y);
}

// A candidate only loses score while it is drawn, so it is given up as soon as it falls behind the best. A coarse
// round first finds one that is hard to beat.
LaneLine DownhillShortcutGeometry::Bridge(const LaneEnd& from, const LaneEnd& to, float& minRadius) {
    // Each handle takes 38 lengths, from 20 to 390.
    constexpr int HandleCount = (BridgeMaxHandle - BridgeMinHandle) / BridgeHandleStep, CoarseStride = 5;
    const Vector2 start = from.position.XZ(), end = to.position.XZ();
    const Vector2 startHeading = PlanHeading(from.direction), endHeading = PlanHeading(to.direction);
    BridgeCandidate best;
    PlanLine bestLine, line;
    const auto attempt = [&](int out, int in) {
        const Vector2 leaving = startHeading * float(BridgeMinHandle + out * BridgeHandleStep),
                      arriving = endHeading * float(BridgeMinHandle + in * BridgeHandleStep);
        // The number is the place in the full search, the same in both rounds: 2 out and 5 in give
        // 81.
        BridgeCandidate candidate{out * HandleCount + in};
        const auto pointAt = [&](int i) {
            return HermiteAt(start, leaving, end, arriving, float(i) / BridgeHermiteSteps);
        };
        if (!MayBeat(pointAt, candidate, best)) return;
        line.assign(1, start);
        Vector2 before = start;
        // The next point to measure. It waits until five points after it are drawn, so the radius
        // is found while the line grows.
        size_t middle = RadiusSpan;
        for (int i = 1; i <= BridgeHermiteSteps; ++i) {
            const Vector2 point = pointAt(i);
            candidate.length += AppendResampled(line, std::exchange(before, point), point);
            for (; middle + RadiusSpan < line.size(); middle += RadiusStride) {
                candidate.radius = Min(candidate.radius, RadiusAround(line, middle));
                if (!candidate.Beats(best)) return;
            }
        }
        // Length may have been added since the last radius was measured, so the whole curve is
        // compared once more.
        if (!candidate.Beats(best)) return;
        best = candidate;
        // A swap keeps the memory of both lines for the next attempt.
        bestLine.swap(line);
    };
    // The coarse round tries 64 pairs, the second all 1444. The winner meets itself again there
    // and does not beat itself.
    for (const int stride : {CoarseStride, 1})
        for (int out = 0; out < HandleCount; out += stride)
            for (int in = 0; in < HandleCount; in += stride) attempt(out, in);

    // The best curve is given even if it is tighter than BridgeMinRadius, so the caller has to
    // look at this.
    minRadius = best.radius;
    const std::vector<float> along = Along(bestLine);
    LaneLine lane;
    for (size_t i = 0; i < bestLine.size(); ++i)
        lane.push_back(
            AtHeight(bestLine[i], Lerp(from.position.y, to.position.y, InverseLerp(0, along.back(), along[i]))));
    return lane;
}

LaneLine DownhillShortcutGeometry::SerpentineLane(const LaneEnd& start, const LaneEnd& end, const Serpentine& shape) {
    const PlanLine base = ResamplePlan(Hermite(start.position.XZ(), PlanHeading(start.direction), end.position.XZ(),
                                               PlanHeading(end.direction), shape.handles, HermiteSteps));
    const std::vector<float> along = Along(base);
    const float length = along.back();
    PlanLine line;
    for (int i = 0; i < int(base.size()); ++i) {
        const float turn = length > 0 ? Pi * along[i] / length : 0;
        // Brings the offset to 0 at both ends, so that the lane leaves and arrives along the base
        // curve. In the middle, a bow of 30 and an amplitude of 12 with 3 bends give 30 - 12 = 18
        // to the right.
        const float fade = Smoothstep(along[i] / shape.fade) * Smoothstep((length - along[i]) / shape.fade);
        line.push_back(
            OffsetAt(base, i, fade * (Sin(turn) * shape.bow + Sin(float(shape.bends) * turn) * shape.amplitude)));
    }
    line.front() = start.position.XZ();
    line.back() = end.position.XZ();
    return WithHeights(line, start.position.y, end.position.y);
}

LaneLine DownhillShortcutGeometry::SwingLane(const LaneEnd& start, const LaneEnd& end, const Swing& shape) {
    const Vector2 from = start.position.XZ(), heading = PlanHeading(start.direction), to = end.position.XZ();
    const Vector2 widest =
        from + heading * (shape.lead + shape.reach) + Right(heading) * (shape.toTheLeft ? -shape.width : shape.width);
    // The first and last segments lie along the headings of the ends, and cutting corners keeps
    // that. With a lead of 60, a reach of 260 and a width of 160, the widest corner is 320 ahead
    // and 160 aside.
    const PlanLine corners{from, from + heading * shape.lead, widest, to - PlanHeading(end.direction) * shape.tail, to};
    return WithHeights(Chaikin(corners, SwingSmoothing), start.position.y, end.position.y);
}

std::optional<LaneLine> DownhillShortcutGeometry::OuterLane(const LaneEnd& start, const LaneLine& braidBase,
                                                            Vector3 end, const Outer& shape) {
    PlanLine line{start.position.XZ()};
    const Vector2 toCentre = Right(PlanHeading(start.direction)) * shape.turnRadius, centre = line[0] + toCentre;
    // The centre lies to the right of the start, and the angle begins on the way from the centre
    // back to it.
    const float firstAngle = Atan2(-toCentre.y, -toCentre.x), turn = shape.turnDegrees * DegreesToRadians;
    // About one step for each unit of arc: 180 degrees at a radius of 20 give 62. At least two are
    // needed for the heading taken from the last two points.
    const int steps = Max(2, int(turn * shape.turnRadius));
    for (int i = 1; i <= steps; ++i) {
        const float angle = firstAngle - turn * float(i) / float(steps);
        line.push_back(centre + Vector2(Cos(angle), Sin(angle)) * shape.turnRadius);
    }
    const Vector2 turnHeading = (line.back() - line[line.size() - 2]).Normalized();

    const PlanLine base = ResamplePlan(Plan(braidBase));
    if (base.empty()) return std::nullopt;
    const std::vector<float> along = Along(base);
    const float rejoinFrom = along.back() - shape.rejoinLength;
    const int first = IndexAt(along, along.back() - shape.parallelLength);
    int rejoin = first;  // the first point after the run
    while (rejoin < int(base.size()) && along[rejoin] <= rejoinFrom) ++rejoin;
    // Without a point between the start of the run and the rejoining there is nothing to run
    // beside.
    if (rejoin == first) return std::nullopt;
    PlanLine run;
    // Only every fifteenth point becomes a knot, so that small bends of the braid are smoothed
    // away. The last point is added by itself, as the stride may miss it.
    for (int i = first; i < rejoin; i += ParallelKnotStride) run.push_back(OffsetAt(base, i, shape.side));
    run.push_back(OffsetAt(base, rejoin - 1, shape.side));
    run = Chaikin(std::move(run), ChaikinIterations);

    const PlanLine link =
        Hermite(line.back(), turnHeading, run[0], (run[1] - run[0]).Normalized(), shape.handles, HermiteSteps);
    // The first point of the link, and then of the run, repeats the last one drawn, so it is left
    // out.
    line.insert(line.end(), link.begin() + 1, link.end());
    line.insert(line.end(), run.begin() + 1, run.end());
    for (int i = rejoin; i < int(base.size()); ++i) {
        // Grows from 0 to 1 over the rejoining, which moves the lane from its distance beside the
        // braid to rejoinOffset.
        const float closed = Smoothstep((along[i] - rejoinFrom) / shape.rejoinLength);
        line.push_back(OffsetAt(base, i, Lerp(shape.side, shape.rejoinOffset, closed)));
    }
    line.back() = end.XZ();
    return WithHeights(line, start.position.y, end.y);
}

}  // namespace flumeway
