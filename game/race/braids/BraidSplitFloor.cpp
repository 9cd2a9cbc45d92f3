/*
 * Works out which lane of a split a body is over while the lanes still share one floor, and where
 * it would stand on another lane. At builds the state first: the slot, the axis as ridden and the
 * section that owns the tube. NeighbourUnder then tests the slots on both sides against a border,
 * through IsOver. PlaceBeside needs no such state and finds the matching place on a given lane.
 */
#include "game/race/braids/BraidSplitFloor.h"

#include "engine/scene/SceneObject.h"
#include "engine/space/Spline.h"
#include "game/race/braids/BraidRouter.h"
#include "game/race/braids/TrackBraids.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

// Applied on both sides of the border, so that a rider on it does not flip between lanes. With the
// border at 2, it goes outward above 2.05 and back below 1.95.
constexpr float BraidSplitSwitchMargin = 0.05f;

SplineSample AsRidden(const TubeSceneController& tube, double percent) {
    SplineSample sample = tube.splineComputer->Curve().Evaluate(percent);
    // The curve may run against the ride; this turns forward into the direction of travel, while
    // position and percent stay those of the curve.
    sample.forward *= float(tube.followDirection);
    return sample;
}

}  // namespace

float BraidSplitFloor::DistanceAlongJunction(const TubeSceneController& piece, double percent) {
    // Measured along the piece's own z axis, not along the curve, because junctionStartZ is given
    // on that axis.
    return piece.Owner().ToLocal(AsRidden(piece, percent).position).z - piece.GetBraidSegment()->junctionStartZ;
}

std::optional<BraidSplitFloor> BraidSplitFloor::At(const TrackBraids& braids, Tube tube, double percent) {
    BraidSplitFloor floor;
    Ref<BraidSegment> segment;
    if (!tube->TryGetBraidJunction(segment, floor.slot) || segment->kind != BraidKind::Split) return std::nullopt;
    const BraidLaneLimits* const limits = segment->LaneLimits(floor.slot);
    const float limited = limits ? limits->LastLimitedDistance() : -1, distance = DistanceAlongJunction(*tube, percent);
    // The floor ends with the last roll limit, or with the junction if nothing is limited. A
    // junction from 5 to 25 whose last limit is at 12 counts from -1 to 12; without limits it
    // counts to 20.
    if (distance < -1 || distance > (limited >= 0 ? limited : segment->junctionEndZ - segment->junctionStartZ))
        return std::nullopt;
    floor.axis = AsRidden(*tube, percent);
    for (const std::shared_ptr<BraidSection>& section : braids.BraidSections()) {
        // Set before the test, since FindBraidSplitStrand reads it.
        floor.section = section;
        if (section->IsComplete() && floor.FindBraidSplitStrand(floor.slot) == tube) return floor;
    }
    return std::nullopt;
}

BraidSplitFloor::Tube BraidSplitFloor::FindBraidSplitStrand(int ofSlot) const {
    // Lets callers ask for slot - 1 and slot + 1 without checking the range.
    if (ofSlot < 0 || ofSlot >= BraidCatalog::SlotCount) return nullptr;
    const LaneChain& pieces = section->PiecesOf(section->ChainForSlot(ofSlot));
    // The slot is compared as well, because ChainForSlot gives the main chain for a slot that no
    // chain has.
    return !pieces.empty() && pieces[0] && pieces[0]->BraidSlot() == ofSlot ? pieces[0] : nullptr;
}

Vector3 BraidSplitFloor::Levelled(Vector3 body) const {
    // Takes out the part along the lane, leaving the body in the plane across the axis point. A
    // body 3 ahead moves 3 back.
    return body - axis.forward * Dot(body - axis.position, axis.forward);
}

int BraidSplitFloor::NeighbourUnder(Vector3 body, int pushedSide, float minRollDeg) const {
    int found = -1;
    for (const int side : {-1, 1}) {
        if (!FindBraidSplitStrand(slot + side)) continue;
        // A push towards a lane that exists decides at once, without the border test. Otherwise
        // the body must be over the lane, and if both sides pass, the right one is returned.
        if (side == pushedSide) return slot + side;
        if (IsOver(slot + side, body, minRollDeg)) found = slot + side;
    }
    return found;
}

// The border is measured from the lane nearer to the main one, so that it is the same from both sides.
bool BraidSplitFloor::IsOver(int other, Vector3 body, float minRollDeg) const {
    int home = 0;
    while (section->ChainForSlot(home) != BraidRouter::MainChain) ++home;
    const SplineCurve& curve = FindBraidSplitStrand(other)->splineComputer->Curve();
    const Vector3 otherAxis = curve.Evaluate(curve.Project(body)).position;
    const bool isOutward = Abs(other - home) >= Abs(slot - home);
    const Vector3 inner = isOutward ? axis.position : otherAxis, outer = isOutward ? otherAxis : axis.position;
    // Points from the inner lane to the outer one whichever of them is ridden. With the main lane
    // in slot 1, going from 1 to 2 and from 2 to 1 both give the sign +1.
    const Vector3 outward =
        Cross(Vector3::Up(), axis.forward).Normalized() * float(isOutward ? other - slot : slot - other);
    const float boundary =
        BraidRouter::LaneBoundary(Max(Dot(outer - inner, outward), 0.0f), Distance(body, axis.position), minRollDeg);
    return BraidRouter::IsOverOtherLane(Dot(body - inner, outward), boundary, isOutward, BraidSplitSwitchMargin);
}

SplineSample BraidSplitFloor::PlaceBeside(const TubeSceneController& lane, Vector3 body, float yaw) {
    constexpr int MostRounds = 3;
    const SplineCurve& curve = lane.splineComputer->Curve();
    SplineSample place = AsRidden(lane, curve.Project(body));
    // Looks for the place that is level with the body along the given yaw, which the nearest point
    // on a slanting lane need not be. A curved lane makes each step an estimate, hence the
    // repeats.
    for (int round = 0; round < MostRounds; ++round) {
        const Vector3 facing = Quaternion::Euler(place.Rotation().ToEuler().x, yaw, 0) * Vector3::Forward();
        const float ahead = Dot(facing, body - place.position), alignment = Dot(facing, place.forward);
        // A lane that runs too much across the facing, or against it, would make the division
        // below overshoot or change its sign.
        if (Abs(ahead) < 0.001f || alignment < 0.2f) break;
        // Converts distance along the facing into distance along the lane: 0.4 ahead at an
        // alignment of 0.8 is 0.5 of travel, negated where the curve runs against the ride.
        place = AsRidden(lane, curve.Travel(place.percent, ahead / alignment * float(lane.followDirection)));
    }
    return place;
}

}  // namespace flumeway
