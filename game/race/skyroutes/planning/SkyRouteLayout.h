// Hangs coins along a route: laid out in a pattern, spaced evenly again once some of them are gone, and rationed over
// all routes of a race.
#pragma once

#include "game/race/skyroutes/planning/RouteRandom.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace flumeway {

class FlyingRouteRules;
struct RouteRuleBlock;
struct SkyPattern;

class SkyRouteLayoutBuilder {
public:
    SkyRouteLayoutBuilder(const FlyingRouteRules& rules, IRouteRandom& random) : _rules(rules), _random(random) {}
    // A few coins lead in to the pattern; on a higher cup there are none, and the pattern begins later.
    std::vector<SkyRouteItem> Build(const SkyRoute& route, const RouteRuleBlock& block, bool isHigherCup);

private:
    using Items = std::vector<SkyRouteItem>;
    float AddLeadIn(const SkyRoute& route, const RouteRuleBlock& block, Items& items);  // where the pattern begins
    void AddPatternItems(const SkyRoute& route, const SkyPattern& pattern, float startArcT, Items& items) const;
    SkyRouteItem MakeItem(const SkyRoute& route, float arcT, float sideOffset, float height, ESkyItemType type) const;

    const FlyingRouteRules& _rules;
    IRouteRandom& _random;
};

struct SkyRouteItemSparsifier {
    // False, and a route without items, where there were none. Otherwise they fill their own span, or the whole arc.
    static bool TryApplyEquidistant(SkyRoute& route, std::vector<SkyRouteItem> source, bool keepsSpan);
    static void SortByArcT(std::vector<SkyRouteItem>& items);
};

struct SkyRouteEconomy {
    // Routes with a shape keep all that they have; the others share the coins.
    static void ApplyCaps(SkyRoutePlan& plan, int coinCap, int gemCap, int maxPowerUpsPerRoute, bool blockPowerUps);
    static void AssignGems(SkyRoutePlan& plan, int gemRouteCount, IRouteRandom& random);  // at the ends of that many
    static std::vector<bool> BuildCoinKeepMask(int coinCount, int coinsToKeep);
};

}  // namespace flumeway
