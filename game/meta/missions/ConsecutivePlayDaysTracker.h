// On how many days running the player has come back: 0 on the first day, 1 on the second. Days are those of his own
// calendar, wherever he is.
#pragma once

namespace flumeway {

struct ConsecutivePlayDaysTracker {
    static void TryRegisterPlayDay();  // whenever he comes to the game; each day counts once
    static void ReportCurrentStreak();
};

}  // namespace flumeway
