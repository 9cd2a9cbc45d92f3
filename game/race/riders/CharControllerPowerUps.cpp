// What a rider picks up, and the powers that run on it.
#include "game/race/riders/CharController.h"

#include "engine/core/Log.h"

namespace flumeway {

void CharController::PowerUpTriggered(PowerUpType) { NOT_BUILT_YET(); }
void CharController::PickupGem(engine::Ref<ICollectable>, int) { NOT_BUILT_YET(); }
void CharController::StartMagnetPowerUp(bool) { NOT_BUILT_YET(); }
void CharController::CancelPowerUps() { NOT_BUILT_YET(); }

}  // namespace flumeway
