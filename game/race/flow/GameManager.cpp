#include "game/race/flow/GameManager.h"

namespace flumeway {

FIELDS(GameManager)

namespace {
engine::Static<bool> gameStarted;
}

bool GameManager::GameStarted() { return *gameStarted; }
void GameManager::SetGameStarted(bool value) { gameStarted = value; }

engine::Ref<engine::SceneObject> GameManager::PoolWater() const {
    NOT_BUILT_YET();
    return nullptr;
}

}  // namespace flumeway
