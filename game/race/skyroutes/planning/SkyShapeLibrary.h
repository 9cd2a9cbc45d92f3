// Large figures of coins that hang across a flight. Their points lie in a frame of their own: x to the right of the
// flight, y up, z along it; sizes are full heights in metres.
#pragma once

#include "game/race/skyroutes/planning/RouteRandom.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace flumeway {

struct SkyShapeLibrary {
    using Outline = std::vector<engine::Vector2>;
    using Points = std::vector<engine::Vector3>;

    static ESkyShapeId Pick(IRouteRandom& random, ESkyShapeId previous);  // never the same twice in a row

    // Clockwise from the top, as who flies towards it sees it. The ratio is an oval's width to its height.
    static Outline GetOutline(ESkyShapeId id, float size, float ovalWidthRatio);
    static int GetOutlinePointCount(ESkyShapeId id, float size, float ovalWidthRatio);
    static float GetPerimeter(ESkyShapeId id, float size, float ovalWidthRatio);

    // Eight rays; two of them, opposite ones, point along the flight, tilted by chance.
    static Points GetStarburstPoints(float size, IRouteRandom& random, float depthTiltDegrees);
    static int GetRayCoinCount(float rayLength);
    // Two crossed half circles.
    static Points GetOrbPoints(float size);
    static int GetOrbArcInteriorCount(float size);
};

}  // namespace flumeway
