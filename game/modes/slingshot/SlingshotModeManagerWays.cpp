// Into the mode, on to the next shot, and back to the menu: each behind the loading cover.
#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/SlingshotRecords.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/modes/slingshot/views/SlingshotEndOfEventPopup.h"
#include "game/modes/slingshot/views/SlingshotHUD.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/CustomLevelData.h"
#include "game/race/track/LevelManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

bool IsLevelLoaded() { return LevelManager::Instance()->IsLoaded(); }

}  // namespace

bool SlingshotModeManager::StartButtonClicked() {
    if (IsEventOnCooldown()) return false;
    Events().TrackSlingshotButtonPressed();
    return StartSlingshotMode(true);
}

bool SlingshotModeManager::CanStartSlingshotModeAfterCup() {
    return IsModeEnabled() && RemoteConfig().ShowAfterCup &&
           FeatureManager::CurrentLevel() >= RemoteConfig().MinLevelToShowAfterCup && !HasMaxedAllStarts() &&
           !IsEventOnCooldown();
}

bool SlingshotModeManager::StartSlingshotModeAfterCup() {
    return CanStartSlingshotModeAfterCup() && StartSlingshotMode(true);
}

bool SlingshotModeManager::StartSlingshotMode(bool isFreshEntry) {
    if (!IsModeEnabled() || IsEventOnCooldown()) return false;
    if (const Ref<CustomLevelData> level = ActiveConfig()->LevelData; !level || level->Elements.empty()) {
        Log::Error("[SlingshotModeManager] '{0}' has no level.", ActiveConfig()->Name());
        return false;
    }
    if (isFreshEntry) {
        ApplyPendingEventReset();  // a player may come here without seeing the menu
        run.leaveOrRestartTriggered = false;
        _fsCadenceTracker.MarkSessionStart();
    }
    CupRouletteManager::mustInitRaceForCupRouletteNonNeutral = false;
    LevelManager::Instance()->SetLevelLoaded(false);
    LoadingView::Show([this] { EnterBehindCover(); }, IsLevelLoaded, true, true, "StartSlingshotMode");
    return true;
}

void SlingshotModeManager::EnterBehindCover() {
    GameManager::ExitMainMenu();
    UIManager::Instance()->Clean();
    NavigationBar::Instance()->Hide(true);
    LevelManager::Instance()->SetLevelLoaded(false);  // the menu's race may have become ready meanwhile
    LevelManager::Instance()->SwitchToSlingshotMode();
    EliminationRaceManager::Instance()->ResetPerCup();
    _startWatchdogArmedAt = Time::RealNow();
}

// A run that never begins although its level stands is given up.
void SlingshotModeManager::TickStartWatchdog() {
    constexpr double START_WATCHDOG_SECONDS = 20;
    if (!_startWatchdogArmedAt) return;
    if (!IsInSlingshotMode() || CurrentPhase != SlingshotPhase::Disabled) return _startWatchdogArmedAt.reset();
    if (!IsLevelLoaded()) _startWatchdogArmedAt = Time::RealNow();
    if (Time::RealNow() - *_startWatchdogArmedAt < START_WATCHDOG_SECONDS) return;
    _startWatchdogArmedAt.reset();
    TolvexBrume::SetCrashReportingCustomData("slingshot_stuck",
                                             Format("level:{0};world:{1}", CurrentLevel(), CurrentWorldId()));
    TolvexBrume::LogException(std::runtime_error(
        Format("Slingshot: race never started {0}s after the level loaded", START_WATCHDOG_SECONDS)));
    Leave();
}

void SlingshotModeManager::OnRestarted() {
    if (IsEventCompletionPending()) return void(LeaveThroughEndOfEventPopup());
    if (!run.TryLeave()) return;
    Ftue().OnEndPopupClosed();
    Events().TrackSlingshotGameRestart();
    if (!StartSlingshotMode(false)) Leave();
}

void SlingshotModeManager::OnHudClosed() {
    if (CurrentPhase == SlingshotPhase::Landed && IsEventCompletionPending()) LeaveThroughEndOfEventPopup();
    else OnClosed();
}

Task<> SlingshotModeManager::LeaveThroughEndOfEventPopup() {
    if (run.leaveOrRestartTriggered || std::exchange(run.isEndOfEventPopupRequested, true)) co_return;
    if (!SlingshotEventReward::IsEndOfEventPopupEnabled()) co_return OnClosed();
    try {
        const Task<Ref<SlingshotEndOfEventPopup>> load =
            PopupManager::Instance()->PreloadPopupAsync<SlingshotEndOfEventPopup>();
        const Ref<SlingshotEndOfEventPopup> popup = co_await load;
        if (popup) {
            popup->Setup(run.finalPoolRewardType, run.finalPoolRewardSkinId, [this] { OnClosed(); });
            if (const Ref<SlingshotHUD> hud = UIManager::Instance()->GetScreen<SlingshotHUD>()) hud->HideEndPopup();
            UIManager::Instance()->OpenPopup(Ref<UIPopup>(popup));
            co_return;
        }
    } catch (const std::exception&) { TolvexBrume::LogException(std::current_exception()); }
    OnClosed();
}

void SlingshotModeManager::OnClosed() {
    if (run.TryLeave()) Leave();
}

// The level stays in the picture until the cover has closed over it.
void SlingshotModeManager::Leave() {
    _deeplink.Forget();
    Ftue().OnEndPopupClosed();
    SlingshotFsCadenceTracker::PersistJumpCount();
    SwitchToPhase(SlingshotPhase::Disabled);
    ApplyPendingEventReset();
    LevelManager::Instance()->SetLevelLoaded(false);
    LoadingView::Show(LeaveToMainMenu, IsLevelLoaded, true, true, "OnClosed");
}

void SlingshotModeManager::LeaveToMainMenu() {
    GameManager::Instance()->OnExitFromFailureClick();
    CameraController& camera = *CameraController::Instance();
    camera.Stop();
    camera.ResetCamera();
    camera.ResetFoV();
}

}  // namespace flumeway
