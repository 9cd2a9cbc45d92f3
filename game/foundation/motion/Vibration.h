// Punches, shakes and bumps. Each ends where its target was when it first moved, after any delay, and ends
// without its completion when the target is destroyed.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/SceneObject.h"

namespace engine {
// Declared, not included, because it serves here only as the argument of a Ref parameter, which a
// function declaration may name without the full type.
class RectTransform;
}

namespace flumeway {

// Holds no state of its own, so a caller reaches a started effect again through the TweenHandle it
// got back.
struct Vibration {
    using Target = engine::Ref<engine::SceneObject>;
    using Action = std::function<void()>;
    // By these two factors a punch of 0.2 over 0.3 seconds plays as 0.1 over 0.9 seconds, so time
    // what follows it by onComplete and not by the duration passed in.
    static constexpr float PUNCH_STRENGTH_MULTIPLIER = 0.5f;  // punches are softer and longer than they are asked for
    static constexpr float PUNCH_DURATION_MULTIPLIER = 3;
    // A default argument is filled in at the call, so a new value here reaches the calls that
    // leave vibrato out once their files are rebuilt.
    static constexpr int DEFAULT_VIBRATO = 10;  // swings
    static constexpr int MIN_FREQUENCY = 1;

    // Arguments go by position, so a caller who wants a delay has to spell out vibrato, ease,
    // ignoreTimeScale and onComplete before it.
    static engine::TweenHandle PunchScale(Target target, engine::Vector3 punch, float duration,
                                          int vibrato = DEFAULT_VIBRATO, engine::Ease ease = engine::Ease::Linear,
                                          bool ignoreTimeScale = false, Action onComplete = nullptr, float delay = 0);
    // Mind the place of onComplete: a lambda without captures, passed one place too early,
    // converts to bool and is taken as ignoreTimeScale without an error.
    static engine::TweenHandle PunchPosition(Target target, engine::Vector3 punch, float duration,
                                             int vibrato = DEFAULT_VIBRATO, engine::Ease ease = engine::Ease::Linear,
                                             bool ignoreTimeScale = false, Action onComplete = nullptr,
                                             float delay = 0);
    // Let an earlier effect on the same position end first, since this one takes the place it
    // finds at its first move, even in mid-swing, as the place to end.
    static engine::TweenHandle ShakePosition(Target target, engine::Vector3 strength, float duration,
                                             int vibrato = DEFAULT_VIBRATO, engine::Ease ease = engine::Ease::Linear,
                                             bool ignoreTimeScale = false, Action onComplete = nullptr,
                                             float delay = 0);
    static engine::TweenHandle ShakeScale(Target target, engine::Vector3 strength, float duration,
                                          int vibrato = DEFAULT_VIBRATO, engine::Ease ease = engine::Ease::Linear,
                                          bool ignoreTimeScale = false, Action onComplete = nullptr, float delay = 0);
    static engine::TweenHandle ShakeRotation(Target target, engine::Vector3 strength, float duration,
                                             int vibrato = DEFAULT_VIBRATO, engine::Ease ease = engine::Ease::Linear,
                                             bool ignoreTimeScale = false, Action onComplete = nullptr,
                                             float delay = 0);
    // An anchored position has two axes and belongs to a RectTransform, hence the Vector2 and a
    // parameter type other than Target.
    static engine::TweenHandle ShakeAnchoredPosition(engine::Ref<engine::RectTransform> target,
                                                     engine::Vector2 strength, float duration,
                                                     int vibrato = DEFAULT_VIBRATO,
                                                     engine::Ease ease = engine::Ease::Linear,
                                                     bool ignoreTimeScale = false, Action onComplete = nullptr,
                                                     float delay = 0);

    // Grows by the share `strength` and settles back to exactly the scale it had at the call, also when it is stopped.
    static engine::TweenHandle BumpScale(Target target, float strength, float duration,
                                         engine::Ease growEase = engine::Ease::OutQuad,
                                         engine::Ease settleEase = engine::Ease::InOutSine,
                                         bool ignoreTimeScale = false, Action onComplete = nullptr, float delay = 0);
};

}  // namespace flumeway
