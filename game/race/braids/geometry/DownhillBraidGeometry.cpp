/*
 * Lays three lanes along one resampled centre line and gives them up if they cannot be ridden. The
 * constructor of StrandBuilder does the work that no slope changes: it widens turns, marks falls
 * and runs the pattern's clock. Build then finds the shared heights for one slope, sets each lane
 * beside the line, evens out a cascade, pulls the ends into place and limits the grades, in that
 * order. Lanes, clock, fall marks and heights share one point index throughout. BuildSteepest
 * calls Build on one builder with ever gentler slopes.
 */
#include "game/race/braids/geometry/DownhillBraidGeometry.h"

#include "game/race/braids/geometry/CentreLine.h"
#include "game/race/braids/geometry/DownhillShortcutGeometry.h"
#include "game/race/braids/geometry/LaneShape.h"

#include <algorithm>

namespace flumeway {

using namespace engine;
using namespace LaneLines;

namespace {

using Request = DownhillBraidGeometry::Request;

constexpr float LaneSpacing = 14, PatternDrop = 14;
constexpr float FanLength = 50, JunctionLength = 40, EndFitLength = 20;
// Asked only of a cascade with falls in it, and measured on the clock, which leaves falls out.
constexpr float MinCascadeLength = 140;
constexpr float MaxEqualiserAmplitude = 30;
constexpr int EqualiserIterations = 40;
constexpr int BumpSmoothing = 8, BumpSmoothingPasses = 3;
constexpr float MinBendClearance = 14;
constexpr float MaxFallGradeDegrees = 66, GradeCheckToleranceDeg = 1;
constexpr float EaseStartDeg = 3, EaseDegPerUnit = 2;
constexpr float SteepestStep = 0.05f;

// The early return also keeps 0 / 0 out of the division when all three are equal.
float Ramp(float at, float from, float to) { return at <= from ? 0 : Smoothstep((at - from) / (to - from)); }

// Where each lane lies, seen from the centre line, at each time of the pattern's clock.
struct LanePattern {
    DownhillBraidPattern kind;
    bool mirrored;
    float length;  // of the clock

    // Mirroring swaps slots 0 and 2 and is its own inverse, so Role(2) also gives the slot of the
    // lane that stays.
    int Role(int slot) const { return mirrored ? 2 - slot : slot; }  // in a cascade 0 dives, 1 gives way, 2 stays
    float Side() const { return mirrored ? -1.0f : 1.0f; }

    float Lateral(int slot, float clock) const {
        const float home = float(slot - 1) * LaneSpacing;
        if (kind != DownhillBraidPattern::Cascade || Role(slot) == 2) return home;
        // The swap takes 60 units around the middle. Unmirrored, slot 0 goes from -14 to 0 while
        // slot 1 goes from 0 to -14.
        const float swap = Side() * LaneSpacing * Ramp(clock, length / 2 - 30, length / 2 + 30);
        return Role(slot) == 0 ? home + swap : home - swap;
    }

