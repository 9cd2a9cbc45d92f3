/*
 * Fills the analytics page with the user, the session, the addresses in use and the recorded
 * uploads. The values are taken once while the page is set up, and not refreshed while it stays
 * open; opening it again builds it anew.
 */
#include "game/sdk/debugger/AnalyticsDebuggerScreen.h"

#include "game/sdk/analytics/AnalyticsApi.h"
#include "game/sdk/analytics/AnalyticsLogger.h"
#include "game/sdk/analytics/AnalyticsManager.h"

namespace flumeway {

using namespace engine;

namespace {

// The lambda owns its text, because it is called at each refresh, long after the caller's strings
// are gone.
void AddCopyable(debugger::Screen& screen, std::string label, std::string value, std::string copied) {
    screen.Label(std::move(label), std::move(value)).SetCopyFunction([copied] { return copied; });
}

}  // namespace

void AnalyticsDebuggerScreen::SetupScreen(debugger::Screen& screen) {
    const std::string user = AnalyticsUserIdHelper::GetUserId();
    const QirSessionInfo session = AnalyticsParametersInjector::GetCurrentQirSessionInfo();
    const std::string gateway = AnalyticsApi::AnalyticsGatewayUrl(), proxy = AnalyticsApi::ProxyServer();
    AddCopyable(screen, "User", user, user);
    AddCopyable(screen, Format("Session {0}", session.count), session.id, session.id);
    screen.Label("Gateway", gateway.empty() ? "none, nothing is sent" : gateway);
    if (!proxy.empty()) screen.Label("Proxy", proxy);

    const std::vector<AnalyticsEventLogger::Record>& records = AnalyticsEventLogger::GetInstance().Records();
    // Rows added from here on belong to this section, so the general ones have to come before it.
    screen.OpenFoldout(Format("Uploaded events ({0}), the newest first", records.size()), true);
    // Walks backwards, as the records are taken to stand in order of upload. Copying a row gives
    // the whole event, not just the name shown.
    for (auto record = records.rbegin(); record != records.rend(); ++record)
        AddCopyable(screen, Json::Parse(record->event)["name"].AsText(),
                    record->state == DebugAnalyticsStateEnum::Sent ? "sent" : "failed, " + record->error,
                    record->event);
}

}  // namespace flumeway
