#include "tests/support/ViewBench.h"

#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/input/Haptics.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/interface/ScrollView.h"
#include "engine/interface/Selectable.h"
#include "game/presentation/audio/AudioManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/ui/IUIAnimation.h"
#include "game/ui/UIButtonView.h"

using namespace flumeway;
using namespace engine;

namespace {

class Bobbing : public Component, public IUIAnimation {
    COMPONENT_TYPE(Bobbing, Component)
public:
    int plays = 0, stops = 0;
    void Play() override { ++plays; }
    void Stop() override { ++stops; }
};
FIELDS(Bobbing)

struct ButtonViewTest : ViewBench {
    void SetUp() override {
        ViewBench::SetUp();
        Time::UseManualClock(0);
        Screen::Set(1080, 1920);
        Assets::Mount("content");
        Assets::Mount("build/content");
        SceneObject& sounds = Copy(*Assets::Template("sounds/Sounds"));
        SceneObject::Create("game").AddComponent<GameManager>()._hapticManager = sounds.GetComponent<HapticManager>();
        manager->Owner().AddComponent<EventSystem>();
        button = &MakeButton(manager->Owner());
        Loop::RunFrames(2);
    }
    static Button& MakeButton(SceneObject& parent) {
        RectTransform& place = RectTransform::Create("button", &parent);
        place.SetSizeDelta({200, 200});
        place.Owner().AddComponent<Image>();
        Button& made = place.Owner().AddComponent<Button>();
        place.Owner().AddComponent<UIButtonView>().Settings = Assets::Get<UIButtonViewSettings>("ui/widgets/press");
        return made;
    }
    // Sounds and vibrations since the last question.
    std::pair<int, int> Heard() {
        const std::pair<int, int> now(log.Count("menu/buttonClick"), Haptics::PlayedCount());
        const std::pair<int, int> before = std::exchange(last, now);
        return {now.first - before.first, now.second - before.second};
    }
    float Scale() const { return button->Owner().LocalScale().x; }
    static void Press(Vector2 place) { Input::Press(place), Loop::RunFrames(1); }
    static void Release() { Input::Release(), Loop::RunFrames(1); }
    void TearDown() override {
        Log::SetLevel(LogLevel::Info);
        ViewBench::TearDown();
    }

    const LogCapture log;
    std::pair<int, int> last{0, Haptics::PlayedCount()};
    Ref<Button> button;
    const Vector2 middle{540, 960};
    const std::pair<int, int> once{1, 1}, never{0, 0};
};

TEST_F(ButtonViewTest, EachClickIsSeenHeardAndFelt) {
    Log::SetLevel(LogLevel::Debug);
    Bobbing& bobbing = button->Owner().AddComponent<Bobbing>();
    for (int i = 0; i < 2; ++i) {  // twice in place
        Press(middle);
        Wait(0.2f);
        EXPECT_FLOAT_EQ(Scale(), 0.9f);
        EXPECT_EQ(Heard(), never) << "not before the release";
        Release();
        EXPECT_EQ(Heard(), once);
        Wait(0.15f);
        EXPECT_NEAR(Scale(), 1.1f, 0.02f);
        Wait(0.2f);
        EXPECT_FLOAT_EQ(Scale(), 1);
        EXPECT_EQ(bobbing.plays, i + 1);
    }
    Press(middle);
    Input::Move({10, 10});
    Release();
    Wait(0.4f);
    EXPECT_EQ(Heard(), never) << "released elsewhere";
    EXPECT_FLOAT_EQ(Scale(), 1);

    Press(middle);
    Button& cover = MakeButton(manager->Owner());
    Release();
    EXPECT_EQ(Heard(), never) << "something has opened over a finger that rests";
    Destroy(&cover.Owner());

    Press(middle);
    Wait(0.2f);
    button->Owner().SetActive(false);  // the page closes under the finger
    Release();
    button->Owner().SetActive(true);
    EXPECT_FLOAT_EQ(Scale(), 1);
    Press(middle), Release();
    EXPECT_EQ(Heard(), once);
    button->GetComponent<UIButtonView>()->SetEnabled(false);
    button->Owner().SetLocalScale({});
    Wait(0.4f);
    EXPECT_EQ(Scale(), 0) << "what is hidden while it springs back stays so";
}

TEST_F(ButtonViewTest, OneThatAppearsOutOfNothingStaysWhenItIsPressed) {
    button->Owner().SetActive(false);
    button = &MakeButton(manager->Owner());
    button->Owner().SetLocalScale({});
    Loop::RunFrames(2);
    button->Owner().SetLocalScale(Vector3::One());
    Press(middle), Release();
    Wait(0.4f);
    EXPECT_FLOAT_EQ(Scale(), 1);
}

TEST_F(ButtonViewTest, LockedOnesShakeTheirLock) {
    Log::SetLevel(LogLevel::Debug);
    UIButtonView& view = *button->GetComponent<UIButtonView>();
    int clicks = 0;
    view.OnLockedClick.Add([&] { ++clicks; });
    button->SetInteractable(false);
    Press(middle), Release();
    EXPECT_EQ(Heard(), never) << "no lock";
    view.Lock = &RectTransform::Create("lock", &button->Owner());
    Press(middle), Release();
    EXPECT_EQ(Heard(), std::pair(0, 1));
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(Scale(), 1);
    Wait(0.05f);
    EXPECT_NE(view.Lock->Owner().LocalPosition().x, 0);
    Wait(0.6f);
    EXPECT_FLOAT_EQ(view.Lock->Owner().LocalPosition().x, 0);
}

TEST_F(ButtonViewTest, DragsScrollWithoutASound) {
    Log::SetLevel(LogLevel::Debug);
    RectTransform& list = RectTransform::Create("list", &manager->Owner());
    list.SetSizeDelta({600, 600});
    ScrollView& scroll = list.Owner().AddComponent<ScrollView>();
    scroll.content = &RectTransform::Create("content", &list.Owner());
    scroll.content->SetSizeDelta({600, 2000});
    button = &MakeButton(scroll.content->Owner());
    int clicks = 0;
    button->Clicked.Add([&] { ++clicks; });
    Loop::RunFrames(2);
    const float before = scroll.NormalizedPosition().y;
    Press(middle);
    for (const float moved : {30.0f, 60.0f}) {
        Input::Move(middle + Vector2(0, moved));
        Loop::RunFrames(1);
    }
    Wait(0.4f);
    EXPECT_FLOAT_EQ(Scale(), 1) << "it springs back at once";
    Release();
    EXPECT_NE(scroll.NormalizedPosition().y, before);
    EXPECT_EQ(Heard(), never);
    EXPECT_EQ(clicks, 0);
}

}  // namespace
