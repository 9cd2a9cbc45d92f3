// Reads how the player's rider flies now, for those who foretell its flights. Main thread.
#pragma once

#include "game/race/skyroutes/planning/FlightArcSimulator.h"

namespace flumeway {

class FlyingRouteRules;

struct FlightArcParamsFactory {
    static FlightArcParams CreateFromRuntime(const FlyingRouteRules& rules);
};

}  // namespace flumeway
