// A routine belongs to a component: StartRoutine(Blink(3)) runs its first stretch at once; it ends for
// good when its object is deactivated or destroyed, or by its handle. Stopping destroys its frame, so
// destructors run; a routine that stops itself runs on to its next wait first.
#pragma once

#include "engine/async/Task.h"

namespace engine {

class RoutinePromise;

struct RoutineRecord : EndingWith<void> {
    RoutinePromise* promise = nullptr;  // null when it is over
    using Ending::End;
    ~RoutineRecord() = default;
    void Stop();
};

class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RoutineRecord> record) : record(std::move(record)) {}
    bool IsRunning() const { return record && record->promise; }
    explicit operator bool() const { return IsRunning(); }
    void Stop();  // harmless when it is over
    EndingWait<void, std::shared_ptr<RoutineRecord>> operator co_await() const {
        return EndingWait<void, std::shared_ptr<RoutineRecord>>(record);
    }

private:
    friend class Routine;
    friend class Component;
    std::shared_ptr<RoutineRecord> record;
};

class [[nodiscard("start it")]] Routine {
public:
    using promise_type = RoutinePromise;

    explicit Routine(RoutinePromise * promise) : promise(promise) {}
    Routine(Routine && other) noexcept : promise(std::exchange(other.promise, nullptr)) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine();  // one that was never started does nothing

    RoutineHandle Start(Component * host)&&;  // StartRoutine does this
    // Inside another coroutine: runs it to its end, on the same host.
    struct Nested;
    Nested operator co_await()&&;

private:
    RoutinePromise* promise;
};

class RoutinePromise : public CoroutineState {
public:
    RoutinePromise() { frame = std::coroutine_handle<RoutinePromise>::from_promise(*this); }
    template <class First, class... Rest>
    explicit RoutinePromise(First& first, Rest&...) : RoutinePromise() {
        if constexpr (std::is_base_of_v<Component, First>) Pin(first);
    }
    Routine get_return_object() { return Routine(this); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void unhandled_exception() { thrown = std::current_exception(); }
    void return_void() {}
    Component* Host() const { return host; }

private:
    friend class Routine;
    friend struct RoutineRecord;
    void Finished() override;

    std::shared_ptr<RoutineRecord> record;
    Component* host = nullptr;
    std::exception_ptr thrown;
};

struct Routine::Nested : EndingWait<void, std::shared_ptr<RoutineRecord>> {
    Nested(Routine routine);
    bool await_ready() const noexcept { return false; }
    template <class Promise>
    bool await_suspend(std::coroutine_handle<Promise> handle) {
        Component* host = nullptr;
        if constexpr (std::is_same_v<Promise, RoutinePromise>) host = handle.promise().Host();
        owner = StartOn(host);
        if (owner->IsOver()) return false;
        return EndingWait::await_suspend(handle);
    }

private:
    std::shared_ptr<RoutineRecord> StartOn(Component* host);
    Routine routine;
};

}  // namespace engine
