#include "game/meta/cups/EliminationRaceManager.h"

#include "engine/core/Log.h"
#include "game/meta/cups/CupRouletteManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/loading/LoadingView.h"

namespace flumeway {

FIELDS(EliminationRaceManager)

bool EliminationRaceManager::IsEnabled() const {
    NOT_BUILT_YET();
    return false;
}
bool EliminationRaceManager::IsFirstRace() const {
    NOT_BUILT_YET();
    return true;
}
int EliminationRaceManager::GetPlayersCount() const {
    NOT_BUILT_YET();
    return 1;
}
int EliminationRaceManager::GetMainPlayerPosition() const {
    NOT_BUILT_YET();
    return 0;
}
int EliminationRaceManager::QualificationTarget() const {
    NOT_BUILT_YET();
    return 0;
}
void EliminationRaceManager::ReportPlayerQualification(engine::Ref<CharController>) { NOT_BUILT_YET(); }
bool EliminationRaceManager::IsMainPlayerQualified() const {
    NOT_BUILT_YET();
    return true;
}
bool EliminationRaceManager::IsQualifyingFieldFull() const {
    NOT_BUILT_YET();
    return false;
}
int EliminationRaceManager::GetQualifyingSpotAt(int) const {
    NOT_BUILT_YET();
    return 1;
}
void EliminationRaceManager::AbortActiveRace() { qualificationEnded = true; }
void EliminationRaceManager::ResetPerLevel() { NOT_BUILT_YET(); }
void EliminationRaceManager::ResetPerCup() { NOT_BUILT_YET(); }
void EliminationRaceManager::NextLevel() { NOT_BUILT_YET(); }

namespace {

void Leave(void (*leave)(), const char* context) {
    LevelManager::Instance()->SetLevelLoaded(false);
    LoadingView::Show(leave, &GameManager::IsMainMenuTransitionFinished, true, true, context);
}

}  // namespace

void EliminationRaceManager::TransitionToMainMenu() { Leave(&LeaveToMainMenu, "TransitionToMainMenu"); }
void EliminationRaceManager::TransitionToMainMenuAfterWin() {
    Leave(&LeaveToMainMenuAfterWin, "TransitionToMainMenuAfterWin");
}

void EliminationRaceManager::LeaveToMainMenu() {
    const engine::Ref<GameManager> game = GameManager::Instance();
    game->TrackGameEndWithFailure();
    if (const engine::Ref<EliminationRaceManager> elimination = Registered()) elimination->ResetPerCup();
    game->OnExitFromFailureClick();
}

void EliminationRaceManager::LeaveToMainMenuAfterWin() {
    const engine::Ref<GameManager> game = GameManager::Instance();
    if (const engine::Ref<EliminationRaceManager> elimination = Registered()) elimination->ResetPerLevel();
    game->OnExitPreparation();
    CupRouletteManager::mustInitRaceForCupRouletteNonNeutral = false;
    EventBus::OnNextLevel.Raise();
    game->OpenMenu();
}
bool EliminationRaceManager::ChangeLevelToRound() const {
    NOT_BUILT_YET();
    return false;
}
int EliminationRaceManager::LevelRace() const {
    NOT_BUILT_YET();
    return 1;
}

}  // namespace flumeway
