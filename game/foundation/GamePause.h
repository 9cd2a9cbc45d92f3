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

// While the game is slowed for a tutorial, the camera keeps a pace of its own.
struct TutorialSlowMotion {
    static bool IsActive();
    static float CameraTimeScale();  // multiplies the camera's rates; 1 when nothing is slowed
    static void Begin(float gameTimeScale, float cameraTimeScale);
    static void End();
    static float GetCameraTimeScale(float gameTimeScale, float cameraTimeScale);
};

}  // namespace flumeway
