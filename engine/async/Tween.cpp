/*
 * Moves values over time. Tween and Sequence are builders that fill in one shared Motion; Start
 * puts it in a global list, and Run advances the listed motions of the frame or of the physics
 * step. Advance uses up the delay and gives the elapsed time to Write, which splits it into a
 * round and a fraction and hands the eased fraction to the setter. A sequence's steps aren't
 * listed: Write drives them through RunSteps, by the sequence's own time. Callbacks may start,
 * cancel or complete motions in the middle of this.
 */
#include "engine/async/Tween.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/scene/Loop.h"

#include <algorithm>

namespace engine {

struct Step {
    std::shared_ptr<Motion> motion;
    float start = 0;
};

struct Motion : EndingWith<void>, std::enable_shared_from_this<Motion> {
    using Ending::End;

    float duration = 0, delay = 0, speed = 1;
    int loops = 1;
    LoopType loopType = LoopType::Restart;
    TweenClock clock = TweenClock::Scaled;
    Ease ease = Ease::Linear;
    Curve curve;
    std::function<void(float)> apply;
    std::function<void()> prepare;
    std::vector<std::function<void()>> completed, cancelled;
    std::vector<Step> steps;  // of a sequence, by start
    float lastStart = 0;      // of the step appended last

    // `started` is set on steps only: the step has played to its end in this round. `fresh` makes
    // the first Advance count as no time, so that without a delay the value at time 0 gets
    // written.
    bool started = false, prepared = false, fresh = true;
    double elapsed = 0;  // since the delay's end
    float waited = 0;
    int loop = 0;  // of a sequence: the one that runs

    void Prepare() {
        if (std::exchange(prepared, true)) return;
        if (prepare) prepare();
    }
    float Total() const { return loops < 0 ? Infinity : delay + duration * float(loops); }

    void Write(double time) {  // `time` within the loops
        const double all = double(duration) * double(std::max(loops, 1));
        const bool over = loops >= 0 && time >= all;
        int round = duration > 0 ? int(time / double(duration)) : 0;
        float t = duration > 0 ? float(time / double(duration) - double(round)) : 1;
        // At the exact end the division already points to a round too many: 3 loops of 2 seconds
        // at time 6 give round 3 and t 0. This makes it round 2 and t 1.
        if (over) {
            round = std::max(loops, 1) - 1;
            t = 1;
        }
        if (!steps.empty()) {
            // A long frame may pass the end of several rounds. What is left of each is played
            // first, so that setters reach their ends and completions run before the marks are
            // cleared.
            for (; loop < round; ++loop) {
                RunSteps(duration);
                Rewind();
            }
            RunSteps(over ? duration : t * duration);
            return;
        }
        if (!apply) return;
        // Odd rounds run backwards. The flip comes before the easing, so the way back retraces the
        // way there, and two loops end at the starting value.
        if (loopType == LoopType::Yoyo && round % 2 == 1) t = 1 - t;
        const float eased = curve.Keys().empty() ? Eased(ease, t) : curve.Evaluate(t);
        apply(loopType == LoopType::Incremental ? eased + float(round) : eased);
    }

    void RunSteps(float time) {
        for (size_t i = 0; i < steps.size() && !IsOver(); ++i) {
            const std::shared_ptr<Motion> step = steps[i].motion;
            const float since = time - steps[i].start;
            if (since < 0 || step->IsOver() || step->started) continue;
            if (since < step->delay) continue;
            // Not before the step's delay has passed, so that its start value is read after
            // earlier steps have written theirs.
            step->Prepare();
            const float run = since - step->delay;
            // The very sum that made the sequence's duration: a difference may fall short of it by a rounding.
            const bool over = step->loops >= 0 && time >= steps[i].start + step->Total();
            // `over` may hold while `run` is a rounding short of the end. Max lifts it, so that
            // Write sees the end too and sets t to exactly 1.
            step->Write(double(over ? Max(run, step->duration * float(step->loops)) : run));
            if (!over) continue;
            step->started = true;  // this round's part is played
            // The step isn't ended, and its callbacks are copied instead of moved out, because a
            // later round may play it again.
            Call(step->completed, "a tween's completion");
        }
    }
    // Makes the steps playable again. Clearing `prepared` lets them read their start values anew
    // in the next round.
    void Rewind() {
        for (const Step& step : steps) {
            step.motion->started = step.motion->prepared = false;
            step.motion->loop = 0;
            if (!step.motion->steps.empty()) step.motion->Rewind();
        }
    }

