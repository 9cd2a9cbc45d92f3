#include "game/race/flow/GameManager.h"

#include "engine/core/Log.h"
#include "game/race/flow/ObstacleTrampManager.h"
#include "game/race/flow/RaceManager.h"
#include "game/race/track/PoolController.h"

namespace flumeway {

FIELDS(GameManager)

namespace {
engine::Static<bool> gameStarted;
}

bool GameManager::GameStarted() { return *gameStarted; }
void GameManager::SetGameStarted(bool value) { gameStarted = value; }

engine::Ref<engine::SceneObject> GameManager::PoolWater() const { return poolController ? poolController->PoolWater : nullptr; }

void GameManager::AllTubesAreLoaded() { NOT_BUILT_YET(); }
void GameManager::ReassignRacerLanes() { NOT_BUILT_YET(); }
float GameManager::GetTotalPlayersStartOffset() const { NOT_BUILT_YET(); return 0; }
void GameManager::SpawnObstacles(float startOffset, bool force) {
    const engine::Ref<ObstacleTrampManager> obstacles = ObstacleTrampManager::Instance();
    if (obstacles && (force || RaceManager::Instance()->ObstaclesEnabled)) obstacles->Spawn(startOffset);
}
float GameManager::GetPlayerProgressPercent(engine::Ref<CharController>) const { NOT_BUILT_YET(); return 0; }
void GameManager::RemoveExistingLevel() { NOT_BUILT_YET(); }
void GameManager::OpenMenu() { NOT_BUILT_YET(); }
void GameManager::GenerateAndPlay() { NOT_BUILT_YET(); }

}  // namespace flumeway
