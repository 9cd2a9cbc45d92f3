#include "game/race/track/RacingLanes.h"

#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/flow/mechanics/ObstacleTrampManager.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/CollectableSpawnManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/RacingLaneBuild.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float ExtraLaneCoinStart = 120, ExtraLaneCoinSpacing = 140, ExtraLaneCoinDistance = 10;
constexpr int ExtraLaneCoinsPerCluster = 5;
constexpr float ExtraLaneObstacleStart = 180;
constexpr int MostLaneStepsInFrame = 8;  // the race world copies their tubes in the same frame, outside the budget

Static<std::optional<bool>> _multiLaneRace;

int LaneRaceNumber() { return LevelManager::Registered() ? RaceInCups::RaceNumberOrLevel() : 0; }

}  // namespace

bool RacingLanes::RollMultiLaneRace() {
    if (!FeatureManager::IsOn(&FeatureConfiguration::LevelGeneration)) return false;
    const LevelGenerationRemoteConfig& config = FeatureManager::Configuration().LevelGeneration.Config();
    if (config.laneCount <= 1) return false;
    if (config.laneRaceInterval > 0) return config.IsLaneIntervalRace(LaneRaceNumber());
    const Ref<RaceManager> race = RaceManager::Registered();
    return race ? config.RollsLanes(race->CurrentLevelSeed, RaceManager::CuratedSeedSalt()) : config.laneChance >= 1;
}

void RacingLanes::ResolveMultiLaneRace() { _multiLaneRace = RollMultiLaneRace(); }
bool RacingLanes::MultiLaneRequested() { return *_multiLaneRace ? **_multiLaneRace : RollMultiLaneRace(); }

// The lists.

TubeList& RacingLanes::AddLane(Builder onDemand) {
    if (count == int(_laneSequences.size())) _laneSequences.emplace_back();
    Lane& lane = _laneSequences[size_t(count++)];
    lane.onDemand = std::move(onDemand);
    return lane.tubes;
}

const TubeList* RacingLanes::GetLaneSequence(int laneIndex) {
    if (laneIndex < 0 || laneIndex >= count) return nullptr;
    Lane& lane = _laneSequences[size_t(laneIndex)];
    if (lane.onDemand) std::exchange(lane.onDemand, nullptr)(lane.tubes);
    return &lane.tubes;
}

bool RacingLanes::IsLaneComplete(int laneIndex) const {
    return laneIndex < 0 || laneIndex >= count || _laneSequences[size_t(laneIndex)].isComplete;
}

// Their tubes stand below the generator, which gives back whatever it finds there.
void RacingLanes::Clear() {
    _laneBuildCoroutine.Stop();
    isBuilding = false;
    for (Lane& lane : _laneSequences) lane = {};
    count = 0;
}

// Generated lanes.

void RacingLanes::RegisterProceduralReferenceLane() {
    if (!MultiLaneRequested() || count > 0 || track.Braids().IsCustomBraidRace() || track.Tubes().empty()) return;
    AddLane() = track.Tubes();
    track.PlayerLaneIndex = 0;
}

void RacingLanes::BuildRacingLanes() {
    if (!MultiLaneRequested() || count != 1 || track.Tubes().size() < 2 || !track.StartingTube() || !track.FinishTube())
        return;
    track.patternTubes.Catalogue().EnsurePatternChoicesBuilt(track.PatternRepository());
    std::vector<RacingLaneBuild> builds;
    const int lanes = FeatureManager::Configuration().LevelGeneration.Config().GetLaneCount();
    for (int index = 1; index < lanes; ++index) {
        const LevelRandom::Scope scope;
        builds.emplace_back(track, track.patternTubes, index, AddLane());
        _laneSequences[size_t(index)].isComplete = false;
    }
    isBuilding = true;
    _laneBuildCoroutine = track.StartRoutine(BuildRacingLanesAsync(std::move(builds)));
}

// It begins in the next frame: the main track then has its obstacles, so the lanes' chance does not depend on time.
Routine RacingLanes::BuildRacingLanesAsync(std::vector<RacingLaneBuild> builds) {
    for (size_t i = 0; i < builds.size(); ++i) {
        co_await NextFrame();
        double frameStart = Time::RealNow();
        builds[i].CollectLaneObstaclePoints();
        int steps = 0;
        for (bool goesOn = true; goesOn;) {
            {
                const LevelRandom::Scope scope;
                goesOn = builds[i].StepRacingLane();
            }
            if (++steps % MostLaneStepsInFrame != 0 && !SceneManager::GenerationBudgetSpent(frameStart)) continue;
            co_await NextFrame();
            frameStart = Time::RealNow();
        }
        co_await NextFrame();
        builds[i].FinishRacingLane();
        _laneSequences[i + 1].isComplete = true;
        SpawnLaneContent(_laneSequences[i + 1].tubes);
    }
    co_await NextFrame();
    isBuilding = false;
    track.AllLanesLoaded();
    track.SkyRoutes().TryReplanSkyRoutesBeforeSpawn();
}

void RacingLanes::SpawnExtraLaneContent() {
    for (int index = 1; index < count; ++index) SpawnLaneContent(*GetLaneSequence(index));
}

void RacingLanes::SpawnLaneContent(const TubeList& lane) const {
    float length = 0;
    for (const Ref<TubeSceneController>& tube : lane) length += tube->Length();
    const LevelRandom::Scope scope;
    for (float at = ExtraLaneCoinStart; at < length - ExtraLaneCoinStart; at += ExtraLaneCoinSpacing)
        CoinSpawnManager::Instance()->SpawnCoins(at, ExtraLaneCoinsPerCluster, ExtraLaneCoinDistance, &lane);
    if (!RaceManager::Instance()->ObstaclesEnabled) return;
    ObstacleTrampManager& obstacles = *ObstacleTrampManager::Instance();
    const int countOfTrack = obstacles.NumberOfObstaclesSpawned();
    obstacles.Spawn(ExtraLaneObstacleStart, &lane);
    obstacles.SetObstacleCount(countOfTrack);
}

}  // namespace flumeway
