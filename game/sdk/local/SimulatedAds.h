// Advertisements on a machine that has none: a page in their place, or what a test or a script told beforehand. While
// one is up, the game has no focus.
#pragma once

#include "game/sdk/TolvexAds.h"
#include "game/sdk/local/LocalAnswers.h"

namespace flumeway {

class SimulatedAds final : public IAdsManager {
public:
    explicit SimulatedAds(TolvexAds& ads);  // begins to load a video
    void HideBanner() override {}           // none is ever shown
    void ShowInterstitial(std::function<void(bool)> onComplete, bool ignoreConditions, std::string_view type) override;
    bool IsRewardedVideoAvailable() const override { return isLoaded; }
    void ShowRewardedVideo(std::function<void(bool)> onComplete, std::string_view placement) override;
    void OnRewardedVideoButtonShown(std::string_view) override {}

    static std::optional<LocalAnswer> ToldAnswer(AdKind kind);
    static void ShowPage(AdKind kind, std::string_view placement, std::optional<LocalAnswer> told,
                         std::function<void(bool)> onComplete);

private:
    AdReport Request(AdKind kind);
    void Load(float after);
    void Show(AdReport ad, std::string_view placement, std::optional<LocalAnswer> told,
              std::function<void(bool)> onComplete);

    TolvexAds& ads;
    AdReport video;  // the one that is loaded, or being loaded
    bool isLoaded = false;
};

}  // namespace flumeway