    // Not by reference: one of them may add or end things.
    static void Call(std::vector<std::function<void()>> callbacks, std::string_view origin) {
        for (const auto& callback : callbacks) {
            try {
                callback();
            } catch (...) { Log::CurrentException(origin); }
        }
    }
    void Cancel() {
        if (IsOver()) return;
        const auto self = shared_from_this();
        // Ended before the callbacks run: one that cancels or completes it again finds it over and
        // returns at once. `self` keeps the motion alive if a callback drops the last other owner.
        End(State::Cancelled);
        Call(std::move(cancelled), "a tween's cancel callback");
    }
    void Finish() {
        if (IsOver()) return;
        const auto self = shared_from_this();
        End(State::Done);
        Call(std::move(completed), "a tween's completion");
    }
    void Advance(float delta) {
        const auto self = shared_from_this();
        float step = std::exchange(fresh, false) ? 0 : delta * speed;
        if (waited < delay) {
            // What the delay doesn't need goes into the motion: with 0.1 seconds left to wait, a
            // step of 0.3 plays 0.2.
            const float rest = delay - waited;
            if (step < rest) {
                waited += step;
                return;
            }
            waited = delay;
            step -= rest;
        }
        try {
            Prepare();
            elapsed += double(step);
            Write(elapsed);
        } catch (...) {
            Log::CurrentException("a tween's setter");
            Cancel();
            return;
        }
        if (!IsOver() && loops >= 0 && elapsed >= double(duration) * double(loops)) Finish();
    }
};

namespace {

struct Running {
    std::vector<std::shared_ptr<Motion>> motions;
};
Running& TheRunning() {
    // Not deleted at exit, so code that runs during static destruction can still reach the list.
    static auto* const running = new Running;
    return *running;
}

// Four arcs of one parabola, each shifted to meet the one before. At t 1 the last gives 7.5625 *
// (0.125 / 2.75) squared + 0.984375 = 1.
float BounceOut(float t) {
    constexpr float n = 7.5625f, d = 2.75f;
    if (t < 1 / d) return n * t * t;
    if (t < 2 / d) return t -= 1.5f / d, n * t * t + 0.75f;
    if (t < 2.5f / d) return t -= 2.25f / d, n * t * t + 0.9375f;
    return t -= 2.625f / d, n * t * t + 0.984375f;
}

float In(Ease family, float t) {  // the rising half of each family
    constexpr float overshoot = 1.70158f;
    switch (family) {
        case Ease::InSine: return 1 - Cos(t * Pi / 2);
        case Ease::InQuad: return t * t;
        case Ease::InCubic: return t * t * t;
        case Ease::InQuart: return t * t * t * t;
        case Ease::InQuint: return t * t * t * t * t;
        case Ease::InExpo: return t <= 0 ? 0 : Pow(2, 10 * t - 10);
        case Ease::InCirc: return 1 - Sqrt(Max(0.0f, 1 - t * t));
        case Ease::InElastic:
            return t <= 0 ? 0 : t >= 1 ? 1 : -Pow(2, 10 * t - 10) * Sin((t * 10 - 10.75f) * 2 * Pi / 3);
        case Ease::InBack: return (overshoot + 1) * t * t * t - overshoot * t * t;
        case Ease::InBounce: return 1 - BounceOut(1 - t);
        default: return t;
    }
}

}  // namespace

float Eased(Ease ease, float t) {
    if (ease == Ease::Linear) return t;
    // Counts on the order of the enum: Linear, then each family as In, Out, InOut. OutCubic is 8,
    // so place 7, family 7 (InCubic) and remainder 1: the In curve turned around, 0.875 at t 0.5.
    const int place = int(ease) - 1;
    const Ease family = Ease(place / 3 * 3 + 1);
    switch (place % 3) {
        case 0: return In(family, t);
        case 1: return 1 - In(family, 1 - t);
        default: return t < 0.5f ? In(family, t * 2) / 2 : 1 - In(family, 2 - t * 2) / 2;
    }
}

bool TweenHandle::IsActive() const { return motion && !motion->IsOver(); }
void TweenHandle::Cancel() const {
    if (motion) motion->Cancel();
}
void TweenHandle::SetSpeed(float speed) const {
    if (motion) motion->speed = speed;
}
void TweenHandle::Complete() const {
    if (!IsActive()) return;
    const auto self = motion;
    try {
        self->Prepare();
        // Skips what is left of the delay. For a sequence this plays the remaining steps and
        // rounds, with their completions.
        if (self->loops >= 0) self->Write(double(self->duration) * double(self->loops));
    } catch (...) { Log::CurrentException("a tween's setter"); }
    self->Finish();
}
TweenHandle::Wait TweenHandle::operator co_await() const { return Wait(motion); }

template <class Self>
MotionSettings<Self>::MotionSettings() : motion(std::make_shared<Motion>()) {}
template <class Self>
Self& MotionSettings<Self>::Delay(float seconds) {
    motion->delay = Max(0.0f, seconds);
    return This();
}
template <class Self>
Self& MotionSettings<Self>::Loops(int count, LoopType type) {
    motion->loops = count;
    motion->loopType = type;
    return This();
}
template <class Self>
Self& MotionSettings<Self>::Clock(TweenClock clock) {
    motion->clock = clock;
    return This();
}
template <class Self>
Self& MotionSettings<Self>::OnComplete(std::function<void()> then) {
    motion->completed.push_back(std::move(then));
    return This();
}
template <class Self>
Self& MotionSettings<Self>::OnCancel(std::function<void()> then) {
    motion->cancelled.push_back(std::move(then));
    return This();
}
template <class Self>
Self& MotionSettings<Self>::Link(const Object& object) {
    WhenDestroyed(object, motion, [weak = std::weak_ptr(motion)] {
        if (const auto alive = weak.lock()) alive->Cancel();
    });
    return This();
}
template <class Self>
TweenHandle MotionSettings<Self>::Start() {
    motion->Prepare();  // "from the current value" means that of now, whatever the delay
    // The list now shares ownership, so builder and handle may both go. The setter is first called
    // from Run, not here.
    TheRunning().motions.push_back(motion);
    return TweenHandle(motion);
}
template class MotionSettings<Tween>;
template class MotionSettings<Sequence>;

Tween::Tween(float seconds) { motion->duration = Max(0.0f, seconds); }
void Tween::SetApply(std::function<void(float)> apply) { motion->apply = std::move(apply); }
void Tween::SetPrepare(std::function<void()> prepare) { motion->prepare = std::move(prepare); }
Tween& Tween::Ease(engine::Ease ease) {
    motion->ease = ease;
    return *this;
}
Tween& Tween::Ease(Curve curve) {
    motion->curve = std::move(curve);
    return *this;
}

Tween Tween::Punch(Vector3 strength, float seconds, float frequency, std::function<void(Vector3)> set, float damping) {
    Tween tween(seconds);
    // A sine of `frequency` half waves, damped by the square of `fade`. The test for t >= 1 makes
    // it end at exactly zero whatever the damping.
    tween.SetApply([=](float t) {
        const float fade = 1 - t * damping;
        set(t >= 1 ? Vector3() : strength * (Sin(t * frequency * Pi) * fade * fade));
    });
    return tween;
}
Tween Tween::Shake(Vector3 strength, float seconds, float frequency, std::function<void(Vector3)> set, float damping) {
    Tween tween(seconds);
    const Vector3 phase = Random::InsideUnitSphere() * (2 * Pi);
    tween.SetApply([=](float t) {
        // Random phases would make the first value jump, so the strength grows from 0 during the
        // first 1 / frequency of the time.
        const float fade = (1 - t * damping) * Min(1.0f, t * frequency), turn = t * frequency * Pi;
        const Vector3 swing(Sin(turn + phase.x), Sin(turn * 1.13f + phase.y), Sin(turn * 0.89f + phase.z));
        set(t >= 1 ? Vector3() : strength * swing * fade);
    });
    return tween;
}

Sequence::Sequence() = default;
float Sequence::Duration() const { return motion->duration; }
Sequence& Sequence::Insert(float at, Tween step) {
    // An endless step counts with one loop, as its Total would make the sequence infinitely long.
    // Otherwise 3 loops of 2 seconds after a delay of 0.5, placed at 1, end at 7.5.
    const float end = at + (step.motion->loops < 0 ? step.motion->delay + step.motion->duration : step.motion->Total());
    // Behind those with the same start, so steps at one time run in the order of their insertion.
    const auto place = std::upper_bound(motion->steps.begin(), motion->steps.end(), at,
                                        [](float start, const Step& other) { return start < other.start; });
    motion->steps.insert(place, {std::move(step.motion), at});
    motion->duration = Max(motion->duration, end);
    return *this;
}
Sequence& Sequence::Append(Tween step) {
    motion->lastStart = motion->duration;
    return Insert(motion->lastStart, std::move(step));
}
Sequence& Sequence::Join(Tween step) { return Insert(motion->lastStart, std::move(step)); }
Sequence& Sequence::Interval(float seconds) { return Append(Tween(seconds)); }
// Insert instead of Append leaves lastStart alone, so a Join after a Call still goes with the step
// appended before it.
Sequence& Sequence::Call(std::function<void()> callback) {
    Tween step(0);
    step.OnComplete(std::move(callback));
    return Insert(motion->duration, std::move(step));
}

TweenHandle After(float seconds, const Object& life, std::function<void()> then, TweenClock clock) {
    return Tween(seconds).Clock(clock).Link(life).OnComplete(std::move(then)).Start();
}

void Tweens::Run(bool physics) {
    std::vector<std::shared_ptr<Motion>>& motions = TheRunning().motions;
    for (size_t i = 0; i < motions.size(); ++i) {  // those that begin meanwhile write their first value too
        // Refers to the motion, not to the list's entry: a callback that starts another may move
        // the entries.
        Motion& motion = *motions[i];
        if (motion.IsOver() || (motion.clock == TweenClock::Physics) != physics) continue;
        motion.Advance(motion.clock == TweenClock::Unscaled ? Time::UnscaledDelta() : Time::Delta());
    }
    std::erase_if(motions, [](const auto& motion) { return motion->IsOver(); });
}
void Tweens::RunFrame() { Run(false); }
void Tweens::RunPhysicsStep() { Run(true); }
int Tweens::ActiveCount() {
    return int(std::count_if(TheRunning().motions.begin(), TheRunning().motions.end(),
                             [](const auto& motion) { return !motion->IsOver(); }));
}
// Drops them without ending them, so neither completions nor cancel callbacks run.
void Tweens::Clear() { TheRunning().motions.clear(); }

}  // namespace engine
