// Screens and popups by type: made once, from their templates.
#include "tests/support/ViewBench.h"

#include "engine/data/Assets.h"
#include "engine/picture/Graphics.h"
#include "game/foundation/FeatureManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/menu/MainMenuScreen.h"

using namespace flumeway;
using namespace engine;

namespace {

struct ScreenManagerTest : ViewBench {
    void SetUp() override {
        ViewBench::SetUp();
        Graphics::Start();  // knows how to load pictures
        SetWorkersInline(true);
        Assets::Mount("content");
        FeatureManager::Start("live");
        SceneObject::Create("Balances").AddComponent<CurrencyManager>();  // the menu's widgets follow them
        RectTransform::Create("Screens", &manager->Owner());
        RectTransform::Create("Popups", &manager->Owner());
        screens = &manager->Owner().AddComponent<ScreenManager>();
        popups = &manager->Owner().AddComponent<PopupManager>();
    }
    Ref<ScreenManager> screens;
    Ref<PopupManager> popups;
};

TEST_F(ScreenManagerTest, RequestsThatOverlapShareOneScreen) {
    int shown = 0, opened = 0;
    manager->OnScreenOpened.Add([&](Ref<UIScreen>) { ++opened; });
    const auto first = screens->ShowScreenAsync<MainMenuScreen>([&](MainMenuScreen&) { ++shown; });
    const auto second = screens->ShowScreenAsync<NewMainMenuScreen>([&](NewMainMenuScreen&) { ++shown; });
    EXPECT_FALSE(first.IsOver());
    Wait(0.5f);
    ASSERT_TRUE(first.Succeeded() && second.Succeeded());
    EXPECT_TRUE(first.Result() && first.Result() == second.Result());
    EXPECT_EQ(Scenes::FindComponents<MainMenuScreen>(true).size(), 1u);
    EXPECT_TRUE(shown == 2 && opened == 1);
    EXPECT_TRUE(screens->GetScreen<MainMenuScreen>() && !screens->GetScreen<NewMainMenuScreen>())
        << "the two share the base's place";
    EXPECT_TRUE(manager->OpenScreen<MainMenuScreen>() == first.Result());

    Destroy(screens);
    EXPECT_FALSE(first.Result()) << "what it made goes with it";
}

TEST_F(ScreenManagerTest, WhatCannotBeHadIsReported) {
    LogCapture log;
    const auto screen = screens->PreloadScreenAsync<TestScreen>();
    const auto popup = popups->PreloadPopupAsync<TestPopup>();
    const auto wrongKind = screens->PreloadScreenAsync(&TypeOf<TestPopup>());
    EXPECT_FALSE(screen.Result() || popup.Result() || wrongKind.Result());
    EXPECT_FALSE(manager->OpenScreen<TestScreen>());
    EXPECT_TRUE(log.Has("[ScreenManager] PreloadScreenAsync: TestScreen is not registered in _screensMap."));
    EXPECT_TRUE(log.Has("Add it to _popupsMap."));
    EXPECT_TRUE(log.Has("[ScreenManager] PreloadScreenAsync: invalid screen type."));
    EXPECT_TRUE(log.Has("[UIManager] OpenScreen<T> before preload; use OpenScreenAsync"));

    TestScreen& own = Make<TestScreen>("own");
    screens->RegisterScreenInCache(&own, &TypeOf<MainMenuScreen>());
    EXPECT_TRUE(log.Has("[ScreenManager] RegisterScreenInCache: TestScreen is not a MainMenuScreen."));
    screens->RegisterScreenInCache(&own, &TypeOf<TestScreen>());
    EXPECT_TRUE(manager->OpenScreen<TestScreen>() == Ref(&own));
    EXPECT_FALSE(ScreenManager::TryOpenRegisteredScreenForCheat(&TypeOf<TestScreen>()) ||
                 ScreenManager::TryOpenRegisteredScreenForCheat(&TypeOf<MainMenuScreen>()));
}

}  // namespace
