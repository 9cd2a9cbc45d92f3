// Holds the level builder of the current mode.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class ILevelGenerator;
class SceneManager;

enum class LevelMode { Normal = 0, Slingshot = 3 };
ENUM_NAMES(LevelMode, Normal, Slingshot)

class LevelManager : public SingletonMB<LevelManager> {
    COMPONENT_TYPE(LevelManager, SingletonMB<LevelManager>)

public:
    engine::Ref<SceneManager> DefaultLevelGenerator;    // the race-track generator
    engine::Ref<ILevelGenerator> LevelGenerator;        // the active one; none while no level is set up
    LevelMode Mode = LevelMode::Normal;

    bool IsSlingshotMode() const { return Mode == LevelMode::Slingshot; }
};

}  // namespace flumeway
