/*
 * Builds the lanes that leave the track at one piece and return at a later one. The first step
 * places a junction and keeps its nodes and side tubes; the second, at the rejoin piece, places
 * the merge, draws a lane between the two ends and registers the whole as a section. A new lane is
 * drawn against the centre lines of those already there, so the order of drawing matters. Where no
 * lane fits, the side tubes and the unused rejoin are taken out again and a miss is counted.
 */
#include "game/race/braids/downhill/DownhillShortcuts.h"

#include "game/race/braids/LaneMeasures.h"
#include "game/race/braids/geometry/DownhillDistinctLanes.h"
#include "game/race/braids/geometry/DownhillShortcutGeometry.h"
#include "game/race/braids/geometry/LaneShape.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

using Rejoin = DownhillTrack::Rejoin;
using Shortcut = DownhillTrack::Shortcut;

constexpr float BraidSlope = 0.36f;
constexpr DownhillShortcutGeometry::Handles BlueHandles{100, 130}, RedHandles{20, 60};
constexpr float RedTurnRadius = 22, RedTurnDegrees = 140, RedSide = 34, RedParallelLength = 250;

// The track goes on in its left lane.
LaneChains PlaceThreeWayFork(DownhillTrack& track, LaneWorks::Segment fork, TrackNode entry) {
    // The track keeps slot 0, while chains 1 and 2 start in slots 1 and 2. So a chain's index
    // equals its slot here, which the registrations with SetSlotChains(0, 1, 2) rely on.
    return track.works.PlaceSplit(fork, entry, 0, {{{1, track.ShortcutMaterial(1)}, {2, track.ShortcutMaterial(2)}}});
}

// One that winds its way, where there is room for that.
std::optional<LaneLine> WindingLane(const Shortcut& shortcut, const LaneLine& others) {
    // Both attempts can fail, so the result may be empty. `others` has to hold each lane drawn so
    // far, or the new one is not measured against it.
    std::optional<LaneLine> lane = DownhillDistinctLanes::Serpentine(shortcut.Start(), shortcut.End(), others);
    return lane ? lane : DownhillDistinctLanes::BestTunnelShortcut(shortcut.Start(), shortcut.End(), others);
}

bool FitsAsDrawn(LaneLine& lane, const Shortcut& shortcut) {
    // The descent is fitted first, since the riding check has to judge the lane in its fitted
    // form. The lane may be altered even when the answer is false, so callers then draw a new one.
    return DownhillShortcutGeometry::FitDescent(lane, shortcut.Start(), shortcut.End(),
                                                DownhillTrack::ShortcutEndKeep) &&
           LaneShape::CanBeRidden(lane, shortcut.Start(), shortcut.End());
}

}  // namespace

// The tunnel shortcut.

std::optional<TunnelShortcut> TunnelShortcut::BuildForkBraid(DownhillTrack& track,
                                                             const DownhillBraidSectionSpec& spec) {
    const LaneWorks::Segment fork = track.works.Split(LaneWorks::ShortcutForkId);
    // Checked before anything is placed, so that giving up here leaves nothing to undo.
    if (!fork || !track.CanRejoin()) return std::nullopt;
    // The lines are read while the pieces still lie as they were generated; the split placed below
    // moves the track, and PlaceMainLane replaces these pieces.
    const std::vector<LaneLine> lines = track.CentreLines(spec.FirstPiece, track.NewestPiece());
    const TrackNode before = track.pieces[spec.FirstPiece - 1], entry = track.PlaceDownhillRunIn(before, spec.RunIn);
    LaneChains chains = PlaceThreeWayFork(track, fork, entry);
    const auto exitOf = [&](int chain) { return chains[chain][0]->GetLastPointPosition(); };
    // The third lane takes part with its exit but is not laid. It is drawn much later, when its
    // rejoin is known.
    const std::optional<DownhillBraidStrands> strands = DownhillTrack::BuildDownhillStrands(
        spec, {.pieces = lines, .exits = {exitOf(0), exitOf(1), exitOf(2)}, .isLaid = {true, true, false}});
    if (!strands) {
        // Undone in reverse order: first the split, then the run-in it stands on.
        track.works.RemoveSplit(entry, chains);
        track.RemoveDownhillRunIn(entry, before);
        return std::nullopt;
    }
    const DownhillTunnelGeometry::LanePieces cuts = DownhillTrack::DownhillLanePieces(*strands, spec.TunnelPlan);
    track.PlaceMainLane({*strands, cuts, 0}, spec.FirstPiece, chains[0]);
    track.PlaceSideLane({*strands, cuts, 1}, track.DownhillLaneMaterial(1), chains[1]);
    // The middle lane comes back right behind the section, at what is now the newest piece. The
    // side tube of that merge closes its chain, so the chain is complete before it is stored.
    const Rejoin rejoin = track.PlaceShortcutRejoin(track.pieces.back(), 1);
    chains[1].push_back(rejoin.side);

    TunnelShortcut waiting;
    // Points into the design's own list of sections, which must therefore stay unchanged while the
    // lane waits. IsOf in DistinctLanes even compares such a pointer to recognise its section.
    waiting.Spec = &spec;
    waiting.EntryNode = entry;
    waiting.MiddleChain = std::move(chains[1]);
    waiting.MiddleRejoinNode = rejoin.node;
    waiting.shortcutFork = chains[2][0];
    return waiting;
}

