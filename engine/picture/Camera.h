// Looks along its object's z axis; the object's scale doesn't matter. Base cameras draw by rising depth, each followed
// by the overlay cameras of its stack. Screen points are pixels from the lower left, viewport points go from 0 to 1;
// their z is the distance in front of the camera. All of it works without a window.
#pragma once

#include "engine/picture/Texture.h"
#include "engine/scene/Component.h"

#include <array>

namespace engine {

enum class CameraKind { Base, Overlay };
enum class CameraClear { Sky, Color, Depth, Nothing };
ENUM_NAMES(CameraKind, Base, Overlay)
ENUM_NAMES(CameraClear, Sky, Color, Depth, Nothing)

class Camera : public Component {
    COMPONENT_TYPE(Camera, Component)

public:
    CameraKind kind = CameraKind::Base;
    std::vector<Ref<Camera>> stack;  // overlay cameras that draw over this one, in order
    float depth = 0;
    LayerMask cullingMask = LayerMask::All();
    CameraClear clear = CameraClear::Sky;
    Color backgroundColor = Color::Clear();
    float fieldOfView = 60;  // vertical degrees
    float nearPlane = 0.3f, farPlane = 5000;
    bool orthographic = false;
    float orthographicSize = 5;     // half the height
    Rect viewport{0, 0, 1, 1};      // share of the target
    Ref<RenderTexture> target;      // none: the screen
    bool allowAntiAliasing = true;  // of the screen: when any of the cameras there allows it
    bool allowHighRange = true;     // for quality settings to keep; colours end at white either way

    static Ref<Camera> Main();  // the first enabled one whose object is tagged "MainCamera"
    static std::vector<Ref<Camera>> All(bool inactiveToo = false);

    Rect PixelRect() const;
    float Aspect() const;
    Matrix4 ToView() const;  // x right, y up, z into the picture
    Matrix4 Projection() const;
    Matrix4 ToClip() const { return Projection() * ToView(); }
    std::array<Plane, 6> FrustumPlanes() const;  // their normals point inwards
    bool CouldSee(const Bounds& bounds) const;

    Vector3 WorldToScreen(Vector3 point) const;
    Vector3 WorldToViewport(Vector3 point) const;
    Vector3 ScreenToWorld(Vector3 point) const;
    Vector3 ViewportToWorld(Vector3 point) const;
    Vector3 ScreenToViewport(Vector3 point) const;
    Vector3 ViewportToScreen(Vector3 point) const;
    Ray ScreenRay(Vector2 point) const;  // begins at the near plane
    Ray ViewportRay(Vector2 point) const;

    void Render();  // draws it now, apart from the frame's order

    static const std::vector<Camera*>& Enabled();  // for use within one call

protected:
    void OnEnable() override;
    void OnDisable() override;
};

std::array<Plane, 6> FrustumOf(const Matrix4& toClip);
bool IsInFrustum(const std::array<Plane, 6>& planes, const Bounds& bounds);

}  // namespace engine
