// Following a track whose lanes part and join again: which lane a racer takes, how it gets from piece to piece there,
// and how the player changes lane on the floor of a split.
#include "game/race/riders/PathFollower.h"

#include "game/race/braids/BraidDebug.h"
#include "game/race/braids/BraidRouter.h"
#include "game/race/braids/BraidSplitFloor.h"
#include "game/race/braids/TrackBraids.h"
#include "game/race/riders/CharController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

bool PathFollower::IsOnLivingStrand() const {
    const TrackBraids* const braids = TrackBraids::WithSections();
    return _braid.IsOnSideStrand() && braids && braids->ContainsSection(_braid.Section);
}

// Whether the tube's end is dealt with.
bool PathFollower::TryAdvanceBraid(float carryOver) {
    if (!_braid.IsOnSideStrand()) return TryRouteIntoBraidSection(currentSpline, carryOver);
    if (!IsOnLivingStrand()) {
        _braid.Leave();
        return false;
    }
    const Tube besideItsEnd = *_braid.Section->ExitNodeOf(_braid.Chain);
    const Tube next = _braid.Advance(TotalPassedTubesLength);
    if (!next) {
        StopFollow();
        if (reachedLaneDeadEndCallback) reachedLaneDeadEndCallback();
        return true;
    }
    const bool mayMeetSplit = !_braid.IsOnSideStrand() && TrackBraids::WithSections()->IsIntertwinedRace();
    if (!mayMeetSplit || !TryRouteIntoBraidSection(besideItsEnd, carryOver)) HandOver(next, carryOver);
    return true;
}

// Whether a section follows the tube, and a side lane of it is taken.
bool PathFollower::TryRouteIntoBraidSection(Tube entry, float carryOver) {
    const TrackBraids* const braids = TrackBraids::WithSections();
    const TrackBraids::Section section = braids ? braids->FindBraidSectionByEntry(entry) : nullptr;
    if (!section) return false;
    const int slot = ChooseBraidSlot(*section), chain = section->ChainForSlot(slot);
    const bool hasRoute = chain != BraidRouter::MainChain && !section->PiecesOf(chain).empty();
    if (charController)
        _braid.RecordChoice(
            section->Index,
            BraidRouter::SlotLetter(hasRoute || !braids->IsIntertwinedRace() ? slot : BraidCatalog::CentreSlot));
    if (!hasRoute) return false;
    _braid.Ride(section, chain, 0);
    TotalPassedTubesLength = _braid.DistanceBeforePiece();
    HandOver(section->PiecesOf(chain).front(), carryOver);
    return true;
}

int PathFollower::ChooseBraidSlot(const BraidSection& section) const {
    if (!charController) return BraidCatalog::CentreSlot;
    const TrackBraids& braids = *TrackBraids::WithSections();
    if (!charController->IsPlayer()) return braids.BotSlot(section, RaceDeterminism::StreamOf(charController));
    if (*BraidDebug::ForcedPlayerSlot >= 0) return Min(*BraidDebug::ForcedPlayerSlot, BraidCatalog::RightSlot);
    const float roll = braids.UsesBraidFloorSwitch() ? charController->GetCurrentRotation()
                                                     : charController->charControlGo->LocalEuler().z;
    return BraidRouter::SlotFromRoll(roll, braids.BraidSideRollThresholdDeg());
}

bool PathFollower::TrySetBraidStrandOffset(float raceDistance) {
    if (!IsOnLivingStrand()) _braid.Leave();
    Tube tube;
    float share = 0;
    if (!_braid.TryPlace(raceDistance, tube, share)) return false;
    TotalPassedTubesLength = _braid.DistanceBeforePiece();
    handedOverEarly = 0;
    Attach(tube);
    SetFollowerPercent(tube->IsBackward() ? 1 - share : share);
    return true;
}

