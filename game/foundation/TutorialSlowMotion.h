// While the game is slowed for a tutorial, the camera keeps a pace of its own.
#pragma once

namespace flumeway {

struct TutorialSlowMotion {
    static bool IsActive();
    static float CameraTimeScale();  // multiplies the camera's rates; 1 when nothing is slowed
    static void Begin(float gameTimeScale, float cameraTimeScale);
    static void End();
    static float GetCameraTimeScale(float gameTimeScale, float cameraTimeScale);
};

}  // namespace flumeway
