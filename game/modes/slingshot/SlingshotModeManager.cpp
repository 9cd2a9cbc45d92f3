#include "game/modes/slingshot/SlingshotModeManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(SlingshotModeManager)

int SlingshotModeManager::NumBots() const {
    NOT_BUILT_YET();
    return 0;
}
int SlingshotModeManager::CoinsMultiplier() const {
    NOT_BUILT_YET();
    return 1;
}
void SlingshotModeManager::BotFinished(engine::Ref<CharController>) { NOT_BUILT_YET(); }

float SlingshotModeManager::CameraRotationOffset() const {
    NOT_BUILT_YET();
    return 0;
}
float SlingshotModeManager::CameraTransitionDuration() const {
    NOT_BUILT_YET();
    return 0.5f;
}

}  // namespace flumeway
