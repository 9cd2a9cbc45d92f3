/*
 * Moves the cup on by one level and, behind the loading cover, returns to the main menu. From
 * there the next game starts at once, or after the leagues screen when a completed rank is
 * waiting, or not by itself when leagues are asked for but there is nothing to show.
 */
#include "game/meta/cards/packs/NextCup.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

// One handle for all calls, so a new wait can replace an older one.
Static<RoutineHandle> _autoPlayRoutine;

// Looks once a frame; having no current screen counts as not being there yet.
Routine PlayWhenMainMenuIsCurrent() {
    while (!dynamic_cast<MainMenuScreen*>(UIManager::Instance()->CurrentScreen().Get())) co_await NextFrame();
    GameManager::Instance()->GameStartFromMainMenuBtn();
}

void LeaveForNextCup() {
    EliminationRaceManager::LeaveToMainMenu();
    const FeatureConfiguration& features = FeatureManager::Configuration();
    if (!features.PlayAgainModeConfig.Config().ShouldShowLeagues())
        return GameManager::Instance()->GameStartFromMainMenuBtn();
    const Ref<LeaguesManager> leagues = LeaguesManager::Registered();
    if (!leagues || !features.Leagues.Config().IsUiEnabled(FeatureManager::CurrentLevel()) ||
        !leagues->IsPendingCompletedRank())
        return;
    // The way to the menu may be opening the tower already, and then its closing would be told to nobody.
    leagues->OpenLeaguesScreen(false, nullptr);
    // Two waits left running would each start a game.
    _autoPlayRoutine->Stop();
    _autoPlayRoutine = UIManager::Instance()->StartRoutine(PlayWhenMainMenuIsCurrent());
}

}  // namespace

void NextCup::Play() {
    EliminationRaceManager::Instance()->NextLevel();
    // Cleared before the cover goes up, because the cover is given IsLoaded as its condition and
    // would otherwise read the last level's answer.
    LevelManager::Instance()->SetLevelLoaded(false);
    LoadingView::Show(
        LeaveForNextCup, [] { return LevelManager::Instance()->IsLoaded(); }, true, true, "PlayNextCup");
}

}  // namespace flumeway
