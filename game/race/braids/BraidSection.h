// A stretch where the track has lanes: three chains of tubes from a split on. The main chain stands in the track's
// list, the other two beside it; either may be empty. All race distances are those of the main chain: a piece of a
// side chain stands for a part of it, so that racers on different lanes can be ranked.
#pragma once

#include "game/race/track/ILevelGenerator.h"

#include <array>
#include <optional>

namespace flumeway {

using TrackNode = TubeList::iterator;  // a place in the track's list, whatever tube stands there
using LaneChain = std::vector<engine::Ref<TubeSceneController>>;
using LaneChains = std::array<LaneChain, 3>;

class BraidSection {
public:
    using Tube = engine::Ref<TubeSceneController>;

    BraidSection(int index, Tube entryTube, const TubeList& track) : Index(index), EntryTube(entryTube), track(track) {}

    const int Index;        // among the race's sections
    const Tube EntryTube;   // the last one before the split
    bool IsNested = false;  // its main chain is part of another section's

    // While it is laid.
    void AddPiece(int chain, Tube tube) { chains[chain].push_back(tube); }
    void SetSlotChains(int leftSlotChain, int centreSlotChain, int rightSlotChain);
    // Side chains share out the main chain's length by their own lengths, and not piece for piece.
    void UseLaneProgress() { hasLaneProgress = true; }
    void MarkPlaced(TrackNode lastMainNode) { LastMainNode = lastMainNode; }
    std::optional<TrackNode> LastMainNode;
    void Complete();  // once the whole track stands: measures it
    bool IsComplete() const { return isComplete; }

    const LaneChain& PiecesOf(int chain) const { return chains[chain]; }
    int ChainForSlot(int slot) const;
    bool TryFindPiece(Tube tube, int& chain, int& piece) const;

    // Race distances.
    float StartDistance() const { return startDistance; }
    float EndDistance() const;
    float EndDistanceOf(int chain) const;
    float DistanceBefore(int chain, int piece) const;
    float MainLength(int chain, int piece) const;  // that the piece stands for
    int PieceAt(int chain, float distance) const;

    // Where a chain leads. One with fewer pieces than the main chain rejoins it early.
    TrackNode ExitNodeOf(int chain) const;  // of the main tube that it ends beside
    Tube ExitTubeOf(int chain) const { return TrackTubeAfter(chain, 1); }
    Tube TrackTubeAfter(int chain, int steps) const;  // none beyond the track's end
    bool TryGetSuccessor(int chain, int piece, int steps, Tube& successor) const;

private:
    struct Span {
        float before = 0;
        float length = 0;
    };
    const std::vector<Span>& SpansOf(int chain) const { return spans[hasLaneProgress ? chain : 0]; }
    Span SpanOf(int chain, int piece) const;

    const TubeList& track;
    LaneChains chains;
    std::array<int, 3> slotOfChain{1, 0, 2};
    std::array<std::vector<Span>, 3> spans;
    float startDistance = 0;
    bool hasLaneProgress = false;
    bool isComplete = false;
};

}  // namespace flumeway
