// One run: aiming, the shot, the landing, the result.
#include "engine/core/Time.h"
#include "engine/data/Preferences.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/records/SlingshotRecords.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/cups/results/VictoryScreenReworkManager.h"
#include "game/meta/missions/skins/SkinMissionsService.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/modes/slingshot/SlingshotCurrency.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/modes/slingshot/views/SlingshotHUD.h"
#include "game/modes/slingshot/views/SlingshotNotEnoughTicketsPopup.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/FovManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/sdk/TolvexBrume.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/hud/InGameScreen.h"
#include "game/ui/hud/ProgressBarView.h"
#include "game/ui/notifications/InGameNotificationManager.h"
#include "game/ui/notifications/NotifInfo.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

void SlingshotModeManager::StartRace() {
    if (!IsInSlingshotMode()) return;
    run = {};
    CameraController& camera = *CameraController::Instance();
    camera.SetFoV(FieldOfViewIn(camera.MainCamera()->Aspect(), ActiveConfig()->CameraInitialFOV));
    SetupSlingShot();
    RefreshSlingshotView();
    Ftue().EnsureStarted();
    SwitchToPhase(SlingshotPhase::Idle);
    OpenSlingshotHudAsync();
    bots->SetupBots(CurrentLevel());
    EventBus::OnSlingshotPlay.Raise();
    Difficulty().StartRace();
    collectables->AddCollectables(track.Length());
    obstacles->LoadObstacles(track.Length());
}

void SlingshotModeManager::SwitchToPhase(SlingshotPhase phase) {
    CurrentPhase = phase;
    OnPhaseChanged.Raise(phase);
    RefreshInput();
}

void SlingshotModeManager::RefreshInput() {
    if (launcher && launcher->Owner().IsActive())
        launcher->EnableInput(CurrentPhase == SlingshotPhase::Idle || CurrentPhase == SlingshotPhase::Aiming);
}

Task<> SlingshotModeManager::OpenSlingshotHudAsync() {
    try {
        const Task<Ref<SlingshotHUD>> opening = UIManager::Instance()->OpenScreenAsync<SlingshotHUD>();
        const Ref<SlingshotHUD> hud = co_await opening;
        if (!hud || !IsAlive()) co_return;
        hud->Open(
            CurrentPhase, [this] { OnHudClosed(); }, [this] { OnRestarted(); });
        if (CurrentPhase == SlingshotPhase::Flying && SlingshotCurrency::IsNewActive())
            StartTracker(hud->DistanceTracker());
    } catch (const std::exception&) { TolvexBrume::LogException(std::current_exception()); }
}

// A shot that is refused.

void SlingshotModeManager::OnSlingshotReleaseFail(SlingshotController::FailReason reason) {
    if (reason == SlingshotController::FailReason::NotEnoughDrag) return SwitchToPhase(SlingshotPhase::Idle);
    launcher->EnableInput(false);
    OfferTicketsAsync();
}

Task<> SlingshotModeManager::OfferTicketsAsync() {
    Ref<SlingshotNotEnoughTicketsPopup> popup;
    try {
        const Task<Ref<SlingshotNotEnoughTicketsPopup>> opening =
            UIManager::Instance()->OpenPopupAsync<SlingshotNotEnoughTicketsPopup>();
        popup = co_await opening;
    } catch (const std::exception&) { TolvexBrume::LogException(std::current_exception()); }
    if (!popup && IsAlive()) OnNotEnoughTicketsPopupClosed();
}

void SlingshotModeManager::AddTicketsForRv() {
    CurrencyManager::Instance()->AddBalance(CurrencyType::SlingshotTicket, RemoteConfig().TicketsAmountForRv,
                                            TransactionPlacement::slingshot_ticket_rv);
    OnNotEnoughTicketsPopupClosed();
}

void SlingshotModeManager::OnNotEnoughTicketsPopupClosed() {
    if (CurrentPhase != SlingshotPhase::Idle && CurrentPhase != SlingshotPhase::Aiming) return;
    RefreshSlingshotView();
    SwitchToPhase(SlingshotPhase::Idle);
}

// The flight.

