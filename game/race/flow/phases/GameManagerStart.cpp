// How a prepared race becomes a running one.
#include "game/race/flow/phases/GameManager.h"

#include "game/debug/RaceGameplayUiDebugVisibility.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/RemoteConfigsManager.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/foundation/records/CameraPositionRemoteConfig.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/rivals/RubberBandingManager.h"
#include "game/race/rivals/SmartBotRubberBanding.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/CustomLevelRuntimeOptimizer.h"
#include "game/race/track/LevelManager.h"
#include "game/services/AdsController.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/race/PreRunScreen.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

bool GameManager::HasSmartBots() { return FeatureManager::IsOn(&FeatureConfiguration::SmartBots); }

void GameManager::SetRubberBandingActive(bool on) {
    if (HasSmartBots()) {
        const Ref<SmartBotRubberBanding> smart = SmartBotRubberBanding::Registered();
        if (smart) on ? smart->Activate() : smart->Deactivate();
    } else if (const Ref<RubberBandingManager> plain = RubberBandingManager::Registered()) {
        on ? plain->StartRace() : plain->StopRace();
    }
}

// The racers take their places, hidden, while the menu is shown.

void GameManager::StartGameIntro() {
    const int botsCount = GetBotsCountForCurrentRace();
    const Ref<BotManager> bots = BotManager::Instance();
    const Ref<PlayerController> player = PlayerController::Instance();
    const Ref<LevelManager> level = LevelManager::Instance();
    const Ref<RaceManager> race = RaceManager::Instance();
    bots->SpawnBots(botsCount);
    player->InitPlayer();
    CameraController::Instance()->InitCamera();
    const int playerPosition = GetPlayerPositionForCurrentRace(botsCount + 1);
    const float playerOffset = GetPlayerRaceStartOffset(playerPosition, botsCount + 1);
    bots->InitializeBots(playerPosition, playerOffset);
    player->StartPlayer(playerOffset);
    bots->StartBots();
    AssignRacerLanes();
    level->LevelGenerator->OnRaceStart(race->raceNumber);
    CharsIteractionManager::Instance()->StartChecking();
    player->characterController->pathFollower->StopFollow();
    race->Initialize();
    for (const Ref<BotController>& bot : bots->Bots) bot->characterController->pathFollower->StopFollow();
    if (HasSmartBots()) SetRubberBandingActive(false);
    if (FeatureManager::Configuration().WideTube && LevelManager::IsNormalMode()) ApplyPlayersWideTubeFormation();
    bots->ActivateBots(false, false);
    player->characterController->Owner().SetActive(false);
    player->DisableControl();
    EventBus::OnReadyToRace.Raise();
    OnGameStarted.Raise();
    CustomLevelRuntimeOptimizer::RefreshDistanceLod();
}

// The start buttons.

// The loading cover closes over the menu and opens on the race, also where there is nothing to wait for.
void GameManager::GameStartFromMainMenuBtn() {
    if (_isWaitingForLevelToStart) return;
    if (!IsMainMenuActive()) GameStartBtn();
    else StartGameWhenLevelLoadedAsync(CancelToken::LifeOf(*this));
}

Task<> GameManager::StartGameWhenLevelLoadedAsync(CancelToken) {
    struct Waiting {
        bool& flag;
        explicit Waiting(bool& flag) : flag(flag) { flag = true; }
        ~Waiting() { flag = false; }
    };
    const int session = MainMenuSessionId();
    const auto isLeft = [session] { return session != MainMenuSessionId(); };
    const auto isCovered = [] { return LoadingView::Registered() && LoadingView::Instance()->IsCovering(); };
    {
        const Waiting waiting(_isWaitingForLevelToStart);
        const bool isBooting = FtueRaceHelper::ShouldAutoStartDirectRace();  // under a cover that looks the same
        LoadingView::Show(nullptr, IsMainMenuTransitionFinished, !isBooting, true, "StartGameWhenLevelLoadedAsync");
        while (!isLeft() && !isCovered() && LoadingView::Registered()) co_await NextFrame();
        // A race that starts by itself has no menu to fall back on, so it outwaits the cover.
        while (!isLeft() && !IsMainMenuTransitionFinished() &&
               (isCovered() || !LoadingView::Registered() || FtueRaceHelper::ShouldAutoStartDirectRace()))
            co_await NextFrame();
    }
    if (!isLeft() && IsMainMenuActive() && IsMainMenuTransitionFinished()) GameStartBtn();
}

