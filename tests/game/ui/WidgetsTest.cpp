// Small widgets that screens are put together from.
#include "game/services/SupportUserId.h"
#include "game/ui/widgets/BootUserIdDisplay.h"
#include "game/ui/widgets/CircularTMPText.h"
#include "game/ui/widgets/StateSwitcher.h"
#include "game/ui/widgets/TabBarView.h"
#include "tests/support/ViewBench.h"

#include "engine/data/Assets.h"

using namespace engine;
using namespace flumeway;
using testing::ElementsAre;

namespace {

struct WidgetsTest : ViewBench {
    SceneObject& Part(SceneObject* parent = nullptr) const {
        return RectTransform::Create("Part", parent ? parent : &manager->Owner()).Owner();
    }
};

TEST_F(WidgetsTest, ATabShowsItsPanelAloneAndItsBadgeOnlyWhileItIsNotChosen) {
    SceneObject& object = Part();
    object.SetActive(false);
    object.AddComponent<ToggleGroup>();
    TabBarView& bar = object.AddComponent<TabBarView>();
    for (int i = 0; i < 3; ++i) {
        SceneObject& button = Part(&object);
        button.AddComponent<Toggle>();
        TabView& tab = button.AddComponent<TabView>();
        tab.view = &Part(&button), tab.selection = &Part(&button), tab.notification = &Part(&button);
        bar.tabBarSets.push_back({.Tab = &tab, .Target = i == 1 ? nullptr : &Part().AddComponent<CanvasGroup>()});
    }
    std::vector<int> chosen;
    bar.OnTabActivated.Add([&](int index) { chosen.push_back(index); });
    object.SetActive(true);
    EXPECT_EQ(bar.GetActiveTabIndex(), -1);
    bar.SetNotificationActive(2, true);
    Wait(0.3f);
    const TabBarSet &first = bar.tabBarSets[0], &last = bar.tabBarSets[2];
    EXPECT_TRUE(first.Tab->selection->IsActive() && last.Tab->notification->IsActive());

    for (const int index : {2, 2, 5, -1}) bar.SetActiveTab(index);
    EXPECT_FALSE(first.Target->Owner().IsActive() || first.Tab->selection->IsActive());
    Wait(0.06f);
    EXPECT_TRUE(last.Target->alpha < 1 && last.Target->Owner().LocalScale().x < 1) << "it comes in";
    Wait(0.3f);
    EXPECT_TRUE(last.Target->alpha == 1 && last.Target->Owner().LocalScale().x == 1);
    EXPECT_FLOAT_EQ(last.Tab->view->LocalScale().x, 1.1f);
    EXPECT_FALSE(last.Tab->notification->IsActive());
    bar.SetActiveTab(1);
    EXPECT_TRUE(last.Tab->notification->IsActive());
    EXPECT_THAT(chosen, ElementsAre(0, 2, 1));
}

enum class Lamp { Off, Warm, Bright };
ENUM_NAMES(Lamp, Off, Warm, Bright)
class LampSwitcher : public StateSwitcher<Lamp> {
    COMPONENT_TYPE(LampSwitcher, StateSwitcher<Lamp>)
};
FIELDS(LampSwitcher)

TEST_F(WidgetsTest, AStateIsLeftBeforeTheNextIsEntered) {
    SceneObject &object = SceneObject::CreateInactive("Lamp"), &dark = Part(), &light = Part();
    Image& glass = Part().AddComponent<Image>();
    LampSwitcher& lamp = object.AddComponent<LampSwitcher>();
    lamp._states = {{Lamp::Off, {&dark}}, {Lamp::Warm, {&light}}, {Lamp::Bright, {&light}}};
    lamp._transforms = {{Lamp::Bright, {{&light, {2, 2, 2}, {}}}}};
    lamp._graphics = {{Lamp::Off, {{&glass, Color::Black()}}}, {Lamp::Warm, {{&glass, Color::White()}}}};
    object.SetActive(true);
    lamp.Switch(Lamp::Off);
    EXPECT_FALSE(dark.IsActive() || light.IsActive()) << "it counts as shown already";
    lamp.ForceSwitch(Lamp::Off);
    EXPECT_TRUE(dark.IsActive() && glass.GetColor() == Color::Black());
    lamp.Switch(Lamp::Warm);
    lamp.Switch(Lamp::Bright);
    EXPECT_TRUE(!dark.IsActive() && light.IsActive() && light.LocalScale().x == 2 &&
                glass.GetColor() == Color::White());
}

TEST_F(WidgetsTest, BentLettersStandOnTheirCircleWhateverTheText) {
    Label& label = Part().AddComponent<Label>();
    label.SetWrap(false);
    label.Owner().AddComponent<CircularTMPText>()._arcDegrees = 180;
    for (const char* const text : {"HHHHHHHHH", "HHHHHHHHHHHHH"}) {
        label.SetText(text);
        Wait(0.1f);
        label.CurrentMesh();
        const auto foot = [](const TextCharacter& letter) { return (letter.corners[0] + letter.corners[3]) / 2; };
        for (const TextCharacter& letter : label.Characters()) EXPECT_NEAR(foot(letter).Length(), 150, 8) << text;
        EXPECT_LT(foot(label.Characters().front()).x, -140);
        EXPECT_GT(foot(label.Characters().back()).x, 140);
    }
}

struct KnownUser : ISupportUserIdProvider {
    std::string id;
    bool IsAvailable() const override { return true; }
    std::string GetUserId() const override { return id; }
};

TEST_F(WidgetsTest, TheBootShowsAnIdOnlyWhereThereIsOne) {
    Assets::Mount("content");
    Assets::Mount("build/content");
    const auto user = std::make_shared<KnownUser>();
    SupportUserId::SetProvider(user);
    const auto display = [&] {
        return Copy(*Assets::Template("ui/widgets/boot-user-id"), &manager->Owner()).GetComponent<BootUserIdDisplay>();
    };
    EXPECT_EQ(display()->_rootCanvasGroup->alpha, 0);
    user->id = "4711";
    const Ref<BootUserIdDisplay> known = display();
    Wait(0.1f);
    known->_infoButton->Click();
    EXPECT_TRUE(known->_userIdPanel->Owner().IsActive() && known->_userIdText->Text() == "4711");
    known->_userIdButton->Click();
    EXPECT_FALSE(known->_userIdPanel->Owner().IsActive());
}

}  // namespace
