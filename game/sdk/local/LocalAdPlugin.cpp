#include "game/sdk/local/LocalAdPlugin.h"

#include "engine/core/Static.h"
#include "engine/data/Json.h"
#include "game/sdk/local/LocalAnswers.h"
#include "game/sdk/local/SimulatedAds.h"
#include "game/sdk/platform/AndroidBridge.h"

#include <thread>

namespace flumeway {

using namespace engine;

namespace {

using PluginArguments = AndroidHandle::Arguments;

struct Plugin {
    AndroidObject callback;
    std::map<std::string, std::string> settings;
    std::map<AdKind, bool> isReady;
};
Static<Plugin> plugin;

void TellOfAd(AdKind kind, const std::string& what, bool rewardUser = false) {
    const bool isVideo = kind == AdKind::RewardedVideo;
    const std::string name = (isVideo ? "OnRewardedAd" : "OnInterstitial") + what + "Event";
    LocalAdPlugin::Send(Json::Object({{"name", name},
                                      {"id", "local"},
                                      {"adFormat", isVideo ? "rewarded" : "interstitial"},
                                      {"revenue", 0.01},
                                      {"rewardUser", rewardUser}})
                            .ToText());
}

void LoadPluginAd(AdKind kind) {
    const std::optional<LocalAnswer> told = kind == AdKind::RewardedVideo ? LocalAnswers::Take("load") : std::nullopt;
    LocalAnswers::Give(told.value_or(LocalAnswer{.after = 0.5f}), [kind](bool success) {
        plugin->isReady[kind] = success;
        TellOfAd(kind, success ? "Loaded" : "LoadFailed");
    });
}

void ShowPluginAd(AdKind kind) {
    plugin->isReady[kind] = false;
    TellOfAd(kind, "Displayed");
    TellOfAd(kind, "Impression");
    SimulatedAds::ShowPage(kind, "ad network", SimulatedAds::ToldAnswer(kind),
                           [kind](bool success) { TellOfAd(kind, "Hidden", success); });
}

template <class Call>
AndroidHandle::Member WithoutResult(Call call) {
    return [call](const PluginArguments& given) {
        call(given);
        return AndroidValue();
    };
}

}  // namespace

void LocalAdPlugin::AddClass() {
    using enum AdKind;
    const auto keepPair = WithoutResult([](auto& given) { plugin->settings[given.at(0).Text()] = given.at(1).Text(); });
    const auto keepSwitch = [](const char* name) {
        return WithoutResult([name](auto& given) { plugin->settings[name] = given.at(0).Truth() ? "true" : "false"; });
    };
    const auto initialize = WithoutResult([](auto& given) {
        plugin->callback = given.at(0).Object();
        Send(R"({"name": "OnSdkInitializedEvent", "isSuccessfullyInitialized": true})");
    });
    const auto describe = [](const PluginArguments&) {
        std::string text;
        for (const auto& [key, value] : plugin->settings) text += key + ": " + value + "\n";
        return text;
    };
    AndroidBridge::AddClass("WylUnityPlugin",
                            AndroidHandle::Make({
                                {"initialize", initialize},
                                {"isInitialized", [](auto&) { return bool(plugin->callback); }},
                                {"setPublisherSignal", keepPair},
                                {"setPublisherSignals",
                                 WithoutResult([](auto& given) { plugin->settings["signals"] = given.at(0).Text(); })},
                                {"setVerboseLogging", keepSwitch("verbose")},
                                {"setSdkParameter", keepPair},
                                {"setTestMode", keepSwitch("test")},
                                {"logSdkDebugInfo", describe},
                                {"loadInterstitial", WithoutResult([](auto&) { LoadPluginAd(Interstitial); })},
                                {"isInterstitialReady", [](auto&) { return plugin->isReady[Interstitial]; }},
                                {"showInterstitial", WithoutResult([](auto&) { ShowPluginAd(Interstitial); })},
                                {"loadRewardedAd", WithoutResult([](auto&) { LoadPluginAd(RewardedVideo); })},
                                {"isRewardedAdReady", [](auto&) { return plugin->isReady[RewardedVideo]; }},
                                {"showRewardedAd", WithoutResult([](auto&) { ShowPluginAd(RewardedVideo); })},
                            }));
}

void LocalAdPlugin::Send(const std::string& message) {
    if (!plugin->callback) return;
    std::thread([&] { plugin->callback->Call("onEvent", {message}); }).join();  // waited for, so that runs repeat
}

const std::map<std::string, std::string>& LocalAdPlugin::Settings() { return plugin->settings; }

}  // namespace flumeway
