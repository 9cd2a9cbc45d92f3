#include "game/race/skyroutes/TrackSkyRoutes.h"

#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/FlyingCollectiblesGate.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/skyroutes/FlightArcParamsFactory.h"
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/FlyingRouteSeed.h"
#include "game/race/skyroutes/SceneManagerSkyRouteLevelView.h"
#include "game/race/skyroutes/SkyAirItemsProvider.h"
#include "game/race/skyroutes/SkyAirMagnet.h"
#include "game/race/skyroutes/SkyRouteSpawner.h"
#include "game/race/skyroutes/SkyRouteTerrainCheck.h"
#include "game/race/skyroutes/planning/SkyRoutePlanner.h"
#include "game/race/track/CollectableSpawnManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/SceneManager.h"
#include "game/sdk/TolvexBrume.h"

#include <stdexcept>

namespace flumeway {

using namespace engine;

namespace {

constexpr float SKY_TICK_SECONDS = 0.25f, SKY_SPAWN_BUDGET_MILLISECONDS = 2;

// Asks anew whether this race has routes, and then begins to load their rules.
bool OpenGate() {
    FlyingCollectiblesGate::CacheForRace();
    return FlyingCollectiblesGate::IsActiveThisRace();
}

const FlyingCollectiblesRemoteConfig& Record() { return FeatureManager::Configuration().FlyingCollectibles.Config(); }

// All that the planner needs on its thread.
struct PlanningJob {
    Ref<FlyingRouteRules> owner;
    const FlyingRouteRules& rules;
    const SceneManagerSkyRouteLevelView view;
    const FlightArcParams arcParams;
    const SkyRoutePlanSettings settings;
    const uint32_t seed;

