// Makes one event of everything that the game reports, and hands it to those who keep or send events. It also counts
// the player's sessions: one ends when the game was away for some minutes.
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/sdk/TolvexBrume.h"
#include "game/sdk/analytics/AnalyticsSettings.h"
#include "game/sdk/analytics/QirEvent.h"

namespace flumeway {

struct AnalyticsEvent {
    std::string name, type;                    // "app", "custom"
    engine::Json data, context;                // null where there is none
    std::vector<AnalyticsProvider> providers;  // empty: the usual ones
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
    void SetGamePaused(bool paused);  // a game's duration leaves pauses out, and the time in the background

    void TrackAttribution(const engine::Json& data);  // where the installation came from
    void CountFrame(float seconds);                   // slow ones are reported with each finished game

    std::string AttributionUserId;  // the attribution service's id of this installation
    engine::DateTime FirstAppLaunchDate() const { return firstLaunch.Value().ToUtc(); }
    int AppLaunchCount() const { return launchCount.Value(); }
    int GameCount() const { return gameCount.Value(); }
    const std::string& CurrentLevel() const { return currentLevel; }  // of the last game that started
    void AddSessionContextParameter(std::string_view key, engine::Json value) {
        sessionContext.Set(key, std::move(value));
    }
    const engine::Json& SessionContext() const { return sessionContext; }  // goes with every event

    QirSessionInfo Session() const;
    void OnApplicationPause(bool paused);

private:
    void BeginSession();
    PlayerPrefsInt sessionCount{"TolvexAnalytics.SessionCount"};
    PlayerPrefsInt launchCount{"TolvexAnalytics.AppLaunchCount"};
    PlayerPrefsInt gameCount{"TolvexAnalytics.GameCount"};
    PlayerPrefsDateTime firstLaunch{"TolvexAnalytics.FirstAppLaunchDate"};
    engine::Json sessionContext = engine::Json::Object();
    std::string currentLevel;
    double gameSeconds = 0;
    bool isGameTimed = false;
    int badFrames = 0;
    int terribleFrames = 0;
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
