/*
 * Starts routines, and settles their records when they finish or are stopped. The promise and the
 * record point at each other while the routine lives; Finished and Stop both cut that link before
 * they end the record, which resumes whoever waits.
 */
#include "engine/async/Routine.h"

#include "engine/core/Log.h"
#include "engine/scene/Component.h"

namespace engine {

Routine::~Routine() {
    if (promise) promise->frame.destroy();
}

RoutineHandle Routine::Start(Component* host) && {
    auto record = std::make_shared<RoutineRecord>();
    // Ownership leaves the Routine here, or its destructor would destroy the running frame.
    RoutinePromise* const started = std::exchange(promise, nullptr);
    record->promise = started;
    started->record = record;
    started->host = host;
    if (host) host->routines.push_back(record);
    // The first stretch may already finish and free the promise, so `started` is not used
    // afterwards.
    started->Resume();
    return RoutineHandle(std::move(record));
}

void RoutinePromise::Finished() {
    // Moved out first, because the promise goes with its frame.
    const auto ended = std::move(record);
    ended->promise = nullptr;
    const std::exception_ptr error = std::exchange(thrown, nullptr);
    const std::string_view hostName = host ? host->GetType().name : "nobody";
    frame.destroy();
    if (error && ended->waiters.IsEmpty()) {
        try {
            std::rethrow_exception(error);
        } catch (const Cancelled&) {
        } catch (...) { Log::CurrentException("a routine of " + std::string(hostName)); }
    }
    ended->Observe();  // logged above, or handed to whoever waits
    ended->End(error);
}

void RoutineRecord::Stop() {
    if (!promise) return;
    // Cleared before the frame goes, so a Stop called from one of its destructors returns at once.
    RoutinePromise* const stopped = std::exchange(promise, nullptr);
    // Keeps this record alive until End has returned.
    const auto self = std::move(stopped->record);
    stopped->RemoveFrame();
    End(State::Done);  // whoever waits for it goes on
}

void RoutineHandle::Stop() {
    if (const auto kept = record) kept->Stop();
}

Routine::Nested Routine::operator co_await() && { return Nested(std::move(*this)); }
Routine::Nested::Nested(Routine routine) : EndingWait(std::make_shared<RoutineRecord>()), routine(std::move(routine)) {}

std::shared_ptr<RoutineRecord> Routine::Nested::StartOn(Component* host) {
    RoutineHandle handle = host ? host->StartRoutine(std::move(routine)) : std::move(routine).Start(nullptr);
    // Nothing starts on a host that went off meanwhile. Who waits was stopped with it, and ends at this wait.
    return handle.record ? handle.record : std::make_shared<RoutineRecord>();
}

}  // namespace engine
