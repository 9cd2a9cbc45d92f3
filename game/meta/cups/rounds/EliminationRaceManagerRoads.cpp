// The roads out of a round: to the next one, the same one again, the menu, or straight into the next cup.
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/meta/cups/results/RoundExits.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/cups/screens/CupUnlockScreen.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

void BehindCover(std::function<void()> work, const char* context) {
    LevelManager::Instance()->SetLevelLoaded(false);
    LoadingView::Show(std::move(work), &GameManager::IsMainMenuTransitionFinished, true, true, context);
}

}  // namespace

void EliminationRaceManager::NextLevel() {
    if (!std::exchange(isProgressDue, false)) return;
    CupManager& cups = *CupManager::Instance();
    const bool isArea = CupManager::IsAreasActive();
    if (!JustCompletedLastRace() && !area.unlockedNext) {
        if (!isArea && !cups.ShouldSaveProgressPerRace()) cups.AddCurrentCupProgress();  // else it is booked already
        return;
    }
    if (!isArea) rewards.CompleteCup();
    else if (!area.unlockedNext) cups.ResetCurrentCupProgress();
    CupRouletteManager::wasCurrentCupFailedOrLeft = false;
}

// To another race.

void EliminationRaceManager::LeaveToNextRace() {
    Instance()->ResetPerLevel();
    const auto next = [] {
        Instance()->NextLevel();
        EventBus::OnNextLevel.Raise();
        PlayAnotherRace();
    };
    BehindCover(next, "LeaveToNextRace");
}

void EliminationRaceManager::LeaveToRetryRace() {
    Instance()->ResetPerLevel();
    BehindCover(&PlayAnotherRace, "LeaveToRetryRace");
}

void EliminationRaceManager::PlayAnotherRace() {
    Instance()->HideEliminationEnvironment();
    GameManager::Instance()->OnEndlessReplayClick();
    GameManager::Instance()->GenerateAndPlay();
    PlayerController::Instance()->SetTransports();
}

// To the menu.

void EliminationRaceManager::TransitionToMainMenu() { BehindCover(&LeaveToMainMenu, "TransitionToMainMenu"); }
void EliminationRaceManager::TransitionToMainMenuAfterWin() {
    BehindCover(&LeaveToMainMenuAfterWin, "TransitionToMainMenuAfterWin");
}

void EliminationRaceManager::LeaveToMainMenu() {
    GameManager::Instance()->TrackGameEndWithFailure();
    Instance()->ResetPerCup();
    Instance()->HideEliminationEnvironment();
    GameManager::Instance()->OnExitFromFailureClick();
}

void EliminationRaceManager::LeaveToMainMenuAfterWin() {
    EliminationRaceManager& rounds = *Instance();
    rounds.isProgressDue = false;
    rounds.ResetPerLevel();
    rounds.ClearQualifiedPlayersPreviousRace();
    rounds.HideEliminationEnvironment();
    GameManager::Instance()->OnExitPreparation();
    CupRouletteManager::mustInitRaceForCupRouletteNonNeutral = false;
    if (CupManager::IsAreasActive()) CupRouletteManager::wasCurrentCupFailedOrLeft = true;
    EventBus::OnNextLevel.Raise();
    GameManager::Instance()->OpenMenu();
}

// Through a cup that was won.

void EliminationRaceManager::ShowAreaCupUnlockThen(std::function<void()> onComplete) {
    const CupData& current = *CupManager::Instance()->CurrentCup();
    const CupData completed = area.completedCup.value_or(current), unlocked = area.unlockedCup.value_or(current);
    NextLevel();
    OpenCupUnlockAsync(completed, unlocked, std::move(onComplete));
}

Task<> EliminationRaceManager::OpenCupUnlockAsync(CupData completed, CupData unlocked,
                                                  std::function<void()> onComplete) {
    Ref<CupUnlockScreen> screen;
    try {
        const Task<Ref<CupUnlockScreen>> opening = UIManager::Instance()->OpenScreenAsync<CupUnlockScreen>();
        const Ref<CupUnlockScreen> opened = co_await opening;
        screen = opened;
    } catch (const std::exception& error) {
        Log::Error("[EliminationRaceManager] CupUnlockScreen failed to open: {0}", error.what());
    }
    if (screen) screen->StartUnlock(completed, unlocked, onComplete);
    else onComplete();
}

void EliminationRaceManager::LeaveAfterCardPack() { RoundExits::FinishCupCompleteFlow(true, false); }

// Until the menu has leagues to show, one cup leads straight into the next.
void EliminationRaceManager::ContinueLeaveAfterCardPackWithoutSlingshot() {
    if (FeatureManager::Configuration().Leagues.Config().IsUiEnabled(FeatureManager::CurrentLevel()) ||
        CupManager::IsAreasActive()) {
        EventBus::OnNextLevel.Raise();
        return TransitionToMainMenu();
    }
    const auto next = [] {
        GameManager& game = *GameManager::Instance();
        game.TrackGameEndWithFailure();
        Instance()->ResetPerCup();
        Instance()->HideEliminationEnvironment();
        game.OnExitPreparation();
        CupRouletteManager::mustInitRaceForCupRouletteNonNeutral = false;
        game.InitRace(true, false, false);
        game.GameStartBtn();
    };
    BehindCover(next, "ContinueLeaveAfterCardPackWithoutSlingshot");
}

}  // namespace flumeway
