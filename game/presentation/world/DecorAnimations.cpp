/*
 * Moves and tints scenery: clouds, water, scrolling textures, turning objects and glows. The
 * classes share no state and do not call one another. Some change their object's transform, others
 * write values to the renderer's property block for its material. The turns and the texture scroll
 * are worked out from the absolute time, whereas the cloud adds a step each frame.
 */
#include "game/presentation/world/DecorAnimations.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/CameraDistanceBehaviours.h"
#include "game/race/flow/mechanics/ColorManager.h"

#include <cmath>

namespace flumeway {

using namespace engine;

FIELDS(CloudScroller, speed, enterDistance, exitDistance, targetCamera, cloudRenderer)
FIELDS(WaterContact, waterRenderer, contact, contactCamera, waterCamera, projectThroughCamera, fadeHeight)
FIELDS(ScrollingTexture, scrollSpeed)
FIELDS(WaterAnimation, meshRenderer, speed)
FIELDS(crownScript, RotAxis, RotSpeed)
FIELDS(sunrotating, rotSpeed)
FIELDS(CollectableGlow, _scaleDistanceRange, _scaleRange, _glowAlphaDistanceRange, _glowRange, _glowColor)

void CloudScroller::OnStart() {
    if (!targetCamera) targetCamera = Camera::Main();
    if (!cloudRenderer) cloudRenderer = GetComponent<Renderer>();
    ready = targetCamera && cloudRenderer;
}

void CloudScroller::OnFrame() {
    if (!ready || !targetCamera || !cloudRenderer) return;
    const SceneObject* const parent = Owner().Parent().Get();
    // World lengths are divided by this to become lengths on the parent's x axis. A scale near
    // zero counts as 1, to avoid dividing by it.
    const float width = parent ? std::abs(parent->WorldScale().x) : 1, scale = width < 1e-4f ? 1 : width;
    const float half = cloudRenderer->WorldBounds().extents.x / scale;
    const SceneObject& eye = targetCamera->Owner();
    // The picture's edges are taken at the cloud's own depth, since in a perspective view they lie
    // further apart with distance.
    const float depth = Dot(Owner().Position() - eye.Position(), eye.Forward());
    const auto side = [&](float across) {
        const Vector3 point = targetCamera->ViewportToWorld({across, 0.5f, depth});
        return parent ? parent->ToLocal(point).x : point.x;
    };
    // Half the cloud's width is added on both sides, so that it jumps out of view. With edges at
    // -10 and 10, half 2, scale 1 and the default distances, enter is -13 and exit 12.
    const float enter = side(0) - half - enterDistance / scale, exit = side(1) + half + exitDistance / scale;
    Vector3 place = Owner().LocalPosition();
    place.x += speed * Time::Delta();
    if (place.x > exit) place.x = enter;
    Owner().SetLocalPosition(place);
}

void WaterContact::OnLateFrame() {
    static const NameId TouchPos("_TouchPos"), TouchStrength("_TouchStrength");
    if (!waterRenderer) waterRenderer = GetComponent<Renderer>();
    if (!waterRenderer || !contact) return;
    const Ref<Camera> eye = contactCamera ? contactCamera : Camera::Main(), waterEye = waterCamera ? waterCamera : eye;
    const SceneObject& water = waterRenderer->Owner();
    const Plane surface = Plane::Through(water.Position(), water.Up());
    Vector3 touch = contact->Position();
    float distance = 0;
    if (projectThroughCamera && eye && waterEye) {
        const Vector3 seen = eye->WorldToScreen(touch);
        const Ray ray = waterEye->ScreenRay({seen.x, seen.y});
        // A ray that misses the surface leaves touch at the contact itself.
        if (surface.Raycast(ray, distance) && distance > 0) touch = ray.At(distance);
    }
    // Measured from the contact, not from touch, which may already lie on the surface. Under water
    // it counts as 0; with fadeHeight 2, a height of 0.5 gives a strength of 0.75.
    const float height = Max(surface.DistanceTo(contact->Position()), 0.0f);
    PropertyBlock& values = waterRenderer->Properties();
    values.SetVector(TouchPos, {touch.x, touch.y, touch.z, 0});
    values.SetFloat(TouchStrength, fadeHeight > 0 ? Clamp(1 - height / fadeHeight, 0.0f, 1.0f) : 1);
}

void ScrollingTexture::OnFrame() {
    static const NameId Tiling("_MainTex_ST");
    if (const Ref<Renderer> renderer = GetComponent<Renderer>())
        renderer->Properties().SetVector(Tiling, {1, 1, 0, float(std::fmod(Time::Now() * double(scrollSpeed), 1.0))});
}

void WaterAnimation::OnStart() {
    constexpr float Lift = 0.01f;  // off the slide
    if (!meshRenderer) {
        Log::Error("WaterAnimation on '{0}' has no meshRenderer assigned. Water will not animate.", Owner().Name());
        return SetEnabled(false);
    }
    Owner().SetLocalPosition(Owner().LocalPosition() + Vector3::Up() * Lift);
    const Ref<ColorManager> colors = ColorManager::Registered();
    if (colors && colors->ActiveWaterMaterial()) meshRenderer->SetMaterial(colors->ActiveWaterMaterial());
    // speed is read here once, so a later change to it does not reach the material.
    meshRenderer->Properties().SetVector("_ScrollSpeed", {0, -speed, 0, 0});
}

void crownScript::OnLateFrame() {
    // Taken from the clock rather than summed, so that no error builds up: 90 degrees a second
    // after 5 s is 450, which becomes 90.
    const float angle = float(std::fmod(double(RotSpeed) * Time::Now(), 360.0));
    Vector3 turn = Owner().LocalEuler();
    (RotAxis == RotationAxis::x ? turn.x : RotAxis == RotationAxis::y ? turn.y : turn.z) = angle;
    Owner().SetLocalEuler(turn);
}

void sunrotating::OnLateFrame() {
    Owner().SetLocalEuler({0, 0, float(std::fmod(double(rotSpeed) * Time::Now(), 360.0))});
}

void CollectableGlow::OnCreate() {
    if (const Ref<CameraController> rig = CameraController::Registered()) _camera = rig->camera;
    _renderer = GetComponent<Renderer>();
}

void CollectableGlow::OnLateFrame() {
    if (!_camera || !_renderer) return;
    const float distance = Distance(_camera->Owner().Position(), Owner().Position());
    // Kept from the first late frame; scaling the current size every frame would compound.
    if (!_initialScale) _initialScale = Owner().LocalScale();
    const float scale = DistanceUtils::GetMappedValue(distance, _scaleDistanceRange, _scaleRange);
    Owner().SetLocalScale({_initialScale->x * scale, _initialScale->y, _initialScale->z * scale});
    const float alpha = DistanceUtils::GetMappedValue(distance, _glowAlphaDistanceRange, _glowRange);
    // Skips changes within about a millionth of the value. The starting -1 lets the first alpha of
    // 0 or more through.
    if (std::abs(alpha - _lastAppliedAlpha) <= 1e-6f * Max(std::abs(alpha), std::abs(_lastAppliedAlpha))) return;
    _renderer->Properties().SetColor("_TintColor", {_glowColor.r, _glowColor.g, _glowColor.b, alpha});
    _lastAppliedAlpha = alpha;
}

}  // namespace flumeway
