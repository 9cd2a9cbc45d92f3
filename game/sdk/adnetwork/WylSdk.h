// The studio's own ad network, which runs as a plug-in of the phone. Without the plug-in every call does nothing and
// every question is answered with no. What it tells comes through WylSdkCallbacks.
#pragma once

#include <optional>
#include <string>

namespace flumeway {

class IWylSdk {
public:
    virtual ~IWylSdk() = default;
    virtual void Initialize() = 0;
    virtual bool IsInitialized() = 0;
    virtual void SetDebugModeEnabled(bool enabled) = 0;
    virtual void SetSdkParameter(const std::string& key, const std::string& value) = 0;
    virtual void SetPublisherSignal(const std::string& key, const std::string& value) = 0;
    virtual void SetPublisherSignals(const std::string& json) = 0;
    virtual void SetTestAdsEnabled(bool enabled) = 0;
    virtual std::optional<std::string> LogSdkDebugInfo() = 0;
    virtual void LoadInterstitial() = 0;
    virtual bool IsInterstitialReady() = 0;
    virtual void ShowInterstitial() = 0;
    virtual void LoadRewardedAd() = 0;
    virtual bool IsRewardedAdReady() = 0;
    virtual void ShowRewardedAd() = 0;
};

class WylSdk {
public:
    static constexpr const char* PluginVersion = "3.1.0";

    static void Initialize();
    static bool IsSdkInitialized() { return Instance().IsInitialized(); }
    static void SetSdkParameter(const std::string& key, const std::string& value) {
        Instance().SetSdkParameter(key, value);
    }
    static void SetTestAdsEnabled(bool enabled) { Instance().SetTestAdsEnabled(enabled); }
    static void SetDebugModeEnabled(bool enabled) { Instance().SetDebugModeEnabled(enabled); }
    static void SetPublisherSignal(const std::string& key, const std::string& value) {
        Instance().SetPublisherSignal(key, value);
    }
    static void SetPublisherSignals(const std::string& json) { Instance().SetPublisherSignals(json); }
    static std::optional<std::string> LogSdkStateSnapshot() { return Instance().LogSdkDebugInfo(); }
    static void LoadInterstitial() { Instance().LoadInterstitial(); }
    static bool IsInterstitialReady() { return Instance().IsInterstitialReady(); }
    static void ShowInterstitial() { Instance().ShowInterstitial(); }
    static void LoadRewardedAd() { Instance().LoadRewardedAd(); }
    static bool IsRewardedAdReady() { return Instance().IsRewardedAdReady(); }
    static void ShowRewardedAd() { Instance().ShowRewardedAd(); }

private:
    static IWylSdk& Instance();
};

// A developer's two switches, applied at each start.
struct WylPreferences {
    static bool IsTestAdsEnabled();
    static void SetIsTestAdsEnabled(bool value);
    static bool IsDebugModeEnabled();
    static void SetIsDebugModeEnabled(bool value);
};

}  // namespace flumeway
