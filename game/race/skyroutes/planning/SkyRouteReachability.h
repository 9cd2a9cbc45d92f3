// Flies a route once more and keeps what a rider who steers as planned would pick up.
#pragma once

#include "game/race/skyroutes/planning/FlightArcSimulator.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace flumeway {

class FlyingRouteRules;

struct SkyRouteReachability {
    // In the order of the flight; one that is out of reach bars all that hang behind it.
    static std::vector<SkyRouteItem> Filter(const SkyRoute& route, const FlightArcParams& arcParams,
                                            const FlyingRouteRules& rules, std::vector<SkyRouteItem> items);
};

}  // namespace flumeway
