// The whole game at the later races of a player's cups, which bring the lanes.
#pragma once

#include "tests/support/PowerRide.h"

#include "game/foundation/records/TrackRecords.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/track/ObstacleController.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

struct LaneRide : Ride {
    LaneRide() : Ride(0) { PowerRide::SkipTutorial(); }

    static SceneManager& Track() { return *LevelManager::Instance()->DefaultLevelGenerator; }

    static void UseRacingLanes() {  // as the profile "lanes" does
        FeatureConfiguration& features = FeatureManager::Configuration();
        LevelGenerationRemoteConfig& generation = features.LevelGeneration.Config();
        generation.isEnabled = generation.poolForwardEnabled = true;
        generation.laneCount = 3;
        generation.minStartFinishDistance = 900;
        features.BraidedLanes.Config().IsEnabled = features.IntertwinedLanes.Config().IsEnabled = false;
    }

    void SkipToRace(int raceNumber, uint32_t seed = 0) const {  // a seed for races that have none of their own
        CupManager& cups = *CupManager::Instance();
        while (cups.GetCurrentRaceNumber() < raceNumber) {
            if (cups.CurrentCup()->IsLastRace()) cups.CompleteCurrentCup();
            else cups.AddCurrentCupProgress();
        }
        if (seed) RaceManager::ForceNextLevelSeed(seed);
        CupRouletteManager::wasCurrentCupFailedOrLeft = true;
        GameManager::Instance()->OpenMenu();
        Frame();
        Until([] {
            return GameManager::IsMainMenuTransitionFinished() && LevelManager::Instance()->IsLoaded() &&
                   !Track().IsBuildingLanes();
        });
    }

    void StartUndisturbed() const {  // nothing throws the player off the slide
        Start();
        CharsIteractionManager::Instance()->CheckingEnabled = false;
        for (const engine::Ref<TubeSceneController>& tube : Track().AllSlides())
            for (engine::SceneObject* const thing : tube->Owner().Children())
                if (thing->HasTag("pendulum") || thing->FindBelow<ObstacleController>(true)) thing->SetActive(false);
    }
};

}  // namespace flumeway
