// Components that follow the gameplay camera's distance or height: they switch, fade, grow or move something.
// Each does nothing while there is no gameplay camera.
#pragma once

#include "engine/interface/Canvas.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"

namespace flumeway {

struct DistanceUtils {
    // Where the value lies in the input range (x to y), in the same place of the output range.
    static float GetMappedValue(float value, engine::Vector2 inputRange, engine::Vector2 outputRange);
};

class CameraDistanceBehaviour : public engine::Component {
    OBJECT_TYPE(CameraDistanceBehaviour, engine::Component)

protected:
    void OnCreate() override;
    float DistanceToCamera() const;
    engine::Ref<engine::Camera> _camera;
};

class ActivateWithCameraDistance : public CameraDistanceBehaviour {
    COMPONENT_TYPE(ActivateWithCameraDistance, CameraDistanceBehaviour)

public:
    engine::Ref<engine::SceneObject> _target;
    float _distanceThreshold = 100;

protected:
    void OnLateFrame() override;
};

class FadeWithCameraDistance : public CameraDistanceBehaviour {
    COMPONENT_TYPE(FadeWithCameraDistance, CameraDistanceBehaviour)

public:
    bool isUI = true;
    engine::Ref<engine::CanvasGroup> _canvasGroup;  // for interface elements
    engine::Ref<engine::Renderer> _render;          // for others
    engine::Vector2 _distanceRange{50, 300};
    engine::Vector2 _alphaRange{0, 1};

    bool IsWorldObject() const { return !isUI; }

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    float ShareOverFloor() const;

    engine::Color _baseColor;
};

class ScaleWithCameraDistance : public CameraDistanceBehaviour {
    COMPONENT_TYPE(ScaleWithCameraDistance, CameraDistanceBehaviour)

public:
    engine::Vector2 _scaleDistanceRange{50, 300};
    engine::Vector2 _scaleRange{1, 10};

protected:
    void OnLateFrame() override;

private:
    std::optional<engine::Vector3> _initialScale;
};

// Between two places, by how high the camera is over the race's pool.
class MoveWithCameraHeight : public CameraDistanceBehaviour {
    COMPONENT_TYPE(MoveWithCameraHeight, CameraDistanceBehaviour)

public:
    engine::Vector2 _heightRange{50, 300};
    engine::Ref<engine::SceneObject> _startTransform, _endTransform;
    engine::Vector2 _moveLerpRange{0, 1};

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    engine::Ref<engine::SceneObject> _ground;
};

}  // namespace flumeway
