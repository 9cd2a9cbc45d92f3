#include "game/sdk/local/SimulatedAds.h"

#include "engine/core/Time.h"
#include "engine/picture/Window.h"
#include "engine/scene/Loop.h"
#include "engine/system/Script.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/sdk/core/TolvexSettings.h"
#include "game/sdk/local/LocalAnswers.h"
#include "game/sdk/local/SimulatedPanel.h"

namespace flumeway {

using engine::Loop;
using engine::Time;

namespace {

constexpr float LoadSeconds = 0.5f, RetrySeconds = 10, PageSeconds = 5;

void Uncover() { Loop::NotifyCover(false); }

void Show(std::optional<LocalAnswer> told, SimulatedPanel::Page page, std::function<void(bool)> onComplete) {
    Loop::NotifyCover(true);
    if (told) return LocalAnswers::Give(*told, std::move(onComplete), Uncover);
    const bool isPlayedByHand = Window::IsOpen() && !Script::IsRunning();
    if (isPlayedByHand) std::erase_if(page.choices, [](auto& one) { return one == "Fail" || one == "No answer"; });
    SimulatedPanel::Show(page, [choices = page.choices, onComplete](int choice) {
        Uncover();
        const std::string& chosen = choices[size_t(choice)];
        if (chosen != "No answer") onComplete(choice == 0);
    });
}

}  // namespace

SimulatedAds::SimulatedAds(const TolvexAds& games) : games(games) { Load(LoadSeconds); }

void SimulatedAds::Load(float after) {
    isLoaded = false;
    LocalAnswers::Give(LocalAnswers::Take("load").value_or(LocalAnswer{.after = after}), [](bool success) {
        TolvexAds* const ads = TolvexBrumeServices::TryGet<TolvexAds>();
        SimulatedAds* const self = ads ? dynamic_cast<SimulatedAds*>(ads->Manager()) : nullptr;
        if (!self) return;
        self->isLoaded = success;
        TolvexAds::RewardedVideoLoaded().Invoke(success);
        if (!success) self->Load(RetrySeconds);
    });
}

bool SimulatedAds::MayShowInterstitial() const {
    const TolvexSettings& settings = TolvexSettings::Get();
    return games.GamesPlayed() >= settings.GamesBeforeFirstInterstitial &&
           Time::UnscaledNow() - lastInterstitial >= double(settings.SecondsBetweenInterstitials);
}

void SimulatedAds::ShowInterstitial(std::function<void(bool)> onComplete, bool ignoreConditions,
                                    std::string_view type) {
    const std::optional<LocalAnswer> told = LocalAnswers::Take("interstitial");
    if (!told && !ignoreConditions && !MayShowInterstitial()) return onComplete(false);
    lastInterstitial = Time::UnscaledNow();
    const std::string message = "A break stands here (" + std::string(type) + ")";
    Show(told, {"Advertisement", "clock", message, {"Close", "Fail", "No answer"}, PageSeconds}, std::move(onComplete));
}

void SimulatedAds::ShowRewardedVideo(std::function<void(bool)> onComplete, std::string_view placement) {
    if (!isLoaded) return onComplete(false);
    Load(LoadSeconds);
    const std::string message = "A video runs here (" + std::string(placement) + ")";
    Show(LocalAnswers::Take("rewarded"),
         {"Advertisement", "video", message, {"Reward", "Close", "Fail", "No answer"}, PageSeconds},
         std::move(onComplete));
}

}  // namespace flumeway
