// Loads the world that stands round the track, one at a time, and tells the race flow when it is ready or has failed.
// Only the newest request answers. The same world is kept and only moved to the new track.
#pragma once

#include "engine/picture/Sprite.h"
#include "game/foundation/AddressablesUtils.h"
#include "game/foundation/SingletonMB.h"
#include "game/meta/cups/worlds/WorldEnvironment.h"

#include <map>

namespace flumeway {

class ForegroundElapsedTimer;

class WorldManager : public SingletonMB<WorldManager> {
    COMPONENT_TYPE(WorldManager, SingletonMB<WorldManager>)

public:
    using Picture = engine::Task<engine::Ref<engine::Sprite>>;
    static constexpr float WORLD_LOAD_TIMEOUT_SECONDS = 15;  // of the time in which the game is in front
    static constexpr float WORLD_LOAD_TIMEOUT_POLL_SECONDS = 0.5f;
    static constexpr const char* KEY_WORLD_LOAD = "world_load";
    static constexpr const char* KEY_WORLD_LOAD_ADDRESS = "world_load_address";
    static constexpr const char* KEY_WORLD_LOAD_GENERATION = "world_load_generation";
    static constexpr const char* KEY_WORLD_LOAD_TIMING = "world_load_timing";

    engine::Ref<WorldConfiguration> _worldConfiguration;
    engine::Ref<engine::EnvironmentAsset> _builtInSkyboxFallback;  // shown until a world's own sky has arrived
    engine::Ref<engine::SceneObject> spareFinishTemplate;          // a pool for a race whose world brought none
    engine::Ref<WorldEnvironment> environment;  // none before the first request, and after a time-out

    static bool IsInitialized();  // the first world has been loaded, well or not
    engine::Ref<WorldConfiguration> Configuration() const { return _worldConfiguration; }
    const WorldSettings* GetWorldSettings(std::string_view worldId) const;  // null, and reported, where there is none

    void LoadWorldEnvironment(std::string_view worldId);
    void ForgetRequest() { ++_loadGeneration; }  // nobody waits for its answer any more
    engine::Task<> UnloadWorldEnvironment();
    // Where the time of day has changed.
    void RefreshFinishEnvironmentIfNeeded();
    void RefreshEnvironmentSkybox();

    // None where the world has none. They stay loaded until the caches are cleared.
    Picture GetWorldImageAsync(std::string worldId);
    Picture GetWorldImage(std::string worldId) { return GetWorldImageAsync(std::move(worldId)); }
    Picture GetWorldRouletteImageAsync(std::string worldId);
    void ClearImageCaches();
    void ReleaseRouletteImages() { _worldRouletteImageCache.clear(); }  // 11 MB, for nobody who shows one now

protected:
    void OnApplicationPause(bool paused) override { _isApplicationPaused = paused; }
    void OnDestroy() override { ClearImageCaches(); }

private:
    using World = engine::Ref<WorldEnvironment>;
    using ImageCache = std::map<std::string, AddressablesAsset<engine::Sprite>>;

    bool IsCurrent(int generation) const { return generation == _loadGeneration && IsAlive(); }
    engine::Task<> Request(std::string worldId, int generation);
    engine::Task<> Load(std::string worldId, int generation);
    bool CanReuse(const WorldSettings& settings) const;
    engine::Task<bool> WaitInForeground(engine::Task<> task, ForegroundElapsedTimer* timer);  // false: too long
    void TimedOut(World world, int generation, const ForegroundElapsedTimer& timer);
    engine::Task<> ApplySkyboxWhenReady(World world, engine::Task<> skybox, int generation);
    engine::Task<> RefreshSkybox(World world, std::string address);
    void TellFailure(const std::string& worldId);
    void EnsureFinish();
    static void Apply(const WorldEnvironment& world);
    void Drop(World world);
    Picture LoadImage(ImageCache* cache, std::string WorldSettings::*address, std::string worldId);

    engine::Ref<engine::SceneObject> spareFinish;  // until the next request
    ImageCache _worldImageCache;
    ImageCache _worldRouletteImageCache;
    int _loadGeneration = 0;  // requests so far
    bool _isApplicationPaused = false;
};

}  // namespace flumeway
