// The race-track generator: builds each race's slide from the start tube to the one that leads into the pool, behind the
// menu and a few tubes a frame, and owns everything that stands on it.
//
// Generate starts the building, OnLevelGenerated tells that the track is complete. The race flow clears a track that is
// still being built before it asks for the next one. Every placement step draws its chance inside a LevelRandom scope,
// so that a seed gives the same track again; the order of draws is part of that.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/race/braids/TrackBraids.h"
#include "game/race/skyroutes/TrackSkyRoutes.h"
#include "game/race/track/ILevelGenerator.h"
#include "game/race/track/LinearTubes.h"

namespace flumeway {

class SceneManager : public SingletonMB<SceneManager>,
                     public ILevelGenerator,
                     public ILevelSettingProvider,
                     public IPathFallowListener {
    COMPONENT_TYPE(SceneManager, SingletonMB<SceneManager>)

public:
    using Template = engine::Ref<engine::SceneObject>;
    using Tube = engine::Ref<TubeSceneController>;

    // What its scene sets.
    Template m_FirstTubeObject, m_FinishTubeObject;
    std::vector<Template> m_TubeObjects;  // middle tubes; codes and recorded scenes name them by index
    std::vector<Template> tubeObjects;    // more whose pools are filled ahead
    std::vector<int> FirstLevelScene, SecondLevelScene;  // recorded tracks of the first two races
    std::vector<int> LevelPatterns;                      // codes of the tracks after them
    engine::Curve AccelerationCurve;
    float MaxAcceleration = 0, AccelerationDuration = 0;

    // ILevelGenerator and its kin.
    const TubeList& Tubes() const override { return tubes; }
    const std::vector<int>& CurrentScene() const override { return currentScene; }
    float SpawnedSceneLength() const override { return spawnedSceneLength; }
    void OnRaceStart(int raceNum) override;
    void Generate() override;
    void Clear() override;
    engine::SceneObject& Transform() override { return Owner(); }
    Tube StartingTube() const override { return startingTube; }
    Tube FinishTube() const override { return finishTube; }
    const LevelSetting& GetLevelSetting() const override { return levelSetting; }
    void AddFollower(engine::Ref<PathFollower> follower) override;
    void RemoveFollower(engine::Ref<PathFollower> follower) override;

    bool IsTrackComplete() const { return isTrackComplete; }
    void PrepareForMainMenuReuse();  // ends what belongs to a race and keeps the track

    // Racing lanes; none for a single-lane track. A lane that is still being built grows frame by frame.
    int LaneCount() const;
    const TubeList* GetLaneSequence(int laneIndex);  // null outside [0, LaneCount)
    bool IsLaneComplete(int laneIndex) const;        // true for an unknown lane
    static bool MultiLaneRequested();

    // For those who build tracks with it.
    TrackBraids& Braids() { return braids; }
    TubeList& EditTubes() { return tubes; }
    Tube PopPooledTube(const Template& prefab);  // not yet on the track
    void RecycleTube(const Tube& tube);
    static void SetOffScreenEntryActive(const Tube& tube, bool active);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class LinearTubes;

    void DeleteTubes();
    void StopFollowers();

    // The loop that lays the track.
    engine::Routine GenerateNormalLevelAsync();
    void FirstTubeLoaded(const Tube& tube);
    void MiddleTubeLoaded(const Tube& tube);
    void FinishTubeLoaded(const Tube& tube);
    void AppendTube(const Tube& tube);
    void AlignFinishTubeWithStart();
    void AllTubesLoaded();

    // One step of it.
    void SpawnTube();
    void SpawnTubeInternal();
    void LoadSceneByIndex(int index);
    void GenerateTube(const Template& prefab);
    int TubePatterns();
    int NewTubePattern();
    bool HasReachedMinStartFinishDistance() const;

    void PrewarmTubePrefab(const Template& prefab);
    void PrewarmRuntimeTubePools();

    TubeList tubes;
    std::vector<int> currentScene;
    float spawnedSceneLength = 0;
    Tube startingTube, finishTube;
    bool isTrackComplete = false;
    LevelSetting levelSetting;
    std::vector<engine::Ref<PathFollower>> pathFollowers;

    engine::RoutineHandle generateCoroutine;
    bool suppressSpawnRecurse = false;  // the loop places the next tube, not the tube that was just placed
    bool generateNewScene = false;      // false: a recorded scene is laid again
    std::vector<int> currentLevelPatterns;
    int currentPatternIndex = 0, currentPatternSpawnedAmount = 0;

    LinearTubes linearTubes{*this};
    TrackBraids braids{*this};
    TrackSkyRoutes skyRoutes{*this};
};

}  // namespace flumeway