    // Except in Distinct, where none drops, every lane has dropped PatternDrop by the end of the
    // clock, so all three end level. In a cascade the one that dives is down before the swap
    // begins and the one that gives way drops after it. For a length of 200 that is 34 to 68, a
    // swap from 70 to 130, then 132 to 166.
    float Vertical(int slot, float clock) const {
        const float middle = length / 2;
        if (kind == DownhillBraidPattern::Distinct) return 0;
        if (kind == DownhillBraidPattern::Stagger) {
            const float from = std::array{32.0f, middle - 15, length - JunctionLength - 30}[Role(slot)];
            return -PatternDrop * Ramp(clock, from, from + 30);
        }
        // A window is at least 12 long: in a short cascade it would be a cliff.
        const float early = Ramp(clock, Min(34.0f, middle - 44), middle - 32),
                    late = Ramp(clock, middle + 32, Max(length - 34, middle + 44));
        return -PatternDrop * std::array{early, late, (early + late) / 2}[Role(slot)];
    }
};

// A running mean over up to 17 values, taken from prefix sums. The window is cut short near the
// ends, and the first and last values are never changed.
void Smooth(std::vector<float>& values) {
    const int count = int(values.size());
    std::vector<double> sums(values.size() + 1);
    for (int pass = 0; pass < BumpSmoothingPasses; ++pass) {
        for (int i = 0; i < count; ++i) sums[i + 1] = sums[i] + values[i];
        for (int i = 1; i + 1 < count; ++i) {
            const int from = Max(i - BumpSmoothing, 0), to = Min(i + BumpSmoothing + 1, count);
            values[i] = float((sums[to] - sums[from]) / (to - from));
        }
    }
}

// All that does not depend on the slope, found once.
class StrandBuilder {
public:
    explicit StrandBuilder(const Request& request) : request(request) {
        const std::vector<bool>& falls = request.fallPieces;
        line = CentreLine::Resample(request.pieces);
        hasFall = std::find(falls.begin(), falls.end(), true) != falls.end();
        // Exits run from left to right, so the way across them points right, and a quarter turn
        // back from it points down the track. Exits in the other order would turn the heading
        // round.
        splitHeading = -Right(PlanHeading(request.exits[2] - request.exits[0]));
        if (request.widenTightTurns && hasFall) line = line.WidenAroundFalls(splitHeading, falls);
        else if (request.widenTightTurns && line.MinRadius() < CentreLine::MinPlanRadius)
            line = line.WidenTightTurns(splitHeading);

        isFall.resize(line.points.size());
        // A step is named by the point it leads to, so a piece marks the points after its first
        // one. Point 0 is thus never a fall, which Bumps relies on. Pieces beyond the end of
        // fallPieces count as gentle.
        for (size_t piece = 0; piece < Min(falls.size(), request.pieces.size()); ++piece)
            for (int i = line.pieceStarts[piece] + 1; i <= line.pieceStarts[piece + 1]; ++i) isFall[i] = falls[piece];
        clock.resize(line.points.size());
        for (size_t i = 1; i < clock.size(); ++i) {
            clock[i] = clock[i - 1] + (isFall[i] ? 0 : line.along[i] - line.along[i - 1]);
            gentleDrop += isFall[i] ? 0 : line.points[i - 1].y - line.points[i].y;
        }
        pattern = {request.pattern, request.mirrored, clock.back()};
        tangents = line.PlanTangents();
        // Only Bumps reads this, and only a cascade asks for bumps.
        if (IsCascade()) curvature = line.RightCurvature(tangents);
        toExit = request.exits[1] - line.points[0];
    }

    std::optional<DownhillBraidStrands> Build(float targetSlope) {
        if (pattern.length < (hasFall && IsCascade() ? MinCascadeLength : DownhillBraidGeometry::MinPlanLength))
            return std::nullopt;
        FindBaseHeights(targetSlope);
        DownhillBraidStrands strands{.PieceStarts = line.pieceStarts};
        for (int slot = 0; slot < 3; ++slot) strands.Lanes[slot] = LanePoints(slot, 0);
        if (IsCascade()) Equalise(strands.Lanes);

        // Slot 0 speaks for all, as the pattern ends each lane at the same height.
        const float endHeight = base.back() + pattern.Vertical(0, pattern.length);
        for (int slot = 0; slot < 3; ++slot) {
            // The place at the end becomes a slot again: an unmirrored cascade gives 1, 0, 2 and a
            // mirrored one 0, 2, 1.
            const int endSlot = Clamp(RoundToInt(pattern.Lateral(slot, pattern.length) / LaneSpacing) + 1, 0, 2);
            strands.EndSlots[slot] = endSlot;
            FitEnds(strands.Lanes[slot], request.exits[slot],
                    Beside(line.points.size() - 1, float(endSlot - 1) * LaneSpacing, endHeight));
        }
        // The limiter leaves the shared drop of a fall as it is, so stretches with falls are
        // measured once more afterwards.
        if (!LimitLaneGrades(strands.Lanes) || (hasFall && !WithinGrades(strands.Lanes))) return std::nullopt;
        // The centre line is still where the track had it, so a step down to the middle exit
        // counts as well.
        strands.ExtraDrop = line.points.back().y - endHeight;
        strands.EndDirection = JunctionDirection(tangents.back());
        for (int slot = 0; slot < 3; ++slot) {
            const LaneLine& lane = strands.Lanes[slot];
            // Lanes that are not laid skip this test, but they have already had their say in the
            // lengths and grades above.
            if (request.isLaid[slot] && !LaneShape::CanBeRidden(lane, {lane.front(), JunctionDirection(splitHeading)},
                                                                {lane.back(), strands.EndDirection}))
                return std::nullopt;
        }
        return strands;
    }

private:
    using Lanes = std::array<LaneLine, 3>;

