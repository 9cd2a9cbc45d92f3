// From the start to the first screen, whatever fails on the way.
#include "engine/data/Assets.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"
#include "engine/system/Program.h"
#include "game/app/StartGame.h"
#include "game/foundation/ABTestLoader.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/boot/BootstrapLoadDiagnostics.h"
#include "game/foundation/boot/ForegroundElapsedTimer.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/LevelManager.h"
#include "game/sdk/local/LocalAnswers.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/views/UIManager.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

using namespace flumeway;
using namespace engine;

namespace {

struct BootTest : testing::Test {
    void Start(std::string profile = "live", std::optional<LocalAnswer> connection = {}) {
        options.isHeadless = true;
        options.profile = std::move(profile);
        ASSERT_TRUE(Program::Start(options));
        hasStarted = true;
        if (connection) LocalAnswers::Tell("connect", *connection);
        FtueRaceHelper::MarkDirectRaceStartConsumed();  // else the first race takes the menu's place
        StartGame();
    }
    void TearDown() override {
        if (hasStarted) Program::End();
        Loop::Restart();
        std::error_code ignored;
        std::filesystem::remove_all(folder, ignored);
    }
    static bool HasMenu() {
        const Ref<UIManager> manager = UIManager::Registered();
        const Ref<LoadingView> cover = LoadingView::Instance();
        return manager && manager->CurrentScreen() &&
               manager->CurrentScreen()->GetType().Is(TypeOf<MainMenuScreen>()) && !cover->Owner().IsActive() &&
               manager->CurrentScreen()->GetCanvasGroup()->alpha == 1;
    }
    static float SecondsToMenu(float most) {
        for (float seconds = 0; seconds < most; seconds += 1.0f / 60) {
            if (HasMenu()) return seconds;
            Loop::RunFrames(1);
        }
        return Infinity;
    }
    std::string folder =
        (std::filesystem::temp_directory_path() / ("flumeway-boot-" + std::to_string(getpid()))).string();
    ProgramOptions options;
    bool hasStarted = false;
    LogCapture log;
};

TEST_F(BootTest, ReachesTheMainMenu) {
    Start();
    std::vector<std::string> scenes;
    Scenes::Loaded().Add([&](Scene* scene) { scenes.push_back(scene->Name()); });
    EXPECT_LT(SecondsToMenu(10), 3);
    EXPECT_THAT(scenes, testing::ElementsAre("Preload", "UI", "Game"));
    EXPECT_EQ(Scenes::Active().Name(), "Game");
    EXPECT_EQ(Scenes::Find("Preload"), nullptr);
    EXPECT_TRUE(ABTestLoader::IsLoadingComplete() && FeatureManager::HasConfiguration());
    const Json report = Json::Parse(ABTestLoader::Report());
    for (const char* const key :
         {"engine_boot_ms", "kvy_wait_ms", "features_ms", "addressables_ms", "language_ms", "scenes_ms", "prefabs_ms",
          "managers_wait_ms", "preload_ms", "loading_view_ms", "total_ms"})
        EXPECT_TRUE(report[key].IsInteger()) << key;
    EXPECT_TRUE(report["kvy_watchdog"] == Json(0) && report["render_resolution"] == Json("540x960"));
    EXPECT_FALSE(log.Has("error")) << log.Lines().back().text;
}

TEST_F(BootTest, ANewPlayersRaceStartsAlsoWhenItsLevelComesLongAfterTheBoot) {
    ASSERT_TRUE(hasStarted = Program::Start({.isHeadless = true}));
    StartGame();
    EventBus::OnEnvironmentLoad.Add([] { LevelManager::Instance()->SetLevelLoaded(false); });
    Loop::RunFor(3);
    ASSERT_TRUE(ABTestLoader::IsLoadingComplete() && !GameManager::IsMainMenuTransitionFinished());
    EXPECT_TRUE(LoadingView::Instance()->IsCovering());

    LevelManager::Instance()->SetLevelLoaded(true);
    Loop::RunFor(8);
    EXPECT_TRUE(GameManager::GameStarted());
    EXPECT_FALSE(LoadingView::Instance()->IsCovering());
}

TEST_F(BootTest, GoesOnWithoutServicesThatNeverAnswer) {
    Start("live", LocalAnswer{.times = 0});
    EXPECT_EQ(SecondsToMenu(19), Infinity);
    EXPECT_LT(SecondsToMenu(5), 4);
    EXPECT_EQ(log.Count("[Bootstrap] stuck at tolvex_init after 20s (phase=none)"), 1);
    EXPECT_EQ(Json::Parse(ABTestLoader::Report())["kvy_watchdog"], Json(1));
}

TEST_F(BootTest, GoesOnWithoutThemAlsoAfterAGlanceElsewhere) {
    Start("live", LocalAnswer{.times = 0});
    Loop::RunFrames(5);
    Loop::NotifyFocus(false);
    EXPECT_EQ(SecondsToMenu(21), Infinity);
    Loop::NotifyFocus(true);
    EXPECT_LT(SecondsToMenu(25), 23);
}

TEST_F(BootTest, WaitsInTheBackgroundForServicesThatAnswerLate) {
    Start("live", LocalAnswer{.after = 30});
    Loop::RunFrames(5);
    Loop::NotifyFocus(false);
    EXPECT_EQ(SecondsToMenu(29), Infinity);
    Loop::NotifyFocus(true);
    EXPECT_LT(SecondsToMenu(5), 4);
    EXPECT_FALSE(log.Has("stuck"));
}

TEST_F(BootTest, StartsWithADamagedStoreAndAMissingProfile) {
    std::filesystem::create_directories(folder);
    options.data = folder;
    options.isHeadless = true;
    ASSERT_TRUE(Program::Start(options));
    Preferences::SetInt("one", 1);
    Program::End();
    Loop::Restart();
    for (const auto& file : std::filesystem::directory_iterator(folder))
        std::ofstream(file.path()) << "this is no store";
    Start("nonsense");
    EXPECT_LT(SecondsToMenu(10), 3);
    EXPECT_TRUE(log.Has("There is no remote configuration named nonsense"));
    EXPECT_FALSE(Preferences::Has("one"));
}

TEST_F(BootTest, ReportsSayWhereAndHowLong) {
    ABTestLoader::ReportBootstrapStuck("managers_wait", 29.5f, "ui_manager");
    EXPECT_TRUE(log.Has("[Bootstrap] stuck at managers_wait after 30s (phase=none, ui_manager)"));
    EXPECT_EQ(
        BootstrapLoadDiagnostics::FormatWorldTimeout("beach", "islands", "worlds/beach", 3, 15, 60.5f, true, false),
        "WorldManager: world=beach, stage=islands, address=worlds/beach, generation=3, foreground=15.0s, wall=60.5s, "
        "focused=True, paused=False");

    ForegroundElapsedTimer timer(0.5f);
    timer.Reset(10);
    timer.Update(10.25, true, false);
    timer.Update(70, false, false);
    timer.Update(130, true, true);
    timer.Update(190, true, false);
    timer.Update(180, true, false);
    EXPECT_FLOAT_EQ(timer.foregroundSeconds, 0.75f);
    EXPECT_FLOAT_EQ(timer.wallSeconds, 180);

    BootstrapTimings timings;
    timings.Mark("a", 0.25);
    timings.Mark("b", 1.2505);
    timings.wasPaused = true;
    const std::optional<Json> context = timings.TryTakeContext(2, "api", "High", "1x2");
    ASSERT_TRUE(context);
    EXPECT_TRUE((*context)["a"] == Json(250) && (*context)["b"] == Json(1000) && (*context)["total_ms"] == Json(2000) &&
                (*context)["was_paused"] == Json(1));
    EXPECT_FALSE(timings.TryTakeContext(3, "api", "High", "1x2"));
}

}  // namespace
