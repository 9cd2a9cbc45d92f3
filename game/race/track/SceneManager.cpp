/*
 * Prepares the building of a race's track and takes the track down again. Generate clears the old
 * state, picks a recorded scene, a newly generated one or an authored level, and starts the
 * routine that lays the tubes. DeleteTubes is the way back: it raises the content number, has the
 * helpers drop what they hold and recycles the tubes. Tubes come out through PopPooledTube and go
 * back through RecycleTube, so what a race changes on a tube has to be undone in one of the two.
 */
#include "game/race/track/SceneManager.h"

#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/FlyingCollectiblesGate.h"
#include "game/foundation/GameObjectPool.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/presentation/quality/BatchingParent.h"
#include "game/race/braids/BraidCatalog.h"
#include "game/race/braids/downhill/DownhillBraidRaces.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/mechanics/TubeMechanics.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/track/CustomLevelData.h"
#include "game/race/track/CustomLevelRuntimeOptimizer.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/RuntimeMeshCleanup.h"
#include "game/race/track/TrackDressing.h"
#include "game/race/track/TubeSceneController.h"
#include "game/race/track/TubeSegmentVisibilityLod.h"
#include "game/sdk/TolvexBrume.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(SceneManager, SlideBatch, braidCatalog, _elementsRepository, _levelGenerationRepository, m_FirstTubeObject,
       m_FinishTubeObject, m_TubeObjects, tubeObjects, FirstLevelScene, SecondLevelScene, LevelPatterns,
       BoosterSpawnTimerSeconds, BoosterPrefab, AccelerationCurve, MaxAcceleration, AccelerationDuration)

namespace {

constexpr int TUBE_POOL_PREWARM = 2, PoolTrimMargin = 4;
constexpr std::string_view OffScreenEntryName = "OutOfScreen", KillZoneTag = "gameOver", BakedCoinsPath = "Props/Coins";

// A tube from the pool lacks the coins that were collected on it, or stripped off it, in an earlier race.
void RenewBakedCoins(SceneObject& tube, const SceneObject& prefab) {
    const Ref<SceneObject> used = tube.Find(BakedCoinsPath), whole = prefab.Find(BakedCoinsPath);
    if (!used || !whole) return;
    // The copy takes the old name because the next reuse looks it up by path again. It is hung
    // under the parent of the used coins, so those may only be destroyed afterwards.
    Copy(*whole, used->Parent().Get()).SetName(whole->Name());
    Destroy(used);
}

}  // namespace

void SceneManager::OnCreate() {
    SingletonMB::OnCreate();
    // Put together once: later changes to the three fields do not reach what GetLevelSetting hands
    // out.
    levelSetting = {AccelerationCurve, MaxAcceleration, AccelerationDuration};
}

void SceneManager::OnEnable() {
    Listen(EventBus::OnCountDownStart, [this] { content.RememberCoins(); });
    Listen(EventBus::OnCountDownStart, &SceneManager::TrySpawnStaticPowerUps);
    Listen(EventBus::OnRaceStart, &SceneManager::TrySpawnDynamicPowerUps);
    Listen(EventBus::OnRaceStart, &SceneManager::SpawnGem);
    Listen(EventBus::OnGameCompleted, &SceneManager::StopSpawningPowerUps);
    Listen(EventBus::OnGameCompleted, &SceneManager::StopSpawningGem);
}

// Generate asks for these hooks, not OnEnable, so after a disable they stay off until the next
// track is generated.
void SceneManager::OnDisable() { skyRoutes.RemoveSkyRouteEventHooks(); }

