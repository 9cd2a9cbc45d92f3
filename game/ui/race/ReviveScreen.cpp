#include "game/ui/race/ReviveScreen.h"

#include "engine/core/Time.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/debug/CheatsMenu.h"
#include "game/debug/RaceGameplayUiDebugVisibility.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/Translate.h"
#include "game/meta/cups/rounds/QualificationPopUp.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/ShowPart.h"
#include "game/ui/Veil.h"
#include "game/ui/hud/InGameScreen.h"
#include "game/ui/hud/ProgressBarView.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(UIScaleWave, size, seconds)
FIELDS(ReviveScreen, inputBlocker, reviveCountDown, _autoReviveCountDown, bonusCoinsText, loseText, cupHUD,
       reviveScaleWave, rvReviveButton, gemReviveButton, freeReviveButton, gemReviveCostText, qualificationPopUp,
       _autoReviveInfo, _noThanksButton)
METHODS(ReviveScreen, Callback_OnReviveButtonClicked, Callback_OnGemReviveButtonClicked,
        Callback_OnFreeReviveButtonClicked, Callback_OnRestartButtonClicked)

void UIScaleWave::OnFrame() {
    time += Time::UnscaledDelta();
    const float scale = 1 + size * (1 - Cos(time / seconds * 2 * Pi)) / 2;
    Owner().SetLocalScale({scale, scale, 1});
}
void UIScaleWave::OnDisable() {
    time = 0;
    Owner().SetLocalScale({1, 1, 1});
}

void ReviveScreen::Open(bool useTransition, TransitionParams transitionParams) {
    const bool isHidden = *CheatsMenu::HideNormalRaceDeathUi && LevelManager::IsNormalMode();
    UIScreen::Open(useTransition && !isHidden, std::move(transitionParams));
    if (isHidden) SetDebugDeathOverlayHidden(true);
    ShowPart(inputBlocker, false);
    ShowLostCoins();
    const Way way = offer.Begin();
    ShowWay(way);
    StopCountDown();
    if (way == Way::Automatic) {
        _autoReviveCountDown->Open(true);
        _autoReviveCountDown->SetProgress([this] { ReviveWithLoading(); }, 1, 0, ReviveOffer::Seconds(way),
                                          TweenClock::Unscaled);
        HideQualification();
    } else {
        reviveCountDown->Open(true);
        RestartCountDown();
        if (qualificationPopUp && LevelManager::IsNormalMode()) qualificationPopUp->Show();
    }
    RaceGameplayUiDebugVisibility::Refresh();
}

void ReviveScreen::OnOpened() {
    UIScreen::OnOpened();
    RaceGameplayUiDebugVisibility::Refresh();
}

void ReviveScreen::ShowLostCoins() {
    constexpr std::string_view LOSE_X = "LOSE_X";
    const int coins = ReviveOffer::LostCoins();
    ShowPart(bonusCoinsText, coins > 0);
    if (coins > 0) loseText->SetText(Translate(LOSE_X, Format("{0} <sprite=coin>", coins)));
}

void ReviveScreen::ShowWay(Way way) {
    const auto& gems = FeatureManager::Configuration().GemRevive;
    const bool showsBalances = (way == Way::Video || way == Way::Gems) && gems && gems.Config().ShowCurrencyBar;
    ShowPart(cupHUD, LevelManager::IsNormalMode() && !showsBalances);
    ShowPart(_autoReviveInfo, way == Way::Automatic);
    ShowPart(_autoReviveCountDown, way == Way::Automatic);
    ShowPart(reviveCountDown, way != Way::Automatic);
    ShowPart(_noThanksButton, way != Way::Automatic);
    ShowPart(rvReviveButton, way == Way::Video);
    ShowPart(gemReviveButton, way == Way::Gems);
    ShowPart(freeReviveButton, way == Way::Free);
    if (way == Way::Gems) gemReviveCostText->SetText(Format("{0}", ReviveOffer::GemCost()));
}

void ReviveScreen::ShowGemRevive(bool forceShowGemRevive) {
    if (forceShowGemRevive) OfferAgain();
    ShowWay(offer.PaidWay(forceShowGemRevive));
    RaceGameplayUiDebugVisibility::Refresh();
}

void ReviveScreen::HideQualification() {
    if (qualificationPopUp) qualificationPopUp->Hide();
}

void ReviveScreen::SetDebugDeathOverlayHidden(bool hidden) {
    const auto owner = [](const auto& part) { return part ? Part(&part->Owner()) : Part(); };
    const Part parts[] = {&Owner(),
                          owner(reviveCountDown),
                          owner(_autoReviveCountDown),
                          owner(rvReviveButton),
                          owner(gemReviveButton),
                          owner(freeReviveButton),
                          owner(bonusCoinsText),
                          owner(loseText),
                          cupHUD,
                          owner(qualificationPopUp),
                          _autoReviveInfo,
                          _noThanksButton,
                          inputBlocker};
    for (const Part& part : parts)
        if (part) SetVeiled(*part, hidden);
}

void ReviveScreen::RestartCountDown() {
    const float seconds = ReviveOffer::Seconds(Way::Video);
    std::function<void()> onEnd;
    if (seconds > 0) onEnd = [this] { Exit(); };  // without a time, the offer waits for the player
    reviveCountDown->SetProgress(onEnd, 1, 0, seconds, TweenClock::Unscaled);
    if (reviveScaleWave) reviveScaleWave->SetEnabled(true);
}
void ReviveScreen::StopCountDown() {
    reviveCountDown->Kill();
    _autoReviveCountDown->Kill();
}

void ReviveScreen::OfferAgain() {
    offer.Reopen();
    ShowPart(_noThanksButton, true);
    RestartCountDown();
    RaceGameplayUiDebugVisibility::Refresh();
}

void ReviveScreen::ReviveWithLoading() {
    offer.TakeBehindCover([self = Ref(this)] {
        if (self) self->Close(false);
        UIManager::Instance()->OpenScreenAsync<InGameScreen>();
    });
}

void ReviveScreen::Callback_OnFreeReviveButtonClicked() {
    StopCountDown();
    if (offer.IsAutomatic()) ReviveWithLoading();
    else offer.TakeFree();
}

void ReviveScreen::Callback_OnReviveButtonClicked() {
    StopCountDown();
    if (!offer.TakeVideo()) OfferAgain();
}

void ReviveScreen::Callback_OnGemReviveButtonClicked() {
    StopCountDown();
    if (!offer.TakeGems()) BuyGems();
}

void ReviveScreen::BuyGems() {
    reviveCountDown->Reset();
    if (reviveScaleWave) reviveScaleWave->SetEnabled(false);
    HideQualification();
    ShowPart(inputBlocker, true);
    const auto onBought = [self = Ref(this)](bool success) {
        if (self) self->OnGemsBought(success);
    };
    if (!ReviveOffer::BuyGems(onBought)) ShowPart(inputBlocker, false);
}

void ReviveScreen::OnGemsBought(bool success) {
    constexpr float BUY_RESULT_DELAY = 1;
    if (success) {
        const auto goOn = [this] {
            ShowPart(inputBlocker, false);
            Callback_OnGemReviveButtonClicked();
        };
        Tween(BUY_RESULT_DELAY).Unscaled().Link(Owner()).OnComplete(goOn).Start();
        return;
    }
    HideQualification();
    ShowPart(inputBlocker, false);
    RestartCountDown();
    RaceGameplayUiDebugVisibility::Refresh();
}

void ReviveScreen::Exit() {
    StopCountDown();
    ShowPart(_noThanksButton, false);
    HideQualification();
    offer.Refuse();
}

}  // namespace flumeway
