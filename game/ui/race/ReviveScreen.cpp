#include "game/ui/race/ReviveScreen.h"

#include "engine/core/Time.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/debug/CheatsMenu.h"
#include "game/debug/RaceGameplayUiDebugVisibility.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/GemReviveManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/cups/CupRouletteManager.h"
#include "game/meta/cups/EliminationRaceManager.h"
#include "game/meta/cups/QualificationPopUp.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/store/IAPShopManager.h"
#include "game/race/flow/bots/BotManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/track/LevelManager.h"
#include "game/services/AdsController.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/hud/InGameScreen.h"
#include "game/ui/hud/ProgressBarView.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(UIScaleWave, size, seconds)
FIELDS(ReviveScreen, inputBlocker, reviveCountDown, _autoReviveCountDown, bonusCoinsText, loseText, cupHUD,
       reviveScaleWave, rvReviveButton, gemReviveButton, freeReviveButton, gemReviveCostText, qualificationPopUp,
       _autoReviveInfo, _noThanksButton)
METHODS(ReviveScreen, Callback_OnReviveButtonClicked, Callback_OnGemReviveButtonClicked,
        Callback_OnFreeReviveButtonClicked, Callback_OnRestartButtonClicked)

namespace {

const NewFTUERemoteConfig& FirstRaces() { return FeatureManager::Configuration().NewFTUEConfig.Config(); }
const GemReviveRemoteConfiguration& Gems() { return FeatureManager::Configuration().GemRevive.Config(); }
bool IsRevived() { return GemReviveManager::Instance() && GemReviveManager::Instance()->NumberOfReviveUsed() > 0; }

// The first races are not to be lost.
bool IsFreeRace() {
    const Ref<RaceManager> race = RaceManager::Instance();
    return LevelManager::IsNormalMode() && race && race->raceNumber < FirstRaces().FreeReviveRaceCount;
}

void Show(const Ref<SceneObject>& part, bool on) {
    if (part) part->SetActive(on);
}
template <class T>
void Show(const Ref<T>& part, bool on) {
    if (part) part->Owner().SetActive(on);
}

}  // namespace

void UIScaleWave::OnFrame() {
    time += Time::UnscaledDelta();
    const float scale = 1 + size * (1 - Cos(time / seconds * 2 * Pi)) / 2;
    Owner().SetLocalScale({scale, scale, 1});
}
void UIScaleWave::OnDisable() {
    time = 0;
    Owner().SetLocalScale({1, 1, 1});
}

// Opening.

void ReviveScreen::Open(bool useTransition, TransitionParams transitionParams) {
    const bool isHidden = CheatsMenu::HideNormalRaceDeathUi() && LevelManager::IsNormalMode();
    UIScreen::Open(useTransition && !isHidden, std::move(transitionParams));
    if (isHidden) SetDebugDeathOverlayHidden(true);
    Show(inputBlocker, false);
    ShowAutoRevive(false);
    _autoReviveActive = _reviveTriggered = _exitTriggered = false;
    ShowLostCoins();
    Show(cupHUD, LevelManager::IsNormalMode());
    if (LevelManager::IsNormalMode()) BotManager::Instance()->PauseBots(true);
    if (!TryAutoRevive()) {
        reviveCountDown->Open(true);
        RestartCountDown();
        if (!TryFreeRevive()) {
            if (FeatureManager::Configuration().GemRevive) ShowGemRevive(false);
            else ShowOffer(Offer::Video);
        }
        if (qualificationPopUp && LevelManager::IsNormalMode()) qualificationPopUp->Show();
    }
    RaceGameplayUiDebugVisibility::Refresh();
}

void ReviveScreen::OnOpened() {
    UIScreen::OnOpened();
    RaceGameplayUiDebugVisibility::Refresh();
}

