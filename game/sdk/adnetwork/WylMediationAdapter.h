// The ad network as the only source of advertisements. It keeps one of each kind loaded.
#pragma once

#include "engine/async/Task.h"
#include "game/sdk/TolvexAds.h"

namespace flumeway {

class WylMediationAdapter final : public IAdsManager {
public:
    // Becomes the module's manager when the network has started, whether or not that succeeded.
    static void Start(TolvexAds& ads, bool consent);

    void HideBanner() override {}  // the network has none
    void ShowInterstitial(std::function<void(bool)> onComplete, bool ignoreConditions, std::string_view type) override;
    bool IsRewardedVideoAvailable() const override;
    void ShowRewardedVideo(std::function<void(bool)> onComplete, std::string_view placement) override;
    void OnRewardedVideoButtonShown(std::string_view) override {}

private:
    struct Slot {
        AdReport ad;         // the one that is loaded or shown
        double shownAt = 0;  // real seconds
        std::function<void(bool)> onComplete;
    };
    explicit WylMediationAdapter(TolvexAds& ads);
    template <class Events>
    void Listen(Slot& slot, Events& events);
    void Load(Slot& slot);
    static engine::Task<> LoadLater(AdReport former, float seconds);  // unless another has taken its place by then
    void Closed(Slot& slot, bool isEarned);

    TolvexAds& ads;
    Slot interstitial{{.kind = AdKind::Interstitial}};
    Slot rewarded{{.kind = AdKind::RewardedVideo}};
};

}  // namespace flumeway
