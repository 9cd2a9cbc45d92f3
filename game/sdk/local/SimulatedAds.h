// Advertisements on a machine that has none: a page in their place, or what a test or a script told beforehand. While
// one is up, the game has no focus.
#pragma once

#include "game/sdk/TolvexAds.h"

namespace flumeway {

class SimulatedAds final : public IAdsManager {
public:
    explicit SimulatedAds(const TolvexAds& games);  // begins to load a video
    void HideBanner() override {}                   // none is ever shown
    void ShowInterstitial(std::function<void(bool)> onComplete, bool ignoreConditions, std::string_view type) override;
    bool IsRewardedVideoAvailable() const override { return isLoaded; }
    void ShowRewardedVideo(std::function<void(bool)> onComplete, std::string_view placement) override;
    void OnRewardedVideoButtonShown(std::string_view) override {}

private:
    bool MayShowInterstitial() const;
    void Load(float after);
    const TolvexAds& games;
    bool isLoaded = false;
    double lastInterstitial = -1e9;  // unscaled
};

}  // namespace flumeway
