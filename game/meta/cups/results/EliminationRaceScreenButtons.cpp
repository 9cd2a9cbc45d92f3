// What the screen's buttons ask for.
#include "engine/interface/EventSystem.h"
#include "game/foundation/MissionsReportController.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/results/EliminationRaceScreen.h"
#include "game/meta/cups/results/RoundExits.h"
#include "game/meta/cups/results/RoundScoreView.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/shop/meter/RVMeterController.h"
#include "game/services/AdsController.h"
#include "game/services/AnalyticsController.h"
#include "game/services/AppRaterManager.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

EliminationRaceScreen::Part EliminationRaceScreen::CoinsOrigin() const {
    return &scoreGroup->totalRewardAmount->Owner();
}

// The way on takes a while, with a break perhaps: no button stays that would not answer, and no meter without one.
bool EliminationRaceScreen::TakeClickAndPay() {
    if (!press.Take()) return false;
    HideButtons();
    rvMeterGroup->SetActive(false);
    EliminationRaceManager::Instance()->Rewards().PayCoins(CoinsOrigin());
    return true;
}

void EliminationRaceScreen::AfterCoinsHaveFlown(std::function<void()> then) {
    DelayedCall(totalRaceCoinAmount < 1 ? 0 : durationBeforeLeavingScreen, std::move(then));
}

// More coins for a video.

void EliminationRaceScreen::Callback_OnDoubleRewardButtonClicked() {
    constexpr float RV_AD_DELAY = 1.5f;  // the meter shows what was hit
    if (AdsController::Instance()->IsAdShowPending() || !press.TakeForVideo()) return;
    if (IsRvMeterEnabled()) rvMeterController->PauseAndSelectCurrentMultiplier();
    DelayedCall(IsRvMeterEnabled() ? RV_AD_DELAY : 0, [this] { ShowAd(); });
}

void EliminationRaceScreen::ShowAd() {
    AdsController& ads = *AdsController::Instance();
    const int reward = CoinsForVideo(), surplus = reward - EliminationRaceManager::Instance()->Rewards().Coins();
    const auto watched = [self = Ref(this), multiplier = RvMultiplier(), reward, surplus](bool success) {
        if (self && self->press.EndVideo(success)) self->OnRVWatched(success);
        else if (success) RoundRewards::PayLateVideo(surplus);
        if (success) AnalyticsController::TrackRvMeterMultiplierUsed(multiplier, reward);
    };
    press.StartVideo();
    if (const Ref<EventSystem> events = EventSystem::Current())
        events->Select(&DoubleRewardButton->Owner());  // it waits for the answer, not what was pressed meanwhile
    if (ads.IsAdShowPending() || !ads.ShowRewarded(watched, "double_reward")) {
        press.EndVideo(false);
        rvMeterController->ResumeMovement();
    }
}

void EliminationRaceScreen::OnRVWatched(bool success) {
    if (!success) return rvMeterController->ResumeMovement();
    EliminationRaceManager& rounds = *EliminationRaceManager::Instance();
    HideButtons();
    scoreGroup->CountDownFrom(CoinsForVideo());
    rounds.Rewards().PayMultipliedCoins(RvMultiplier(), CoinsOrigin());
    MissionsReportController::ReportMission(MissionsType::Double_Reward);
    DelayedCall(durationBeforeLeavingScreen, [this, winsCup = rounds.IsAreaOrCupComplete()] {
        if (!_isQualified) RoundExits::LeaveCup();
        else if (winsCup) FinishCupCompleteFlow(true, true);
        else RoundExits::GoOnInCup();
    });
}

// On in the cup.

void EliminationRaceScreen::Callback_OnNextButtonClicked() {
    if (TakeClickAndPay()) NextButtonClicked();
}

void EliminationRaceScreen::NextButtonClicked() {
    constexpr int JustRated = 60;  // seconds
    if (!RoundExits::IsInterstitialAfterButtonDue()) return ContinueEndScreen();
    DelayedCall(
        AppRaterManager::WasAppRaterJustTriggered(JustRated) ? delayBeforeInterstitialAfterAppRater : 0,
        [this] { RoundExits::ShowInterstitial(true, WhileInRound(&EliminationRaceScreen::ContinueEndScreen)); });
}

void EliminationRaceScreen::ContinueEndScreen() { AfterCoinsHaveFlown(&RoundExits::GoOnInCup); }

// After a round that was lost.

void EliminationRaceScreen::Callback_OnRestartButtonClicked() {
    if (!TakeClickAndPay()) return;
    if (!CupManager::IsAreasActive()) return AfterCoinsHaveFlown(&RoundExits::LeaveCup);
    AfterCoinsHaveFlown([] { RoundExits::ShowInterstitial(false, &EliminationRaceManager::LeaveToRetryRace); });
}

// After the last one.

void EliminationRaceScreen::Callback_OnClaimCardPackButtonClicked() {
    if (TakeClickAndPay()) FinishCupCompleteFlow(false, true);
}

void EliminationRaceScreen::Callback_OnContinueButtonClicked() {
    const bool goesOn = CupManager::ReturnToMenuAfterEachRace() && _isQualified &&
                        !EliminationRaceManager::Instance()->UnlockedNextArea();
    if (goesOn) Callback_OnNextButtonClicked();
    else if (TakeClickAndPay()) FinishCupCompleteFlow(false, false);
}

void EliminationRaceScreen::FinishCupCompleteFlow(bool skipInterstitial, bool awardCardPack) {
    leavesCup = true;
    RoundExits::FinishCupCompleteFlow(skipInterstitial, awardCardPack);
}

}  // namespace flumeway
