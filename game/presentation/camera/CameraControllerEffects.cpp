// Shakes, particles before the camera, and the menus' slides.
#include "engine/picture/ParticleSystem.h"
#include "game/foundation/motion/Vibration.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/riders/CharController.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float CAMERA_SHAKE_RETURN_DURATION = 0.25f;
constexpr float DiveFxActiveThreshold = 0.01f;
constexpr float SPEED_LINE_MIN_CAMERA_DEPTH = 0.01f;
constexpr const char* SPEED_LINE_FX_OBJECT_NAME = "FX_SpeedLine";

void PlayUnlessPlaying(const Ref<ParticleSystem>& fx) {
    if (fx && !fx->IsPlaying()) fx->Play();
}
CameraController::Particles SystemsOf(const Ref<ParticleSystem>& fx) {
    return fx ? fx->Owner().FindAllBelow<ParticleSystem>() : CameraController::Particles{};
}

}  // namespace

void CameraController::ShakeCameraOnImpact(float duration, float strength, int vibrato) {
    if (duration <= 0 || strength <= 0) return;
    _impactShakeHandle.Cancel();
    _impactShakeOffset = {};
    const auto clear = [this] { _impactShakeOffset = {}; };
    _impactShakeHandle = Tween::Shake({strength, strength, strength}, duration, float(Max(vibrato, 1)),
                                      [this](Vector3 offset) { _impactShakeOffset = offset; })
                             .Link(*this)
                             .OnComplete(clear)
                             .OnCancel(clear)
                             .Start();
}

void CameraController::ApplyImpactShake() {
    if (NearlyEqual(_impactShakeOffset, Vector3()) && NearlyEqual(_impactShakeOffsetApplied, Vector3())) return;
    Lens().SetLocalPosition(Lens().LocalPosition() - _impactShakeOffsetApplied + _impactShakeOffset);
    _impactShakeOffsetApplied = _impactShakeOffset;
}
void CameraController::TakeBackImpactShake() {
    if (!camera || NearlyEqual(_impactShakeOffsetApplied, Vector3())) return;
    Lens().SetLocalPosition(Lens().LocalPosition() - _impactShakeOffsetApplied);
    _impactShakeOffsetApplied = {};
}

void CameraController::ShakeCamera(std::function<void()> onComplete, const ShakeCameraValuesClass* overrideValues) {
    chase.RestoreLivePose();
    RunShake(overrideValues ? *overrideValues : shakeCameraValues, std::move(onComplete));
}
void CameraController::ShakeCameraOnBoost(float duration, float strength, int vibrato, float randomness,
                                          std::function<void()> onComplete) {
    RunShake({duration, strength, randomness, vibrato}, std::move(onComplete));
}

void CameraController::RunShake(const ShakeCameraValuesClass& values, std::function<void()> onComplete) {
    _cameraMotions.Kill();
    const Ref<SceneObject> lens = &Lens();
    const Vector3 start = lens->LocalPosition(), strength(values.strength, values.strength, values.strength);
    const auto place = [=](Vector3 position) { lens->SetLocalPosition(position); };
    Sequence shake;
    shake
        .Append(Tween::Shake(strength, values.duration, float(values.vibrato),
                             [=](Vector3 offset) { lens->SetLocalPosition(start + offset); }))
        .Append(Tween(start, cameraLocalPositionTarget, CAMERA_SHAKE_RETURN_DURATION, place))
        .Link(lens);
    if (onComplete) shake.OnComplete(std::move(onComplete));
    _cameraMotions.Track(shake.Start());
}

void CameraController::DriveDiveEffect() {
    if (!divingFx || !characterController) return;
    const float intensity = Clamp01(DiveIntensity());
    for (size_t i = 0; i < _divingFxSystems.size(); ++i)
        if (const Ref<ParticleSystem>& system = _divingFxSystems[i])
            system->rateOverTime = _divingFxBaseRates[i] * intensity;
    if (intensity > DiveFxActiveThreshold && !divingFx->IsPlaying()) CamDiveParticles();
}
void CameraController::CamDiveParticles() {
    for (const Ref<ParticleSystem>& system : _divingFxSystems)
        if (system) system->loop = true;
    PlayUnlessPlaying(divingFx);
}
void CameraController::StopCamDiveParticles() {
    for (const Ref<ParticleSystem>& system : _divingFxSystems)
        if (system) system->loop = false;
    if (divingFx) divingFx->Stop();
}
CameraController::Particles CameraController::GetDivingParticles() const { return SystemsOf(divingFx); }
CameraController::Particles CameraController::GetGlidingParticles() const { return SystemsOf(glidingFx); }

