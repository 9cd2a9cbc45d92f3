// The advertisement module: asks whatever shows advertisements, once there is something. Until then nothing can be
// shown, and notices are kept for it.
#pragma once

#include "engine/data/Fields.h"
#include "game/sdk/core/HandledAction.h"

namespace flumeway {

// An item of the remote configuration: who shows advertisements.
struct AdsMediationConfig {
    static constexpr bool IsOfServices = true;
    std::string Mediation;  // "wyl": the studio's own network alone; else the other company's mediation
    static const engine::FieldTable& Fields();
};

enum class AdKind { Interstitial, RewardedVideo };
enum class AdMoment { Requested, Loaded, Shown, ShowFailed, Impression, Clicked, Reviewed, Incident, Closed };

struct AdReport {
    AdKind kind = AdKind::Interstitial;
    AdMoment moment = AdMoment::Requested;
    std::string id;
    std::string network;
    std::string creativeId;
    std::optional<double> revenue;
    std::string detail;    // the review's id of the creative, or the app that an incident promotes
    int milliseconds = 0;  // for which it was shown
    std::optional<bool> wasRewarded;
};

class IAdsManager {
public:
    virtual ~IAdsManager() = default;
    virtual void HideBanner() = 0;
    // `onComplete`: true when it was shown to its end, or when the reward was earned.
    virtual void ShowInterstitial(std::function<void(bool)> onComplete, bool ignoreConditions,
                                  std::string_view type) = 0;
    virtual bool IsRewardedVideoAvailable() const = 0;
    virtual void ShowRewardedVideo(std::function<void(bool)> onComplete, std::string_view placement) = 0;
    virtual void OnRewardedVideoButtonShown(std::string_view placement) = 0;
};

class TolvexAds {
public:
    static HandledAction<bool>& RewardedVideoLoaded();
    static void TellOfVideo(bool isLoaded);  // for the manager
    // None counts as loaded while the next one would be refused.
    static void HoldVideosBack(bool areHeldBack);
    bool IsVideoAvailable() const;
    IAdsManager* Manager() const { return manager.get(); }  // null while there is none
    void SetManager(std::unique_ptr<IAdsManager> next);
    void WithManager(std::function<void(IAdsManager&)> call);  // once there is one

    void IncrementGamesPlayed() { ++gamesPlayed; }
    bool IsInterstitialDue() const;  // enough games were played, and the last one is long enough ago

    engine::Event<const AdReport&> AdReported;
    void Report(AdMoment moment, AdReport ad);  // for the manager
    int ShownSinceInstall(AdKind kind) const;

private:
    double lastInterstitial = -1e9;  // unscaled
    std::unique_ptr<IAdsManager> manager;
    std::vector<std::function<void(IAdsManager&)>> earlyCalls;
    int gamesPlayed = 0;  // in this launch
};

}  // namespace flumeway