void PathFollower::RecordBraidLanding(Tube tube) {
    const TrackBraids* const braids = TrackBraids::WithSections();
    TrackBraids::Section section;
    int chain = 0, piece = 0;
    if (braids && braids->TryFindBraidPiece(tube, section, chain, piece))
        _braid.RecordChoiceIfMissing(section->Index, BraidRouter::ChainLetter(chain));
}

void PathFollower::FollowBraidStrandOf(const PathFollower& other) { _braid.FollowStrandOf(other._braid); }

TubeList PathFollower::GetBraidStrandTubesAhead(int sharedTubes, float& along) const {
    const bool isOnStrand = currentSpline && IsOnLivingStrand();
    along = isOnStrand ? WayInTube() : 0;
    return isOnStrand ? _braid.TubesAhead(sharedTubes) : TubeList();
}

// On a junction.

bool PathFollower::TryGetBraidRollLimits(RollLimits& limits) const {
    limits = {};
    Ref<BraidSegment> segment;
    int slot = -1;
    if (!isFollowing || !currentSpline || !currentSpline->TryGetBraidJunction(segment, slot)) return false;
    if (const BraidLaneLimits* const ofLane = segment->LaneLimits(slot))
        ofLane->Evaluate(BraidSplitFloor::DistanceAlongJunction(*currentSpline, FollowerPercent()), limits.left,
                         limits.right);
    return Min(limits.left, limits.right) < BraidLaneLimits::NoLimit;
}

std::optional<BraidSplitFloor> PathFollower::FindBraidSplitFloor() const {
    const TrackBraids* const braids = TrackBraids::WithSections();
    if (!isFollowing || !currentSpline || !braids || !braids->UsesBraidFloorSwitch()) return std::nullopt;
    const bool isPinned = *BraidDebug::ForcedPlayerSlot >= 0 && charController && charController->IsPlayer() &&
                          braids->IsIntertwinedRace();
    return isPinned ? std::nullopt : BraidSplitFloor::At(*braids, currentSpline, FollowerPercent());
}

bool PathFollower::TryGetBraidSplitNeighbours(bool& left, bool& right) const {
    const std::optional<BraidSplitFloor> floor = FindBraidSplitFloor();
    left = floor && floor->FindBraidSplitStrand(floor->Slot() - 1);
    right = floor && floor->FindBraidSplitStrand(floor->Slot() + 1);
    return left || right;
}

bool PathFollower::TryFindBraidSplitStrandUnder(Vector3 body, int pushedSide, float minRollDeg, float controlYaw,
                                                BraidSplitMove& move) const {
    move = {};
    const std::optional<BraidSplitFloor> floor = FindBraidSplitFloor();
    if (!floor) return false;
    move.BodyPoint = floor->Levelled(body);
    move.Slot = floor->NeighbourUnder(move.BodyPoint, pushedSide, minRollDeg);
    move.Target = floor->FindBraidSplitStrand(move.Slot);
    if (!move.Target) return false;
    const SplineSample axis = BraidSplitFloor::PlaceBeside(*move.Target, move.BodyPoint, controlYaw);
    move.Percent = axis.percent;
    move.AxisPosition = axis.position;
    move.AxisRotation = axis.Rotation();
    return true;
}

void PathFollower::MoveToBraidSplitStrand(const BraidSplitMove& move) {
    const std::optional<BraidSplitFloor> floor = FindBraidSplitFloor();
    if (!floor || !move.Target) return;
    const TrackBraids::Section& section = floor->Section();
    if (const int chain = section->ChainForSlot(move.Slot); chain != BraidRouter::MainChain)
        _braid.Ride(section, chain, 0);
    else _braid.Leave();
    TotalPassedTubesLength = section->StartDistance();
    _braid.RecordChoice(section->Index, BraidRouter::SlotLetter(move.Slot));
    _braid.RecordFloorSwitch();
    Attach(move.Target);
    SetFollowerPercent(move.Percent);
}

}  // namespace flumeway
