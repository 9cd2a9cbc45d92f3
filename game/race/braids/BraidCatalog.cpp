#include "game/race/braids/BraidCatalog.h"

#include "engine/scene/SceneObject.h"

namespace flumeway {

FIELDS(BraidStrand, tube, arcLength)
FIELDS(BraidLaneLimits, towardLeftDeg, towardRightDeg)
FIELDS(BraidSegment, id, kind, strands, exitSlotOfEntrySlot, length, drop, hasCrossing, weight, minRace, recipeHash,
       valid, maxPitchDeg, maxYawDeg, minClearance, minCrossSeparation, lengthSpread, junctionStartZ, junctionEndZ,
       laneLimits)
FIELDS(BraidCatalog, maxLateralReach, junctionWidthMultiplier, junctionHeightMultiplier, splits, braids, merges)

int BraidSegment::ExitSlot(int entrySlot) const {
    const bool changesSlots = kind == BraidKind::Braid && exitSlotOfEntrySlot.size() == BraidCatalog::SlotCount;
    return changesSlots ? exitSlotOfEntrySlot.at(size_t(entrySlot)) : entrySlot;
}

const BraidLaneLimits* BraidSegment::LaneLimits(int slot) const {
    return slot >= 0 && slot < int(laneLimits.size()) ? &laneLimits[size_t(slot)] : nullptr;
}

std::vector<engine::Ref<BraidSegment>> BraidCatalog::AllSegments() const {
    std::vector<engine::Ref<BraidSegment>> all = splits;
    all.insert(all.end(), braids.begin(), braids.end());
    all.insert(all.end(), merges.begin(), merges.end());
    return all;
}

}  // namespace flumeway
