#include "game/meta/cups/WorldManager.h"

#include "engine/core/Log.h"
#include "game/foundation/FeatureManager.h"
#include "game/presentation/Surroundings.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/GameManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/SceneManager.h"

namespace flumeway {

using namespace engine;

FIELDS(WorldEnvironment)
FIELDS(WorldManager, floor)

namespace {

engine::Static<bool> isInitialized;

}  // namespace

bool WorldManager::IsInitialized() { return *isInitialized; }

void WorldManager::OnEnable() { EventBus::OnLevelGenerated.Add(this, &WorldManager::SurroundTrack); }
void WorldManager::OnDisable() { EventBus::OnLevelGenerated.Remove(this, &WorldManager::SurroundTrack); }

// One world stands round every track: it is ready as soon as it is asked for.
void WorldManager::LoadWorldEnvironment(std::string_view) {
    NOT_BUILT_YET();
    loading.Stop();
    loading = StartRoutine(ReadyNextFrame());
}
Routine WorldManager::ReadyNextFrame() {
    co_await NextFrame();
    isInitialized = true;
    GameManager::Instance()->WorldEnvironmentsReady();
}
Task<> WorldManager::UnloadWorldEnvironment() {
    NOT_BUILT_YET();
    co_return;
}

void WorldManager::SurroundTrack() {
    const Ref<PoolController> pool = Scenes::FindComponent<PoolController>();
    if (!pool) return;
    GameManager::Instance()->poolController = pool;
    if (floor) floor->SetPlace(pool->Owner().Position(), pool->Owner().Rotation());
    Surroundings::Surround(*LevelManager::Instance()->DefaultLevelGenerator);
}

void WorldEnvironment::ApplyFinishFog() { NOT_BUILT_YET(); }
void WorldEnvironment::UpdateFinishPosition() { NOT_BUILT_YET(); }
void WorldEnvironment::HideIslandPropsOnTrack() { NOT_BUILT_YET(); }
std::string SkylineCityDirector::ResolveWorldId(std::string_view worldId) {
    if (FeatureManager::Configuration().SkylineCup) NOT_BUILT_YET();
    return std::string(worldId);
}
void SkylineCityDirector::OnTrackComplete(SceneManager&) {
    if (FeatureManager::Configuration().SkylineCup) NOT_BUILT_YET();
}

}  // namespace flumeway
