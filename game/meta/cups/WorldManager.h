// The world round the track: islands at its start and its end, sky and sea.
#pragma once

#include "engine/async/Task.h"
#include "engine/picture/Environment.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class EnvironmentController;
class SceneManager;

// One world, as long as it stands.
class WorldEnvironment : public engine::Component {
    COMPONENT_TYPE(WorldEnvironment, engine::Component)

public:
    static constexpr const char* BEACH_WORLD_ID = "01_beach";  // the one whose races have times of day
    std::string WorldId;
    std::string BaseSkyboxAddress;  // an EnvironmentAsset below content/environments

    engine::Ref<engine::EnvironmentAsset> LoadedSkybox;  // none until it has arrived
    std::string LoadedSkyboxAddress;
    engine::Ref<EnvironmentController> StartEnvironment, FinishEnvironment;  // its islands

    void ShowSkybox();  // that the race's time of day asks for; the world's own where that cannot be had
    void Add(EnvironmentController& island);
    engine::Ref<engine::SceneObject> FinishRoot() const;
    void ApplyFinishFog();        // where that island has its own
    void UpdateStartPosition();   // the start island goes to the first tube
    void UpdateFinishPosition();  // the finish island goes to the finish tube
    void HideIslandPropsOnTrack();

private:
    std::string ResolveSkyboxAddress() const;
};

class WorldManager : public SingletonMB<WorldManager> {
    COMPONENT_TYPE(WorldManager, SingletonMB<WorldManager>)

public:
    engine::Ref<WorldEnvironment> environment;  // none until it is loaded
    engine::Ref<engine::SceneObject> floor;     // who touches it has fallen; it stands at the pool

    // The race flow is told when it stands. The newest request is the one that counts.
    void LoadWorldEnvironment(std::string_view worldId);
    engine::Task<> UnloadWorldEnvironment();
    void RefreshEnvironmentSkybox();  // where the time of day changed
    void RefreshFinishEnvironmentIfNeeded();
    static bool IsInitialized();  // the first world has been loaded, well or not

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void SurroundTrack();
    std::string worldId;
    engine::Routine ReadyNextFrame();
    engine::RoutineHandle loading;
};

struct SkylineCityDirector {
    static std::string ResolveWorldId(std::string_view worldId);  // of the cup, or of its skyline race
    static void OnTrackComplete(SceneManager& track);
};

}  // namespace flumeway
