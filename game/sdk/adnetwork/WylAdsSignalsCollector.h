// The history of advertisements for the publisher signals: this run's, the previous run's and the first twenty of all,
// with clicks and revenue. On the main thread only.
#pragma once

#include "game/sdk/adnetwork/WylSdkCallbacks.h"
#include "game/sdk/adnetwork/WylSignalRecords.h"

namespace flumeway {

struct WylAdData {
    std::string Id;
    std::string Placement;  // "fs" or "rv"
    std::string AdNetwork;
    std::optional<double> Cpm;
    std::string CreativeId;
    std::string ReviewCreativeId;
    bool IsShown = false;
    std::optional<bool> IsClicked;
    std::optional<int> Duration;  // seconds
    std::optional<bool> IsSkipped;
    std::string Date;
    std::string PromotedAppId;

    void Update(const WylAdData& other);  // takes what it lacks, and always the date and whether it was shown
    engine::Json ToSignal() const;
    engine::Json ToStored() const;
    static WylAdData FromStored(const engine::Json& stored);
};

class WylAdsSignalsCollector {
public:
    static constexpr size_t SESSION_CAPACITY = 20;

    explicit WylAdsSignalsCollector(const IWylAppContextProvider& provider);

    void CollectAdLoadRequestSignals(WylAdFormat adFormat, const std::string& adId);
    void CollectAdLoadedSignals(WylAdFormat adFormat, const WylLoadedAdData& data);
    void CollectAdShownSignals(WylAdFormat adFormat);
    void CollectAdRevenueSignals(WylAdFormat adFormat, std::optional<double> revenue);
    void CollectAdReviewCreativeIdSignals(WylAdFormat adFormat, const std::string& adReviewCreativeId);
    void CollectAdPromotedAppSignals(WylAdFormat adFormat, const std::string& adPromotedAppId);
    void CollectAdClickedSignals(WylAdFormat adFormat);
    void CollectAdClosedSignals(WylAdFormat adFormat, const WylClosedAdData& data);
    void AddTo(engine::Json& signals) const;

    void StopStoring();  // the player has refused; what this run has counted stays in memory until its end
    static void DeleteStored();

private:
    struct FormatHistory {
        const char* placement;
        const char* clickCountKey;
        int loadIndex = 1;
        std::string requestId;  // of the last request
        int clickCount = 0;     // since the installation
        double sessionRevenue = 0;
        double totalRevenue = 0;

        // Of the last advertisement. Its revenue stays until the next is told.
        bool isClicked = false;
        double cpm = 0;
        std::string reviewCreativeId;
        std::string promotedAppId;
    };
    FormatHistory& Of(WylAdFormat format) { return format == WylAdFormat::RewardedVideo ? rewarded : interstitial; }
    void Record(const WylAdData& ad);

    const IWylAppContextProvider& _appInfoProvider;
    static constexpr const char* InterstitialClicksKey = "fs_click_count_key";
    static constexpr const char* RewardedClicksKey = "rv_click_count_key";
    bool _isStored = true;
    FormatHistory interstitial{"fs", InterstitialClicksKey};
    FormatHistory rewarded{"rv", RewardedClicksKey};
    int LoadRequestCount = 0;
    std::string CurrentAdId;
    bool IsRvSkipped = false;  // every closed advertisement sets it, interstitials too
    std::vector<WylAdData> _firstSessionAdsList;
    std::vector<WylAdData> _activeSessionAdsQueue;
    std::vector<WylAdData> _prevSessionAdsList;
};

}  // namespace flumeway
