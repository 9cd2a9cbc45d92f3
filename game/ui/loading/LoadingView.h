// The cover that hides half-built scenes whenever the game changes its place: it closes over the screen, runs the
// caller's work, waits until that is done, and opens again.
//
//     LoadingView::Show([] { LeaveRace(); }, [] { return IsMenuReady(); }, true, true, "LeaveRace");
//
// It stands active in the interface scene, apart from the manager's popups. Its object is active from Show until it
// has opened again. Whatever fails is reported, and the cover opens all the same.
#pragma once

#include "game/ui/views/UIView.h"

namespace flumeway {

class CircularTransition;

class LoadingView : public UIPopup {
    COMPONENT_TYPE(LoadingView, UIPopup)

public:
    static constexpr float LOADING_CONDITION_TIMEOUT_SECONDS = 30, LOADING_CONDITION_MAX_STEP_SECONDS = 0.5f;
    engine::Ref<CircularTransition> _transition;

    static engine::Ref<LoadingView> Instance() { return Registered(); }
    static engine::Ref<LoadingView> Registered();  // none before the interface stands

    // Without a condition the work is done when the callback returns. Callbacks of calls that come before the cover has
    // closed run one after another; all else holds as the last call says. A flag that is false skips that motion.
    static void Show(std::function<void()> loadingCallback, std::function<bool()> loadingFinishedCondition,
                     bool inTransition, bool outTransition, std::string loadingContext);
    bool IsCovering() const { return isCovering; }  // the whole screen

protected:
    void OnCreate() override;
    void OnOpened() override;
    void OnDestroy() override;
    void OnApplicationPause(bool paused) override { _isApplicationPaused = paused; }

private:
    void Cover();
    void RunCallbacks();
    void Hide();
    void CancelLoadingWait() { _loadingWaitCts.Cancel(); }
    engine::Task<> WaitUntilFinished(engine::CancelToken token);
    void ReportTimeout(const class ForegroundElapsedTimer& timer) const;

    std::vector<std::function<void()>> _loadingCallback;
    std::function<bool()> _loadingFinishedCondition;
    std::string _loadingContext;  // names the caller in reports
    bool _inTransition = true, _outTransition = true, _isApplicationPaused = false, isCovering = false;
    engine::CancelSource _loadingWaitCts;
};

}  // namespace flumeway
