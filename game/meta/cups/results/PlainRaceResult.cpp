#include "game/meta/cups/results/PlainRaceResult.h"

#include "engine/data/Assets.h"
#include "game/foundation/MissionsReportController.h"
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
    EliminationRaceManager& rounds = *EliminationRaceManager::Instance();
    if (rounds.IsEnabled() || !LevelManager::IsNormalMode() || canvas || dive.IsActive()) return;
    CupManager& cups = *CupManager::Instance();
    const int position = RaceManager::Instance()->GetPlayerFinishPosition();
    const bool isWon = rounds.IsFinishPositionQualified(position);
    const int won = cups.CurrentRaceInCup() - (isWon ? 0 : 1), races = cups.CurrentCup()->Settings.levels;
    rounds.Rewards().Owe(position, won == races);
    RaceManager::MissionsReport(position, isWon);
    if (isWon) {
        EliminationRaceManager::IncreaseRaceNum();
        EventBus::PlayerQualifiedEvent.Raise();
    }
    if (won == races) {
        rounds.Rewards().CompleteCup();
        CupRouletteManager::wasCurrentCupFailedOrLeft = false;
    } else if (isWon) {
        cups.AddCurrentCupProgress();
    }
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
    const RoundRewards& rewards = EliminationRaceManager::Instance()->Rewards();
    const auto watched = [self = Ref(this), surplus = rewards.CoinsForVideo(2) - rewards.Coins()](bool isWatched) {
        if (self && self->press.EndVideo(isWatched)) self->OnVideoEnded(isWatched);
        else if (isWatched) RoundRewards::PayLateVideo(surplus);
    };
    press.StartVideo();
    if (!AdsController::Instance()->ShowRewarded(watched, AnalyticsController::DoubleCoinLeaderboard))
        press.EndVideo(false);
}

void PlainRaceResult::OnVideoEnded(bool isWatched) {
    if (!isWatched) return;
    EliminationRaceManager::Instance()->Rewards().PayMultipliedCoins(2, &canvas->totalCoin->Owner());
    MissionsReportController::ReportMission(MissionsType::Double_Reward);
    Leave();
}

void PlainRaceResult::Leave() {
    constexpr float ShowsProgress = 1.5f;  // seconds
    EliminationRaceManager::Instance()->Rewards().PayCoins(&canvas->totalCoin->Owner());
    EventBus::OnHideCollectButton.Raise();
    ScoreManager::Instance()->FinishCollectClicked();
    EventBus::OnGetEnvironmentPopUpValue.Raise(true);
    After(ShowsProgress, *this, [this] {
        Destroy(&canvas->Owner());
        EliminationRaceManager::Instance()->Rewards().OpenCardPack(
            &EliminationRaceManager::TransitionToMainMenuAfterWin);
    });
}

}  // namespace flumeway