    bool IsCascade() const { return request.pattern == DownhillBraidPattern::Cascade; }
    Vector3 Beside(size_t i, float toTheRight, float height) const {
        return AtHeight((line.points[i] + toExit).XZ() + Right(tangents[i]) * toTheRight, height);
    }

    void FindBaseHeights(float targetSlope) {
        // With a clock of 200, a slope of 0.3 and 25 of drop already there, 35 is added. The
        // pattern's own drop comes on top.
        const float extraDrop = Max(0.0f, pattern.length * targetSlope - gentleDrop);
        base.clear();
        float lowest = Infinity;
        for (size_t i = 0; i < line.points.size(); ++i) {
            // The lowest height so far replaces any climb, so the base never rises.
            lowest = Min(lowest, line.points[i].y);
            base.push_back(lowest - extraDrop * Smoothstep(clock[i] / pattern.length) + toExit.y);
        }
    }

    // How far a lane bows outwards at each point. On the inside of a bend it leaves room to turn; in a fall it rests.
    std::vector<float> Bumps(int slot, float amplitude) const {
        const float middle = pattern.length / 2;
        std::vector<float> gentle;
        for (size_t i = 0; i < clock.size(); ++i) {
            if (isFall[i]) continue;
            const float lateral = pattern.Lateral(slot, clock[i]), bend = curvature[i];
            // Grows from 0 at FanLength to 1 in the middle and back to 0 at FanLength before the
            // end.
            const float bow = Ramp(clock[i], FanLength, middle) - Ramp(clock[i], middle, pattern.length - FanLength);
            float offset = lateral + pattern.Side() * amplitude * bow;
            // 1 / bend is the radius of the bend. With a radius of 40 a lane may lie up to 26 to
            // the right, so one that belongs at 14 bows out by 12 at most. The inner Max keeps the
            // limit from pulling a lane in past its own place. The next line does the same to the
            // left.
            if (bend >= 0.00001f) offset = Min(offset, Max(lateral, 1 / bend - MinBendClearance));
            if (bend <= -0.00001f) offset = Max(offset, Min(lateral, 1 / bend + MinBendClearance));
            gentle.push_back(offset - lateral);
        }
        // Falls are left out while smoothing, so that the bow is as wide after a fall as before
        // it.
        Smooth(gentle);
        std::vector<float> bumps;
        for (size_t i = 0, next = 0; i < clock.size(); ++i) bumps.push_back(isFall[i] ? bumps.back() : gentle[next++]);
        return bumps;
    }

    LaneLine LanePoints(int slot, float amplitude) const {
        const std::vector<float> bumps = amplitude != 0 ? Bumps(slot, amplitude) : std::vector<float>(clock.size());
        LaneLine lane(clock.size());
        for (size_t i = 0; i < lane.size(); ++i)
            lane[i] = Beside(i, pattern.Lateral(slot, clock[i]) + bumps[i], base[i] + pattern.Vertical(slot, clock[i]));
        return lane;
    }

    // The lane that keeps its side bows out until it is as long as the two that cross.
    void Equalise(Lanes& lanes) const {
        const int slot = pattern.Role(2);
        float longest = 0, low = 0, high = MaxEqualiserAmplitude;
        for (const LaneLine& lane : lanes) longest = Max(longest, Arcs(lane).back());
        // Halving 30 gets below 0.0001 in 19 rounds. If even the widest bow is too short, the
        // search closes in on that bow; if the lane is already the longest, on none.
        for (int i = 0; i < EqualiserIterations && high - low > 0.0001f; ++i) {
            const float middle = (low + high) / 2;
            (Arcs(LanePoints(slot, middle)).back() < longest ? low : high) = middle;
        }
        lanes[slot] = LanePoints(slot, (low + high) / 2);
    }

    // Each end is moved fully onto its target, and the shift fades out over EndFitLength: halfway
    // along that, half of it is left.
    void FitEnds(LaneLine& lane, Vector3 start, Vector3 end) const {
        const Vector3 toStart = start - lane.front(), toEnd = end - lane.back();
        for (size_t i = 0; i < lane.size(); ++i)
            lane[i] += toStart * (1 - Smoothstep(line.along[i] / EndFitLength)) +
                       toEnd * (1 - Smoothstep((line.Length() - line.along[i]) / EndFitLength));
    }

