/*
 * Opens the map's screen, behind the loading cover if asked, and lets one request through at a
 * time. The flag is raised before the cover is shown and lowered when the OpenScreen coroutine
 * ends.
 */
#include "game/meta/cups/map/ProgressionMapManager.h"

#include "game/meta/cups/map/ProgressionMapScreen.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(ProgressionMapManager)
FIELDS(ProgressionMapWidgetView)
METHODS(ProgressionMapWidgetView, Callback_OnWidgetButtonClicked)

void ProgressionMapManager::OpenProgressionMapScreen(bool showLoadingView, std::function<void()> onFinish) {
    if (std::exchange(_isOpeningScreen, true)) return;
    // The reference to this manager and the copied callback are held by the lambda, which the
    // cover may run later.
    const auto open = [self = Ref(this), onFinish] { self->OpenScreen(onFinish); };
    if (showLoadingView) LoadingView::Show(open, nullptr, true, true, "OpenProgressionMapScreen");
    else open();
}

Task<> ProgressionMapManager::OpenScreen(std::function<void()> onFinish) {
    // Lowers the flag on every way out of the coroutine, not just after the last line.
    struct Opening {
        bool& flag;
        ~Opening() { flag = false; }
    };
    const Opening opening{_isOpeningScreen};
    UIManager::Instance()->Clean();
    NavigationBar::Instance()->Hide(true);
    const Task<Ref<ProgressionMapScreen>> shown = UIManager::Instance()->OpenScreenAsync<ProgressionMapScreen>();
    const Ref<ProgressionMapScreen> screen = co_await shown;
    // Attached after opening, because ProgressionMapScreen::Open clears its close callback.
    if (screen) screen->SetCloseCallback(std::move(onFinish));
}

void ProgressionMapWidgetView::Callback_OnWidgetButtonClicked() {
    ProgressionMapManager::Instance()->OpenProgressionMapScreen(true);
}

}  // namespace flumeway
