#include "game/foundation/motion/Vibration.h"

#include "engine/interface/RectTransform.h"

namespace flumeway {

using namespace engine;

namespace {

// Adds an offset to a property whose own value is read when the offset first moves it.
template <class T>
struct VibrationState {
    Ref<T> target;
    Vector3 (*getBase)(const T&);
    void (*apply)(T&, Vector3);
    Vector3 baseValue{};
    bool captured = false;

    void Apply(Vector3 offset) {
        T* const alive = target.Get();
        if (!alive || (!captured && NearlyEqual(offset, Vector3::Zero()))) return;
        if (!std::exchange(captured, true)) baseValue = getBase(*alive);
        apply(*alive, baseValue + offset);
    }
};

struct Settings {
    Ease ease;
    bool ignoreTimeScale;
    Vibration::Action onComplete;
    float delay;
};

template <class T>
TweenHandle Run(Tween motion, const Ref<T>& target, Settings settings) {
    motion.Ease(settings.ease).Delay(settings.delay).Link(target);
    if (settings.ignoreTimeScale) motion.Unscaled();
    if (settings.onComplete) motion.OnComplete(std::move(settings.onComplete));
    return motion.Start();
}

template <class T>
TweenHandle Punch(VibrationState<T> state, Vector3 strength, float duration, int vibrato, Settings settings) {
    const Ref<T> target = state.target;
    const auto shared = std::make_shared<VibrationState<T>>(state);
    return Run(Tween::Punch(
                   strength * Vibration::PUNCH_STRENGTH_MULTIPLIER, duration * Vibration::PUNCH_DURATION_MULTIPLIER,
                   float(Max(vibrato, Vibration::MIN_FREQUENCY)), [shared](Vector3 offset) { shared->Apply(offset); }),
               target, std::move(settings));
}
template <class T>
TweenHandle Shake(VibrationState<T> state, Vector3 strength, float duration, int vibrato, Settings settings) {
    const Ref<T> target = state.target;
    const auto shared = std::make_shared<VibrationState<T>>(state);
    return Run(Tween::Shake(strength, duration, float(Max(vibrato, Vibration::MIN_FREQUENCY)),
                            [shared](Vector3 offset) { shared->Apply(offset); }),
               target, std::move(settings));
}

using State = VibrationState<SceneObject>;
State LocalScaleOf(const Vibration::Target& target) {
    return {target, [](const SceneObject& object) { return object.LocalScale(); },
            [](SceneObject& object, Vector3 value) { object.SetLocalScale(value); }};
}
State LocalPositionOf(const Vibration::Target& target) {
    return {target, [](const SceneObject& object) { return object.LocalPosition(); },
            [](SceneObject& object, Vector3 value) { object.SetLocalPosition(value); }};
}
State LocalEulerOf(const Vibration::Target& target) {
    return {target, [](const SceneObject& object) { return object.LocalEuler(); },
            [](SceneObject& object, Vector3 value) { object.SetLocalEuler(value); }};
}

}  // namespace

TweenHandle Vibration::PunchScale(Target target, Vector3 punch, float duration, int vibrato, Ease ease,
                                  bool ignoreTimeScale, Action onComplete, float delay) {
    return Punch(LocalScaleOf(target), punch, duration, vibrato, {ease, ignoreTimeScale, std::move(onComplete), delay});
}
TweenHandle Vibration::PunchPosition(Target target, Vector3 punch, float duration, int vibrato, Ease ease,
                                     bool ignoreTimeScale, Action onComplete, float delay) {
    return Punch(LocalPositionOf(target), punch, duration, vibrato,
                 {ease, ignoreTimeScale, std::move(onComplete), delay});
}
TweenHandle Vibration::ShakePosition(Target target, Vector3 strength, float duration, int vibrato, Ease ease,
                                     bool ignoreTimeScale, Action onComplete, float delay) {
    return Shake(LocalPositionOf(target), strength, duration, vibrato,
                 {ease, ignoreTimeScale, std::move(onComplete), delay});
}
TweenHandle Vibration::ShakeScale(Target target, Vector3 strength, float duration, int vibrato, Ease ease,
                                  bool ignoreTimeScale, Action onComplete, float delay) {
    return Shake(LocalScaleOf(target), strength, duration, vibrato,
                 {ease, ignoreTimeScale, std::move(onComplete), delay});
}
TweenHandle Vibration::ShakeRotation(Target target, Vector3 strength, float duration, int vibrato, Ease ease,
                                     bool ignoreTimeScale, Action onComplete, float delay) {
    return Shake(LocalEulerOf(target), strength, duration, vibrato,
                 {ease, ignoreTimeScale, std::move(onComplete), delay});
}
TweenHandle Vibration::ShakeAnchoredPosition(Ref<RectTransform> target, Vector2 strength, float duration, int vibrato,
                                             Ease ease, bool ignoreTimeScale, Action onComplete, float delay) {
    const VibrationState<RectTransform> state{
        target, [](const RectTransform& rect) { return Vector3(rect.AnchoredPosition()); },
        [](RectTransform& rect, Vector3 value) { rect.SetAnchoredPosition(value.XY()); }};
    return Shake(state, Vector3(strength), duration, vibrato, {ease, ignoreTimeScale, std::move(onComplete), delay});
}

TweenHandle Vibration::BumpScale(Target target, float strength, float duration, Ease growEase, Ease settleEase,
                                 bool ignoreTimeScale, Action onComplete, float delay) {
    const Vector3 base = target->LocalScale(), grown = base * (1 + strength);
    const auto set = [target](Vector3 scale) {
        if (target) target->SetLocalScale(scale);
    };
    Sequence bump;
    bump.Append(Tween(base, grown, duration * 0.5f, set).Ease(growEase).Delay(delay));
    bump.Append(Tween(grown, base, duration * 0.5f, set).Ease(settleEase));
    bump.OnComplete([=] { set(base); }).OnCancel([=] { set(base); }).Link(target);
    if (onComplete) bump.OnComplete(std::move(onComplete));
    if (ignoreTimeScale) bump.Unscaled();
    return bump.Start();
}

}  // namespace flumeway
