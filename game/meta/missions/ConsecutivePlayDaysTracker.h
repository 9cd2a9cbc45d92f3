// On how many days running the player has played.
#pragma once

namespace flumeway {

struct ConsecutivePlayDaysTracker {
    static void TryRegisterPlayDay();
};

}  // namespace flumeway
