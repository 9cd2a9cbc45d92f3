// The one race world of the game. It stays between races, empty.
#pragma once

#include "game/race/simulation/RaceWorld.h"

namespace flumeway {

class RaceSimulationWorld {
public:
    static bool IsRunning();  // from the preparation of the first race on
    static RaceWorld& World();
    static void Begin(float fixedStep);
    static void End();  // and empties it
};

}  // namespace flumeway