void SceneManager::Generate() {
    isTrackComplete = false;
    TolvexBrume::SetCrashReportingCustomData(KEY_LEVEL_GENERATE, "started");
    RacingLanes::ResolveMultiLaneRace();
    content.ForgetLevel();
    CustomLevelRuntimeOptimizer::Deactivate();
    TubeSegmentVisibilityLod::Deactivate();
    const Ref<PowerUpsManager> powerUps = PowerUpsManager::Registered();
    if (powerUps) powerUps->CleanPowerUps();
    spawnedSceneLength = 0;
    currentPatternIndex = 0;
    if (!tubes.empty()) DeleteTubes();
    FlyingCollectiblesGate::CacheForRace();
    skyRoutes.EnsureSkyRoutePlanningHooks();
    skyRoutes.EnsureSkyRouteRaceDeliverySubscription();

    // Counts from 0 here, while the cup's generation number counts from 1: number 1 becomes index
    // 0, the first recorded scene.
    int raceIndex = RaceManager::Instance()->raceNumber;
    if (RaceInCups::Played() && RaceManager::Instance()->IsLaidOutByCup)
        raceIndex = DownhillBraidRaces::GenerationRaceNumber(RaceInCups::Played()->raceNumber) - 1;
    // Recorded scenes serve indices 0 and 1 alone, and only while level generation is off and no
    // downhill braid race is on. An index of 2, or a negative one, gets a new scene.
    generateNewScene = FeatureManager::Configuration().LevelGeneration || DownhillBraidRaces::HasCurrent() ||
                       raceIndex < 0 || raceIndex > 1;
    if (generateNewScene) {
        currentScene.clear();
        if (RaceManager::Instance()->GenerateNewScene) EventBus::OnSceneLoad.Raise();
    } else {
        currentScene = raceIndex == 0 ? FirstLevelScene : SecondLevelScene;
    }
    currentLevelPatterns = LevelPatterns;

    braids.ResolveIntertwinedRace();
    const Ref<CustomLevelData> authoredLevel = content.GetCupMappedLevelData();
    if (FeatureManager::Configuration().LevelMechanics) {
        if (authoredLevel)
            LevelMechanicsManager::Instance()->ForceMechanic(LevelMechanicType(authoredLevel->Mechanics));
        // The scope covers Initialize, so that its draws come from the level's seed. An authored
        // level has forced its mechanic before that.
        const LevelRandom::Scope scope;
        LevelMechanicsManager::Instance()->Initialize();
    }
    braids.PlanLanes();

    currentPatternIndex = currentPatternSpawnedAmount = 0;
    // Scene, patterns and counters have to be set before this line, since the routine lays the
    // track from them.
    _generateCoroutine =
        StartRoutine(authoredLevel ? authored.GenerateCustomLevelAsync(authoredLevel) : GenerateNormalLevelAsync());
    if (powerUps) {
        powerUps->ResetPowerups();
        powerUps->canSpawnPowerup = true;
    }
    spawns.PrewarmRaceSpawnPools();
}

void SceneManager::DeleteTubes() {
    // Raised before anything is taken down, so that work begun for the old track finds its number
    // out of date from here on.
    ++_levelContentGeneration;
    skyRoutes.ClearSkyRoutes();
    startingTube = finishTube = nullptr;
    content.Clear();
    CustomLevelRuntimeOptimizer::Deactivate();
    TubeSegmentVisibilityLod::Deactivate();
    lanes.Clear();
    if (const Ref<TrackDressing> dressing = GetComponent<TrackDressing>()) dressing->Undress();
    _earlyMenuSignalled = false;
    // The list is emptied before the first tube is recycled, so nobody who asks for Tubes
    // meanwhile gets one that is already back in its pool.
    for (const Tube& tube : std::exchange(tubes, {})) RecycleTube(tube);
    braids.DeleteBraidTubes();
    authored.ReleaseBakedLevel();
    // Tubes that hang under this object but stood in none of the lists are caught here.
    ReleaseStrayTubeMeshesUnderHost();
    content.DestroyDetachedLevelCollectables();
    pathFollowers.clear();
    // Comes after the recycling, so that the pools are cut down with this level's tubes back in
    // them.
    TrimTubePools();
    // Gives the next track the full time to wait for its world.
    _worldLoadHoldStart = -1;
    Assets::UnloadUnused();
}

