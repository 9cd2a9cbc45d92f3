// What stands on and beside an authored track, and authored tracks themselves.
#pragma once

#include "engine/async/Routine.h"
#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

class CustomLevelData;
class SceneManager;

class LevelContent {
public:
    explicit LevelContent(SceneManager& track) : track(track) {}

    bool HasCustomCollectables = false;  // the level has authored ones
    bool _spawnRandomCollectables = true;
    bool SuppressRandomCollectables() const { return HasCustomCollectables || !_spawnRandomCollectables; }

    engine::Ref<CustomLevelData> GetCupMappedLevelData()
        const;  // the authored level of this race; none: it is generated
    engine::Routine GenerateCustomLevelAsync(engine::Ref<CustomLevelData> level);
    void SpawnManualObstacles(engine::Ref<CustomLevelData> level);
    void RestorePreservedRaceContent();  // what the race used up, for the next one on the same track
    void Clear();
    void DestroyDetachedLevelCollectables();

private:
    SceneManager& track;
};

}  // namespace flumeway
