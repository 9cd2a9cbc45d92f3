// The track of a downhill race while it grows, for the builders of its parts: its pieces by number, its colours, and
// the steps that they share. A step that fails leaves the track as it found it.
#pragma once

#include "game/race/braids/LaneMeasures.h"
#include "game/race/braids/LaneWorks.h"
#include "game/race/braids/downhill/DownhillBraidDesigns.h"

namespace flumeway {

class DownhillTrack {
public:
    using Tube = LaneWorks::Tube;
    using Colour = LaneWorks::Colour;
    static constexpr float ShortcutEndKeep = 15;

    DownhillTrack(LaneWorks& works, const DownhillBraidDesign& design);

    LaneWorks& works;
    const DownhillBraidDesign& design;
    std::vector<TrackNode> pieces;  // junctions and run-ins stand between them and have no number
    int misses = 0;                 // parts of the design that stayed plain track

    void RecordDownhillSeedNode();  // of the tube that was just laid
    int NewestPiece() const { return int(pieces.size()) - 1; }
    std::vector<LaneLine> CentreLines(int firstPiece, int lastPiece) const;

    Colour DownhillLaneMaterial(int chain);
    Colour ShortcutMaterial(int chain);  // the second chain of a shortcut has a colour of its own

    // Gives the node that a split is to follow: `after` itself where the length is 0.
    TrackNode PlaceDownhillRunIn(TrackNode after, float length);
    void RemoveDownhillRunIn(TrackNode runIn, TrackNode after);

    // Three lanes in place of the pieces of a section, with their split and merge.
    struct Braid {
        TrackNode entry;
        TrackNode merge;
        LaneChains chains;
    };
    std::optional<Braid> TryPlaceDownhillBraid(const DownhillBraidSectionSpec& spec, std::span<const LaneLine> lines,
                                               bool widenTightTurns);
    // As the section has them; where such lanes cannot be ridden, the next plainer ones.
    static std::optional<DownhillBraidStrands> BuildDownhillStrands(const DownhillBraidSectionSpec& spec,
                                                                    DownhillBraidGeometry::Request request);
    static DownhillTunnelGeometry::LanePieces DownhillLanePieces(const DownhillBraidStrands& strands,
                                                                 const std::optional<DownhillTunnelPlan>& plan);
    struct Lane {
        const DownhillBraidStrands& strands;
        const DownhillTunnelGeometry::LanePieces& cuts;
        int slot = 0;
    };
    // Each lays the lane after the last tube of a chain. The main one takes the places of the track's pieces.
    void PlaceMainLane(const Lane& lane, int firstPiece, LaneChain& chain);
    void PlaceSideLane(const Lane& lane, Colour colour, LaneChain& chain);

    // A junction after a node, where a lane comes in from the right.
    struct Rejoin {
        TrackNode node;
        Tube side;
    };
    Rejoin PlaceShortcutRejoin(TrackNode after, int chain);
    void DropRejoin(const std::optional<Rejoin>& rejoin);  // it becomes plain track
    bool CanRejoin() const;

    // A lane from a fork to a rejoin, in a piece for each tube of the track between the two.
    struct Shortcut {
        Tube fork;
        TrackNode forkNode;
        Rejoin rejoin;
        int chain = 0;
        bool hasTunnels = false;

        LaneEnd Start() const { return LaneMeasures::ExitOf(fork); }
        LaneEnd End() const { return LaneMeasures::EntryOf(rejoin.side); }
    };
    LaneChain ShortcutChain(const Shortcut& shortcut, const LaneLine& lane);

    static LaneChain Walk(TrackNode first, TrackNode last);
    static void AppendCentreLines(const LaneChain& tubes, LaneLine& points);
    BraidSection& RegisterDownhillSection(TrackNode entry, const LaneChains& chains, TrackNode lastMain);

private:
    void PinDownhillLaneMaterials();
    void ResolveLaneMaterials();
    LaneChain CreateLane(const Lane& lane, Tube predecessor);

    std::vector<Colour> pinned;                    // of the track and the two side chains; empty: none are
    std::optional<std::array<Colour, 3>> colours;  // by chain
    Colour red;
};

}  // namespace flumeway
