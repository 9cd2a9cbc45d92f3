// Leads the player to the pool where the slingshot's aim is to reach it, and tells how far it still is.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Canvas;
class Label;
}  // namespace engine

namespace flumeway {

class DistanceToPlayerCounter : public engine::Component {
    COMPONENT_TYPE(DistanceToPlayerCounter, engine::Component)

public:
    engine::Ref<engine::Label> _distanceCounterText;
    engine::Ref<engine::SceneObject> _target;

    void SetTarget(engine::Ref<engine::SceneObject> target) { _target = target; }
    void Show();
    void Hide();

protected:
    void OnFrame() override;

private:
    engine::Ref<engine::SceneObject> _playerTransform;  // kept once it was found
};

class PoolLandingGuidance : public engine::Component {
    COMPONENT_TYPE(PoolLandingGuidance, engine::Component)

public:
    engine::Ref<engine::Canvas> _canvas;
    engine::Ref<engine::SceneObject> _poolCenter;
    engine::Ref<DistanceToPlayerCounter> _counter;

protected:
    void OnStart() override;

private:
    void UpdateVisibility();
    void Hide() { Owner().SetActive(false); }
};

}  // namespace flumeway
