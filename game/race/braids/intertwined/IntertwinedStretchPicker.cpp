/*
 * Grows a list of candidate stretches piece by piece and offers those that may end on the newest
 * piece. Feed extends every open candidate, then may open one at that piece. The caller answers an
 * offer with Built, which drops all candidates and settles where the next may begin, or with
 * Failed, which drops just that one.
 */
#include "game/race/braids/intertwined/IntertwinedStretchPicker.h"

#include <algorithm>

namespace flumeway {

namespace {

constexpr float MaxFallPlan = 190;
constexpr int MaxExtraGapPieces = 2;
constexpr uint32_t InterchangeSalt = 0x1D872B41, GapSalt = 0x5BD1E995;

}  // namespace

float IntertwinedHash::Unit(uint32_t hash) {
    hash = (hash ^ hash >> 16) * 0x85EBCA6Bu;
    hash = (hash ^ hash >> 13) * 0xC2B2AE35u;
    // The value has 24 bits, which a float holds exactly, so the result stays below 1.
    return float(hash >> 8 ^ hash >> 24) / float(1 << 24);
}

float IntertwinedStretchPicker::Unit(int section, uint32_t salt) const {
    return IntertwinedHash::Unit(salt * 0x77E35E77u + uint32_t(section) * 0xF1852A33u + _seed * 0xCD266C89u +
                                 0x863E3729u);
}

std::vector<IntertwinedStretch> IntertwinedStretchPicker::Feed(int index, const IntertwinedPiece& piece,
                                                               IntertwinedOutlook outlook, float endLimit) {
    // Every open stretch would have to include this piece, so none survives it.
    if (piece.Blocks || piece.Start + piece.Length > endLimit) _candidates.clear();
    std::vector<IntertwinedStretch> ready;
    for (Candidate candidate : std::exchange(_candidates, {})) {
        IntertwinedStretch& stretch = candidate.stretch;
        stretch.Last = index;
        stretch.HasFall |= piece.IsFall;
        stretch.GentlePlan += piece.IsFall ? 0 : piece.PlanLength;
        candidate.Plan += piece.PlanLength;
        // Holds a stretch back while a fall can still join it: with a maximum of 200, a gentle
        // plan of 120 and a fall starting in 60, 180 is below 200 and it waits.
        const bool waitsForFall =
            outlook.FallNext || stretch.GentlePlan + outlook.FallStartsIn < _settings.MaxStretchLength;
        if (piece.CanEndOn && !piece.IsFall && stretch.GentlePlan >= _settings.MinStretchLength && !waitsForFall)
            ready.push_back(stretch);
        else if (stretch.GentlePlan > _settings.MaxStretchLength ||
                 candidate.Plan > _settings.MaxStretchLength + MaxFallPlan)
            continue;
        // An offered stretch stays open too, and may be offered again with a later end.
        _candidates.push_back(candidate);
    }
    // Comes after the loop, so the entry piece adds nothing to its own stretch's length.
    if (!Finished() && !piece.Blocks && piece.CanEnter && !piece.IsFall && index >= _nextEntry &&
        piece.Start >= _settings.FirstEntryDistance)
        _candidates.push_back({{.Entry = index, .Last = index}});
    return ready;
}

bool IntertwinedStretchPicker::Built(const IntertwinedStretch& stretch) {
    _candidates.clear();
    const int section = sections++;
    if (Finished()) return false;
    if (Unit(section, InterchangeSalt) >= _settings.InterchangeChance) {
        // Leaves a gap of 0 to 2 extra pieces: after Last 10, a roll of 0.5 gives int(1.5) = 1 and
        // entry from 13 on.
        _nextEntry = stretch.Last + 2 + int((MaxExtraGapPieces + 1) * Unit(section, GapSalt));
        return false;
    }
    _candidates.push_back({{.Entry = stretch.Last, .Last = stretch.Last, .FromInterchange = true}});
    // Ordinary candidates may open from the next piece on, beside the one that starts at the
    // merge.
    _nextEntry = stretch.Last + 1;
    return true;
}

void IntertwinedStretchPicker::Failed(const IntertwinedStretch& stretch) {
    const auto found = std::find_if(_candidates.begin(), _candidates.end(), [&](const Candidate& one) {
        return one.stretch.Entry == stretch.Entry && one.stretch.FromInterchange == stretch.FromInterchange;
    });
    if (found != _candidates.end()) _candidates.erase(found);
}

}  // namespace flumeway
