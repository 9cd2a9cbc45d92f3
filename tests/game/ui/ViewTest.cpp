// Views open and close, the manager's stack, popups, and the transitions.
#include "tests/support/ViewBench.h"

#include "engine/core/Time.h"
#include "engine/input/Screen.h"

using namespace flumeway;
using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct ViewTest : ViewBench {};

TEST_F(ViewTest, OpensAtOnceOrWithItsTransition) {
    TestView& plain = Make<TestView>("plain");
    plain.Open(true);
    EXPECT_THAT(Notes(), ElementsAre("plain opened"));
    EXPECT_EQ(plain.GetCanvasGroup()->alpha, 1);
    Wait(0.1f);
    EXPECT_TRUE(plain.Owner().IsActive()) << "its first frame hides only what nobody has opened";

    TestView& fading = Make<TestView>("fading", 1);
    fading.Open(true);
    EXPECT_EQ(fading.GetCanvasGroup()->alpha, 0);
    Wait(0.5f);
    EXPECT_NEAR(fading.GetCanvasGroup()->alpha, 0.5f, 0.05f);
    EXPECT_THAT(Notes(), IsEmpty());
    fading.Close(true);
    Wait(2);
    EXPECT_THAT(Notes(), ElementsAre("fading closed")) << "closed while it opened: it never was open";
    EXPECT_FALSE(fading.Owner().IsActive());
    fading.Open(true);
    Wait(1.5f);
    fading.Close(true);
    fading.Open(true);
    Wait(1.5f);
    EXPECT_THAT(Notes(), ElementsAre("fading opened", "fading opened"))
        << "opened while it closed: it never was closed";

    fading.Close(true);
    Destroy(&fading.Owner());
    fading.Open(true);
    Wait(2);
    EXPECT_THAT(Notes(), IsEmpty()) << "a destroyed one does nothing";
}

TEST_F(ViewTest, OnlyPlainViewsThatStandInASceneHideThemselves) {
    TestView& view = Make<TestView>("view");
    TestScreen& screen = Make<TestScreen>("screen");
    view.Owner().SetActive(true);
    screen.Owner().SetActive(true);
    Wait(0.1f);
    EXPECT_FALSE(view.Owner().IsActive());
    EXPECT_TRUE(screen.Owner().IsActive());
}

struct StackTest : ViewBench {
    void SetUp() override {
        ViewBench::SetUp();
        for (const char* const name : {"A", "B", "C", "D"}) screens.push_back(&Make<TestScreen>(name));
        manager->OnScreenOpened.Add([this](Ref<UIScreen> screen) { Note("+" + screen->Owner().Name()); });
        manager->OnScreenClosed.Add([this](Ref<UIScreen> screen) {
            const bool isSlow = static_cast<TestScreen*>(screen.Get())->wasClosedWithTransition;
            Note("-" + screen->Owner().Name() + (isSlow ? "" : " at once"));
        });
    }
    TestScreen* Of(char name) { return screens[size_t(name - 'A')]; }
    // Stacks the named ones; the last is on top.
    void Stack(std::string_view names) {
        manager->Clean();
        for (const char name : names) manager->OpenInFrontAndDismiss(Of(name));
        Notes();
    }
    // What the manager told, and then the stack from the top.
    std::string After(const std::function<void()>& call) {
        notes.clear();
        call();
        std::string text;
        for (const std::string& note : notes)
            if (note[0] == '+' || note[0] == '-') text += note + ", ";
        text += "top ";
        while (manager->CurrentScreen()) {
            text += manager->CurrentScreen()->Owner().Name();
            manager->CloseCurrent(false);
        }
        return text;
    }
    std::vector<TestScreen*> screens;
};

TEST_F(StackTest, KeepsItsOrder) {
    const struct {
        const char* stack;
        std::function<void()> call;
        const char* expected;
    } cases[] = {
        {"", [&] { manager->OpenScreen(Of('A')); }, "+A, top A"},
        {"A", [&] { manager->OpenScreen(Of('A')); }, "top A"},
        {"A", [&] { manager->OpenScreen(Of('B')); }, "-A, +B, top B"},
        {"AB", [&] { manager->OpenScreen(Of('A')); }, "-B, +A, top A"},
        {"ABC", [&] { manager->OpenScreen(Of('A')); }, "-C, -B at once, +A, top A"},
        {"AB", [&] { manager->Back(); }, "-B, +A, top A"},
        {"A", [&] { manager->Back(); }, "top A"},
        {"A", [&] { manager->CloseCurrent(true); }, "-A, top "},
        {"ABC", [&] { manager->CloseScreenInstant(Of('B')); }, "-B at once, top CA"},
        {"AB", [&] { manager->CloseScreenInstant(Of('B')); }, "top BA"},
        {"ABC", [&] { manager->ShowBehindCurrent(Of('A')); }, "+A, top CAB"},
        {"AB", [&] { manager->ShowBehindCurrent(Of('B')); }, "top BA"},
        {"AB", [&] { manager->OpenInFrontAndDismiss(Of('C'), Of('A')); }, "-A at once, +C, top CB"},
        {"ABC", [&] { manager->Clean(); }, "-C at once, -B at once, -A at once, top "},
        {"AB", [&] { Destroy(&Of('B')->Owner()), manager->OpenScreen(Of('C')); }, "+C, top CA"},
    };
    for (const auto& one : cases) {
        Stack(one.stack);
        EXPECT_EQ(After(one.call), one.expected) << "on " << one.stack;
    }
}

