/*
 * Places items along a route's band and then limits them over the whole plan. The builder needs
 * route.band and makes a list from an optional lead-in and the pattern points behind it; the
 * sparsifier spreads a thinned list evenly again and snaps it to the neutral arc. ApplyCaps
 * rations the routes in plan order and recounts the plan's totals, which AssignGems then keeps up
 * to date by adjusting them, so it relies on totals that are already right. An item's arcT is the
 * link between these steps, since its position can be derived from it again.
 */
#include "game/race/skyroutes/planning/SkyRouteLayout.h"

#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/planning/SkyPatternLibrary.h"
#include "game/race/skyroutes/planning/SkyRouteFlight.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

void ReplacePowerUpsAndExtraGemsWithCoins(SkyRoutePlan& plan, int gemCap) {
    int gems = 0;
    for (const auto& route : plan.routes) {
        if (route->isShapeRoute) continue;
        for (SkyRouteItem& item : route->items)
            if (item.type == ESkyItemType::POWER_UP || (item.type == ESkyItemType::GEM && ++gems > gemCap))
                item.type = ESkyItemType::COIN;
    }
}

// Gems that are too many become power-ups while the route may have more of those.
std::vector<SkyRouteItem> Ration(const std::vector<SkyRouteItem>& items, int coins, int& gemsLeft, int maxPowerUps) {
    const std::vector<bool> keepsCoin =
        SkyRouteEconomy::BuildCoinKeepMask(CountItems(items, ESkyItemType::COIN), coins);
    int powerUps = CountItems(items, ESkyItemType::POWER_UP);
    size_t coin = 0;
    std::vector<SkyRouteItem> kept;
    for (SkyRouteItem item : items) {
        // The coin index moves on only for coins, which keeps it in step with a mask that has one
        // entry per coin.
        if (item.type == ESkyItemType::COIN && !keepsCoin[coin++]) continue;
        // gemsLeft is shared by the routes rationed one after another, so earlier routes use up
        // the gems first. It may fall below zero, which still means none left.
        if (item.type == ESkyItemType::GEM && gemsLeft-- <= 0) {
            // The limit holds back only converted gems; power-ups the route already had are kept
            // even above it.
            if (powerUps >= maxPowerUps) continue;
            item.type = ESkyItemType::POWER_UP;
            ++powerUps;
        }
        kept.push_back(item);
    }
    return kept;
}

void PlaceGemLast(SkyRoutePlan& plan, SkyRoute& route) {
    if (route.items.empty() || route.items.back().type == ESkyItemType::GEM) return;
    ESkyItemType& last = route.items.back().type;
    // The old type must be read before it is overwritten, as it decides which total goes down.
    --(last == ESkyItemType::POWER_UP ? plan.powerUpCount : plan.coinCount);
    ++plan.gemCount;
    last = ESkyItemType::GEM;
}

}  // namespace

std::vector<SkyRouteItem> SkyRouteLayoutBuilder::Build(const SkyRoute& route, const RouteRuleBlock& block,
                                                       bool isHigherCup) {
    const SkyPattern pattern =
        SkyPatternLibrary::Create(route.patternId, route.band->TotalLength(), _rules.itemSpacing);
    Items items;
    const float start =
        isHigherCup ? _random.Range(block.cutStartMin, block.cutStartMax) : AddLeadIn(route, block, items);
    AddPatternItems(route, pattern, start, items);
    return items;
}

float SkyRouteLayoutBuilder::AddLeadIn(const SkyRoute& route, const RouteRuleBlock& block, Items& items) {
    constexpr float LEAD_IN_START_T = 0.02f;
    const int count = _random.Range(_rules.leadInMinItems, _rules.leadInMaxItems + 1);
    const bool hasPowerUp = _random.Value() < block.leadInPowerUpChance;
    const int powerUp = hasPowerUp ? _random.Range(0, count) : -1;
    const float side = _rules.snapItemsToNeutralArc ? 0 : route.outerSign * _rules.leadInSideOffset;
    // Turns the spacing into a share of the arc: a spacing of 2 on a band of 100 gives 0.02, so
    // three items sit at 0.02, 0.04 and 0.06 and the pattern starts at 0.08. The lower bound of 1
    // prevents a division by zero on an empty band.
    const float step = _rules.itemSpacing / Max(1.0f, route.band->TotalLength());
    for (int i = 0; i < count; ++i)
        items.push_back(MakeItem(route, LEAD_IN_START_T + float(i) * step, side, 0,
                                 i == powerUp ? ESkyItemType::POWER_UP : ESkyItemType::COIN));
    return LEAD_IN_START_T + float(count) * step;
}

void SkyRouteLayoutBuilder::AddPatternItems(const SkyRoute& route, const SkyPattern& pattern, float startArcT,
                                            Items& items) const {
    // Zero folds the pattern's width and height away, leaving its points at no offset from the
    // arc.
    const float spread = _rules.snapItemsToNeutralArc ? 0 : 1;
    for (const SkyPatternPoint& point : pattern.points)
        if (point.arcT >= startArcT)
            items.push_back(MakeItem(route, point.arcT, point.sideOffset * spread, point.height * spread, point.item));
}

