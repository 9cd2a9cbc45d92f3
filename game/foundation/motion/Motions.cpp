#include "game/foundation/motion/Motions.h"

namespace flumeway {

using namespace engine;

namespace {

TweenHandle Rotate(BlendableMotion::Target target, Vector3 baseEuler, void (SceneObject::*setEuler)(Vector3),
                   Vector3 offset, float duration, Ease ease, int loops, LoopType loopType, float delay,
                   bool ignoreTimeScale) {
    Tween motion(Vector3(), offset, duration, [=](Vector3 turned) {
        if (target) (*target.*setEuler)(baseEuler + turned);
    });
    motion.Ease(ease).Loops(loops, loopType).Delay(delay).Link(target);
    if (ignoreTimeScale) motion.Unscaled();
    return motion.Start();
}

}  // namespace

TweenHandle BlendableMotion::LocalRotateBy(Target target, Vector3 offset, float duration, Ease ease, int loops,
                                           LoopType loopType, float delay, bool ignoreTimeScale) {
    return Rotate(target, target->LocalEuler(), &SceneObject::SetLocalEuler, offset, duration, ease, loops, loopType,
                  delay, ignoreTimeScale);
}
TweenHandle BlendableMotion::RotateBy(Target target, Vector3 offset, float duration, Ease ease, int loops,
                                      LoopType loopType, float delay, bool ignoreTimeScale) {
    return Rotate(target, target->Euler(), &SceneObject::SetEuler, offset, duration, ease, loops, loopType, delay,
                  ignoreTimeScale);
}

TweenHandle PathMotion::Create(Ref<SceneObject> target, Vector3 startPosition, Path path, float duration,
                               EPathType pathType, Ease ease, float delay, std::function<void()> onComplete) {
    Tween motion(0.0f, 1.0f, duration, [=, path = std::move(path)](float progress) {
        if (target) target->SetPosition(Evaluate(startPosition, path, pathType, progress));
    });
    motion.Ease(ease).Delay(delay).Link(target);
    if (onComplete) motion.OnComplete(std::move(onComplete));
    return motion.Start();
}

Vector3 PathMotion::Evaluate(Vector3 startPosition, const Path& path, EPathType pathType, float progress) {
    if (path.empty()) return startPosition;
    const int count = int(path.size());
    const auto point = [&](int i) { return i < 0 ? startPosition : path[size_t(i)]; };
    const float s = Clamp01(progress) * float(count);
    const int k = Min(int(s), count - 1);
    const float t = s - float(k);
    const Vector3 from = point(k - 1), to = point(k);
    if (pathType == EPathType::Linear || count == 1) return Lerp(from, to, t);
    return CatmullRom(point(k - 2), from, to, k + 1 < count ? point(k + 1) : to, t);
}

Vector3 PathMotion::CatmullRom(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) {
    return 0.5f * (2.0f * p1 + (p2 - p0) * t + (2.0f * p0 - 5.0f * p1 + 4.0f * p2 - p3) * (t * t) +
                   (3.0f * p1 - p0 - 3.0f * p2 + p3) * (t * t * t));
}

void SafeMotionBind::LOCAL_SCALE(Vector3 value, const Target& target) {
    if (target) target->SetLocalScale(value);
}
void SafeMotionBind::POSITION_X(float value, const Target& target) {
    if (target) target->SetPosition({value, target->Position().y, target->Position().z});
}
void SafeMotionBind::POSITION_Y(float value, const Target& target) {
    if (target) target->SetPosition({target->Position().x, value, target->Position().z});
}

}  // namespace flumeway
