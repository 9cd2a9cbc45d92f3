#include "game/race/track/LevelManager.h"

#include "engine/scene/Scene.h"
#include "game/race/track/SceneManager.h"

namespace flumeway {

FIELDS(LevelManager, DefaultLevelGenerator)

engine::Ref<LevelManager> LevelManager::Instance() { return engine::Scenes::FindComponent<LevelManager>(); }

}  // namespace flumeway
