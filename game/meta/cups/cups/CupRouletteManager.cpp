#include "game/meta/cups/cups/CupRouletteManager.h"

#include "engine/data/Preferences.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/screens/CupRouletteScreen.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/race/PreRunScreen.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(CupRouletteManager)

void CupRouletteManager::OnStart() {
    const int index = CupManager::Instance()->CurrentCupIndex();
    if (Preferences::GetInt(LAST_ROULETTE_CUP_DISCOVERED_INDEX_KEY, -1) == index) {
        wasCurrentCupFailedOrLeft = true;
    } else if (IsVeryFirstAreaRace()) {
        wasCurrentCupFailedOrLeft = true;
        Preferences::SetInt(LAST_ROULETTE_CUP_DISCOVERED_INDEX_KEY, index);
        PlayerPrefsFlush::RequestFlush();
    }
    EventBus::OnEnvironmentLoad.Add(this, &CupRouletteManager::OnEnvironmentLoaded);
}

bool CupRouletteManager::IsVeryFirstAreaRace() {
    const Ref<CupManager> cups = CupManager::Registered();
    return cups && CupManager::IsAreasActive() && cups->CurrentCupIndex() == 0 && cups->CurrentRaceInCup() <= 1 &&
           DataManager::GetRaceSettings().RaceNum == 0;
}

void CupRouletteManager::ResetRouletteCup() { Preferences::Delete(LAST_ROULETTE_CUP_DISCOVERED_INDEX_KEY); }

// A roulette that cannot be shown doesn't keep the player from the race.
Task<> CupRouletteManager::StartRouletteAsync() {
    try {
        const Task<Ref<CupRouletteScreen>> opening = UIManager::Instance()->OpenScreenAsync<CupRouletteScreen>();
        const Ref<CupRouletteScreen> screen = co_await opening;
        if (screen) {
            const Task<> spinning = screen->StartRouletteAsync(nullptr);
            co_await spinning;
            co_return;
        }
    } catch (const std::exception&) { Log::CurrentException("the cup roulette"); }
    Instance()->InitRaceForCupRouletteNonNeutral();
}

void CupRouletteManager::InitRaceForCupRouletteNonNeutral() { StartRoutine(LoadCupWorld()); }

// Straight after a cup, the track and the world before may still be on their way behind the roulette.
Routine CupRouletteManager::LoadCupWorld() {
    while (!LevelManager::Instance()->IsLoaded()) co_await NextFrame();
    if (GameManager::IsMainMenuActive() || !LevelManager::IsNormalMode()) co_return;  // a cheat has left the roulette
    mustInitRaceForCupRouletteNonNeutral = true;
    GameManager::Instance()->AllTubesAreLoaded();
}

void CupRouletteManager::OnEnvironmentLoaded() {
    Preferences::SetInt(LAST_ROULETTE_CUP_DISCOVERED_INDEX_KEY, CupManager::Instance()->CurrentCupIndex());
    if (!*wasCurrentCupFailedOrLeft && !CupManager::IsAreasActive())
        ScreenManager::Instance()->PreloadScreenAsync<CupRouletteScreen>();
    if (!std::exchange(*mustInitRaceForCupRouletteNonNeutral, false)) return;
    wasCurrentCupFailedOrLeft = true;
    UIManager::Instance()->OpenScreenAsync<PreRunScreen>();
    GameManager::Instance()->InitializeGameWithStartButton();
}

}  // namespace flumeway
