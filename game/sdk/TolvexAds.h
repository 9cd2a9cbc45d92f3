// The advertisement module: asks whatever shows advertisements, once there is something. Until then nothing can be
// shown, and notices are kept for it.
#pragma once

#include "game/sdk/core/HandledAction.h"

namespace flumeway {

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
    IAdsManager* Manager() const { return manager.get(); }  // null while there is none
    void SetManager(std::unique_ptr<IAdsManager> next);
    void WithManager(std::function<void(IAdsManager&)> call);  // once there is one

    void IncrementGamesPlayed() { ++gamesPlayed; }
    int GamesPlayed() const { return gamesPlayed; }  // in this launch

private:
    std::unique_ptr<IAdsManager> manager;
    std::vector<std::function<void(IAdsManager&)>> earlyCalls;
    int gamesPlayed = 0;
};

}  // namespace flumeway
