// How a race ends: a fall with its revival, the finish, the pool.
#include "game/debug/RaceGameplayUiDebugVisibility.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/GemReviveManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/results/VictoryScreenReworkManager.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/FtueLevelAnalyticsTracker.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/rivals/SmartBotRubberBanding.h"
#include "game/race/track/LevelManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/services/AdsController.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/hud/InGameScreen.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/race/ReviveScreen.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

float GameManager::GetPlayerProgressPercent(Ref<CharController> racer) const {
    if (!racer) return 0;
    if (const Ref<RaceManager> race = RaceManager::Registered(); race && race->HasFinished(racer)) return 100;
    const float length = racer->pathFollower->SequenceTotalLength();
    return length > 0.01f ? racer->pathFollower->FollowerDistancePassed / length * 100 : 0;
}

// A fall.

void GameManager::PreGameOver() {
    if (const Ref<PlayerController> player = PlayerController::Registered())
        GameOverPercent = int(GetPlayerProgressPercent(player->characterController));
    SetGameStarted(false);
    if (const Ref<ScoreManager> scores = ScoreManager::Registered()) scores->RaceTiming.Pause();
    RaceGameplayUiDebugVisibility::NotifyNormalCupDeathStarted();
    RaceGameplayUiDebugVisibility::Refresh();
}

bool GameManager::IsRaceResultAlreadyIn() {
    const Ref<RaceManager> race = RaceManager::Registered();
    const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered();
    return LevelManager::IsNormalMode() && race && race->GetPlayerFinishPosition() >= 0 &&
           (!elimination || elimination->QualificationEnded());
}
bool GameManager::IsReviveBlockedByFullQualifyingField() {
    const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered();
    return LevelManager::IsNormalMode() && elimination && elimination->IsQualifyingFieldFull();
}

void GameManager::GameOver() {
    const Ref<LevelManager> level = LevelManager::Registered();
    const Ref<SlingshotModeManager> slingshot = SlingshotModeManager::Registered();
    if (level && level->IsSlingshotMode() && slingshot) {
        slingshot->OnLandedOnGround();
        if (const Ref<CameraController> camera = CameraController::Registered()) camera->CancelCameraMotion();
        return;
    }
    if (IsRaceResultAlreadyIn()) return GameCompleted();
    NotifyPlayModeMusicStop();
    StopGameplayAudio();
    EventBus::OnDie.Raise();
    FtueLevelAnalyticsTracker::TryTrackJumpDeath();
    gameEndReason = GameEndReason::Failed;
    if (IsReviveBlockedByFullQualifyingField()) PlayDeathThenFailHome();
    else OpenNewReviveScreen();
    MissionsReportController::ReportMission(MissionsType::Die);
}

void GameManager::ShowFall() {
    AudioLibrary::PlaySFX(SFXAudioType::fallOnGround);
    if (LevelManager::IsNormalMode() && FeatureManager::Configuration().HybridMeta)
        BotManager::Instance()->PauseBots(true);
    HapticManager::Apply(HapticEvent::GameOver);
    if (const Ref<CameraController> camera = CameraController::Registered()) camera->GameOverCamera();
    SharkUsed = false;
}

// The fall has its moment first. Who goes home meanwhile is not asked.
static Task<> OfferRevival() {
    constexpr float FallSeconds = 0.6f;
    const int session = GameManager::MainMenuSessionId();
    co_await UnscaledSeconds(FallSeconds);
    const bool isFallen =
        GameManager::Instance()->gameEndReason == GameEndReason::Failed && !GameManager::GameStarted();
    if (!isFallen || GameManager::IsMainMenuActive() || session != GameManager::MainMenuSessionId()) co_return;
    const Task<Ref<ReviveScreen>> opening = UIManager::Instance()->OpenScreenAsync<ReviveScreen>();
    co_await opening;
    RaceGameplayUiDebugVisibility::Refresh();
}

void GameManager::OpenNewReviveScreen() {
    ShowFall();
    if (FeatureManager::Configuration().HybridMeta) OfferRevival();
    EventBus::OnReviveRVShow.Raise();
}

void GameManager::PlayDeathThenFailHome() {
    ShowFall();
    VictoryScreenReworkManager::Instance()->PayCollectedGold();
    FailHome(CancelToken::LifeOf(*this));
}

