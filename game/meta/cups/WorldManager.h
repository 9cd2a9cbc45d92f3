// The world round the track: islands at its start and its end, sky and sea.
#pragma once

#include "engine/picture/Material.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class SceneManager;

class WorldEnvironment : public engine::Component {
    COMPONENT_TYPE(WorldEnvironment, engine::Component)

public:
    engine::Ref<engine::Material> LoadedSkybox;  // none until it has arrived

    void UpdateFinishPosition();      // the finish island goes to the finish tube
    void HideIslandPropsOnTrack();
};

class WorldManager : public SingletonMB<WorldManager> {
    COMPONENT_TYPE(WorldManager, SingletonMB<WorldManager>)

public:
    engine::Ref<WorldEnvironment> environment;  // none until it is loaded

    static bool IsInitialized();  // the first world has been loaded, well or not

protected:
    void OnStart() override;
};

struct SkylineCityDirector {
    static void OnTrackComplete(SceneManager& track);
};

}  // namespace flumeway
