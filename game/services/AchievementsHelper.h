// Achievements and the leaderboard of the device's game services.
#pragma once

#include "engine/async/Task.h"

namespace flumeway {

struct AchievementsHelper {
    static engine::Task<> Init();
};

}  // namespace flumeway
