/*
 * Finds where authored lanes can join again and builds the line from each lane's end to its merge
 * entry. PlanClosers is the way in: it takes the authored merge frame or searches for one with
 * AutoMerge, then BuildClosers makes one closer per present lane and keeps the first problem.
 * AutoMerge tests its candidates with the same BuildCloser and CloserProblem, so the search and
 * the final result follow the same limits. Validate stands apart and checks a section's lanes as
 * data, before any geometry.
 */
#include "game/race/braids/custom/CustomBraidLanes.h"

#include "engine/core/Format.h"
#include "engine/scene/SceneObject.h"
#include "game/race/braids/custom/CustomBraidCurves.h"
#include "game/race/braids/geometry/DownhillShortcutGeometry.h"

namespace flumeway {

using namespace engine;

namespace {

// The run a lane gets before the search shortens it: 3 for each unit of sideways shift, up to 60
// for a right-angled turn, and never under 40. A lane 20 to the side thus starts with 60.
constexpr float AutoMinRun = 40, AutoRunPerShift = 3, AutoRunPerTurn = 60, AutoSearchPrecision = 1;
constexpr float CloserGradeKeep = 5;
// A dot of 0.9995 allows about 1.8 degrees between the two directions.
constexpr float ConnectedDistance = 0.05f, ConnectedDot = 0.9995f;

bool ClosersPass(const CustomBraidMergeFrame& frame, const CustomBraidLanes::Ends& ends) {
    for (int slot = 0; slot < CustomBraidLanes::LaneCount; ++slot)
        if (ends[slot] &&
            !CustomBraidLanes::CloserProblem(CustomBraidLanes::BuildCloser(*ends[slot], frame.Entry(slot))).empty())
            return false;
    return true;
}

// With an empty isKnown any id passes that is not a curve token. A malformed token such as
// "Curve:x" is treated as an ordinary element id.
void ValidateLaneIds(const BraidLane& lane, const char* name, const CustomBraidLanes::KnownElementTest& isKnown,
                     std::vector<std::string>& problems) {
    for (size_t k = 0; k < lane.Elements.size(); ++k) {
        const std::string& id = lane.Elements[k];
        const auto report = [&](const std::string& problem) {
            problems.push_back(Format("{0} lane element {1}: {2}", name, k, problem));
        };
        int number = -1;
        if (!CustomBraidCurves::TryParse(id, number)) {
            if (isKnown && !isKnown(id)) report(Format("unknown element id '{0}'", id));
            continue;
        }
        // The index is checked first, because the next branch reads the curve it names.
        if (number >= int(lane.Curves.size()))
            report(Format("'{0}' has no curve (the lane has {1})", id, lane.Curves.size()));
        else if (lane.Curves[number].Points.empty()) report(Format("curve {0} has no control point", number));
        if (k > 0 && lane.Elements[k - 1] == CustomBraidLanes::JumpStartId)
            report("a jump start must be followed by its landing, not a curve");
    }
}

}  // namespace

// All entries share the merge's height and direction and differ only by their slot's sideways
// offset.
LaneEnd CustomBraidMergeFrame::Entry(int slot) const {
    return {CustomBraidCurves::ToWorld(Origin, Forward, {BraidCatalog::SlotX(slot), 0, 0}),
            LaneLines::JunctionDirection(Forward)};
}

// A plan of fewer than two segments has no separate split and merge to ask, so every slot counts
// as present.
bool CustomBraidLanes::LanePresent(const BraidPlan& plan, int slot) {
    return plan.Segments.size() < 2 ||
           (plan.Segments.front()->StrandTemplate(slot) && plan.Segments.back()->StrandTemplate(slot));
}

// A direction that is almost vertical has no usable heading in the plan; the fallback then stands
// in.
Vector2 CustomBraidLanes::PlanHeading(Vector3 direction, Vector2 fallback) {
    return direction.XZ().LengthSquared() > 1e-6f ? direction.XZ().Normalized() : fallback;
}

Vector2 CustomBraidLanes::Rotate(Vector2 heading, float yaw) {
    return heading * Cos(yaw * DegreesToRadians) + LaneLines::Right(heading) * Sin(yaw * DegreesToRadians);
}

// Positive to the right, matching the sense of yaw in Rotate, so that ToManual can store a heading
// which ManualMerge turns back into the same one.
float CustomBraidLanes::YawBetween(Vector2 from, Vector2 to) {
    return Angle(from, to) * Sign(Dot(LaneLines::Right(from), to));
}

// Merges.

CustomBraidMergeFrame CustomBraidLanes::ManualMerge(Vector3 splitExit, Vector2 splitHeading, Vector3 offset,
                                                    float yaw) {
    return {CustomBraidCurves::ToWorld(splitExit, splitHeading, offset), Rotate(splitHeading, yaw)};
}

void CustomBraidLanes::ToManual(const CustomBraidMergeFrame& frame, Vector3 splitExit, Vector2 splitHeading,
                                Vector3& offset, float& yaw) {
    offset = CustomBraidCurves::ToLocal(splitExit, splitHeading, frame.Origin);
    yaw = YawBetween(splitHeading, frame.Forward);
}

// At least one end must be present, or slots.at(0) throws. The merge faces the mean heading of the
// lanes, and only its distance ahead is searched.
CustomBraidMergeFrame CustomBraidLanes::AutoMerge(const Ends& ends, Vector2 splitHeading) {
    std::vector<int> slots;
    Vector2 sum;
    for (int slot = 0; slot < LaneCount; ++slot) {
        if (!ends[slot]) continue;
        slots.push_back(slot);
        sum += PlanHeading(ends[slot]->direction, splitHeading);
    }
    // Headings that cancel each other out leave no mean, so the split's heading is used.
    const Vector2 forward = sum.LengthSquared() > 0.0001f ? sum.Normalized() : splitHeading;

    // Seen along the lanes' mean heading, where each would have the merge's centre.
    const Vector3 origin = ends[slots.at(0)]->position;
    // Where the merge's centre would lie if this lane ran straight onto its entry: an end at x 6
    // whose slot sits at x 4 asks for a centre at x 2. The mean of these wishes becomes the
    // lateral place.
    const auto centreOf = [&](int slot) {
        return CustomBraidCurves::ToLocal(origin, forward, ends[slot]->position) -
               Vector3(BraidCatalog::SlotX(slot), 0, 0);
    };
    float lateral = 0, comfortable = -Infinity, tooNear = -Infinity;
    for (const int slot : slots) lateral += centreOf(slot).x / float(slots.size());
    for (const int slot : slots) {
        const float shift = Abs(lateral - centreOf(slot).x) * AutoRunPerShift,
                    turn = (1 - Dot(forward, PlanHeading(ends[slot]->direction, splitHeading))) * AutoRunPerTurn;
        comfortable = Max(comfortable, Max(Max(shift, turn), AutoMinRun) + centreOf(slot).z);
        // The farthest lane end bounds the search from below, since a merge must lie ahead of
        // every end.
        tooNear = Max(tooNear, centreOf(slot).z);
    }
    const auto mergeAt = [&](float reach) {
        float height = Infinity;
        // Each lane is followed downhill at JunctionGrade from its end to the merge, and the
        // lowest result wins, so that the merge is not set too high for the lowest lane.
        for (const int slot : slots)
            height = Min(height, centreOf(slot).y - LaneLines::JunctionGrade * (reach - centreOf(slot).z));
        return CustomBraidMergeFrame{CustomBraidCurves::ToWorld(origin, forward, {lateral, height, reach}), forward};
    };
    // If even the generous distance fails, that frame is returned all the same; the caller learns
    // of the problem when it builds the closers.
    if (!ClosersPass(mergeAt(comfortable), ends)) return mergeAt(comfortable);
    // Bisection in which comfortable only ever moves to a distance that passed, so the frame
    // returned has always been tested. A gap of 40 takes six rounds to shrink to 0.625, and every
    // round builds the closers anew.
    while (comfortable - tooNear > AutoSearchPrecision) {
        const float middle = (comfortable + tooNear) / 2;
        (ClosersPass(mergeAt(middle), ends) ? comfortable : tooNear) = middle;
    }
    return mergeAt(comfortable);
}

// Closers.

CustomBraidCloser CustomBraidLanes::BuildCloser(const LaneEnd& from, const LaneEnd& to) {
    CustomBraidCloser closer{.EndDirection = to.direction.Normalized()};
    // A lane that already ends on its entry keeps the defaults: no points, infinite radius and no
    // rise, which CloserProblem accepts.
    if (Distance(from.position, to.position) <= ConnectedDistance &&
        Dot(from.direction.Normalized(), closer.EndDirection) >= ConnectedDot)
        return closer;
    closer.Rise = to.position.y - from.position.y;
    const Vector2 endHeading = PlanHeading(to.direction, LaneLines::PlanHeading(to.position - from.position));
    // The bend is laid out with level directions at both ends; the real slopes of from and to come
    // in only with FitDescent.
    closer.Points = DownhillShortcutGeometry::Bridge(
        {from.position, LaneLines::AtHeight(PlanHeading(from.direction, endHeading), 0)},
        {to.position, LaneLines::AtHeight(endHeading, 0)}, closer.MinRadius);
    // No descent can be fitted to a closer that climbs. WithinGrade then stays true without having
    // been tested, which is why CloserProblem asks about climbing first.
    if (!closer.Climbs())
        closer.WithinGrade = DownhillShortcutGeometry::FitDescent(closer.Points, from, to, CloserGradeKeep);
    return closer;
}

std::string CustomBraidLanes::CloserProblem(const CustomBraidCloser& closer) {
    if (closer.Climbs())
        return Format("the merge entry is {0:F1} higher than the lane's end (a closer never climbs): lower the merge",
                      closer.Rise);
    if (closer.MinRadius < CloserMinRadius)
        return Format("the closer bends at radius {0:F1}, tighter than {1}: give the lane more room or turn it less",
                      closer.MinRadius, CloserMinRadius);
    if (!closer.WithinGrade)
        return Format("the closer cannot lose its height under {0}° (the steepest control slide)",
                      DownhillShortcutGeometry::MaxDownhillGradeDegrees);
    return {};
}

// Every lane's closer is built even after one has failed, and slots without a lane keep an empty
// closer.
CustomBraidLanes::Closers CustomBraidLanes::BuildClosers(const CustomBraidMergeFrame& frame, const Ends& ends) {
    Closers closers{frame};
    for (int slot = 0; slot < LaneCount; ++slot) {
        if (!ends[slot]) continue;
        closers.ofSlot[slot] = BuildCloser(*ends[slot], frame.Entry(slot));
        const std::string problem = CloserProblem(closers.ofSlot[slot]);
        if (closers.problem.empty() && !problem.empty())
            closers.problem = Format("{0} lane: {1}", LaneName(slot), problem);
    }
    return closers;
}

// An authored merge is returned if it works, or with its problem if no fallback is allowed.
// Otherwise the automatic one is returned, with manualProblem telling why the authored one was
// dropped. The automatic result can have a problem of its own.
CustomBraidLanes::Closers CustomBraidLanes::PlanClosers(const BraidSectionPlacement& placement, const Ends& ends,
                                                        const LaneEnd& splitExit, bool fallBackToAuto) {
    const Vector2 heading = PlanHeading(splitExit.direction, {0, 1});
    Closers manual;
    if (placement.MergeMode == BraidMergeMode::Manual) {
        manual =
            BuildClosers(ManualMerge(splitExit.position, heading, placement.MergeOffset, placement.MergeYaw), ends);
        manual.manualProblem = manual.problem;
        if (manual.problem.empty() || !fallBackToAuto) return manual;
    }
    Closers automatic = BuildClosers(AutoMerge(ends, heading), ends);
    automatic.manualProblem = manual.problem;
    return automatic;
}

std::vector<std::string> CustomBraidLanes::Validate(const BraidSectionPlacement& placement,
                                                    const KnownElementTest& isKnown, const BraidPlan* plan) {
    // Returned alone, because the loop below indexes the lanes by slot.
    if (placement.LaneElements.size() != LaneCount)
        return {Format("LaneElements needs exactly {0} lanes (left, centre, right), it has {1}", LaneCount,
                       placement.LaneElements.size())};
    std::vector<std::string> problems;
    int lanes = 0;
    for (int slot = 0; slot < LaneCount; ++slot) {
        const BraidLane& lane = placement.LaneElements[slot];
        if (plan) {
            const BraidSegment &split = *plan->Segments.front(), &merge = *plan->Segments.back();
            const bool isInSplit = bool(split.StrandTemplate(slot)), isInMerge = bool(merge.StrandTemplate(slot));
            // Only a lane found in both split and merge counts towards the two that a section
            // needs.
            lanes += isInSplit && isInMerge;
            if (isInSplit != isInMerge)
                problems.push_back(
                    Format("the {0} lane exists in {1} but not in {2}: pick a split and a merge with the same lanes",
                           LaneName(slot), isInSplit ? split.id : merge.id, isInSplit ? merge.id : split.id));
            else if (!isInSplit && !lane.Elements.empty())
                problems.push_back(Format("{0} and {1} have no {2} lane: remove its {3} elements", split.id, merge.id,
                                          LaneName(slot), lane.Elements.size()));
        }
        ValidateLaneIds(lane, LaneName(slot), isKnown, problems);
    }
    if (plan && lanes < 2) problems.push_back("the split and merge leave fewer than two lanes");
    return problems;
}

}  // namespace flumeway