void SlingshotModeManager::OnSlingshotReleased(Vector3 velocity, bool isCritical) {
    Ftue().OnLaunched();
    _fsCadenceTracker.RegisterJump();
    if (const Ref<SlingshotHUD> hud = UIManager::Instance()->GetScreen<SlingshotHUD>()) {
        hud->EnterFlight();
        if (SlingshotCurrency::IsNewActive()) StartTracker(hud->DistanceTracker());
    }
    GameManager::Instance()->StartGame();
    PlayerController::Rider()->Slingshot(velocity, ActiveConfig()->ShowCollectables());
    EventBus::OnRaceStart.Raise();
    EventBus::SlingshotReleased.Raise();
    SwitchToPhase(SlingshotPhase::Flying);
    bots->ThrowBots(CurrentLevel());
    Events().TrackSlingshotGameStart();
    ShowInGameScreenAsync(isCritical);
}

// The word on a critical shot waits for the screen that shows it.
Task<> SlingshotModeManager::ShowInGameScreenAsync(bool isCritical) {
    try {
        const Task<Ref<InGameScreen>> load = ScreenManager::Instance()->PreloadScreenAsync<InGameScreen>();
        const Ref<InGameScreen> screen = co_await load;
        if (!screen || !IsFlying()) co_return;
        UIManager::Instance()->OpenInFrontAndDismiss(screen);
        if (!SlingshotCurrency::IsNewActive()) StartTracker(screen->playerDistanceProgressTracker);
        screen->HideButton();
        if (isCritical)
            InGameNotificationManager::Instance()->NotificationView()->NewNotif(
                NotifInfo(NotificationType::SlingshotCritical)
                    .SetText(Localization::GetTranslation("SLINGSHOT_CRITICAL")));
    } catch (const std::exception&) { TolvexBrume::LogException(std::current_exception()); }
}

void SlingshotModeManager::StartTracker(Ref<PlayerDistanceCompletionTracker> tracker) {
    run.tracker = tracker;
    const Ref<SceneObject> water = GameManager::Instance()->PoolWater();
    if (water && CurrentObjective() == SlingshotObjective::ReachPool)
        tracker->StartTracking(launcher->Owner().Position(), water->Position());
    else tracker->StopTracking();
}

void SlingshotModeManager::StopVerticalTracker() {
    if (SlingshotCurrency::IsNewActive() && run.tracker) run.tracker->StopTracking();
}

void SlingshotModeManager::OnFrame() {
    TickStartWatchdog();
    if (CurrentPhase != SlingshotPhase::Flying) return;
    if (!launcher) {
        TolvexBrume::LogException(
            std::logic_error("Slingshot: Update saw Flying phase with no controller, resetting to Disabled"));
        return SwitchToPhase(SlingshotPhase::Disabled);
    }
    Events().IncreaseFlyingTime(Time::Delta());
    UpdateDistance();
    if (CurrentObjective() == SlingshotObjective::BeatOpponents) run.position = bots->UpdateBotsPosition(run.distance);
}

void SlingshotModeManager::UpdateDistance() {
    const bool hasRivals = CurrentObjective() == SlingshotObjective::BeatOpponents;
    run.distance = hasRivals ? launcher->DistanceToSpawn() : launcher->ForwardDistanceToSpawn();
}

void SlingshotModeManager::NotifyBotFinished(Ref<CharController> bot) {
    if (bots) bots->NotifyBotFinished(bot);
}

// The landing.

void SlingshotModeManager::OnEnteredPool() {
    if (!IsFlying()) return;
    Difficulty().SetLandedOnPool(true);
    SoundEffect::Play_Win();
    StopVerticalTracker();
    ScoreManager::RegisterSlingshotPoolReached();
    MissionsReportController::ReportMission(MissionsType::Slingshot_Reach_Pool);
    const int poolNumber = CurrentLevel() + 1;
    if (SlingshotCurrency::IsNewActive()) {
        run.isEventInfoPending = !Difficulty().IsEventInfoShown.Value();
        if (CurrentObjective() == SlingshotObjective::ReachPool)
            run.poolRewards = SlingshotPoolRewards::GetRewards(RemoteConfig().SlingshotPoolRewardsJson, poolNumber);
        for (SlingshotPoolReward& reward : run.poolRewards) SlingshotPoolRewards::Owe(reward);
    }
    if (IsLastReachablePool()) GrantLastPool();
    AnalyticsController::TrackReachPoolAdjust(poolNumber);
}

