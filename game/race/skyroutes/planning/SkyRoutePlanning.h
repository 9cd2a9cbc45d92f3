// What all who search for flight routes share while a race's plan is made, on the planner's thread.
#pragma once

#include "game/race/skyroutes/planning/FlightArcSimulator.h"
#include "game/race/skyroutes/planning/SkyRouteClearance.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace flumeway {

class FlyingRouteRules;

struct SkyRoutePlanning {
    const std::vector<SkyLane>& lanes;
    const FlyingRouteRules& rules;
    const FlightArcParams& arcParams;
    const SkyRouteClearance& clearance;
    SkyRoutePlan& plan;  // counts what is refused

    struct Place {
        int lane = 0, sample = 0;
    };
    const SkyLaneSample& At(Place place) const { return lanes[size_t(place.lane)][place.sample]; }
    engine::Vector3 LaunchPoint(Place place) const;
    engine::Vector3 JumpVelocity(Place place) const;
    // Without items, score or band.
    std::shared_ptr<SkyRoute> NewRoute(ESkyRouteKind kind, Place launch, Place landing,
                                       const std::vector<engine::Vector3>& arc) const;
    void BuildBand(SkyRoute& route) const;

    static void SortBestFirst(SkyRoutePlan::Routes& routes);
};

}  // namespace flumeway