void SceneManager::Clear() {
    // Stopped first, or the routine could go on adding tubes to a track that has been deleted.
    _generateCoroutine.Stop();
    isTrackComplete = false;
    // The routine sets this flag while it runs. It is reset by hand in case the routine was
    // stopped halfway.
    _suppressSpawnRecurse = false;
    DeleteTubes();
    spawnedSceneLength = 0;
    if (FeatureManager::Configuration().LevelMechanics) LevelMechanicsManager::Instance()->Clear();
    PrepareForMainMenuReuse();
}

void SceneManager::PrepareForMainMenuReuse() {
    spawns.StopSpawningPowerUps();
    spawns.StopSpawningGem();
    StopFollowers();
    spawns.CleanBoosters();
    if (const Ref<PowerUpsManager> powerUps = PowerUpsManager::Registered()) powerUps->CleanPowerUps();
}

void SceneManager::OnRaceStart(int) { spawns.StartBoosters(); }

void SceneManager::AddFollower(Ref<PathFollower> follower) {
    // A follower that is added twice is kept once, so StopFollowers stops it once.
    if (std::find(pathFollowers.begin(), pathFollowers.end(), follower) == pathFollowers.end())
        pathFollowers.push_back(follower);
}
void SceneManager::RemoveFollower(Ref<PathFollower> follower) { std::erase(pathFollowers, follower); }
void SceneManager::StopFollowers() {
    // Goes through a copy, because a follower that takes itself off the list when it stops would
    // upset a loop over the list itself.
    for (const Ref<PathFollower>& follower : std::vector(pathFollowers))
        if (follower) follower->StopFollow();
}

// A lane whose tubes equal the main track's is left out, otherwise the main track would be listed
// twice. The result is a copy, so changing it leaves the track alone.
TubeList SceneManager::AllSlides() {
    TubeList all = tubes;
    all.insert(all.end(), braids.SideTubes().begin(), braids.SideTubes().end());
    for (int i = 0; i < LaneCount(); ++i)
        if (const TubeList& lane = *GetLaneSequence(i); lane != tubes) all.insert(all.end(), lane.begin(), lane.end());
    return all;
}

int SceneManager::LaneSignedRank(int laneIndex) {
    if (laneIndex <= 0) return 0;
    // Odd lanes go to one side and even ones to the other: lane 3 gives (3 + 1) / 2 = 2, lane 4
    // gives -4 / 2 = -2.
    return laneIndex % 2 == 1 ? (laneIndex + 1) / 2 : -laneIndex / 2;
}

Ref<LevelElementsRepository> SceneManager::PatternRepository() const {
    return _levelGenerationRepository ? _levelGenerationRepository : _elementsRepository;
}

bool SceneManager::DownwardOnly() {
    const FeatureConfiguration& features = FeatureManager::Configuration();
    return features.LevelGeneration && features.LevelGeneration.Config().downwardOnlyEnabled;
}

// Needs the feature, its pattern switch and a repository that is not empty. If one is missing, the
// track is laid without patterns, and prefab uses are not counted either.
bool SceneManager::UsesPatternGeneration() const {
    const auto& generation = FeatureManager::Configuration().LevelGeneration;
    const Ref<LevelElementsRepository> repository = PatternRepository();
    return generation && generation.Config().patternsEnabled && repository && repository->Count() > 0;
}

// Tubes and their pools.

SceneManager::Tube SceneManager::PopPooledTube(const Template& prefab) {
    CountPrefabUse(prefab);
    const Ref<SceneObject> object = GameObjectPool::GetOrCreatePool(prefab, TUBE_POOL_PREWARM)->Pop({}, {}, &Owner());
    const Tube tube = object->GetComponent<TubeSceneController>();
    // A pooled tube still carries the state of its last use. This and the next three calls renew
    // its setup, coins, off-screen entry and kill zone before it is handed out.
    tube->Initialize(tube->GetConfiguredTubeType(), true);
    RenewBakedCoins(*object, *prefab);
    SetOffScreenEntryActive(tube, true);
    SetFinishKillZoneActive(tube, false);  // it may have been an earlier track's finish
    return tube;
}

