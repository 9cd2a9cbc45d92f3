// Signals of a separate context SDK, refreshed at each moment of an advertisement. Our phones have none: the triggers
// are sent, and nothing ever comes back.
#pragma once

#include "engine/data/Fields.h"
#include "game/sdk/adnetwork/WylSdkCallbacks.h"

namespace flumeway {

struct WylContextSDKConfig {
    static constexpr unsigned DefaultDelay = 150;
    static constexpr bool IsOfServices = true;
    bool enabled = true;
    unsigned delay = DefaultDelay;  // milliseconds
    static const engine::FieldTable& Fields();
};
// As an item of the remote configuration, under its name and its older one.
struct WylContextSDKConfiguration : WylContextSDKConfig {};
struct ContextSDKConfiguration : WylContextSDKConfig {};

struct WylContextSDKTriggerNames {
    static constexpr const char* TriggerBeforeBidRequest = "before_bid_request";
    static constexpr const char* TriggerADLoadRequest = "ad_load_request";
    static constexpr const char* TriggerADLoaded = "ad_loaded";
    static constexpr const char* TriggerADShown = "ad_shown";
    static constexpr const char* TriggerADShowFailed = "ad_show_failed";
    static constexpr const char* TriggerADClicked = "ad_clicked";
    static constexpr const char* TriggerADClosed = "ad_closed";
    static constexpr const char* Unknown = "unknown";
};

class IWylContextSDK {
public:
    using Receive = std::function<void(engine::Json signals)>;  // from any thread
    virtual ~IWylContextSDK() = default;
    virtual void Initialize(unsigned delay) = 0;
    virtual void GetSignals(std::string_view trigger, std::string_view adId, std::string_view placement,
                            Receive callback) = 0;
    virtual engine::Json GetLatestSignals() = 0;
};

class WylContextSDKUnsupportedPlatform : public IWylContextSDK {
public:
    void Initialize(unsigned) override {}
    void GetSignals(std::string_view, std::string_view, std::string_view, Receive) override {}
    engine::Json GetLatestSignals() override { return engine::Json::Object(); }
};

class WylContextSDK {
public:
    explicit WylContextSDK(std::shared_ptr<IWylContextSDK> platform) : _platformSdk(std::move(platform)) {}
    void Initialize(const WylContextSDKConfig& config);
    void RefreshSignal(std::string_view trigger, std::string_view id, std::string_view placement);
    engine::Json GetLatestSignals() {
        return _isInitialized ? _platformSdk->GetLatestSignals() : engine::Json::Object();
    }
    static void SaveSignals(engine::Json signals);
    static void SavePlacement(std::string_view placement);

    // For the debugger's page.
    static WylContextSDKConfig LoadedContextSDKConfig();
    static engine::Json LatestSignals();
    static std::string LatestPlacement();             // empty: none
    static bool IsSdkInitialized() { return false; }  // the platform's own
    static std::string SDKVersion() { return {}; }

private:
    bool _isInitialized = false;
    std::shared_ptr<IWylContextSDK> _platformSdk;
};

class WylContextSDKSignalsCollector {
public:
    explicit WylContextSDKSignalsCollector(
        const WylContextSDKConfig& config,
        std::shared_ptr<IWylContextSDK> platform = std::make_shared<WylContextSDKUnsupportedPlatform>());
    void Collect(std::string_view trigger, std::string_view id,
                 WylAdFormat format);  // after "ad_closed" a new bid begins
    engine::Json GetLatestSignals() { return sdk.GetLatestSignals(); }

private:
    WylContextSDK sdk;
};

struct WylContextSdkUtils {
    static engine::Json ConvertToTypedValues(const std::vector<std::pair<std::string, std::string>>& texts);
};

}  // namespace flumeway
