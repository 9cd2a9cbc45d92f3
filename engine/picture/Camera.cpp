/*
 * Keeps the list of enabled cameras and does the arithmetic between world, view, clip, viewport
 * and screen space. Matrices, planes and aspect are worked out anew at each call from the fields
 * and the owner's place and turn, so a changed field counts at once. World points go through view
 * and projection to viewport shares, then through the pixel rectangle to the screen; the way back
 * undoes these steps in reverse. Culling takes its planes from the same combined matrix.
 */
#include "engine/picture/Camera.h"

#include "engine/core/Static.h"
#include "engine/input/Screen.h"
#include "engine/picture/Drawing.h"
#include "engine/scene/Scene.h"

#include <algorithm>

namespace engine {

FIELDS(Camera, kind, stack, depth, cullingMask, clear, backgroundColor, fieldOfView, nearPlane, farPlane, orthographic,
       orthographicSize, viewport, target, allowAntiAliasing, allowHighRange)

namespace {
// Plain pointers that own nothing: OnDisable has to take a camera out before it is destroyed.
// Disabling and enabling again moves it to the end, which can change what Main finds.
Static<std::vector<Camera*>> cameras;  // in the order of enabling
}

void Camera::OnEnable() { cameras->push_back(this); }
void Camera::OnDisable() { std::erase(*cameras, this); }
// Hands out the live list, so enabling or disabling a camera while looping over it breaks the
// loop.
const std::vector<Camera*>& Camera::Enabled() { return *cameras; }

Ref<Camera> Camera::Main() {
    for (Camera* const camera : *cameras)
        if (camera->Owner().HasTag("MainCamera")) return camera;
    return nullptr;
}
std::vector<Ref<Camera>> Camera::All(bool inactiveToo) { return Scenes::FindComponents<Camera>(inactiveToo); }

Rect Camera::PixelRect() const {
    const Vector2 size = target ? target->Size() : Screen::Size();
    // A viewport of {0.5, 0, 0.5, 1} on 1920 x 1080 gives {960, 0, 960, 1080}.
    return {viewport.x * size.x, viewport.y * size.y, viewport.width * size.x, viewport.height * size.y};
}
float Camera::Aspect() const {
    const Rect rect = PixelRect();
    // Stays above zero even for an empty rectangle, because the projection is built from it.
    return rect.height > 0 ? Max(rect.width / rect.height, 0.01f) : 1;
}

Matrix4 Camera::ToView() const {
    return Matrix4::Transform(Owner().Position(), Owner().Rotation(), Vector3::One()).AffineInverse();
}
Matrix4 Camera::Projection() const {
    // Keeps some depth between the planes, as equal ones would make the projection divide by zero.
    const float far = Max(farPlane, nearPlane + 0.01f);
    if (!orthographic)
        return Matrix4::Perspective(Clamp(fieldOfView, 1.0f, 179.0f), Aspect(), Max(nearPlane, 0.001f), far);
    const float height = Max(orthographicSize, 0.001f), width = height * Aspect();
    return Matrix4::Orthographic(-width, width, -height, height, nearPlane, far);
}

std::array<Plane, 6> Camera::FrustumPlanes() const { return FrustumOf(ToClip()); }

std::array<Plane, 6> FrustumOf(const Matrix4& m) {
    // The matrix is stored by columns, so a row takes every fourth number.
    const auto row = [&](int i) { return Vector4(m.m[i], m.m[4 + i], m.m[8 + i], m.m[12 + i]); };
    const auto plane = [](Vector4 v) {
        const float length = v.XYZ().Length();
        Plane made;
        made.normal = v.XYZ() / length;
        made.distance = v.w / length;
        return made;
    };
    const Vector4 x = row(0), y = row(1), z = row(2), w = row(3);
    // A point is inside where x, y and z each lie between -w and w; each plane is one of these six
    // limits.
    return {plane(w + x), plane(w - x), plane(w + y), plane(w - y), plane(w + z), plane(w - z)};
}

bool IsInFrustum(const std::array<Plane, 6>& planes, const Bounds& bounds) {
    for (const Plane& plane : planes) {
        const Vector3 n = plane.normal, e = bounds.extents;
        // The sum is the box's reach along the normal: extents (2, 1, 1) against normal (1, 0, 0)
        // reach 2, so a centre 3 behind the plane is out. Boxes near a corner may pass though they
        // are outside.
        if (plane.DistanceTo(bounds.center) < -(Abs(n.x) * e.x + Abs(n.y) * e.y + Abs(n.z) * e.z)) return false;
    }
    return true;
}
bool Camera::CouldSee(const Bounds& bounds) const { return IsInFrustum(FrustumPlanes(), bounds); }

Vector3 Camera::WorldToViewport(Vector3 point) const {
    const Vector3 seen = ToView().Point(point);
    const Vector4 clip = Projection() * Vector4(seen, 1);
    // Behind the camera the place is mirrored, as a line through the eye goes on; z below 0 tells.
    const float w = Abs(clip.w) < 1e-6f ? 1e-6f : clip.w;
    return {clip.x / w * 0.5f + 0.5f, clip.y / w * 0.5f + 0.5f, seen.z};
}
Vector3 Camera::ViewportToWorld(Vector3 point) const {
    const Matrix4 projection = Projection();
    // Undoes the projection's scale, giving the offset at depth 1. Perspective then grows it with
    // the distance; orthographic offsets stay the same at any depth.
    const float x = (point.x * 2 - 1) / projection.m[0], y = (point.y * 2 - 1) / projection.m[5],
                depth = orthographic ? 1 : point.z;
    return Matrix4::Transform(Owner().Position(), Owner().Rotation(), Vector3::One())
        .Point({x * depth, y * depth, point.z});
}
Vector3 Camera::ViewportToScreen(Vector3 point) const {
    const Rect rect = PixelRect();
    return {rect.x + point.x * rect.width, rect.y + point.y * rect.height, point.z};
}
Vector3 Camera::ScreenToViewport(Vector3 point) const {
    const Rect rect = PixelRect();
    return {(point.x - rect.x) / Max(rect.width, 1.0f), (point.y - rect.y) / Max(rect.height, 1.0f), point.z};
}
Vector3 Camera::WorldToScreen(Vector3 point) const { return ViewportToScreen(WorldToViewport(point)); }
Vector3 Camera::ScreenToWorld(Vector3 point) const { return ViewportToWorld(ScreenToViewport(point)); }

Ray Camera::ViewportRay(Vector2 point) const {
    // Two points one unit of depth apart give the direction for both projections; orthographic
    // rays come out parallel.
    const Vector3 start = ViewportToWorld({point.x, point.y, nearPlane});
    const Vector3 further = ViewportToWorld({point.x, point.y, nearPlane + 1});
    return {start, (further - start).Normalized()};
}
Ray Camera::ScreenRay(Vector2 point) const { return ViewportRay(ScreenToViewport(Vector3(point)).XY()); }

void Camera::Render() { Drawing::DrawNow(*this); }

}  // namespace engine
