// The ranking of all players.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class WorldwideLeaderboardScreen : public SingletonMB<WorldwideLeaderboardScreen> {
    COMPONENT_TYPE(WorldwideLeaderboardScreen, SingletonMB<WorldwideLeaderboardScreen>)

public:
    void SetPlayerScore(int totalScore, int raceScore);
};

}  // namespace flumeway
