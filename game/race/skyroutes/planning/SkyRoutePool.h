// Flights from the last slide into the pool, whose coins lead down to its middle and stay above the water.
#pragma once

#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace flumeway {

struct SkyRoutePoolArcExtension {
    // Leads a flight that has met the water on to the pool's middle, unless it came down too far away.
    static void ExtendNeutralArcToBasin(std::vector<engine::Vector3>& arc, const engine::Bounds& surface,
                                        float minAboveWater);
};

struct SkyRoutePoolItemPlacement {
    static void BiasDescentTowardPoolCenter(SkyRoute& route, const engine::Bounds& pool, float startArcT,
                                            float strength);
    static void LiftNeutralArcItems(SkyRoute& route, float lift);
    static void ClampItemsAboveWater(SkyRoute& route, float waterY, float minAboveWater);
};

struct SkyRoutePoolLanding {
    static bool IsRouteEndInPool(const SkyRoute& route, const engine::Bounds& pool,
                                 float margin);  // true for all others
};

}  // namespace flumeway
