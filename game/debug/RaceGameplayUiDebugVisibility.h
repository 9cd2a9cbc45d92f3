// Hides what the race's interface draws, for clean recordings. It looks at the game's phase whenever it is told to.
#pragma once

namespace flumeway {

struct RaceGameplayUiDebugVisibility {
    static void Refresh();
    static void NotifyNormalCupDeathStarted();
    static void ClearNormalCupDeathTransition();
    static bool IsHidingActive();
    static bool IsHidingDeathUiActive();  // and the revive screen is up
};

}  // namespace flumeway
