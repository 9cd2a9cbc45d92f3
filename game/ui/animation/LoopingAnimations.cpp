#include "game/ui/animation/LoopingAnimations.h"

#include "engine/picture/Renderer.h"

namespace flumeway {

using namespace engine;

FIELDS(UIFloatingAnimation, axis, duration, offset, ease, initialDelay)
FIELDS(UIRotatingAnimation, axis, duration, angleOffset, ease, initialDelay, playTrigger)
FIELDS(UIScalingAnimation, scaleFactor, duration, ease)
FIELDS(UIShakingAnimation, duration, interval, shakeStrength, shakeCount)
FIELDS(RotateLoop, loopCompletionTime, loopAmount, axis, isLocal, isClockWise, useUnscaledTime)
FIELDS(PlayUIShinyOnEnable, shiny)

namespace {

constexpr int ForEver = -1;

Vector3 Along(RotateAxis axis, float value) {
    return {axis == RotateAxis::X ? value : 0, axis == RotateAxis::Y ? value : 0, axis == RotateAxis::Z ? value : 0};
}

}  // namespace

void UIFloatingAnimation::OnCreate() {
    startPosition = Owner().LocalPosition();
    const Ref<Renderer> renderer = GetComponent<Renderer>();
    if (!renderer) return;
    renderer->BecameVisible().Add(this, &UIFloatingAnimation::BecameVisible);
    renderer->BecameInvisible().Add(this, &UIFloatingAnimation::Stop);
}
void UIFloatingAnimation::BecameVisible() {
    _handle.Cancel();
    _handle = After(initialDelay, *this, [this] { Play(); });
}
void UIFloatingAnimation::Play() {
    if (axis != FloatAxis::X && axis != FloatAxis::Y) return;
    _handle.Cancel();  // two at once would leave one that nobody can stop
    const bool isUp = axis == FloatAxis::Y;
    const float from = isUp ? startPosition.y : startPosition.x;
    const auto set = [this, isUp](float value) {
        Vector3 place = Owner().LocalPosition();
        (isUp ? place.y : place.x) = value;
        Owner().SetLocalPosition(place);
    };
    _handle = Tween(from, from + offset, duration, set).Ease(ease).Loops(ForEver, LoopType::Yoyo).Link(*this).Start();
}
void UIFloatingAnimation::Stop() {
    _handle.Cancel();
    Owner().SetLocalPosition(startPosition);
}

void UIRotatingAnimation::OnCreate() { startRotation = Owner().LocalRotation(); }
void UIRotatingAnimation::OnStart() {
    if (playTrigger == PlayTrigger::OnStart) PlayDelayed();
}
void UIRotatingAnimation::OnEnable() {
    if (playTrigger == PlayTrigger::OnEnabled) PlayDelayed();
}
void UIRotatingAnimation::OnDisable() {
    if (playTrigger == PlayTrigger::OnEnabled) Stop();
}
void UIRotatingAnimation::PlayDelayed() {
    _motions.Track(After(
        initialDelay, *this, [this] { Play(); }, TweenClock::Unscaled));
}
void UIRotatingAnimation::Play() {
    if (!IsAlive() || !Owner().IsActiveInTree()) return;
    const Vector3 middle = startRotation.ToEuler(), swing = Along(axis, angleOffset);
    const auto set = [this](Vector3 degrees) { Owner().SetLocalEuler(degrees); };
    set(middle - swing);
    _motions.Track(Tween(middle - swing, middle + swing, duration, set)
                       .Ease(ease)
                       .Loops(ForEver, LoopType::Yoyo)
                       .Link(*this)
                       .Start());
}
void UIRotatingAnimation::Stop() {
    _motions.Kill();
    Owner().SetLocalRotation(startRotation);
}

void UIScalingAnimation::OnCreate() { originalScale = Owner().LocalScale(); }
void UIScalingAnimation::Play() {
    _handle.Cancel();
    const auto set = [this](Vector3 scale) { Owner().SetLocalScale(scale); };
    _handle =
        Tween(originalScale, scaleFactor, duration, set).Ease(ease).Loops(ForEver, LoopType::Yoyo).Link(*this).Start();
}
void UIScalingAnimation::Stop() {
    _handle.Cancel();
    Owner().SetLocalScale(originalScale);
}

void UIShakingAnimation::OnCreate() { startRotation = Owner().LocalEuler(); }
void UIShakingAnimation::Play() {
    constexpr float Swings = 10;
    _handle.Cancel();
    const auto set = [this](Vector3 offset) { Owner().SetLocalEuler(startRotation + offset); };
    Sequence shakes;
    shakes.Interval(interval);
    for (int i = 0; i < shakeCount; ++i)
        shakes.Append(Tween::Punch({0, 0, shakeStrength}, duration, Swings, set).Ease(Ease::InOutSine));
    _handle = shakes.Loops(ForEver).Link(*this).Start();
}
void UIShakingAnimation::Stop() {
    _handle.Cancel();
    Owner().SetLocalEuler(startRotation);
}

void RotateLoop::Play() {
    Kill();
    const auto set = [this](Vector3 degrees) {
        if (isLocal) Owner().SetLocalEuler(degrees);
        else Owner().SetEuler(degrees);
    };
    const Vector3 start = isLocal ? Owner().LocalEuler() : Owner().Euler();
    Tween turn(start, start + Along(axis, isClockWise ? 360.0f : -360.0f), loopCompletionTime, set);
    turn.Loops(loopAmount).Link(*this);
    if (useUnscaledTime) turn.Unscaled();
    _rotateHandle = turn.Start();
}

void PlayUIShinyOnEnable::OnEnable() {
    if (shiny) shiny->Play();
}

}  // namespace flumeway