void SceneManager::RecycleTube(const Tube& tube) {
    if (!tube) return;
    tube->PrepareForPoolReturn();
    // Has to come before the return, which may destroy the object. A tube that waits in the pool
    // then holds no meshes built for the old track.
    RuntimeMeshCleanup::ReleaseTubeMeshes(&tube->Owner());
    GameObjectPool::ReturnOrDestroy(&tube->Owner());
}

void SceneManager::ReleaseStrayTubeMeshesUnderHost() {
    // Runs backwards, because a returned tube may leave this parent, and the children before it
    // keep their index. A child that is no tube gives a null reference, which RecycleTube ignores.
    for (int i = Owner().ChildCount(); i-- > 0;) RecycleTube(Owner().Child(i)->GetComponent<TubeSceneController>());
}

void SceneManager::CountPrefabUse(const Template& prefab) {
    if (!UsesPatternGeneration()) return;
    // A prefab's first use creates its entry with a count of 0, so the count is 1 after it.
    auto& [used, count] = _levelPrefabUse[prefab.GetKey()];
    used = prefab;
    ++count;
}

// Pools shrink to what the last level needed, and a little more.
void SceneManager::TrimTubePools() {
    // The counts are taken away as they are used, so the next level starts from zero. A prefab
    // used 7 times has its pool trimmed to 11. Without pattern generation there are no counts, and
    // no pool is trimmed.
    for (const auto& [key, use] : std::exchange(_levelPrefabUse, {}))
        if (const GameObjectPool::Pool pool = GameObjectPool::GetPoolOfPrefab(use.first))
            pool->Trim(use.second + PoolTrimMargin);
}

void SceneManager::PrewarmTubePrefab(const Template& prefab) {
    // The pool itself is not needed yet: asking for it is enough to have it made and filled.
    if (prefab) GameObjectPool::GetOrCreatePool(prefab, TUBE_POOL_PREWARM);
}

void SceneManager::PrewarmRuntimeTubePools() {
    PrewarmTubePrefab(m_FirstTubeObject);
    PrewarmTubePrefab(m_FinishTubeObject);
    braids.PrewarmBraidPrefabs();
    for (const Template& prefab : m_TubeObjects) PrewarmTubePrefab(prefab);
    for (const Template& prefab : tubeObjects) PrewarmTubePrefab(prefab);
}

SceneManager::Tube SceneManager::SpawnLevelElement(std::string_view id) {
    // Looks in the repository of authored levels, even when pattern generation has one of its own.
    if (const Template prefab = CustomLevelElements::Resolve(_elementsRepository, id)) return PopPooledTube(prefab);
    Log::Error("Level element '{0}' could not be resolved in the elements repository; skipping it.",
               id.empty() ? "<null>" : id);
    return nullptr;
}

void SceneManager::ApplySegmentMetadata(const Tube& tube, const std::string& elementId, int orderIndex) {
    if (!tube) return;
    tube->SegmentElementId = elementId;
    tube->SegmentOrderIndex = orderIndex;
}

void SceneManager::SetOffScreenEntryActive(const Tube& tube, bool active) {
    // No tube, or a tube without such an entry, is passed over quietly.
    const Ref<SceneObject> entry = tube ? tube->Owner().Find(OffScreenEntryName) : nullptr;
    if (entry) entry->SetActive(active);
}

void SceneManager::SetFinishKillZoneActive(const Tube& tube, bool active) {
    // Looks at direct children alone, and unlike the off-screen entry it needs a tube that exists.
    for (SceneObject* const child : tube->Owner().Children())
        if (child->HasTag(KillZoneTag)) child->SetActive(active);
}

void SceneManager::ApplyCutTubeMechanic(TubeSceneController& tube) {
    const Ref<CutTubeLevelMechanic> cut =
        LevelMechanicsManager::Instance()->GetMechanic<CutTubeLevelMechanic>(LevelMechanicType::CutTube);
    if (!cut || tube.GetTubeType() == TubeType::Cut) return;  // the mechanic has been here already
    // A tube with both marks gets just the intro cut.
    if (tube.isCutTube) cut->CreateIntroCut(tube);
    else if (tube.isCutTubeEnd) cut->CreateOutroCut(tube);
}

}  // namespace flumeway
