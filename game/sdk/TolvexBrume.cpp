/*
 * Forwards the game's calls to the service modules, which it looks up anew in TolvexBrumeServices
 * at each call. Game events, crash reports and ratings go through With, which drops the call where
 * the module is absent. Showing an advertisement goes through AdsManager and answers false where
 * there is no manager. Configuration reads go to TolvexDialStudioReader, and the start and its
 * result to TolvexBrumeBehaviour. Apart from the hold on videos, which TolvexAds stores, it keeps
 * no state of its own.
 */
#include "game/sdk/TolvexBrume.h"

#include "engine/core/Exceptions.h"
#include "game/sdk/CrashReportCore.h"
#include "game/sdk/IAPMediator.h"
#include "game/sdk/IPrivacyCore.h"
#include "game/sdk/TolvexAds.h"
#include "game/sdk/TolvexBrumeBehaviour.h"
#include "game/sdk/TolvexDialStudioReader.h"
#include "game/sdk/adnetwork/WylPublisherSignals.h"
#include "game/sdk/analytics/AnalyticsManager.h"
#include "game/sdk/analytics/AnalyticsRecords.h"
#include "game/sdk/analytics/QirReporter.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/sdk/core/TolvexSettings.h"
#include "game/sdk/rating/AppRater.h"

