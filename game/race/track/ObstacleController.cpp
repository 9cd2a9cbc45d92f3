#include "game/race/track/ObstacleController.h"

namespace flumeway {

FIELDS(ObstacleController, obstaclePos)

}  // namespace flumeway