void ReviveScreen::ShowLostCoins() {
    constexpr std::string_view LOSE_X = "LOSE_X", Amount = "{[0]}";
    const Ref<ScoreManager> scores = ScoreManager::Instance();
    const int coins = scores ? int(scores->PlayerRacePositionBonusCoins(true)) : 0;
    Show(bonusCoinsText, coins > 0);
    if (coins <= 0) return;
    std::string text = Localization::GetTranslation(LOSE_X);
    if (const size_t at = text.find(Amount); at != std::string::npos)
        text.replace(at, Amount.size(), Format("{0}", coins));
    loseText->SetText(text);
}

void ReviveScreen::ShowOffer(Offer offer) {
    Show(rvReviveButton, offer == Offer::Video);
    Show(gemReviveButton, offer == Offer::Gems);
    Show(freeReviveButton, offer == Offer::Free);
}

void ReviveScreen::ShowGemRevive(bool forceShowGemRevive) {
    Show(cupHUD, LevelManager::IsNormalMode() && !Gems().ShowCurrencyBar);
    if (forceShowGemRevive) OfferAgain();
    if (forceShowGemRevive || Gems().ReplaceFirstRV || IsRevived()) {
        ShowOffer(Offer::Gems);
        gemReviveCostText->SetText(Format("{0}", GemReviveManager::Instance()->GetGemCost()));
        AnalyticsController::TrackGemReviveShown();
    } else {
        ShowOffer(Offer::Video);
    }
    RaceGameplayUiDebugVisibility::Refresh();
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
    for (const Part& part : parts) {
        if (!part) continue;
        Ref<CanvasGroup> group = part->GetComponent<CanvasGroup>();
        if (!group) group = &part->AddComponent<CanvasGroup>();
        group->alpha = hidden ? 0 : 1;
        group->blocksRaycasts = group->interactable = !hidden;
    }
}

// The bar beside the offer.

void ReviveScreen::RestartCountDown() {
    const float seconds = FeatureManager::Configuration().HybridMeta.Config().ReviveCountDownDuration;
    reviveCountDown->SetProgress([this] { Exit(); }, 1, 0, seconds, true, true);
    if (reviveScaleWave) reviveScaleWave->SetEnabled(true);
}
void ReviveScreen::StopCountDown() { reviveCountDown->Kill(); }

void ReviveScreen::OfferAgain() {
    _reviveTriggered = _exitTriggered = false;
    Show(_noThanksButton, true);
    RestartCountDown();
    RaceGameplayUiDebugVisibility::Refresh();
}

// By itself.

void ReviveScreen::ShowAutoRevive(bool on) {
    Show(_autoReviveInfo, on);
    Show(_noThanksButton, !on);
    Show(_autoReviveCountDown, on);
    if (!on) _autoReviveCountDown->Kill();
}

bool ReviveScreen::TryAutoRevive() {
    if (!FirstRaces().AutoReviveEnabled || !IsFreeRace()) return false;
    ShowAutoRevive(true);
    StopCountDown();
    Show(reviveCountDown, false);
    ShowOffer(Offer::None);
    if (qualificationPopUp) qualificationPopUp->Hide();
    AnalyticsController::TrackFreeReviveShown();
    _autoReviveActive = true;
    _autoReviveCountDown->Open(true);
    _autoReviveCountDown->SetProgress([this] { AutoReviveEnded(); }, 1, 0, FirstRaces().DeathPauseDuration, true, true);
    return true;
}

void ReviveScreen::CancelAutoRevive() {
    _autoReviveActive = false;
    _autoReviveCountDown->Kill();
}

void ReviveScreen::AutoReviveEnded() {
    if (std::exchange(_reviveTriggered, true)) return;
    CancelAutoRevive();
    ReviveWithLoading();
}

void ReviveScreen::ReviveWithLoading() {
    _autoReviveReady = false;
    const auto revive = [this] {
        AnalyticsController::TrackFreeReviveUsed();
        GameManager::Instance()->DoRevive(false, false);
        Close(false);
        UIManager::Instance()->OpenScreenAsync<InGameScreen>();
        _autoReviveReady = true;
    };
    LoadingView::Show(
        revive, [this] { return _autoReviveReady; }, true, true, "TriggerReviveWithLoading");
}

// For nothing.

