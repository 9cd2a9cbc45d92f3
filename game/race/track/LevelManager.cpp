#include "game/race/track/LevelManager.h"

#include "game/race/track/SceneManager.h"

namespace flumeway {

FIELDS(LevelManager, DefaultLevelGenerator)

}  // namespace flumeway
