#include "game/ui/animation/TransformTweenAnimation.h"

namespace flumeway {

using namespace engine;

FIELDS(TransformTweenAnimation, _type, _endValue, _duration, _delay, _ease, _useCustomCurve, _customCurve, _loops,
       _loopType, _isRelative, _isFrom, _vibrato, _ignoreTimeScale, _autoPlay)

Vector3 TransformTweenAnimation::Read() const {
    const SceneObject& object = Owner();
    switch (_type) {
        case ETransformTweenType::MOVE: return object.Position();
        case ETransformTweenType::LOCAL_MOVE: return object.LocalPosition();
        case ETransformTweenType::ROTATE: return object.Euler();
        case ETransformTweenType::LOCAL_ROTATE:
        case ETransformTweenType::SHAKE_ROTATION: return object.LocalEuler();
        default: return object.LocalScale();
    }
}

void TransformTweenAnimation::Write(Vector3 value) const {
    SceneObject& object = Owner();
    switch (_type) {
        case ETransformTweenType::MOVE: return object.SetPosition(value);
        case ETransformTweenType::LOCAL_MOVE: return object.SetLocalPosition(value);
        case ETransformTweenType::ROTATE: return object.SetEuler(value);
        case ETransformTweenType::LOCAL_ROTATE:
        case ETransformTweenType::SHAKE_ROTATION: return object.SetLocalEuler(value);
        default: return object.SetLocalScale(value);
    }
}

void TransformTweenAnimation::Play() {
    Stop();
    const Vector3 base = Read(), end = _isRelative ? base + _endValue : _endValue;
    _baseValue = base;
    const auto write = [this](Vector3 value) { Write(value); };
    const bool isShake = _type == ETransformTweenType::SHAKE_ROTATION;
    Tween motion =
        isShake ? Tween::Shake(_endValue, _duration, float(_vibrato), [=](Vector3 offset) { write(base + offset); })
                : Tween(_isFrom ? end : base, _isFrom ? base : end, _duration, write);
    if (!isShake && _useCustomCurve) motion.Ease(_customCurve);
    else if (!isShake) motion.Ease(_ease);
    if (_delay > 0) motion.Delay(_delay);
    if (_loops == INFINITE_LOOPS || _loops > NO_LOOP) motion.Loops(_loops, _loopType);
    if (_ignoreTimeScale) motion.Unscaled();
    _handle = motion.Link(*this).Start();
}

void TransformTweenAnimation::Stop() {
    _handle.Cancel();
    if (_baseValue) Write(*_baseValue);
}

void TransformTweenAnimation::StopKeepingCurrent() {
    _handle.Cancel();
    _baseValue.reset();
}

void TransformTweenAnimation::OnEnable() {
    if (_autoPlay) Play();
}

void TransformTweenAnimation::StripIdleShowcase(SceneObject& root) {
    for (const Ref<TransformTweenAnimation>& animation : root.GetComponents<TransformTweenAnimation>()) {
        if (animation->_type != ETransformTweenType::SCALE) continue;
        animation->StopKeepingCurrent();
        Destroy(animation);
    }
}

}  // namespace flumeway
