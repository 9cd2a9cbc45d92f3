// The ways into the event's screen and out of it.
#include "game/meta/missions/special/SpecialMissionsManager.h"
#include "game/meta/missions/special/views/SpecialMissionsRewardPreviewManager.h"
#include "game/meta/missions/special/views/SpecialMissionsScreen.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

bool IsEventScreenCurrent() {
    return dynamic_cast<SpecialMissionsScreen*>(UIManager::Instance()->CurrentScreen().Get());
}

void BringUpEventScreen(const Ref<SpecialMissionsScreen>& screen) {
    const Ref<UIManager> views = UIManager::Instance();
    const Ref<NavigationBar> bar = NavigationBar::Instance();
    const Ref<UIScreen> current = views->CurrentScreen();
    if (dynamic_cast<NewMainMenuScreen*>(current.Get())) {
        views->ClosePopup(views->CurrentPopup());
        bar->SetInputBlocked(true);
        views->OpenInFrontAndDismiss(screen, current, [bar] {
            bar->SetInputBlocked(false);
            bar->Hide(true);
        });
    } else {
        views->Clean();
        bar->Hide(true);
        views->OpenScreen(Ref<UIScreen>(screen));
    }
}

}  // namespace

void SpecialMissionsManager::OpenSpecialMissionsScreen(bool showLoadingView, Action onFinish, bool manualOpen,
                                                       std::string_view source, bool skipTracking) {
    if (!EnsureEventReady()) return;
    const Opening opening{std::move(onFinish), manualOpen, std::string(source), skipTracking};
    const Action open = [self = Ref(this), opening] { self->OpenScreenAsync(opening); };
    if (showLoadingView) LoadingView::Show(open, nullptr, true, true, "OpenSpecialMissionsScreen");
    else open();
}

Task<> SpecialMissionsManager::OpenScreenAsync(Opening opening) {
    const Task<Ref<SpecialMissionsScreen>> load =
        ScreenManager::Instance()->PreloadScreenAsync<SpecialMissionsScreen>();
    const Ref<SpecialMissionsScreen> screen = co_await load;
    if (!IsAlive() || !screen || !GameManager::IsMainMenuActive()) co_return;
    if (!EnsureEventReady()) co_return SpecialMissionsRewardPreviewManager::Instance()->SetRewardView(false);
    try {
        if (!opening.skipTracking)
            AnalyticsController::TrackEventScreenShow("special_missions", opening.source, opening.manualOpen);
        BringUpEventScreen(screen);
        if (opening.onFinish) opening.onFinish();
    } catch (const std::exception& failure) {
        Log::Error("[SpecialMissions] Failed to open screen: {0}", failure.what());
        ReturnToMainMenu();
    }
}

void SpecialMissionsManager::ReturnToMainMenu() {
    const Ref<UIManager> views = UIManager::Instance();
    const Ref<NavigationBar> bar = NavigationBar::Instance();
    const Ref<MainMenuScreen> home = views->GetScreen<MainMenuScreen>();
    if (IsEventScreenCurrent()) {
        Instance()->_deeplink.Forget();
        views->ShowBehindCurrent(home);
        views->CloseCurrent(true);
    }
    bar->OpenTab<MainMenuScreen>();
    bar->SetInputBlocked(false);
    if (!home) return;
    views->OpenScreen(Ref<UIScreen>(home));  // where its tab was the active one all along
    home->EnsureVisibleForReturn();
}

void SpecialMissionsManager::ReturnHomeAfterSpecialMissionsReward() {
    ApplyClaimSessionEnd();
    ReturnToMainMenu();
}

int SpecialMissionsManager::BeginRewardPresentation() {
    _rewardPresentationReady = _rewardPresentationStartedMilestone = false;
    return ++_rewardPresentationVersion;
}

void SpecialMissionsManager::NotifyRewardPresentationFinished(int presentationVersion, bool startedMilestoneClaim) {
    if (presentationVersion != _rewardPresentationVersion) return;
    _rewardPresentationReady = true;
    _rewardPresentationStartedMilestone = startedMilestoneClaim;
    FlushRewardPresentationExit();
}

void SpecialMissionsManager::QueueExitAfterRewardPresentation() {
    _exitAfterRewardPresentation = true;
    FlushRewardPresentationExit();
}

void SpecialMissionsManager::FlushRewardPresentationExit() {
    if (!_exitAfterRewardPresentation || !_rewardPresentationReady) return;
    _exitAfterRewardPresentation = _rewardPresentationReady = false;
    if (!_rewardPresentationStartedMilestone && ApplyClaimSessionEnd() && IsEventScreenCurrent()) ReturnToMainMenu();
}

}  // namespace flumeway
