#include "game/sdk/local/SimulatedAds.h"

#include "engine/core/Time.h"
#include "engine/picture/Window.h"
#include "engine/scene/Loop.h"
#include "engine/system/Script.h"
#include "game/sdk/core/Extensions.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/sdk/local/SimulatedPanel.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float LoadSeconds = 0.5f, RetrySeconds = 10, PageSeconds = 5;

void Uncover() { Loop::NotifyCover(false); }

}  // namespace

std::optional<LocalAnswer> SimulatedAds::ToldAnswer(AdKind kind) {
    return LocalAnswers::Take(kind == AdKind::Interstitial ? "interstitial" : "rewarded");
}

void SimulatedAds::ShowPage(AdKind kind, std::string_view placement, std::optional<LocalAnswer> told,
                            std::function<void(bool)> onComplete) {
    Loop::NotifyCover(true);
    if (told) return LocalAnswers::Give(*told, std::move(onComplete), Uncover);
    const bool isPlayedByHand = Window::IsOpen() && !Script::IsRunning();
    const std::string where = isPlayedByHand ? "" : " (" + std::string(placement) + ")";
    SimulatedPanel::Page page{
        "Advertisement", "video", "A video runs here" + where, {"Reward", "Close", "Fail", "No answer"}, PageSeconds};
    if (kind == AdKind::Interstitial)
        page = {"Advertisement", "clock", "A break stands here" + where, {"Close", "Fail", "No answer"}, PageSeconds};
    if (isPlayedByHand) std::erase_if(page.choices, [](auto& one) { return one == "Fail" || one == "No answer"; });
    SimulatedPanel::Show(page, [choices = page.choices, onComplete](int choice) {
        Uncover();
        const std::string& chosen = choices[size_t(choice)];
        if (chosen != "No answer") onComplete(choice == 0);
    });
}

SimulatedAds::SimulatedAds(TolvexAds& ads) : ads(ads) { Load(LoadSeconds); }

AdReport SimulatedAds::Request(AdKind kind) {
    const AdReport ad{.kind = kind, .id = NewGuid(), .network = "local", .revenue = 0.01};
    ads.Report(AdMoment::Requested, ad);
    return ad;
}

void SimulatedAds::Load(float after) {
    isLoaded = false;
    video = Request(AdKind::RewardedVideo);
    LocalAnswers::Give(LocalAnswers::Take("load").value_or(LocalAnswer{.after = after}), [](bool success) {
        TolvexAds* const ads = TolvexBrumeServices::TryGet<TolvexAds>();
        SimulatedAds* const self = ads ? dynamic_cast<SimulatedAds*>(ads->Manager()) : nullptr;
        if (!self) return;
        self->isLoaded = success;
        if (success) ads->Report(AdMoment::Loaded, self->video);
        TolvexAds::TellOfVideo(success);
        if (!success) self->Load(RetrySeconds);
    });
}

void SimulatedAds::Show(AdReport ad, std::string_view placement, std::optional<LocalAnswer> told,
                        std::function<void(bool)> onComplete) {
    ads.Report(AdMoment::Shown, ad);
    ads.Report(AdMoment::Impression, ad);
    ShowPage(ad.kind, placement, told, [ad, onComplete, start = Time::RealNow(), &ads = ads](bool success) mutable {
        ad.milliseconds = int((Time::RealNow() - start) * 1000);
        if (ad.kind == AdKind::RewardedVideo) ad.wasRewarded = success;
        ads.Report(success || ad.wasRewarded ? AdMoment::Closed : AdMoment::ShowFailed, ad);
        onComplete(success);
    });
}

void SimulatedAds::ShowInterstitial(std::function<void(bool)> onComplete, bool ignoreConditions,
                                    std::string_view type) {
    const std::optional<LocalAnswer> told = ToldAnswer(AdKind::Interstitial);
    if (!told && !ignoreConditions && !ads.IsInterstitialDue()) return onComplete(false);
    const AdReport ad = Request(AdKind::Interstitial);
    ads.Report(AdMoment::Loaded, ad);
    Show(ad, type, told, std::move(onComplete));
}

void SimulatedAds::ShowRewardedVideo(std::function<void(bool)> onComplete, std::string_view placement) {
    if (!isLoaded) return onComplete(false);
    const AdReport ad = video;
    Load(LoadSeconds);
    Show(ad, placement, ToldAnswer(AdKind::RewardedVideo), std::move(onComplete));
}

}  // namespace flumeway
