// Shakes that move the camera itself, particles before it, and the menus' slides.
#include "engine/picture/ParticleSystem.h"
#include "game/presentation/camera/CameraController.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float CAMERA_SHAKE_RETURN_DURATION = 0.25f;

CameraController::Particles SystemsOf(const Ref<ParticleSystem>& fx) {
    return fx ? fx->Owner().FindAllBelow<ParticleSystem>() : CameraController::Particles{};
}

}  // namespace

void CameraController::ShakeCameraOnImpact(float duration, float strength, int vibrato) {
    impact.Start(*this, duration, strength, vibrato);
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
        .Append(Tween(start, wanted.position, CAMERA_SHAKE_RETURN_DURATION, place))
        .Link(lens);
    if (onComplete) shake.OnComplete(std::move(onComplete));
    _cameraMotions.Track(shake.Start());
}

void CameraController::SetFX(Ref<ParticleSystem> fx, bool enable) {
    if (!fx) return;
    if (!enable && speedLines.Is(fx)) speedLines.Stop();
    else if (!enable) fx->Stop();
    else if (!fx->IsPlaying()) fx->Play();
}
CameraController::Particles CameraController::GetDivingParticles() const { return SystemsOf(divingFx); }
CameraController::Particles CameraController::GetGlidingParticles() const { return SystemsOf(glidingFx); }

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