namespace flumeway {

using engine::Json;

namespace {

// Before the start, tools and tests may call everything that needs no answer.
template <class Module, class Call>
void With(Call call) {
    if (Module* const module = TolvexBrumeServices::TryGet<Module>()) call(*module);
}
IAdsManager* AdsManager() {
    // Null in two cases: the advertisement module is not registered, or it is but has no manager
    // yet. Callers treat both alike.
    const TolvexAds* const ads = TolvexBrumeServices::TryGet<TolvexAds>();
    return ads ? ads->Manager() : nullptr;
}

}  // namespace

void ReportCaught(std::string_view tag) {
    // Works only inside a catch block, or in a function called from one: elsewhere
    // std::current_exception is null and there is nothing to report.
    engine::Log::Error("[{0}] Exception caught: {1}", tag, engine::TextOf(std::current_exception()));
    TolvexBrume::LogException(std::current_exception());
}

void TolvexBrume::Start() { TolvexBrumeBehaviour::Start(); }
const TolvexBrumeInitCallbackResult* TolvexBrume::InitResult() { return TolvexBrumeBehaviour::InitResult(); }
HandledAction<TolvexBrume::Result>& TolvexBrume::InitFinished() { return TolvexBrumeBehaviour::InitFinishedEvent(); }

bool TolvexBrume::IsTolvexDialReady() { return TolvexDialStudioReader::IsReady(); }
const RemoteProfile& TolvexBrume::Items() { return TolvexDialStudioReader::Items(); }
void TolvexBrume::WarnOfEarlyRead(std::string_view operation, std::string_view type) {
    TolvexDialStudioReader::WarnOfEarlyRead(operation, type);
}
void TolvexBrume::ReadItem(FeatureConfig& record) {
    // Warns for each record type, whereas the templated reads skip types that declare
    // IsOfServices.
    WarnOfEarlyRead("GetItemOrDefault", record.RecordType());
    Items().Fill(record);
}

void TolvexBrume::OnGameStarted(const GameStartedParameters& parameters) {
    // A call before the start has ended is logged as an error but not refused: the modules that
    // exist already still get the level.
    if (!InitResult())
        engine::Log::Error(
            "[TolvexBrume] OnGameStarted is called too early. Please subscribe to "
            "TolvexBrume.SubscribeOnInitFinishedEvent and wait until the Tolvex Brume is initialized.");
    With<CrashReportCore>([&](CrashReportCore& crashes) { crashes.LogLevelStart(parameters.level); });
    With<AnalyticsManager>([&](AnalyticsManager& analytics) { analytics.TrackGameStarted(parameters); });
}
void TolvexBrume::OnGameFinished(const GameFinishedParameters& parameters) {
    With<CrashReportCore>([&](CrashReportCore& crashes) { crashes.LogLevelFinish(parameters.level); });
    With<AnalyticsManager>([&](AnalyticsManager& analytics) { analytics.TrackGameFinished(parameters); });
    // This count feeds IsInterstitialDue, so a finished game brings the first interstitial closer
    // and a game that was only started does not.
    With<TolvexAds>([](TolvexAds& ads) { ads.IncrementGamesPlayed(); });
}
void TolvexBrume::OnItemTransaction(const ItemTransactionParameters& parameters) {
    With<AnalyticsManager>([&](AnalyticsManager& analytics) { analytics.TrackItemTransaction(parameters); });
}
void TolvexBrume::TrackCustomEventWithContext(std::string_view eventName) {
    // Without properties the event carries an empty object, and the other overload's defaults
    // leave type and providers empty.
    TrackCustomEventWithContext(eventName, Json::Object());
}
void TolvexBrume::TrackCustomEventWithContext(std::string_view eventName, const Json& eventContextProperties,
                                              std::string_view type,
                                              std::span<const AnalyticsProvider> analyticsProviders) {
    With<AnalyticsManager>([&](AnalyticsManager& analytics) {
        analytics.TrackCustomEvent(eventName, type, analyticsProviders, eventContextProperties);
    });
}
void TolvexBrume::OnGamePauseButtonClicked(bool paused) {
    With<AnalyticsManager>([&](AnalyticsManager& analytics) { analytics.SetGamePaused(paused); });
}
void TolvexBrume::OnGameInteractable() {
    With<AnalyticsManager>([](AnalyticsManager& analytics) { analytics.OnGameInteractable(); });
}

void TolvexBrume::SetCrashReportingCustomData(std::string_view key, std::string_view value) {
    With<CrashReportCore>([&](CrashReportCore& crashes) { crashes.SetCustomData(key, value); });
}
void TolvexBrume::LogException(std::exception_ptr exception) {
    // The log comes first and does not depend on a module, so the exception is written there even
    // while no CrashReportCore is registered.
    engine::Log::Exception(exception, "a report to the maker");
    With<CrashReportCore>([&](CrashReportCore& crashes) { crashes.LogException(exception); });
}

bool TolvexBrume::IsIAPEnabled() { return TolvexSettings::Get().IsIAPEnabled; }
// Rests on the same setting as IsIAPEnabled, so exactly one of the two is true.
bool TolvexBrume::IsChinaApp() { return !IsIAPEnabled(); }
void TolvexBrume::RegisterIAPListener(engine::Ref<IPurchaseDelegate> listener) {
    TolvexBrumeServices::Get<IAPMediator>().AddPurchaseDelegate(listener);
}
void TolvexBrume::Purchase(const Bundle& bundle) { TolvexBrumeServices::Get<IAPMediator>().BuyIAPProduct(bundle); }
void TolvexBrume::RestorePurchases(std::function<void(bool, const std::string&)> successCallback) {
    TolvexBrumeServices::Get<IAPMediator>().RestorePurchases(std::move(successCallback));
}
std::string TolvexBrume::GetLocalizedProductPrice(std::string_view productId) {
    // An empty text means that the store has no price for this product; callers that need to tell
    // this from an empty formattedPrice use GetLocalizedProductPriceInfo.
    const std::optional<LocalizedPriceInfo> info = GetLocalizedProductPriceInfo(productId);
    return info ? info->formattedPrice : std::string();
}
std::optional<LocalizedPriceInfo> TolvexBrume::GetLocalizedProductPriceInfo(std::string_view productId) {
    return TolvexBrumeServices::Get<IAPMediator>().Store().PriceOf(productId);
}

HandledAction<bool>& TolvexBrume::RewardedVideoLoaded() { return TolvexAds::RewardedVideoLoaded(); }
void TolvexBrume::HideBanner() {
    if (IAdsManager* const ads = AdsManager()) ads->HideBanner();
}
void TolvexBrume::ShowInterstitial(std::function<void(bool)> onComplete, bool ignoreConditions,
                                   std::string_view interstitialType) {
    // Without a manager the answer comes inside this call, before it returns, so onComplete must
    // hold a function and the caller must be ready for it by then.
    if (IAdsManager* const ads = AdsManager())
        ads->ShowInterstitial(std::move(onComplete), ignoreConditions, interstitialType);
    else onComplete(false);
}
bool TolvexBrume::IsRewardedVideoAvailable() {
    // Asks TolvexAds and not its manager, because only IsVideoAvailable takes the hold into
    // account.
    const TolvexAds* const ads = TolvexBrumeServices::TryGet<TolvexAds>();
    return ads && ads->IsVideoAvailable();
}
void TolvexBrume::HoldRewardedVideosBack(bool areHeldBack) {
    // The flag must change before listeners are told, as the availability is worked out from it.
    // With a video loaded, holding back tells them false and letting go tells them true; with the
    // steps swapped, they would hear the state from before.
    TolvexAds::HoldVideosBack(areHeldBack);
    TolvexAds::TellOfVideo(IsRewardedVideoAvailable());
}
void TolvexBrume::ShowRewardedVideo(std::function<void(bool)> onComplete, std::string_view rewardedType) {
    if (IAdsManager* const ads = AdsManager()) ads->ShowRewardedVideo(std::move(onComplete), rewardedType);
    else onComplete(false);
}
void TolvexBrume::OnRewardedVideoButtonShown(std::string_view rewardedType) {
    With<TolvexAds>([&](TolvexAds& ads) {
        // The call may wait in the queue until a manager is set, long after the caller's text is
        // gone, so the lambda keeps its own string instead of the view.
        ads.WithManager(
            [type = std::string(rewardedType)](IAdsManager& manager) { manager.OnRewardedVideoButtonShown(type); });
    });
}

void TolvexBrume::TryToShowAppRater() {
    With<AppRater>([](AppRater& rater) { rater.TryToShow(); });
}
void TolvexBrume::ShowGDPRSettings(std::function<void()> onSettingsClosed) {
    TolvexBrumeServices::Get<IPrivacyCore>().OpenPrivacySettings([onSettingsClosed] {
        // Consent may have changed while the settings were open, so it is read again after they
        // close. The reporter and the publisher signals are brought into line first, and
        // onSettingsClosed, which may be empty, runs last, so that its code finds the new choice
        // already passed on.
        TolvexBrumeServices::Get<QirReporter>().FollowConsent();
        if (!TolvexBrumeServices::Get<IPrivacyCore>().AdsConsentGranted()) WylPublisherSignals::OnConsentRefused();
        if (onSettingsClosed) onSettingsClosed();
    });
}

}  // namespace flumeway
