// Work that goes on by itself until it is done or cancelled. A task starts when it is called, runs
// inline to its first unfinished wait, can be awaited by several and more than once, and costs no
// frame when it is finished already. A failure that nobody awaits is reported, a cancellation never.
#pragma once

#include "engine/async/Coroutine.h"

#include <optional>
#include <utility>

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
    ~Ending();                                               // reports a failure that nobody awaited
    void End(State how, std::exception_ptr with = nullptr);  // resumes the waiters in the order they asked
    void End(std::exception_ptr thrown);                     // done, cancelled or failed, as it says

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
    explicit EndingWait(Owner owner) : owner(std::move(owner)) {
        if (this->owner) this->owner->Observe();
    }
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
struct TaskRecord : EndingWith<T> {       // outlives the coroutine for as long as somebody may ask
    CoroutineState* coroutine = nullptr;  // null when it is over
    using Ending::End;
    using EndingWith<T>::result;
};
template <>
struct TaskRecord<void> : EndingWith<void> {
    CoroutineState* coroutine = nullptr;
    using Ending::End;
};

template <class T>
class TaskPromiseBase : public CoroutineState {
public:
    // Starts the body from inside its first suspension, so that what follows a stretch always runs.
    struct Start {
        bool await_ready() const noexcept { return false; }
        template <class Promise>
        void await_suspend(std::coroutine_handle<Promise> handle) const {
            handle.promise().Resume();
        }
        void await_resume() const noexcept {}
    };
    Start initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void unhandled_exception() { thrown = std::current_exception(); }
    Task<T> get_return_object();

protected:
    TaskPromiseBase() { record->coroutine = this; }
    ~TaskPromiseBase() {
        if (record) record->coroutine = nullptr;
    }
    template <class First, class... Rest>
    void LookAtAll(First& first, Rest&... rest) {
        if constexpr (std::is_base_of_v<Component, First>) Pin(first);
        else Look(first);
        (Look(rest), ...);
    }
    std::shared_ptr<TaskRecord<T>> record = std::make_shared<TaskRecord<T>>();

private:
    void Finished() override;
    std::exception_ptr thrown;
};

template <class T>
struct TaskPromise : TaskPromiseBase<T> {
    template <class... Parameters>
    explicit TaskPromise(Parameters&... parameters) {
        this->frame = std::coroutine_handle<TaskPromise>::from_promise(*this);
        if constexpr (sizeof...(Parameters) > 0) this->LookAtAll(parameters...);
    }
    void return_value(T value) { this->record->result = std::move(value); }
};
template <>
struct TaskPromise<void> : TaskPromiseBase<void> {
    template <class... Parameters>
    explicit TaskPromise(Parameters&... parameters) {
        frame = std::coroutine_handle<TaskPromise>::from_promise(*this);
        if constexpr (sizeof...(Parameters) > 0) LookAtAll(parameters...);
    }
    void return_void() {}
};

template <class T>
class Task {
public:
    using promise_type = TaskPromise<T>;

    Task() = default;  // over from the beginning
    explicit Task(std::shared_ptr<TaskRecord<T>> record) : record(std::move(record)) {}

    explicit operator bool() const { return record != nullptr; }
    bool IsOver() const { return !record || record->IsOver(); }
    bool Succeeded() const { return record && record->GetState() == Ending::State::Done; }
    bool WasCancelled() const { return record && record->GetState() == Ending::State::Cancelled; }
    bool Failed() const { return record && record->GetState() == Ending::State::Failed; }
    std::add_lvalue_reference_t<const T> Result() const requires(!std::is_void_v<T>) {
        return record->Rethrow(), record->Result();
    }
    void Cancel() const {
        if (record && record->coroutine) record->coroutine->Cancel();
    }

    auto operator co_await() const { return EndingWait<T, std::shared_ptr<TaskRecord<T>>>(record); }

private:
    std::shared_ptr<TaskRecord<T>> record;
};

template <class T>
Task<T> TaskPromiseBase<T>::get_return_object() {
    return Task<T>(record);
}

template <class T>
void TaskPromiseBase<T>::Finished() {
    const auto ended = std::move(record);
    const std::exception_ptr error = std::exchange(thrown, nullptr);
    ended->coroutine = nullptr;
    frame.destroy();
    ended->End(error);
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
    using State = TaskRecord<T>;
    std::shared_ptr<State> state;
};

// How an awaited thing ended, without throwing: Ending::State how = co_await Outcome(task);
template <class Awaitable>
Task<Ending::State> Outcome(Awaitable awaited) {
    try {
        co_await awaited;
    } catch (const Cancelled&) { co_return Ending::State::Cancelled; } catch (...) {
        co_return Ending::State::Failed;
    }
    co_return Ending::State::Done;
}

// Any wait as a task, for All and First: First(loading, AsTask(Seconds(0.5f))).
template <class Awaitable>
Task<void> AsTask(Awaitable awaited) {
    co_await awaited;
}

Task<void> All(std::vector<Task<void>> tasks);   // over when the last is over; throws the first failure
Task<int> First(std::vector<Task<void>> tasks);  // the place of the one that was over first
template <class... Tasks>
Task<void> All(Tasks... tasks) {
    return All(std::vector<Task<void>>{AsTask(std::move(tasks))...});
}
template <class... Tasks>
Task<int> First(Tasks... tasks) {
    return First(std::vector<Task<void>>{AsTask(std::move(tasks))...});
}

// The main thread's queue: run in the next frame's arrivals. From any thread.
void PostToMainThread(std::function<void()> work);
Completion<> NextArrivals();  // co_await it to go on there
// Runs on a worker thread; touches nothing of the engine there. Its end arrives on the main thread in a
// later frame. Headless runs do the work on the main thread, so that they repeat.
void RunOnWorker(std::function<void()> work, std::function<void()> arrived);
void SetWorkersInline(bool value);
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
            } catch (...) { share->error = std::current_exception(); }
        },
        [arrived] { arrived.Complete(); });
    co_await arrived;
    if (share->error) std::rethrow_exception(share->error);
    if constexpr (!std::is_void_v<T>) co_return std::move(*share->result);
}

}  // namespace engine
