// Achievements and the leaderboard of the device's game services. Nothing waits for a report, and a failure ends in a
// line of the log. What is counted goes on while the player is signed out; the next report carries the sum.
#pragma once

#include "engine/async/Task.h"

namespace flumeway {

struct AchievementsHelper {
    static constexpr int AuthSilentTimeoutSeconds = 10;
    static constexpr int AuthInteractiveTimeoutSeconds = 60;
    static constexpr int PoolLandingsTarget = 50;
    static constexpr int SlingshotPoolLandingsTarget = 5;
    static constexpr int SkinsUnlockedTarget = 10;
    static constexpr int PowerUpUpgradesTarget = 10;

    // Signs in: silently, else by asking a player who has never declined. Then it listens to the game, either way.
    static engine::Task<> Init();
    static void PromptManualSignIn();  // forgets that the player declined
};

}  // namespace flumeway