TEST_F(StackTest, DismissesWhatWasInFrontOnceTheNextIsOpen) {
    Stack("A");
    Of('B')->transition = Transition<UIFadeTransition>(1);
    int dismissed = 0;
    manager->OpenInFrontAndDismiss(Of('B'), Of('A'), [&] { ++dismissed; });
    EXPECT_TRUE(Of('A')->Owner().IsActive());
    Wait(1.5f);
    EXPECT_TRUE(!Of('A')->Owner().IsActive() && dismissed == 1);
    manager->OpenInFrontAndDismiss(Of('B'), nullptr, [&] { ++dismissed; });
    EXPECT_EQ(dismissed, 1) << "already there, and nothing to dismiss";
}

TEST_F(ViewTest, OnePopupIsOpenAtATime) {
    TestPopup &first = Make<TestPopup>("first", 0.5f), &second = Make<TestPopup>("second");
    manager->OnPopupOpened.Add([this](Ref<UIPopup> popup) { Note("+" + popup->Owner().Name()); });
    manager->OnPopupClosed.Add([this](Ref<UIPopup> popup) { Note("-" + popup->Owner().Name()); });
    first.SetShowCallback([this](UIPopup&) { Note("shown"); });
    manager->OpenPopup(Ref<UIPopup>(&first));
    Wait(1);
    EXPECT_THAT(Notes(), ElementsAre("+first", "first opened", "shown"));
    second.Close();
    EXPECT_THAT(Notes(), IsEmpty()) << "it is not the current one";
    manager->OpenPopup(Ref<UIPopup>(&second));
    EXPECT_THAT(Notes(), ElementsAre("-first", "second opened", "+second"));
    second.StartRoutine(second.CloseDelayedCoroutine(1));
    Wait(2);
    EXPECT_THAT(Notes(), ElementsAre("first closed", "second closed", "-second"));
    manager->OpenPopup(Ref<UIPopup>(&first));
    manager->ClearCurrentPopup(Ref<UIPopup>(&first));
    Wait(1);
    EXPECT_THAT(Notes(), ElementsAre("+first", "first opened")) << "the callback was for one opening";
    EXPECT_FALSE(manager->CurrentPopup());
}

TEST_F(ViewTest, TransitionsMoveAndEnd) {
    EXPECT_EQ(UISlideTransition::CalculateDirection(2, 5), Vector3(1, 0, 0));
    EXPECT_EQ(UISlideTransition::CalculateDirection(5, 2), Vector3(-1, 0, 0));
    EXPECT_EQ(UISlideTransition::CalculateDirection(3, 3), Vector3());
    TestScreen &left = Make<TestScreen>("left"), &right = Make<TestScreen>("right");
    left.transition = right.transition = Transition<UISlideTransition>(1);
    const Vector3 anchor = manager->Owner().Position();
    const auto tabs = std::make_shared<UISlideTransitionParams>(0, 1);
    left.Open(false);
    left.Close(true, tabs);
    right.Open(true, tabs);
    EXPECT_NEAR(right.Owner().Position().x, anchor.x + float(Screen::Width()), 0.5f);
    Wait(0.5f);
    EXPECT_TRUE(left.Owner().Position().x < anchor.x && right.Owner().Position().x > anchor.x);
    Wait(1);
    EXPECT_NEAR(right.Owner().Position().x, anchor.x, 0.5f);

    // Comes, stays and leaves, each at its time.
    TestView& toast = Make<TestView>("toast");
    auto* const side = Transition<UISidePopUpTransition>(1);
    side->StartDelay = 1;
    side->ShowDuration = 2;
    toast.transition = side;
    RectTransform& in = RectTransform::Create("in", &manager->Owner());
    RectTransform& out = RectTransform::Create("out", &manager->Owner());
    in.Owner().SetPosition({100, 0, 0});
    out.Owner().SetPosition({500, 0, 0});
    Notes();
    toast.Open(true, std::make_shared<UISidePopUpTransitionParams>(&in, &out));
    const auto x = [&] { return toast.Owner().Position().x; };
    Wait(0.9f);
    EXPECT_NEAR(x(), 500, 1);
    Wait(1.5f);
    EXPECT_NEAR(x(), 100, 1);
    Wait(1.4f);
    EXPECT_THAT(Notes(), IsEmpty());
    Wait(1.5f);
    EXPECT_NEAR(x(), 500, 1);
    EXPECT_THAT(Notes(), ElementsAre("toast opened"));

    LogCapture log;
    toast.Close(true);
    EXPECT_THAT(Notes(), ElementsAre("toast closed")) << "without its parameters it changes at once";
    EXPECT_TRUE(log.Has("Wrong transition params passed to UISidePopUpTransition"));
}

TEST_F(ViewTest, DropsFromTheTopAsFastInSlowMotion) {
    TestView& banner = Make<TestView>("banner");
    auto* const top = Transition<UITopPopUpTransition>(1);
    top->StartDelay = 0;
    banner.transition = top;
    RectTransform& in = RectTransform::Create("in", &manager->Owner());
    RectTransform& out = RectTransform::Create("out", &manager->Owner());
    in.Owner().SetPosition({0, 100, 0});
    out.Owner().SetPosition({0, 900, 0});
    const TimeFactor slow(0.5f);
    banner.Open(true, std::make_shared<UITopPopUpTransitionParams>(&in, &out, 1.0f, [this] { Note("left"); }));
    Wait(1.1f);
    EXPECT_NEAR(banner.Owner().Position().y, 100, 1);
    Wait(1.8f);
    EXPECT_NEAR(banner.Owner().Position().y, 100, 1) << "it stays for a second of the game";
    Wait(1.3f);
    EXPECT_THAT(Notes(), ElementsAre("left", "banner opened"));
}

}  // namespace