    // From 3 degrees at an end the limit grows by 2 for each unit, so a maximum of 62 is reached
    // after 29.5.
    float EasedGrade(float fromEnd) const {
        return Tan(Min(request.maxGradeDegrees, EaseStartDeg + EaseDegPerUnit * fromEnd) * DegreesToRadians);
    }

    // Only the drop that the three share is moved, so that they keep their heights above each other.
    bool LimitLaneGrades(Lanes& lanes) const {
        const float steepest = EasedGrade(90);
        std::vector<float> drops(base.size()), caps(base.size());
        for (size_t i = 1; i < base.size(); ++i) {
            drops[i] = base[i - 1] - base[i];
            const float fromEnd = Min(line.along[i], line.Length() - line.along[i]);
            const float grade = fromEnd * EaseDegPerUnit < request.maxGradeDegrees ? EasedGrade(fromEnd) : steepest;
            // What a lane drops beyond the base is taken off its allowance, and the tightest lane
            // decides. If a step allows 1 and a lane drops 1.2 where the base drops 0.7, the base
            // may drop 0.5.
            float cap = Infinity;
            for (const LaneLine& lane : lanes)
                cap = Min(cap, grade * PlanDistance(lane[i - 1], lane[i]) - (lane[i - 1].y - lane[i].y - drops[i]));
            // A fall's cap is the drop it has, so it neither loses any nor takes on what others
            // shed.
            caps[i] = Max(0.0f, isFall[i] ? drops[i] : cap);
        }
        std::vector<float> limited = drops;
        if (!DownhillShortcutGeometry::LimitDrops(limited, caps, line.along, EndFitLength)) return false;
        // The sum of what was shed and taken on so far is how far a point moves up. The total drop
        // is kept, so both ends stay where FitEnds put them.
        double raised = 0;
        for (size_t i = 1; i + 1 < base.size(); ++i) {
            raised += drops[i] - limited[i];
            for (LaneLine& lane : lanes) lane[i].y += float(raised);
        }
        return true;
    }

    bool WithinGrades(const Lanes& lanes) const {
        const float gentle = Tan(Min(request.maxGradeDegrees + GradeCheckToleranceDeg, 89.9f) * DegreesToRadians),
                    fall = Tan(MaxFallGradeDegrees * DegreesToRadians);
        for (const LaneLine& lane : lanes)
            for (size_t i = 1; i < lane.size(); ++i) {
                // The floor on the run lets points that almost coincide differ by a rounding
                // error.
                const float run = Max(PlanDistance(lane[i - 1], lane[i]), 0.0001f);
                if (lane[i - 1].y - lane[i].y > run * (isFall[i] ? fall : gentle)) return false;
            }
        return true;
    }

    // Held by reference, so the request must outlive the builder.
    const Request& request;
    CentreLine line;
    Vector2 splitHeading;
    Vector3 toExit;  // moves the line onto the split
    PlanLine tangents;
    std::vector<float> curvature;
    bool hasFall = false;
    std::vector<bool> isFall;  // the step that leads to each point
    std::vector<float> clock;  // the way to each point, without falls
    float gentleDrop = 0;
    LanePattern pattern{};
    // Filled anew by each Build; the other fields are set in the constructor and then stay.
    std::vector<float> base;  // the height that the pattern counts from
};

bool HasPieces(const Request& request) { return !request.pieces.empty() && !request.pieces.front().empty(); }

}  // namespace

std::optional<DownhillBraidStrands> DownhillBraidGeometry::Build(const Request& request) {
    return HasPieces(request) ? StrandBuilder(request).Build(request.targetSlope) : std::nullopt;
}

std::optional<DownhillBraidStrands> DownhillBraidGeometry::BuildSteepest(const Request& request, float& slope) {
    if (HasPieces(request)) {
        StrandBuilder builder(request);
        // The slope that built is left in the caller's variable.
        for (slope = DownhillShortcutGeometry::MaxDownhillGrade; slope > SteepestStep; slope -= SteepestStep)
            if (std::optional<DownhillBraidStrands> strands = builder.Build(slope)) return strands;
    }
    slope = 0;
    return std::nullopt;
}

}  // namespace flumeway
