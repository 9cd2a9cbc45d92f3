// Facts about the player, the session and the advertisements so far, which the ad network uses when it asks for the
// next. They are sent at the start, with each request and with each loaded advertisement. Without consent three
// versions are sent once, and every hook does nothing. On the main thread only.
#pragma once

#include "game/sdk/adnetwork/WylContextSDK.h"
#include "game/sdk/adnetwork/WylSignalRecords.h"

namespace flumeway {

struct WylPublisherSignals {
    // Only the first call counts.
    static void Initialize(bool consent, std::shared_ptr<IWylAppContextProvider> appContextProvider,
                           const WylContextSDKConfig& contextSDKConfig);
    static std::string GetLastCollectedSignals();
    static void OnConsentRefused();  // deletes the stored history of advertisements

    static void OnGameFinishedEvent(const WylGameOutcome& outcome);
    static void OnAttributionChangedEvent(const WylAttributionData& data);
    static void OnTrackPerformanceMetricsEvent(const WylPerfMetrics& metrics);
    static void OnAdLoadRequestEvent(WylAdFormat adFormat, const std::string& adId);
    static void OnAdLoadedEvent(WylAdFormat adFormat, const WylLoadedAdData& data);
    static void OnAdShowEvent(WylAdFormat adFormat, const std::string& adId);
    static void OnAdShowFailedEvent(WylAdFormat adFormat, const std::string& adId);
    static void OnAdRevenuePaidEvent(WylAdFormat adFormat, const std::string& adId, std::optional<double> revenue);
    static void OnAdReviewCreativeIdGeneratedEvent(WylAdFormat adFormat, const std::string& adId,
                                                   const std::string& reviewCreativeId);
    static void OnAdPromotedAppDetectedEvent(WylAdFormat adFormat, const std::string& adId,
                                             const std::string& promotedApp);
    static void OnAdClickedEvent(WylAdFormat adFormat, const std::string& adId);
    static void OnAdHiddenEvent(WylAdFormat adFormat, const WylClosedAdData& data);
};

}  // namespace flumeway
