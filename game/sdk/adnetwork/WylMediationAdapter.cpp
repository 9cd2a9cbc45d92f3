#include "game/sdk/adnetwork/WylMediationAdapter.h"

#include "engine/core/Time.h"
#include "game/sdk/adnetwork/WylSdk.h"
#include "game/sdk/adnetwork/WylSdkCallbacks.h"
#include "game/sdk/adnetwork/WylUnityThreadExecutor.h"
#include "game/sdk/adnetwork/WylWrapper.h"
#include "game/sdk/analytics/AnalyticsSettings.h"
#include "game/sdk/core/Extensions.h"
#include "game/sdk/core/LogContext.h"
#include "game/sdk/core/TolvexBrumeServices.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr const char* AdapterName = "WylMediationAdapter";
constexpr float RetrySeconds = 10, LongestShowSeconds = 600;  // the network may never tell that it has ended

}  // namespace

void WylMediationAdapter::Start(TolvexAds& ads, bool consent) {
    WylSdkCallbacks::OnSdkInitialized().Add(AdapterName, [&ads](bool) {
        if (!ads.Manager()) ads.SetManager(std::unique_ptr<IAdsManager>(new WylMediationAdapter(ads)));
        WylSdkCallbacks::OnSdkInitialized().Remove(AdapterName);
    });
    WylWrapper::Setup(WylSetupMode::Standalone, consent, {{"appstore_id", AnalyticsSettings::Load()->AppStoreId}});
}

template <class Events>
void WylMediationAdapter::Listen(Slot& slot, Events& events) {
    const bool isVideo = &slot == &rewarded;
    events.OnAdLoaded.Add(AdapterName, [this, &slot, isVideo](const WylAdInfo& info) {
        slot.ad.creativeId = info.CreativeId;
        slot.ad.revenue = info.Revenue;
        ads.Report(AdMoment::Loaded, slot.ad);
        if (isVideo) TolvexAds::TellOfVideo(true);
    });
    events.OnAdLoadFailed.Add(AdapterName, [&slot, isVideo](const WylErrorInfo&) {
        if (isVideo) TolvexAds::TellOfVideo(false);
        LoadLater(slot.ad, RetrySeconds);
    });
    events.OnAdDisplayed.Add(AdapterName, [this, &slot](const WylAdInfo&) {
        slot.shownAt = Time::RealNow();
        ads.Report(AdMoment::Shown, slot.ad);
    });
    events.OnAdClicked.Add(AdapterName, [this, &slot](const WylAdInfo&) { ads.Report(AdMoment::Clicked, slot.ad); });
    events.OnAdImpression.Add(AdapterName, [this, &slot](const WylAdInfo& info) {  // on the plug-in's thread
        WylUnityThreadExecutor::Execute([this, &slot, info] {
            slot.ad.revenue = info.Revenue;
            ads.Report(AdMoment::Impression, slot.ad);
        });
    });
    Load(slot);
}

WylMediationAdapter::WylMediationAdapter(TolvexAds& ads) : ads(ads) {
    WylSdkCallbacks::Interstitial().OnAdHidden.Add(AdapterName,
                                                   [this](const WylAdInfo&) { Closed(interstitial, true); });
    WylSdkCallbacks::Rewarded().OnAdHidden.Add(
        AdapterName, [this](bool rewardUser, const WylAdInfo&) { Closed(rewarded, rewardUser); });
    Listen(interstitial, WylSdkCallbacks::Interstitial());
    Listen(rewarded, WylSdkCallbacks::Rewarded());
}

void WylMediationAdapter::Load(Slot& slot) {
    slot.ad = {.kind = slot.ad.kind, .id = NewGuid(), .network = "wyl"};
    ads.Report(AdMoment::Requested, slot.ad);
    if (&slot == &rewarded) WylSdk::LoadRewardedAd();
    else WylSdk::LoadInterstitial();
}

// There may be another manager by then, or none.
Task<> WylMediationAdapter::LoadLater(AdReport former, float seconds) {
    co_await RealSeconds(seconds);
    TolvexAds* const ads = TolvexBrumeServices::TryGet<TolvexAds>();
    auto* const self = ads ? dynamic_cast<WylMediationAdapter*>(ads->Manager()) : nullptr;
    if (!self) co_return;
    Slot& slot = former.kind == AdKind::RewardedVideo ? self->rewarded : self->interstitial;
    if (slot.ad.id == former.id) self->Load(slot);
}

void WylMediationAdapter::Closed(Slot& slot, bool isEarned) {
    const std::function<void(bool)> onComplete = std::exchange(slot.onComplete, nullptr);
    if (!onComplete) return;  // told twice
    slot.ad.milliseconds = int((Time::RealNow() - slot.shownAt) * 1000);
    if (&slot == &rewarded) slot.ad.wasRewarded = isEarned;
    ads.Report(AdMoment::Closed, slot.ad);
    Load(slot);
    onComplete(isEarned);
}

void WylMediationAdapter::ShowInterstitial(std::function<void(bool)> onComplete, bool ignoreConditions,
                                           std::string_view) {
    if (!ignoreConditions && !ads.IsInterstitialDue()) return onComplete(false);
    if (!WylSdk::IsInterstitialReady()) {
        TolvexLog::LogError("Ads", "WylInterstitialAdapter", "ShowAd - Interstitial ad is not ready");
        return onComplete(false);
    }
    interstitial.onComplete = std::move(onComplete);
    LoadLater(interstitial.ad, LongestShowSeconds);
    WylSdk::ShowInterstitial();
}

bool WylMediationAdapter::IsRewardedVideoAvailable() const { return WylSdk::IsRewardedAdReady(); }

void WylMediationAdapter::ShowRewardedVideo(std::function<void(bool)> onComplete, std::string_view) {
    if (!WylSdk::IsRewardedAdReady()) {
        TolvexLog::LogError("Ads", "WylRewardedVideoAdapter", "ShowAd - RewardedVideo ad is not ready");
        return onComplete(false);
    }
    rewarded.onComplete = std::move(onComplete);
    LoadLater(rewarded.ad, LongestShowSeconds);
    WylSdk::ShowRewardedAd();
}

}  // namespace flumeway
