// The menus' real interface: tabs, balances, settings and profile.
#include "tests/support/Ride.h"
#include "tests/support/ViewBench.h"

#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/data/Preferences.h"
#include "engine/input/Screen.h"
#include "engine/picture/Animator.h"
#include "engine/picture/Graphics.h"
#include "engine/scene/Ownership.h"
#include "game/foundation/FeatureManager.h"
#include "game/meta/missions/views/MissionsScreen.h"
#include "game/meta/shop/economy/CurrencyHUD.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/menu/MainMenuPreviewManager.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/meta/shop/settings/PlayerProfilePicker.h"
#include "game/meta/shop/settings/ProfilePopup.h"
#include "game/meta/shop/settings/SettingsPopup.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/profiles/PlayerProfilePicture.h"
#include "game/sdk/local/PictureGallery.h"
#include "game/ui/CurrencyParticlesAnimator.h"
#include "game/ui/animation/LoopingAnimations.h"
#include "game/ui/animation/TransformTweenAnimation.h"
#include "game/ui/navigation/NavigationBar.h"

#include <set>

using namespace engine;
using namespace flumeway;

namespace {

struct MenuTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Preferences::DeleteAll();
        Graphics::Start();
        SetWorkersInline(true);
        Assets::Mount("content");
        FeatureManager::Start("live");
        Scenes::Load("scenes/UI");
        Wait(0.5f);
        manager = UIManager::Instance();
        bar = NavigationBar::Instance();
        currencies = CurrencyManager::Instance();
        ASSERT_TRUE(manager && bar && currencies && CurrencyHUD::Instance());
    }
    void TearDown() override {
        Loop::Restart();
        Preferences::DeleteAll();
    }
    static void Wait(float seconds) { Loop::RunFor(seconds); }
    TestScreen& PutScreen(int tab) {
        SceneObject& object = SceneObject::CreateInactive("page", &manager->Owner());
        object.AddComponent<RectTransform>();
        TestScreen& screen = object.AddComponent<TestScreen>();
        bar->navigationSets[size_t(tab)].screen = &screen;
        bar->navigationSets[size_t(tab)].tab->SetUnlockedState(true);
        return screen;
    }
    Ref<NavigationTab> Tab(int index) const { return bar->navigationSets[size_t(index)].tab; }
    static std::string Shown(const char* balance) {
        return Scenes::FindObject(std::string("Interface/CurrencyBar/Bar/Content/") + balance + "/Label")
            ->GetComponent<Label>()
            ->Text();
    }

    Ref<UIManager> manager;
    Ref<NavigationBar> bar;
    Ref<CurrencyManager> currencies;
};

TEST_F(MenuTest, TheTabAskedForLastIsShown) {
    TestScreen& shop = PutScreen(NavigationBar::SHOP_TAB_INDEX);
    const Ref<NavigationTab> shopTab = Tab(NavigationBar::SHOP_TAB_INDEX), home = Tab(NavigationBar::HOME_TAB_INDEX);
    bar->OpenTab<MainMenuScreen>();
    shopTab->GetToggle()->SetIsOn(true);  // while the menu may still be loading
    Wait(1);
    EXPECT_TRUE(manager->CurrentScreen() == Ref<UIScreen>(&shop));
    EXPECT_TRUE(bar->ActiveTab() == shopTab && shopTab->IsActive() && !home->IsActive());

    bar->OpenTab<MainMenuScreen>();
    Wait(1);
    EXPECT_TRUE(bar->ActiveTab() == home && home->IsActive() && !shopTab->IsActive());
    shopTab->GetToggle()->SetIsOn(true);
    Wait(1);
    EXPECT_TRUE(manager->CurrentScreen() == Ref<UIScreen>(&shop)) << "a press leads back from a tab that code opened";

    bar->Hide(true);
    EXPECT_FALSE(bar->Owner().IsActive() || bar->ActiveTab());
    shopTab->SetUnlockedState(false);
    bar->Show();
    EXPECT_FALSE(shopTab->GetToggle()->Interactable()) << "locked tabs stay locked";
}

