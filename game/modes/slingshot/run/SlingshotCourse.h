// What stands between the launcher and the pool: arches of coins and gems, and turning blades left and right.
#pragma once

#include <vector>

#include "game/modes/slingshot/rules/SlingshotModeConfig.h"

namespace flumeway {

class CollectableController;
class MovingObstacleBlades;
class SlingshotController;
class SlingshotDifficultyManager;
class SlingshotStatsManager;

// Owns the coins and gems of one course. Settings are read when AddCollectables runs, so a change
// of config or difficulty shows from the next call on and leaves items already spawned as they
// are.
class SlingshotCollectablesManager {
public:
    SlingshotCollectablesManager(engine::Ref<SlingshotModeConfig> config, const SlingshotDifficultyManager& difficulty,
                                 engine::Ref<SlingshotController> launcher, const SlingshotStatsManager& stats)
        : _config(config), _difficultyManager(difficulty), _slingshotController(launcher), _statsManager(stats) {}

    void AddCollectables(float levelLength);  // in place of the last ones
    void DeleteCollectables();

private:
    engine::Vector3 GetRandomStartingHeight() const;

    engine::Ref<SlingshotModeConfig> _config;
    // Held by reference, as are the stats below: both must outlive this object.
    const SlingshotDifficultyManager& _difficultyManager;
    engine::Ref<SlingshotController> _slingshotController;
    const SlingshotStatsManager& _statsManager;
    // What the last AddCollectables spawned. An entry may have become empty by the time of
    // deletion, so it is checked before use.
    std::vector<engine::Ref<CollectableController>> _collectables;
};

// Does for the blades what the class above does for collectables, copying them from a prefab
// instead of asking a spawner. Its difficulty manager, too, must outlive it.
class SlingshotObstaclesManager {
public:
    SlingshotObstaclesManager(engine::Ref<SlingshotModeConfig> config, const SlingshotDifficultyManager& difficulty,
                              engine::Ref<SlingshotController> launcher, engine::Ref<MovingObstacleBlades> bladePrefab)
        : _config(config),
          _difficultyManager(difficulty),
          _slingshotController(launcher),
          _obstacleBladePrefab(bladePrefab) {}

    void LoadObstacles(float levelLength);  // in place of the last ones
    void DeleteObstacles();

private:
    engine::Ref<SlingshotModeConfig> _config;
    const SlingshotDifficultyManager& _difficultyManager;
    engine::Ref<SlingshotController> _slingshotController;
    engine::Ref<MovingObstacleBlades> _obstacleBladePrefab;
    std::vector<engine::Ref<MovingObstacleBlades>> _obstacles;
};

}  // namespace flumeway
