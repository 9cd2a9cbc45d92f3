#include "game/sdk/adnetwork/WylPublisherSignals.h"

#include "engine/data/JsonWithKinds.h"
#include "game/sdk/adnetwork/WylAdsSignalsCollector.h"
#include "game/sdk/adnetwork/WylAppSignalsCollector.h"
#include "game/sdk/adnetwork/WylLogger.h"
#include "game/sdk/adnetwork/WylSdk.h"
#include "game/sdk/adnetwork/WylUnityThreadExecutor.h"
#include "game/sdk/core/AppInfo.h"

namespace flumeway {

using namespace engine;

namespace {

using Moment = WylContextSDKTriggerNames;

struct Collectors {
    WylAppSignalsCollector app;
    WylAdsSignalsCollector ads;
    WylContextSDKSignalsCollector context;
};

struct WylSignalsCollector {
    bool _isInitialized = false;
    std::shared_ptr<IWylAppContextProvider> provider;
    std::unique_ptr<Collectors> collectors;  // only with consent
    std::string LastCollectedSignals;
};
Static<WylSignalsCollector> collector;

Collectors* WithConsent() { return collector->collectors.get(); }

void SendSignals() {
    try {
        Json signals =
            Json::Object({{"plugin_version", WylSdk::PluginVersion},
                          {"unity_version", AppInfo::EngineVersion},
                          {"tbrume_version", WylSignalsUtils::OrNull(collector->provider->GetHostVersion())}});
        if (Collectors* const all = WithConsent()) {
            if (signals["tbrume_version"].IsNull()) signals.Remove("tbrume_version");
            all->app.AddTo(signals);
            all->ads.AddTo(signals);
            signals.Set("contextsdk_signals", all->context.GetLatestSignals());
        }
        WylSdk::SetPublisherSignals(collector->LastCollectedSignals = ToTextWithKinds(signals));
    } catch (const std::exception& error) {
        WylLogger::LogError(std::string("Send Publisher Signals error: ") + error.what());
    }
}

void RecordAd(const std::function<void()>& record) {
    try {
        record();
    } catch (const std::exception& error) {
        WylLogger::LogError(std::string("Build Ads Publisher Signals error: ") + error.what());
    }
}

}  // namespace

void WylPublisherSignals::Initialize(bool consent, std::shared_ptr<IWylAppContextProvider> appContextProvider,
                                     const WylContextSDKConfig& contextSDKConfig) {
    if (std::exchange(collector->_isInitialized, true)) return;
    try {
        WylUnityThreadExecutor::InitializeIfNeeded();
        if (!appContextProvider) throw std::invalid_argument("there is no provider");
        const IWylAppContextProvider& provider = *(collector->provider = std::move(appContextProvider));
        if (!consent) OnConsentRefused();
        else
            collector->collectors.reset(new Collectors{WylAppSignalsCollector(provider),
                                                       WylAdsSignalsCollector(provider),
                                                       WylContextSDKSignalsCollector(contextSDKConfig)});
        SendSignals();
    } catch (const std::exception& error) {
        WylLogger::LogError(std::string("Wyl publisher signals: initialization error: ") + error.what());
    }
}

std::string WylPublisherSignals::GetLastCollectedSignals() { return collector->LastCollectedSignals; }

void WylPublisherSignals::OnConsentRefused() {
    if (Collectors* const all = WithConsent()) all->ads.StopStoring();
    else WylAdsSignalsCollector::DeleteStored();
}

void WylPublisherSignals::OnGameFinishedEvent(const WylGameOutcome& outcome) {
    if (Collectors* const all = WithConsent()) all->app.CountGame(outcome);
}
void WylPublisherSignals::OnAttributionChangedEvent(const WylAttributionData& data) {
    if (Collectors* const all = WithConsent()) all->app.SetAttribution(data);
}
void WylPublisherSignals::OnTrackPerformanceMetricsEvent(const WylPerfMetrics& metrics) {
    if (Collectors* const all = WithConsent()) all->app.SetPerfMetrics(metrics);
}

void WylPublisherSignals::OnAdLoadRequestEvent(WylAdFormat adFormat, const std::string& adId) {
    Collectors* const all = WithConsent();
    if (!all) return;
    all->context.Collect(Moment::TriggerADLoadRequest, adId, adFormat);
    all->ads.CollectAdLoadRequestSignals(adFormat, adId);
    SendSignals();
}

void WylPublisherSignals::OnAdLoadedEvent(WylAdFormat adFormat, const WylLoadedAdData& data) {
    Collectors* const all = WithConsent();
    if (!all) return;
    all->context.Collect(Moment::TriggerADLoaded, data.Id, adFormat);
    RecordAd([&] { all->ads.CollectAdLoadedSignals(adFormat, data); });
    SendSignals();
}

void WylPublisherSignals::OnAdShowEvent(WylAdFormat adFormat, const std::string& adId) {
    Collectors* const all = WithConsent();
    if (!all) return;
    all->context.Collect(Moment::TriggerADShown, adId, adFormat);
    all->ads.CollectAdShownSignals(adFormat);
}

void WylPublisherSignals::OnAdShowFailedEvent(WylAdFormat adFormat, const std::string& adId) {
    if (Collectors* const all = WithConsent()) all->context.Collect(Moment::TriggerADShowFailed, adId, adFormat);
}
void WylPublisherSignals::OnAdRevenuePaidEvent(WylAdFormat adFormat, const std::string&,
                                               std::optional<double> revenue) {
    if (Collectors* const all = WithConsent()) all->ads.CollectAdRevenueSignals(adFormat, revenue);
}
void WylPublisherSignals::OnAdReviewCreativeIdGeneratedEvent(WylAdFormat adFormat, const std::string&,
                                                             const std::string& reviewCreativeId) {
    if (Collectors* const all = WithConsent()) all->ads.CollectAdReviewCreativeIdSignals(adFormat, reviewCreativeId);
}
void WylPublisherSignals::OnAdPromotedAppDetectedEvent(WylAdFormat adFormat, const std::string&,
                                                       const std::string& promotedApp) {
    if (Collectors* const all = WithConsent()) all->ads.CollectAdPromotedAppSignals(adFormat, promotedApp);
}

void WylPublisherSignals::OnAdClickedEvent(WylAdFormat adFormat, const std::string& adId) {
    Collectors* const all = WithConsent();
    if (!all) return;
    all->context.Collect(Moment::TriggerADClicked, adId, adFormat);
    all->ads.CollectAdClickedSignals(adFormat);
}

void WylPublisherSignals::OnAdHiddenEvent(WylAdFormat adFormat, const WylClosedAdData& data) {
    Collectors* const all = WithConsent();
    if (!all) return;
    all->context.Collect(Moment::TriggerADClosed, data.Id, adFormat);
    RecordAd([&] { all->ads.CollectAdClosedSignals(adFormat, data); });
    all->app.RefreshPurchases();
}

}  // namespace flumeway
