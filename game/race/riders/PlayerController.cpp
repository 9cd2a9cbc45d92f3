#include "game/race/riders/PlayerController.h"

#include "game/race/riders/CharController.h"

namespace flumeway {

FIELDS(PlayerController, characterController)

}  // namespace flumeway
