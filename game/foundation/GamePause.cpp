#include "game/foundation/GamePause.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"

#include <algorithm>

namespace flumeway {

namespace {

struct Pause {
    int count = 0;
    engine::TimeFactor factor;
};
engine::Static<Pause> pause;

struct SlowMotion {
    bool isActive = false;
    float cameraTimeScale = 1;
};
engine::Static<SlowMotion> slowMotion;

}  // namespace

bool GamePause::IsPaused() { return pause->count > 0; }
void GamePause::Acquire() {
    if (pause->count++ == 0) pause->factor = engine::TimeFactor(0);
}
void GamePause::Release() {
    if (pause->count > 0 && --pause->count == 0) pause->factor.End();
}
void GamePause::ForceRelease() {
    pause->count = 0;
    pause->factor.End();
}

bool TutorialSlowMotion::IsActive() { return slowMotion->isActive; }
float TutorialSlowMotion::CameraTimeScale() { return slowMotion->cameraTimeScale; }
void TutorialSlowMotion::Begin(float gameTimeScale, float cameraTimeScale) {
    *slowMotion = {true, GetCameraTimeScale(gameTimeScale, cameraTimeScale)};
}
void TutorialSlowMotion::End() { *slowMotion = {}; }
float TutorialSlowMotion::GetCameraTimeScale(float gameTimeScale, float cameraTimeScale) {
    return gameTimeScale > 0 ? std::max(cameraTimeScale, 0.0f) / gameTimeScale : 1;
}

}  // namespace flumeway