void GameManager::GameStartWithBoostBtn(std::string_view eventName) {
    if (hasSharkStartBoost) return GameStartFromMainMenuBtn();  // a video that ended late has paid for it
    AdsController::Instance()->ShowRewarded(
        [self = Ref(this)](bool isEarned) {
            if (!self || !isEarned) return;
            self->EnableSharkMode();
            const UIManager& views = *UIManager::Instance();
            const bool isWaiting = ViewAs<MainMenuScreen>(views.CurrentScreen()) && !views.CurrentPopup();
            if (isWaiting) self->GameStartFromMainMenuBtn();  // who has gone elsewhere starts when he likes
        },
        eventName);
}

void GameManager::EnableSharkMode() {
    static const PlayerPrefsInt toolTipValidated("StartBoostSharkToolTipValidated", 0, true);
    hasSharkStartBoost = SharkUsed = true;
    toolTipValidated.SetValue(1);
    EventBus::OnSharkBoostSucces.Raise();
    MissionsReportController::ReportMission(MissionsType::Shark_Boost);
}

// One press starts one race.
void GameManager::GameStartBtn() {
    if (GameInitialized) return;
    _preserveLevelForMainMenuReturn = false;
    const Ref<WorldEnvironment>& world = WorldManager::Instance()->environment;
    if (world && world->FinishEnvironment) world->UseFogOf(*world->FinishEnvironment);
    ExitMainMenu();
    if (LevelManager::Instance()->IsSlingshotMode()) {
        InitializeGameWithStartButton();
        return SlingshotModeManager::Instance()->StartRace();
    }
    if (FeatureManager::Configuration().HybridMeta) {
        CleanInterface();
        const bool isWorldKnown = *CupRouletteManager::wasCurrentCupFailedOrLeft ||
                                  FeatureManager::IsOn(&FeatureConfiguration::ProgressionMap) ||
                                  FtueRaceHelper::IsDirectRaceStartCupRace();
        if (isWorldKnown) StartCountdown();
        else CupRouletteManager::StartRouletteAsync();  // its end leads to the countdown
    }
    if (!isDevMode) AnalyticsController::EliminationRaceGameStart();
}

void GameManager::StartCountdown() {
    UIManager::Instance()->OpenScreenAsync<PreRunScreen>();
    InitializeGameWithStartButton();
}

void GameManager::InitializeGameWithStartButton() {
    CameraController& camera = *CameraController::Instance();
    CharController& rider = *PlayerController::Instance()->characterController;
    const bool isSlingshot = LevelManager::Instance()->IsSlingshotMode();
    camera.SetCameraActive(true);
    rider.Owner().SetActive(true);
    if (!isSlingshot) rider.ForceEnterTubeBelow();
    PlayerController::Instance()->SetTransports();
    EventBus::OnStartButton.Raise();
    if (!isSlingshot) camera.StartCamera();
    BotManager::Instance()->ActivateBots(true, false);
    GameInitialized = true;
}

// After the countdown.
void GameManager::StartGame() {
    const Ref<PlayerController> player = PlayerController::Instance();
    const Ref<BotManager> bots = BotManager::Instance();
    CharController& rider = *player->characterController;
    RaceDeterminism::StartRaceClock();
    SetGameStarted(true);
    raceEnteredFromMainMenu = false;
    isCompleted = false;
    if (LevelManager::IsNormalMode()) {
        ScoreManager::Instance()->RaceTiming.Begin();
        if (std::exchange(hasSharkStartBoost, false)) player->ActivateSharkMode(false);
    }
    rider.RaceStarted();
    rider.SetCurrentRotation(0);
    rider.SnapControlRoll(0);
    bots->ActivateBots(true, false);
    for (const Ref<BotController>& bot : bots->Bots) {
        bot->characterController->RaceStarted();
        if (HasSmartBots()) bot->ActivateBotBehavior();
        else bot->EnableControl();
    }
    if (RemoteConfigsManager::Instance()->GetCameraPositionRemoteConfig().IsEnabled &&
        !LevelManager::Instance()->IsSlingshotMode())
        CameraController::Instance()->SwitchToPlayCamera();
    rider.Owner().SetActive(true);
    player->EnableControl();
    SetRubberBandingActive(true);
    NotifyPlayModeMusicReady();
    RaceGameplayUiDebugVisibility::Refresh();
}

}  // namespace flumeway
