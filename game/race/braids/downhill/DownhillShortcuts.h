// The parts of a downhill design that are begun at one piece and completed at a later one. Each is told of every new
// piece. One that cannot be completed counts a miss, and its junctions become plain track again.
#pragma once

#include "game/race/braids/downhill/DownhillTrack.h"

namespace flumeway {

// Two lanes in place of a section's pieces, and a third that leaves with them and comes back much later.
class TunnelShortcut {
public:
    static std::optional<TunnelShortcut> BuildForkBraid(DownhillTrack& track, const DownhillBraidSectionSpec& spec);
    int RejoinPiece() const { return Spec->ShortcutRejoinPiece; }
    void BuildTunnelShortcutLane(DownhillTrack& track) const;
    void KeepTunnelForkWithoutShortcut(DownhillTrack& track) const;

private:
    const DownhillBraidSectionSpec* Spec = nullptr;
    TrackNode EntryNode;
    LaneChain MiddleChain;
    TrackNode MiddleRejoinNode;
    LaneWorks::Tube shortcutFork;
};

// A single lane on the right of the track.
class SideShortcut {
public:
    static std::optional<SideShortcut> PlaceSideFork(DownhillTrack& track, const DownhillSideShortcutSpec& spec);
    int RejoinPiece() const { return Spec->RejoinPiece; }
    void BuildSideShortcut(DownhillTrack& track) const;
    void Drop(DownhillTrack& track) const;

private:
    const DownhillSideShortcutSpec* Spec = nullptr;
    TrackNode EntryNode;
    LaneWorks::Tube ForkSide;
};

// Three lanes that go ways of their own: the track made steep, a serpentine on its right and a wide swing on its left.
class DistinctLanes {
public:
    static std::optional<DistinctLanes> PlaceDistinctSplit(DownhillTrack& track, const DownhillBraidSectionSpec& spec);
    bool IsOf(const DownhillBraidSectionSpec& spec) const { return Spec == &spec; }
    int RejoinPiece() const { return Spec->ShortcutRejoinPiece; }
    void BuildDistinctTrack(DownhillTrack& track);  // at the section's last piece
    void BuildDistinctSideLanes(DownhillTrack& track) const;
    void FallBackDistinctLanes(DownhillTrack& track) const;

private:
    bool PlaceDistinctTrack(DownhillTrack& track) const;

    const DownhillBraidSectionSpec* Spec = nullptr;
    TrackNode EntryNode;
    LaneChains Split;
    std::optional<DownhillTrack::Rejoin> nearRejoin;  // of the serpentine
};

// The one arrangement of the designs without sections: a fork of three, whose middle (blue) lane cuts across to an
// early rejoin, while the outer (red) one turns away, runs beside a cascade and rejoins behind it.
class DownhillShortcutLayout {
public:
    static constexpr int ForkPiece = 11;
    static constexpr int BlueRejoinPiece = 20;
    static constexpr int BraidFirstPiece = 24;
    static constexpr int BridgeEndPiece = 30;  // the pieces between the braid's first and this become one smooth curve
    static constexpr int BraidLastPiece = 31;

    void TryBuildDownhillShortcuts(DownhillTrack& track);

private:
    bool PlaceShortcutFork(DownhillTrack& track);
    bool BuildDownhillShortcuts(DownhillTrack& track);
    void DropShortcutSidePieces(DownhillTrack& track);

    std::optional<TrackNode> _shortcutForkEntry;
    LaneChains _shortcutFork;
    std::optional<DownhillTrack::Rejoin> blueRejoin;
};

}  // namespace flumeway
