#include "game/race/skyroutes/SkyRouteTerrainCheck.h"

#include "engine/space/Physics.h"

namespace flumeway {

using namespace engine;

void SkyRouteTerrainCheck::RemoveBlockedRoutes(SkyRoutePlan& plan, LayerMask terrain) {
    if (terrain.bits == 0) return;
    const size_t removed = std::erase_if(plan.routes, [&](const auto& route) {
        const bool isBlocked = !IsArcClear(route->neutralArc, terrain);
        if (isBlocked) plan.AddRejection(ESkyRouteRejection::TERRAIN);
        return isBlocked;
    });
    plan.RenumberRoutes();
    if (removed > 0) RecountItems(plan);
}

bool SkyRouteTerrainCheck::IsArcClear(const std::vector<Vector3>& arc, LayerMask terrain) {
    constexpr int ARC_STRIDE = 3, END_SKIP_POINTS = 5;
    const int end = int(arc.size()) - END_SKIP_POINTS - 1;
    for (int i = END_SKIP_POINTS; i < end; i += ARC_STRIDE) {
        const Vector3 from = arc[size_t(i)], way = arc[size_t(Min(i + ARC_STRIDE, end))] - from;
        RaycastHit hit;
        if (Physics::Raycast(from, way.Normalized(), hit, way.Length(), terrain, TriggerRule::Ignore)) return false;
    }
    return true;
}

void SkyRouteTerrainCheck::RecountItems(SkyRoutePlan& plan) {
    plan.coinCount = plan.gemCount = plan.powerUpCount = 0;
    for (const auto& route : plan.routes)
        for (const SkyRouteItem& item : route->items)
            ++(item.type == ESkyItemType::POWER_UP ? plan.powerUpCount
               : item.type == ESkyItemType::GEM    ? plan.gemCount
                                                   : plan.coinCount);
}

}  // namespace flumeway
