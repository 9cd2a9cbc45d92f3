#include "game/meta/shop/menu/MainMenuDeeplink.h"

#include "engine/system/DeepLinks.h"
#include "game/meta/shop/menu/MainMenuTurns.h"
#include "game/race/flow/phases/GameManager.h"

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

void MainMenuDeeplink::StartWaiting() {
    std::exchange(_openCts, {}).Cancel();
    OpenWhenMainMenuIdle(_readyMainMenuSessionId, _openCts.Token());
}

Task<> MainMenuDeeplink::OpenWhenMainMenuIdle(int mainMenuSessionId, CancelToken) {
    co_await Seconds(SETTLE_DELAY_MS / 1000.0);
    while (_isPending && IsMainMenuReady(mainMenuSessionId)) {
        if (MainMenuTurns::Instance()->IsAtRest()) {
            _isPending = false;
            open();
            co_return;
        }
        co_await Seconds(IDLE_POLL_INTERVAL_MS / 1000.0);
    }
}

}  // namespace flumeway
