#include "game/race/riders/BotController.h"

namespace flumeway {

FIELDS(BotController)

}  // namespace flumeway
