// What routines and tasks share: the waits, and the rules of stopping and cancelling.
//
//     co_await NextFrame();  co_await Seconds(0.5f);  co_await Until([=] { return door->IsOpen(); });
//
// No wait for a frame or for time ends in the frame in which it began; waits that are over resume
// oldest first. With g++ 12 a co_await stands alone or initialises a named variable; parameters of
// coroutines are taken by value; no capturing lambda is a coroutine. Raw pointers never cross a wait.
#pragma once

#include "engine/core/Object.h"

#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

class Component;
class CoroutineState;
class CancelToken;
struct Wait;

// Thrown at the wait of what was cancelled. Never reported.
struct Cancelled {};

// Waits in the order in which they were added; leaving is cheap, also while the list is being run.
class WaitList {
public:
    WaitList() = default;
    WaitList(const WaitList&) = delete;
    ~WaitList();
    void Add(Wait& wait);
    void Remove(Wait& wait);
    bool IsEmpty() const { return count == 0; }
    void TakeAll(WaitList& from);
    void ResumeAll();  // those that are there now, in order

private:
    friend class Waits;
    std::vector<Wait*> waits;  // with gaps
    size_t count = 0;
};

struct Wait {
    CoroutineState* who = nullptr;
    WaitList* list = nullptr;
    size_t place = 0;  // in the list, or in a clock's heap
    int clock = -1;    // of the heap that it stands in
    double due = 0;
    uint64_t serial = 0;  // age
    int frame = 0;        // in which it began
    bool cancelled = false;
    bool (*isReady)(Wait&) = nullptr;

    Wait() = default;
    Wait(const Wait&) {}  // not yet begun when copied
    ~Wait() { Leave(); }
    void Leave();
};

// The base of every promise.
class CoroutineState {
public:
    CoroutineState(const CoroutineState&) = delete;
    void Resume();  // runs to the next wait or the end
    void Cancel();  // its wait ends in the next wait pass, by throwing Cancelled
    bool IsCancelled() const { return cancelled; }
    bool IsRunning() const { return running; }
    static void DestroyAll();  // at a restart

protected:
    CoroutineState();
    ~CoroutineState();
    void Pin(Component& component);
    void Obey(const CancelToken& token);
    template <class Argument>
    void Look(Argument& argument);  // at a parameter: a component's own coroutine pins it, a token is obeyed
    virtual void Finished() = 0;    // the body is over; may free the frame
    void RemoveFrame();             // now, or at its next wait when it is running

    std::coroutine_handle<> frame;

private:
    friend struct Wait;
    friend class Waits;
    friend class WaitList;
    friend struct CancelState;
    Wait* waiting = nullptr;
    Component* pinned = nullptr;
    std::shared_ptr<struct CancelState> token;
    CoroutineState *previous = nullptr, *next = nullptr;
    bool running = false, cancelled = false, removed = false;
};

struct CancelState {
    bool cancelled = false;
    std::vector<CoroutineState*> coroutines;
    std::vector<std::function<void()>> callbacks;
    void Cancel();
};

// A task that takes a token as a parameter is cancelled by it in every one of its waits.
class CancelToken {
public:
    CancelToken() = default;  // never cancelled
    bool IsCancelled() const { return state && state->cancelled; }
    void OnCancel(std::function<void()> callback) const;  // at once when it is cancelled already
    static CancelToken LifeOf(const Object& object);      // cancelled when the object is destroyed

private:
    friend class CancelSource;
    friend class CoroutineState;
    explicit CancelToken(std::shared_ptr<CancelState> state) : state(std::move(state)) {}
    std::shared_ptr<CancelState> state;
};

class CancelSource {
public:
    CancelSource() : state(std::make_shared<CancelState>()) {}
    CancelToken Token() const { return CancelToken(state); }
    void Cancel() { std::shared_ptr(state)->Cancel(); }
    bool IsCancelled() const { return state->cancelled; }
    void CancelWith(const Object& object);  // also cancelled when the object is destroyed
    void CancelWith(const CancelToken& other);

private:
    std::shared_ptr<CancelState> state;
};

// Runs when an object is destroyed, after its references read none. Free of use for anybody.
void WhenDestroyed(const Object& object, std::function<void()> then);
// For followers that may end first: once `asLongAs` is gone, they are forgotten.
void WhenDestroyed(const Object& object, std::weak_ptr<void> asLongAs, std::function<void()> then);

class Waits {
public:
    enum Clock { Scaled, Unscaled, Real, ClockCount };
    static void ForFrame(Wait& wait);
    static void ForEndOfFrame(Wait& wait);
    static void ForPhysicsStep(Wait& wait);
    static void ForClock(Wait& wait, Clock clock, double seconds);
    static void ForCondition(Wait& wait);

    static void RunFrame();  // the wait pass of a frame
    static void RunPhysicsStep();
    static void RunEndOfFrame();
    static void Clear();

private:
    friend struct Wait;
    friend class CoroutineState;
    friend class WaitList;
    static void Enter(Wait& wait, WaitList& list);
    static void EnterCancelled(Wait& wait);
};

class WaitBase : protected Wait {
public:
    bool await_ready() const noexcept { return false; }
    void await_resume() const {
        if (cancelled) throw Cancelled{};
    }

protected:
    template <class Promise>
    bool Begin(std::coroutine_handle<Promise> handle) {  // false: do not wait
        who = &handle.promise();
        cancelled = who->IsCancelled();
        return !cancelled;
    }
};

class [[nodiscard("co_await it")]] FrameWait : public WaitBase {
public:
    explicit FrameWait(void (*enter)(Wait&)) : enter(enter) {}
    template <class Promise>
    bool await_suspend(std::coroutine_handle<Promise> handle) {
        if (!Begin(handle)) return false;
        enter(*this);
        return true;
    }

private:
    void (*enter)(Wait&);
};
class [[nodiscard("co_await it")]] ClockWait : public WaitBase {
public:
    ClockWait(Waits::Clock clock, double seconds) : which(clock), seconds(seconds) {}
    template <class Promise>
    bool await_suspend(std::coroutine_handle<Promise> handle) {
        if (!Begin(handle)) return false;
        Waits::ForClock(*this, which, seconds);
        return true;
    }

private:
    Waits::Clock which;
    double seconds;
};
class [[nodiscard("co_await it")]] ConditionWait : public WaitBase {
public:
    explicit ConditionWait(std::function<bool()> condition) : condition(std::move(condition)) {}
    template <class Promise>
    bool await_suspend(std::coroutine_handle<Promise> handle) {
        if (!Begin(handle)) return false;
        isReady = [](Wait& wait) { return static_cast<ConditionWait&>(wait).condition(); };
        Waits::ForCondition(*this);
        return true;
    }

private:
    std::function<bool()> condition;
};

inline FrameWait NextFrame() { return FrameWait(&Waits::ForFrame); }
inline FrameWait EndOfFrame() { return FrameWait(&Waits::ForEndOfFrame); }
inline FrameWait NextPhysicsStep() { return FrameWait(&Waits::ForPhysicsStep); }
inline ClockWait Seconds(double seconds) { return {Waits::Scaled, seconds}; }
inline ClockWait UnscaledSeconds(double seconds) { return {Waits::Unscaled, seconds}; }
inline ClockWait RealSeconds(double seconds) { return {Waits::Real, seconds}; }
inline ConditionWait Until(std::function<bool()> condition) { return ConditionWait(std::move(condition)); }

template <class Argument>
void CoroutineState::Look(Argument& argument) {
    if constexpr (std::is_same_v<std::remove_cv_t<Argument>, CancelToken>) Obey(argument);
}

}  // namespace engine
