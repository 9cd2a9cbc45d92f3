#include "game/sdk/analytics/AnalyticsSettings.h"

#include <cstdlib>
#include <sstream>

namespace flumeway {

FIELDS(AnalyticsSettings, GatewayUrl, ProxyServer, AppStoreId)
FIELDS(AnalyticsConfig, waitIntervalSeconds, maxNumberOfEventsPerFile, enabledEvents, eventLifeTimeInDays,
       fileIntervalInSeconds, sessionIdRenewalIntervalInSeconds)

std::string AnalyticsSettings::Gateway() const {
    const char* const chosen = std::getenv("FLUMEWAY_ANALYTICS_GATEWAY");
    return chosen ? chosen : GatewayUrl;
}

std::string AnalyticsSettings::TrackingKey() {
    const char* const key = std::getenv("FLUMEWAY_TRACKING_KEY");
    return key ? key : "";
}

std::vector<std::string> AnalyticsConfig::EnabledEvents() const {
    std::vector<std::string> names;
    std::istringstream text(enabledEvents);
    for (std::string name; std::getline(text, name, '|');) names.push_back(name);
    return names;
}

}  // namespace flumeway
