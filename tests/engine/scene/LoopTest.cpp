// The order of a frame, its steps and clocks, and what ends a hook.
#include "engine/async/Tween.h"
#include "engine/core/Random.h"
#include "engine/core/Static.h"
#include "tests/engine/scene/Seer.h"

namespace {

using LoopTest = SeerTest;

class FocusSeer : public Component {
    COMPONENT_TYPE(FocusSeer, Component)
protected:
    void OnApplicationFocus(bool focused) override { See(focused ? "gained" : "lost"); }
};
FIELDS(FocusSeer)

class Quiet : public Component {
    COMPONENT_TYPE(Quiet, Component)
};
FIELDS(Quiet)

std::string AllSeen() {
    std::string all;
    // One string shows a long order in a readable way, and lets a test look for a run of
    // neighbours with HasSubstr.
    for (const std::string& one : seen) all += (all.empty() ? "" : ", ") + one;
    return all;
}

TEST_F(LoopTest, RunsAFrameInItsOneOrder) {
    Loop::Input().Add([] { See("input"); });
    Loop::Arrivals().Add([] { See("arrivals"); });
    Loop::Sync().Add([] { See("sync"); });
    Loop::Triggers().Add([] { See("triggers"); });
    Loop::Animation().Add([] { See("animation"); });
    Loop::Picture().Add([] { See("picture"); });
    Loop::Ended().Add([] { See("ended"); });
    Seer& first = Make("a");
    Make("b");
    Make<EarlySeer>("early");
    // Shorter than a step of 0.02 s, so no step hooks or triggers are noted. The early seer was
    // made last, yet comes first in each hook the frame runs; its create and enable came at once,
    // on activation.
    Loop::RunFrame(0.001f);
    EXPECT_THAT(
        seen, ElementsAre("a.create", "a.enable", "b.create", "b.enable", "early.create", "early.enable", "input",
                          "arrivals", "sync", "early.start", "a.start", "b.start", "early.frame", "a.frame", "b.frame",
                          "animation", "early.late", "a.late", "b.late", "picture", "ended"));

    seen.clear();
    // Started in another order than they end in: the wait for the frame's end is begun first and
    // is over last.
    first.StartRoutine(first.Wait(Seer::For::EndOfFrame, "after end of frame"));
    first.StartRoutine(first.Wait(Seer::For::ZeroSeconds, "after zero seconds"));
    first.StartRoutine(first.Wait(Seer::For::Step, "after a step"));
    first.StartRoutine(first.Wait(Seer::For::Frame, "after a frame"));
    first.StartRoutine(first.Wait(Seer::For::Condition, "after a condition"));
    // Nine seconds long, so that neither tween ends while the test runs and each is noted whenever
    // its clock advances.
    Tween(0.0f, 1.0f, 9, [](float) { See("tween"); }).Start();
    Tween(0.0f, 1.0f, 9, [](float) { See("physics tween"); }).Clock(TweenClock::Physics).Start();
    PostToMainThread([] { See("main thread's queue"); });
    bool begun = false;
    first.during = [&](const std::string& hook) {
        // The step hook comes twice in the next frame, and begun lets only its first call start
        // the two routines.
        if (hook != "step" || std::exchange(begun, true)) return;
        first.StartRoutine(first.Wait(Seer::For::Step, "begun in the step's hooks"));
        first.StartRoutine(first.Wait(Seer::For::Frame, "a frame from the step's hooks"));
    };
    // With the 0.001 s left from before, 0.04 s makes two steps. Both waits for a step end in the
    // first one, even the one begun in its hooks, while the physics tween is noted in both.
    Loop::RunFrame(0.04f);
    EXPECT_EQ(AllSeen(),
              "input, main thread's queue, arrivals, sync, "
              "early.step, a.step, b.step, triggers, after a step, "
              "begun in the step's hooks, physics tween, "
              "early.step, a.step, b.step, triggers, physics tween, "
              "early.frame, a.frame, b.frame, "
              "after zero seconds, after a frame, after a condition, tween, animation, "
              "early.late, a.late, b.late, picture, after end of frame, ended");
    seen.clear();
    first.during = nullptr;
    // A frame of no length runs no step, but still ends waits for a frame.
    Loop::RunFrame(0);
    EXPECT_THAT(seen, testing::Contains("a frame from the step's hooks"))
        << "waits for a frame never end in their own frame";

    seen.clear();
    // The tween completes after the frame hooks, so the new object comes too late for those. It
    // must still get its start before the late hooks of the same frame, and then its own late hook
    // behind the others.
    Tween(0.0f, 1.0f, 0.005f, [](float) {}).OnComplete([] { Make("new"); }).Start();
    Loop::RunFrames(2, 0.01f);
    EXPECT_THAT(AllSeen(), testing::HasSubstr("new.start, early.late, a.late, b.late, new.late, picture"));
}

TEST_F(LoopTest, StepsFollowTheScaledClock) {
    Seer& seer = Make("s");
    // Counts the step hooks of one frame. The list is cleared first, so counts of earlier frames
    // don't add up.
    const auto steps = [&](float seconds) {
        seen.clear();
        Loop::RunFrame(seconds);
        return std::count(seen.begin(), seen.end(), "s.step");
    };
    // 0.1 s at 0.02 s a step.
    EXPECT_EQ(steps(0.1f), 5);
    {
        // Holds until the end of its block; at factor 0 the scaled clock stands still and no step
        // falls due.
        const TimeFactor pause(0);
        EXPECT_EQ(steps(0.1f), 0);
    }
    {
        // The second argument has the step shrink along with the time: 0.1 s becomes 0.05 s, and
        // at 0.01 s a step that is again 5.
        const TimeFactor slow(0.5f, true);
        EXPECT_FLOAT_EQ(Time::FixedStep(), 0.01f);
        EXPECT_EQ(steps(0.1f), 5) << "slow motion keeps as many steps in a real second";
    }
    EXPECT_FLOAT_EQ(Time::Scale(), 1);
    float inside = 0;
    seer.during = [&](const std::string& hook) {
        // Inside a step the delta is the step's 0.02 s, not the 0.1 s of the frame around it.
        if (hook == "step") inside = Time::Delta();
    };
    steps(0.1f);
    EXPECT_FLOAT_EQ(inside, 0.02f);
    // Uncapped, 100 s would be 5000 steps.
    EXPECT_LE(steps(100), 17) << "a long frame is capped";
}

TEST_F(LoopTest, WhatLiesOverTheGameHasItsFocus) {
    SceneObject::Create("seer").AddComponent<FocusSeer>();
    Loop::NotifyFocus(false);
    Loop::NotifyFocus(true);
    // A cover takes the focus just as a loss does. While it lies there, the window's own loss and
    // return reach no component; taking it away gives the second "gained".
    Loop::NotifyCover(true);
    Loop::NotifyFocus(false);  // the player looks elsewhere meanwhile
    Loop::NotifyFocus(true);
    EXPECT_FALSE(Loop::HasFocus());
    Loop::NotifyCover(false);
    EXPECT_THAT(seen, ElementsAre("lost", "gained", "lost", "gained"));
}

TEST_F(LoopTest, ExceptionsEndOnlyTheirHook) {
    const LogCapture log;
    Seer& seer = Make("bad");
    Make("good");
    // The note is written before this runs, and "good" comes after "bad" in the frame, so its two
    // notes show that the throw stopped neither that frame nor the next.
    seer.during = [](const std::string& hook) {
        if (hook == "frame") throw std::runtime_error("oops");
    };
    struct Thrower {
        static Routine Throw() {
            // Waits first, so that the exception is thrown while the loop resumes the routine and
            // not inside StartRoutine.
            co_await NextFrame();
            throw std::runtime_error("routine oops");
        }
        static Task<> Fail() {
            co_await NextFrame();
            throw std::runtime_error("task oops");
        }
    };
    seer.StartRoutine(Thrower::Throw());
    // Nobody keeps or awaits this task, so the log is the place where its exception must turn up.
    Thrower::Fail();
    Loop::RunFrames(2);
    EXPECT_EQ(std::count(seen.begin(), seen.end(), "good.frame"), 2);
    EXPECT_TRUE(log.Has("oops (in Seer.OnFrame of 'bad')"));
    EXPECT_TRUE(log.Has("routine oops") && log.Has("task oops"));
}

TEST_F(LoopTest, HooksThatAreNotOverriddenCostNothing) {
    // Quiet overrides no hook, so its mask is empty. EarlySeer overrides none itself either, but
    // has those it inherits from Seer.
    EXPECT_EQ(TypeOf<Quiet>().hooks, 0u);
    EXPECT_TRUE(TypeOf<EarlySeer>().Has(Hook::Frame) && TypeOf<EarlySeer>().executionOrder == -10);
    EXPECT_EQ(TypeOf<EarlySeer>().name, "EarlySeer");
    EXPECT_TRUE(Type::Find("Quiet") == &TypeOf<Quiet>());
}

TEST_F(LoopTest, StaticsAndChanceStartAnew) {
    static Static<int> counter{3};
    *counter = 9;
    Random::Seed(5);
    // Taken before the draw, so putting it back makes the next draw the same number.
    const Random::State state = Random::GetState();
    const int drawn = Random::Range(0, 1000000);
    Random::SetState(state);
    EXPECT_EQ(Random::Range(0, 1000000), drawn);
    // An empty range gives its lower bound.
    EXPECT_EQ(Random::Range(4, 4), 4);
    Loop::Restart();
    // The restart puts back the initial 3 over the 9 written above.
    EXPECT_EQ(*counter, 3);
}

}  // namespace
