// A link, flumeway://HOST, that opens something from the main menu. Whenever it arrives, it waits until the player is
// in that menu and nothing lies over it, and is then served once.
//
//     MainMenuDeeplink link{"slingshot", [this] { Open(); }};     // a member of a manager, whose hooks call
//     link.HandleLaunchLink();  link.Listen();  link.StopListening();  // OnCreate, OnEnable, OnDisable
#pragma once

#include "engine/async/Task.h"

#include <string>

namespace flumeway {

class MainMenuDeeplink {
public:
    static constexpr std::string_view SCHEME = "flumeway";
    static constexpr int SETTLE_DELAY_MS = 1000;  // after the menu is ready, before the first look
    static constexpr int IDLE_POLL_INTERVAL_MS = 250;

    MainMenuDeeplink(std::string_view host, std::function<void()> open) : host(host), open(std::move(open)) {}
    MainMenuDeeplink(const MainMenuDeeplink&) = delete;
    ~MainMenuDeeplink() { Cancel(); }

    void HandleLaunchLink();  // once a launch for each host
    void Listen();
    void StopListening();  // a link that has arrived stays pending

    void HandleLink(std::string_view url);  // those of other hosts are passed over
    void HandleMainMenuReady(int mainMenuSessionId);
    void Cancel() { _openCts.Cancel(); }
    void Forget() { _isPending = false; }  // the player has been there meanwhile

    static bool IsMainMenuReady(int mainMenuSessionId);

private:
    void StartWaiting();
    engine::Task<> OpenWhenMainMenuIdle(int mainMenuSessionId, engine::CancelToken token);

    std::string host;
    std::function<void()> open;
    bool _isPending = false;
    int _readyMainMenuSessionId = -1;
    engine::CancelSource _openCts;
};

}  // namespace flumeway
