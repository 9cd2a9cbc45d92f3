// The next race is prepared behind the main menu: its data and track, then its world, then the intro.
#include "game/race/flow/phases/GameManager.h"

#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "game/foundation/FeatureManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/skyline/SkylineCityDirector.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/presentation/quality/GraphicsStateWarmup.h"
#include "game/race/bridge/DotsRaceSimulation.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/mechanics/ColorManager.h"
#include "game/race/flow/mechanics/ObstacleTrampManager.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/SceneManager.h"
#include "game/sdk/TolvexBrume.h"

namespace flumeway {

using namespace engine;

// A track that was made for this race waits for the player's next try.
bool GameManager::CanPreserveCurrentLevelForMainMenu() {
    constexpr int RecordedRaces = 2;
    const LevelManager& level = *LevelManager::Instance();
    const RaceManager& race = *RaceManager::Instance();
    const std::optional<RaceInCups>& next = RaceInCups::Played();
    if (!next || !level.LevelGenerator || level.Tubes().empty()) return false;
    return next->raceNumber == race.LevelCupRaceNumber + 1 &&
           (next->raceNumber <= RecordedRaces || !race.GenerateNewScene);
}
bool GameManager::ShouldPreserveLevelForMainMenu() const {
    return _preserveLevelForMainMenuReturn && CanPreserveCurrentLevelForMainMenu();
}

void GameManager::InitRace(bool generateLevel, bool preserveExistingLevel, bool skipContentDestroy) {
    const bool keep = preserveExistingLevel || ShouldPreserveLevelForMainMenu();
    const bool generate = generateLevel && (preserveExistingLevel || !keep);
    const Ref<LevelManager> level = LevelManager::Instance();
    const Ref<RaceManager> race = RaceManager::Instance();
    SetGameStarted(false);
    GameInitialized = false;
    readyWhenLoaded.Stop();
    if (keep) {
        BotManager::Instance()->ReturnBotsToPool();
        if (const Ref<SceneManager> track = level->DefaultLevelGenerator) {
            track->PrepareForMainMenuReuse();
            track->RestorePreservedRaceContent();
        }
    } else {
        gameEndReason = GameEndReason::None;
        if (!skipContentDestroy) DestroyObjects();
    }
    race->LoadData();
    race->CalculateRaceHardness();
    EventBus::OnRaceSettled.Raise();
    CharsIteractionManager::Instance()->Init();
    ColorManager::Instance()->Init();
    if (!keep) DotsRaceSimulation::PrepareForRace();  // a kept track keeps its race world
    if (generate) level->LevelGenerator->Generate();
    else if (keep) ResumePreservedLevelForMainMenu();
    _preserveLevelForMainMenuReturn = false;
}

void GameManager::ResumePreservedLevelForMainMenu() {
    if (WorldManager::Instance()->environment) WorldEnvironmentsReady();
    else AllTubesAreLoaded();
}

void GameManager::DestroyObjects() {
    BotManager::Instance()->ReturnBotsToPool();
    if (const Ref<ILevelGenerator> level = LevelManager::Instance()->LevelGenerator) level->Clear();
}

// The menu shows the world of the cup before, unless the player knows this cup's world.
void GameManager::AllTubesAreLoaded() {
    if (!IsActiveAndEnabled()) return;
    WorldManager& worlds = *WorldManager::Instance();
    if (LevelManager::Instance()->IsSlingshotMode())
        return worlds.LoadWorldEnvironment(SlingshotModeManager::Instance()->CurrentWorldId());
    const RaceInCups& race = RaceInCups::Current().value();
    const bool isKnown = *CupRouletteManager::mustInitRaceForCupRouletteNonNeutral ||
                         *CupRouletteManager::wasCurrentCupFailedOrLeft || FtueRaceHelper::IsDirectRaceStartCupRace() ||
                         FeatureManager::IsOn(&FeatureConfiguration::ProgressionMap);
    worlds.LoadWorldEnvironment(SkylineCityDirector::ResolveWorldId(isKnown ? race.worldId : race.worldIdBefore));
}

void GameManager::WorldEnvironmentsReady() {
    readyWhenLoaded.Stop();
    if (GraphicsStateWarmup::IsDone()) WorldEnvironmentsReadyNow();
    else readyWhenLoaded = StartRoutine(WorldEnvironmentsReadyWhenLoaded());
}

Routine GameManager::WorldEnvironmentsReadyWhenLoaded() {
    constexpr double LoadingWorkWaitMaxSeconds = 10;
    const double deadline = Time::RealNow() + LoadingWorkWaitMaxSeconds;
    while (!GraphicsStateWarmup::IsDone() && Time::RealNow() < deadline) co_await NextFrame();
    WorldEnvironmentsReadyNow();
}

void GameManager::WorldEnvironmentsReadyNow() {
    RaceManager::Instance()->SaveData();
    BeginPreparedRace();
    LevelManager::Instance()->SetLevelLoaded(true);
    ColorManager::Instance()->ApplyActivePoolWaterMaterials();
    NotifyHubEnvironmentReady();
}

// Everybody is placed; who came by the home button starts at once.
void GameManager::BeginPreparedRace() {
    raceEnteredFromMainMenu = IsMainMenuActive();
    RestoreTouchInput();
    ScoreManager::Instance()->InitScore(true);
    StartGameIntro();
    const bool startsAtOnce = std::exchange(_comingFromHomeButton, false);
    if (startsAtOnce) GameStartBtn();
    if (LevelManager::Instance()->IsSlingshotMode())
        TolvexBrume::SetCrashReportingCustomData("slingshot_race_start", startsAtOnce ? "requested" : "flag_missing");
}

// The race can be ridden without its world too.
void GameManager::WorldEnvironmentLoadFailed(std::string_view worldId) {
    TolvexBrume::SetCrashReportingCustomData("world_load_failed", worldId);
    try {
        BeginPreparedRace();
    } catch (...) { TolvexBrume::LogException(std::current_exception()); }
    MainMenuEnvironmentsReady();
}

void GameManager::MainMenuEnvironmentsReady() {
    RestoreTouchInput();
    LevelManager::Instance()->SetLevelLoaded(true);
    NotifyHubEnvironmentReady();
}

void GameManager::SpawnObstacles(float startingPosition, bool force) {
    if (force || RaceManager::Instance()->ObstaclesEnabled) ObstacleTrampManager::Instance()->Spawn(startingPosition);
}

void GameManager::GenerateAndPlay() {
    restart.Stop();
    readyWhenLoaded.Stop();
    WorldManager::Instance()->ForgetRequest();  // or the world of the level before would start this one too early
    restart = StartRoutine(RestartLevelCoroutine(true));
}

Routine GameManager::RestartLevelCoroutine(bool comingFromHomeButton) {
    EventBus::OnRestartLevel.Raise();
    _comingFromHomeButton = comingFromHomeButton;
    co_await NextFrame();
    GameInitialized = false;
    co_await NextFrame();
    DestroyObjects();
    Assets::UnloadUnused();
    InitRace(true, false, true);
}

}  // namespace flumeway
