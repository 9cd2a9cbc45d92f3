// Flies a planned route: how a rider leaves a slide, and what steers, bounces and speeds it up on the way.
#pragma once

#include "game/race/skyroutes/planning/FlightArcSimulator.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace flumeway {

class FlyingRouteRules;

struct SkyRouteJumpLaunchModel {
    static engine::Vector3 GetLaunchVelocity(engine::Vector3 slideForward, const FlyingRouteRules& rules);
    static engine::Vector3 GetRampLaunchVelocity(engine::Vector3 slideForward, const FlyingRouteRules& rules);
};

struct SkyRouteFlight {
    static engine::Vector3 GetLaunchVelocity(const SkyRoute& route, engine::Vector3 launchForward,
                                             const FlyingRouteRules& rules);
    static engine::Vector3 GetLaunchVelocity(const SkyRoute& route, const FlyingRouteRules& rules);  // its own
    // A simulator at the route's launch, steered as the route is.
    static FlightArcSimulator Launch(const SkyRoute& route, engine::Vector3 launchPoint, engine::Vector3 launchVelocity,
                                     ESkyArcMode mode, const FlightArcParams& params);
    static void ApplySteering(FlightArcSimulator& simulator, const SkyRoute& route);
    static void AfterStep(FlightArcSimulator& simulator, const SkyRoute& route, int step);  // steps begin at 1
    static float GetMaxFlightSeconds(const SkyRoute& route, const FlyingRouteRules& rules);
    static int GetMaxSteps(float seconds, const FlightArcParams& params);

    // Needs the route's neutral arc.
    static std::shared_ptr<const SkyArcBand> BuildBand(const SkyRoute& route, engine::Vector3 launchPoint,
                                                       engine::Vector3 launchVelocity, const FlightArcParams& params);
    static std::vector<engine::Vector3> SimulateEdge(const SkyRoute& route, engine::Vector3 launchPoint,
                                                     engine::Vector3 launchVelocity, int steps, ESkyArcMode mode,
                                                     const FlightArcParams& params);
};

struct SkyRouteNeutralSnap {
    static void SnapItemsToNeutralArc(SkyRoute& route);
};

}  // namespace flumeway
