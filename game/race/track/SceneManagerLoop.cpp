// The loop that lays a generated track, tube by tube and spread over frames, and what happens when it is complete.
#include "game/race/track/SceneManager.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/meta/cups/skyline/SkylineCityDirector.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/race/braids/LaneDressing.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/flow/phases/FtueLevelAnalyticsTracker.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/TrackDressing.h"
#include "game/race/track/TubeSceneController.h"
#include "game/race/track/TubeSegmentVisibilityLod.h"
#include "game/sdk/TolvexBrume.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr int TubesPerFrame = 4;                                          // where each costs next to nothing to choose
constexpr double GenerationBudgetRaceMs = 2, GenerationBudgetMenuMs = 4;  // of a frame, else
constexpr int StrandsPerFrame = 2;
constexpr int EarlyMenuSegments = 5;
constexpr double WorldLoadHoldMaxSeconds = 20;

// Null when no world manager is registered or it has no environment yet, so callers test it before
// use.
Ref<WorldEnvironment> World() {
    const Ref<WorldManager> worlds = WorldManager::Registered();
    return worlds ? worlds->environment : nullptr;
}

}  // namespace

bool SceneManager::GenerationBudgetSpent(double frameStart) {
    // Seconds become milliseconds here. With 3 ms gone, the frame is full during a race (2 ms) but
    // not yet in the menu (4 ms).
    return (Time::RealNow() - frameStart) * 1000 >=
           (GameManager::GameStarted() ? GenerationBudgetRaceMs : GenerationBudgetMenuMs);
}

// The lanes that a step has found took its frame; their meshes take the next few.
Routine SceneManager::BuildWaitingMeshes() {
    while (braids.HasWaitingMeshes()) {
        // Waits before it builds, so no mesh is built in the frame that found the lanes. Five
        // waiting meshes take three frames: 2, 2 and 1.
        co_await NextFrame();
        for (int i = 0; i < StrandsPerFrame && braids.HasWaitingMeshes(); ++i) braids.BuildWaitingMesh();
    }
}

Routine SceneManager::GenerateNormalLevelAsync() {
    // Holds the flag up as long as the routine's body lives, across all its waits, and lowers it
    // on every way out.
    struct Suppress {
        bool& flag;
        explicit Suppress(bool& flag) : flag(flag) { flag = true; }
        ~Suppress() { flag = false; }
    };
    double frameStart = Time::RealNow();
    CurrentCustomLevelId.clear();
    FtueLevelAnalyticsTracker::OnCustomLevelCleared();
    ForcedPlayerPosition = 0;
    PlayerStartOffset = {};
    PrewarmRuntimeTubePools();
    // The loop below ends when finishTube differs from this one, which FinishTubeLoaded brings
    // about from inside SpawnTube.
    const Tube previousFinishTube = finishTube;
    const Suppress suppress(_suppressSpawnRecurse);
    {
        // Closed before the loop starts, so the scope is never held across a wait, where other
        // code could draw from it.
        const LevelRandom::Scope scope;
        if (startingTube) FirstTubeLoaded(startingTube);
        else GenerateTube(m_FirstTubeObject);
    }
    for (int spawned = 1; finishTube == previousFinishTube;) {
        // While the world is waited for, no tube is laid: the frame is given up and the question
        // is asked again in the next one.
        bool isFrameFull = ShouldHoldGenerationForWorldLoad();
        if (!isFrameFull) {
            SpawnTube();
            if (finishTube != previousFinishTube) break;
            // Pattern steps are costly, so time decides. Otherwise the count does: steps 4, 8 and
            // 12 each end their frame.
            isFrameFull = UsesPatternGeneration() ? GenerationBudgetSpent(frameStart) : spawned % TubesPerFrame == 0;
            ++spawned;
        }
        if (braids.HasWaitingMeshes()) {
            co_await BuildWaitingMeshes();
            // The last meshes were built in the current frame, so it counts as full. The wait that
            // follows also renews frameStart, which is stale by now.
            isFrameFull = true;
        }
        if (!isFrameFull) continue;
        co_await NextFrame();
        frameStart = Time::RealNow();
    }
}

void SceneManager::FirstTubeLoaded(const Tube& tube) {
    // Joined to the list first, because the mechanics are given both the tube and the list it
    // stands in. The middle and finish tubes do the same.
    AppendTube(tube);
    if (FeatureManager::Configuration().LevelMechanics)
        LevelMechanicsManager::Instance()->Process(LevelMechanicProcessingType::PreProcess, tube, tubes);
    tube->SetPosition(0, nullptr);
    startingTube = tube;
    // Without the routine's flag each tube would place the next one from here, nesting one call
    // deeper per tube and never yielding a frame.
    if (!_suppressSpawnRecurse) SpawnTube();
}

