// What pointers do: hits in the order of drawing, clicks, drags, and the widgets that live on them.
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Interface.h"
#include "engine/interface/Mask.h"
#include "engine/interface/ScrollView.h"
#include "engine/interface/Selectable.h"
#include "engine/picture/Graphics.h"
#include "engine/scene/Loop.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

namespace {

class Listener : public Component,
                 public PointerEnterHandler,
                 public PointerExitHandler,
                 public PointerDownHandler,
                 public PointerUpHandler,
                 public PointerClickHandler {
    COMPONENT_TYPE(Listener, Component)
public:
    std::vector<std::string> heard;
    void OnPointerEnter(PointerEvent&) override { heard.push_back("enter"); }
    void OnPointerExit(PointerEvent&) override { heard.push_back("exit"); }
    void OnPointerDown(PointerEvent&) override { heard.push_back("down"); }
    void OnPointerUp(PointerEvent&) override { heard.push_back("up"); }
    void OnPointerClick(PointerEvent&) override { heard.push_back("click"); }
};
FIELDS(Listener)

struct PointerTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Time::UseManualClock(0);
        Screen::Set(1080, 1920);
        Assets::Mount("content");
        Graphics::Start();
        Interface::Start();
        canvas = &RectTransform::Create("Canvas", nullptr);
        canvas->Owner().AddComponent<Canvas>();
    }
    void TearDown() override { Loop::Restart(); }

    // A picture with its lower left corner there, in pixels.
    Image& Make(std::string name, SceneObject& parent, Rect place) {
        RectTransform& rect = RectTransform::Create(std::move(name), &parent);
        rect.SetAnchors({}, {});
        rect.SetSizeDelta(place.Size());
        rect.SetAnchoredPosition(place.Center());
        Image& image = rect.Owner().AddComponent<Image>();
        image.SetRaycastTarget(true);
        return image;
    }
    static std::string FrontAt(Vector2 place) {
        const Ref<Graphic> front = EventSystem::FrontAt(place);
        return front ? front->Owner().Name() : "";
    }
    static void Tap(Vector2 place) {
        Input::Press(place);
        Loop::RunFrame(0.02f);
        Input::Release();
        Loop::RunFrame(0.02f);
    }
    RectTransform* canvas = nullptr;
};

TEST_F(PointerTest, OnlyControlsTakeTouchesUnlessToldOtherwise) {
    const auto plain = [](std::string name, SceneObject& parent) -> Image& {
        RectTransform& rect = RectTransform::Create(std::move(name), &parent);
        rect.Stretch();
        return rect.Owner().AddComponent<Image>();
    };
    Image& face = plain("face", canvas->Owner());
    plain("icon", face.Owner());
    EXPECT_EQ(FrontAt({50, 50}), "");
    face.Owner().AddComponent<Button>();
    EXPECT_EQ(FrontAt({50, 50}), "face");
    face.SetRaycastTarget(false);
    EXPECT_EQ(FrontAt({50, 50}), "");
    Destroy(&face);
    EXPECT_EQ(FrontAt({50, 50}), "icon") << "a control without a graphic is touched through those below it";
}

TEST_F(PointerTest, HitsFollowTheOrderOfDrawing) {
    Image& back = Make("back", canvas->Owner(), {0, 0, 400, 400});
    Image& front = Make("front", canvas->Owner(), {100, 100, 400, 400});
    Image& inside = Make("inside", back.Owner(), {150, 150, 100, 100});
    EXPECT_EQ(FrontAt({50, 50}), "back");
    EXPECT_EQ(FrontAt({200, 200}), "front") << "a later sibling covers the whole tree before it";
    front.SetRaycastTarget(false);
    EXPECT_EQ(FrontAt({200, 200}), "inside");
    front.SetRaycastTarget(true);
    back.Owner().SetAsLastSibling();
    EXPECT_EQ(FrontAt({200, 200}), "inside");
    back.Owner().SetAsFirstSibling();
    Canvas& lifted = inside.Owner().AddComponent<Canvas>();
    lifted.SetOverrideSorting(true);
    lifted.SetSortingOrder(1);
    EXPECT_EQ(FrontAt({200, 200}), "inside") << "lifted over its surroundings, and touchable";
    Destroy(&lifted);
    EXPECT_EQ(FrontAt({200, 200}), "front");

    CanvasGroup& group = front.Owner().AddComponent<CanvasGroup>();
    group.alpha = 0;
    EXPECT_EQ(FrontAt({300, 300}), "front") << "what cannot be seen still stops touches";
    group.blocksRaycasts = false;
    EXPECT_EQ(FrontAt({300, 300}), "back");
    back.SetRaycastPadding({0, 0, 150, 0});
    EXPECT_EQ(FrontAt({300, 300}), "");
    back.SetRaycastPadding({0, 0, -100, 0});
    EXPECT_EQ(FrontAt({450, 300}), "back");
    back.Owner().SetLocalScale(Vector3::Zero());
    EXPECT_EQ(FrontAt({5, 5}), "") << "what is shrunk to nothing lies nowhere";
}

