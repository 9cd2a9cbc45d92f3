// What the attribution service is told. It knows an event only by the token of its account.
#include "game/sdk/core/TolvexSettings.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

struct AttributionEvent {
    std::string name;   // "d0_playtime"
    std::string token;  // six small letters and digits
    static const FieldTable& Fields();
};

struct AttributionMilestone {
    int number = 0;  // of the cup or the pool
    std::string iosToken;
    std::string androidToken;
    static const FieldTable& Fields();
};

class AttributionSettings : public SettingsAsset<AttributionSettings> {
    OBJECT_TYPE(AttributionSettings, SettingsAsset<AttributionSettings>)

public:
    std::vector<AttributionEvent> events;
    std::vector<AttributionMilestone> CupCompleteAdjustTokens;
    std::vector<AttributionMilestone> ReachPoolAdjustTokens;
};

FIELDS(AttributionEvent, name, token)
FIELDS(AttributionMilestone, number, iosToken, androidToken)
FIELDS(AttributionSettings, events, CupCompleteAdjustTokens, ReachPoolAdjustTokens)

namespace {

void Attribute(std::string_view name, const Json& context = {}) {
    const Ref<AttributionSettings> settings = AttributionSettings::Load();
    if (!settings) return;
    const auto event = std::ranges::find(settings->events, name, &AttributionEvent::name);
    if (event != settings->events.end()) AnalyticsController::SendAdjustEvent(event->token, context);
}

void AttributeMilestone(std::vector<AttributionMilestone> AttributionSettings::*table, int number) {
    const Ref<AttributionSettings> settings = AttributionSettings::Load();
    if (!settings) return;
    for (const AttributionMilestone& milestone : (*settings).*table)
        if (milestone.number == number)
            return AnalyticsController::SendAdjustEvent(milestone.iosToken, milestone.androidToken, {});
}

void ReportEngagement(std::string_view name, const char* key, int value,
                      std::span<const AnalyticsProvider> providers = AnalyticsController::Providers) {
    const Json context = Json::Object({{key, value}});
    TolvexBrume::TrackCustomEventWithContext(name, context, "custom", providers);
    Attribute(name, context);
}

void ReportTaggedUser(std::string_view name) {
    AnalyticsController::Track(name, {}, Json());
    Attribute(name);
}

}  // namespace

void AnalyticsController::SendAdjustEvent(Text adjustCustomEventToken, const Json& customVariables) {
    constexpr AnalyticsProvider Attribution[] = {AnalyticsProvider::Adjust};
    TolvexBrume::TrackCustomEventWithContext(adjustCustomEventToken, customVariables, {}, Attribution);
}

void AnalyticsController::SendAdjustEvent(Text, Text androidEvent, const Json& customVariables) {
    SendAdjustEvent(androidEvent, customVariables);
}

void AnalyticsController::TrackD0PlayTime(int playtime) {
    constexpr AnalyticsProvider Both[] = {AnalyticsProvider::TolvexAnalytics, AnalyticsProvider::Adjust};
    ReportEngagement("d0_playtime", "playtime", playtime, Both);
    if (playtime >= D0_TAGGED_PLAYTIME_THRESHOLD) TrackD0PlaytimeTaggedUser();
}
void AnalyticsController::TrackD1PlayTime(int playtime) {
    ReportEngagement("d1_playtime", "playtime", playtime);
    if (playtime >= D1_TAGGED_PLAYTIME_THRESHOLD) TrackD1PlaytimeTaggedUser();
}
void AnalyticsController::TrackD0SessionCount(int sessionCount) {
    ReportEngagement("d0_nb_sessions", "sessionCount", sessionCount);
    if (sessionCount >= D0_TAGGED_SESSION_THRESHOLD) TrackD0SessionCountTaggedUser();
}
void AnalyticsController::TrackD1SessionCount(int sessionCount) {
    ReportEngagement("d1_nb_sessions", "sessionCount", sessionCount);
    if (sessionCount >= D1_TAGGED_SESSION_THRESHOLD) TrackD1SessionCountTaggedUser();
}

void AnalyticsController::TrackD0PlaytimeTaggedUser() { ReportTaggedUser("d0_playtime_tagged_user"); }
void AnalyticsController::TrackD1PlaytimeTaggedUser() { ReportTaggedUser("d1_playtime_tagged_user"); }
void AnalyticsController::TrackD0SessionCountTaggedUser() { ReportTaggedUser("d0_nb_sessions_tagged_user"); }
void AnalyticsController::TrackD1SessionCountTaggedUser() { ReportTaggedUser("d1_nb_sessions_tagged_user"); }

void AnalyticsController::TrackCupCompleteAdjust(int cupNumber) {
    AttributeMilestone(&AttributionSettings::CupCompleteAdjustTokens, cupNumber);
}
void AnalyticsController::TrackReachPoolAdjust(int poolNumber) {
    AttributeMilestone(&AttributionSettings::ReachPoolAdjustTokens, poolNumber);
}

}  // namespace flumeway
