#include "game/race/track/SceneManager.h"

#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/GameObjectPool.h"
#include "game/meta/cups/CupManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/LevelMechanics.h"
#include "game/race/flow/RaceManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/RuntimeMeshCleanup.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(SceneManager, m_FirstTubeObject, m_FinishTubeObject, m_TubeObjects, tubeObjects, FirstLevelScene, SecondLevelScene,
       LevelPatterns, AccelerationCurve, MaxAcceleration, AccelerationDuration)

namespace {

constexpr int TUBE_POOL_PREWARM = 2;
constexpr std::string_view OffScreenEntryName = "OutOfScreen";

}  // namespace

void SceneManager::OnCreate() {
    SingletonMB::OnCreate();
    levelSetting = {AccelerationCurve, MaxAcceleration, AccelerationDuration};
}

void SceneManager::OnEnable() {}
void SceneManager::OnDisable() { skyRoutes.RemoveSkyRouteEventHooks(); }

void SceneManager::Generate() {
    isTrackComplete = false;
    spawnedSceneLength = 0;
    currentPatternIndex = 0;
    if (!tubes.empty()) DeleteTubes();
    skyRoutes.EnsureSkyRoutePlanningHooks();
    skyRoutes.EnsureSkyRouteRaceDeliverySubscription();

    int raceIndex = RaceManager::Instance()->raceNumber;
    if (const Ref<CupManager> cups = CupManager::Instance(); cups && !LevelManager::Instance()->IsSlingshotMode())
        raceIndex = DownhillBraidRaces::GenerationRaceNumber(cups->GetCurrentRaceNumber()) - 1;
    const bool isRecorded = !FeatureManager::Configuration().LevelGeneration && !DownhillBraidRaces::HasCurrent() && raceIndex <= 1;
    generateNewScene = !isRecorded;
    if (isRecorded) {
        currentScene = raceIndex == 0 ? FirstLevelScene : SecondLevelScene;
    } else {
        currentScene.clear();
        if (RaceManager::Instance()->GenerateNewScene) EventBus::OnSceneLoad.Raise();
    }
    currentLevelPatterns = LevelPatterns;

    braids.ResolveIntertwinedRace();
    if (FeatureManager::Configuration().LevelMechanics) {
        const LevelRandom::Scope scope;
        LevelMechanicsManager::Instance()->Initialize();
    }
    if (braids.PlanDownhillBraids()) braids.NoteDownhillRaceForIntertwined();
    else braids.PlanBraidSection();

    currentPatternIndex = currentPatternSpawnedAmount = 0;
    generateCoroutine = StartRoutine(GenerateNormalLevelAsync());
}

void SceneManager::DeleteTubes() {
    skyRoutes.ClearSkyRoutes();
    startingTube = finishTube = nullptr;
    for (const Tube& tube : std::exchange(tubes, {})) RecycleTube(tube);
    braids.DeleteBraidTubes();
    for (int i = Owner().ChildCount(); i-- > 0;) RecycleTube(Owner().Child(i)->GetComponent<TubeSceneController>());
    pathFollowers.clear();
    Assets::UnloadUnused();
}

void SceneManager::Clear() {
    generateCoroutine.Stop();
    isTrackComplete = false;
    suppressSpawnRecurse = false;
    DeleteTubes();
    if (FeatureManager::Configuration().LevelMechanics) LevelMechanicsManager::Instance()->Clear();
    PrepareForMainMenuReuse();
}

void SceneManager::PrepareForMainMenuReuse() { StopFollowers(); }

void SceneManager::OnRaceStart(int) {}

void SceneManager::AddFollower(Ref<PathFollower> follower) {
    if (std::find(pathFollowers.begin(), pathFollowers.end(), follower) == pathFollowers.end()) pathFollowers.push_back(follower);
}
void SceneManager::RemoveFollower(Ref<PathFollower> follower) { std::erase(pathFollowers, follower); }
void SceneManager::StopFollowers() { NOT_BUILT_YET(); }

// Tubes and their pools.

SceneManager::Tube SceneManager::PopPooledTube(const Template& prefab) {
    const Ref<SceneObject> object = GameObjectPool::GetOrCreatePool(prefab, TUBE_POOL_PREWARM)->Pop({}, {}, &Owner());
    const Tube tube = object->GetComponent<TubeSceneController>();
    tube->Initialize(tube->GetConfiguredTubeType(), true);
    SetOffScreenEntryActive(tube, true);
    return tube;
}

void SceneManager::RecycleTube(const Tube& tube) {
    if (!tube) return;
    tube->PrepareForPoolReturn();
    RuntimeMeshCleanup::ReleaseTubeMeshes(&tube->Owner());
    GameObjectPool::ReturnOrDestroy(&tube->Owner());
}

void SceneManager::PrewarmTubePrefab(const Template& prefab) {
    if (prefab) GameObjectPool::GetOrCreatePool(prefab, TUBE_POOL_PREWARM);
}

void SceneManager::PrewarmRuntimeTubePools() {
    PrewarmTubePrefab(m_FirstTubeObject);
    PrewarmTubePrefab(m_FinishTubeObject);
    braids.PrewarmBraidPrefabs();
    for (const Template& prefab : m_TubeObjects) PrewarmTubePrefab(prefab);
    for (const Template& prefab : tubeObjects) PrewarmTubePrefab(prefab);
}

void SceneManager::SetOffScreenEntryActive(const Tube& tube, bool active) {
    const Ref<SceneObject> entry = tube ? tube->Owner().Find(OffScreenEntryName) : nullptr;
    if (entry) entry->SetActive(active);
}

}  // namespace flumeway
