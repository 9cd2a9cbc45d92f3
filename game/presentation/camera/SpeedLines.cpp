#include "game/presentation/camera/SpeedLines.h"

namespace flumeway {

using namespace engine;

namespace {
constexpr float SPEED_LINE_MIN_CAMERA_DEPTH = 0.01f;
constexpr const char* SPEED_LINE_FX_OBJECT_NAME = "FX_SpeedLine";
}  // namespace

void SpeedLines::Use(Particles fx) {
    speedFx = fx;
    if (!speedFx) return;
    _speedFxAuthoredLocalPosition = speedFx->Owner().LocalPosition();
    FindSibling();
}

const SpeedLines::Particles& SpeedLines::FindSibling() {
    if (_speedLineFx || !speedFx || !speedFx->Owner().Parent()) return _speedLineFx;
    if (const Ref<SceneObject> lines = speedFx->Owner().Parent()->Find(SPEED_LINE_FX_OBJECT_NAME)) {
        _speedLineFx = lines->GetComponent<ParticleSystem>();
        _speedLineFxAuthoredLocalPosition = lines->LocalPosition();
    }
    return _speedLineFx;
}

void SpeedLines::Play() {
    if (speedFx) speedFx->Play();
    if (const Particles& lines = FindSibling(); lines && !lines->IsPlaying()) lines->Play();
}

void SpeedLines::Stop() {
    if (speedFx) speedFx->Stop();
    if (const Particles& lines = FindSibling(); lines && lines->IsPlaying()) lines->Stop();
    Restore();
}

void SpeedLines::Restore() {
    if (speedFx) speedFx->Owner().SetLocalPosition(_speedFxAuthoredLocalPosition);
    if (_speedLineFx) _speedLineFx->Owner().SetLocalPosition(_speedLineFxAuthoredLocalPosition);
}

void SpeedLines::Align(const SceneObject& lens, const Ref<SceneObject>& rider) {
    if (!speedFx || !(speedFx->IsPlaying() || (_speedLineFx && _speedLineFx->IsPlaying()))) return;
    const Ref<SceneObject> parent = speedFx->Owner().Parent();
    if (!parent) return;
    if (!rider) return Restore();
    const Vector3 aim = lens.ToLocal(rider->Position());
    const auto depthOf = [&](Vector3 authored) { return lens.ToLocal(parent->ToWorld(authored)).z; };
    if (aim.z <= SPEED_LINE_MIN_CAMERA_DEPTH || depthOf(_speedFxAuthoredLocalPosition) <= SPEED_LINE_MIN_CAMERA_DEPTH)
        return Restore();
    const auto align = [&](const Particles& fx, Vector3 authored) {
        if (!fx) return;
        const float depth = depthOf(authored);
        const Vector3 onRay(aim.x * depth / aim.z, aim.y * depth / aim.z, depth);
        fx->Owner().SetLocalPosition(parent->ToLocal(lens.ToWorld(onRay)));
    };
    align(speedFx, _speedFxAuthoredLocalPosition);
    align(_speedLineFx, _speedLineFxAuthoredLocalPosition);
}

}  // namespace flumeway
