// Hangs a large figure of coins, with a gem in its middle, across a route where it is clear of the slides.
#pragma once

#include "game/race/skyroutes/planning/RouteRandom.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace flumeway {

class FlyingRouteRules;
class SkyRouteClearance;

struct SkyShapeRouteLayout {
    static std::vector<SkyRouteItem> Build(const SkyRoute& route, const FlyingRouteRules& rules, float shapeSize,
                                           ESkyShapeId shape, float anchorArcT, IRouteRandom& random);
};

class SkyShapeRoutePlacer {
public:
    SkyShapeRoutePlacer(const SkyRouteClearance& clearance, const FlyingRouteRules& rules, float shapeSize,
                        IRouteRandom& random)
        : clearance(clearance), rules(rules), shapeSize(shapeSize), random(random) {}

    // Tries places along the arc from the middle outwards. Empty where there is no room.
    std::vector<SkyRouteItem> TryBuildShape(const SkyRoute& route, ESkyShapeId shape);
    static int GetMiddleFirstIndex(int step, int steps);  // outside [0, steps) for one to pass over

private:
    bool IsWholeShapeClear(const std::vector<SkyRouteItem>& items) const;

    const SkyRouteClearance& clearance;
    const FlyingRouteRules& rules;
    const float shapeSize;
    IRouteRandom& random;
};

}  // namespace flumeway
