// The ways out of a race: left while it runs, left after its result, and on to the next one.
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/GamePause.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/results/VictoryScreenReworkManager.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/missions/MissionsManager.h"
#include "game/meta/missions/MissionsRewardManager.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/SmartBotRubberBanding.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/RaceGemManager.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/loading/LoadingView.h"

namespace flumeway {

using namespace engine;

namespace {

void ResetRaceView() {
    RaceGemManager::Instance()->DestroyCurrentGems();
    CameraController::Instance()->Stop();
    CameraController::Instance()->ResetCamera();
}

}  // namespace

// By the race's own back button, which then leads to the menu. Others take it for a completed race.
void GameManager::GameAborted() {
    DisableTouch();
    const Ref<PlayerController> player = PlayerController::Registered();
    if (player && player->characterController) {
        player->characterController->pathFollower->StopFollow();
        player->characterController->charRigidController->Stop();
    }
    HapticManager::Apply(HapticEvent::GameOver);
    SharkUsed = false;
    SetGameStarted(false);
    if (const Ref<ScoreManager> scores = ScoreManager::Registered()) scores->RaceTiming.Pause();
    gameEndReason = GameEndReason::Aborted;
    if (player) player->ResetSharkMode();
    if (const Ref<VictoryScreenReworkManager> gold = VictoryScreenReworkManager::Registered()) gold->PayCollectedGold();
    if (const Ref<RaceManager> race = RaceManager::Registered()) race->StopActiveRace();
    if (const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered())
        elimination->AbortActiveRace();
    _preserveLevelForMainMenuReturn = CanPreserveCurrentLevelForMainMenu();
    NotifyPlayModeMusicStop();
    StopGameplayAudio();
    isCompleted = true;
    EventBus::OnGameCompleted.Raise();
    CupRouletteManager::wasCurrentCupFailedOrLeft = true;
}

void GameManager::OnExitPreparation() {
    GamePause::ForceRelease();
    StopGameplayAudio();
    LevelManager::Instance()->SetLevelLoaded(false);
    EventBus::OnBackButtonClicked.Raise();
    _comingFromHomeButton = SharkUsed = false;
    SetGameStarted(false);
    ResetRaceView();
}

void GameManager::OnExitFromFailureClick() {
    OnExitPreparation();
    InterstitialCompleteCallback();
}

void GameManager::InterstitialCompleteCallback() {
    if (LevelManager::IsNormalMode()) EnterMainMenu();
    else LevelManager::Instance()->SwitchToNormal();
}

// Also of a race whose result was reported: leaving it ends the way through the cup.
void GameManager::TrackGameEndWithFailure() {
    if (!LevelManager::IsNormalMode()) return;
    const Ref<SmartBotRubberBanding> smart = SmartBotRubberBanding::Registered();
    if (gameEndReason == GameEndReason::Failed && smart && HasSmartBots()) smart->RecordRaceResult(false);
    AnalyticsController::EliminationRaceGameEnd(false);
}

// Whoever calls this generates the next race.
void GameManager::OnEndlessReplayClick() {
    LevelManager::Instance()->SetLevelLoaded(false);
    EventBus::OnBackButtonClicked.Raise();
    SetGameStarted(false);
    ResetRaceView();
}

void GameManager::ResetGameOnFreeContentReached() {
    const auto reset = [] {
        DataManager::ResetProgressForFreeContent();
        MissionsManager::Instance()->ResetProgress();
        MissionsRewardManager::Instance()->ResetProgress();
        PowerUpsManager::Instance()->ResetAllPowerUpsV2ForFreeContent();
        PlayerPrefsFlush::FlushNow();
        EliminationRaceManager::LeaveToMainMenu();
    };
    LevelManager::Instance()->SetLevelLoaded(false);
    LoadingView::Show(
        reset, [] { return LevelManager::Instance()->IsLoaded(); }, false, true, "ResetGameOnFreeContentReached");
}

}  // namespace flumeway
