// What stands on and beside a track. An authored level places its collectables, decoration and obstacles by hand, and
// the last two arrive in the background. For any track, this puts back what a race has used up.
#pragma once

#include "engine/async/Task.h"
#include "engine/data/Assets.h"
#include "game/race/track/TrackCoins.h"

#include <optional>

namespace flumeway {

class CupLevelMap;
class CustomLevelData;
class SceneManager;
struct DecoElementPlacement;
struct ElementPlacement;
struct ManualCollectablePlacement;
struct ObstaclePlacement;

class LevelContent {
public:
    using Level = engine::Ref<CustomLevelData>;
    using Tube = engine::Ref<TubeSceneController>;

    explicit LevelContent(SceneManager& track) : track(track) {}

    bool HasCustomCollectables = false;

    Level GetCupMappedLevelData() const;  // the authored level of this race; none: it is generated
    bool UseCustomLevel() const;
    bool SpawnsRandomCollectables() const { return _spawnRandomCollectables; }
    bool SuppressRandomCollectables() const { return HasCustomCollectables || !_spawnRandomCollectables; }

    static float StartGridEnd();  // from where on a track may bring lanes and obstacles

    // Once the tubes stand.
    void PlaceLevelCollectables(Level level);
    engine::Task<> SpawnDecoElementsAsync(Level level);  // what cannot be placed is reported and left out
    void PlaceObstacles();
    void RememberCoins();                // before the track's first race
    void RestorePreservedRaceContent();  // for the next race on the same track

    // In the order in which authored levels number them; some may be none.
    std::vector<Tube> GetAllTubesForPlacement() const;
    Tube FindNearestTubeAcrossLanes(engine::Vector3 position) const;

    void ForgetLevel();
    void Clear();
    void DestroyDetachedLevelCollectables();

private:
    // Things that were loaded by their addresses, below one object.
    struct Holder {
        const char* name;
        engine::Ref<engine::SceneObject> object;
        std::vector<engine::AssetHandle<engine::SceneObject>> assets;

        void Clear();
    };
    template <class Placement>
    engine::Task<> SpawnElementsAsync(Holder* holder, std::vector<Placement> placements);
    void Fit(engine::SceneObject& element, const DecoElementPlacement& placement) const;
    void Fit(engine::SceneObject& element, const ObstaclePlacement& placement) const;

    std::vector<Tube> LaneTubes() const;  // of all racing lanes, or of the track
    void SpawnLevelCollectables(const CustomLevelData& level);
    void SpawnManualCollectable(const ManualCollectablePlacement& placement);
    void ActivateCustomLevelRuntimeOptimizers();
    void RestoreProceduralObstacles();
    void SpawnProceduralObstacles(bool force);

    SceneManager& track;
    mutable std::optional<engine::Ref<CupLevelMap>> _cupLevelMap;  // once it was looked for
    bool _spawnRandomCollectables = true;
    TrackCoins coins;
    Holder decoration{"DecoElements"};
    Holder obstacles{"Obstacles"};
    float _lastObstacleSpawnOffset = 0;
    int _spawnedProceduralObstacleCount = 0;
};

}  // namespace flumeway
