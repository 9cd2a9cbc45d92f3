/*
 * Checks authored lanes by two means: the order of pieces within a lane, and distances between
 * sampled points. SampleTube and SampleCloser turn the laid geometry into points, which the caller
 * gathers by slot and hands to CollectLaneCrossings. The three geometric tests differ in the lines
 * and clearances they pass to one shared search. Results are added to `errors` and `warnings`,
 * which are not cleared between calls.
 */
#include "game/race/braids/custom/CustomLaneChecks.h"

#include "engine/core/Format.h"
#include "engine/scene/SceneObject.h"
#include "engine/space/Spline.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

// The longest distance between neighbouring samples. Clashes are sought between points, not along
// the lines joining them, so a wider spacing could step over a narrow crossing.
constexpr float CheckSampleSpacing = 2;

using Points = std::span<const Vector3>;

// A clash needs both distances below their limits. With 12 sideways and 10.5 in height, points 11
// and 9 apart clash, while points 12 apart sideways do not at any height. The result is the first
// such point of `points`, or nothing if either line is empty. The cost grows with the product of
// both lengths.
CustomLaneChecks::Place FindClash(Points points, Points others, float sideways, float inHeight) {
    for (const Vector3 point : points)
        for (const Vector3 other : others)
            if (Abs(point.y - other.y) < inHeight && LaneLines::PlanDistance(point, other) < sideways) return point;
    return std::nullopt;
}

std::string PlaceText(Vector3 point) { return Format("({0:F1}, {1:F1}, {2:F1})", point.x, point.y, point.z); }

// Drops one point at each end, and gives nothing for a line of one or two. The result is a view,
// so `line` must outlive it.
Points WithoutEnds(const LaneLine& line) {
    return line.size() > 2 ? Points(line).subspan(1, line.size() - 2) : Points();
}
// A length of 25 gives 13 steps, so 14 points. The minimum of 2 keeps a midpoint in short pieces
// and the divisor above zero.
int SampleSteps(float length) { return Max(2, CeilToInt(length / CheckSampleSpacing)); }
// Places past the end and empty pieces answer false, so callers may ask for k + 1 at the last
// piece.
bool IsTakeOff(const LaneChain& pieces, size_t k) { return k < pieces.size() && pieces[k] && pieces[k]->isCutTube; }
bool IsLanding(const LaneChain& pieces, size_t k) { return k < pieces.size() && pieces[k] && pieces[k]->isCutTubeEnd; }

// A straight line from the end of the take-off to the start of the landing, both included, stands
// for the flight.
LaneLine FlightBetween(const TubeSceneController& takeOff, const TubeSceneController& landing) {
    const Vector3 from = takeOff.GetLastPointPosition(), to = landing.GetFirstPointPosition();
    const int steps = SampleSteps(Distance(from, to));
    LaneLine flight;
    for (int i = 0; i <= steps; ++i) flight.push_back(Lerp(from, to, float(i) / float(steps)));
    return flight;
}

}  // namespace

// A jump is a take-off with its landing at the very next place. Take-off, plain piece, landing
// therefore gives two errors, one at each end. Empty places are passed over but still count, so
// the numbers in the messages, from 0, match `pieces`.
void CustomLaneChecks::CheckLanePieces(int slot, const LaneChain& pieces) {
    const std::string lane = Format("Section {0}, {1} lane", sectionNumber, CustomBraidLanes::LaneName(slot));
    for (size_t k = 0; k < pieces.size(); ++k) {
        if (!pieces[k]) continue;
        if (pieces[k]->isFirstScene || pieces[k]->isFinishScene)
            errors.push_back(Format("{0}, element {1} ('{2}'): a start or finish piece cannot be in a lane.", lane, k,
                                    pieces[k]->Owner().Name()));
        if (IsTakeOff(pieces, k) && !IsLanding(pieces, k + 1))
            errors.push_back(Format(
                "{0}, element {1}: a jump start must be followed by its landing (Tube cut end) in the same lane.", lane,
                k));
        if (IsLanding(pieces, k) && (k == 0 || !IsTakeOff(pieces, k - 1)))
            errors.push_back(Format(
                "{0}, element {1}: a landing (Tube cut end) must follow a jump start in the same lane.", lane, k));
        if (IsTakeOff(pieces, k) && k == 0)
            warnings.push_back(lane +
                               ": the lane starts with a jump, while racers are still on the split's shared floor.");
        if (IsLanding(pieces, k) && k + 1 == pieces.size())
            warnings.push_back(
                lane +
                ": the lane ends on a landing; add a plain element after it so racers settle before the closer.");
    }
}

