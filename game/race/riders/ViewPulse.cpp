#include "game/race/riders/ViewPulse.h"

#include "game/presentation/camera/FovManager.h"

namespace flumeway {

void ViewPulse::Start(AnimatedFOVType type) {
    if (const engine::Ref<FovManager> view = FovManager::Registered()) view->DoAnimatedFOV(type);
}
void ViewPulse::Stop() {
    if (const engine::Ref<FovManager> view = FovManager::Registered()) view->StopAnimatedFOV();
}

}  // namespace flumeway
