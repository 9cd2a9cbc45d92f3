// Work that goes on by itself until it is done or cancelled. A task starts when it is called, runs
// inline to its first unfinished wait, can be awaited by several and more than once, and costs no
// frame when it is finished already. A failure that nobody awaits is reported, a cancellation never.
#pragma once

#include "engine/async/Coroutine.h"

#include <optional>

namespace engine {

// Something that ends once, with those that wait for it.
class Ending {
public:
    enum class State : uint8_t { Open, Done, Cancelled, Failed };

    State GetState() const { return state; }
    bool IsOver() const { return state != State::Open; }
    void Observe() { observed = true; }
    void Rethrow() const;  // what ended it otherwise than well
    std::exception_ptr Error() const { return error; }
    WaitList waiters;

protected:
    ~Ending();  // reports a failure that nobody awaited
    void End(State how, std::exception_ptr with = nullptr);  // resumes the waiters in the order they asked

private:
    std::exception_ptr error;
    State state = State::Open;
    bool observed = false;
};

template <class T>
class EndingWith : public Ending {
public:
    const T& Result() const { return *result; }

protected:
    std::optional<T> result;
};
template <>
class EndingWith<void> : public Ending {
public:
    void Result() const {}
};

template <class T, class Owner>
class [[nodiscard("co_await it")]] EndingWait : public WaitBase {
public:
    explicit EndingWait(Owner owner) : owner(std::move(owner)) { if (this->owner) this->owner->Observe(); }
    bool await_ready() const noexcept { return !owner || owner->IsOver(); }  // nothing is over already
    template <class Promise>
    bool await_suspend(std::coroutine_handle<Promise> handle) {
        if (!Begin(handle)) return false;
        owner->waiters.Add(*this);
        return true;
    }
    T await_resume() const {
        WaitBase::await_resume();
        if constexpr (std::is_void_v<T>) {
            if (owner) owner->Rethrow();
        } else {
            owner->Rethrow();
            return owner->Result();
        }
    }

protected:
    Owner owner;  // keeps what is awaited alive
};

template <class T = void>
class Task;

template <class T>
class TaskState : public CoroutineState, public EndingWith<T> {
public:
    void Hold() { ++holders; }
    void Release() {
        if (--holders == 0 && this->IsOver()) this->RemoveFrame();
    }

    // Starts the body from inside its first suspension, so that what follows a stretch always runs.
    struct Start {
        bool await_ready() const noexcept { return false; }
        template <class Promise>
        void await_suspend(std::coroutine_handle<Promise> handle) const { handle.promise().Resume(); }
        void await_resume() const noexcept {}
    };
    Start initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void unhandled_exception() { thrown = std::current_exception(); }

protected:
    void Finished() override;
    std::exception_ptr thrown;

private:
    int holders = 0;
};

template <class T>
struct TaskPromise : TaskState<T> {
    TaskPromise() { this->frame = std::coroutine_handle<TaskPromise>::from_promise(*this); }
    template <class First, class... Rest>
    TaskPromise(First& first, Rest&... rest) : TaskPromise() {
        if constexpr (std::is_base_of_v<Component, First>) this->Pin(first);
        else this->Look(first);
        (this->Look(rest), ...);
    }
    Task<T> get_return_object() { return Task<T>(this); }
    void return_value(T value) { this->result = std::move(value); }
};
template <>
struct TaskPromise<void> : TaskState<void> {
    TaskPromise() { frame = std::coroutine_handle<TaskPromise>::from_promise(*this); }
    template <class First, class... Rest>
    TaskPromise(First& first, Rest&... rest) : TaskPromise() {
        if constexpr (std::is_base_of_v<Component, First>) Pin(first);
        else Look(first);
        (Look(rest), ...);
    }
    Task<void> get_return_object();
    void return_void() {}
};

template <class T>
class Task {
public:
    using promise_type = TaskPromise<T>;

    Task() = default;
    explicit Task(TaskState<T>* state) : state(state) { if (state) state->Hold(); }
    Task(const Task& other) : Task(other.state) {}
    Task(Task&& other) noexcept : state(std::exchange(other.state, nullptr)) {}
    Task& operator=(Task other) noexcept { return std::swap(state, other.state), *this; }
    ~Task() { if (state) state->Release(); }