void TunnelShortcut::BuildTunnelShortcutLane(DownhillTrack& track) const {
    // The node after the entry is the junction itself. From there the main chain is walked to the
    // new, late rejoin, so it also runs through the merge of the middle lane.
    const Shortcut shortcut{shortcutFork, std::next(EntryNode), track.PlaceShortcutRejoin(track.pieces.back(), 2), 2,
                            Spec->TunnelPlan.has_value()};
    const LaneChain main = DownhillTrack::Walk(shortcut.forkNode, shortcut.rejoin.node);
    LaneLine others;
    DownhillTrack::AppendCentreLines(main, others);
    DownhillTrack::AppendCentreLines(MiddleChain, others);
    const std::optional<LaneLine> lane =
        DownhillDistinctLanes::BestTunnelShortcut(shortcut.Start(), shortcut.End(), others);
    // The two lanes of the section are already track and stay. Only the third is given up,
    // together with the rejoin just placed for it.
    if (!lane) {
        KeepTunnelForkWithoutShortcut(track);
        return track.DropRejoin(shortcut.rejoin);
    }
    track
        .RegisterDownhillSection(EntryNode, {main, MiddleChain, track.ShortcutChain(shortcut, *lane)},
                                 shortcut.rejoin.node)
        .SetSlotChains(0, 1, 2);
}

void TunnelShortcut::KeepTunnelForkWithoutShortcut(DownhillTrack& track) const {
    ++track.misses;
    track.works.RemoveSideTube(shortcutFork);
    // Without the third lane the section ends at the middle lane's merge instead of the late
    // rejoin. The empty chain keeps the slots numbered as before.
    const LaneChain main = DownhillTrack::Walk(std::next(EntryNode), MiddleRejoinNode);
    track.RegisterDownhillSection(EntryNode, {main, MiddleChain, {}}, MiddleRejoinNode).SetSlotChains(0, 1, 2);
}

// Side shortcuts.

std::optional<SideShortcut> SideShortcut::PlaceSideFork(DownhillTrack& track, const DownhillSideShortcutSpec& spec) {
    const LaneWorks::Segment fork = track.works.Split(LaneWorks::SideForkId);
    // Needs a plain strand from the start, because Drop puts one in place of the junction if the
    // shortcut comes to nothing.
    if (!fork || !track.works.HasPlainStrand()) return std::nullopt;
    SideShortcut waiting;
    waiting.Spec = &spec;
    waiting.EntryNode = track.PlaceDownhillRunIn(track.pieces[spec.ForkPiece], spec.RunIn);
    // The track runs on in slot 1 and the shortcut leaves in slot 2. Chain 1 is the shortcut, and
    // its first tube is all that has to be kept for later.
    waiting.ForkSide =
        track.works.PlaceSplit(fork, waiting.EntryNode, 1, {{{2, track.DownhillLaneMaterial(1)}, {}}})[1][0];
    return waiting;
}

