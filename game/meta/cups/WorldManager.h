// The world round the track: islands at its start and its end, sky and sea.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class SceneManager;

class WorldEnvironment : public engine::Component {
    COMPONENT_TYPE(WorldEnvironment, engine::Component)

public:
    void UpdateFinishPosition();      // the finish island goes to the finish tube
    void HideIslandPropsOnTrack();
};

class WorldManager : public SingletonMB<WorldManager> {
    COMPONENT_TYPE(WorldManager, SingletonMB<WorldManager>)

public:
    engine::Ref<WorldEnvironment> environment;  // none until it is loaded
};

struct SkylineCityDirector {
    static void OnTrackComplete(SceneManager& track);
};

}  // namespace flumeway
