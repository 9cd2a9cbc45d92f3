// Where events go, and how they are kept until then.
#pragma once

#include "game/sdk/core/TolvexSettings.h"

namespace flumeway {

class AnalyticsSettings : public SettingsAsset<AnalyticsSettings> {
    OBJECT_TYPE(AnalyticsSettings, SettingsAsset<AnalyticsSettings>)

public:
    std::string GatewayUrl;   // empty: nothing is sent
    std::string ProxyServer;  // a developer's host; empty: none
    std::string AppStoreId;

    std::string Gateway() const;       // FLUMEWAY_ANALYTICS_GATEWAY of the environment goes before GatewayUrl
    static std::string TrackingKey();  // FLUMEWAY_TRACKING_KEY: a secret, so it stands in no file and no log
};

class IConfig {
public:
    virtual ~IConfig() = default;
    virtual int GetSenderWaitIntervalSeconds() const = 0;
    virtual int GetMaxNumberOfEventsPerFile() const = 0;
    virtual std::vector<std::string> EnabledEvents() const = 0;  // empty: all
    virtual int GetEventLifeTimeInDays() const = 0;
    virtual int GetFileIntervalInSeconds() const = 0;
};

// An item of the remote configuration.
struct AnalyticsConfig final : IConfig {
    static constexpr bool IsOfServices = true;
    int waitIntervalSeconds = 5;
    int maxNumberOfEventsPerFile = 50;
    std::string enabledEvents;  // names with | between them
    int eventLifeTimeInDays = 7;
    int fileIntervalInSeconds = 300;
    int sessionIdRenewalIntervalInSeconds = 300;

    int GetSenderWaitIntervalSeconds() const override { return waitIntervalSeconds; }
    int GetMaxNumberOfEventsPerFile() const override { return maxNumberOfEventsPerFile; }
    std::vector<std::string> EnabledEvents() const override;
    int GetEventLifeTimeInDays() const override { return eventLifeTimeInDays; }
    int GetFileIntervalInSeconds() const override { return fileIntervalInSeconds; }
    static const engine::FieldTable& Fields();
};

}  // namespace flumeway
