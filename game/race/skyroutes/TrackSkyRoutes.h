// Flight routes of the race's track: planned in the background once the track and its pool stand, filled with pickups
// when the race really starts, and thrown away with the track. Another attempt on the same track flies the same
// routes.
//
// Whatever drops a plan raises its version: a plan that arrives under an old one counts for nothing.
#pragma once

#include "engine/async/Task.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace engine {
class SceneObject;
}

namespace flumeway {

class FlyingRouteAnalytics;
class SceneManager;
class SkyAirMagnet;
class SkyRouteProgressTracker;
struct FlyingCollectiblesRemoteConfig;

class TrackSkyRoutes {
public:
    explicit TrackSkyRoutes(SceneManager& track) : track(track) {}

    void EnsureSkyRoutePlanningHooks();
    void EnsureSkyRouteRaceDeliverySubscription();
    void RemoveSkyRouteEventHooks();
    void TryReplanSkyRoutesBeforeSpawn();  // when lanes, the level or the finish have changed
    void ClearSkyRoutes();                 // at the start of every deletion of the track

    uint32_t SkyRouteSeed() const { return _skyRouteSeed; }
    std::shared_ptr<const SkyRoutePlan> Plan() const { return planning._skyRoutePlan; }  // none before it is made

private:
    using SharedPlan = std::shared_ptr<SkyRoutePlan>;
    using Track = engine::Ref<SceneManager>;

    // Events.
    void RemoveSkyRouteRaceDeliverySubscription();
    void OnSkyRouteFinishEnvironmentAdded(bool isStartEnvironment);
    void OnSkyRouteRaceEnded();
    void OnSkyRouteRestartLevel();
    void OnSkyRouteCountdown();
    void OnSkyRouteGo();

    // Planning.
    void TryPlanSkyRoutes();
    bool IsSkyRoutePlanningReady() const;
    static engine::Task<> PlanSkyRoutesAsync(Track track, int version, engine::CancelToken);
    static engine::Task<SharedPlan> RunSkyRoutePlanner(Track track, engine::CancelToken);  // none without the rules
    static SkyRoutePlanSettings CreatePlanSettings(const FlyingCollectiblesRemoteConfig& record);
    void ApplySkyRoutePlan(SharedPlan plan);
    void ResetSkyRoutePlanState();

    // An attempt at the race.
    void EnsureSkyRouteRuntimeReady();
    void PrepareSkyRoutesForSpawnAttempt();
    void TryDeliverSkyRoutesForRace();
    void EnsureSkyRouteAnalytics();
    void EnsureSkyRoutesSpawned();
    void StopSkyRouteRuntime();
    void RemoveAirMagnetIfPresent();

    SceneManager& track;
    uint32_t _skyRouteSeed = 0;
    int _skyRoutePlanVersion = 0;
    struct Planning {                    // of this track
        bool _skyRoutesPlanned = false;  // or being planned
        bool _skyRoutePlanInFlight = false;
        SharedPlan _skyRoutePlan;
        engine::Ref<engine::SceneObject> _skyContainer;  // of all that hangs along the routes; none without any
    } planning;
    struct Attempt {
        bool _skyRouteCountdownFinished = false;
        bool _skyRoutesSpawned = false;
        std::optional<engine::CancelSource> _skyRoutesCts;
        std::shared_ptr<SkyRouteProgressTracker> _skyTracker;
        std::shared_ptr<FlyingRouteAnalytics> _skyRouteAnalytics;
    } attempt;
    engine::Ref<SkyAirMagnet> _skyAirMagnet;
    bool _skyRoutePlanningHooksSubscribed = false, _skyRouteDeliverySubscribed = false;
};

}  // namespace flumeway
