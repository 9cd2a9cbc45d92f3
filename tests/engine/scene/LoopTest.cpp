// The order of a frame, lives and ends of objects, and everything that waits.
#include "engine/async/Tween.h"
#include "engine/core/Random.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SmoothMotion.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;
using testing::ElementsAreArray;

namespace {

std::vector<std::string> seen;
void See(std::string what) { seen.push_back(std::move(what)); }

class Seer : public Component {
    COMPONENT_TYPE(Seer, Component)
public:
    std::string label;
    Ref<Seer> friendly;
    std::vector<Ref<SceneObject>> others;
    std::function<void(const std::string&)> during;

    void Note(const char* hook) {
        See(label + "." + hook);
        if (during) during(hook);
    }
    Routine Wait(std::string what, int kind) {
        if (kind == 0) co_await NextFrame();
        if (kind == 1) co_await NextPhysicsStep();
        if (kind == 2) co_await Seconds(0);
        if (kind == 3) co_await EndOfFrame();
        if (kind == 4) co_await Until([] { return true; });
        See(what);
    }
    Routine Every(std::string what) {
        for (;;) {
            co_await NextFrame();
            See(what);
        }
    }

protected:
    void OnCreate() override { Note("create"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void OnPhysicsStep() override { Note("step"); }
    void OnFrame() override { Note("frame"); }
    void OnLateFrame() override { Note("late"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }
};
FIELDS(Seer, label, friendly, others)

class EarlySeer : public Seer {
    COMPONENT_TYPE(EarlySeer, Seer)
public:
    static constexpr int ExecutionOrder = -10;
};
FIELDS(EarlySeer)

class Quiet : public Component {
    COMPONENT_TYPE(Quiet, Component)
};
FIELDS(Quiet)

class FocusSeer : public Component {
    COMPONENT_TYPE(FocusSeer, Component)
protected:
    void OnApplicationFocus(bool focused) override { See(focused ? "gained" : "lost"); }
};
FIELDS(FocusSeer)

struct LoopTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Time::UseManualClock(0);
        seen.clear();
    }
    void TearDown() override { Loop::Restart(); }

    template <class T = Seer>
    static T& Make(std::string label, SceneObject* parent = nullptr) {
        SceneObject& object = SceneObject::CreateInactive(label, parent);
        T& seer = object.AddComponent<T>();
        seer.label = std::move(label);
        object.SetActive(true);
        return seer;
    }
};

TEST_F(LoopTest, WhatLiesOverTheGameHasItsFocus) {
    SceneObject::Create("seer").AddComponent<FocusSeer>();
    Loop::NotifyFocus(false);
    Loop::NotifyFocus(true);
    Loop::NotifyCover(true);
    Loop::NotifyFocus(false);  // the player looks elsewhere meanwhile
    Loop::NotifyFocus(true);
    EXPECT_FALSE(Loop::HasFocus());
    Loop::NotifyCover(false);
    EXPECT_THAT(seen, ElementsAre("lost", "gained", "lost", "gained"));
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
    Loop::RunFrame(0.001f);
    EXPECT_THAT(
        seen, ElementsAre("a.create", "a.enable", "b.create", "b.enable", "early.create", "early.enable", "input",
                          "arrivals", "sync", "early.start", "a.start", "b.start", "early.frame", "a.frame", "b.frame",
                          "animation", "early.late", "a.late", "b.late", "picture", "ended"));

    seen.clear();
    first.StartRoutine(first.Wait("after end of frame", 3));
    first.StartRoutine(first.Wait("after zero seconds", 2));
    first.StartRoutine(first.Wait("after a step", 1));
    first.StartRoutine(first.Wait("after a frame", 0));
    first.StartRoutine(first.Wait("after a condition", 4));
    Tween(0.0f, 1.0f, 9, [](float) { See("tween"); }).Start();
    Tween(0.0f, 1.0f, 9, [](float) { See("physics tween"); }).Clock(TweenClock::Physics).Start();
    PostToMainThread([] { See("main thread's queue"); });
    bool begun = false;
    first.during = [&](const std::string& hook) {
        if (hook != "step" || std::exchange(begun, true)) return;
        first.StartRoutine(first.Wait("begun in the step's hooks", 1));
        first.StartRoutine(first.Wait("a frame from the step's hooks", 0));
    };
    Loop::RunFrame(0.04f);
    EXPECT_THAT(seen, ElementsAreArray({"input",
                                        "main thread's queue",
                                        "arrivals",
                                        "sync",  //
                                        "early.step",
                                        "a.step",
                                        "b.step",
                                        "triggers",
                                        "after a step",  //
                                        "begun in the step's hooks",
                                        "physics tween",  //
                                        "early.step",
                                        "a.step",
                                        "b.step",
                                        "triggers",
                                        "physics tween",  //
                                        "early.frame",
                                        "a.frame",
                                        "b.frame",  //
                                        "after zero seconds",
                                        "after a frame",
                                        "after a condition",
                                        "tween",
                                        "animation",  //
                                        "early.late",
                                        "a.late",
                                        "b.late",
                                        "picture",
                                        "after end of frame",
                                        "ended"}));
    seen.clear();
    first.during = nullptr;
    Loop::RunFrame(0);
    EXPECT_THAT(seen, testing::Contains("a frame from the step's hooks"))
        << "waits for a frame never end in their own frame";
}

TEST_F(LoopTest, StepsFollowTheScaledClock) {
    Seer& seer = Make("s");
    const auto steps = [&](float seconds) {
        seen.clear();
        Loop::RunFrame(seconds);
        return std::count(seen.begin(), seen.end(), "s.step");
    };
    EXPECT_EQ(steps(0.1f), 5);
    {
        const TimeFactor pause(0);
        EXPECT_EQ(steps(0.1f), 0);
    }
    {
        const TimeFactor slow(0.5f, true);
        EXPECT_FLOAT_EQ(Time::FixedStep(), 0.01f);
        EXPECT_EQ(steps(0.1f), 5) << "slow motion keeps as many steps in a real second";
    }
    EXPECT_FLOAT_EQ(Time::Scale(), 1);
    float inside = 0;
    seer.during = [&](const std::string& hook) {
        if (hook == "step") inside = Time::Delta();
    };
    steps(0.1f);
    EXPECT_FLOAT_EQ(inside, 0.02f);
    EXPECT_LE(steps(100), 17) << "a long frame is capped";
}

TEST_F(LoopTest, HooksMayEndTheirOwnObject) {
    for (const char* const when : {"create", "enable", "start", "step", "frame", "late", "disable", "destroy"}) {
        for (const bool destroy : {true, false}) {
            SceneObject& object = SceneObject::CreateInactive("x");
            Seer& seer = object.AddComponent<Seer>();
            Ref<SceneObject> ref = &object;
            bool done = false;
            seer.during = [&object, &done, when, destroy](const std::string& hook) {
                if (hook != when || std::exchange(done, true)) return;
                if (destroy) Destroy(&object);
                else object.SetActive(false);
                object.SetActive(true);
            };
            object.SetActive(true);
            Loop::RunFrames(2, 0.02f);
            if (ref) Destroy(ref);
            EXPECT_FALSE(ref);
            Loop::RunFrame(0.02f);
        }
    }
}

TEST_F(LoopTest, WhatFollowsAnObjectsEndIsForgottenOnceItIsOver) {
    SceneObject& object = SceneObject::Create("lasting");
    const auto held = std::make_shared<int>(0), running = std::make_shared<int>(0);
    WhenDestroyed(object, [held] { ++*held; });
    WhenDestroyed(object, running, [held] { ++*held; });
    for (int i = 0; i < 100; ++i) WhenDestroyed(object, std::make_shared<int>(), [held] {});
    EXPECT_LE(held.use_count(), 4);
    Destroy(&object);
    EXPECT_EQ(*held, 2);
}

TEST_F(LoopTest, DestroysParentsFirstAndReadsNoneAtOnce) {
    Seer& parent = Make("p");
    Seer& child = Make("c", &parent.Owner());
    Ref<Seer> childRef = &child;
    const Ref<Seer>::Key key = childRef.GetKey();
    bool aliveInHook = false, cancelled = false, completed = false;
    child.during = [&](const std::string& hook) {
        if (hook == "destroy") aliveInHook = childRef && Ref<Seer>(&parent);
    };
    const TweenHandle tween =
        Tween(1).Link(child).OnCancel([&] { cancelled = true; }).OnComplete([&] { completed = true; }).Start();
    RoutineHandle routine = child.StartRoutine(child.Every("never"));
    seen.clear();
    Destroy(&parent.Owner());
    Destroy(&parent.Owner());
    EXPECT_THAT(seen, ElementsAre("p.disable", "c.disable", "p.destroy", "c.destroy"));
    EXPECT_TRUE(aliveInHook);
    EXPECT_TRUE(cancelled && !completed && !tween.IsActive() && !routine.IsRunning());
    EXPECT_TRUE(childRef == nullptr && childRef == Ref<Seer>());
    EXPECT_TRUE(childRef.GetKey() == key && !key.IsAlive()) << "dead keys are still found";
    EXPECT_THROW(childRef->label.clear(), NoneReference);
    EXPECT_FALSE(Scenes::FindComponent<Seer>(true));
}

TEST_F(LoopTest, InactiveObjectsAreCreatedAtTheirFirstActivation) {
    SceneObject& object = SceneObject::CreateInactive("o");
    Seer& seer = object.AddComponent<Seer>();
    seer.label = "o";
    Loop::RunFrame(0.02f);
    EXPECT_THAT(seen, ElementsAre());
    seer.SetEnabled(false);
    object.SetActive(true);
    EXPECT_THAT(seen, ElementsAre("o.create"));
    seer.SetEnabled(true);
    object.SetActive(false);
    EXPECT_THAT(seen, ElementsAre("o.create", "o.enable", "o.disable"));
    Destroy(&object);
    EXPECT_EQ(seen.back(), "o.destroy");
}

TEST_F(LoopTest, CopiesPointIntoThemselves) {
    SceneObject& outside = SceneObject::Create("outside");
    SceneObject& origin = SceneObject::CreateTemplate("Rider");
    Seer& top = origin.AddComponent<Seer>();
    top.label = "top";
    SceneObject& arm = SceneObject::Create("arm", &origin);
    Seer& below = arm.AddComponent<Seer>();
    below.label = "below";
    below.friendly = &top;
    top.friendly = &below;
    top.others = {&arm, &outside};
    arm.SetLocalPosition({1, 2, 3});
    EXPECT_THAT(seen, ElementsAre()) << "a template sleeps";
    for (const SceneObject* const source : std::vector<const SceneObject*>{&origin, &Copy(origin)}) {
        SceneObject& copy = Copy(*source, Vector3(5, 0, 0), Quaternion::Identity());
        EXPECT_EQ(copy.Name(), source->Name() + "(Clone)");
        const Ref<Seer> made = copy.GetComponent<Seer>();
        ASSERT_TRUE(made && made->friendly);
        EXPECT_TRUE(&made->friendly->Owner() == copy.Child(0).Get() && made->friendly->friendly == made);
        EXPECT_TRUE(made->others[0] == copy.Child(0) && made->others[1] == Ref(&outside));
        EXPECT_EQ(copy.Child(0)->Position(), Vector3(6, 2, 3));
    }
}

TEST_F(LoopTest, TreesKeepPlaceAndActivity) {
    SceneObject& parent = SceneObject::Create("parent");
    parent.SetPlace({10, 0, 0}, Quaternion::Euler(0, 90, 0));
    parent.SetLocalScale({2, 2, 2});
    Seer& seer = Make("s");
    SceneObject& object = seer.Owner();
    object.SetPosition({1, 1, 1});
    object.SetParent(&parent);
    EXPECT_TRUE(NearlyEqual(object.Position(), Vector3(1, 1, 1)));
    EXPECT_TRUE(NearlyEqual(object.WorldScale(), Vector3::One()));
    object.ClearMoved();
    parent.SetPosition({0, 0, 0});
    EXPECT_TRUE(object.HasMoved());
    EXPECT_TRUE(NearlyEqual(object.Position(), Vector3(-9, 1, 1)));
    seen.clear();
    parent.SetActive(false);
    object.SetParent(nullptr, false);
    EXPECT_THAT(seen, ElementsAre("s.disable", "s.enable"));
    parent.SetParent(&object);
    object.SetParent(&parent);
    EXPECT_FALSE(object.Parent()) << "no object stands below itself";
    EXPECT_TRUE(object.Find("parent") && !object.Find("parent/x"));
}

TEST_F(LoopTest, ObjectsAreFoundByNameWhereTheyAreActive) {
    SceneObject& root = SceneObject::Create("root");
    SceneObject& closed = SceneObject::CreateInactive("closed", &root);
    SceneObject::Create("button", &closed);
    SceneObject& open = SceneObject::Create("open", &root);
    SceneObject& button = SceneObject::Create("button", &open);
    EXPECT_TRUE(Scenes::FindObject("button") == Ref(&button));
    EXPECT_TRUE(Scenes::FindObject("root/open/button") == Ref(&button));
    EXPECT_FALSE(Scenes::FindObject("root/closed/button"));
}

TEST_F(LoopTest, EventsKeepTheListOfTheirRaise) {
    Event<int> event;
    Seer& seer = Make("s");
    int calls = 0;
    EventToken self, late;
    self = event.Add([&](int) {
        ++calls;
        event.Remove(self);
        late = event.Add([&](int) { calls += 100; });
    });
    event.Add([&](int) { calls += 10; });
    event.AddOwned(&seer, [&](int) { calls += 1000; });
    event.Raise(1);
    EXPECT_EQ(calls, 1011);
    Destroy(&seer.Owner());
    event.Raise(1);
    EXPECT_EQ(calls, 1011 + 110);
    struct Listener {
        int heard = 0;
        void Hear(int value) { heard += value; }
    } listener;
    event.Remove(&listener, &Listener::Hear);
    event.Add(&listener, &Listener::Hear);
    event.Remove(&listener, &Listener::Hear);
    event.Add(&listener, &Listener::Hear);
    const LogCapture log;
    event.Add([](int) { throw std::runtime_error("broken handler"); });
    event.Add(&listener, &Listener::Hear);
    event.Raise(1);
    EXPECT_EQ(listener.heard, 2);
    EXPECT_TRUE(log.Has("broken handler"));
    EXPECT_THROW(event.RaiseThrough(1), std::runtime_error);
}

class Listener : public Component {
    COMPONENT_TYPE(Listener, Component)
public:
    Event<int>* event = nullptr;
    void Hear(int value) { See(Owner().Name() + " " + std::to_string(value)); }
    void HearAlways() { event->Add(this, &Listener::Hear); }
    void HearNoMore() { event->Remove(this, &Listener::Hear); }

protected:
    void OnEnable() override {
        Listen(*event, &Listener::Hear);
        Listen(*event, [this](int value) { Hear(value * 10); });
    }
    void OnDisable() override { event->Raise(0); }
};
FIELDS(Listener)

TEST_F(LoopTest, WhatAComponentListensToEndsWithItsNextDisabling) {
    auto event = std::make_unique<Event<int>>();
    const auto make = [&](const char* name) -> Listener& {
        SceneObject& object = SceneObject::CreateInactive(name);
        Listener& listener = object.AddComponent<Listener>();
        listener.event = event.get();
        object.SetActive(true);
        return listener;
    };
    Listener &a = make("a"), &b = make("b");
    event->Raise(1);
    a.SetEnabled(false);  // its own OnDisable is over before it hears
    a.SetEnabled(true);   // and joins behind the others
    event->Raise(2);
    EXPECT_THAT(seen, ElementsAre("a 1", "a 10", "b 1", "b 10", "b 0", "b 0", "b 2", "b 20", "a 2", "a 20"));

    a.HearAlways();
    const EventToken disabling = event->Add([&](int value) {
        if (value == 3) b.Owner().SetActive(false);
    });
    b.SetEnabled(false);
    b.SetEnabled(true);  // behind the handler that disables it
    seen.clear();
    event->Raise(3);  // a raise keeps its list, one that begins inside it doesn't
    EXPECT_THAT(seen, ElementsAre("a 3", "a 30", "a 3", "a 0", "a 0", "a 0", "b 3", "b 30"));

    seen.clear();
    event->Remove(disabling);
    a.Owner().SetActive(false);
    event->Raise(4);
    a.HearNoMore();  // takes what still serves, not what is over
    event->Raise(5);
    EXPECT_THAT(seen, ElementsAre("a 0", "a 4"));

    b.Owner().SetActive(true);
    Destroy(&b.Owner());
    EXPECT_EQ(event->Count(), 0);
    a.Owner().SetActive(true);
    for (int i = 0; i < 100; ++i) make("c").Owner().SetActive(false);
    seen.clear();
    event->Raise(6);
    EXPECT_THAT(seen, ElementsAre("a 6", "a 60"));
    Event<int> other;
    a.event = &other;
    event = nullptr;
    a.Owner().SetActive(false);  // nothing to take leave from
}

TEST_F(LoopTest, ExceptionsEndOnlyTheirHook) {
    const LogCapture log;
    Seer& seer = Make("bad");
    Make("good");
    seer.during = [](const std::string& hook) {
        if (hook == "frame") throw std::runtime_error("oops");
    };
    struct Thrower {
        static Routine Throw() {
            co_await NextFrame();
            throw std::runtime_error("routine oops");
        }
        static Task<> Fail() {
            co_await NextFrame();
            throw std::runtime_error("task oops");
        }
    };
    seer.StartRoutine(Thrower::Throw());
    Thrower::Fail();
    Loop::RunFrames(2);
    EXPECT_EQ(std::count(seen.begin(), seen.end(), "good.frame"), 2);
    EXPECT_TRUE(log.Has("oops (in Seer.OnFrame of 'bad')"));
    EXPECT_TRUE(log.Has("routine oops") && log.Has("task oops"));
}

Task<int> Answer(int value) {
    co_await Seconds(0.1);
    co_return value;
}
Task<> Ask(Task<int> task, std::string name, CancelToken) {
    try {
        const int value = co_await task;
        See(name + std::to_string(value));
    } catch (const Cancelled&) {
        See(name + " cancelled");
        throw;
    }
}

TEST_F(LoopTest, TasksServeManyAndCancelQuietly) {
    const LogCapture log;
    const Task<int> answer = Answer(7);
    CancelSource source;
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
    doomed.Cancel();
    Loop::RunFrame(0.02f);
    EXPECT_THAT(seen, ElementsAre("d cancelled", "e cancelled"));
    EXPECT_EQ(log.Lines().size(), 0u);

    struct Races {
        static Task<> Run() {
            const int first = co_await First(AsTask(Seconds(5)), AsTask(Seconds(0.1)));
            See("first " + std::to_string(first));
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
    struct Cleaner {
        ~Cleaner() { See("cleaned"); }
    };
    Routine StopsItself() {
        const Cleaner cleaner;
        co_await NextFrame();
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

TEST_F(LoopTest, RoutinesEndWithTheirHostButMayFinishTheirStretch) {
    SceneObject& object = SceneObject::Create("host");
    Host& host = object.AddComponent<Host>();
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
    host.Survives();
    Loop::RunFrames(2);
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

TEST_F(LoopTest, TweensWriteOnlyWhatTheyShould) {
    std::vector<float> written;
    const auto write = [&](float value) { written.push_back(value); };
    int completed = 0, cancelled = 0;
    const auto count = [&](Tween tween) {
        return tween.OnComplete([&] { ++completed; }).OnCancel([&] { ++cancelled; }).Start();
    };

    const TweenHandle delayed = count(Tween(0.0f, 10.0f, 0.1f, write).Delay(0.05f));
    Loop::RunFrames(2, 0.025f);
    EXPECT_THAT(written, ElementsAre());
    Loop::RunFor(0.2f, 0.05f);
    EXPECT_FLOAT_EQ(written.back(), 10);
    EXPECT_EQ(completed, 1);
    delayed.Cancel();
    EXPECT_EQ(cancelled, 0);

    const TweenHandle stopped = count(Tween(0.0f, 1.0f, 1, write));
    Loop::RunFrames(3, 0.1f);
    const float left = written.back();
    stopped.Cancel();
    Loop::RunFrame(0.1f);
    EXPECT_EQ(written.back(), left);
    EXPECT_EQ(cancelled, 1);

    count(Tween(0.0f, 1.0f, 1, write)).Complete();
    EXPECT_EQ(written.back(), 1);
    EXPECT_EQ(completed, 2);

    float value = 3;
    const auto get = [&] { return value; };
    const auto set = [&](float next) { value = next; };
    std::string order;
    Sequence()
        .Append(Tween::To(get, 5.0f, 0.1f, set))
        .Call([&] { order += "a"; })
        .Interval(0.1f)
        .Append(Tween::To(get, 0.0f, 0.1f, set).OnComplete([&] { order += "b"; }))
        .Join(Tween(0.03f).OnComplete([&] { order += "c"; }))
        .OnComplete([&] { order += "d"; })
        .Start();
    Loop::RunFrames(3, 0.05f);
    EXPECT_FLOAT_EQ(value, 5);
    value = 8;
    Loop::RunFrames(3, 0.05f);
    EXPECT_FLOAT_EQ(value, 4) << "a step reads its start when it begins";
    Loop::RunFrames(3, 0.05f);
    EXPECT_FLOAT_EQ(value, 0);
    EXPECT_EQ(order, "acbd");

    written.clear();
    Tween(0.0f, 1.0f, 0.1f, write).Loops(2, LoopType::Yoyo).Start();
    Loop::RunFrames(6, 0.05f);
    EXPECT_THAT(written, testing::Pointwise(testing::FloatNear(1e-4f), std::vector<float>{0, 0.5f, 1, 0.5f, 0}));
}

TEST_F(LoopTest, WhoAwaitsATweenGoesOnHoweverItEnds) {
    struct Waiter {
        static Task<> For(TweenHandle tween, const char* name) {
            co_await tween;
            See(name);
        }
    };
    const TweenHandle cancelled = Tween(9).Start();
    Waiter::For(cancelled, "cancelled");
    Waiter::For(Tween(0.1f).Start(), "completed");
    Waiter::For({}, "none");
    EXPECT_THAT(seen, ElementsAre("none"));
    Loop::RunFor(0.5f);
    cancelled.Cancel();
    Loop::RunFrame(0.02f);
    EXPECT_THAT(seen, ElementsAre("none", "completed", "cancelled"));
}

TEST_F(LoopTest, UnscaledThingsGoOnDuringAPause) {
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

class Runner : public Component {
    COMPONENT_TYPE(Runner, Component)
public:
    std::vector<float> shown;
    float inFrame = 0;

protected:
    void OnPhysicsStep() override { Owner().SetPosition(Owner().Position() + Vector3::Forward()); }
    void OnFrame() override { inFrame = Owner().Position().z; }
    void OnLateFrame() override { shown.push_back(Owner().Position().z); }
};
FIELDS(Runner)

TEST_F(LoopTest, MotionInStepsIsShownEvenly) {
    SceneObject& object = SceneObject::Create("Runner");
    const Runner& runner = object.AddComponent<Runner>();
    object.AddComponent<SmoothMotion>();
    SmoothMotion::SetShown(true);
    Loop::RunFrames(30, 1.0f / 60);
    for (size_t i = 4; i < runner.shown.size(); ++i)
        EXPECT_NEAR(runner.shown[i] - runner.shown[i - 1], 50.0f / 60, 1e-3f) << i;
    EXPECT_EQ(runner.inFrame, Round(runner.inFrame)) << "the game sees the steps alone";
    EXPECT_EQ(object.Position().z, runner.inFrame);
    object.SetPosition({0, 0, 1000});
    Loop::RunFrame(0.001f);
    EXPECT_EQ(runner.shown.back(), 1000) << "what was put somewhere is shown there";
}

TEST_F(LoopTest, WhatIsShownAsideIsFoundInItsPlace) {
    SceneObject& object = SceneObject::Create("Sitter");
    SmoothMotion& motion = object.AddComponent<SmoothMotion>();
    SmoothMotion::SetShown(true);
    Vector3 drawn;
    Loop::Picture().Add([&] { drawn = object.Position(); });
    motion.aside = {0, 0, 2};
    Loop::RunFrames(3, 1.0f / 60);
    EXPECT_EQ(drawn, Vector3(0, 0, 2));
    EXPECT_EQ(object.Position(), Vector3());

    const Quaternion turned = Quaternion::Euler(0, 90, 0);
    Loop::Picture().Add([&] { object.SetRotation(turned); });
    Loop::RunFrame(1.0f / 60);
    EXPECT_EQ(object.Position(), Vector3()) << "who turns it where it is drawn doesn't leave it there";
    EXPECT_EQ(object.Rotation(), turned);
}

TEST_F(LoopTest, TheLastStepOfASequenceCompletesHoweverItsTimesRound) {
    int completed = 0;
    for (int tenths = 1; tenths <= 20; ++tenths)
        Sequence().Interval(float(tenths) / 10).Append(Tween(0.35f).OnComplete([&] { ++completed; })).Start();
    Loop::RunFrames(150);
    EXPECT_EQ(completed, 20);
}

TEST_F(LoopTest, StaticsAndChanceStartAnew) {
    static Static<int> counter{3};
    *counter = 9;
    Random::Seed(5);
    const Random::State state = Random::GetState();
    const int drawn = Random::Range(0, 1000000);
    Random::SetState(state);
    EXPECT_EQ(Random::Range(0, 1000000), drawn);
    EXPECT_EQ(Random::Range(4, 4), 4);
    Loop::Restart();
    EXPECT_EQ(*counter, 3);
}

TEST_F(LoopTest, HooksThatAreNotOverriddenCostNothing) {
    EXPECT_EQ(TypeOf<Quiet>().hooks, 0u);
    EXPECT_TRUE(TypeOf<EarlySeer>().Has(Hook::Frame) && TypeOf<EarlySeer>().executionOrder == -10);
    EXPECT_EQ(TypeOf<EarlySeer>().name, "EarlySeer");
    EXPECT_TRUE(Type::Find("Quiet") == &TypeOf<Quiet>());
}

}  // namespace
