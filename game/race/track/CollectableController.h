// Pickups that stand on the slide or float on a sky route. Riders credit the reward and call Collect, which only plays
// the pickup's end and removes it. What stands far from the player sleeps (see CustomLevelRuntimeOptimizer).
#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "game/race/track/CollectableTypes.h"

#include <functional>

namespace engine {
class BoxCollider;
class Renderer;
}  // namespace engine

namespace flumeway {

class FxObject;

// Of hundreds of pickups few are in view. The others make up their turns when they come into it.
class PickupSpin {
public:
    void Turn(const engine::Ref<engine::SceneObject>& visual, float degreesPerSecond);

private:
    void ThinOut(engine::SceneObject& visual);

    engine::Ref<engine::Renderer> renderer;
    float owed = 0;  // degrees
    bool isThin = false;
};

class CollectableController : public engine::Component, public ICollectable {
    COMPONENT_TYPE(CollectableController, engine::Component)

public:
    static constexpr int MaxRepositionPercentage = 90;  // of the level; none moves beyond

    std::function<void(engine::Ref<CollectableController>)> onCollected;  // once
    bool isSkyRouteItem = false;
    float rotationSpeed = 0;  // of the visual, degrees per second
    engine::Ref<engine::SceneObject> visualContainer;
    engine::Ref<engine::BoxCollider> boxCollider;
    engine::Ref<engine::SceneObject> collectFx;  // an effect below the pickup; may be none
    engine::Ref<FxObject> collectFxTemplate;     // or one of the shared ones
    std::vector<engine::Ref<engine::SceneObject>> _collectableExtraVisuals;
    bool freePosition = false;  // stays where it is
    bool OverrideDistanceLod = false;
    float ActiveDistance = 200, InactiveDistance = 230;

    // Placed at a percentage of the level; may move on by some points when the player has passed it, a few times.
    void Setup(int currentPositionPercentage, int numRepositions, int _repositionDistancePercentage);
    void ConfigureForSkyRoute(float pickupRadius, float baselinePickupRadius);
    void ConfigureDistanceLod(bool useOverride, float activeDistance, float inactiveDistance);
    static void ApplySavedDistanceLod(engine::Ref<CollectableController> collectable,
                                      const CollectableDistanceLodOverride& settings);
    void GetResolvedDistanceLodSqr(float& activeDistanceSqr, float& inactiveDistanceSqr) const;
    void SetRuntimeActive(bool value);  // shown, touchable and alive
    void SetRuntimeUpdatesEnabled(bool value) { SetRuntimeActive(value); }
    bool RuntimeUpdatesEnabled() const { return _runtimeActive; }
    bool HasRepositions() const { return _currentRepositionCount < _maxRepositions; }
    bool IsCollected() const { return _collected; }
    bool RotateVisuals() const { return !engine::Approximately(rotationSpeed, 0); }
    void Collect() override;
    void Vanish();  // nobody may take it any more

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;

private:
    void TryReposition();
    void DestroyVisual();

    int _maxRepositions = 0, _repositionDistancePercentage = 0, _currentRepositionCount = 0,
        _collectablePositionPercentage = 0;
    bool _collected = false, hasReportedFailure = false;
    bool _runtimeActive = true;
    bool _suppressDistanceLodRegistration = false;
    std::vector<engine::Ref<engine::Renderer>> _renderers;
    engine::Vector3 _defaultBoxColliderSize;
    bool _hasDefaultBoxColliderSize = false;
    PickupSpin spin;
};

class CoinController : public engine::Component, public ICollectable {
    COMPONENT_TYPE(CoinController, engine::Component)

public:
    float rotationSpeed = 0;
    engine::Ref<engine::SceneObject> visualContainer;
    engine::Ref<engine::BoxCollider> boxCollider;
    engine::Ref<engine::SceneObject> collectFx;
    engine::Ref<FxObject> collectFxTemplate;

    void Collect() override;

protected:
    void OnFrame() override;

private:
    PickupSpin spin;
};

// A key: it jumps onto the rider who takes it.
class CollectablePickupController : public engine::Component {
    COMPONENT_TYPE(CollectablePickupController, engine::Component)

public:
    engine::Ref<engine::SceneObject> visualContainer;
    engine::Ref<engine::SceneObject> BackgroundSun;  // always faces the camera
    engine::Ref<engine::SceneObject> CollectEffects;
    engine::Ref<FxObject> CollectEffectsTemplate;

    void Collect(engine::SceneObject& characterRigidTransform);

protected:
    void OnStart() override;

private:
    engine::Routine FaceTheCamera();
};

}  // namespace flumeway
