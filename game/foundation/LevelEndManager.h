// Passes on when a race begins and ends, for as long as the game runs.
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class LevelEndManager : public SingletonMB<LevelEndManager> {
    COMPONENT_TYPE(LevelEndManager, SingletonMB<LevelEndManager>)

public:
    int PlayerEndPosition = 0;
    engine::Event<> RaceStarted;
    engine::Event<> RaceCompleted;

protected:
    void OnStart() override;

private:
    void OnRaceStart() { RaceStarted.Raise(); }
    void OnGameCompleted() { RaceCompleted.Raise(); }
};

}  // namespace flumeway
