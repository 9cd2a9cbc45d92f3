#include "game/foundation/motion/CoroutineSequence.h"

#include "engine/core/Log.h"

namespace flumeway {

using namespace engine;

struct CoroutineSequence::State {
    Ref<Component> host;
    std::vector<Step> steps;
    bool isActive = false, isPaused = false;

    void Stop() {
        host = nullptr;
        isActive = isPaused = false;
        steps.clear();
    }
};

CoroutineSequence::CoroutineSequence(Component& host) : state(std::make_shared<State>()) { state->host = &host; }
CoroutineSequence::CoroutineSequence(Component& host, Routine first) : CoroutineSequence(host) {
    Then(std::move(first));
}

CoroutineSequence& CoroutineSequence::Add(Step step) {
    state->steps.push_back(std::move(step));
    return *this;
}
CoroutineSequence& CoroutineSequence::Then(Routine routine) {
    return Add([kept = std::make_shared<Routine>(std::move(routine))] { return std::move(*kept); });
}
CoroutineSequence& CoroutineSequence::Then(std::function<void()> action) {
    return Add([action] { return Do(action); });
}
CoroutineSequence& CoroutineSequence::Then(const CoroutineSequence& sequence) {
    const std::vector<Step> steps = sequence.state->steps;
    state->steps.insert(state->steps.end(), steps.begin(), steps.end());
    return *this;
}
CoroutineSequence& CoroutineSequence::WaitForSeconds(float delay) {
    return Add([delay] { return Await(Seconds(double(delay))); });
}
CoroutineSequence& CoroutineSequence::WaitUntil(std::function<bool()> predicate) {
    return Add([predicate] { return Await(Until(predicate)); });
}
CoroutineSequence& CoroutineSequence::WaitForNextFrame() {
    return Add([] { return Await(NextFrame()); });
}

CoroutineSequence& CoroutineSequence::Start() {
    if (!state->host) {
        Log::Warning("A sequence cannot start: its host component is missing");
    } else if (!state->host->Owner().IsActiveInTree()) {
        Log::Warning("A sequence cannot start: its host {0} is inactive", state->host->Owner().Name());
    } else {
        state->isActive = true;
        state->host->StartRoutine(RunSequence(state));
    }
    return *this;
}

Routine CoroutineSequence::Do(std::function<void()> action) {
    if (action) action();
    co_return;
}

Routine CoroutineSequence::RunSequence(std::shared_ptr<State> state) {
    for (size_t i = 0; i < state->steps.size(); ++i) {
        if (!state->isActive) co_return;
        while (state->isPaused) co_await NextFrame();
        if (i >= state->steps.size()) break;  // stopped while it was paused
        const Step step = state->steps[i];
        co_await step();
    }
    state->Stop();
}

void CoroutineSequence::Pause() { state->isPaused = true; }
void CoroutineSequence::Continue() { state->isPaused = false; }
void CoroutineSequence::Stop() { state->Stop(); }
bool CoroutineSequence::IsActive() const { return state->isActive; }

}  // namespace flumeway
