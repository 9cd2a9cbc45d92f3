/*
 * Shifts its object by a share of the camera's movement each late frame, from the spawn of the
 * FxObject beside it, which notes the local place, to its despawn, which puts it back.
 */
#include "game/presentation/effects/RidesAlong.h"

#include "engine/picture/Camera.h"
#include "game/presentation/effects/FxObject.h"

namespace flumeway {

using namespace engine;

FIELDS(RidesAlong, share, nearer, onLens)

void RidesAlong::OnCreate() {
    const Ref<FxObject> effect = GetComponent<FxObject>();
    if (!effect) return;
    effect->OnSpawned.Add(this, &RidesAlong::Begin);
    effect->OnDespawned.Add(this, &RidesAlong::End);
    if (!effect->IsSpawned()) SetEnabled(false);
}

void RidesAlong::Begin() {
    home = Owner().LocalPosition();
    SetEnabled(true);
}

void RidesAlong::End() {
    Owner().SetLocalPosition(home);
    SetEnabled(false);
}

void RidesAlong::OnEnable() { hasEye = false; }

void RidesAlong::OnLateFrame() {
    constexpr float Cut = 6;  // metres in one frame: the view has jumped elsewhere
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    if (onLens > 0) return Owner().SetPlace(camera->Owner().ToWorld({0, 0, onLens}), camera->Owner().Rotation());
    const Vector3 now = camera->Owner().Position(), place = Owner().Position();
    // The way measured right after enabling starts from a stale eye, so that frame only brings the
    // effect nearer. Later, a camera that moves 0.5 m takes it 0.425 m along at a share of 0.85.
    const Vector3 way = now - std::exchange(eye, now);
    if (!std::exchange(hasEye, true)) Owner().SetPosition(place + (now - place).Normalized() * nearer);
    else if (way.Length() < Cut) Owner().SetPosition(place + way * share);
}

}  // namespace flumeway
