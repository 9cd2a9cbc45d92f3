#include "game/race/skyroutes/planning/SkyShapeRoutePlacer.h"

#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/planning/SkyRouteClearance.h"
#include "game/race/skyroutes/planning/SkyShapeLibrary.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

SkyShapeLibrary::Points GetLocalPoints(ESkyShapeId shape, const FlyingRouteRules& rules, float size,
                                       IRouteRandom& random) {
    if (shape == ESkyShapeId::ORB) return SkyShapeLibrary::GetOrbPoints(size);
    if (shape == ESkyShapeId::STARBURST)
        return SkyShapeLibrary::GetStarburstPoints(size, random, rules.starburstDepthTiltDegrees);
    SkyShapeLibrary::Points points;
    for (const Vector2 point : SkyShapeLibrary::GetOutline(shape, size, rules.shapeOvalWidthRatio))
        points.push_back(Vector3(point));
    return points;
}

}  // namespace

std::vector<SkyRouteItem> SkyShapeRouteLayout::Build(const SkyRoute& route, const FlyingRouteRules& rules,
                                                     float shapeSize, ESkyShapeId shape, float anchorArcT,
                                                     IRouteRandom& random) {
    const SkyShapeLibrary::Points points = GetLocalPoints(shape, rules, shapeSize, random);
    Vector3 heading;
    const Vector3 anchor = route.band->EvaluateNeutral(anchorArcT, heading);
    const Vector3 side = SideAxisOf(heading), forward = Cross(side, Vector3::Up());

    // Nothing of the shape hangs below the flight.
    float lift = Max(0.0f, shapeSize * 0.5f * rules.shapeVerticalLift);
    for (const Vector3& point : points) lift = Max(lift, -point.y);
    const Vector3 centre = anchor + Vector3::Up() * lift;

    const float free = Max(rules.shapeCentreClearance, 0.0f);  // round the gem
    std::vector<SkyRouteItem> items;
    for (const Vector3& point : points)
        if (point.LengthSquared() >= free * free)
            items.push_back({centre + side * point.x + Vector3::Up() * point.y + forward * point.z, ESkyItemType::COIN,
                             anchorArcT});
    items.push_back({centre, ESkyItemType::GEM, anchorArcT});
    return items;
}

int SkyShapeRoutePlacer::GetMiddleFirstIndex(int step, int steps) {
    const int away = (step + 1) / 2;
    return steps / 2 + (step % 2 == 0 ? away : -away);
}

std::vector<SkyRouteItem> SkyShapeRoutePlacer::TryBuildShape(const SkyRoute& route, ESkyShapeId shape) {
    if (!route.band) return {};
    const int steps = Max(1, rules.shapeAnchorSteps);
    const float first = Min(rules.shapeAnchorMinArcT, rules.shapeAnchorMaxArcT);
    const float last = Max(rules.shapeAnchorMinArcT, rules.shapeAnchorMaxArcT);
    for (int step = 0; step < steps; ++step) {
        const int i = GetMiddleFirstIndex(step, steps);
        if (i < 0 || i >= steps) continue;
        const float anchor = Lerp(first, last, steps < 2 ? 0.5f : float(i) / float(steps - 1));
        std::vector<SkyRouteItem> items = SkyShapeRouteLayout::Build(route, rules, shapeSize, shape, anchor, random);
        if (IsWholeShapeClear(items)) return items;
    }
    return {};
}

bool SkyShapeRoutePlacer::IsWholeShapeClear(const std::vector<SkyRouteItem>& items) const {
    return rules.itemMinHeightAboveSlide <= 0 || std::ranges::all_of(items, [&](const SkyRouteItem& item) {
               return clearance.IsItemClear(item.position, rules.itemMinHeightAboveSlide,
                                            rules.GetItemSlideClearRadius());
           });
}

}  // namespace flumeway
