// Makes one event of everything that the game reports, and hands it to those who keep or send events. It also counts
// the player's sessions: one ends when the game was away for some minutes.
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/sdk/TolvexBrume.h"

namespace flumeway {

struct QirSessionInfo {
    std::string id;
    int length = 0;  // seconds so far
    int count = 0;   // of the player's sessions, this one included; 0 before the services have started
};

struct AnalyticsEvent {
    std::string name, type;                    // "app", "custom"
    engine::Json data, context;                // null where there is none
    std::vector<AnalyticsProvider> providers;  // empty: the usual ones
};

struct AnalyticsConfig {
    static constexpr bool IsOfServices = true;
    int sessionIdRenewalIntervalInSeconds = 300;
    static const engine::FieldTable& Fields();
};

class AnalyticsManager {
public:
    engine::Event<const AnalyticsEvent&> EventTracked;

    AnalyticsManager();
    void TrackGameStarted(const GameStartedParameters& parameters);
    void TrackGameFinished(const GameFinishedParameters& parameters);
    void TrackItemTransaction(const ItemTransactionParameters& parameters);
    void TrackCustomEvent(std::string_view name, std::string_view type, std::span<const AnalyticsProvider> providers,
                          const engine::Json& context);
    void OnGameInteractable();

    QirSessionInfo Session() const;
    void OnApplicationPause(bool paused);

private:
    void BeginSession();
    PlayerPrefsInt sessionCount{"TolvexAnalytics.SessionCount"};
    std::string sessionId;
    int64_t sessionBegan = 0, pausedSince = 0;  // UTC ticks
};

struct AnalyticsParametersInjector {
    static QirSessionInfo GetCurrentQirSessionInfo();
};

struct AnalyticsUserIdHelper {
    static std::string GetUserId();  // empty until the player has one
};

}  // namespace flumeway