void SideShortcut::BuildSideShortcut(DownhillTrack& track) const {
    if (!track.CanRejoin()) return Drop(track);
    const Shortcut shortcut{ForkSide, std::next(EntryNode), track.PlaceShortcutRejoin(track.pieces.back(), 1), 1,
                            Spec->Tunnel};
    const LaneChain main = DownhillTrack::Walk(shortcut.forkNode, shortcut.rejoin.node);
    LaneLine others;
    DownhillTrack::AppendCentreLines(main, others);
    const std::optional<LaneLine> lane =
        DownhillDistinctLanes::BestTunnelShortcut(shortcut.Start(), shortcut.End(), others);
    if (!lane) {
        Drop(track);
        return track.DropRejoin(shortcut.rejoin);
    }
    // Gives each slot its chain: slot 0 the empty chain 2, slot 1 the track as chain 0, slot 2 the
    // shortcut as chain 1. This has to agree with the slots chosen in PlaceSideFork.
    track.RegisterDownhillSection(EntryNode, {main, track.ShortcutChain(shortcut, *lane), {}}, shortcut.rejoin.node)
        .SetSlotChains(2, 0, 1);
}

// Takes back the fork alone. A caller that has already placed the rejoin must drop that itself.
void SideShortcut::Drop(DownhillTrack& track) const {
    ++track.misses;
    track.works.RemoveSideTube(ForkSide);
    track.works.ReplaceJunctionWithPlainStrand(std::next(EntryNode));
}

// Distinct lanes.

std::optional<DistinctLanes> DistinctLanes::PlaceDistinctSplit(DownhillTrack& track,
                                                               const DownhillBraidSectionSpec& spec) {
    const LaneWorks::Segment fan = track.works.Split(LaneWorks::FanId);
    // The entry is the piece before the section, so a first piece below 2 would put the split on
    // the start tube or in front of it.
    if (!fan || !track.CanRejoin() || spec.FirstPiece < 2) return std::nullopt;
    DistinctLanes waiting;
    waiting.Spec = &spec;
    waiting.EntryNode = track.PlaceDownhillRunIn(track.pieces[spec.FirstPiece - 1], spec.RunIn);
    // The track keeps the middle slot. Chain 1 is the left lane in slot 0, chain 2 the right one
    // in slot 2.
    waiting.Split = track.works.PlaceSplit(fan, waiting.EntryNode, 1,
                                           {{{0, track.ShortcutMaterial(1)}, {2, track.ShortcutMaterial(2)}}});
    return waiting;
}

void DistinctLanes::BuildDistinctTrack(DownhillTrack& track) {
    // A track that cannot be reshaped stays as generated and costs a miss, but the side lanes can
    // still be built along it. So the near rejoin is placed in either case, and its presence later
    // shows that this step has run.
    if (!PlaceDistinctTrack(track)) ++track.misses;
    nearRejoin = track.PlaceShortcutRejoin(track.pieces.back(), 2);
}

// A jump at the section's start stays, with its landing.
bool DistinctLanes::PlaceDistinctTrack(DownhillTrack& track) const {
    // With a launch at piece 40 and its landing at 41, the reshaping starts at 42. A section that
    // has no piece left after its jump is refused.
    const int first = Spec->FirstPiece + (track.design.IsJumpLaunch(Spec->FirstPiece) ? 2 : 0);
    if (first > track.NewestPiece()) return false;
    // The new lane grows from the tube in front of the first piece it replaces: the junction, or
    // the landing after a jump.
    LaneChain chain{*std::prev(track.pieces[first])};
    const LaneEnd from = LaneMeasures::ExitOf(chain[0]);
    // The track leaves a single tube here, so the exits of the two side lanes are made up, one
    // slot spacing to the left and right at equal height. Only the middle lane is laid.
    const Vector3 right =
        LaneLines::AtHeight(LaneLines::Right(LaneLines::PlanHeading(from.direction)) * BraidCatalog::SlotSpacing, 0);
    const std::vector<LaneLine> lines = track.CentreLines(first, track.NewestPiece());
    const std::optional<DownhillBraidStrands> strands = DownhillTrack::BuildDownhillStrands(
        *Spec, {.pieces = lines,
                .exits = {from.position - right, from.position, from.position + right},
                .isLaid = {false, true, false}});
    if (!strands) return false;
    // Tunnels planned for the side slots are left out, as just the middle lane is built in this
    // step.
    const DownhillTunnelPlan tunnels = Spec->TunnelPlan.value_or(DownhillTunnelPlan()).OnlySlot(1);
    track.PlaceMainLane({*strands, DownhillTrack::DownhillLanePieces(*strands, tunnels), 1}, first, chain);
    return true;
}

