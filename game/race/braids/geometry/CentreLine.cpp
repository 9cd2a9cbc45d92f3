/*
 * Resamples the centre lines of track pieces into one line with steps of at most a unit in plan,
 * measures its bends, and widens those that are too tight. Points, their distances along the plan
 * and the indices where pieces start are kept in step throughout. Widening follows the old line
 * with a limited turn for each step, then spreads the old heights and piece starts over the new
 * path. Around falls only the stretches between them are redrawn, while the falls keep their shape
 * and move sideways to join on.
 */
#include "game/race/braids/geometry/CentreLine.h"

#include <optional>

namespace flumeway {

using namespace engine;
using namespace LaneLines;

namespace {

// Counted in samples to each side, or in unit steps for the lead.
constexpr int TangentWindow = 6, RadiusChord = 4, FallLeadSamples = 8;
constexpr float PursuitLookAhead = 34;
constexpr float HeadingTolerance = 0.008726646f;  // half a degree

// Angles are radians from x towards z.
float PlanAngle(Vector2 heading) { return Atan2(heading.y, heading.x); }
Vector2 HeadingOf(float angle) { return {Cos(angle), Sin(angle)}; }
float PlanTurn(Vector2 from, Vector2 to) { return Atan2(from.x * to.y - from.y * to.x, Dot(from, to)); }
// The angle of the heading that lies within half a turn of `near`, so that angles can go on past a
// full circle: near 6.2, a heading at 0.1 gives about 6.38.
float NearestAngle(float near, Vector2 heading) { return near + Repeat(PlanAngle(heading) - near + Pi, 2 * Pi) - Pi; }

struct RetraceEnds {
    Vector2 startHeading;
    std::optional<Vector2> endHeading;  // none: as the line ends
    int leadOut = 0;                    // straight steps at the start
    int leadIn = 0;                     // and at the end
};

// Looks only forward and at most 60 samples far, so where the line comes back close to itself the
// path does not jump to the later part.
int NearestAhead(const LaneLine& points, int from, Vector2 place) {
    constexpr int MostAhead = 60;
    int nearest = from;
    float least = Infinity;
    for (int i = from; i <= Min(from + MostAhead, int(points.size()) - 1); ++i)
        if (const float square = (points[i].XZ() - place).LengthSquared(); square < least) least = square, nearest = i;
    return nearest;
}

// Follows the line in unit steps, as one who cannot turn sharply would.
PlanLine Retrace(const CentreLine& line, const RetraceEnds& ends) {
    const PlanLine tangents = line.PlanTangents();
    // Start and end angles are counted on from the same first tangent. Adding up the turns keeps
    // full circles: a line that winds round once ends about 2 Pi from its start, and the path has
    // to wind as well.
    const float startAngle = NearestAngle(PlanAngle(tangents[0]), ends.startHeading);
    float endAngle = PlanAngle(tangents[0]);
    for (size_t i = 1; i < tangents.size(); ++i) endAngle += PlanTurn(tangents[i - 1], tangents[i]);
    if (ends.endHeading) endAngle = NearestAngle(endAngle, *ends.endHeading);

    PlanLine path{line.points[0].XZ()};
    float angle = startAngle;
    const auto step = [&](int count) {
        for (int i = 0; i < count; ++i) path.push_back(path.back() + HeadingOf(angle));
    };
    step(ends.leadOut);
    int nearest = 0;
    // The step limit ends the loop even if the path never meets the end condition. A line of 100
    // allows 600 steps.
    for (int left = CeilToInt(4 * line.Length()) + 200; left > 0; --left) {
        nearest = NearestAhead(line.points, nearest, path.back());
        float aim = endAngle;
        if (const float ahead = line.along[nearest] + PursuitLookAhead; line.Length() > ahead) {
            // Aims at the point 34 units further along. The clamp keeps the aim within half a turn
            // of the range between start and end, so the path cannot wind itself up in extra
            // circles.
            aim = Clamp(NearestAngle(angle, line.points[IndexAt(line.along, ahead)].XZ() - path.back()),
                        Min(startAngle, endAngle) - Pi, Max(startAngle, endAngle) + Pi);
        } else if (Abs(angle - endAngle) <= HeadingTolerance &&
                   Dot(path.back() - line.points.back().XZ(), HeadingOf(endAngle)) >= 0) {
            break;
        }
        // One step is one unit long, so a turn of at most 1 / MinPlanRadius for each keeps the
        // radius from falling below MinPlanRadius.
        angle = MoveTowards(angle, aim, 1 / CentreLine::MinPlanRadius);
        step(1);
    }
    step(ends.leadIn);
    return path;
}

float HeightAt(const CentreLine& line, float way) {
    const int i = IndexAt(line.along, way);
    if (i == 0) return line.points[0].y;
    return Lerp(line.points[i - 1].y, line.points[i].y, InverseLerp(line.along[i - 1], line.along[i], way));
}

// Heights and pieces keep their share of the length.
CentreLine Retraced(const CentreLine& line, const RetraceEnds& ends) {
    const PlanLine path = Retrace(line, ends);
    const int last = int(path.size()) - 1;
    CentreLine wide;
    for (int i = 0; i <= last; ++i) {
        wide.points.push_back(AtHeight(path[i], HeightAt(line, line.Length() * float(i) / float(last))));
        // Steps are one unit long, so the index is also the distance.
        wide.along.push_back(float(i));
    }
    for (const int start : line.pieceStarts) {
        // If a line of 200 becomes a path of 220 steps, a piece that began at 50 now begins at 55.
        // Each start is put at least one sample after the one before, so that no piece becomes
        // empty.
        const int moved = Clamp(RoundToInt(line.along[start] / line.Length() * float(last)), 0, last);
        wide.pieceStarts.push_back(wide.pieceStarts.empty() ? moved : Max(moved, wide.pieceStarts.back() + 1));
    }
    wide.pieceStarts.back() = last;
    return wide;
}

CentreLine PiecesOfLine(const CentreLine& line, int firstPiece, int endPiece, Vector3 shift) {
    const int first = line.pieceStarts[firstPiece];
    CentreLine part;
    for (int i = first; i <= line.pieceStarts[endPiece]; ++i) {
        part.points.push_back(line.points[i] + shift);
        part.along.push_back(line.along[i] - line.along[first]);
    }
    for (int k = firstPiece; k <= endPiece; ++k) part.pieceStarts.push_back(line.pieceStarts[k] - first);
    return part;
}

void AppendRun(CentreLine& line, const CentreLine& run) {
    // The run must begin at the line's last point, which is why its first point is skipped. With
    // 11 points in the line, a piece start at 5 in the run becomes 15.
    const int first = int(line.points.size()) - 1;
    const float before = line.Length();
    line.points.insert(line.points.end(), run.points.begin() + 1, run.points.end());
    for (size_t i = 1; i < run.along.size(); ++i) line.along.push_back(before + run.along[i]);
    for (size_t k = 1; k < run.pieceStarts.size(); ++k) line.pieceStarts.push_back(first + run.pieceStarts[k]);
}

}  // namespace

CentreLine CentreLine::Resample(std::span<const LaneLine> pieces) {
    // There must be at least one piece, and the first must have a point. pieceStarts gets one
    // entry more than there are pieces, the last being the end of the line.
    CentreLine line{{pieces.front().front()}, {0}, {0}};
    for (const LaneLine& piece : pieces) {
        for (const Vector3 point : piece) {
            const Vector3 from = line.points.back();
            if ((point - from).LengthSquared() < 1e-6f) continue;
            const float length = PlanDistance(from, point);
            // Steps go by plan distance: 2.5 units give 3 steps. A sheer drop gives a single step
            // that adds height but no distance.
            const int steps = Max(1, CeilToInt(length));
            for (int i = 1; i <= steps; ++i) {
                line.points.push_back(LerpUnclamped(from, point, float(i) / float(steps)));
                line.along.push_back(line.Length() + length / float(steps));
            }
        }
        line.pieceStarts.push_back(int(line.points.size()) - 1);
    }
    return line;
}

float CentreLine::MinRadius() const {
    // Taken over chords of 4 samples to each side, which evens out small kinks. With fewer than 9
    // points the result is Infinity, which counts as straight.
    float least = Infinity;
    for (int i = RadiusChord; i + RadiusChord < int(points.size()); ++i)
        least = Min(least, Circumradius(points[i - RadiusChord].XZ(), points[i].XZ(), points[i + RadiusChord].XZ()));
    return least;
}

PlanLine CentreLine::PlanTangents() const {
    const int last = int(points.size()) - 1;
    PlanLine tangents;
    Vector2 tangent{0, 1};
    for (int i = 0; i <= last; ++i) {
        const Vector2 way = (points[Min(i + TangentWindow, last)] - points[Max(i - TangentWindow, 0)]).XZ();
        // Where the line hardly moves in plan, as in a sheer fall, the last good tangent is
        // carried on.
        if (way.Length() >= 0.0001f) tangent = way.Normalized();
        tangents.push_back(tangent);
    }
    return tangents;
}

std::vector<float> CentreLine::RightCurvature(const PlanLine& tangents) const {
    const int last = int(points.size()) - 1;
    std::vector<float> curvature;
    for (int i = 0; i <= last; ++i) {
        const int before = Max(i - 2, 0), after = Min(i + 2, last);
        const float way = along[after] - along[before];
        // Positive for a turn from z towards x. A turn of 0.1 over 4 units gives 0.025, a radius
        // of 40. Without progress in plan it is 0.
        curvature.push_back(way > 0.0001f ? -PlanTurn(tangents[before], tangents[after]) / way : 0);
    }
    return curvature;
}

CentreLine CentreLine::WidenTightTurns(Vector2 startHeading) const { return Retraced(*this, {startHeading}); }

CentreLine CentreLine::WidenAroundFalls(Vector2 startHeading, const std::vector<bool>& fallPieces) const {
    const int count = int(pieceStarts.size()) - 1;
    const auto isFall = [&](int piece) { return piece < int(fallPieces.size()) && fallPieces[piece]; };
    const auto endOfRun = [&](int first) {
        int end = first;
        while (end < count && isFall(end) == isFall(first)) ++end;
        return end;
    };
    // Asked for the end of the line, this spans no distance and gives none, so the last run keeps
    // its own end heading.
    const auto fallDirection = [&](int first) -> std::optional<Vector2> {
        const Vector2 way = (points[pieceStarts[endOfRun(first)]] - points[pieceStarts[first]]).XZ();
        return way.Length() >= 0.01f ? std::optional(way.Normalized()) : std::nullopt;
    };

    CentreLine wide{{points[0]}, {0}, {0}};
    Vector2 heading = startHeading;
    for (int first = 0, end = 0; first < count; first = end) {
        end = endOfRun(first);
        // A redrawn run may end beside its old end, so whatever follows is moved by the same
        // offset in plan. Heights are left as they are.
        const Vector3 shift = AtHeight((wide.points.back() - points[pieceStarts[first]]).XZ(), 0);
        CentreLine run = PiecesOfLine(*this, first, end, shift);
        // Only a stretch between falls that is too tight is redrawn. It gets 8 straight steps next
        // to each fall it borders, and turns into the direction of the fall that follows.
        if (!isFall(first) && run.MinRadius() < MinPlanRadius)
            run = Retraced(
                run, {heading, fallDirection(end), first > 0 ? FallLeadSamples : 0, end < count ? FallLeadSamples : 0});
        AppendRun(wide, run);
        const Vector2 way = (run.points.back() - run.points[Max(int(run.points.size()) - 1 - TangentWindow, 0)]).XZ();
        // The next run sets out in the direction in which this one really ended; one too short in
        // plan to tell leaves the heading as it was.
        if (way.Length() > 0.0001f) heading = way.Normalized();
    }
    return wide;
}

}  // namespace flumeway
