#include "game/debug/ChosenRace.h"

#include "engine/core/Static.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"

namespace flumeway {

using namespace engine;

namespace {

struct Choice {
    int seed = 0;
    int mechanics = 0;
    bool hasObstacles = false;
};
Static<Choice> choice;

// Each race that the game prepares becomes the chosen one, and so does the next.
void Settle() {
    constexpr int FirstGenerated = 2;  // the tracks of the races before are recorded
    RaceManager& race = *RaceManager::Instance();
    race.IsLaidOutByCup = choice->seed == 0;
    if (race.IsLaidOutByCup) return;
    RaceManager::ForceNextLevelSeed(uint32_t(choice->seed));
    race.SetRaceNumber(FirstGenerated);
    race.ObstaclesEnabled = race.BoostersEnabled = choice->hasObstacles;
    LevelMechanicsManager::Instance()->ForceMechanic(LevelMechanicType(choice->mechanics));
    GameManager::Instance()->IsBotCountForced = true;
    GameManager::Instance()->ForceBotCount = race.defaultBotsNumber;
    FeatureManager::Configuration().NewFTUEConfig.Config().IsEnabled = false;
    CupRouletteManager::wasCurrentCupFailedOrLeft = true;
}

}  // namespace

void ChosenRace::Choose(int seed, int mechanics, bool hasObstacles) {
    *choice = {seed, mechanics, hasObstacles};
    RaceManager::ForceNextLevelSeed(uint32_t(seed));
    EventBus::OnRaceSettled.Remove(&Settle);
    EventBus::OnRaceSettled.Add(&Settle);
    FtueRaceHelper::MarkDirectRaceStartConsumed();
}

}  // namespace flumeway