TEST_F(PointerTest, MasksCutPicturesAndPointers) {
    Image& window = Make("window", canvas->Owner(), {100, 100, 200, 200});
    Image& large = Make("large", window.Owner(), {-100, -100, 400, 400});
    EXPECT_EQ(FrontAt({50, 50}), "large");
    RectMask& cut = window.Owner().AddComponent<RectMask>();
    EXPECT_EQ(FrontAt({50, 50}), "");
    EXPECT_EQ(FrontAt({110, 110}), "large");
    cut.padding = {20, 0, 0, 0};
    EXPECT_EQ(FrontAt({110, 110}), "window");
    cut.SetEnabled(false);
    Mask& round = window.Owner().AddComponent<Mask>();
    EXPECT_EQ(FrontAt({110, 110}), "window") << "outside of the round corner the picture is cut";
    EXPECT_EQ(FrontAt({200, 110}), "large");
    round.radius = 5;
    EXPECT_EQ(FrontAt({110, 110}), "large");
    EXPECT_EQ(FrontAt({50, 50}), "");
    Canvas& lifted = large.Owner().AddComponent<Canvas>();
    lifted.SetOverrideSorting(true);
    EXPECT_EQ(FrontAt({50, 50}), "large") << "lifted out of the mask";
    Destroy(&lifted);
    large.Owner().SetActive(false);
    EXPECT_EQ(FrontAt({110, 110}), "window");
}

TEST_F(PointerTest, TouchesEnterAndLeave) {
    Image& picture = Make("picture", canvas->Owner(), {100, 100, 200, 200});
    Listener& listener = picture.Owner().AddComponent<Listener>();
    Tap({150, 150});
    Tap({150, 150});
    EXPECT_THAT(listener.heard,
                ElementsAre("enter", "down", "up", "click", "exit", "enter", "down", "up", "click", "exit"))
        << "two clicks in place";
    listener.heard.clear();
    Input::Press({150, 150});
    Loop::RunFrame(0.02f);
    Input::Move({500, 500});
    Loop::RunFrame(0.02f);
    Input::Release();
    Loop::RunFrame(0.02f);
    EXPECT_THAT(listener.heard, ElementsAre("enter", "down", "exit", "up"));
}

class Page : public Component {
    COMPONENT_TYPE(Page, Component)
public:
    int pressed = 0;
    void OnPlayClicked() { ++pressed; }
};
FIELDS(Page)
METHODS(Page, OnPlayClicked)

TEST_F(PointerTest, ButtonsClick) {
    Image& picture = Make("button", canvas->Owner(), {100, 100, 200, 200});
    Button& button = picture.Owner().AddComponent<Button>();
    int clicks = 0;
    button.Clicked.Add([&] { ++clicks; });
    Tap({150, 150});
    EXPECT_EQ(clicks, 1);
    Page& page = canvas->Owner().AddComponent<Page>();
    button.clicks = {MethodCall(&page, "OnPlayClicked")};
    button.Click();
    EXPECT_EQ(page.pressed, 1);
    button.clicks.clear();
    clicks = 1;

    canvas->Owner().AddComponent<CanvasGroup>().interactable = false;
    Tap({150, 150});
    EXPECT_EQ(clicks, 1);
    canvas->Owner().GetComponent<CanvasGroup>()->interactable = true;
    button.Clicked.Add([&] { Destroy(&button.Owner()); });
    Tap({150, 150});
    EXPECT_EQ(clicks, 2) << "a button may end itself";
}

TEST_F(PointerTest, AFingerThatRestsClicksNothingThatIsCoveredMeanwhile) {
    SceneObject& button = Make("button", canvas->Owner(), {100, 100, 200, 200}).Owner();
    SceneObject& page = Make("page", canvas->Owner(), {0, 0, 500, 500}).Owner();
    int clicks = 0;
    button.AddComponent<Button>().Clicked.Add([&] { ++clicks; });
    page.SetActive(false);
    Input::Press({102, 102}, 1);
    Loop::RunFrame(0.02f);
    page.SetActive(true);  // the other thumb has opened it
    Input::Release(1);
    Loop::RunFrame(0.02f);
    EXPECT_EQ(clicks, 0);
}

