// The ready-made pieces that slides with lanes are built from: each spans all three lane slots over its length, with a
// tube template for each slot. Slots count from the rider's left.
#pragma once

#include "engine/data/DataAsset.h"

#include <array>

namespace engine {
class SceneObject;
}

namespace flumeway {

enum class BraidKind { Split = 0, Braid = 1, Merge = 2 };
ENUM_NAMES(BraidKind, Split, Braid, Merge)

struct BraidStrand {
    engine::Ref<engine::SceneObject> tube;  // a template
    float arcLength = 0;
    static const engine::FieldTable& Fields();
};

// How far a rider may roll to each side along a junction, in degrees; a value for each unit from its start.
struct BraidLaneLimits {
    static constexpr float Step = 1;
    static constexpr float NoLimit = 180;
    std::vector<float> towardLeftDeg, towardRightDeg;  // of equal length

    void Evaluate(float distance, float& left, float& right) const;  // no limits outside the values
    float LastLimitedDistance() const;                               // -1 where nothing is limited
    static const engine::FieldTable& Fields();
};

class BraidSegment : public engine::DataAsset {
    OBJECT_TYPE(BraidSegment, engine::DataAsset)

public:
    std::string id;
    BraidKind kind = BraidKind::Split;
    std::vector<BraidStrand> strands = std::vector<BraidStrand>(3);
    std::vector<int> exitSlotOfEntrySlot{0, 1, 2};  // of a braid: where the strand of each slot ends
    float length = 0;                               // along the section
    float drop = 0;
    bool hasCrossing = false;
    int weight = 10;  // in weighted picks; below 1: never
    int minRace = 0;
    std::string recipeHash;
    bool valid = false;  // others are never picked
    float maxPitchDeg = 0, maxYawDeg = 0;
    float minClearance = 0, minCrossSeparation = 0, lengthSpread = 0;
    // Along the piece's z axis: where the lanes still lie side by side on one surface.
    float junctionStartZ = 0, junctionEndZ = 0;
    std::vector<BraidLaneLimits> laneLimits;  // by slot

    int ExitSlot(int entrySlot) const;
    bool HasJunction() const { return junctionStartZ < junctionEndZ; }
    const BraidLaneLimits* LaneLimits(int slot) const;                // null where there are none
    engine::Ref<engine::SceneObject> StrandTemplate(int slot) const;  // none where it has no lane
};

class BraidCatalog : public engine::DataAsset {
    OBJECT_TYPE(BraidCatalog, engine::DataAsset)

public:
    static constexpr int SlotCount = 3;
    static constexpr int LeftSlot = 0, CentreSlot = 1, RightSlot = 2;
    static constexpr float SlotSpacing = 14;      // between the centrelines of neighbouring slots
    static constexpr float CrossSeparation = 14;  // sideways, of strands where they cross
    static constexpr float BaseSlideWidth = 6.32f;
    static constexpr float DesignSlideWidth = 9.48f;

    float maxLateralReach = 0;  // of any strand, from the section's centreline
    // What the junction pieces were built for; they fit no other size.
    float junctionWidthMultiplier = 1, junctionHeightMultiplier = 1;
    std::vector<engine::Ref<BraidSegment>> splits, braids, merges;

    static float SlotX(int slot) { return float(slot - CentreSlot) * SlotSpacing; }
    std::vector<engine::Ref<BraidSegment>> AllSegments() const;  // splits, braids, merges
    // What lanes that are computed are copies of: the first strand of a braid without a junction. May be none.
    engine::Ref<engine::SceneObject> PlainStrand() const;
    static engine::Ref<BraidSegment> Find(const std::vector<engine::Ref<BraidSegment>>& segments, std::string_view id);
};

}  // namespace flumeway
