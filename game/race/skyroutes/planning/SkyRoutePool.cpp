/*
 * Bends the end of a flight and its items towards the middle of a pool, and tells whether a route
 * really ends there. The arc gets a straight tail in place of its last point, while the item steps
 * change positions and leave arcT alone. The pull to the middle moves items sideways only, and the
 * lift and the clamp can only raise them, so none of these steps brings an item closer to the
 * water.
 */
#include "game/race/skyroutes/planning/SkyRoutePool.h"

#include "game/race/skyroutes/planning/SkyRouteGeometry.h"

namespace flumeway {

using namespace engine;

void SkyRoutePoolArcExtension::ExtendNeutralArcToBasin(std::vector<Vector3>& arc, const Bounds& surface,
                                                       float minAboveWater) {
    constexpr int MIN_EXTENSION_POINTS = 2, MAX_EXTENSION_POINTS = 12;
    constexpr float SNAP_TO_TARGET_DISTANCE = 0.5f, MAX_MISS_HALF_SPANS = 1.25f, EXTENSION_POINT_SPACING = 3;
    if (arc.size() < 2) return;
    const float waterY = SkyRouteGeometry::GetPoolWaterSurfaceY(surface);
    const Vector3 last = arc.back(), target{surface.center.x, waterY + minAboveWater, surface.center.z};
    const float distance = SkyRouteGeometry::GetHorizontalDistance(last, target);
    // With half spans of 10 and 6 the arc may end up to 12.5 from the middle; beyond that it is
    // left as it was.
    if (distance > MAX_MISS_HALF_SPANS * Max(surface.extents.x, surface.extents.z)) return;
    // The tail starts one step beyond the old end, so the old end itself drops out of the arc.
    arc.pop_back();
    // A distance of 12 gives 4 points and one of 2 gives 2, while 60 is held at 12 points that lie
    // 5 apart.
    const int count = distance < SNAP_TO_TARGET_DISTANCE ? 1
                                                         : Clamp(CeilToInt(distance / EXTENSION_POINT_SPACING),
                                                                 MIN_EXTENSION_POINTS, MAX_EXTENSION_POINTS);
    for (int i = 1; i <= count; ++i) arc.push_back(Lerp(last, target, float(i) / float(count)));
}

void SkyRoutePoolItemPlacement::BiasDescentTowardPoolCenter(SkyRoute& route, const Bounds& pool, float startArcT,
                                                            float strength) {
    constexpr float MIN_DESCENT_SPAN = 0.01f;
    for (SkyRouteItem& item : route.items) {
        if (item.arcT < startArcT) continue;
        // With a start at 0.6, an item at 0.8 is halfway, so a strength of 0.4 moves it 20% of the
        // way to the middle. The least span avoids a division by zero where the start is close to
        // 1.
        const float along = Clamp01((item.arcT - startArcT) / Max(MIN_DESCENT_SPAN, 1 - startArcT));
        const Vector3 middle{pool.center.x, item.position.y, pool.center.z};
        item.position = Lerp(item.position, middle, along * strength);
    }
}

void SkyRoutePoolItemPlacement::LiftNeutralArcItems(SkyRoute& route, float lift) {
    for (SkyRouteItem& item : route.items) item.position.y += Max(0.0f, lift);
}

void SkyRoutePoolItemPlacement::ClampItemsAboveWater(SkyRoute& route, float waterY, float minAboveWater) {
    for (SkyRouteItem& item : route.items) item.position.y = Max(item.position.y, waterY + minAboveWater);
}

bool SkyRoutePoolLanding::IsRouteEndInPool(const SkyRoute& route, const Bounds& pool, float margin) {
    if (route.kind != ESkyRouteKind::POOL) return true;
    if (route.items.empty() || !SkyRouteGeometry::IsInsidePoolXZ(pool, route.landingPosition, margin)) return false;
    // The items need not be sorted: the greatest arcT is sought, and of equal ones the later in
    // the list counts.
    const SkyRouteItem* last = &route.items.front();
    for (const SkyRouteItem& item : route.items)
        if (item.arcT >= last->arcT) last = &item;
    return SkyRouteGeometry::IsInsidePoolXZ(pool, last->position, margin);
}

}  // namespace flumeway
