// A level that a designer built by hand, as a data asset: its track by the names of its pieces, lanes, curves and braid
// sections, and what stands on it. Nobody changes it while the game runs.
//
// Vectors are in units, angles in degrees. Curves and merges are given as seen from where they begin: x to the right,
// y up, z ahead; positive yaws turn right.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/scene/Component.h"
#include "game/race/track/SpawnedCollectablePattern.h"

namespace flumeway {

enum class BraidMergeMode { Auto = 0, Manual = 1 };
enum class CollectablePlacementMode { WorldPosition = 0, OnElement = 1 };
enum class DecoColliderType { None = 0, Box = 1, Sphere = 2 };
ENUM_NAMES(BraidMergeMode, Auto, Manual)
ENUM_NAMES(CollectablePlacementMode, WorldPosition, OnElement)
ENUM_NAMES(DecoColliderType, None, Box, Sphere)

struct BraidCurve {
    std::vector<engine::Vector3> Points;
    float EndYaw = 0;
    float EndGrade = -0.05f;  // height for each unit of plan distance
    static const engine::FieldTable& Fields();
};

struct BraidLane {
    std::vector<std::string> Elements;  // names, or "Curve:n" for one of the lane's own curves
    std::vector<BraidCurve> Curves;
    static const engine::FieldTable& Fields();
};

struct BraidSectionPlacement {
    int AfterElementIndex = 0;  // of the track, or of the parent section's lane
    std::string SplitId;
    std::vector<std::string> BraidIds;  // between split and merge; not read where there are lanes
    std::string MergeId;
    std::vector<BraidLane> LaneElements;  // three, from the left, or none
    BraidMergeMode MergeMode = BraidMergeMode::Auto;
    engine::Vector3 MergeOffset;  // Manual: from the split's exit
    float MergeYaw = 0;
    int ParentLane = 0;  // 0: on the track itself; 1, 2, 3: in the parent's left, centre, right lane
    int ParentSection = 0;

    bool HasLaneElements() const { return !LaneElements.empty(); }
    bool IsNested() const { return ParentLane > 0; }
    int ParentSlot() const { return ParentLane >= 1 ? ParentLane - 1 : -1; }
    static const engine::FieldTable& Fields();
};

struct ManualCollectablePlacement {
    CollectableType Type = CollectableType::None;
    CollectablePlacementMode Mode = CollectablePlacementMode::WorldPosition;
    engine::Vector3 WorldPosition;  // from the start tube
    int ElementIndex = 0;
    engine::Vector3 LocalOffset;
    CollectableDistanceLodOverride DistanceLod;
    static const engine::FieldTable& Fields();
};

// Something that is loaded by its address and stands beside a tube, or beside the start where it has no anchor.
struct ElementPlacement {
    std::string Address;
    engine::Vector3 LocalPosition, LocalEulerAngles;
    engine::Vector3 LocalScale{1, 1, 1};
    bool UseSplineAnchor = false;
    int AnchorTubeIndex = -1;
    float AnchorSplinePercent = 0.5f;
    static const engine::FieldTable& Fields();
};

struct ObstaclePlacement : ElementPlacement {
    using Base = ElementPlacement;
    static const engine::FieldTable& Fields();
};

struct DecoElementPlacement : ElementPlacement {
    using Base = ElementPlacement;
    bool HasCollider = false;
    DecoColliderType ColliderType = DecoColliderType::None;
    engine::Vector3 ColliderCenter, ColliderSize;
    float ColliderRadius = 0;
    bool OverrideDistanceLod = false;
    float ActiveDistance = 200, InactiveDistance = 230;
    static const engine::FieldTable& Fields();
};

class CustomLevelData : public engine::DataAsset {
    OBJECT_TYPE(CustomLevelData, engine::DataAsset)

public:
    struct Lane {
        std::vector<std::string> Elements;
        engine::Vector3 Offset;  // of its first tube
        bool HasStart = true, HasFinish = true;
        static const engine::FieldTable& Fields();
    };

    std::vector<std::string> Elements;                       // names, or "Curve:n"; the last one is the finish
    std::vector<std::string> StartElements, FinishElements;  // of every lane that has a start or a finish
    std::vector<Lane> Lanes;                                 // beside each other; there are no braid sections then
    std::vector<BraidCurve> Curves;
    std::vector<BraidSectionPlacement> BraidSections;
    engine::Vector3 PlayerStartOffset;
    int ForcedPlayerPosition = 0;    // from 1; 0: not forced
    std::string BakedLevelTemplate;  // address of the level as one object
    int Mechanics = 0;               // bits of LevelMechanicType
    std::vector<SpawnedCollectablePatternData> CollectablePatterns;
    std::vector<ManualCollectablePlacement> ManualCollectables;
    std::vector<DecoElementPlacement> DecoElements;
    std::vector<ObstaclePlacement> Obstacles;
    bool SpawnRandomCollectables = true;
    bool SpawnRandomObstacles = true;  // else those of the level

    bool HasBakedLevel() const;
    bool HasCustomCollectables() const { return !CollectablePatterns.empty() || !ManualCollectables.empty(); }
    bool HasLanes() const { return !Lanes.empty(); }
    bool HasBraidSections() const { return Lanes.empty() && !BraidSections.empty(); }
};

class BakedLevelInfo : public engine::Component {  // on the root of a level that is one object
    COMPONENT_TYPE(BakedLevelInfo, engine::Component)

public:
    struct BakedLane {
        std::vector<engine::Ref<TubeSceneController>> Tubes;  // in riding order
        bool HasFinish = true;
        bool IsReferenceLane = false;  // the main track
        static const engine::FieldTable& Fields();
    };
    std::vector<BakedLane> Lanes;
    int PlayerLaneIndex = 0;
};

class CustomCurveTube : public engine::Component {  // remembers the curve that a tube was built along
    COMPONENT_TYPE(CustomCurveTube, engine::Component)

public:
    BraidCurve Curve;
};

class LevelElementsRepository;

// Pieces that only authored levels use. They go before the generator's own of the same name.
struct CustomLevelElements {
    static constexpr const char* ResourcePath = "CustomLevelElements";
    static engine::Ref<LevelElementsRepository> Extras();  // loaded once; may be none
    static engine::Ref<engine::SceneObject> Find(std::string_view id);
    static engine::Ref<engine::SceneObject> Resolve(engine::Ref<LevelElementsRepository> repository,
                                                    std::string_view id);
};

}  // namespace flumeway
