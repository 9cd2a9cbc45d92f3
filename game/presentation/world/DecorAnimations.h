// Small motions of scenery. Each runs by itself on the object that it is put on.
#pragma once

#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"

namespace flumeway {

// Drifts across the picture along its parent's x axis and comes back from the other side, just out of view.
class CloudScroller : public engine::Component {
    COMPONENT_TYPE(CloudScroller, engine::Component)

public:
    float speed = 0.5f;                           // metres a second, as its parent counts them
    float enterDistance = 1, exitDistance = 0;    // further out than needed
    engine::Ref<engine::Camera> targetCamera;     // none: the main one
    engine::Ref<engine::Renderer> cloudRenderer;  // none: its own

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    bool ready = false;
};

// Tells a water's material where something touches it.
class WaterContact : public engine::Component {
    COMPONENT_TYPE(WaterContact, engine::Component)

public:
    engine::Ref<engine::Renderer> waterRenderer;  // none: its own
    engine::Ref<engine::SceneObject> contact;
    engine::Ref<engine::Camera> contactCamera, waterCamera;  // that see them; none: the main one, and the same
    bool projectThroughCamera = true;  // where the contact is seen on the water, rather than where it is
    float fadeHeight = 0;              // above the water, where the touch ends; 0: never

protected:
    void OnLateFrame() override;
};

// Moves a texture along its second axis; starts anew after 1 / scrollSpeed seconds.
class ScrollingTexture : public engine::Component {
    COMPONENT_TYPE(ScrollingTexture, engine::Component)

public:
    float scrollSpeed = 0.5f;

protected:
    void OnFrame() override;
};

// Water that runs by its material, in the race's own colour.
class WaterAnimation : public engine::Component {
    COMPONENT_TYPE(WaterAnimation, engine::Component)

public:
    engine::Ref<engine::Renderer> meshRenderer;
    float speed = 0;

protected:
    void OnStart() override;
};

class crownScript : public engine::Component {
    COMPONENT_TYPE(crownScript, engine::Component)

public:
    enum class RotationAxis { x = 0, y = 1, z = 2 };
    RotationAxis RotAxis = RotationAxis::z;
    float RotSpeed = 0;  // degrees a second

protected:
    void OnLateFrame() override;
};
ENUM_NAMES(crownScript::RotationAxis, x, y, z)

class sunrotating : public engine::Component {
    COMPONENT_TYPE(sunrotating, engine::Component)

public:
    float rotSpeed = 0;  // degrees a second

protected:
    void OnLateFrame() override;
};

// The glow round something to collect: larger and stronger from afar, so that it is seen in time.
class CollectableGlow : public engine::Component {
    COMPONENT_TYPE(CollectableGlow, engine::Component)

public:
    engine::Vector2 _scaleDistanceRange{50, 300}, _scaleRange{1, 10};
    engine::Vector2 _glowAlphaDistanceRange{50, 300}, _glowRange{0.1f, 0.55f};
    engine::Color _glowColor{1, 0.92156863f, 0.015686275f, 1};

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    engine::Ref<engine::Camera> _camera;
    engine::Ref<engine::Renderer> _renderer;
    float _lastAppliedAlpha = -1;
    std::optional<engine::Vector3> _initialScale;
};

}  // namespace flumeway
