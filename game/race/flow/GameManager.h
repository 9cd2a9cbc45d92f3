// The game's phases, from the main menu to the end of a race.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class CharController;
class PoolController;

class GameManager : public SingletonMB<GameManager> {
    COMPONENT_TYPE(GameManager, SingletonMB<GameManager>)

public:
    bool GameInitialized = false;  // from the start button to the next main menu

    engine::Ref<PoolController> poolController;  // the finish pool

    void AllTubesAreLoaded();     // the world of the race may be loaded
    void ReassignRacerLanes();
    float GetTotalPlayersStartOffset() const;  // how far along the track the start grid reaches
    void SpawnObstacles(float startOffset, bool force);
    float GetPlayerProgressPercent(engine::Ref<CharController> racer) const;  // of the level
    void RemoveExistingLevel();
    void OpenMenu();
    void GenerateAndPlay();

    static bool GameStarted();     // from the real start, or a revive, to the end of the race
    static void SetGameStarted(bool value);

    engine::Ref<engine::SceneObject> PoolWater() const;  // of the race's finish pool
};

}  // namespace flumeway
