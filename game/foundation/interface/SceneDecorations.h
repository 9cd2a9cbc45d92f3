// Small components that make scenes livelier; designers put them on objects.
#pragma once

#include "engine/picture/Renderer.h"

namespace engine {
class Camera;
}

namespace flumeway {

struct CameraUtils {
    static engine::Ref<engine::Camera> TryGetMainCamera();
    static engine::Ref<engine::SceneObject> TryGetMainCameraTransform();  // none where there is no main camera
};

// Stands as the camera stands.
class Billboard : public engine::Component {
    COMPONENT_TYPE(Billboard, engine::Component)

protected:
    void OnFrame() override;

private:
    engine::Ref<engine::SceneObject> mainCameraTransform;  // kept once it was found
};

// Scrolls a texture, on everything that shares the material.
class TextureScroll : public engine::Component {
    COMPONENT_TYPE(TextureScroll, engine::Component)

public:
    std::string texturePropertyName = "_MainTex";
    float speedX = 1;  // widths of the texture per second
    float speedY = 0;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    engine::Ref<engine::Material> _material;
    engine::Vector2 _initialOffset;
};

class Rotate : public engine::Component {
    COMPONENT_TYPE(Rotate, engine::Component)

public:
    float speed = 0;
    engine::Vector3 eulerAngles;  // degrees per second at speed 1
    bool useUnscaledTime = false;

protected:
    void OnFrame() override;
};

// A turning wheel, and its seats that stay upright. Both go on after they were hidden.
class karusselController : public engine::Component {
    COMPONENT_TYPE(karusselController, engine::Component)

public:
    float Speed = 0;  // degrees per second

protected:
    void OnEnable() override;

private:
    engine::Routine Turn();
    engine::RoutineHandle turning;
};
class karuselCapsule : public engine::Component {
    COMPONENT_TYPE(karuselCapsule, engine::Component)

protected:
    void OnEnable() override;
    void OnStart() override { upright = Owner().Rotation(); }

private:
    engine::Routine StayUpright();
    engine::RoutineHandle staying;
    std::optional<engine::Quaternion> upright;
};

// Keeps a turn in the world, whatever carries it.
class LockRotation : public engine::Component {
    COMPONENT_TYPE(LockRotation, engine::Component)

public:
    enum class LockType { Original = 0, Custom = 1 };
    LockType _lockType = LockType::Original;
    engine::Vector3 _rotation;  // degrees, for Custom

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    engine::Quaternion _initialWorldRotation;
};
ENUM_NAMES(LockRotation::LockType, Original, Custom)

}  // namespace flumeway
