// The race-track generator: builds each race's slide from the start tube to the one that leads into the pool, behind
// the menu and a few tubes a frame, and owns everything that stands on it.
//
// Generate starts the building, EventBus::OnLevelGenerated tells that the track is complete. The race flow clears a
// track that is still being built before it asks for the next one. Every placement step draws its chance inside a
// LevelRandom scope, so that a seed gives the same track again; the order of draws is part of that.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/race/braids/TrackBraids.h"
#include "game/race/skyroutes/TrackSkyRoutes.h"
#include "game/race/track/LevelContent.h"
#include "game/race/track/LinearTubes.h"
#include "game/race/track/PatternTubes.h"
#include "game/race/track/RacingLanes.h"
#include "game/race/track/TimedSpawns.h"
#include "game/race/track/authored/AuthoredLevel.h"

namespace flumeway {

class BraidCatalog;
class SlidesBatchingParent;

class SceneManager : public SingletonMB<SceneManager>,
                     public ILevelGenerator,
                     public ILevelSettingProvider,
                     public IPathFallowListener {
    COMPONENT_TYPE(SceneManager, SingletonMB<SceneManager>)

public:
    using Template = engine::Ref<engine::SceneObject>;
    using Tube = engine::Ref<TubeSceneController>;

    // What its scene sets.
    engine::Ref<BraidCatalog> braidCatalog;
    engine::Ref<LevelElementsRepository> _elementsRepository;         // of authored levels
    engine::Ref<LevelElementsRepository> _levelGenerationRepository;  // of pattern generation; none: the one above
    engine::Ref<SlidesBatchingParent> SlideBatch;                     // of what may be drawn together
    Template m_FirstTubeObject, m_FinishTubeObject;
    std::vector<Template> m_TubeObjects;                 // middle tubes; codes and recorded scenes name them by index
    std::vector<Template> tubeObjects;                   // more whose pools are filled ahead
    std::vector<int> FirstLevelScene, SecondLevelScene;  // recorded tracks of the first two races
    std::vector<int> LevelPatterns;                      // codes of the tracks after them
    engine::Vector2 BoosterSpawnTimerSeconds;            // shortest and longest wait for the next one
    Template BoosterPrefab;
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
    const std::vector<engine::Ref<PathFollower>>& PathFollowers() const { return pathFollowers; }

    TubeList AllSlides();  // the main track, then its side lanes, then the other racing lanes
    bool IsNetwork() const { return braids.HasBraidSections() || LaneCount() > 1; }
    bool IsTrackComplete() const { return isTrackComplete; }
    void PrepareForMainMenuReuse();  // ends what belongs to a race and keeps the track
    void RestorePreservedRaceContent() { content.RestorePreservedRaceContent(); }
    void ForgetGem() { spawns.IsGemSpawned = false; }
    bool CanSpawnPowerUps() const { return spawns.CanSpawnPowerUps(); }

    // Racing lanes; none for a single-lane track. A lane that is still being built grows frame by frame; one that does
    // not exist has no sequence.
    int LaneCount() const { return lanes.LaneCount(); }
    const TubeList* GetLaneSequence(int laneIndex) { return lanes.GetLaneSequence(laneIndex); }
    bool IsLaneComplete(int laneIndex) const { return lanes.IsLaneComplete(laneIndex); }  // true for an unknown lane
    bool IsBuildingLanes() const { return lanes.IsBuilding(); }
    static bool MultiLaneRequested() { return RacingLanes::MultiLaneRequested(); }
    static int LaneSignedRank(int laneIndex);  // 0, 1, -1, 2, -2 ...: its side and distance from the main track
    int PlayerLaneIndex = 0;
    engine::Vector3 PlayerStartOffset;  // of an authored level
    int ForcedPlayerPosition = 0;       // on the start grid; 0: none
    std::string CurrentCustomLevelId;   // empty for a generated level

    // For those who build tracks with it.
    TrackBraids& Braids() { return braids; }
    TrackSkyRoutes& SkyRoutes() { return skyRoutes; }
    LevelContent& Content() { return content; }
    RacingLanes& Lanes() { return lanes; }
    bool IsNewScene() const { return generateNewScene; }  // false: a recorded scene is laid again
    bool IsAtTubePatternBoundary() const;                 // the tubes of a code are all laid
    void PrewarmTubePrefab(const Template& prefab);
    TubeList& EditTubes() { return tubes; }
    void AddSceneLength(float length) { spawnedSceneLength += length; }
    engine::Ref<LevelElementsRepository> PatternRepository() const;
    bool UsesPatternGeneration() const;
    static bool DownwardOnly();                  // all of the track goes steeply down
    Tube PopPooledTube(const Template& prefab);  // initialised, but not yet on the track
    void RecycleTube(const Tube& tube);
    Tube SpawnLevelElement(std::string_view id);  // none, and a complaint, for an unknown one
    static void ApplySegmentMetadata(const Tube& tube, const std::string& elementId, int orderIndex);
    static void SetOffScreenEntryActive(const Tube& tube, bool active);
    static void SetFinishKillZoneActive(const Tube& tube, bool active);
    static void ApplyCutTubeMechanic(TubeSceneController& tube);

    // Rises whenever the track is deleted: work that began before stops when it sees another number.
    bool IsCurrentLevelContentGeneration(int number) const { return number == _levelContentGeneration; }
    int LevelContentGeneration() const { return _levelContentGeneration; }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    static constexpr const char* KEY_LEVEL_GENERATE = "level_generate";  // crash reports tell how far a track came
    friend class LinearTubes;
    friend class PatternTubes;
    friend class RacingLanes;
    friend class AuthoredLevel;

    void DeleteTubes();
    void ReleaseStrayTubeMeshesUnderHost();
    void StopFollowers();
    void TrySpawnStaticPowerUps() { spawns.TrySpawnStaticPowerUps(); }
    void TrySpawnDynamicPowerUps() { spawns.TrySpawnDynamicPowerUps(); }
    void SpawnGem() { spawns.SpawnGem(); }
    void StopSpawningPowerUps() { spawns.StopSpawningPowerUps(); }
    void StopSpawningGem() { spawns.StopSpawningGem(); }

    // The loop that lays the track, and what each kind of tube does when it comes (SceneManagerLoop.cpp).
    engine::Routine GenerateNormalLevelAsync();
    void FirstTubeLoaded(const Tube& tube);
    void MiddleTubeLoaded(const Tube& tube);
    void FinishTubeLoaded(const Tube& tube);
    void AlignFinishTubeWithStart();
    void AllTubesLoaded();
    void SignalEarlyMenuIfReady();
    bool ShouldHoldGenerationForWorldLoad();
    void ActivateLevelGenerationVisibilityLod();
    void AllLanesLoaded();
    engine::Routine BuildWaitingMeshes();
    static bool GenerationBudgetSpent(double frameStart);  // real seconds

    // One step of it (SceneManagerSteps.cpp).
    void SpawnTube();
    void SpawnTubeInternal();
    void LoadSceneByIndex(int index);
    void GenerateTube(const Template& prefab);
    void SpawnMainElement(const Template& prefab);
    void AppendTube(const Tube& tube);
    void PositionLastTube();
    int TubePatterns();
    int NewTubePattern();
    bool HasReachedMinStartFinishDistance() const;

    void CountPrefabUse(const Template& prefab);
    void TrimTubePools();
    void PrewarmRuntimeTubePools();

    TubeList tubes;
    std::vector<int> currentScene;
    float spawnedSceneLength = 0;
    Tube startingTube, finishTube;
    bool isTrackComplete = false;
    int _levelContentGeneration = 0;
    LevelSetting levelSetting;
    std::vector<engine::Ref<PathFollower>> pathFollowers;
    std::map<Template::Key, std::pair<Template, int>> _levelPrefabUse;  // instances taken for this level

    engine::RoutineHandle _generateCoroutine;
    bool _suppressSpawnRecurse = false;  // the loop places the next tube, not the tube that was just placed
    bool _earlyMenuSignalled = false;    // the world is being loaded while the track still grows
    double _worldLoadHoldStart = -1;     // real time; -1: the track has not waited for the world yet
    bool generateNewScene = false;       // false: a recorded scene is laid again
    std::vector<int> currentLevelPatterns;
    int currentPatternIndex = 0, currentPatternSpawnedAmount = 0;

    LinearTubes linearTubes{*this};
    PatternTubes patternTubes{*this};
    RacingLanes lanes{*this};
    TrackBraids braids{*this};
    TrackSkyRoutes skyRoutes{*this};
    LevelContent content{*this};
    AuthoredLevel authored{*this};
    TimedSpawns spawns{*this};
};

}  // namespace flumeway
