// The power tiers of the running race.
#pragma once

namespace flumeway {

struct PowerTiersRuntime {
    static bool IsRaceActive();  // the race has them
    static int Tier();           // that the player's gauge has reached, 0 to 3
};

}  // namespace flumeway
