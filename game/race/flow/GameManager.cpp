#include "game/race/flow/GameManager.h"

namespace flumeway {

FIELDS(GameManager)

namespace {
engine::Static<bool> gameStarted;
}

bool GameManager::GameStarted() { return *gameStarted; }
void GameManager::SetGameStarted(bool value) { gameStarted = value; }

}  // namespace flumeway