TEST_F(MenuTest, BadgesCallFromTabsThatAreNotOpen) {
    NavigationTab& shop = *Tab(NavigationBar::SHOP_TAB_INDEX);
    bar->OpenTab<MainMenuScreen>();
    Wait(1);
    shop.SetUnlockedState(true);
    for (const int index : {NavigationBar::SHOP_TAB_INDEX, NavigationBar::HOME_TAB_INDEX}) {
        Tab(index)->SetNotificationActive(true);
        EXPECT_EQ(Tab(index)->notification->Owner().IsActive(), index != NavigationBar::HOME_TAB_INDEX);
    }
    shop.SetUnlockedState(false);
    EXPECT_FALSE(shop.notification->Owner().IsActive()) << "nobody is called to a locked one";
}

TEST_F(MenuTest, BalancesCountUpToGainsAndDropToLosses) {
    bar->OpenTab<MainMenuScreen>();
    Wait(0.5f);
    EXPECT_EQ(Shown("Coins"), "0");
    const auto gain = [&](int amount, Ref<SceneObject> origin) {
        currencies->AddBalance(CurrencyType::Coins, amount, TransactionPlacement::cheat, origin);
    };
    gain(1000, nullptr);
    Wait(0.3f);
    EXPECT_GT(std::stoi(Shown("Coins")), 0);
    EXPECT_LT(std::stoi(Shown("Coins")), 1000);
    gain(500, &manager->Owner());
    EXPECT_EQ(Shown("Coins"), "1000") << "the first count is over at once";
    Wait(1);
    EXPECT_EQ(Shown("Coins"), "1000") << "icons are still on their way";
    Wait(1.3f);
    EXPECT_EQ(Shown("Coins"), "1500");
    gain(500, nullptr);
    Wait(0.2f);
    currencies->RemoveBalance(CurrencyType::Coins, 1900, TransactionPlacement::cheat);
    EXPECT_EQ(Shown("Coins"), "100");
}

TEST_F(MenuTest, TheBarFollowsScreensAndPopups) {
    const Ref<CurrencyHUD> balances = CurrencyHUD::Instance();
    const auto isShown = [&] { return balances->IsCurrencyVisible(CurrencyType::Coins); };
    bar->OpenTab<MainMenuScreen>();
    Wait(0.5f);
    EXPECT_TRUE(isShown() && balances->IsCurrencyVisible(CurrencyType::Gems));
    EXPECT_FALSE(balances->IsCurrencyVisible(CurrencyType::SlingshotTicket));
    balances->OnSettingsButtonClicked();
    Wait(0.5f);
    EXPECT_TRUE(manager->CurrentPopup() && !isShown());
    manager->ClosePopup(manager->CurrentPopup());
    EXPECT_TRUE(isShown());
    manager->OpenScreen(Ref<UIScreen>(&PutScreen(NavigationBar::SHOP_TAB_INDEX)));
    EXPECT_FALSE(isShown());
}

TEST_F(MenuTest, EverythingStaysClearOfNotchesAndEdges) {
    bar->OpenTab<MainMenuScreen>();
    Wait(0.5f);
    for (const auto& [width, height, top] :
         {std::tuple(1080, 2520, 130), {1080, 1920, 0}, {1536, 2048, 0}, {1920, 1080, 0}, {412, 960, 40}}) {
        Screen::Set(width, height);
        Screen::SetSafeArea({0, 60, float(width), float(height - top - 60)});
        Wait(0.5f);
        for (const char* const name : {"Settings", "Profile", "Coins", "Gems", "Play", "Shop", "Missions"}) {
            const Rect place = Scenes::FindObject(name)->GetComponent<RectTransform>()->WorldRect(),
                       area = Screen::SafeArea();
            EXPECT_TRUE(place.x >= -1 && place.Right() <= area.Right() + 1 && place.y >= area.y - 1 &&
                        place.Top() <= area.Top())
                << name << " at " << width << " x " << height;
        }
    }
}

