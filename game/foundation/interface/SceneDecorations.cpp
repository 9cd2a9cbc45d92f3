#include "game/foundation/interface/SceneDecorations.h"

#include "engine/core/Time.h"
#include "engine/picture/Camera.h"

namespace flumeway {

using namespace engine;

FIELDS(Billboard)
FIELDS(TextureScroll, texturePropertyName, speedX, speedY)
FIELDS(Rotate, speed, eulerAngles, useUnscaledTime)
FIELDS(karusselController, Speed)
FIELDS(karuselCapsule)
FIELDS(LockRotation, _lockType, _rotation)

Ref<Camera> CameraUtils::TryGetMainCamera() { return Camera::Main(); }

Ref<SceneObject> CameraUtils::TryGetMainCameraTransform() {
    const Ref<Camera> camera = TryGetMainCamera();
    return camera ? Ref(&camera->Owner()) : nullptr;
}

void Billboard::OnFrame() {
    if (!mainCameraTransform) mainCameraTransform = CameraUtils::TryGetMainCameraTransform();
    if (mainCameraTransform) Owner().SetRotation(mainCameraTransform->Rotation());
}

void TextureScroll::OnCreate() {
    const Ref<Renderer> renderer = GetComponent<Renderer>();
    _material = renderer ? renderer->GetMaterial() : nullptr;
    if (!_material) return Log::Error("TextureScroll: Material is null, on {0}", Owner().Name());
    const Vector4 tiling = _material->Properties().GetVector(texturePropertyName + "_ST", {1, 1, 0, 0});
    _initialOffset = {tiling.z, tiling.w};
}
void TextureScroll::OnFrame() {
    if (!_material) return;
    const NameId name = texturePropertyName + "_ST";
    Vector4 tiling = _material->Properties().GetVector(name, {1, 1, 0, 0});
    tiling.z = _initialOffset.x + float(std::fmod(Time::Now() * double(speedX), 1));
    tiling.w = _initialOffset.y + float(std::fmod(Time::Now() * double(speedY), 1));
    _material->SetVector(name, tiling);
}

void Rotate::OnFrame() {
    const float seconds = useUnscaledTime ? Time::UnscaledDelta() : Time::Delta();
    Owner().SetLocalRotation(Owner().LocalRotation() * Quaternion::Euler(eulerAngles * speed * seconds));
}

void karusselController::OnEnable() {
    turning.Stop();
    turning = StartRoutine(Turn());
}
Routine karusselController::Turn() {
    for (;;) {
        co_await EndOfFrame();
        Owner().SetLocalRotation(Owner().LocalRotation() * Quaternion::Euler(0, Speed * Time::Delta(), 0));
    }
}

void karuselCapsule::OnEnable() {
    staying.Stop();
    staying = StartRoutine(StayUpright());
}
Routine karuselCapsule::StayUpright() {
    for (;;) {
        co_await EndOfFrame();
        if (upright) Owner().SetRotation(*upright);
    }
}

void LockRotation::OnStart() { _initialWorldRotation = Owner().Rotation(); }
void LockRotation::OnLateFrame() {
    Owner().SetRotation(_lockType == LockType::Custom ? Quaternion::Euler(_rotation) : _initialWorldRotation);
}

}  // namespace flumeway
