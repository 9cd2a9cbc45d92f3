#include "game/modes/slingshot/SlingshotFlyController.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(SlingshotFlyController)

void SlingshotFlyController::SetEnabled(bool) { NOT_BUILT_YET(); }
void SlingshotFlyController::ForceDisable() { NOT_BUILT_YET(); }
bool SlingshotFlyController::IsOn() const {
    NOT_BUILT_YET();
    return false;
}

}  // namespace flumeway
