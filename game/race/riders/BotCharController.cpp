#include "game/race/riders/BotCharController.h"

#include "engine/core/Log.h"
#include "game/race/riders/BotController.h"

namespace flumeway {

FIELDS(BotCharController, botController)

bool BotCharController::DotsMovementTicking() {
    NOT_BUILT_YET();
    return false;
}
void BotCharController::DotsMovementStep() { NOT_BUILT_YET(); }

}  // namespace flumeway
