#include "game/services/MarketingEventsHandler.h"

#include "engine/core/Time.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/foundation/data/RealDateTime.h"
#include "game/sdk/analytics/AnalyticsManager.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

FIELDS(MarketingEventsHandler)

namespace {

constexpr int PlayTimeStep = 5;  // seconds
const PlayerPrefsDateTime FirstLaunchDateTime{"MarketingEventsHandler.FirstLaunchDate"};
const PlayerPrefsInt PlayedSeconds{"MarketingEventsHandler.LastPlayTimeInSeconds", 0, false};
const PlayerPrefsInt PlayedMinutes{"MarketingEventsHandler.LastPlayTime", 0, false};
const PlayerPrefsInt D0EventSent{"MarketingEventsHandler.D0EventSent"};
const PlayerPrefsInt D1EventSent{"MarketingEventsHandler.D1EventSent"};

void ReportDayOnce(const PlayerPrefsInt& sent, void (*trackPlayTime)(int), void (*trackSessions)(int)) {
    if (sent.Value() != 0) return;
    trackPlayTime(PlayedMinutes.Value());
    trackSessions(AnalyticsParametersInjector::GetCurrentQirSessionInfo().count);
    sent.SetValue(1);
}

}  // namespace

void MarketingEventsHandler::OnStart() {
    if (!FirstLaunchDateTime.HasValue()) FirstLaunchDateTime.SetValue(RealDateTime::LocalNow());
    TolvexBrume::SubscribeOnInitFinishedEvent(this, &MarketingEventsHandler::OnServicesStarted);
}

void MarketingEventsHandler::OnServicesStarted(const TolvexBrumeInitCallbackResult&) {
    CheckConditions();
    lastUpdate = Time::Now();
    isInitialized = true;
}

void MarketingEventsHandler::OnFrame() {
    if (!isInitialized || Time::Now() - lastUpdate <= PlayTimeStep) return;
    const int playtime = std::clamp(PlayedSeconds.Value(), 0, INT32_MAX - PlayTimeStep) + PlayTimeStep;
    PlayedSeconds.SetValue(playtime);
    PlayedMinutes.SetValue(playtime / 60);
    lastUpdate = Time::Now();
    CheckConditions();
}

void MarketingEventsHandler::CheckConditions() {
    if (!FirstLaunchDateTime.HasValue()) return;  // all data was wiped in this run
    const double days = (RealDateTime::LocalNow() - FirstLaunchDateTime.Value()).TotalSeconds() / (24 * 3600);
    if (days >= 1)
        ReportDayOnce(D0EventSent, &AnalyticsController::TrackD0PlayTime, &AnalyticsController::TrackD0SessionCount);
    if (days >= 2)
        ReportDayOnce(D1EventSent, &AnalyticsController::TrackD1PlayTime, &AnalyticsController::TrackD1SessionCount);
}

}  // namespace flumeway
