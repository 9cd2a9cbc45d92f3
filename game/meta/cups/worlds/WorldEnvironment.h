// One world, as long as it stands round the track: its sky, its start and finish islands, and its decor. The islands
// are required, one after the other; sky and decor arrive when they can. Whatever arrives for a load that was
// overtaken, or after the world was given up, is let go.
#pragma once

#include "engine/core/StaticEvent.h"
#include "engine/picture/Environment.h"
#include "game/foundation/boot/WorldLoadTasks.h"
#include "game/meta/cups/worlds/WorldConfiguration.h"
#include "game/meta/cups/worlds/WorldPiece.h"

namespace flumeway {

class EnvironmentController;

class WorldEnvironment : public engine::Component {
    COMPONENT_TYPE(WorldEnvironment, engine::Component)

public:
    static constexpr const char* KEY_SKYBOX_ADDRESS = "world_skybox_address";
    static constexpr const char* KEY_SKYBOX_GENERATION = "world_skybox_generation";
    static constexpr const char* KEY_SKYBOX_RESULT = "world_skybox_result";

    // The decor is inactive: whoever knows its kind switches it on.
    inline static engine::StaticEvent<engine::Ref<WorldEnvironment>, engine::Ref<engine::SceneObject>>
        DecorInstantiated;
    inline static engine::StaticEvent<engine::Ref<WorldEnvironment>> DecorFailed;

    // For others to read.
    engine::Ref<EnvironmentController> StartEnvironment;
    engine::Ref<EnvironmentController> FinishEnvironment;
    engine::Ref<engine::EnvironmentAsset> LoadedSkybox;  // none until it has arrived
    std::string LoadedSkyboxAddress;
    std::string LoadedFinishSceneAddress;
    std::string SkyboxLoadAddress;          // of the load that began last
    std::string LoadAddress;                // of the island that is on its way
    std::string LoadStage = "not_started";  // then "start", "finish", "done"
    bool StartSceneLoaded = false;
    int DecorLoadMilliseconds = -1;

    static WorldEnvironment& Create(WorldSettings settings, engine::SceneObject& parent);
    const WorldSettings& GetWorldSettings() const { return settings; }
    const std::string& WorldId() const { return settings._id; }
    engine::Ref<engine::SceneObject> FinishRoot() const;

    WorldLoadTasks BeginLoad();
    engine::Task<bool> ReplaceSkyboxAsync(std::string address);  // true: it is loaded, or nothing had to change
    engine::Task<> ReloadFinishAsync();                          // where the race asks for another variant
    void Abandon() { isAbandoned = true; }
    void Unload();  // abandons it too

    // Islands.
    void Add(EnvironmentController& island);
    void UpdateStartPosition();   // to the first tube
    void UpdateFinishPosition();  // to the finish tube
    void HideIslandPropsOnTrack();
    void UseFogOf(EnvironmentController& island);  // from now on; nothing where it has none
    void ApplyIslandFog() const;                   // over the sky that was just shown

private:
    using SkyHandle = engine::AssetHandle<engine::EnvironmentAsset>;

    engine::Task<> LoadSkybox();
    engine::Task<bool> TryLoadSkybox(std::string address, int generation);
    void KeepSkybox(SkyHandle handle, const std::string& address);
    engine::Task<> LoadRequired();
    engine::Task<> LoadStart();
    engine::Task<> LoadFinish(std::string address, int generation);
    engine::Task<> LoadDecor(engine::Task<> required);
    void UnloadFinish();

    WorldSettings settings;
    SkyHandle skybox;
    WorldPiece start;
    WorldPiece finish;
    WorldPiece decor;
    int skyboxGeneration = 0;  // a load that finds another number than its own was overtaken
    int finishGeneration = 0;
    bool isAbandoned = false;
    engine::Ref<EnvironmentController> fogIsland;  // whose fog holds; none: the sky's
};

}  // namespace flumeway
