// On how many days running the player has come back: 0 on the first day, 1 on the second. Days are those of UTC.
#pragma once

namespace flumeway {

struct ConsecutivePlayDaysTracker {
    static void TryRegisterPlayDay();  // once a launch
    static void ReportCurrentStreak();
};

}  // namespace flumeway