SkyRouteItem SkyRouteLayoutBuilder::MakeItem(const SkyRoute& route, float arcT, float sideOffset, float height,
                                             ESkyItemType type) const {
    // A long lead-in on a short band can run past 1; such items end up at the end of the arc.
    arcT = Clamp01(arcT);
    height = Clamp(height, 0.0f, _rules.maxCollectibleHeight);
    return {route.band->GetBandPoint(arcT, sideOffset, height, _rules.maxSideOffset, _rules.minBandHalfHeight), type,
            arcT};
}

void SkyRouteItemSparsifier::SortByArcT(std::vector<SkyRouteItem>& items) {
    std::ranges::stable_sort(items, {}, &SkyRouteItem::arcT);
}

bool SkyRouteItemSparsifier::TryApplyEquidistant(SkyRoute& route, std::vector<SkyRouteItem> source, bool keepsSpan) {
    constexpr float ARC_T_START = 0.08f, ARC_T_END = 0.92f, MIDDLE = 0.5f;
    route.items = std::move(source);
    std::vector<SkyRouteItem>& items = route.items;
    if (items.empty()) return false;
    SortByArcT(items);
    const size_t count = items.size();
    const float start = keepsSpan ? Clamp(items.front().arcT, ARC_T_START, ARC_T_END) : ARC_T_START;
    // Clamping from start upward keeps the span from turning backwards when the items lie outside
    // the allowed range.
    const float end = keepsSpan ? Clamp(items.back().arcT, start, ARC_T_END) : ARC_T_END;
    // Five items over the whole arc land at 0.08, 0.29, 0.5, 0.71 and 0.92. A single item has no
    // gaps to divide by, so it is handled apart.
    for (size_t i = 0; i < count; ++i)
        items[i].arcT = count > 1 ? start + (end - start) * float(i) / float(count - 1) : keepsSpan ? start : MIDDLE;
    // Must follow the new arcT values, or the items would stay at their old positions.
    SkyRouteNeutralSnap::SnapItemsToNeutralArc(route);
    return true;
}

// The first, the last and the rest evenly between.
std::vector<bool> SkyRouteEconomy::BuildCoinKeepMask(int coinCount, int coinsToKeep) {
    std::vector<bool> mask(size_t(Max(0, coinCount)));
    const int kept = Min(coinCount, coinsToKeep);
    if (kept == 1) mask[size_t(coinCount - 1) / 2] = true;
    // Keeping 4 of 10 coins steps by 3 and marks 0, 3, 6 and 9. As no more are kept than exist,
    // the step is at least 1 and no coin is picked twice. A single kept coin is the middle one,
    // index 4 of 10.
    for (int i = 0; i < kept && kept > 1; ++i)
        mask[size_t(RoundToInt(float(coinCount - 1) / float(kept - 1) * float(i)))] = true;
    return mask;
}

void SkyRouteEconomy::ApplyCaps(SkyRoutePlan& plan, int coinCap, int gemCap, int maxPowerUpsPerRoute,
                                bool blockPowerUps) {
    // Done before rationing, so the new coins fall under the coin cap and no gem is left over that
    // Ration would turn into a power-up.
    if (blockPowerUps) ReplacePowerUpsAndExtraGemsWithCoins(plan, gemCap);
    plan.coinCount = plan.gemCount = plan.powerUpCount = 0;
    const int routeCount = int(plan.routes.size()), coins = Max(0, coinCap);
    int gemsLeft = gemCap;
    for (int i = 0; i < routeCount; ++i) {
        SkyRoute& route = *plan.routes[size_t(i)];
        // The remainder goes to the first routes: 100 coins over 3 routes give 34, 33 and 33.
        // Without routes the loop never runs, so nothing is divided by zero.
        const int share = coins / routeCount + (i < coins % routeCount ? 1 : 0);
        if (!route.isShapeRoute) route.items = Ration(route.items, share, gemsLeft, maxPowerUpsPerRoute);
        plan.coinCount += CountItems(route.items, ESkyItemType::COIN);
        plan.gemCount += CountItems(route.items, ESkyItemType::GEM);
        plan.powerUpCount += CountItems(route.items, ESkyItemType::POWER_UP);
    }
}

void SkyRouteEconomy::AssignGems(SkyRoutePlan& plan, int gemRouteCount, IRouteRandom& random) {
    std::vector<SkyRoute*> routes;
    for (const auto& route : plan.routes)
        if (!route->isShapeRoute) routes.push_back(route.get());
    const int count = int(routes.size());
    for (int i = 0; i < Min(gemRouteCount, count); ++i) {
        // Swapping a random remaining route to the front draws without repeats. A drawn route that
        // is empty or already ends in a gem uses up its turn unchanged.
        std::swap(routes[size_t(i)], routes[size_t(random.Range(i, count))]);
        PlaceGemLast(plan, *routes[size_t(i)]);
    }
}

}  // namespace flumeway
