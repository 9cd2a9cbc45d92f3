// The world round the track: islands at its start and its end, sky and sea.
#pragma once

#include "engine/async/Task.h"
#include "engine/picture/Material.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class SceneManager;

class WorldEnvironment : public engine::Component {
    COMPONENT_TYPE(WorldEnvironment, engine::Component)

public:
    engine::Ref<engine::Material> LoadedSkybox;  // none until it has arrived

    void ApplyFinishFog();
    void UpdateFinishPosition();      // the finish island goes to the finish tube
    void HideIslandPropsOnTrack();
};

class WorldManager : public SingletonMB<WorldManager> {
    COMPONENT_TYPE(WorldManager, SingletonMB<WorldManager>)

public:
    engine::Ref<WorldEnvironment> environment;  // none until it is loaded
    engine::Ref<engine::SceneObject> floor;     // who touches it has fallen; it stands at the pool

    // The race flow is told when it stands. The newest request is the one that counts.
    void LoadWorldEnvironment(std::string_view worldId);
    engine::Task<> UnloadWorldEnvironment();
    static bool IsInitialized();  // the first world has been loaded, well or not

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void SurroundTrack();
    engine::Routine ReadyNextFrame();
    engine::RoutineHandle loading;
};

struct SkylineCityDirector {
    static std::string ResolveWorldId(std::string_view worldId);  // of the cup, or of its skyline race
    static void OnTrackComplete(SceneManager& track);
};

}  // namespace flumeway
