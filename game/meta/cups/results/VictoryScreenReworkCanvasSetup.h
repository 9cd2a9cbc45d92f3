// The result of a race without elimination: a banner, a counter that adds up the race's gold source by source, and then
// the buttons to collect it. The parts of a host screen that it hides or takes over may be none.
#pragma once

#include "engine/async/Tween.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"

namespace engine {
class ParticleSystem;
}

namespace flumeway {

// Plays the tween on its object whenever it is enabled.
class AnimationRegulator : public engine::Component {
    COMPONENT_TYPE(AnimationRegulator, engine::Component)

public:
    void Animate();

protected:
    void OnEnable() override { Animate(); }
};

class VictoryScreenReworkCanvasSetup : public engine::Component {
    COMPONENT_TYPE(VictoryScreenReworkCanvasSetup, engine::Component)

public:
    using Part = engine::Ref<engine::SceneObject>;
    using Picture = engine::Ref<engine::Image>;
    using Text = engine::Ref<engine::Label>;
    using Sprites = std::vector<engine::Ref<engine::Sprite>>;

    Part canvasRoot;
    std::vector<Part> _banners;  // of the first three places, and of all others
    Part animatedCoins;
    Text totalCoin;
    Text infoText;
    Text infoTextCoinAmount;
    Picture infoTextCoinImage;
    Part _ButtonDoubleCoin;
    Part _ButtonContiune;
    Text _MultipliedMoney;
    Part _Cointext;

    // The way from this world to the next.
    engine::Ref<engine::Slider> _Slider;
    Part _sliderParticlesParent;
    std::vector<engine::Ref<engine::ParticleSystem>> _sliderParticles;  // one for each fifth
    Picture _newCurrentEnvIcon;
    Picture _newNextEnvIcon;

    // The host's.
    Picture _oldCurrentEnvIcon;
    Picture _oldNextEnvIcon;
    Part currencyPanel;
    Part slider;
    Part cointext;
    Part buttonDoubleCoin;
    Part buttonContiune;
    Part newZonePopUp;

    Sprites flags;
    Sprites newRacerIcons;

    // Seconds.
    float _delayForFirstInfo = 0.61f;
    float _waitBetweenTwoInfo = 0.61f;
    float _infoScaleTimer = 0.8f;        // a line stays
    float _delayForTotalCoinAdd = 0.6f;  // from a line to its count
    // The lines; each is translated where there is a text of that name.
    std::string _killInfoKey = "Kill Reward";
    std::string _landingInfoKey = "Landing Bonus";
    std::string _perfectLandingInfoKey = "Perfect Landing Bonus";

    void FetchCanvasInformation();
    void EnableBanners(int playerPosition);  // 0 is first
    void OnVictoryScreenShow();
    void AnimateEarnedCoins();
    void OnCollectAndContinueButtonPressed();
    void SetAllScaleZero();
    void EnvironemntSlider(const engine::Slider& mainSlider) { _Slider->SetValue(mainSlider.Value()); }
    engine::Ref<engine::Sprite> GetRandomFlag() const;
    engine::Ref<engine::Sprite> GetRandomRacerIcon() const;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    engine::Routine Begin();
    engine::Routine Breakdown();
    void ShowSource(const std::string& key, int amount, int sum);
    void AddCoin(int target, bool withSound);
    void OnHideCollectButton();
    void OnRewardedVideoLoaded(bool isLoaded);
    void PlaySliderParticles(bool);

    bool _collected = false;
    int totalCoinAmount = 0;  // as shown
    engine::RoutineHandle _animateRoutine;
    engine::TweenHandle shrinking;
    engine::TweenHandle counting;
};

}  // namespace flumeway
