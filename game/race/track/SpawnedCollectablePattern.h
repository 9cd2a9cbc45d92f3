// A pattern of collectables as an authored level keeps it, with what its author moved by hand.
#pragma once

#include "engine/scene/Component.h"
#include "game/race/track/CollectableTypes.h"

namespace flumeway {

class TubeSceneController;

struct CollectableDistanceLodOverrideEntry {
    int Index = 0;  // in the pattern
    float ActiveDistance = 0, InactiveDistance = 0;
    static const engine::FieldTable& Fields();
};

struct SpawnedCollectablePatternData {
    CollectablePattern pattern;  // without placements: none
    int tubeIndex = 0;           // from the first tube after the start
    bool reversePlacement = false;
    // For each collectable, in the pattern's order; empty where nothing was moved.
    std::vector<int> collectableFreePositions;        // 1: it keeps a place of its own
    std::vector<engine::Vector3> freeLocalPositions;  // in the tube's frame, as if that had its plain width
    std::vector<engine::Quaternion> freeLocalRotations;
    std::vector<CollectableDistanceLodOverrideEntry> collectableDistanceLodOverrideEntries;

    using Collectables = std::vector<engine::Ref<CollectableController>>;
    static SpawnedCollectablePatternData CaptureFromScene(const SpawnedCollectablePatternData& source,
                                                          const Collectables& collectables,
                                                          engine::Ref<TubeSceneController> anchorTube);
    std::vector<int> GetFreePositionFlags(int expectedCount) const;
    static const engine::FieldTable& Fields();
};

class SpawnedCollectablePatternComponent : public engine::Component {
    COMPONENT_TYPE(SpawnedCollectablePatternComponent, engine::Component)

public:
    SpawnedCollectablePatternData patternData;
    SpawnedCollectablePatternData::Collectables collectables;
};

}  // namespace flumeway
