#include "game/sdk/adnetwork/WylSdk.h"

#include "engine/core/Static.h"
#include "engine/data/Preferences.h"
#include "game/sdk/adnetwork/WylLogger.h"
#include "game/sdk/adnetwork/WylSdkCallbacks.h"
#include "game/sdk/adnetwork/WylUnityThreadExecutor.h"
#include "game/sdk/platform/AndroidBridge.h"

namespace flumeway {

using namespace engine;

namespace {

class WylSdkBase : public IWylSdk {
public:
    void Initialize() override {
        if (std::exchange(_isInitialized, true)) return;
        try {
            WylUnityThreadExecutor::InitializeIfNeeded();
            InitializeSdk();
        } catch (const std::exception& error) {
            WylLogger::LogError(std::string("WylSdkInitializer initialization failed: ") + error.what());
        }
    }

protected:
    virtual void InitializeSdk() = 0;
    static void HandleEventBackgroundCallback(const std::string& propsStr) {  // nothing may reach the plug-in
        try {
            WylSdkCallbacks::ForwardEvent(propsStr);
        } catch (const std::exception& error) {
            WylLogger::LogError(std::string("Publisher callback execution failed: ") + error.what());
        }
    }

private:
    bool _isInitialized = false;
};

class WylSdkAndroid final : public WylSdkBase {
public:
    WylSdkAndroid() {
        try {
            PluginClass = AndroidBridge::Class("WylUnityPlugin");
        } catch (const std::exception& error) { WylLogger::LogError(error.what()); }
    }

    bool IsInitialized() override { return Call("isInitialized").Truth(); }
    void SetDebugModeEnabled(bool enabled) override {
        Call("setVerboseLogging", {enabled});
        if (enabled) SetSdkParameter("diagnostic_sampling_percentage", "100");
    }
    void SetSdkParameter(const std::string& key, const std::string& value) override {
        Call("setSdkParameter", {key, value});
    }
    void SetPublisherSignal(const std::string& key, const std::string& value) override {
        Call("setPublisherSignal", {key, value});
    }
    void SetPublisherSignals(const std::string& json) override { Call("setPublisherSignals", {json}); }
    void SetTestAdsEnabled(bool enabled) override { Call("setTestMode", {enabled}); }
    std::optional<std::string> LogSdkDebugInfo() override {
        const AndroidValue info = Call("logSdkDebugInfo");
        return info.IsNothing() ? std::nullopt : std::optional(info.Text());
    }
    void LoadInterstitial() override { Call("loadInterstitial"); }
    bool IsInterstitialReady() override { return Call("isInterstitialReady").Truth(); }
    void ShowInterstitial() override { Call("showInterstitial"); }
    void LoadRewardedAd() override { Call("loadRewardedAd"); }
    bool IsRewardedAdReady() override { return Call("isRewardedAdReady").Truth(); }
    void ShowRewardedAd() override { Call("showRewardedAd"); }

private:
    void InitializeSdk() override { Call("initialize", {CallbackProxy}); }
    AndroidValue Call(std::string_view method, const AndroidHandle::Arguments& arguments = {}) const {
        return PluginClass ? PluginClass->Call(method, arguments) : AndroidValue();
    }
    static AndroidValue OnEvent(const AndroidHandle::Arguments& arguments) {
        HandleEventBackgroundCallback(arguments.at(0).Text());
        return {};
    }

    AndroidObject PluginClass;
    AndroidObject CallbackProxy = AndroidHandle::Make({{"onEvent", &OnEvent}});  // the plug-in's WylUnityCallback
};

Static<std::unique_ptr<IWylSdk>> platformSdk;

}  // namespace

IWylSdk& WylSdk::Instance() {
    if (!*platformSdk) *platformSdk = std::make_unique<WylSdkAndroid>();
    return **platformSdk;
}

void WylSdk::Initialize() {
    SetSdkParameter("enable_self_attribution_tracking", "true");
    Instance().Initialize();
}

bool WylPreferences::IsTestAdsEnabled() { return Preferences::GetInt("wyl_test_ads_enabled") == 1; }
void WylPreferences::SetIsTestAdsEnabled(bool value) { Preferences::SetInt("wyl_test_ads_enabled", value); }
bool WylPreferences::IsDebugModeEnabled() { return Preferences::GetInt("wyl_debug_mode_enabled") == 1; }
void WylPreferences::SetIsDebugModeEnabled(bool value) { Preferences::SetInt("wyl_debug_mode_enabled", value); }

}  // namespace flumeway
