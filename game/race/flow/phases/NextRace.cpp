#include "game/race/flow/phases/NextRace.h"

#include "engine/core/Static.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/meta/cups/CupManager.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/flow/phases/RaceManager.h"

namespace flumeway {

using namespace engine;

namespace {

struct Choice {
    int seed = 0, mechanics = 0;
    bool hasObstacles = false;
};
Static<Choice> choice;

}  // namespace

void NextRace::Choose(int seed, int mechanics, bool hasObstacles) { *choice = {seed, mechanics, hasObstacles}; }

void NextRace::ChooseSeed() {
    if (choice->seed) RaceManager::ForceNextLevelSeed(uint32_t(choice->seed));
}

void NextRace::ChooseKind() {
    constexpr int FirstGenerated = 2;  // the tracks of the races before are recorded
    constexpr int AllMechanics = 63;
    RaceManager& race = *RaceManager::Instance();
    int mechanics = choice->mechanics;
    if (choice->seed) {
        race.SetRaceNumber(FirstGenerated);
        race.ObstaclesEnabled = race.BoostersEnabled = choice->hasObstacles;
    } else if (CupManager::Instance()) {
        return;
    } else {
        mechanics = race.raceNumber > 0 ? AllMechanics : 0;
    }
    LevelMechanicsManager::Instance()->ForceMechanic(LevelMechanicType(mechanics));
}

void NextRace::CountFinished() {
    if (CupManager::Instance()) return;
    RaceSettings settings = DataManager::GetRaceSettings();
    ++settings.RaceNum;
    DataManager::SetRaceSettings(settings);
    PlayerPrefsFlush::RequestFlush();
}

}  // namespace flumeway