void CustomLaneChecks::CollectLaneCrossings(const std::array<LaneLine, 3>& samples, const LaneLine& track,
                                            const LaneChains& pieces) {
    const auto name = CustomBraidLanes::LaneName;
    for (int slot = 0; slot < CustomBraidLanes::LaneCount; ++slot) {
        // Starting after `slot` takes each pair once: 0 with 1, 0 with 2, 1 with 2. A slot without
        // samples clashes with nothing.
        for (int other = slot + 1; other < CustomBraidLanes::LaneCount; ++other)
            if (const auto at = TryFindOverlap(samples[slot], samples[other]))
                errors.push_back(
                    Format("Section {0}: the {1} and {2} lanes overlap near {3} (keep {4} apart sideways or {5} apart "
                           "in height).",
                           sectionNumber, name(slot), name(other), PlaceText(*at), LaneClearance, VerticalClearance));
        if (const auto at = TryFindTrackCrossing(samples[slot], track))
            warnings.push_back(Format("Section {0}: the {1} lane passes through other track near {2}.", sectionNumber,
                                      name(slot), PlaceText(*at)));
        for (size_t k = 0; k < pieces[slot].size(); ++k) {
            // Half a jump has no flight to sample, and CheckLanePieces is what reports it.
            if (!IsTakeOff(pieces[slot], k) || !IsLanding(pieces[slot], k + 1)) continue;
            // Runs over both directions, unlike the overlaps above, because a jump of one lane
            // over another says nothing about the reverse.
            for (int other = 0; other < CustomBraidLanes::LaneCount; ++other)
                if (const auto at = TryFindJumpOverLane(*pieces[slot][k], *pieces[slot][k + 1], samples[other]);
                    at && other != slot)
                    warnings.push_back(
                        Format("Section {0}: the {1} lane's jump (element {2}) flies next to the {3} lane near {4}; "
                               "racers may land on it.",
                               sectionNumber, name(slot), k, name(other), PlaceText(*at)));
        }
    }
}

CustomLaneChecks::Place CustomLaneChecks::TryFindOverlap(const LaneLine& lane, const LaneLine& other) {
    return FindClash(WithoutEnds(lane), WithoutEnds(other), LaneClearance, VerticalClearance);
}

// Both lines keep their ends here, so a lane's first and last samples count as well.
CustomLaneChecks::Place CustomLaneChecks::TryFindTrackCrossing(const LaneLine& lane, const LaneLine& track) {
    return FindClash(lane, track, LaneClearance, VerticalClearance);
}

CustomLaneChecks::Place CustomLaneChecks::TryFindJumpOverLane(const TubeSceneController& takeOff,
                                                              const TubeSceneController& landing,
                                                              const LaneLine& other) {
    return FindClash(FlightBetween(takeOff, landing), other, JumpClearance, JumpVerticalClearance);
}

// Appends in riding order, which for a backward tube means from the end of its spline to the
// start. Both ends are included, so tubes sampled one after another repeat the point where they
// meet. A tube without a spline adds nothing.
void CustomLaneChecks::SampleTube(const TubeSceneController& tube, LaneLine& samples) {
    if (!tube.splineComputer) return;
    const int steps = SampleSteps(tube.Length());
    const bool isBackward = tube.IsBackward();
    for (int i = 0; i <= steps; ++i)
        samples.push_back(tube.splineComputer->Curve().Evaluate(double(isBackward ? steps - i : i) / steps).position);
}

void CustomLaneChecks::SampleCloser(const CustomBraidCloser& closer, LaneLine& samples) {
    // Takes every second point, then the last one so that the end is not missed. Six points give
    // 0, 2, 4, 5; five give 0, 2, 4, 4, where the repeat does not change a distance test.
    for (size_t i = 0; i < closer.Points.size(); i += 2) samples.push_back(closer.Points[i]);
    if (closer.IsNeeded()) samples.push_back(closer.Points.back());
}

}  // namespace flumeway
