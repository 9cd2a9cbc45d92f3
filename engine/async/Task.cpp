/*
 * Settles endings, combines tasks, and passes work between the main thread and a few workers. A
 * job goes into a locked queue, a worker runs it, and its `arrived` callback joins the arrivals,
 * which RunArrivals calls later. Coroutines are thus resumed by whoever runs the arrivals, not by
 * the worker.
 */
#include "engine/async/Task.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace engine {

Ending::~Ending() {
    if (error && !observed) Log::Exception(error, "a task that nobody awaited");
}

void Ending::Rethrow() const {
    if (state == State::Cancelled) throw Cancelled{};
    if (error) std::rethrow_exception(error);
}

// The state is set before anybody resumes, since waiters read it through Rethrow. The caller must
// hold a reference, as the waiters may drop theirs.
void Ending::End(State how, std::exception_ptr with) {
    state = how;
    error = std::move(with);
    waiters.ResumeAll();
}

// A cancellation is stored without its exception, so the destructor has nothing to report.
void Ending::End(std::exception_ptr thrown) {
    if (!thrown) return End(State::Done);
    try {
        std::rethrow_exception(thrown);
    } catch (const Cancelled&) { End(State::Cancelled); } catch (...) {
        End(State::Failed, std::move(thrown));
    }
}

// Goes on after a failure, so it is over only when all are. The first failure is first by place:
// if task 1 fails before task 0 does, task 0's is thrown.
Task<void> All(std::vector<Task<void>> tasks) {
    std::exception_ptr firstFailure;
    for (size_t i = 0; i < tasks.size(); ++i) {
        try {
            co_await tasks[i];
        } catch (...) {
            if (!firstFailure) firstFailure = std::current_exception();
        }
    }
    if (firstFailure) std::rethrow_exception(firstFailure);
}

static Task<void> Report(Task<void> task, int place, Completion<int> first) {
    co_await Outcome(task);
    first.Complete(place);
}

// Reports run inline for tasks that are over already, so among those the lowest place wins.
Task<int> First(std::vector<Task<void>> tasks) {
    Completion<int> first;
    for (size_t i = 0; i < tasks.size(); ++i) Report(tasks[i], int(i), first);
    const int place = co_await first;
    co_return place;
}

namespace {

struct Queues {
    std::mutex lock;
    std::condition_variable wake;
    std::vector<std::function<void()>> arrivals;
    struct Job {
        std::function<void()> work, arrived;
    };
    std::deque<Job> jobs;
    std::vector<std::thread> threads;
    // Jobs queued or being worked on, not threads.
    int running = 0;
    bool stopping = false;
};
Queues& TheQueues() {
    static auto* const queues = new Queues;
    return *queues;
}
Static<bool> workersInline{false};

void Guarded(const std::function<void()>& work, std::string_view origin) {
    try {
        work();
    } catch (...) { Log::CurrentException(origin); }
}

void Work() {
    Queues& queues = TheQueues();
    std::unique_lock guard(queues.lock);
    for (;;) {
        queues.wake.wait(guard, [&] { return queues.stopping || !queues.jobs.empty(); });
        // Looks at the queue and not at `stopping`, so queued jobs are still done before a worker
        // leaves.
        if (queues.jobs.empty()) return;
        Queues::Job job = std::move(queues.jobs.front());
        queues.jobs.pop_front();
        // Unlocked during the job, so that others can post and take work meanwhile.
        guard.unlock();
        Guarded(job.work, "a worker");
        guard.lock();
        queues.arrivals.push_back(std::move(job.arrived));
        --queues.running;
        queues.wake.notify_all();
    }
}

}  // namespace

void PostToMainThread(std::function<void()> work) {
    const std::lock_guard guard(TheQueues().lock);
    TheQueues().arrivals.push_back(std::move(work));
}

Completion<> NextArrivals() {
    Completion<> next;
    PostToMainThread([next] { next.Complete(); });
    return next;
}

void RunArrivals() {
    std::vector<std::function<void()>> batch;
    {
        const std::lock_guard guard(TheQueues().lock);
        // Swapped out so that work runs without the lock and may post again; what it posts waits
        // for the next call.
        batch.swap(TheQueues().arrivals);
    }
    for (const auto& work : batch) Guarded(work, "the main thread's queue");
}

void RunOnWorker(std::function<void()> work, std::function<void()> arrived) {
    if (*workersInline) {
        PostToMainThread([work = std::move(work), arrived = std::move(arrived)] {
            Guarded(work, "a worker");
            arrived();
        });
        return;
    }
    Queues& queues = TheQueues();
    const std::lock_guard guard(queues.lock);
    queues.stopping = false;
    queues.jobs.push_back({std::move(work), std::move(arrived)});
    ++queues.running;
    // One core is left free, within 1 to 4 threads: 8 cores give 4, 4 give 3, 1 gives 1. An
    // unknown count of 0 wraps round to a huge number and gives 4.
    const size_t most = std::max(1u, std::min(4u, std::thread::hardware_concurrency() - 1));
    if (queues.threads.size() < most && queues.threads.size() < size_t(queues.running))
        queues.threads.emplace_back(Work);
    queues.wake.notify_one();
}

void SetWorkersInline(bool value) { workersInline = value; }

void FinishWorkers() {
    Queues& queues = TheQueues();
    std::vector<std::thread> threads;
    {
        std::unique_lock guard(queues.lock);
        queues.stopping = true;
        queues.wake.notify_all();
        threads.swap(queues.threads);
    }
    // Joined without the lock, which the workers need to finish.
    for (std::thread& thread : threads) thread.join();
}

void DropArrivals() {
    // Must come first, or a worker could still add an arrival after the clearing.
    FinishWorkers();
    const std::lock_guard guard(TheQueues().lock);
    TheQueues().arrivals.clear();
}

}  // namespace engine
