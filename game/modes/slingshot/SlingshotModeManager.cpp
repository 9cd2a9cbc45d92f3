#include "game/modes/slingshot/SlingshotModeManager.h"

#include "engine/core/Log.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

FIELDS(SlingshotModeManager)

bool SlingshotModeManager::IsFlying() {
    const engine::Ref<LevelManager> level = LevelManager::Registered();
    const engine::Ref<SlingshotModeManager> mode = Registered();
    return level && level->IsSlingshotMode() && mode && mode->CurrentPhase == SlingshotPhase::Flying;
}
void SlingshotModeManager::StartRace() { NOT_BUILT_YET(); }
void SlingshotModeManager::OnLandedOnGround() { NOT_BUILT_YET(); }
std::string SlingshotModeManager::CurrentWorldId() const {
    NOT_BUILT_YET();
    return {};
}
SlingshotObjective SlingshotModeManager::CurrentObjective() const {
    NOT_BUILT_YET();
    return SlingshotObjective::None;
}
bool SlingshotModeManager::CanReachPoolTimes(int) const {
    NOT_BUILT_YET();
    return true;
}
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
bool SlingshotModeManager::CanStartSlingshotModeAfterCup() const {
    NOT_BUILT_YET();
    return false;
}
bool SlingshotModeManager::StartSlingshotModeAfterCup() {
    NOT_BUILT_YET();
    return false;
}

}  // namespace flumeway
