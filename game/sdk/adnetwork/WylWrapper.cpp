#include "game/sdk/adnetwork/WylWrapper.h"

#include "engine/core/Exceptions.h"
#include "game/sdk/IAPMediator.h"
#include "game/sdk/TolvexAds.h"
#include "game/sdk/adnetwork/WylLogger.h"
#include "game/sdk/adnetwork/WylPublisherSignals.h"
#include "game/sdk/adnetwork/WylSdk.h"
#include "game/sdk/analytics/AnalyticsManager.h"
#include "game/sdk/core/AppInfo.h"
#include "game/sdk/core/LogContext.h"
#include "game/sdk/core/TolvexBrumeServices.h"

namespace flumeway {

using namespace engine;

namespace {

Static<bool> isSetUp;
Static<int> lastFinishedGame;  // its end is reported again when the player leaves it

AnalyticsManager& HostAnalytics() { return TolvexBrumeServices::Get<AnalyticsManager>(); }
TolvexAds& HostAds() { return TolvexBrumeServices::Get<TolvexAds>(); }

class WylCustomLogger final : public IWylCustomLogger {
    void Log(std::string_view tag, std::string_view message, WylLogLevel level) override {
        if (level == WylLogLevel::Error) TolvexLog::LogError("Ads", tag, message);
    }
};

class WylAppContextProvider final : public IWylAppContextProvider {
    std::string GetHostVersion() const override { return AppInfo::SdkVersion; }
    std::optional<DateTime> GetFirstAppLaunchDate() const override { return HostAnalytics().FirstAppLaunchDate(); }
    std::optional<int> GetAppLaunchCount() const override { return HostAnalytics().AppLaunchCount(); }
    std::optional<int> GetGameCount() const override { return HostAnalytics().GameCount(); }
    std::string GetUserId() const override { return AnalyticsUserIdHelper::GetUserId(); }
    std::string GetAppleStoreId() const override { return AnalyticsSettings::Load()->AppStoreId; }
    std::string GetAttributionUserId() const override { return HostAnalytics().AttributionUserId; }
    std::string GetSessionId() const override { return HostAnalytics().Session().id; }
    std::optional<int> GetSessionCountSinceInstall() const override { return HostAnalytics().Session().count; }
    std::optional<int> GetInterstitialAdCountSinceInstall() const override {
        return HostAds().ShownSinceInstall(AdKind::Interstitial);
    }
    std::optional<int> GetRewardedVideoAdCountSinceInstall() const override {
        return HostAds().ShownSinceInstall(AdKind::RewardedVideo);
    }
    std::vector<WylUserPurchase> GetUserPurchases() const override {
        std::vector<WylUserPurchase> purchases;
        for (const Json& one : IAPMediator::PurchasesSinceInstall())
            purchases.push_back({one["id"].AsText(), one["type"].AsText(), WylSignalsUtils::NumberOf(one["price"]),
                                 one["currency"].AsText()});
        return purchases;
    }
};

WylContextSDKConfig LoadContextConfig() {
    if (const auto item = TolvexBrume::GetItem<WylContextSDKConfiguration>()) return *item;
    return TolvexBrume::GetItemOrDefault<ContextSDKConfiguration>();
}

void FeedAd(const AdReport& ad) {
    using Signals = WylPublisherSignals;
    const WylAdFormat format = ad.kind == AdKind::Interstitial ? WylAdFormat::Interstitial : WylAdFormat::RewardedVideo;
    const WylLoadedAdData data{ad.id, ad.network, ad.revenue, ad.creativeId};
    switch (ad.moment) {
        case AdMoment::Requested: return Signals::OnAdLoadRequestEvent(format, ad.id);
        case AdMoment::Loaded: return Signals::OnAdLoadedEvent(format, data);
        case AdMoment::Shown: return Signals::OnAdShowEvent(format, ad.id);
        case AdMoment::ShowFailed: return Signals::OnAdShowFailedEvent(format, ad.id);
        case AdMoment::Impression: return Signals::OnAdRevenuePaidEvent(format, ad.id, ad.revenue);
        case AdMoment::Clicked: return Signals::OnAdClickedEvent(format, ad.id);
        case AdMoment::Reviewed: return Signals::OnAdReviewCreativeIdGeneratedEvent(format, ad.id, ad.detail);
        case AdMoment::Incident: return Signals::OnAdPromotedAppDetectedEvent(format, ad.id, ad.detail);
        case AdMoment::Closed: return Signals::OnAdHiddenEvent(format, {data, ad.milliseconds / 1000, ad.wasRewarded});
    }
}

void FeedAnalytics(const AnalyticsEvent& event) {
    const Json& data = event.data;
    if (event.name == "game_finish") {
        const int game = HostAnalytics().GameCount();
        if (std::exchange(*lastFinishedGame, game) == game) return;
        WylPublisherSignals::OnGameFinishedEvent(
            {int(data["game_duration"].AsInteger() / 1000), data["status"].AsBoolean()});
    } else if (event.name == "performance_metrics")
        WylPublisherSignals::OnTrackPerformanceMetricsEvent(
            {int(data["bad_frames"].AsInteger()), int(data["terrible_frames"].AsInteger())});
    else if (event.name == "attribution_changed")
        WylPublisherSignals::OnAttributionChangedEvent(
            {data["network"].AsText(), data["campaign"].AsText(), data["cost_type"].AsText(),
             WylSignalsUtils::NumberOf(data["cost_amount"]), data["cost_currency"].AsText()});
}

}  // namespace

void WylWrapper::Setup(WylSetupMode mode, bool consent, std::map<std::string, std::string> parameters) {
    if (std::exchange(*isSetUp, true)) return;
    WylLogger::CustomLogger() = std::make_shared<WylCustomLogger>();
    WylPublisherSignals::Initialize(consent, std::make_shared<WylAppContextProvider>(), LoadContextConfig());
    if (consent) {
        HostAds().AdReported.Add(&FeedAd);
        HostAnalytics().EventTracked.Add(&FeedAnalytics);
    }
    WylSdk::SetTestAdsEnabled(WylPreferences::IsTestAdsEnabled());
    WylSdk::SetDebugModeEnabled(WylPreferences::IsDebugModeEnabled());
    parameters["tcf_mode"] = consent ? "1" : "2";
    for (const auto& [key, value] : parameters) WylSdk::SetSdkParameter(key, value);
    if (mode == WylSetupMode::Standalone) WylSdk::Initialize();
}

void WylMediationInitialization::OnMediationStarts(bool consent) {
    try {
        WylWrapper::Setup(WylSetupMode::WithMediation, consent);
    } catch (...) {
        TolvexLog::LogError(
            "Ads", "WylMediationInitialization",
            Format("WYL setup failed; the mediation continues without WYL: {0}", TextOf(std::current_exception())));
    }
}

}  // namespace flumeway
