#include "game/race/track/PendulumObstacleController.h"

namespace flumeway {

FIELDS(PendulumObstacleController)

}  // namespace flumeway
