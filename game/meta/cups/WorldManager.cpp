#include "game/meta/cups/WorldManager.h"

#include "engine/core/Log.h"
#include "game/foundation/FeatureManager.h"
#include "game/presentation/world/EnvironmentController.h"
#include "game/presentation/world/EnvironmentVisualManager.h"
#include "game/presentation/world/Surroundings.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/SceneManager.h"

namespace flumeway {

using namespace engine;

FIELDS(WorldEnvironment, WorldId, BaseSkyboxAddress)
FIELDS(WorldManager, floor)

namespace {

engine::Static<bool> isInitialized;

}  // namespace

bool WorldManager::IsInitialized() { return *isInitialized; }

void WorldManager::OnEnable() { EventBus::OnLevelGenerated.Add(this, &WorldManager::SurroundTrack); }
void WorldManager::OnDisable() { EventBus::OnLevelGenerated.Remove(this, &WorldManager::SurroundTrack); }

// One world stands round every track: it is ready as soon as it is asked for.
void WorldManager::LoadWorldEnvironment(std::string_view id) {
    NOT_BUILT_YET();
    worldId = id;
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
    environment = Surroundings::Surround(*LevelManager::Instance()->DefaultLevelGenerator, worldId);
}

void WorldManager::RefreshEnvironmentSkybox() {
    if (environment) environment->ShowSkybox();
}
void WorldManager::RefreshFinishEnvironmentIfNeeded() { NOT_BUILT_YET(); }  // islands look the same at all times

std::string WorldEnvironment::ResolveSkyboxAddress() const {
    const std::string ofRace =
        WorldId == BEACH_WORLD_ID ? EnvironmentVisualProfileResolver::ResolveSkyboxAddressOverride() : std::string();
    return ofRace.empty() ? BaseSkyboxAddress : ofRace;
}

void WorldEnvironment::ShowSkybox() {
    const std::string wanted = ResolveSkyboxAddress();
    if (wanted == LoadedSkyboxAddress) return;
    for (const std::string& address : {wanted, BaseSkyboxAddress}) {
        const Ref<EnvironmentAsset> sky = RenderSky::Find(address);
        EnvironmentVisualDiagnostics::ReportSkyboxLoad(WorldId, address, bool(sky));
        if (!sky) continue;
        LoadedSkybox = sky;
        LoadedSkyboxAddress = address;
        break;
    }
    RenderSky::Show(LoadedSkybox);
    if (const Ref<EnvironmentVisualManager> visuals = EnvironmentVisualManager::Instance())
        visuals->NotifyWorldEnvironmentReady(BaseSkyboxAddress);
}

void WorldEnvironment::Add(EnvironmentController& island) {
    (island.isStartEnvironment ? StartEnvironment : FinishEnvironment) = &island;
    if (island.isStartEnvironment) {
        UpdateStartPosition();
    } else {
        UpdateFinishPosition();
        if (const Ref<EnvironmentVisualManager> visuals = EnvironmentVisualManager::Instance())
            visuals->NotifyFinishEnvironmentReady();
    }
    EventBus::EnvironmentAdded.Raise(island.isStartEnvironment);
}

Ref<SceneObject> WorldEnvironment::FinishRoot() const {
    return FinishEnvironment ? Ref(&FinishEnvironment->Owner()) : nullptr;
}

void WorldEnvironment::ApplyFinishFog() {
    if (FinishEnvironment && FinishEnvironment->useFogRuntime) FinishEnvironment->ApplyFog();
}
void WorldEnvironment::UpdateStartPosition() {
    const Ref<LevelManager> levels = LevelManager::Instance();
    if (StartEnvironment && levels && levels->LevelGenerator)
        StartEnvironment->SetPosition(levels->LevelGenerator->StartingTube());
}
void WorldEnvironment::UpdateFinishPosition() {
    const Ref<LevelManager> levels = LevelManager::Instance();
    if (FinishEnvironment && levels && levels->LevelGenerator)
        FinishEnvironment->SetPosition(levels->LevelGenerator->FinishTube());
}
void WorldEnvironment::HideIslandPropsOnTrack() {
    for (const Ref<EnvironmentController>& island : {StartEnvironment, FinishEnvironment})
        if (island) island->HidePropsOnTrack();
}

std::string SkylineCityDirector::ResolveWorldId(std::string_view worldId) {
    if (FeatureManager::Configuration().SkylineCup) NOT_BUILT_YET();
    return std::string(worldId);
}
void SkylineCityDirector::OnTrackComplete(SceneManager&) {
    if (FeatureManager::Configuration().SkylineCup) NOT_BUILT_YET();
}

}  // namespace flumeway