bool ReviveScreen::TryFreeRevive() {
    if (!IsFreeRace() || IsRevived()) return false;
    ShowOffer(Offer::Free);
    AnalyticsController::TrackFreeReviveShown();
    return true;
}

void ReviveScreen::Callback_OnFreeReviveButtonClicked() {
    if (std::exchange(_reviveTriggered, true)) return;
    const bool wasAutomatic = _autoReviveActive;
    CancelAutoRevive();
    StopCountDown();
    if (wasAutomatic) return ReviveWithLoading();
    AnalyticsController::TrackFreeReviveUsed();
    GameManager::Instance()->DoRevive(true, true);
}

// For an advertisement.

void ReviveScreen::Callback_OnReviveButtonClicked() {
    if (_exitTriggered || std::exchange(_reviveTriggered, true)) return;
    CancelAutoRevive();
    StopCountDown();
    if (!GameManager::Instance()->ReviveRequested()) OfferAgain();
}

// For gems, which can be bought here too.

void ReviveScreen::Callback_OnGemReviveButtonClicked() {
    const Ref<CurrencyManager> currencies = CurrencyManager::Instance();
    const Ref<GemReviveManager> revives = GemReviveManager::Instance();
    if (_exitTriggered) return;
    StopCountDown();
    const int cost = revives->GetGemCost();
    if (!currencies->IsEnoughBalance(CurrencyType::Gems, cost)) return BuyGems();
    if (std::exchange(_reviveTriggered, true)) return;
    CancelAutoRevive();
    currencies->RemoveBalance(CurrencyType::Gems, cost, TransactionPlacement::gem_revive);
    AnalyticsController::TrackGemReviveUsed(revives->NumberOfReviveUsed(), revives->NumberOfGemReviveUsed(), cost);
    GameManager::Instance()->DoRevive(true, true);
}

void ReviveScreen::BuyGems() {
    reviveCountDown->Reset();
    if (reviveScaleWave) reviveScaleWave->SetEnabled(false);
    if (qualificationPopUp) qualificationPopUp->Hide();
    Show(inputBlocker, true);
    const Ref<IAPShopManager> shop = IAPShopManager::Instance();
    const auto onBought = [self = Ref(this)](bool success) {
        if (self) self->OnGemsBought(success);
    };
    if (!shop || !shop->Buy(Gems().GemsProductId, onBought)) Show(inputBlocker, false);
}

void ReviveScreen::OnGemsBought(bool success) {
    constexpr float BUY_RESULT_DELAY = 1;
    if (success) {
        const auto goOn = [this] {
            Show(inputBlocker, false);
            Callback_OnGemReviveButtonClicked();
        };
        Tween(BUY_RESULT_DELAY).Unscaled().Link(Owner()).OnComplete(goOn).Start();
        return;
    }
    if (qualificationPopUp) qualificationPopUp->Hide();
    Show(inputBlocker, false);
    BotManager::Instance()->PauseBots(false);
    RestartCountDown();
    RaceGameplayUiDebugVisibility::Refresh();
}

// Not at all.

void ReviveScreen::Exit() {
    if (std::exchange(_exitTriggered, true)) return;
    _reviveTriggered = true;
    StopCountDown();
    Show(_noThanksButton, false);
    if (qualificationPopUp) qualificationPopUp->Hide();
    CupRouletteManager::wasCurrentCupFailedOrLeft = true;
    AdsController::Instance()->ShowInterstitial({}, &LeaveRace, false, AnalyticsController::AfterDeath,
                                                AdsController::InterstitialCategory::Fail);
}

void ReviveScreen::LeaveRace() {
    if (!FeatureManager::Configuration().PlayAgainModeConfig) return EliminationRaceManager::TransitionToMainMenu();
    if (const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Instance()) elimination->NextLevel();
    LevelManager::Instance()->SetLevelLoaded(false);
    const auto playOn = [] {
        EliminationRaceManager::LeaveToMainMenu();
        GameManager::Instance()->GameStartFromMainMenuBtn();  // as soon as the next track stands
    };
    LoadingView::Show(playOn, &GameManager::IsMainMenuTransitionFinished, true, true, "OnAddShown");
}

}  // namespace flumeway
