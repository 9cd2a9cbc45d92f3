/*
 * Keeps one shared slow-motion state, which Begin() replaces as a whole and End() returns to its
 * defaults.
 */
#include "game/foundation/TutorialSlowMotion.h"

#include "engine/core/Static.h"

#include <algorithm>

namespace flumeway {

namespace {

struct SlowMotion {
    bool isActive = false;
    float cameraTimeScale = 1;
};
engine::Static<SlowMotion> slowMotion;

}  // namespace

bool TutorialSlowMotion::IsActive() { return slowMotion->isActive; }
float TutorialSlowMotion::CameraTimeScale() { return slowMotion->cameraTimeScale; }
void TutorialSlowMotion::Begin(float gameTimeScale, float cameraTimeScale) {
    *slowMotion = {true, GetCameraTimeScale(gameTimeScale, cameraTimeScale)};
}
void TutorialSlowMotion::End() { *slowMotion = {}; }
float TutorialSlowMotion::GetCameraTimeScale(float gameTimeScale, float cameraTimeScale) {
    // Dividing cancels the game's own slowdown: a game at 0.25 and a camera wanted at 0.5 give 2.
    // A stopped game gives 1 instead of a division by zero.
    return gameTimeScale > 0 ? std::max(cameraTimeScale, 0.0f) / gameTimeScale : 1;
}

}  // namespace flumeway
