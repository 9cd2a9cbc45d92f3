/*
 * Measures the lanes of a section in race distance and finds what follows a piece. Pieces and slot
 * chains are set while the track is laid, MarkPlaced stores the last main node, and Complete then
 * computes the spans that the distance methods read. Without lane progress a side piece borrows
 * the span of the main piece with the same index; with it, each chain has spans of its own. The
 * exits walk the track's list instead, from the stored node.
 */
#include "game/race/braids/BraidSection.h"

#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

// The three must be different chains, or one of them keeps its earlier slot.
void BraidSection::SetSlotChains(int leftSlotChain, int centreSlotChain, int rightSlotChain) {
    slotOfChain[leftSlotChain] = 0;
    slotOfChain[centreSlotChain] = 1;
    slotOfChain[rightSlotChain] = 2;
}

void BraidSection::Complete() {
    const auto lengthOf = [](const Tube& tube) { return tube ? tube->Length() : 0; };
    const auto total = [&](const LaneChain& chain) {
        float sum = 0;
        for (const Tube& tube : chain) sum += lengthOf(tube);
        return sum;
    };
    startDistance = 0;
    // The section starts where the entry tube ends, so that tube's length is included.
    for (const Tube& tube : track) {
        startDistance += lengthOf(tube);
        if (tube == EntryTube) break;
    }
    for (size_t chain = 0; chain < chains.size(); ++chain) {
        // Stretches each chain to the main chain's length. With a main chain of 100, side pieces
        // of 40 and 10 are scaled by 2 and count for 80 and 20. A chain without length gets 0
        // rather than a division by zero.
        const float own = total(chains[chain]), scale = own > 0 ? total(chains[0]) / own : 0;
        spans[chain].clear();
        float before = startDistance;
        for (const Tube& tube : chains[chain]) {
            spans[chain].push_back({before, lengthOf(tube) * scale});
            before += spans[chain].back().length;
        }
    }
    isComplete = true;
}

int BraidSection::ChainForSlot(int slot) const {
    const auto found = std::find(slotOfChain.begin(), slotOfChain.end(), slot);
    // A slot that no chain has falls back to the main chain.
    return found == slotOfChain.end() ? 0 : int(found - slotOfChain.begin());
}

bool BraidSection::TryFindPiece(Tube tube, int& chain, int& piece) const {
    for (chain = 0; chain < int(chains.size()); ++chain)
        for (piece = 0; piece < int(chains[chain].size()); ++piece)
            if (tube && chains[chain][piece] == tube) return true;
    chain = piece = -1;
    return false;
}

BraidSection::Span BraidSection::SpanOf(int chain, int piece) const {
    // A piece out of range, such as -1, counts as standing at the section's start with no length.
    return piece >= 0 && piece < int(SpansOf(chain).size()) ? SpansOf(chain)[piece] : Span{startDistance, 0};
}

float BraidSection::DistanceBefore(int chain, int piece) const { return SpanOf(chain, piece).before; }
float BraidSection::MainLength(int chain, int piece) const { return SpanOf(chain, piece).length; }

float BraidSection::EndDistance() const {
    return spans[0].empty() ? startDistance : spans[0].back().before + spans[0].back().length;
}

float BraidSection::EndDistanceOf(int chain) const {
    const int last = int(chains[chain].size()) - 1;
    // Without lane progress a shorter chain ends with the main piece beside its last one. With
    // three main pieces of 10 from 100 on, a chain of two ends at 120, not at 130.
    if (hasLaneProgress || last < 0 || last >= int(spans[0].size())) return EndDistance();
    return spans[0][last].before + spans[0][last].length;
}

int BraidSection::PieceAt(int chain, float distance) const {
    // Distances before the start give piece 0 and those past the end the last piece. Before
    // Complete there are no spans and the result is -1.
    int piece = int(SpansOf(chain).size()) - 1;
    while (piece > 0 && SpansOf(chain)[piece].before > distance) --piece;
    return piece;
}

TrackNode BraidSection::ExitNodeOf(int chain) const {
    // Throws if MarkPlaced has not been called.
    TrackNode node = LastMainNode.value();
    if (hasLaneProgress) return node;
    // One step back for each piece that the chain is shorter than the main one, which relies on
    // the main pieces standing next to each other in the list.
    for (size_t count = chains[chain].size(); count < chains[0].size() && node != track.begin(); ++count) --node;
    return node;
}

BraidSection::Tube BraidSection::TrackTubeAfter(int chain, int steps) const {
    TrackNode node = ExitNodeOf(chain);
    // With 0 steps this is the main tube that the chain ends beside.
    for (; steps > 0 && node != track.end(); --steps) ++node;
    return node != track.end() ? *node : nullptr;
}

bool BraidSection::TryGetSuccessor(int chain, int piece, int steps, Tube& successor) const {
    const int target = piece + steps, count = int(chains[chain].size());
    // Past the chain's last piece the count goes on in the track: in a chain of two, one step from
    // piece 1 makes target 2 and asks for the first tube after the exit.
    successor = target < count ? chains[chain][target] : TrackTubeAfter(chain, target - count + 1);
    return bool(successor);
}

}  // namespace flumeway
