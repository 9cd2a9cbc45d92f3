// Routines one after another on one component, built in one expression:
//
//     sequence = CoroutineSequence(*this).WaitForSeconds(2).Then([=] { Wake(); });
//     sequence.Start();
//
// Pausing and stopping take effect between steps. When it is over it has no steps left; build a new one.
#pragma once

#include "engine/async/Routine.h"
#include "engine/scene/Component.h"

namespace flumeway {

class CoroutineSequence {
public:
    explicit CoroutineSequence(engine::Component& host);
    CoroutineSequence(engine::Component& host, engine::Routine first);

    CoroutineSequence& Then(engine::Routine routine);
    CoroutineSequence& Then(std::function<void()> action);
    CoroutineSequence& Then(const CoroutineSequence& sequence);  // its steps as they are now
    CoroutineSequence& WaitForSeconds(float delay);
    CoroutineSequence& WaitUntil(std::function<bool()> predicate);
    CoroutineSequence& WaitForNextFrame();
    template <class Awaitable>
    CoroutineSequence& WaitForAsyncOperation(Awaitable operation) {
        return Add([operation] { return Await(operation); });
    }

    CoroutineSequence& Start();  // a warning, and nothing else, when the host is gone or inactive
    void Pause();
    void Continue();
    void Stop();
    bool IsActive() const;

private:
    using Step = std::function<engine::Routine()>;
    struct State;  // outlives this object while a step runs

    template <class Awaitable>
    static engine::Routine Await(Awaitable awaited) {
        co_await awaited;
    }
    static engine::Routine Do(std::function<void()> action);
    static engine::Routine RunSequence(std::shared_ptr<State> state);
    CoroutineSequence& Add(Step step);

    std::shared_ptr<State> state;
};

}  // namespace flumeway
