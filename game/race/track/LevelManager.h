// Holds the level builder of the current mode.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class ILevelGenerator;
class SceneManager;

class LevelManager : public engine::Component {
    COMPONENT_TYPE(LevelManager, engine::Component)

public:
    static engine::Ref<LevelManager> Instance();

    engine::Ref<SceneManager> DefaultLevelGenerator;    // the race-track generator
    engine::Ref<ILevelGenerator> LevelGenerator;        // the active one; none while no level is set up
};

}  // namespace flumeway
