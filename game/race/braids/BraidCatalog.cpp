/*
 * Answers questions about ready-made lane pieces from their stored data: roll limits at a
 * distance, the tube or limits of a slot, and where a strand comes out. Nothing here changes a
 * piece or the catalog. Lookups by slot or id return null when they find nothing, so callers have
 * to test the result, while ExitSlot expects a valid slot.
 */
#include "game/race/braids/BraidCatalog.h"

#include "engine/scene/SceneObject.h"

namespace flumeway {

FIELDS(BraidStrand, tube, arcLength)
FIELDS(BraidLaneLimits, towardLeftDeg, towardRightDeg)
FIELDS(BraidSegment, id, kind, strands, exitSlotOfEntrySlot, length, drop, hasCrossing, weight, minRace, recipeHash,
       valid, maxPitchDeg, maxYawDeg, minClearance, minCrossSeparation, lengthSpread, junctionStartZ, junctionEndZ,
       laneLimits)
FIELDS(BraidCatalog, maxLateralReach, junctionWidthMultiplier, junctionHeightMultiplier, splits, braids, merges)

void BraidLaneLimits::Evaluate(float distance, float& left, float& right) const {
    // Set first, so that each early return means no limit. The negated comparison below also turns
    // away NaN, and empty lists give a last of -1, which any distance from 0 exceeds.
    left = right = NoLimit;
    const int last = int(engine::Min(towardLeftDeg.size(), towardRightDeg.size())) - 1;
    if (!(distance >= 0) || distance > float(last)) return;
    // At the very end before stays one short of last, so the blend reaches 1 there. With a single
    // value both indices are 0.
    const int before = engine::Clamp(int(distance), 0, engine::Max(last - 1, 0)), after = engine::Min(before + 1, last);
    const auto blend = [&](float a, float b) {
        // A limit is not blended with NoLimit, which would invent a limit that nobody stored.
        // Halfway between 40 and 60 gives 50, but between 40 and 180 gives 180.
        return a >= NoLimit || b >= NoLimit ? engine::Max(a, b) : engine::Lerp(a, b, distance - float(before));
    };
    left = blend(towardLeftDeg[before], towardLeftDeg[after]);
    right = blend(towardRightDeg[before], towardRightDeg[after]);
}

float BraidLaneLimits::LastLimitedDistance() const {
    // Searches from the end, and a limit on either side is enough: 180, 40, 180 gives 1.
    for (size_t i = towardLeftDeg.size(); i-- > 0;)
        if (towardLeftDeg[i] < NoLimit || (i < towardRightDeg.size() && towardRightDeg[i] < NoLimit)) return float(i);
    return -1;
}

engine::Ref<engine::SceneObject> BraidSegment::StrandTemplate(int slot) const {
    return slot >= 0 && slot < int(strands.size()) ? strands[size_t(slot)].tube : nullptr;
}

int BraidSegment::ExitSlot(int entrySlot) const {
    // Splits and merges keep the slot, as does a braid whose table has not exactly three entries.
    // With the table 2, 1, 0 a rider entering slot 0 leaves in slot 2.
    const bool changesSlots = kind == BraidKind::Braid && exitSlotOfEntrySlot.size() == BraidCatalog::SlotCount;
    return changesSlots ? exitSlotOfEntrySlot.at(size_t(entrySlot)) : entrySlot;
}

const BraidLaneLimits* BraidSegment::LaneLimits(int slot) const {
    // Points into laneLimits, so it holds only until that list changes.
    return slot >= 0 && slot < int(laneLimits.size()) ? &laneLimits[size_t(slot)] : nullptr;
}

std::vector<engine::Ref<BraidSegment>> BraidCatalog::AllSegments() const {
    std::vector<engine::Ref<BraidSegment>> all = splits;
    all.insert(all.end(), braids.begin(), braids.end());
    all.insert(all.end(), merges.begin(), merges.end());
    return all;
}

engine::Ref<engine::SceneObject> BraidCatalog::PlainStrand() const {
    for (const engine::Ref<BraidSegment>& segment : braids) {
        if (!segment || segment->HasJunction()) continue;
        for (const BraidStrand& strand : segment->strands)
            if (strand.tube) return strand.tube;
    }
    return nullptr;
}

engine::Ref<BraidSegment> BraidCatalog::Find(const std::vector<engine::Ref<BraidSegment>>& segments,
                                             std::string_view id) {
    // The first match wins. An empty id finds nothing, even if a piece has no id either.
    for (const engine::Ref<BraidSegment>& segment : segments)
        if (segment && !id.empty() && segment->id == id) return segment;
    return nullptr;
}

}  // namespace flumeway
