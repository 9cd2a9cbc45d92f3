// The racers of a race, their ranking and finish order, and what the race is to be like.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class RaceManager : public SingletonMB<RaceManager> {
    COMPONENT_TYPE(RaceManager, SingletonMB<RaceManager>)

public:
    int raceNumber = 0;         // from 0
    float SceneLength = 2000;   // how long the track should be
    bool GenerateNewScene = true;
    bool ObstaclesEnabled = true;
    bool BoostersEnabled = true;
};

}  // namespace flumeway