void DistinctLanes::BuildDistinctSideLanes(DownhillTrack& track) const {
    // The near rejoin is placed at the section's last piece, so the design's rejoin piece must lie
    // after it. Otherwise the lanes are given up here.
    if (!nearRejoin) return FallBackDistinctLanes(track);
    const TrackNode splitNode = std::next(EntryNode);
    const Shortcut right{Split[2][0], splitNode, *nearRejoin, 2};
    const Shortcut left{Split[1][0], splitNode, track.PlaceShortcutRejoin(track.pieces.back(), 1), 1,
                        Spec->TunnelPlan.has_value()};
    const LaneChain main = DownhillTrack::Walk(splitNode, left.rejoin.node);
    LaneLine others;
    DownhillTrack::AppendCentreLines(main, others);

    const std::optional<LaneLine> rightLane = WindingLane(right, others);
    std::optional<LaneLine> leftLane;
    if (rightLane) {
        // The right lane is drawn first and then joins the others, so that the left one is
        // measured against it too. Without a right lane the left is not tried, because the section
        // needs both.
        others.insert(others.end(), rightLane->begin(), rightLane->end());
        leftLane = DownhillDistinctLanes::Swing(left.Start(), left.End(), true, others);
        if (!leftLane) leftLane = DownhillDistinctLanes::BestTunnelShortcut(left.Start(), left.End(), others);
    }
    if (!leftLane) {
        // The fallback removes the near rejoin, but it does not know of the left one, which exists
        // only in this call.
        FallBackDistinctLanes(track);
        return track.DropRejoin(left.rejoin);
    }
    track.RegisterDownhillSection(EntryNode,
                                  {main, track.ShortcutChain(left, *leftLane), track.ShortcutChain(right, *rightLane)},
                                  left.rejoin.node);
}

void DistinctLanes::FallBackDistinctLanes(DownhillTrack& track) const {
    ++track.misses;
    track.works.RemoveSideTube(Split[1][0]);
    track.works.RemoveSideTube(Split[2][0]);
    // Closes the split, while a track already reshaped by BuildDistinctTrack stays as it is. The
    // near rejoin may still be empty when the track ended early.
    track.works.ReplaceJunctionWithPlainStrand(std::next(EntryNode));
    track.DropRejoin(nearRejoin);
}

// The layout of shortcuts.

void DownhillShortcutLayout::TryBuildDownhillShortcuts(DownhillTrack& track) {
    const int piece = track.NewestPiece();
    // Placed only while the fork stands. If the fork failed at piece 11, no rejoin appears at 20,
    // and its absence also stops the step at 31.
    if (piece == BlueRejoinPiece && _shortcutForkEntry) blueRejoin = track.PlaceShortcutRejoin(track.pieces.back(), 1);
    if ((piece == ForkPiece && !PlaceShortcutFork(track)) ||
        (piece == BraidLastPiece && blueRejoin && !BuildDownhillShortcuts(track)))
        DropShortcutSidePieces(track);
}

bool DownhillShortcutLayout::PlaceShortcutFork(DownhillTrack& track) {
    const LaneWorks::Segment fork = track.works.Split(LaneWorks::ShortcutForkId);
    if (!fork || !track.CanRejoin()) return false;
    _shortcutForkEntry = track.PlaceDownhillRunIn(track.pieces[ForkPiece], track.design.LayoutRunIn);
    _shortcutFork = PlaceThreeWayFork(track, fork, *_shortcutForkEntry);
    return true;
}