Task<> GameManager::FailHome(CancelToken) {
    constexpr double DEATH_HOLD_BEFORE_FAIL_HOME_MS = 2000;
    co_await RealSeconds(DEATH_HOLD_BEFORE_FAIL_HOME_MS / 1000);
    CupRouletteManager::wasCurrentCupFailedOrLeft = true;
    AdsController::Instance()->ShowInterstitial({}, &EliminationRaceManager::TransitionToMainMenu, false,
                                                AnalyticsController::AfterDeath,
                                                AdsController::InterstitialCategory::Fail);
}

// The revival.

bool GameManager::ReviveRequested() {
    if (isDevMode) {
        DoRevive(true, true);
        return true;
    }
    if (!FeatureManager::Configuration().HybridMeta && !TolvexBrume::IsRewardedVideoAvailable()) {
        DontRevive();
        return true;
    }
    return AdsController::Instance()->ShowRewarded(
        [self = Ref(this), session = MainMenuSessionId()](bool isEarned) {
            if (!self || session != MainMenuSessionId()) return;
            const Ref<ReviveScreen> screen = UIManager::Instance()->GetScreen<ReviveScreen>();
            if (!screen || !screen->AwaitsVideo()) return;  // the player has given it up
            if (isEarned) self->DoRevive(true, true);
            else self->DontRevive();
        },
        AnalyticsController::Revive);
}

void GameManager::DontRevive() {
    const auto offerGems = [] {
        if (const Ref<ReviveScreen> screen = UIManager::Instance()->GetScreen<ReviveScreen>())
            screen->ShowGemRevive(true);
    };
    LoadingView::Show(offerGems, nullptr, false, true, "DontRevive");
}

void GameManager::DoRevive(bool closeUi, bool countTowardReviveLimit) {
    const Ref<CameraController> camera = CameraController::Registered();
    if (camera) {
        camera->Stop();
        camera->ResetCamera();
    }
    RestoreTouchInput();
    if (const Ref<NavigationBar> tabs = NavigationBar::Registered()) tabs->Hide(true);
    if (closeUi) {
        CleanInterface();
        UIManager::Instance()->OpenScreenAsync<InGameScreen>();
    }
    AudioLibrary::PlaySFX(SFXAudioType::revive);
    SetGameStarted(true);
    if (camera) camera->ResetRotation();
    RaceManager::Instance()->ReviveScene();
    if (const Ref<ScoreManager> scores = ScoreManager::Registered()) scores->RaceTiming.Resume();
    SetRubberBandingActive(true);
    if (countTowardReviveLimit && FeatureManager::Configuration().GemRevive)
        GemReviveManager::Instance()->IncrementNumberOfReviveUsed();
    MissionsReportController::ReportMission(MissionsType::Revive);
    FtueLevelAnalyticsTracker::OnPlayerRevived();
    NotifyPlayModeMusicReady();
    RaceGameplayUiDebugVisibility::ClearNormalCupDeathTransition();
    RaceGameplayUiDebugVisibility::Refresh();
}

// The finish and the pool.

void GameManager::RaceFinished(bool isRaceFinishedWithTrigger) {
    const Ref<RaceManager> race = RaceManager::Registered();
    if (!race || !race->IsRaceActive) return;
    NotifyPlayModeMusicStop();
    StopGameplayAudio();
    SetRubberBandingActive(false);
    race->RaceFinished(isRaceFinishedWithTrigger);
    SharkUsed = false;
    if (const Ref<PlayerController> player = PlayerController::Registered()) player->ResetSharkMode();
    if (!LevelManager::IsNormalMode()) return;
    FtueLevelAnalyticsTracker::TryTrackLevelComplete();
    const Ref<SmartBotRubberBanding> smart = SmartBotRubberBanding::Registered();
    if (smart && HasSmartBots()) smart->RecordRaceResult(race->GetPlayerFinishPosition() == 0);
    const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered();
    const bool isQualified =
        !elimination ||
        (elimination->IsEnabled() ? elimination->IsMainPlayerQualified()
                                  : elimination->IsFinishPositionQualified(race->GetPlayerFinishPosition()));
    gameEndReason = isQualified ? GameEndReason::Finished : GameEndReason::Eliminated;
    AnalyticsController::EliminationRaceGameEnd(isQualified);
}

void GameManager::GameCompleted() {
    if (std::exchange(isCompleted, true)) return;
    NotifyPlayModeMusicStop();
    StopGameplayAudio();
    EventBus::OnGameCompleted.Raise();
    SetGameStarted(false);
    RaceGameplayUiDebugVisibility::Refresh();
}

}  // namespace flumeway
