// The game's phases, from the main menu to the end of a race.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class GameManager : public SingletonMB<GameManager> {
    COMPONENT_TYPE(GameManager, SingletonMB<GameManager>)

public:
    bool GameInitialized = false;  // from the start button to the next main menu

    static bool GameStarted();     // from the real start, or a revive, to the end of the race
    static void SetGameStarted(bool value);

    engine::Ref<engine::SceneObject> PoolWater() const;  // of the race's finish pool
};

}  // namespace flumeway
