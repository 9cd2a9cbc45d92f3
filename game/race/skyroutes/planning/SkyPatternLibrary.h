// The rows in which coins hang along a flight: a line, a wave, a slalom, two rails or rings.
#pragma once

#include "game/race/skyroutes/planning/RouteRandom.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace flumeway {

struct RouteRuleBlock;

struct SkyPatternPoint {
    float arcT = 0;        // of the arc's length
    float sideOffset = 0;  // metres to the right
    float height = 0;      // of the band's room: 0 on the neutral arc, 1 at the upper edge
    ESkyItemType item = ESkyItemType::COIN;
};

struct SkyPattern {
    ESkyPatternId id = ESkyPatternId::LINE;
    std::vector<SkyPatternPoint> points;
};

struct SkyPatternLibrary {
    // By the block's weights, and never `previous` where another has any.
    static ESkyPatternId Pick(IRouteRandom& random, const RouteRuleBlock& block, ESkyPatternId previous);
    static SkyPattern Create(ESkyPatternId id, float arcLength, float itemSpacing);
    static int GetPointCount(float arcLength, float itemSpacing);
    static float GetArcT(int index, int count);
};

}  // namespace flumeway
