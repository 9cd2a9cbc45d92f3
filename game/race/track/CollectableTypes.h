// What can be picked up on the slide, the templates for it, and patterns of it.
#pragma once

#include "engine/data/DataAsset.h"

namespace engine {
class SceneObject;
}

namespace flumeway {

class CollectableController;

class ICollectable {  // what riders find on a pickup that they touch
public:
    virtual ~ICollectable() = default;
    virtual void Collect() = 0;  // plays its end and removes it; the rider credits the reward
};

enum class CollectableType {
    None = 0,
    Keys = 1,
    Coins = 2,
    KeysBig = 3,
    Stars = 4,
    StarsBig = 5,
    PowerUps = 6,
    Turbos = 7,
    Gems = 8,
    CoinsBig = 9,
    GemsBig = 10
};
ENUM_NAMES(CollectableType, None, Keys, Coins, KeysBig, Stars, StarsBig, PowerUps, Turbos, Gems, CoinsBig, GemsBig)

struct CollectableData {
    CollectableType type = CollectableType::None;
    engine::Ref<CollectableController> prefab;
    engine::Color gizmoColor{1, 0.92156863f, 0.015686275f};
    static const engine::FieldTable& Fields();
};

class CollectablesConfig : public engine::DataAsset {
    OBJECT_TYPE(CollectablesConfig, engine::DataAsset)

public:
    std::vector<CollectableData> Collectables;

    engine::Ref<CollectableController> TryGetPrefab(CollectableType type) const;
    engine::Ref<CollectableController> TryGetPrefab(std::string_view prefabName) const;
};

struct GridPosition {
    int x = 0;  // the column across the slide, 0 to 6 from the left
    int y = 0;  // the row along it
    static const engine::FieldTable& Fields();
};

struct GridPlacementData {
    GridPosition position;
    std::string templateName;
    static const engine::FieldTable& Fields();
};

struct CollectablePattern {
    static constexpr int NumColumns = 7;
    std::string Id;
    std::vector<GridPlacementData> Placements;
    static const engine::FieldTable& Fields();
};

// How far from the player a pickup comes and goes.
struct CollectableDistanceLodOverride {
    bool OverrideDistanceLod = false;
    float ActiveDistance = 0, InactiveDistance = 0;
    static const engine::FieldTable& Fields();
};

class CollectableRepository : public engine::DataAsset {
    OBJECT_TYPE(CollectableRepository, engine::DataAsset)

public:
    engine::Ref<CollectablesConfig> _config;
    engine::Color defaultGizmoColor{1, 0.92156863f, 0.015686275f};
    bool showGizmos = true;
    std::vector<CollectablePattern> _patterns;

    const std::vector<CollectableData>& Collectables() const { return _config->Collectables; }
    std::vector<engine::Ref<engine::SceneObject>> GetAllElements() const;
    const std::vector<CollectablePattern>& Patterns() const { return _patterns; }
    engine::Color GetGizmoColor(std::string_view prefabName) const;
};

}  // namespace flumeway