void SceneManager::MiddleTubeLoaded(const Tube& tube) {
    AppendTube(tube);
    if (FeatureManager::Configuration().LevelMechanics)
        LevelMechanicsManager::Instance()->Process(LevelMechanicProcessingType::Default, tube, tubes);
    // The jump is applied before the tube is positioned, and the braids hear of the tube once it
    // is in its place.
    braids.ApplyDownhillJump(*tube);
    PositionLastTube();
    braids.MiddleTubeJoined();
    if (!_suppressSpawnRecurse) SpawnTube();
}

void SceneManager::FinishTubeLoaded(const Tube& tube) {
    AppendTube(tube);
    if (FeatureManager::Configuration().LevelMechanics)
        LevelMechanicsManager::Instance()->Process(LevelMechanicProcessingType::PostProcess, tube, tubes);
    PositionLastTube();
    // PopPooledTube switched the zone off, so the finish tube needs it switched on again.
    SetFinishKillZoneActive(tube, true);
    // Set before the two calls below, which work with the finished track. It also tells the
    // routine to stop.
    finishTube = tube;
    AlignFinishTubeWithStart();
    AllTubesLoaded();
}

void SceneManager::AlignFinishTubeWithStart() {
    const auto& generation = FeatureManager::Configuration().LevelGeneration;
    if (generation || !generation.Config().poolForwardEnabled || !startingTube || !finishTube) return;
    const SceneObject& start = startingTube->Owner();
    const Vector3 place{start.Position().x, finishTube->Owner().Position().y, start.Position().z};
    finishTube->SetWorldPose(place, Quaternion::Euler(0, start.Euler().y, 0));
    if (const Ref<WorldEnvironment> world = World()) world->UpdateFinishPosition();
}

void SceneManager::AllTubesLoaded() {
    braids.FinishBraidTrack();
    TolvexBrume::SetCrashReportingCustomData(KEY_LEVEL_GENERATE, Format("done:{0}", tubes.size()));
    lanes.RegisterProceduralReferenceLane();
    lanes.BuildRacingLanes();
    // While racing lanes are still growing, the visibility switching, the dressing and, further
    // down, the content of the extra lanes are left out here.
    if (!lanes.IsBuilding()) AllLanesLoaded();
    // Set ahead of the calls below, so whoever they reach already finds the track complete.
    isTrackComplete = true;

    if (const Ref<WorldEnvironment> world = World()) world->HideIslandPropsOnTrack();
    SkylineCityDirector::OnTrackComplete(*this);
    // After an early signal the game manager has had its AllTubesAreLoaded, so it is not told
    // twice. The finish and the racers' lanes are brought up to date instead, as they were not
    // final then.
    if (_earlyMenuSignalled) {
        if (const Ref<WorldEnvironment> world = World()) world->UpdateFinishPosition();
        GameManager::Instance()->ReassignRacerLanes();
    } else {
        GameManager::Instance()->AllTubesAreLoaded();
    }
    content.PlaceObstacles();
    if (!lanes.IsBuilding()) lanes.SpawnExtraLaneContent();
    braids.CompleteBraidSections();
    if (const Ref<LaneDressing> dressing = GetComponent<LaneDressing>()) dressing->Dress(braids);
    // Raised last, when obstacles, braid sections and lane dressing have had their turn, so
    // listeners can count on them.
    EventBus::OnLevelGenerated.Raise();
}

// The main track is complete, and so are the racing lanes beside it.
void SceneManager::AllLanesLoaded() {
    ActivateLevelGenerationVisibilityLod();
    if (const Ref<TrackDressing> dressing = GetComponent<TrackDressing>()) dressing->DressSlides();
}

// While patterns are laid, the world may load.

void SceneManager::SignalEarlyMenuIfReady() {
    // The sixth tube is the first to get past this, and the flag keeps the signal to one per
    // track.
    if (_earlyMenuSignalled || int(tubes.size()) <= EarlyMenuSegments) return;
    _earlyMenuSignalled = true;
    GameManager::Instance()->AllTubesAreLoaded();
}

bool SceneManager::ShouldHoldGenerationForWorldLoad() {
    if (!_earlyMenuSignalled || LevelManager::Instance()->IsLoaded()) return false;
    // The clock starts at the first held frame and is not restarted for the same track. After 20
    // seconds building goes on even if the world is still not loaded.
    if (_worldLoadHoldStart < 0) _worldLoadHoldStart = Time::RealNow();
    return Time::RealNow() - _worldLoadHoldStart < WorldLoadHoldMaxSeconds;
}

void SceneManager::ActivateLevelGenerationVisibilityLod() {
    if (!UsesPatternGeneration()) return;
    TubeSegmentVisibilityLod::Tubes all;
    // Where racing lanes exist, their sequences are what gets switched. The plain list of tubes is
    // used when there are none.
    for (int i = 0; i < LaneCount(); ++i) all.insert(all.end(), GetLaneSequence(i)->begin(), GetLaneSequence(i)->end());
    if (LaneCount() == 0) all.assign(tubes.begin(), tubes.end());
    TubeSegmentVisibilityLod::Activate(all, true);
}

}  // namespace flumeway
