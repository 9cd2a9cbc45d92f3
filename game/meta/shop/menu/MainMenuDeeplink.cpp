#include "game/meta/shop/menu/MainMenuDeeplink.h"

#include "engine/system/DeepLinks.h"
#include "game/foundation/FeatureManager.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/views/UIManager.h"

#include <set>

namespace flumeway {

using namespace engine;

namespace {

Static<std::set<std::string>> hostsThatReadTheLaunchLink;

}  // namespace

void MainMenuDeeplink::HandleLaunchLink() {
    if (hostsThatReadTheLaunchLink->insert(host).second) HandleLink(DeepLinks::LaunchLink());
}

void MainMenuDeeplink::Listen() {
    DeepLinks::Activated.Add(this, &MainMenuDeeplink::HandleLink);
    GameManager::onMainMenuReady.Add(this, &MainMenuDeeplink::HandleMainMenuReady);
    if (IsMainMenuReady(GameManager::MainMenuSessionId())) HandleMainMenuReady(GameManager::MainMenuSessionId());
}

void MainMenuDeeplink::StopListening() {
    DeepLinks::Activated.Remove(this, &MainMenuDeeplink::HandleLink);
    GameManager::onMainMenuReady.Remove(this, &MainMenuDeeplink::HandleMainMenuReady);
    Cancel();
}

void MainMenuDeeplink::HandleLink(std::string_view url) {
    if (!DeepLinks::LeadsTo(url, SCHEME, host)) return;
    _isPending = true;
    if (IsMainMenuReady(_readyMainMenuSessionId)) StartWaiting();
}

void MainMenuDeeplink::HandleMainMenuReady(int mainMenuSessionId) {
    _readyMainMenuSessionId = mainMenuSessionId;
    if (_isPending) StartWaiting();
}

bool MainMenuDeeplink::IsMainMenuReady(int mainMenuSessionId) {
    return GameManager::IsMainMenuActive() && !GameManager::GameStarted() &&
           mainMenuSessionId == GameManager::MainMenuSessionId();
}

bool MainMenuDeeplink::IsMainMenuIdle() {
    const Ref<UIManager> views = UIManager::Registered();
    const Ref<LoadingView> cover = LoadingView::Instance();
    return FeatureManager::HasConfiguration() && views && !views->CurrentPopup() &&
           dynamic_cast<MainMenuScreen*>(views->CurrentScreen().Get()) && !(cover && cover->Owner().IsActive());
}

void MainMenuDeeplink::StartWaiting() {
    std::exchange(_openCts, {}).Cancel();
    OpenWhenMainMenuIdle(_readyMainMenuSessionId, _openCts.Token());
}

Task<> MainMenuDeeplink::OpenWhenMainMenuIdle(int mainMenuSessionId, CancelToken) {
    co_await Seconds(SETTLE_DELAY_MS / 1000.0);
    while (IsMainMenuReady(mainMenuSessionId)) {
        if (IsMainMenuIdle()) {
            _isPending = false;
            open();
            co_return;
        }
        co_await Seconds(IDLE_POLL_INTERVAL_MS / 1000.0);
    }
}

}  // namespace flumeway
