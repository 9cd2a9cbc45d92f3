// The cover closes, does the work, waits and opens, whatever happens meanwhile.
#include "tests/support/ViewBench.h"

#include "engine/core/Time.h"
#include "game/foundation/interface/CircularTransition.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/transitions/UILoadingTransition.h"

using namespace flumeway;
using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct LoadingViewTest : ViewBench {
    void SetUp() override {
        ViewBench::SetUp();
        Time::UseManualClock(0);
        manager->Owner().AddComponent<PopupManager>();
        SceneObject& object = SceneObject::CreateInactive("Cover", &manager->Owner());
        object.AddComponent<RectTransform>();
        object.AddComponent<CanvasGroup>();
        SceneObject& image = SceneObject::Create("Wipe", &object);
        image.AddComponent<RectTransform>();
        image.AddComponent<Image>();
        cover = &object.AddComponent<LoadingView>();
        cover->_transition = wipe = &image.AddComponent<CircularTransition>();
        wipe->Value = 1;
        cover->transition = Transition<UILoadingTransition>(0.5f);
        object.SetActive(true);
    }
    void Show(const std::string& name, std::function<bool()> isFinished = nullptr, bool inTransition = true) {
        LoadingView::Show([this, name] { Note(name); }, std::move(isFinished), inTransition, true, name);
    }
    bool IsGone() const { return !cover->Owner().IsActive() && wipe->Value == 1; }
    Ref<LoadingView> cover;
    Ref<CircularTransition> wipe;
};

TEST_F(LoadingViewTest, CoversUntilTheWorkIsDoneAlsoWhileTheGameStandsStill) {
    const TimeFactor pause(0);
    bool isFinished = false;
    Show("work", [&] { return isFinished; });
    Wait(0.4f);
    EXPECT_THAT(Notes(), IsEmpty());
    EXPECT_FALSE(cover->IsCovering());
    Wait(0.2f);
    EXPECT_THAT(Notes(), ElementsAre("work"));
    Wait(2);
    EXPECT_TRUE(cover->IsCovering() && wipe->Value == 0);
    isFinished = true;
    Wait(0.06f);
    EXPECT_TRUE(!cover->IsCovering() && wipe->Value == 0) << "a tenth of a second before it opens";
    Wait(0.7f);
    EXPECT_TRUE(IsGone());

    Show("no condition", nullptr, false);
    Wait(0.05f);
    EXPECT_THAT(Notes(), ElementsAre("no condition"));
    Wait(0.7f);
    EXPECT_TRUE(IsGone());
}

TEST_F(LoadingViewTest, ManyCallsShareOneCover) {
    bool second = false;
    Show("first", [] { return true; });
    Wait(0.2f);
    Show("second", [&] { return second; });
    Wait(3);
    EXPECT_THAT(Notes(), ElementsAre("first", "second"));
    EXPECT_TRUE(cover->IsCovering()) << "the last condition holds";

    // While it covers: it stays closed, and the end of the earlier wait no longer opens it.
    bool third = false;
    Show("third", [&] { return third; });
    second = true;
    for (int frame = 0; frame < 60; ++frame) {
        Loop::RunFrames(1);
        ASSERT_EQ(wipe->Value, 0);
    }
    EXPECT_THAT(Notes(), ElementsAre("third"));

    // While it opens: it closes again from where it stands.
    third = true;
    Wait(0.4f);
    const float open = wipe->Value;
    ASSERT_TRUE(open > 0 && open < 1);
    Show("fourth");
    Loop::RunFrames(2);
    EXPECT_LE(wipe->Value, open);
    Wait(2);
    EXPECT_THAT(Notes(), ElementsAre("fourth"));
    EXPECT_TRUE(IsGone());

    // Work that asks for more itself.
    LoadingView::Show([this] { Show("inner"); }, nullptr, true, true, "outer");
    Wait(2);
    EXPECT_THAT(Notes(), ElementsAre("inner"));
    EXPECT_TRUE(IsGone());
}

TEST_F(LoadingViewTest, OpensAfterEveryFailure) {
    LogCapture log;
    LoadingView::Show([] { throw std::runtime_error("work failed"); }, [] { return false; }, true, true, "a");
    Wait(2);
    EXPECT_TRUE(IsGone() && log.Has("work failed"));
    Show("b", []() -> bool { throw std::runtime_error("question failed"); });
    Wait(2);
    EXPECT_TRUE(IsGone() && log.Has("question failed"));

    // Thirty seconds in front of the player; a long absence counts half a second.
    Show("c", [] { return false; });
    Wait(1);
    Loop::NotifyFocus(false);
    Loop::RunFor(300, 1);
    Loop::NotifyFocus(true);
    Loop::RunFrame(200);
    Wait(25);
    EXPECT_TRUE(cover->IsCovering());
    Wait(10);
    EXPECT_TRUE(IsGone());
    EXPECT_TRUE(log.Has("LoadingView timed out after 30s waiting for load condition (context=c)"));
}

}  // namespace
