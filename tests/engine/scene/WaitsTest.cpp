// Tasks and routines: what they wait for, and what ends them.
#include "engine/async/Tween.h"
#include "tests/engine/scene/Seer.h"

namespace {

using WaitsTest = SeerTest;

Task<int> Answer(int value) {
    co_await Seconds(0.1);
    co_return value;
}
// The body never reads the token, yet cancelling its source ends the wait with Cancelled, as b
// shows below.
Task<> Ask(Task<int> task, std::string name, CancelToken) {
    try {
        const int value = co_await task;
        See(name + std::to_string(value));
    } catch (const Cancelled&) {
        See(name + " cancelled");
        // Passing Cancelled on makes the task itself end as cancelled, which WasCancelled reports.
        // Swallowing it here would let the coroutine return normally.
        throw;
    }
}

TEST_F(WaitsTest, TasksServeManyAndCancelQuietly) {
    const LogCapture log;
    const Task<int> answer = Answer(7);
    CancelSource source;
    // Three tasks wait for the same answer. Cancelling b's token ends only b's wait: answer runs
    // on and still serves a and c.
    const Task<> a = Ask(answer, "a", {}), b = Ask(answer, "b", source.Token()), c = Ask(answer, "c", {});
    Loop::RunFrame(0.02f);
    source.Cancel();
    EXPECT_THAT(seen, ElementsAre()) << "a cancelled wait resumes in the next wait pass";
    Loop::RunFrame(0.02f);
    EXPECT_THAT(seen, ElementsAre("b cancelled"));
    EXPECT_TRUE(b.WasCancelled());
    Loop::RunFor(0.2f);
    EXPECT_THAT(seen, ElementsAre("b cancelled", "a7", "c7"));
    const int frame = Loop::FrameNumber();
    const Task<> later = Ask(answer, "later", {});
    EXPECT_TRUE(later.Succeeded() && Loop::FrameNumber() == frame) << "a finished task costs no frame";

    seen.clear();
    const Task<int> doomed = Answer(1);
    const Task<> d = Ask(doomed, "d", {}), e = Ask(doomed, "e", {});
    // Here the awaited task is cancelled instead of a waiter, so both waiters see Cancelled
    // although their own tokens are empty.
    doomed.Cancel();
    Loop::RunFrame(0.02f);
    EXPECT_THAT(seen, ElementsAre("d cancelled", "e cancelled"));
    EXPECT_EQ(log.Lines().size(), 0u);

    struct Races {
        static Task<> Run() {
            // First yields the index of the winner: 0.1 s beats 5 s, and that task stands second,
            // so the value is 1.
            const int first = co_await First(AsTask(Seconds(5)), AsTask(Seconds(0.1)));
            See("first " + std::to_string(first));
            // Outcome turns the exception that Broken throws into a state. A bare co_await would
            // throw it here and the lines below would not run.
            const Ending::State how = co_await Outcome(All(AsTask(NextFrame()), Broken()));
            See(how == Ending::State::Failed ? "failed" : "fine");
            const int worked = co_await OnWorker([] { return 6 * 7; });
            See(std::to_string(worked));
        }
        static Task<> Broken() {
            co_await NextFrame();
            throw std::runtime_error("known");
        }
    };
    seen.clear();
    SetWorkersInline(true);
    Races::Run();
    Loop::RunFor(0.3f);
    EXPECT_THAT(seen, ElementsAre("first 1", "failed", "42"));
}

class Host : public Component {
    COMPONENT_TYPE(Host, Component)
public:
    RoutineHandle own;
    // Lives in the coroutine's frame, so its destructor logs the moment at which the routine's
    // locals are destroyed.
    struct Cleaner {
        ~Cleaner() { See("cleaned"); }
    };
    Routine StopsItself() {
        const Cleaner cleaner;
        co_await NextFrame();
        // Stopping from within takes effect at the next co_await: "still running" is logged, then
        // the frame goes and Cleaner logs.
        own.Stop();
        See("still running");
        co_await NextFrame();
        See("never");
    }
    Routine HidesItself() {
        co_await NextFrame();
        Owner().SetActive(false);
        See("hidden");
        co_await NextFrame();
        See("never");
    }
    Routine Outer() {
        co_await Inner();
        See("outer goes on");
    }
    Routine Inner() {
        co_await Seconds(0.05);
        See("inner over");
    }
    Task<> Survives() {
        co_await NextFrame();
        See(IsAlive() ? "alive" : "gone");
    }
};
FIELDS(Host)

TEST_F(WaitsTest, RoutinesEndWithTheirHostButMayFinishTheirStretch) {
    SceneObject& object = SceneObject::Create("host");
    Host& host = object.AddComponent<Host>();
    // The routine reads own only after its first NextFrame, by which time this assignment is done.
    host.own = host.StartRoutine(host.StopsItself());
    Loop::RunFrames(3);
    EXPECT_THAT(seen, ElementsAre("still running", "cleaned"));

    seen.clear();
    RoutineHandle outer = host.StartRoutine(host.Outer());
    host.SetEnabled(false);
    Loop::RunFor(0.1f);
    EXPECT_THAT(seen, ElementsAre("inner over", "outer goes on")) << "only the object's activity counts";
    EXPECT_FALSE(outer.IsRunning());

    seen.clear();
    host.StartRoutine(host.HidesItself());
    // A Task, unlike the routine above, goes on while the object is inactive, so "alive" is logged
    // after "hidden".
    host.Survives();
    Loop::RunFrames(2);
    // Switching the object on again doesn't revive the routine that its inactivity ended, or
    // "never" would show up.
    object.SetActive(true);
    Loop::RunFrames(2);
    EXPECT_THAT(seen, ElementsAre("hidden", "alive"));

    seen.clear();
    host.Survives();
    Destroy(&object);
    EXPECT_FALSE(host.StartRoutine(host.Inner()).IsRunning());
    Loop::RunFrames(2);
    EXPECT_THAT(seen, ElementsAre("gone")) << "a coroutine keeps its component's memory";
}

TEST_F(WaitsTest, UnscaledThingsGoOnDuringAPause) {
    // Scaled time stands still while this lives, so the scaled tween stays at 0 and Waiter hangs
    // in its second wait.
    const TimeFactor pause(0);
    float scaled = 0, unscaled = 0;
    Tween(0.0f, 1.0f, 0.1f, [&](float v) { scaled = v; }).Start();
    Tween(0.0f, 1.0f, 0.1f, [&](float v) { unscaled = v; }).Unscaled().Start();
    struct Waiter {
        static Task<> Both() {
            co_await UnscaledSeconds(0.1);
            See("unscaled");
            co_await Seconds(0.1);
            See("scaled");
        }
    };
    Waiter::Both();
    Loop::RunFor(0.5f);
    EXPECT_EQ(scaled, 0);
    EXPECT_EQ(unscaled, 1);
    EXPECT_THAT(seen, ElementsAre("unscaled"));
}

}  // namespace