TEST_F(MenuTest, NamesAreStoredAndShownAsTyped) {
    bar->OpenTab<MainMenuScreen>();
    manager->OpenPopupAsync<ProfilePopup>();
    Wait(0.5f);
    const Ref<InputField> field = manager->CurrentPopup()->FindBelow<InputField>();
    for (const auto& [typed, stored] : {std::pair("<size=400>Bo", "<size=400>Bo"), {"", "Player"}, {"  ", "Player"}}) {
        field->SetText(typed);
        field->EndEdit.Raise(field->Text());
        EXPECT_EQ(DataManager::GetNickName(), stored);
        EXPECT_EQ(field->Text(), stored);
        EXPECT_EQ(field->textLabel->Characters().size(), std::string_view(stored).size()) << "no markup";
    }
}

TEST_F(MenuTest, ThePlayersPictureIsCutAndKept) {
    const auto colorInTheMiddle = [] {
        const Ref<Texture> texture = PlayerProfilePicture::GetPlayerProfilePicture()->texture;
        return texture->Pixels()[size_t(texture->Width() * (texture->Height() / 2) + texture->Width() / 2)];
    };
    EXPECT_TRUE(PlayerProfilePicture::GetPlayerProfilePicture() == PlayerProfilePicture::GetAnonymPicture());
    Texture& photo =
        UntilRestart(Texture::Create("photo", 300, 100, std::vector<Color32>(30000, Color32(10, 200, 30, 255))));
    const auto crop = [&](const char* button) {
        PlayerProfilePicture::Crop(nullptr, &photo);
        PlayerProfilePicture::Crop(nullptr, &photo);  // while it is open: nothing
        Scenes::FindObject(button)->GetComponent<Button>()->Click();
        Wait(0.1f);
    };
    PlayerProfilePicker& picker = SceneObject::Create("Picker").AddComponent<PlayerProfilePicker>();
    picker.profilePicture = &picker.Owner().AddComponent<Image>();
    picker.PickProfilePicture();
    Scenes::FindComponent<PictureGallery>()->Cancel();
    Wait(0.1f);
    crop("Close");
    EXPECT_EQ(Preferences::GetInt("Tolvex_ProfilePictureUsed"), 0) << "a cancelled pick hears no later crop";
    EXPECT_FALSE(PlayerProfilePicture::HasProfilePicture());
    crop("Confirm");
    EXPECT_EQ(colorInTheMiddle(), Color32(10, 200, 30, 255));

    const std::string stored = Preferences::GetText("Tolvex_PlayerProfilePicture");
    Loop::Restart();  // the next launch
    Preferences::SetText("Tolvex_PlayerProfilePicture", stored);
    Assets::Mount("content");
    EXPECT_EQ(PlayerProfilePicture::GetPlayerProfilePicture()->texture->Size(), Vector2(512, 512));
    EXPECT_EQ(colorInTheMiddle(), Color32(10, 200, 30, 255));
}

TEST_F(MenuTest, SwitchesAreStored) {
    manager->OpenPopupAsync<SettingsPopup>();
    Wait(0.5f);
    const Ref<SettingsToggle> vibration = Scenes::FindObject("VibrationSwitch")->GetComponent<SettingsToggle>();
    EXPECT_TRUE(vibration->IsOn());
    vibration->button->Click();
    EXPECT_TRUE(!vibration->IsOn() && vibration->off->IsActive() && !vibration->on->IsActive());
    EXPECT_EQ(Preferences::GetInt("HapticActive", 1), 0);
}

TEST_F(MenuTest, GainsFlyAsManyIcons) {
    for (const auto& [quantity, icons] : {std::pair(3, 3), {10, 10}, {25, 10}, {2505, 55}, {5000, 100}, {100000, 100}})
        EXPECT_EQ(CurrencyParticlesAnimator::NormalizedCount(quantity), icons) << quantity;
    bar->OpenTab<MainMenuScreen>();
    Wait(1);
    const Ref<CurrencyParticlesAnimator> gains = CurrencyParticlesAnimator::Instance();
    const auto flying = [&] {
        return std::ranges::count_if(gains->Owner().Children(),
                                     [](const SceneObject* icon) { return icon->IsActive(); });
    };
    gains->Play(CurrencyType::Coins, 2505, &manager->Owner());
    EXPECT_EQ(flying(), 55);
    gains->Play(CurrencyType::Gems, 5000, &manager->Owner());
    EXPECT_EQ(flying(), 100) << "no more than there are";
    Wait(2);
    EXPECT_EQ(flying(), 0);
}

