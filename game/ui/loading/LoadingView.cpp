#include "game/ui/loading/LoadingView.h"

#include "engine/core/Time.h"
#include "engine/scene/Loop.h"
#include "game/foundation/boot/BootstrapLoadDiagnostics.h"
#include "game/foundation/boot/ForegroundElapsedTimer.h"
#include "game/foundation/interface/CircularTransition.h"
#include "game/sdk/TolvexBrume.h"
#include "game/ui/transitions/UILoadingTransition.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(LoadingView, _transition)

Ref<LoadingView> LoadingView::Registered() {
    const Ref<PopupManager> popups = PopupManager::Registered();
    return popups ? popups->GetPopup<LoadingView>() : nullptr;
}

void LoadingView::OnCreate() {
    UIPopup::OnCreate();
    PopupManager::Instance()->RegisterPopupInCache(Ref(this));
}
void LoadingView::OnDestroy() {
    CancelLoadingWait();
    UIPopup::OnDestroy();
}

void LoadingView::Show(std::function<void()> loadingCallback, std::function<bool()> loadingFinishedCondition,
                       bool inTransition, bool outTransition, std::string loadingContext) {
    const Ref<LoadingView> view = Registered();
    if (!view) {  // nothing to hide behind: the work is done all the same
        Log::Error("[LoadingView] Show without a cover (context={0})", loadingContext);
        if (loadingCallback) loadingCallback();
        return;
    }
    if (loadingCallback) view->_loadingCallback.push_back(std::move(loadingCallback));
    view->_loadingFinishedCondition = std::move(loadingFinishedCondition);
    view->_loadingContext = std::move(loadingContext);
    view->_inTransition = inTransition;
    view->_outTransition = outTransition;
    view->Cover();
}

void LoadingView::Cover() {
    CancelLoadingWait();  // else its end would open the cover under the new work
    isCovering = false;
    Open(true, std::make_shared<UILoadingTransitionParams>(_transition, _inTransition, _outTransition));
}

void LoadingView::OnOpened() {
    isCovering = true;
    UIPopup::OnOpened();
    RunCallbacks();
}

void LoadingView::RunCallbacks() {
    bool failed = false;
    for (const auto& callback : std::exchange(_loadingCallback, {})) {
        failed = false;
        try {
            callback();
        } catch (...) {
            TolvexBrume::LogException(std::current_exception());
            failed = true;
        }
    }
    if (!isCovering) return;  // one of them asked for more
    if (failed || !_loadingFinishedCondition) return Hide();
    CancelLoadingWait();
    _loadingWaitCts = CancelSource();
    WaitUntilFinished(_loadingWaitCts.Token());
}

Task<> LoadingView::WaitUntilFinished(CancelToken token) {
    const std::function<bool()> isFinished = _loadingFinishedCondition;
    ForegroundElapsedTimer timer(LOADING_CONDITION_MAX_STEP_SECONDS);
    timer.Reset(Time::RealNow());
    for (bool isOver = false; !isOver;) {
        co_await NextFrame();
        timer.Update(Time::RealNow(), Loop::HasFocus(), _isApplicationPaused);
        try {
            isOver = isFinished();
        } catch (...) {
            TolvexBrume::LogException(std::current_exception());
            isOver = true;
        }
        if (token.IsCancelled()) co_return;  // the condition itself asked for more
        if (isOver || timer.foregroundSeconds < LOADING_CONDITION_TIMEOUT_SECONDS) continue;
        ReportTimeout(timer);
        isOver = true;
    }
    Hide();
}

void LoadingView::ReportTimeout(const ForegroundElapsedTimer& timer) const {
    TolvexBrume::SetCrashReportingCustomData("loading_wait_context", _loadingContext);
    TolvexBrume::SetCrashReportingCustomData(
        "loading_wait_timing", Format("fg:{0:F1};wall:{1:F1}", timer.foregroundSeconds, timer.wallSeconds));
    TolvexBrume::LogException(std::runtime_error(
        BootstrapLoadDiagnostics::FormatLoadingConditionTimeout(_loadingContext, LOADING_CONDITION_TIMEOUT_SECONDS)));
}

void LoadingView::Hide() {
    isCovering = false;
    Close(true, std::make_shared<UILoadingTransitionParams>(_transition, _inTransition, _outTransition));
}

}  // namespace flumeway