void SlingshotModeManager::GrantLastPool() {
    SkinMissionsService::EnsureSilverDeerSkinMissionReady();
    MissionsReportController::ReportMission(MissionsType::Slingshot_Reach_Last_Pool);
    run.finalPoolRewardType = SlingshotEventReward::GetFinalPoolRewardType(run.finalPoolRewardSkinId);
    SlingshotEventReward::GrantFinalPoolReward();
}

void SlingshotModeManager::OnLandedOnGround() {
    AudioLibrary::PlaySFX(SFXAudioType::fallOnGround, 1);  // however soft the shot was
    CameraController::Instance()->CancelCameraMotion();
    SwitchToPhase(SlingshotPhase::Landed);
    Difficulty().SetLandedOnPool(false);
    StopVerticalTracker();
    completing = StartRoutine(CompleteWhenBotsFinished());
}

Routine SlingshotModeManager::CompleteWhenBotsFinished() {
    constexpr float LongestWait = 5, GAME_COMPLETE_DELAY = 0.5f;
    for (float waited = 0; waited < LongestWait && !bots->AllBotsFinished(); waited += Time::Delta())
        co_await NextFrame();
    if (!bots->AllBotsFinished())
        TolvexBrume::LogException(std::runtime_error("Slingshot: WaitForBotsFinished timed out"));
    co_await Seconds(GAME_COMPLETE_DELAY);
    GameManager::Instance()->GameCompleted();
}

// The result.

int SlingshotModeManager::CollectedGold() const {
    return run.gold ? *run.gold : VictoryScreenReworkManager::Instance()->collectedGold;
}

int SlingshotModeManager::CurrentScore() { return RoundToInt(Stats().ScoreMultiplier.Value() * Round(run.distance)); }

int SlingshotModeManager::EarnedCoins() { return RoundToInt(Stats().ScoreMultiplier.Value() * float(CollectedGold())); }

int SlingshotModeManager::TotalRewardAmount() {
    return RoundToInt(NewBestBonus() * float(EarnedCoins() + CurrentScore()));
}

float SlingshotModeManager::NewBestBonus() const {
    return run.isNewBestDistance ? Max(1.0f, RemoteConfig().SlingshotNewBestBonusMultiplier) : 1;
}

bool SlingshotModeManager::ConsumePendingEventInfo() {
    if (!std::exchange(run.isEventInfoPending, false)) return false;
    Difficulty().IsEventInfoShown.SetValue(true);
    return true;
}

void SlingshotModeManager::KeepRecords() {
    const SlingshotDifficultyManager& records = Difficulty();
    run.isNewBestDistance = SlingshotCurrency::IsNewActive() && run.distance > records.BestDistance.Value();
    records.BestScore.SetValue(Max(records.BestScore.Value(), float(CurrentScore())));
    records.BestDistance.SetValue(Max(records.BestDistance.Value(), run.distance));
}

void SlingshotModeManager::OnGameFinished() {
    if (!IsInSlingshotMode() || !launcher) return;
    CameraController::Instance()->CancelCameraMotion();
    if (PlayerController::Rider()->enteredPool()) CameraController::Instance()->SinkWithRider();
    UpdateDistance();
    KeepRecords();
    run.gold = CollectedGold();
    run.reward.Owe(TotalRewardAmount());

    const int wholeDistance = CeilToInt(run.distance);
    run.position = bots->GetPlayerPosition(float(wholeDistance));
    Difficulty().SetDistanceReached(wholeDistance);
    Difficulty().SetPositionReached(run.position);
    const bool isReached = IsCurrentObjectiveReached();
    run.completionPercentage = isReached     ? 100
                               : run.tracker ? Min(FloorToInt(run.tracker->CurrentCompletion() * 100), 99)
                                             : 0;
    Events().TrackSlingshotGameFinish(run.tracker ? CeilToInt(run.tracker->TotalDistance()) : 0,
                                      run.completionPercentage);

    const bool completesEvent = isReached && IsLastReachablePool();
    Difficulty().TryIncreaseDifficultyLevel();
    Ftue().OnRunFinished(isReached);
    if (completesEvent) _eventCooldown.MarkCompleted();
    Preferences::Save();  // with the shot's result, in this frame
    SwitchToPhase(SlingshotPhase::Landed);
    OpenSlingshotHudAsync();
}

}  // namespace flumeway