TEST_F(MenuTest, TheFigureRidesTheWavesUntilTheRace) {
    const Ref<MainMenuPreviewManager> stage =
        Copy(*Assets::Template("menu/Stage")).GetComponent<MainMenuPreviewManager>();
    bar->OpenTab<MainMenuScreen>();
    Wait(1);
    const Ref<SceneObject> ring = stage->CurrentFloatie(), figure = stage->CurrentCharacter();
    ASSERT_TRUE(ring && figure);
    EXPECT_TRUE(figure->IsBelow(*ring));
    EXPECT_NEAR(figure->LocalScale().x, 1, 0.01f);
    EXPECT_EQ(figure->FindBelow("Head")->Layer(), 22);
    const Quaternion before = ring->LocalRotation();
    Wait(0.5f);
    EXPECT_NE(ring->LocalRotation(), before);
    for (float cycle = 0; cycle < 1; cycle += 0.05f)
        for (int bone = 0; bone < 11; ++bone) EXPECT_LT(stage->IdleOffsetFor(bone, cycle).Length(), 10) << bone;
    std::set<int> variants;
    for (int second = 0; second < 30; ++second, Wait(1))
        for (int i = 0; i < 5; ++i)
            if (figure->FindBelow<Animator>()->CurrentState().Is(Format("IdleVariation{0}", i))) variants.insert(i);
    EXPECT_GE(variants.size(), 2u) << "it does not idle the same way for ever";
    EventBus::OnCountDownStart.Raise();
    EXPECT_FALSE(ring || figure || stage->CurrentCharacter());
}

template <class T>
T& Animated(std::string_view fields) {
    SceneObject& object = SceneObject::CreateInactive("animated");
    object.SetLocalScale({0.5f, 0.5f, 0.5f});
    T& animation = object.AddComponent<T>();
    OverwriteFromJson(animation, fields, "test");
    return animation;
}

TEST(MenuAndRace, WhatIsStillLoadingAsTheMenuIsLeftStaysAway) {
    const Ride ride(1);
    NavigationBar::Instance()->OpenTab<MissionsScreen>();
    UIManager::Instance()->OpenPopupAsync<SettingsPopup>();
    GameManager::Instance()->GameStartBtn();
    const Ref<UIManager> views = UIManager::Instance();
    ride.Until([] { return GameManager::GameStarted(); });
    EXPECT_TRUE(views->GetScreen<MissionsScreen>() && views->GetPopup<SettingsPopup>());
    EXPECT_FALSE(views->GetScreen<MissionsScreen>()->Owner().IsActive() || views->CurrentPopup());
}

TEST(AnimationTest, MotionsPutTheirObjectBack) {
    Loop::Restart();
    TransformTweenAnimation& grow = Animated<TransformTweenAnimation>("{}");
    grow.Owner().SetActive(true);
    Loop::RunFor(1.1f);
    EXPECT_EQ(grow.Owner().LocalScale(), Vector3::One());
    grow.Play();
    grow.Owner().SetActive(false);
    EXPECT_EQ(grow.Owner().LocalScale(), Vector3::One() * 0.5f);

    TransformTweenAnimation& fall = Animated<TransformTweenAnimation>(
        R"({"_type": "LOCAL_MOVE", "_endValue": [0, 100, 0], "_isRelative": true, "_isFrom": true})");
    fall.Owner().SetActive(true);
    Loop::RunFor(0.1f);
    EXPECT_GT(fall.Owner().LocalPosition().y, 80);
    fall.Play();
    Loop::RunFor(1.1f);
    EXPECT_EQ(fall.Owner().LocalPosition().y, 0) << "a second play begins where the first did";

    UIRotatingAnimation& rock = Animated<UIRotatingAnimation>(R"({"axis": "Z", "angleOffset": 20})");
    rock.Owner().SetActive(true);
    Loop::RunFor(0.1f);
    EXPECT_NEAR(rock.Owner().LocalEuler().z, 340, 3);
    rock.Owner().SetActive(false);
    Loop::RunFor(0.1f);
    EXPECT_EQ(rock.Owner().LocalRotation(), Quaternion());
}

}  // namespace
