// Takes routes that would lead through the scenery out of a finished plan. Main thread: it asks the physics.
#pragma once

#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace flumeway {

struct SkyRouteTerrainCheck {
    static void RemoveBlockedRoutes(SkyRoutePlan& plan, engine::LayerMask terrain);
    static bool IsArcClear(const std::vector<engine::Vector3>& arc, engine::LayerMask terrain);  // but for its ends
    static void RecountItems(SkyRoutePlan& plan);
};

}  // namespace flumeway