bool DownhillShortcutLayout::BuildDownhillShortcuts(DownhillTrack& track) {
    std::vector<LaneLine> lines = track.CentreLines(BraidFirstPiece, BraidLastPiece);
    const LaneLine &before = lines.front(), &after = lines[BridgeEndPiece - BraidFirstPiece];
    float radius = 0;
    const LaneLine bridge = DownhillShortcutGeometry::Bridge(
        {before.back(), LaneLines::AtHeight(LaneLines::EndHeading(before), 0)},
        {after.front(), LaneLines::AtHeight(LaneLines::StartHeading(after), 0)}, radius);
    std::ranges::move(LaneLines::SplitByWeights(bridge, std::vector<float>(BridgeEndPiece - BraidFirstPiece - 1, 1)),
                      lines.begin() + 1);
    const DownhillBraidSectionSpec spec{.FirstPiece = BraidFirstPiece,
                                        .LastPiece = BraidLastPiece,
                                        .Pattern = DownhillBraidPattern::Cascade,
                                        .TargetSlope = BraidSlope,
                                        .RunIn = track.design.LayoutRunIn};
    const std::optional<DownhillTrack::Braid> braid = track.TryPlaceDownhillBraid(spec, lines, false);
    if (!braid) return false;

    // What the red lane runs beside: the braid's centre line, where
    // its split has moved it, and the middle of its merge.
    const Vector3 moved = LaneLines::AtHeight((braid->chains[0][0]->GetLastPointPosition() - lines[0][0]).XZ(), 0);
    LaneLine base;
    for (const LaneLine& line : lines)
        for (const Vector3 point : line) base.push_back(point + moved);
    for (const LaneChain& chain : braid->chains)
        if (chain.back()->BraidSlot() == BraidCatalog::CentreSlot)
            DownhillTrack::AppendCentreLines({chain.back()}, base);

    const TrackNode forkNode = std::next(*_shortcutForkEntry);
    const Shortcut blue{_shortcutFork[1][0], forkNode, *blueRejoin, 1};
    // This rejoin goes behind the cascade's merge, so the red lane passes the whole cascade before
    // it comes back.
    const Shortcut red{_shortcutFork[2][0], forkNode, track.PlaceShortcutRejoin(braid->merge, 2), 2};
    std::optional<LaneLine> blueLane = DownhillShortcutGeometry::SideLane(blue.Start(), blue.End(), BlueHandles);
    std::optional<LaneLine> redLane = DownhillShortcutGeometry::OuterLane(
        red.Start(), base, red.End().position,
        {RedTurnRadius, RedTurnDegrees, RedHandles, RedSide, RedParallelLength,
         track.works.Merge(LaneWorks::FunnelId)->length, BraidCatalog::SlotX(BraidCatalog::RightSlot)});
    const LaneChain main = DownhillTrack::Walk(forkNode, red.rejoin.node);
    LaneLine others;
    DownhillTrack::AppendCentreLines(main, others);
    if (!FitsAsDrawn(*blueLane, blue)) blueLane = WindingLane(blue, others);
    if (!redLane || !FitsAsDrawn(*redLane, red)) {  // beside a bend to its own side it would cross itself
        if (blueLane) others.insert(others.end(), blueLane->begin(), blueLane->end());
        // The main chain already covers the cascade's first lane, so the other two are added
        // before a new way is sought for the red one.
        for (const int chain : {1, 2}) DownhillTrack::AppendCentreLines(braid->chains[chain], others);
        redLane = WindingLane(red, others);
    }
    // The fork has three ways, so both lanes must fit. If one fails, the red rejoin is dropped
    // here, and the caller removes the side tubes and the blue rejoin.
    const bool fits = blueLane && redLane;
    if (fits) {
        const LaneChains chains{main, track.ShortcutChain(blue, *blueLane), track.ShortcutChain(red, *redLane)};
        track.RegisterDownhillSection(*_shortcutForkEntry, chains, red.rejoin.node).SetSlotChains(0, 1, 2);
    } else {
        track.DropRejoin(red.rejoin);
    }
    // The cascade is already part of the track, so it is registered even when the lanes around it
    // failed.
    track.RegisterDownhillSection(braid->entry, braid->chains, braid->merge);
    return fits;
}

void DownhillShortcutLayout::DropShortcutSidePieces(DownhillTrack& track) {
    ++track.misses;
    // Without an entry the fork was never placed, and only the miss is counted. The final reset
    // comes last because the nodes are needed until then; it also makes the later pieces pass
    // without effect.
    if (_shortcutForkEntry) {
        track.works.RemoveSideTube(_shortcutFork[1][0]);
        track.works.RemoveSideTube(_shortcutFork[2][0]);
        track.works.ReplaceJunctionWithPlainStrand(std::next(*_shortcutForkEntry));
    }
    track.DropRejoin(blueRejoin);
    *this = {};
}

}  // namespace flumeway