    std::shared_ptr<SkyRoutePlan> Run() const {
        SystemRouteRandom random(seed);
        return std::make_shared<SkyRoutePlan>(SkyRoutePlanner(view, random, rules, arcParams, settings, seed).Plan());
    }
};

void ReportIncompleteSkyRouteSpawns(const SkyRoutePlan& plan, const std::vector<int>& counts) {
    for (size_t i = 0; i < plan.routes.size(); ++i) {
        const int spawned = i < counts.size() ? counts[i] : 0, planned = int(plan.routes[i]->items.size());
        if (spawned < planned)
            TolvexBrume::LogException(std::logic_error(Format(
                "Sky route {0}: spawned {1}/{2} collectibles (level {3}).", i, spawned, planned, plan.levelSeed)));
    }
}

Task<> SpawnSkyRoutesAsync(SkyRouteSpawner::Job job, CancelToken token) {
    const Task<Ref<FlyingRouteRules>> loading = FlyingRouteRules::LoadAsync();
    const Ref<FlyingRouteRules> rules = co_await loading;
    if (!rules) co_return;
    const Task<std::vector<int>> spawning = SkyRouteSpawner::SpawnAsync(rules, job, token);
    const std::vector<int> counts = co_await spawning;
    ReportIncompleteSkyRouteSpawns(*job.plan, counts);
}

Task<> RunSkyRouteTickLoop(std::shared_ptr<SkyRouteProgressTracker> tracker, CancelToken) {
    while (tracker->HasOpenRoutes()) {
        co_await Seconds(SKY_TICK_SECONDS);
        const Ref<CharController> rider = PlayerController::Rider();
        if (rider && GameManager::GameStarted())
            tracker->Tick(rider->GetCharacterStatus() != CharacterStatus::OnTube, rider->GetCurrentPosition());
    }
}

}  // namespace

// Events.

void TrackSkyRoutes::EnsureSkyRoutePlanningHooks() {
    if (std::exchange(_skyRoutePlanningHooksSubscribed, true)) return;
    EventBus::EnvironmentAdded.Add(this, &TrackSkyRoutes::OnSkyRouteFinishEnvironmentAdded);
    EventBus::OnLevelGenerated.Add(this, &TrackSkyRoutes::TryReplanSkyRoutesBeforeSpawn);
    EventBus::OnGameCompleted.Add(this, &TrackSkyRoutes::OnSkyRouteRaceEnded);
    EventBus::OnRestartLevel.Add(this, &TrackSkyRoutes::OnSkyRouteRestartLevel);
    EventBus::OnEnvironmentLoad.Add(this, &TrackSkyRoutes::TryDeliverSkyRoutesForRace);
}

void TrackSkyRoutes::EnsureSkyRouteRaceDeliverySubscription() {
    if (std::exchange(_skyRouteDeliverySubscribed, true)) return;
    EventBus::OnCountDownStart.Add(this, &TrackSkyRoutes::OnSkyRouteCountdown);
    EventBus::OnCountDownFinish.Add(this, &TrackSkyRoutes::OnSkyRouteGo);
    EventBus::OnRaceStart.Add(this, &TrackSkyRoutes::OnSkyRouteGo);
}

void TrackSkyRoutes::RemoveSkyRouteRaceDeliverySubscription() {
    _skyRouteDeliverySubscribed = false;
    EventBus::OnCountDownStart.Remove(this, &TrackSkyRoutes::OnSkyRouteCountdown);
    EventBus::OnCountDownFinish.Remove(this, &TrackSkyRoutes::OnSkyRouteGo);
    EventBus::OnRaceStart.Remove(this, &TrackSkyRoutes::OnSkyRouteGo);
}

void TrackSkyRoutes::RemoveSkyRouteEventHooks() {
    RemoveSkyRouteRaceDeliverySubscription();
    _skyRoutePlanningHooksSubscribed = false;
    EventBus::EnvironmentAdded.Remove(this, &TrackSkyRoutes::OnSkyRouteFinishEnvironmentAdded);
    EventBus::OnLevelGenerated.Remove(this, &TrackSkyRoutes::TryReplanSkyRoutesBeforeSpawn);
    EventBus::OnGameCompleted.Remove(this, &TrackSkyRoutes::OnSkyRouteRaceEnded);
    EventBus::OnRestartLevel.Remove(this, &TrackSkyRoutes::OnSkyRouteRestartLevel);
    EventBus::OnEnvironmentLoad.Remove(this, &TrackSkyRoutes::TryDeliverSkyRoutesForRace);
}

void TrackSkyRoutes::OnSkyRouteFinishEnvironmentAdded(bool isStartEnvironment) {
    if (!isStartEnvironment) TryReplanSkyRoutesBeforeSpawn();
}

void TrackSkyRoutes::OnSkyRouteRaceEnded() {
    attempt._skyRouteCountdownFinished = false;
    StopSkyRouteRuntime();
}

void TrackSkyRoutes::OnSkyRouteRestartLevel() {
    attempt._skyRoutesSpawned = attempt._skyRouteCountdownFinished = false;
}

void TrackSkyRoutes::OnSkyRouteCountdown() {
    if (!OpenGate()) return;
    EnsureSkyRouteRuntimeReady();
    PrepareSkyRoutesForSpawnAttempt();
}

void TrackSkyRoutes::OnSkyRouteGo() {
    attempt._skyRouteCountdownFinished = true;
    TryDeliverSkyRoutesForRace();
}

// Planning.

void TrackSkyRoutes::TryReplanSkyRoutesBeforeSpawn() {
    if (!OpenGate()) return RemoveAirMagnetIfPresent();
    if (attempt._skyRoutesSpawned || track.IsBuildingLanes()) return;
    if (planning._skyRoutesPlanned) ResetSkyRoutePlanState();
    TryPlanSkyRoutes();
}

void TrackSkyRoutes::TryPlanSkyRoutes() {
    if (!OpenGate()) return RemoveAirMagnetIfPresent();
    if (planning._skyRoutesPlanned || track.IsBuildingLanes() || !IsSkyRoutePlanningReady()) return;
    planning._skyRoutesPlanned = planning._skyRoutePlanInFlight = true;
    PlanSkyRoutesAsync(&track, ++_skyRoutePlanVersion, CancelToken::LifeOf(track));
}

// Routes into the pool need it to stand.
bool TrackSkyRoutes::IsSkyRoutePlanningReady() const {
    if (track.LaneCount() < 1 && track.Tubes().empty()) return false;
    const Ref<FlyingRouteRules> rules = FlyingRouteRules::Current();
    if (!rules) {
        FlyingRouteRules::StartLoad();
        return false;
    }
    const Ref<PoolController> pool = GameManager::Instance()->poolController;
    return !rules->poolRule.enabled || (pool && pool->PoolWater);
}

Task<> TrackSkyRoutes::PlanSkyRoutesAsync(Ref<SceneManager> track, int version, CancelToken token) {
    SharedPlan plan;
    bool hasFailed = false;
    try {
        const Task<SharedPlan> planning = RunSkyRoutePlanner(track, token);
        plan = co_await planning;
    } catch (const Cancelled&) { throw; } catch (...) {
        hasFailed = true;  // the same track is not tried again before the next countdown
        TolvexBrume::LogException(std::current_exception());
    }
    TrackSkyRoutes& routes = track->SkyRoutes();
    if (routes._skyRoutePlanVersion != version) co_return;
    routes.planning._skyRoutePlanInFlight = false;
    if (plan) routes.ApplySkyRoutePlan(plan);
    else if (!hasFailed) routes.planning._skyRoutesPlanned = false;
}

Task<TrackSkyRoutes::SharedPlan> TrackSkyRoutes::RunSkyRoutePlanner(Ref<SceneManager> track, CancelToken) {
    const FlyingCollectiblesRemoteConfig record = Record();
    const Task<Ref<FlyingRouteRules>> loading = FlyingRouteRules::LoadAsync();
    const Ref<FlyingRouteRules> rules = co_await loading;
    if (!rules) co_return nullptr;
    const Task<SkyRoutePlanSettings> capture =
        SkyAirItemsCapture::CaptureAsync(CreatePlanSettings(record), record, rules);
    SkyRoutePlanSettings settings = co_await capture;
    settings.blockPowerUps = !PowerUpsManager::Registered() || !track->CanSpawnPowerUps();

    const uint32_t seed = track->SkyRoutes()._skyRouteSeed = FlyingRouteSeed::ForRace(LevelRandom::Seed());
    const std::shared_ptr<const PlanningJob> job(
        new PlanningJob{rules, *rules, SceneManagerSkyRouteLevelView(*track, *rules),
                        FlightArcParamsFactory::CreateFromRuntime(*rules), settings, seed});
    const Task<SharedPlan> planning = OnWorker([job] { return job->Run(); });
    const SharedPlan plan = co_await planning;
    SkyRouteTerrainCheck::RemoveBlockedRoutes(*plan, rules->terrainLayers);
    co_return plan;
}

SkyRoutePlanSettings TrackSkyRoutes::CreatePlanSettings(const FlyingCollectiblesRemoteConfig& record) {
    constexpr int SKY_FALLBACK_MIN_QUANTITY = 2, SKY_FALLBACK_MAX_QUANTITY = 4;
    const FlyingRoutesDebug& debug = FlyingRoutesDebug::Current();
    const int most = record.GetClampedMaxQuantity();
    SkyRoutePlanSettings settings;
    settings.minQuantity = most < 1 ? SKY_FALLBACK_MIN_QUANTITY : record.GetClampedMinQuantity();
    settings.maxQuantity = most < 1 ? SKY_FALLBACK_MAX_QUANTITY : most;
    settings.coinCap = record.GetCoinCap();
    settings.gemCap = record.GetGemCap();
    settings.shapeRoutesEnabled = record.ShapeRoutesEnabled;
    settings.shapeSize = debug.GetShapeSize(record.GetShapeSize());
    settings.debug = debug;
    return settings;
}

void TrackSkyRoutes::ApplySkyRoutePlan(SharedPlan plan) {
    planning._skyRoutePlan = std::move(plan);
    EnsureSkyRouteRaceDeliverySubscription();
    if (!planning._skyRoutePlan->routes.empty())
        planning._skyContainer = &SceneObject::Create("SkyRoutes", &track.Owner());
    TryDeliverSkyRoutesForRace();
}

void TrackSkyRoutes::ResetSkyRoutePlanState() {
    if (planning._skyContainer) Destroy(planning._skyContainer);
    planning = {};
    ++_skyRoutePlanVersion;
    attempt._skyRouteAnalytics = nullptr;
}

// An attempt at the race.

void TrackSkyRoutes::EnsureSkyRouteRuntimeReady() {
    const bool hasRoutes = planning._skyRoutePlan && !planning._skyRoutePlan->routes.empty() && planning._skyContainer;
    if (planning._skyRoutePlanInFlight || hasRoutes) return;
    if (planning._skyRoutesPlanned) ResetSkyRoutePlanState();
    TryPlanSkyRoutes();
}

void TrackSkyRoutes::PrepareSkyRoutesForSpawnAttempt() {
    StopSkyRouteRuntime();
    attempt = {};
    for (int i = planning._skyContainer ? planning._skyContainer->ChildCount() : 0; i-- > 0;)
        Destroy(planning._skyContainer->Child(i));
}

void TrackSkyRoutes::TryDeliverSkyRoutesForRace() {
    if (!attempt._skyRouteCountdownFinished && !GameManager::GameStarted()) return;
    if (!LevelManager::Instance()->IsLoaded() || !OpenGate() || attempt._skyRoutesSpawned || !planning._skyRoutePlan)
        return;
    EnsureSkyRouteAnalytics();
    EnsureSkyRoutesSpawned();
}

void TrackSkyRoutes::EnsureSkyRouteAnalytics() {
    if (attempt._skyRouteAnalytics) return;
    const std::optional<RaceInCups>& race = RaceInCups::Current();
    attempt._skyRouteAnalytics = std::make_shared<FlyingRouteAnalytics>(
        std::make_unique<TolvexFlyingRouteAnalyticsSink>(), _skyRouteSeed, planning._skyRoutePlan->levelSeed,
        race ? race->cupIndex : 0, planning._skyRoutePlan->laneCount);
    attempt._skyRouteAnalytics->TrackSpawned(*planning._skyRoutePlan);
}

void TrackSkyRoutes::EnsureSkyRoutesSpawned() {
    if (planning._skyRoutePlan->routes.empty() || !planning._skyContainer) return;
    const Ref<FlyingRouteRules> rules = FlyingRouteRules::Current();
    if (!_skyAirMagnet && rules) _skyAirMagnet = SkyAirMagnet::TryCreate(*rules);
    StopSkyRouteRuntime();
    attempt._skyRoutesSpawned = true;
    attempt._skyRoutesCts.emplace().CancelWith(track);
    const CancelToken token = attempt._skyRoutesCts->Token();
    attempt._skyTracker = std::make_shared<SkyRouteProgressTracker>(attempt._skyRouteAnalytics, token);
    SpawnSkyRoutesAsync(
        {planning._skyRoutePlan, planning._skyContainer, attempt._skyTracker, SKY_SPAWN_BUDGET_MILLISECONDS}, token);
    RunSkyRouteTickLoop(attempt._skyTracker, token);
}

// What stands stays, but is no longer followed. A fall that is given up completes no race, and ends its flight here.
void TrackSkyRoutes::StopSkyRouteRuntime() {
    if (attempt._skyTracker) attempt._skyTracker->EndOpenRoutes();
    if (attempt._skyRoutesCts) attempt._skyRoutesCts->Cancel();
    attempt._skyRoutesCts.reset();
    if (attempt._skyTracker) attempt._skyTracker->Clear();
    attempt._skyTracker = nullptr;
}

void TrackSkyRoutes::ClearSkyRoutes() {
    StopSkyRouteRuntime();
    RemoveSkyRouteRaceDeliverySubscription();
    attempt = {};
    ResetSkyRoutePlanState();
}

void TrackSkyRoutes::RemoveAirMagnetIfPresent() {
    if (_skyAirMagnet) _skyAirMagnet->Remove();
    _skyAirMagnet = nullptr;
}

}  // namespace flumeway