    explicit operator bool() const { return state != nullptr; }
    bool IsOver() const { return !state || state->IsOver(); }
    bool Succeeded() const { return state && state->GetState() == Ending::State::Done; }
    bool WasCancelled() const { return state && state->GetState() == Ending::State::Cancelled; }
    bool Failed() const { return state && state->GetState() == Ending::State::Failed; }
    const T& Result() const requires(!std::is_void_v<T>) { return state->Rethrow(), state->Result(); }
    void Cancel() const { if (state && !state->IsOver()) state->Cancel(); }

    EndingWait<T, Task> operator co_await() const { return EndingWait<T, Task>(*this); }
    TaskState<T>* operator->() const { return state; }  // for the waits

private:
    TaskState<T>* state = nullptr;
};
inline Task<void> TaskPromise<void>::get_return_object() { return Task<void>(this); }

template <class T>
void TaskState<T>::Finished() {
    Hold();  // until the waiters are served
    auto how = Ending::State::Done;
    if (thrown) {
        try {
            std::rethrow_exception(thrown);
        } catch (const Cancelled&) {
            how = Ending::State::Cancelled;
            thrown = nullptr;
        } catch (...) {
            how = Ending::State::Failed;
        }
    }
    this->End(how, std::exchange(thrown, nullptr));
    Release();
}

// A result that somebody else provides, once: the first call wins. Copies share it.
template <class T = void>
class Completion {
public:
    Completion() : state(std::make_shared<State>()) {}
    template <class... Value>
    bool Complete(Value&&... value) const {
        if (state->IsOver()) return false;
        if constexpr (!std::is_void_v<T>) state->result = T(std::forward<Value>(value)...);
        return std::shared_ptr(state)->End(Ending::State::Done), true;
    }
    bool Fail(std::exception_ptr error) const {
        return !state->IsOver() && (std::shared_ptr(state)->End(Ending::State::Failed, error), true);
    }
    bool Cancel() const { return !state->IsOver() && (std::shared_ptr(state)->End(Ending::State::Cancelled), true); }
    bool IsOver() const { return state->IsOver(); }
    auto operator co_await() const { return EndingWait<T, std::shared_ptr<State>>(state); }

private:
    struct State : EndingWith<T> {
        using EndingWith<T>::End;
        using Ending::End;
        friend class Completion;
    };
    std::shared_ptr<State> state;
};

// How an awaited thing ended, without throwing: Ending::State how = co_await Outcome(task);
template <class Awaitable>
Task<Ending::State> Outcome(Awaitable awaited) {
    try {
        co_await awaited;
    } catch (const Cancelled&) {
        co_return Ending::State::Cancelled;
    } catch (...) {
        co_return Ending::State::Failed;
    }
    co_return Ending::State::Done;
}

// Any wait as a task, for All and First: First(loading, AsTask(Seconds(0.5f))).
template <class Awaitable>
Task<void> AsTask(Awaitable awaited) { co_await awaited; }

Task<void> All(std::vector<Task<void>> tasks);  // over when the last is over; throws the first failure
Task<int> First(std::vector<Task<void>> tasks);  // the place of the one that was over first
template <class... Tasks>
Task<void> All(Tasks... tasks) { return All(std::vector<Task<void>>{AsTask(std::move(tasks))...}); }
template <class... Tasks>
Task<int> First(Tasks... tasks) { return First(std::vector<Task<void>>{AsTask(std::move(tasks))...}); }

// The main thread's queue: run in the next frame's arrivals. From any thread.
void PostToMainThread(std::function<void()> work);
// Runs on a worker thread; touches nothing of the engine there. Its end arrives on the main thread in a
// later frame. Headless runs do the work on the main thread, so that they repeat.
void RunOnWorker(std::function<void()> work, std::function<void()> arrived);
void SetWorkersInline(bool value);
bool WorkersAreInline();
void FinishWorkers();  // waits for what is running; at quit

template <class Function>
auto OnWorker(Function function) -> Task<std::invoke_result_t<Function>> {
    using T = std::invoke_result_t<Function>;
    struct Share {
        Function function;
        std::exception_ptr error;
        std::conditional_t<std::is_void_v<T>, int, std::optional<T>> result{};
    };
    auto share = std::make_shared<Share>(Share{std::move(function), nullptr, {}});
    Completion<> arrived;
    RunOnWorker(
        [share] {
            try {
                if constexpr (std::is_void_v<T>) share->function();
                else share->result = share->function();
            } catch (...) {
                share->error = std::current_exception();
            }
        },
        [arrived] { arrived.Complete(); });
    co_await arrived;
    if (share->error) std::rethrow_exception(share->error);
    if constexpr (!std::is_void_v<T>) co_return std::move(*share->result);
}

}  // namespace engine
