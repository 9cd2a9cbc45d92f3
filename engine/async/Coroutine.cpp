/*
 * Holds suspended waits by raw pointer in lists and clock heaps, and resumes their coroutines when
 * the matching pass runs. RunFrame gathers what is due into one list, sorts it by serial and hands
 * it to ResumeAll; physics steps and ends of frames run their own list as it stands. A wait must
 * leave its list or heap before its memory goes, which its destructor sees to through Leave.
 * Cancelling moves a wait to the cancelled list, so the throw comes in a later RunFrame. The same
 * scheduler chains the coroutines together and keeps the callbacks for ended objects.
 */
#include "engine/async/Coroutine.h"

#include "engine/async/Task.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/scene/Component.h"
#include "engine/scene/Loop.h"

#include <algorithm>
#include <unordered_map>

namespace engine {
namespace {

// Waits for a time, the next due one first. Each wait knows its place, so leaving costs little.
class ClockHeap {
public:
    bool IsEmpty() const { return heap.empty(); }
    Wait& Top() const { return *heap.front(); }
    void Push(Wait& wait) {
        heap.push_back(&wait);
        wait.place = heap.size() - 1;
        Rise(wait.place);
    }
    // Fills the hole with the last wait, which may come from another branch and so belong higher
    // or lower. With dues 1, 10, 2, 11, 12, 3, 4, removing the 11 puts the 4 beneath the 10, and
    // it has to rise.
    void Remove(Wait& wait) {
        const size_t place = wait.place;
        Wait* const last = heap.back();
        heap.pop_back();
        wait.clock = -1;
        // The removed wait was the last one: its place is now past the end, and there is no hole
        // to fill.
        if (last == &wait) return;
        Put(*last, place);
        Rise(place);
        Sink(last->place);
    }

private:
    static bool Earlier(const Wait& a, const Wait& b) { return a.due != b.due ? a.due < b.due : a.serial < b.serial; }
    void Put(Wait& wait, size_t place) {
        heap[place] = &wait;
        wait.place = place;
    }
    void Rise(size_t place) {
        Wait& wait = *heap[place];
        for (; place > 0 && Earlier(wait, *heap[(place - 1) / 2]); place = (place - 1) / 2)
            Put(*heap[(place - 1) / 2], place);
        Put(wait, place);
    }
    void Sink(size_t place) {
        Wait& wait = *heap[place];
        for (size_t child; (child = place * 2 + 1) < heap.size(); place = child) {
            // The earlier child moves up, or it would end below a later sibling.
            if (child + 1 < heap.size() && Earlier(*heap[child + 1], *heap[child])) ++child;
            if (!Earlier(*heap[child], wait)) break;
            Put(*heap[child], place);
        }
        Put(wait, place);
    }
    std::vector<Wait*> heap;
};

struct Follower {
    std::function<void()> then;
    // Empty means that the follower has no condition, which an expired pointer could not be told
    // from.
    std::optional<std::weak_ptr<void>> asLongAs;
};

struct Scheduler {
    WaitList frames, conditions, cancelled, steps, ends;
    ClockHeap clocks[Waits::ClockCount];
    uint64_t lastSerial = 0;
    CoroutineState* first = nullptr;  // every coroutine that there is
    std::unordered_map<ObjectId, std::vector<Follower>> followers;
};
Scheduler& The() {
    static auto* const scheduler = new Scheduler;  // coroutines may end as late as they like
    return *scheduler;
}

double Now(int clock) {
    return clock == Waits::Scaled ? Time::Now() : clock == Waits::Unscaled ? Time::UnscaledNow() : Time::RealNow();
}

}  // namespace

// Waits may outlive their list; without this their Leave would reach into freed memory.
WaitList::~WaitList() {
    for (Wait* wait : waits)
        if (wait) wait->list = nullptr;
}

void WaitList::Add(Wait& wait) {
    if (count == 0) waits.clear();
    Waits::Enter(wait, *this);
}

// Leaves a gap instead of closing up, so the places of the others and the index of a running
// ResumeAll stay right.
void WaitList::Remove(Wait& wait) {
    waits[wait.place] = nullptr;
    wait.list = nullptr;
    --count;
}

void WaitList::TakeAll(WaitList& from) {
    for (Wait* wait : from.waits) {
        if (!wait) continue;
        wait->list = this;
        wait->place = waits.size();
        waits.push_back(wait);
        ++count;
    }
    from.waits.clear();
    from.count = 0;
}

// The end is fixed first, so waits appended meanwhile are left alone. A gap can open at any step,
// because a resumed coroutine may destroy or cancel one that stands further on.
void WaitList::ResumeAll() {
    const size_t end = waits.size();
    for (size_t i = 0; i < end; ++i) {
        Wait* const wait = waits[i];
        if (!wait) continue;
        // A cancelled wait skips its condition: it has to resume in order to throw.
        if (wait->isReady && !wait->cancelled) {
            bool ready = false;
            try {
                // A condition that throws counts as not ready; it is logged and asked again in a
                // later frame.
                ready = wait->isReady(*wait);
            } catch (...) { Log::CurrentException("the condition of a wait"); }
            if (waits[i] != wait) continue;  // the condition itself ended the wait
            if (!ready) {
                Remove(*wait);
                The().conditions.Add(*wait);
                continue;
            }
        }
        // Leaves the list before resuming, since the coroutine may destroy the wait; it must not
        // be touched after Resume.
        Remove(*wait);
        wait->who->Resume();
    }
    if (count == 0) waits.clear();
}

void Wait::Leave() {
    if (list) list->Remove(*this);
    else if (clock >= 0) The().clocks[clock].Remove(*this);
}

void Waits::Enter(Wait& wait, WaitList& list) {
    // Only the first entry gives age and frame. A wait that moves from list to list keeps its turn
    // among the others.
    if (wait.serial == 0) {
        wait.serial = ++The().lastSerial;
        wait.frame = Loop::FrameNumber();
    }
    if (wait.who) wait.who->waiting = &wait;
    wait.list = &list;
    wait.place = list.waits.size();
    list.waits.push_back(&wait);
    ++list.count;
}

void Waits::EnterCancelled(Wait& wait) {
    wait.Leave();
    wait.cancelled = true;
    Enter(wait, The().cancelled);
}

void Waits::ForFrame(Wait& wait) { The().frames.Add(wait); }
void Waits::ForEndOfFrame(Wait& wait) { The().ends.Add(wait); }
void Waits::ForPhysicsStep(Wait& wait) { The().steps.Add(wait); }
void Waits::ForCondition(Wait& wait) { The().conditions.Add(wait); }
// The serial settles equal due times. Seconds(0.5) begun at scaled time 10 is due at 10.5, and is
// resumed by the first RunFrame that reads at least that.
void Waits::ForClock(Wait& wait, Clock clock, double seconds) {
    wait.serial = ++The().lastSerial;
    wait.frame = Loop::FrameNumber();
    wait.due = Now(clock) + seconds;
    wait.clock = clock;
    wait.who->waiting = &wait;
    The().clocks[clock].Push(wait);
}

void Waits::RunFrame() {
    Scheduler& scheduler = The();
    const int frame = Loop::FrameNumber();
    static WaitList due;  // keeps its memory
    due.TakeAll(scheduler.cancelled);
    due.TakeAll(scheduler.conditions);
    due.TakeAll(scheduler.frames);
    for (int clock = 0; clock < ClockCount; ++clock) {
        ClockHeap& heap = scheduler.clocks[clock];
        const double now = Now(clock);
        while (!heap.IsEmpty() && heap.Top().due <= now) {
            Wait& wait = heap.Top();
            // Must come before Enter, which overwrites the place by which the heap finds the wait.
            heap.Remove(wait);
            Enter(wait, due);
        }
    }
    // What began in this frame stays for the next one, but for conditions and cancellations.
    for (size_t i = 0; i < due.waits.size(); ++i) {
        Wait* const wait = due.waits[i];
        // A Seconds(0) begun in frame 7 ahead of this pass is due already; it moves to the frames
        // list and resumes in frame 8.
        if (!wait || wait->frame != frame || wait->cancelled || wait->isReady) continue;
        due.Remove(*wait);
        scheduler.frames.Add(*wait);
    }
    // The gaps go first, because the comparison reads through every pointer.
    std::erase(due.waits, nullptr);
    std::sort(due.waits.begin(), due.waits.end(), [](const Wait* a, const Wait* b) { return a->serial < b->serial; });
    // Sorting moved the waits, and Remove relies on their places.
    for (size_t i = 0; i < due.waits.size(); ++i) due.waits[i]->place = i;
    due.ResumeAll();
}

void Waits::RunPhysicsStep() {
    static WaitList due;
    // Taking the list leaves `steps` empty, so a coroutine that waits for a step again is resumed
    // by the next step and not by this one.
    due.TakeAll(The().steps);
    due.ResumeAll();
}

void Waits::RunEndOfFrame() {
    static WaitList due;
    due.TakeAll(The().ends);
    due.ResumeAll();
}

CoroutineState::CoroutineState() : next(The().first) {
    if (next) next->previous = this;
    The().first = this;
}

CoroutineState::~CoroutineState() {
    (previous ? previous->next : The().first) = next;
    if (next) next->previous = previous;
    // The token holds raw pointers and must forget this one.
    if (token) std::erase(token->coroutines, this);
    if (pinned) {
        --pinned->pins;
        --pinned->owner->pins;
    }
}

void CoroutineState::Pin(Component& component) {
    pinned = &component;
    ++component.pins;
    ++component.owner->pins;
}

// The first token wins; further ones are ignored. If it is cancelled already, Begin refuses to
// suspend and the wait throws at once.
void CoroutineState::Obey(const CancelToken& value) {
    if (!value.state || token) return;
    token = value.state;
    token->coroutines.push_back(this);
    cancelled = token->cancelled;
}

void CoroutineState::Resume() {
    waiting = nullptr;
    running = true;
    frame.resume();
    running = false;
    // Either branch may free the frame and this object with it, so nothing may follow.
    if (removed) frame.destroy();
    else if (frame.done()) Finished();
}

void CoroutineState::Cancel() {
    if (cancelled) return;
    cancelled = true;
    // Without a current wait the flag is enough: Begin reads it at the next one.
    if (waiting) Waits::EnterCancelled(*waiting);
}

void CoroutineState::RemoveFrame() {
    // A frame may be destroyed only while it is suspended; Resume acts on the mark once control is
    // back.
    if (running) removed = true;
    else frame.destroy();
}

void CoroutineState::DestroyAll() {
    while (CoroutineState* state = The().first) {
        if (state->running) {  // a restart from inside a coroutine: it ends at its next wait
            state->removed = true;
            The().first = state->next;
            if (state->next) state->next->previous = nullptr;
            state->next = state->previous = nullptr;
            continue;
        }
        state->frame.destroy();
    }
    The().followers.clear();
}

void CancelState::Cancel() {
    if (cancelled) return;
    cancelled = true;
    const auto tasks = std::exchange(coroutines, {});
    for (CoroutineState* task : tasks) {
        // This may drop a reference to the very state that is running, so callers hold one of
        // their own, as CancelSource does with its copy.
        task->token = nullptr;
        task->Cancel();
    }
    for (const auto& callback : std::exchange(callbacks, {})) {
        try {
            callback();
        } catch (...) { Log::CurrentException("a cancellation's callback"); }
    }
}

void CancelToken::OnCancel(std::function<void()> callback) const {
    if (!state) return;
    if (state->cancelled) callback();
    else state->callbacks.push_back(std::move(callback));
}

// The returned token keeps the state alive; the follower holds it only weakly.
CancelToken CancelToken::LifeOf(const Object& object) {
    CancelSource source;
    source.CancelWith(object);
    return source.Token();
}

void CancelSource::CancelWith(const Object& object) {
    if (!object.IsAlive()) return Cancel();
    WhenDestroyed(object, state, [weak = std::weak_ptr(state)] {
        if (const auto alive = weak.lock()) alive->Cancel();
    });
}
void CancelSource::CancelWith(const CancelToken& other) {
    other.OnCancel([weak = std::weak_ptr(state)] {
        if (const auto alive = weak.lock()) alive->Cancel();
    });
}

void WhenDestroyed(const Object& object, std::function<void()> then) {
    The().followers[object.Id()].push_back({std::move(then)});
}
void WhenDestroyed(const Object& object, std::weak_ptr<void> asLongAs, std::function<void()> then) {
    std::vector<Follower>& followers = The().followers[object.Id()];
    // Swept at each registration, so short-lived followers do not pile up on a long-lived object.
    std::erase_if(followers, [](const Follower& one) { return one.asLongAs && one.asLongAs->expired(); });
    followers.push_back({std::move(then), std::move(asLongAs)});
}

void RunFollowers(ObjectId ended) {
    auto& followers = The().followers;
    if (followers.empty()) return;
    // Taken out of the map before the calls, so a callback may register followers without
    // disturbing this loop.
    auto node = followers.extract(ended);
    if (node.empty()) return;
    for (const Follower& follower : node.mapped()) {
        try {
            follower.then();
        } catch (...) { Log::CurrentException("what follows an object's end"); }
    }
}

}  // namespace engine
