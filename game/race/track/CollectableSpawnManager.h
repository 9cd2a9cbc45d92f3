// Puts pickups on the slides. A place is told by its track offset, the distance along a chain of tubes (the level's
// track where no chain is given), and by how far to the side it lies. All chance comes from the engine's source:
// who lays a level calls this inside a LevelRandom scope.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/race/track/CollectableTypes.h"
#include "game/race/track/ILevelGenerator.h"

namespace engine {
struct SplineSample;
}

namespace flumeway {

class BouncePad;
class CollectableController;
struct SpawnedCollectablePatternData;

// A place on the slide for something of about a rider's size.
struct TrackPlacement {
    engine::Vector3 position;
    engine::Quaternion rotation;
    engine::Ref<TubeSceneController> tube;
};

class CollectableSpawnManager : public SingletonMB<CollectableSpawnManager> {
    COMPONENT_TYPE(CollectableSpawnManager, SingletonMB<CollectableSpawnManager>)

public:
    using Collectable = engine::Ref<CollectableController>;
    using Collectables = std::vector<Collectable>;
    using Pad = engine::Ref<BouncePad>;
    static constexpr float MaxHorizontalOffset = 2.5f;
    static constexpr engine::Vector2 SpawnHeightOffset{-0.5f,
                                                       0.5f};  // above the spline, in the middle and at the sides
    static constexpr float DistanceBetweenCollectables = 10;
    static constexpr float BouncePadCollectableHeight = 7.5f;

    engine::Ref<CollectablesConfig> _config;

    // One.
    Collectable SpawnCollectable(Collectable prefab, engine::Vector3 position, engine::Quaternion rotation,
                                 engine::SceneObject* parent, bool registerDistanceLod = true);
    Collectable SpawnCollectable(CollectableType type, engine::Vector3 position, engine::Quaternion rotation,
                                 engine::SceneObject* parent, bool registerDistanceLod = true);
    Collectable SpawnCollectable(std::string_view prefabName, engine::Vector3 position, engine::Quaternion rotation,
                                 engine::SceneObject* parent);
    bool TryRepositionCollectable(CollectableController& collectable, int levelPercentage);

    // Rows along the slide that end at a percentage of the level; the last one may be of another type and may move on.
    Collectables SpawnCollectablesWithResult(CollectableType type, int levelPercentage, int count,
                                             bool randomHorizontalOffset = false,
                                             float spacing = DistanceBetweenCollectables, int repositions = 0,
                                             int repositionPercentage = 0,
                                             CollectableType lastType = CollectableType::None);
    void SpawnCollectables(CollectableType type, int levelPercentage, int count, bool randomHorizontalOffset = false,
                           float spacing = DistanceBetweenCollectables, int repositions = 0,
                           int repositionPercentage = 0, CollectableType lastType = CollectableType::None) {
        SpawnCollectablesWithResult(type, levelPercentage, count, randomHorizontalOffset, spacing, repositions,
                                    repositionPercentage, lastType);
    }
    void SpawnCollectable(CollectableType type, int levelPercentage, bool randomHorizontalOffset, int repositions,
                          int repositionPercentage) {
        SpawnCollectablesWithResult(type, levelPercentage, 1, randomHorizontalOffset, DistanceBetweenCollectables,
                                    repositions, repositionPercentage);
    }
    void SpawnCollectablesBetweenPercentages(CollectableType type, int startPercentage, int endPercentage, int count);

    // Rows across it.
    void SpawnCollectablesHorizontally(CollectableType type, float trackOffset, int count, float firstLateral,
                                       float lateralStep);
    void SpawnCollectablesHorizontally(CollectableType type, int startPercentage, int countAcross, int rows);
    void SpawnCollectablesEvenly(CollectableType type, int startPercentage, int endPercentage, int steps,
                                 int tailLength);
    static engine::Vector2 GetOffsetForNumRows(int countAcross);  // first place and step

    // Authored patterns.
    Collectables SpawnCollectablePattern(const SpawnedCollectablePatternData& data, const TubeList* tubes,
                                         int startingTubes);
    // Puts a pattern's pickups, one for each placement, back where it has them.
    static void RepositionCollectablePattern(const SpawnedCollectablePatternData& data,
                                             const Collectables& collectables, const TubeList* tubes, int startingTubes,
                                             bool applyFreePositions);

    // On bounce pads; each takes one until the next race.
    int TrySpawnCollectableOnBouncePad(CollectableType type, int count, Collectable& first);
    int TrySpawnCollectableOnBouncePad(CollectableType type, int count);
    Collectable SpawnCollectableOnBouncePad(CollectableType type, Pad pad);
    std::vector<Pad> GetAvailableBouncePads() const;
    int NumAvailableBouncePads() const { return int(GetAvailableBouncePads().size()); }
    void ClearBouncePadsWithCollectables() { _bouncePadsWithCollectables.clear(); }

    // Places. False beyond the end of the track.
    static bool TryGetCollectablePlacementData(float trackOffset, float lateralOffset, TrackPlacement& placement,
                                               const TubeList* tubes = nullptr);
    static bool GetSplineSample(float trackOffset, engine::SplineSample& sample, engine::Ref<TubeSceneController>& tube,
                                const TubeList* tubes = nullptr);
    static float GetOffsetFromPercentage(int percentage);
    static float GetRandomHorizontalOffset();
    static float GetTubeOffset(int tubeIndex, const TubeList* tubes = nullptr);  // -1 beyond the chain
    static engine::Ref<TubeSceneController> GetTubeAtIndex(int index, const TubeList* tubes = nullptr);

    static bool SuppressDistanceLodRegistration();  // while a pickup is made that never sleeps

protected:
    void OnStart() override;

private:
    Collectable PlaceOnTrack(CollectableType type, float trackOffset, float lateral);
    std::vector<Pad> _bouncePadsWithCollectables;
};

// Plain coins.
class CoinSpawnManager : public SingletonMB<CoinSpawnManager> {
    COMPONENT_TYPE(CoinSpawnManager, SingletonMB<CoinSpawnManager>)

public:
    engine::Ref<engine::SceneObject> coinPrefab;

    void SpawnCoins(float trackOffset, int count, float spacing, const TubeList* tubes = nullptr);  // a straight row
    void SpawnCoin(float trackOffset, float lateralOffset, const TubeList* tubes = nullptr);
    void SpawnCoin(engine::Vector3 position, engine::Quaternion rotation, engine::SceneObject* parent);
};

}  // namespace flumeway
