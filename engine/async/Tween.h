// Values that move by themselves.
//
//     TweenHandle pop = Tween(0.0f, 1.0f, 0.3f, [=](float s) { ... }).Ease(Ease::OutBack).Link(object).Start();
//     Sequence().Append(Tween(...)).Interval(0.2f).Call([=] { ... }).Start();
//
// Nothing is written during a delay, nor before a step of a sequence begins. Cancelling leaves the value
// and runs the cancel callbacks, never the completion; so does the end of the linked object.
// Deactivating it changes nothing. A tween without a setter is a timer.
#pragma once

#include "engine/async/Task.h"
#include "engine/core/Maths.h"
#include "engine/data/Fields.h"

#include <functional>
#include <memory>

namespace engine {

enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InElastic,
    OutElastic,
    InOutElastic,
    InBack,
    OutBack,
    InOutBack,
    InBounce,
    OutBounce,
    InOutBounce
};
ENUM_NAMES(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart,
           OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc,
           InElastic, OutElastic, InOutElastic, InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce)
float Eased(Ease ease, float t);

enum class LoopType { Restart, Yoyo, Incremental };
ENUM_NAMES(LoopType, Restart, Yoyo, Incremental)

enum class TweenClock { Scaled, Unscaled, Physics };

struct Motion;

class TweenHandle {
public:
    TweenHandle() = default;  // never active
    bool IsActive() const;
    void Cancel() const;               // harmless when it is over
    void Complete() const;             // jumps to the end and runs the completion; endless ones end where they are
    void SetSpeed(float speed) const;  // 0 holds it, still active

    struct Wait : EndingWait<void, std::shared_ptr<Ending>> {
        using EndingWait::EndingWait;
        void await_resume() const { WaitBase::await_resume(); }
    };
    Wait operator co_await() const;  // over in any way: goes on

private:
    template <class Self>
    friend class MotionSettings;
    explicit TweenHandle(std::shared_ptr<Motion> motion) : motion(std::move(motion)) {}
    std::shared_ptr<Motion> motion;
};

// What tweens and sequences have in common.
template <class Self>
class MotionSettings {
public:
    Self& Delay(float seconds);                                 // once, before the first loop
    Self& Loops(int count, LoopType type = LoopType::Restart);  // -1: for ever
    Self& Clock(TweenClock clock);
    Self& Unscaled() { return Clock(TweenClock::Unscaled); }
    Self& OnComplete(std::function<void()> then);  // callbacks add up and run in order
    Self& OnCancel(std::function<void()> then);
    Self& Link(const Object& object);  // ends, cancelled, when the object is destroyed
    template <class T>
    Self& Link(const Ref<T>& object) {
        return Link(*object);
    }
    TweenHandle Start();

protected:
    MotionSettings();
    Self& This() { return static_cast<Self&>(*this); }
    std::shared_ptr<Motion> motion;
    friend class Sequence;
};

class Tween : public MotionSettings<Tween> {
public:
    explicit Tween(float seconds);  // a timer
    template <class T, class Set>
    Tween(T from, std::type_identity_t<T> to, float seconds, Set set) : Tween(seconds) {
        SetApply([=](float t) { set(Between(from, to, t)); });
    }
    // From the value that it has when the tween, or its step of a sequence, starts.
    template <class Get, class Set>
    static Tween To(Get get, std::invoke_result_t<Get> to, float seconds, Set set) {
        using T = std::invoke_result_t<Get>;
        Tween tween(seconds);
        const auto from = std::make_shared<T>();
        tween.SetPrepare([=] { *from = get(); });
        tween.SetApply([=](float t) { set(Between(*from, to, t)); });
        return tween;
    }
    Tween& Ease(engine::Ease ease);
    Tween& Ease(Curve curve);

    // Swings around nothing and ends there: factor of the strength, from a first push (punch) or at random (shake).
    static Tween Punch(Vector3 strength, float seconds, float frequency, std::function<void(Vector3)> set,
                       float damping = 1);
    static Tween Shake(Vector3 strength, float seconds, float frequency, std::function<void(Vector3)> set,
                       float damping = 1);

private:
    static float Between(float a, float b, float t) { return LerpUnclamped(a, b, t); }
    static Vector2 Between(Vector2 a, Vector2 b, float t) { return LerpUnclamped(a, b, t); }
    static Vector3 Between(Vector3 a, Vector3 b, float t) { return LerpUnclamped(a, b, t); }
    static Quaternion Between(Quaternion a, Quaternion b, float t) { return SlerpUnclamped(a, b, t); }
    static Color Between(Color a, Color b, float t) {
        return {LerpUnclamped(a.r, b.r, t), LerpUnclamped(a.g, b.g, t), LerpUnclamped(a.b, b.b, t),
                LerpUnclamped(a.a, b.a, t)};
    }
    void SetApply(std::function<void(float)> apply);
    void SetPrepare(std::function<void()> prepare);
};

class Sequence : public MotionSettings<Sequence> {
public:
    Sequence();
    Sequence& Append(Tween step);  // after all before it
    Sequence& Join(Tween step);    // together with the step appended last
    Sequence& Insert(float at, Tween step);
    Sequence& Interval(float seconds);
    Sequence& Call(std::function<void()> callback);  // at this place in time
    float Duration() const;
};

// After some seconds, unless the object is destroyed first.
TweenHandle After(float seconds, const Object& life, std::function<void()> then, TweenClock clock = TweenClock::Scaled);

class Tweens {
public:
    static void RunFrame();
    static void RunPhysicsStep();
    static int ActiveCount();
    static void Clear();

private:
    static void Run(bool physics);
};

extern template class MotionSettings<Tween>;
extern template class MotionSettings<Sequence>;

}  // namespace engine
