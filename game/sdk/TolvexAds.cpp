/*
 * Holds the advertisement manager and the state around it: calls that wait for a manager, counts
 * of what was shown, and whether videos are held back. The manager reports through Report and
 * TellOfVideo. That hold and the video event are static, so they work without a TolvexAds object.
 */
#include "game/sdk/TolvexAds.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/sdk/core/TolvexSettings.h"

namespace flumeway {

FIELDS(AdsMediationConfig, Mediation)

namespace {

PlayerPrefsInt ShownCount(AdKind kind) {
    return {kind == AdKind::Interstitial ? "TolvexAds.InterstitialCount" : "TolvexAds.RewardedVideoCount"};
}

engine::Static<HandledAction<bool>> rewardedVideoLoaded(HandledAction<bool>("TolvexAds"));
engine::Static<bool> areVideosHeldBack;

}  // namespace

HandledAction<bool>& TolvexAds::RewardedVideoLoaded() { return *rewardedVideoLoaded; }
void TolvexAds::TellOfVideo(bool isLoaded) { rewardedVideoLoaded->Invoke(isLoaded && !*areVideosHeldBack); }
void TolvexAds::HoldVideosBack(bool areHeldBack) { *areVideosHeldBack = areHeldBack; }
bool TolvexAds::IsVideoAvailable() const {
    return manager && !*areVideosHeldBack && manager->IsRewardedVideoAvailable();
}

void TolvexAds::SetManager(std::unique_ptr<IAdsManager> next) {
    manager = std::move(next);
    // With a null manager the early calls stay queued for the next one.
    if (!manager) return;
    for (const auto& call : std::exchange(earlyCalls, {})) call(*manager);
}

bool TolvexAds::IsInterstitialDue() const {
    const TolvexSettings& settings = TolvexSettings::Get();
    // lastInterstitial starts at -1e9, so early in a launch the number of games decides, not the
    // wait.
    return gamesPlayed >= settings.GamesBeforeFirstInterstitial &&
           engine::Time::UnscaledNow() - lastInterstitial >= double(settings.SecondsBetweenInterstitials);
}

void TolvexAds::Report(AdMoment moment, AdReport ad) {
    if (moment == AdMoment::Shown) {
        // The clamp keeps the sum in range: a stored -5 becomes 1, and INT32_MAX stays INT32_MAX.
        // Counting comes before AdReported, so its handlers read the new count.
        ShownCount(ad.kind).SetValue(std::clamp(ShownSinceInstall(ad.kind), 0, INT32_MAX - 1) + 1);
        if (ad.kind == AdKind::Interstitial) lastInterstitial = engine::Time::UnscaledNow();
    }
    ad.moment = moment;
    AdReported.Raise(ad);
}

int TolvexAds::ShownSinceInstall(AdKind kind) const { return ShownCount(kind).Value(); }

void TolvexAds::WithManager(std::function<void(IAdsManager&)> call) {
    if (manager) call(*manager);
    else earlyCalls.push_back(std::move(call));
}

}  // namespace flumeway
