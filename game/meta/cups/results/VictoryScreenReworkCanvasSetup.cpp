#include "game/meta/cups/results/VictoryScreenReworkCanvasSetup.h"

#include "engine/picture/ParticleSystem.h"
#include "game/foundation/ListUtils.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/cups/results/VictoryScreenReworkManager.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/race/flow/EventBus.h"
#include "game/sdk/TolvexBrume.h"
#include "game/ui/ShowPart.h"
#include "game/ui/animation/ScaleTweens.h"
#include "game/ui/animation/TransformTweenAnimation.h"

namespace flumeway {

using namespace engine;
using VictoryCanvas = VictoryScreenReworkCanvasSetup;

FIELDS(AnimationRegulator)
FIELDS(VictoryScreenReworkCanvasSetup, canvasRoot, _banners, animatedCoins, totalCoin, infoText, infoTextCoinAmount,
       infoTextCoinImage, _ButtonDoubleCoin, _ButtonContiune, _MultipliedMoney, _Cointext, _Slider,
       _sliderParticlesParent, _sliderParticles, _newCurrentEnvIcon, _newNextEnvIcon, _oldCurrentEnvIcon,
       _oldNextEnvIcon, currencyPanel, slider, cointext, buttonDoubleCoin, buttonContiune, newZonePopUp, flags,
       newRacerIcons, _delayForFirstInfo, _waitBetweenTwoInfo, _infoScaleTimer, _delayForTotalCoinAdd, _killInfoKey,
       _landingInfoKey, _perfectLandingInfoKey)

namespace {

std::string TranslatedIfKnown(const std::string& text) {
    return Localization::KeyExist(text) ? Localization::GetTranslation(text) : text;
}

}  // namespace

void AnimationRegulator::Animate() {
    if (const Ref<TransformTweenAnimation> motion = GetComponent<TransformTweenAnimation>()) motion->Play();
}

// The show comes through the manager alone: one event, one breakdown.
void VictoryCanvas::OnEnable() {
    VictoryScreenReworkManager::Instance()->registeredCanvas = this;
    Listen(EventBus::OnHideCollectButton, &VictoryCanvas::OnHideCollectButton);
    Listen(EventBus::OnGetEnvironmentPopUpValue, &VictoryCanvas::PlaySliderParticles);
    TolvexBrume::SubscribeOnRewardedVideoLoaded(this, &VictoryCanvas::OnRewardedVideoLoaded);
}

void VictoryCanvas::OnDisable() {
    TolvexBrume::UnSubscribeOnRewardedVideoLoaded(this, &VictoryCanvas::OnRewardedVideoLoaded);
}

void VictoryCanvas::FetchCanvasInformation() {
    if (newZonePopUp) newZonePopUp->SetParent(&Owner());
    for (const Part& part : {currencyPanel, slider, cointext, buttonDoubleCoin, buttonContiune}) ShowPart(part, false);
    ShowPart(_Slider, false);
    canvasRoot->SetActive(true);
}

void VictoryCanvas::SetAllScaleZero() {
    for (const Part& part : {currencyPanel, slider, cointext, buttonDoubleCoin, buttonContiune, newZonePopUp})
        if (part) SetScale(*part, 0);
}

void VictoryCanvas::EnableBanners(int playerPosition) {
    constexpr int Medals = 3;
    const bool hasMedal = playerPosition >= 0 && playerPosition < Medals;
    const Part shown = hasMedal ? _banners.at(size_t(playerPosition)) : _banners.back();
    for (const Part& banner : _banners) banner->SetActive(banner == shown);
    if (!hasMedal) shown->FindBelow<Label>(true)->SetText(TranslatedIfKnown("Finished"));
    SoundEffect::Play_WinPosition(playerPosition);
}

// The breakdown.

void VictoryCanvas::OnVictoryScreenShow() {
    _collected = false;
    for (const Part& part : {_ButtonDoubleCoin, _ButtonContiune, _Cointext}) ShowPart(part, false);
    ShowPart(_Slider, false);
    _animateRoutine.Stop();
    _animateRoutine = StartRoutine(Begin());
}

Routine VictoryCanvas::Begin() {
    co_await Seconds(0.2f);
    animatedCoins->SetActive(true);
    AnimateEarnedCoins();
}

void VictoryCanvas::AnimateEarnedCoins() {
    _MultipliedMoney->SetText(std::to_string(VictoryScreenReworkManager::Instance()->PaidGold(2)));
    SetScale(infoText->Owner(), 0);
    totalCoin->SetText(std::to_string(totalCoinAmount));
    _animateRoutine.Stop();
    _animateRoutine = StartRoutine(Breakdown());
}

// Each count aims at the sum so far, not at what the counter shows: the one before may still be running.
Routine VictoryCanvas::Breakdown() {
    constexpr float BeforeVideo = 0.4f, BeforeContinue = 1;
    const Ref<VictoryScreenReworkManager> gold = VictoryScreenReworkManager::Instance();
    int sum = gold->earnedPositionGold;
    AddCoin(sum, false);
    infoText->SetText({});
    infoTextCoinAmount->SetText({});
    ShowPart(infoTextCoinImage, false);
    co_await Seconds(_delayForFirstInfo);
    const std::pair<std::string, int> sources[] = {
        {"COINS", gold->collectedGold}, {_killInfoKey, gold->earnedKillGold}, {_landingInfoKey, gold->earnedGlideGold}};
    for (const auto& [key, amount] : sources) {
        ShowSource(key, amount, sum += amount);
        const float pause = amount == 0 ? 0 : _waitBetweenTwoInfo;
        co_await Seconds(pause);
    }
    ShowSource(_perfectLandingInfoKey, gold->earnedLandingGold, sum + gold->earnedLandingGold);
    if (TolvexBrume::IsRewardedVideoAvailable()) {
        co_await Seconds(_infoScaleTimer + BeforeVideo);
        OnRewardedVideoLoaded(true);
    }
    co_await Seconds(BeforeContinue);
    if (!_collected) _ButtonContiune->SetActive(true);
}

void VictoryCanvas::ShowSource(const std::string& key, int amount, int sum) {
    constexpr float ShrinkSeconds = 0.2f;
    if (amount == 0) return;
    infoTextCoinAmount->SetText(Format("+{0}", amount));
    infoText->SetText(TranslatedIfKnown(key));
    ShowPart(infoTextCoinImage, true);
    shrinking.Cancel();
    SetScale(infoText->Owner(), 1);
    shrinking = ScaleTo(infoText->Owner(), 0, ShrinkSeconds).Delay(_infoScaleTimer).Start();
    for (SceneObject* const part : {&infoText->Owner(), &infoTextCoinAmount->Owner(), &infoTextCoinImage->Owner()})
        if (const Ref<AnimationRegulator> pop = part->GetComponent<AnimationRegulator>()) pop->Animate();
    After(_delayForTotalCoinAdd, *this, [this, sum] { AddCoin(sum, true); });
}

void VictoryCanvas::AddCoin(int target, bool withSound) {
    constexpr float CountSeconds = 0.2f;
    const auto show = [this](float value) {
        totalCoin->SetText(std::to_string(totalCoinAmount = int(value)));
        HapticManager::Apply(HapticEvent::ButtonUI);
    };
    Tween count = Tween(float(totalCoinAmount), float(target), CountSeconds, show).Link(*this);
    if (withSound) count.OnComplete(&SoundEffect::Play_VictoryScreenCoinAdd);
    counting.Cancel();
    counting = count.Start();
}

// The buttons.

void VictoryCanvas::OnRewardedVideoLoaded(bool isLoaded) {
    if (!_collected) _ButtonDoubleCoin->SetActive(isLoaded);
}

void VictoryCanvas::OnHideCollectButton() {
    _collected = true;
    _ButtonDoubleCoin->SetActive(false);
    _ButtonContiune->SetActive(false);
}

void VictoryCanvas::OnCollectAndContinueButtonPressed() {
    if (_oldCurrentEnvIcon) _newCurrentEnvIcon->SetSprite(_oldCurrentEnvIcon->GetSprite());
    if (_oldNextEnvIcon) _newNextEnvIcon->SetSprite(_oldNextEnvIcon->GetSprite());
    ShowPart(_Slider, true);
    animatedCoins->SetActive(false);
}

void VictoryCanvas::PlaySliderParticles(bool) {
    constexpr float Fifths = 5;
    const size_t reached = size_t(int(_Slider->Value() * Fifths) - 1);
    _sliderParticlesParent->SetActive(true);
    if (reached < _sliderParticles.size()) _sliderParticles[reached]->Play();
    SoundEffect::Play_EnvironmentReach();
}

Ref<Sprite> VictoryCanvas::GetRandomFlag() const { return ExtensionMethodsList::GetRandomValue(flags); }
Ref<Sprite> VictoryCanvas::GetRandomRacerIcon() const { return ExtensionMethodsList::GetRandomValue(newRacerIcons); }

}  // namespace flumeway
