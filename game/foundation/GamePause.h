// Stops the game's time while anybody asks for it. Advertisements, debug tools and others hold it at once;
// each gives back what it took.
#pragma once

namespace flumeway {

struct GamePause {
    static bool IsPaused();
    static void Acquire();
    static void Release();       // once too often is harmless
    static void ForceRelease();  // whoever holds it: at the main menu, and before a race is left
};

}  // namespace flumeway