TEST_F(PointerTest, AButtonMayShrinkUnderATap) {
    SceneObject& list = Make("list", canvas->Owner(), {0, 300, 500, 500}).Owner();
    list.AddComponent<RectMask>();
    struct Case {
        const char* what;
        SceneObject& parent;
        Rect place;
        Vector2 from, to;
        int clicks;
    };
    for (const Case& one : {Case{"it rests", canvas->Owner(), {100, 100, 200, 200}, {102, 102}, {102, 102}, 1},
                            Case{"it trembles", canvas->Owner(), {100, 100, 200, 200}, {102, 102}, {101, 102}, 1},
                            Case{"it leaves", canvas->Owner(), {100, 100, 200, 200}, {102, 102}, {80, 102}, 0},
                            Case{"a row's rim", list, {0, -190, 200, 200}, {100, 305}, {100, 305}, 1}}) {
        SceneObject& button = Make("button", one.parent, one.place).Owner();
        int clicks = 0;
        button.AddComponent<Button>().Clicked.Add([&] { ++clicks; });
        Input::Press(one.from);
        Loop::RunFrame(0.02f);
        button.SetLocalScale(Vector3::One() * 0.9f);
        Input::Move(one.to);
        Loop::RunFrame(0.02f);
        Input::Release();
        Loop::RunFrame(0.02f);
        EXPECT_EQ(clicks, one.clicks) << one.what;
        Destroy(&button);
    }
}

TEST_F(PointerTest, ACardKeepsItsTapWhenItPullsItsOwnButtonUnderTheFinger) {
    SceneObject& card = Make("card", canvas->Owner(), {100, 100, 200, 200}).Owner();
    SceneObject& price = Make("price", card, {50, 10, 100, 40}).Owner();
    std::string clicked;
    card.AddComponent<Button>().Clicked.Add([&] { clicked += "card"; });
    price.AddComponent<Button>().Clicked.Add([&] { clicked += "price"; });
    Input::Press({200, 152});
    Loop::RunFrame(0.02f);
    card.SetLocalScale(Vector3::One() * 0.9f);
    Input::Release();
    Loop::RunFrame(0.02f);
    EXPECT_EQ(clicked, "card");
}

TEST_F(PointerTest, DragsInAScrollViewScrollAndDoNotClick) {
    Image& window = Make("window", canvas->Owner(), {0, 0, 400, 400});
    ScrollView& view = window.Owner().AddComponent<ScrollView>();
    Image& content = Make("content", window.Owner(), {0, 0, 400, 1000});
    view.content = RectTransform::Of(content.Owner());
    view.SetVerticalPosition(1);
    EXPECT_EQ(view.content->WorldRect(), Rect(0, -600, 400, 1000));
    EXPECT_EQ(view.NormalizedPosition().y, 1);
    Image& row = Make("row", content.Owner(), {0, 800, 400, 100});
    Button& button = row.Owner().AddComponent<Button>();
    int clicks = 0;
    button.Clicked.Add([&] { ++clicks; });
    Tap({200, 250});
    EXPECT_EQ(clicks, 1);

    Input::Press({200, 250});
    Loop::RunFrame(0.02f);
    for (const float y : {255.0f, 300.0f, 350.0f}) {  // the first step is still within the threshold
        Input::Move({200, y});
        Loop::RunFrame(0.02f);
    }
    EXPECT_EQ(view.content->WorldRect().y, -550) << "the content follows from where the drag was noticed";
    EXPECT_FALSE(button.IsPressed());
    Input::Release();
    Loop::RunFrame(0.02f);
    EXPECT_EQ(clicks, 1);
    EXPECT_GT(view.Velocity().y, 100);
    Loop::RunFor(5);
    EXPECT_GT(view.content->WorldRect().y, -550) << "it runs on";
    EXPECT_EQ(view.Velocity(), Vector2());

    view.SetVerticalPosition(0);
    Input::Press({200, 50});
    Loop::RunFrame(0.02f);
    Input::Move({200, 100});
    Loop::RunFrame(0.02f);
    Input::Move({200, 300});
    Loop::RunFrame(0.02f);
    const float pulled = view.content->WorldRect().y;
    EXPECT_GT(pulled, 20);
    EXPECT_LT(pulled, 150) << "it gives way beyond its end";
    Input::Release();
    Loop::RunFor(2);
    EXPECT_NEAR(view.content->WorldRect().y, 0, 0.5f);
}

