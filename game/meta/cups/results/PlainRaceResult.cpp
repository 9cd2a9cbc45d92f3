#include "game/meta/cups/results/PlainRaceResult.h"

#include "engine/data/Assets.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/results/VictoryScreenReworkCanvasSetup.h"
#include "game/meta/cups/results/VictoryScreenReworkManager.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/track/LevelManager.h"
#include "game/services/AdsController.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(PlainRaceResult, canvasAddress, secondsOfDive)

void PlainRaceResult::OnStart() {
    EventBus::OnEnterPool.Add(this, &PlainRaceResult::OnLandedInPool);
    EventBus::OnMainMenu.Add(this, &PlainRaceResult::OnMainMenu);
}

void PlainRaceResult::OnLandedInPool() {
    const EliminationRaceManager& rounds = *EliminationRaceManager::Instance();
    if (rounds.IsEnabled() || !LevelManager::IsNormalMode() || canvas || dive.IsActive()) return;
    CupManager& cups = *CupManager::Instance();
    const int position = RaceManager::Instance()->GetPlayerFinishPosition();
    const bool isWon = rounds.IsFinishPositionQualified(position);
    const int won = cups.CurrentRaceInCup() - (isWon ? 0 : 1), races = cups.CurrentCup()->Settings.levels;
    coinsEntry = OwedRewards::Owe(CurrencyType::Coins, VictoryScreenReworkManager::Instance()->PaidGold(),
                                  TransactionPlacement::level_end);
    RaceManager::MissionsReport(position, isWon);
    if (isWon) cups.AddCurrentCupProgress();
    if (won == races) CupRouletteManager::wasCurrentCupFailedOrLeft = false;
    dive = After(secondsOfDive, *this, [=, this] { Show(position, float(won) / float(races)); });
}

void PlainRaceResult::Show(int position, float partOfCup) {
    press.Reset();
    canvas = Copy(*Assets::Template(canvasAddress), UIManager::Instance()->OverlayLayer().Get())
                 .GetComponent<VictoryScreenReworkCanvasSetup>();
    canvas->_ButtonContiune->GetComponent<Button>()->Clicked.Add(this, &PlainRaceResult::Collect);
    canvas->_ButtonDoubleCoin->GetComponent<Button>()->Clicked.Add(this, &PlainRaceResult::CollectTwice);
    canvas->_Slider->SetValue(partOfCup);
    VictoryScreenReworkManager::Instance()->CreateCanvas();
    canvas->EnableBanners(position);
    EventBus::OnVictoryScreenShow.Raise();
}

void PlainRaceResult::Collect() {
    if (press.Take()) Leave();
}

void PlainRaceResult::CollectTwice() {
    if (!press.TakeForVideo()) return;
    const VictoryScreenReworkManager& gold = *VictoryScreenReworkManager::Instance();
    const auto watched = [self = Ref(this), coins = gold.PaidGold(2), plain = gold.PaidGold()](bool isEarned) {
        if (self && self->press.EndVideo(isEarned)) return self->OnVideoEnded(isEarned ? coins : 0);
        if (isEarned) RoundRewards::PayLateVideo(coins - plain);
    };
    press.StartVideo();
    if (!AdsController::Instance()->ShowRewarded(watched, AnalyticsController::DoubleCoinLeaderboard))
        press.EndVideo(false);
}

void PlainRaceResult::OnVideoEnded(int coins) {
    if (coins == 0) return;
    if (OwedRewards::Withdraw(coinsEntry))
        coinsEntry = OwedRewards::Owe(CurrencyType::Coins, coins, TransactionPlacement::level_end_rv);
    Leave();
}

void PlainRaceResult::Leave() {
    constexpr float ShowsProgress = 1.5f;  // seconds
    OwedRewards::Credit(coinsEntry, &canvas->totalCoin->Owner());
    EventBus::OnHideCollectButton.Raise();
    ScoreManager::Instance()->FinishCollectClicked();
    EventBus::OnGetEnvironmentPopUpValue.Raise(true);
    After(ShowsProgress, *this, [this] {
        Destroy(&canvas->Owner());
        EliminationRaceManager::TransitionToMainMenuAfterWin();
    });
}

}  // namespace flumeway