Ref<ParticleSystem> CameraController::SpeedLines() {
    if (_speedLineFx || !speedFx || !speedFx->Owner().Parent()) return _speedLineFx;
    const Ref<SceneObject> lines = speedFx->Owner().Parent()->Find(SPEED_LINE_FX_OBJECT_NAME);
    if (!lines) return nullptr;
    _speedLineFx = lines->GetComponent<ParticleSystem>();
    _speedLineFxAuthoredLocalPosition = lines->LocalPosition();
    return _speedLineFx;
}
void CameraController::CamSpeedParticles() {
    if (speedFx) speedFx->Play();
    PlayUnlessPlaying(SpeedLines());
}
void CameraController::StopCamSpeedParticles() {
    if (speedFx) speedFx->Stop();
    if (const Ref<ParticleSystem> lines = SpeedLines(); lines && lines->IsPlaying()) lines->Stop();
    RestoreSpeedLines();
}
void CameraController::SetFX(Ref<ParticleSystem> fx, bool enable) {
    if (!fx) return;
    if (enable) PlayUnlessPlaying(fx);
    else if (fx == speedFx) StopCamSpeedParticles();
    else fx->Stop();
}
void CameraController::RestoreSpeedLines() {
    if (speedFx) speedFx->Owner().SetLocalPosition(_speedFxAuthoredLocalPosition);
    if (_speedLineFx) _speedLineFx->Owner().SetLocalPosition(_speedLineFxAuthoredLocalPosition);
}

// The lines come from where the rider is in the picture.
void CameraController::AlignSpeedLines() {
    if (!speedFx || !(speedFx->IsPlaying() || (_speedLineFx && _speedLineFx->IsPlaying()))) return;
    const Ref<SceneObject> parent = speedFx->Owner().Parent();
    const Transform rider = Visual();
    if (!parent) return;
    if (!_shouldAlignSpeedLinesToPlayer || !rider) return RestoreSpeedLines();
    const Vector3 aim = Lens().ToLocal(rider->Position());
    const auto depthOf = [&](Vector3 authored) { return Lens().ToLocal(parent->ToWorld(authored)).z; };
    if (aim.z <= SPEED_LINE_MIN_CAMERA_DEPTH || depthOf(_speedFxAuthoredLocalPosition) <= SPEED_LINE_MIN_CAMERA_DEPTH)
        return RestoreSpeedLines();
    const auto align = [&](const Ref<ParticleSystem>& fx, Vector3 authored) {
        if (!fx) return;
        const float depth = depthOf(authored);
        const Vector3 onRay(aim.x * depth / aim.z, aim.y * depth / aim.z, depth);
        fx->Owner().SetLocalPosition(parent->ToLocal(Lens().ToWorld(onRay)));
    };
    align(speedFx, _speedFxAuthoredLocalPosition);
    align(_speedLineFx, _speedLineFxAuthoredLocalPosition);
}

void CameraController::Slide(float from, float to) {
    _cameraMotions.Kill();
    const Ref<SceneObject> lens = &Lens();
    const Vector3 place = lens->LocalPosition();
    lens->SetLocalPosition({from, place.y, place.z});
    _cameraMotions.Track(Tween(from, to, slideAnimationDuration,
                               [=](float x) {
                                   lens->SetLocalPosition({x, place.y, place.z});
                               })
                             .Ease(Ease::OutExpo)
                             .Link(lens)
                             .Start());
}
void CameraController::SlideInLeft() { Slide(slideAnimationDistance, 0); }
void CameraController::SlideInRight() { Slide(-slideAnimationDistance, 0); }
void CameraController::SlideOutRight() { Slide(Lens().LocalPosition().x, slideAnimationDistance); }
void CameraController::SlideOutLeft() { Slide(Lens().LocalPosition().x, -slideAnimationDistance); }

}  // namespace flumeway