TEST_F(PointerTest, ATapInAListMayRollAsFarOnEveryScreen) {
    Image& window = Make("window", canvas->Owner(), {0, 0, 1000, 1000});
    window.Owner().AddComponent<ScrollView>();
    int clicks = 0;
    Make("row", window.Owner(), {0, 0, 1000, 500}).Owner().AddComponent<Button>().Clicked.Add([&] { ++clicks; });
    const auto clicksAfter = [&](float dotsPerInch, float pixels) {
        Screen::Set(1080, 1920, dotsPerInch);
        clicks = 0;
        Input::Press({500, 250});
        Loop::RunFrame(0.02f);
        Input::Move({500, 250 + pixels});
        Loop::RunFrame(0.02f);
        Input::Release();
        Loop::RunFrame(0.02f);
        return clicks;
    };
    for (const auto& [dots, farthest] : {std::pair(160.0f, 10.0f), {400, 25}, {560, 35}, {80, 10}}) {
        EXPECT_EQ(clicksAfter(dots, farthest - 1), 1) << dots;
        EXPECT_EQ(clicksAfter(dots, farthest + 1), 0) << dots;
    }
}

TEST_F(PointerTest, TogglesInAGroupTakeTurns) {
    ToggleGroup& group = canvas->Owner().AddComponent<ToggleGroup>();
    std::vector<std::string> heard;
    Toggle* toggles[2];
    for (int i = 0; i < 2; ++i) {
        Toggle& toggle = Make("toggle", canvas->Owner(), {float(i) * 100, 0, 90, 90}).Owner().AddComponent<Toggle>();
        toggle.SetGroup(&group);
        toggle.Changed.Add([&heard, i](bool on) { heard.push_back(std::to_string(i) + (on ? " on" : " off")); });
        toggles[i] = &toggle;
    }
    toggles[0]->SetIsOn(true);
    Tap({145, 45});
    Tap({145, 45});
    EXPECT_THAT(heard, ElementsAre("0 on", "0 off", "1 on")) << "pressing the one that is on does nothing";
    EXPECT_TRUE(group.ActiveToggle() == Ref(toggles[1]));
}

TEST_F(PointerTest, FieldsTakeWhatIsTyped) {
    SceneObject& object = Copy(*Assets::Template("ui/widgets/field"), &canvas->Owner());
    object.SetPosition({540, 960, 0});
    InputField& field = *object.GetComponent<InputField>();
    std::vector<std::string> heard;
    field.Changed.Add([&](const std::string& text) { heard.push_back(text); });
    field.EndEdit.Add([&](const std::string& text) { heard.push_back("end " + text); });
    Input::Type("lost");
    Loop::RunFrame(0.02f);
    Tap({540, 960});
    EXPECT_TRUE(field.IsFocused());
    for (const char* const text : {"Zoë", "\b", "é\n", "late"}) {
        Input::Type(text);
        Loop::RunFrame(0.02f);
    }
    EXPECT_THAT(heard, ElementsAre("Zoë", "Zo", "Zoé", "end Zoé"));
    Tap({540, 960});
    Input::Type("0123456789 and more");
    Loop::RunFrame(0.02f);
    EXPECT_EQ(field.Text(), "Zoé0123456789 an") << "sixteen letters, however many bytes";
    Tap({10, 10});
    EXPECT_FALSE(field.IsFocused());
}

TEST_F(PointerTest, SlidersFollowTheFinger) {
    SceneObject& object = Copy(*Assets::Template("ui/widgets/slider"), &canvas->Owner());
    object.SetPosition({540, 960, 0});
    Slider& slider = *object.GetComponent<Slider>();
    slider.SetRange(0, 10);
    slider.wholeNumbers = true;
    const RectTransform& track = *RectTransform::Of(*object.Find("Track"));
    Input::Press({track.WorldRect().x, 960});
    Loop::RunFrame(0.02f);
    EXPECT_EQ(slider.Value(), 0);
    Input::Move({track.WorldRect().x + track.Width() * 0.72f, 960});
    Loop::RunFrame(0.02f);
    EXPECT_EQ(slider.Value(), 7);
    EXPECT_NEAR(object.Find("Track/Knob")->Position().x, track.WorldRect().x + track.Width() * 0.7f, 0.1f);
    Input::Release();
    Loop::RunFrame(0.02f);
}

}  // namespace
