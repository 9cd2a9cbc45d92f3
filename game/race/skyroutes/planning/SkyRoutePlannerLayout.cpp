// What hangs along the planned routes.
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/planning/SkyPatternLibrary.h"
#include "game/race/skyroutes/planning/SkyRouteDiagnostics.h"
#include "game/race/skyroutes/planning/SkyRouteFlight.h"
#include "game/race/skyroutes/planning/SkyRouteGeometry.h"
#include "game/race/skyroutes/planning/SkyRoutePlanner.h"
#include "game/race/skyroutes/planning/SkyRoutePool.h"
#include "game/race/skyroutes/planning/SkyRouteReachability.h"
#include "game/race/skyroutes/planning/SkyShapeLibrary.h"
#include "game/race/skyroutes/planning/SkyShapeRoutePlacer.h"

#include <algorithm>
#include <tuple>

namespace flumeway {

using namespace engine;
using enum ESkyRouteRejection;

// Lays out a pattern, keeps what is clear of the slides and within reach, and spaces that evenly. On failure the route
// has no items, and the reason is counted.
bool SkyRoutePlanner::TryFinalizeRoute(SkyRoute& route, ESkyPatternId previousPattern) {
    const RouteRuleBlock& block = _rules.GetBlock(route.kind);
    // The pattern is drawn before the builder gets its turn with the same random source; swapping
    // the two would change the plan for a given seed.
    route.patternId = SkyPatternLibrary::Pick(_random, block, previousPattern);
    route.items = _builder.Build(route, block, IsHigherCup(block));
    if (_rules.snapItemsToNeutralArc) {
        SkyRouteNeutralSnap::SnapItemsToNeutralArc(route);
        if (route.kind == ESkyRouteKind::POOL) {
            Bounds pool;
            // Without pool bounds the pull towards the centre is skipped, but the lift below still
            // applies.
            if (_view.TryGetPoolLandingBounds(pool))
                SkyRoutePoolItemPlacement::BiasDescentTowardPoolCenter(route, pool, _rules.poolDescentCenterStartArcT,
                                                                       _rules.poolDescentCenterBias);
            SkyRoutePoolItemPlacement::LiftNeutralArcItems(route, _rules.poolItemVerticalLift);
        }
    }
    std::vector<SkyRouteItem> items = std::move(route.items);
    FilterByClearance(route, items);
    // The counts after each filter are kept only to name the reason for a failure further down.
    const int cleared = int(items.size());
    items = SkyRouteReachability::Filter(route, _arcParams, _rules, std::move(items));
    const int reachable = int(items.size());
    const bool keepsSpan = _rules.itemMinHeightAboveSlide > 0;
    SkyRouteItemSparsifier::TryApplyEquidistant(route, std::move(items), keepsSpan);
    // Even spacing can put items in new places, so with a minimum height they are tested once
    // more.
    if (keepsSpan) FilterByClearance(route, route.items);

    // NO_ITEMS remains when both filters left enough but the later steps did not. With a minimum
    // of 5, 4 clear items give NO_ITEMS_CLEARANCE, 8 clear and 3 reachable give NO_ITEMS_REACH,
    // and 8 and 6 thinned out to 4 give NO_ITEMS.
    ESkyRouteRejection reason = NO_ITEMS;
    if (HasEnoughItems(route)) {
        if (IsRouteFloatingCeiling(route)) reason = LOW_ARC;
        else if (EndsWell(route)) return true;
        else reason = POOL_MISSED;
    } else if (cleared < _rules.minItemsPerRoute) {
        reason = NO_ITEMS_CLEARANCE;
    } else if (reachable < _rules.minItemsPerRoute) {
        reason = NO_ITEMS_REACH;
    }
    // An empty list makes the route fail PassesRouteItemGates from now on.
    route.items.clear();
    _plan.AddRejection(reason);
    return false;
}

void SkyRoutePlanner::FilterByClearance(const SkyRoute& route, std::vector<SkyRouteItem>& items) const {
    std::erase_if(items, [&](const SkyRouteItem& item) { return !IsItemClear(route, item.position); });
}

// Whether a route into the pool leads there to its last item. All of them stay above the water.
bool SkyRoutePlanner::EndsWell(SkyRoute& route) {
    Bounds pool;
    if (route.kind != ESkyRouteKind::POOL || !_view.TryGetPoolLandingBounds(pool)) return true;
    // The clamp may move items, so it comes before the test of where the route ends.
    SkyRoutePoolItemPlacement::ClampItemsAboveWater(route, SkyRouteGeometry::GetPoolWaterSurfaceY(pool),
                                                    _rules.poolItemMinAboveWater);
    return SkyRoutePoolLanding::IsRouteEndInPool(route, pool, _rules.poolInsideMargin);
}

bool SkyRoutePlanner::IsItemClear(const SkyRoute& route, Vector3 point) const {
    // A minimum height replaces the tests below: it looks at the point alone and is not told which
    // route or stretch of slide the item belongs to.
    if (_rules.itemMinHeightAboveSlide > 0)
        return _clearance.IsItemClear(point, _rules.itemMinHeightAboveSlide, _rules.GetItemSlideClearRadius());
    // An aimed route may land on another lane, so both lanes are passed on; otherwise the launch
    // lane stands for both ends.
    return route.hasAimTarget
               ? _clearance.IsPointClearBetween(route.laneIndex, route.launchSampleIndex, route.landingLaneIndex,
                                                route.landingSampleIndex, point)
               : _clearance.IsPointClear(route.laneIndex, route.launchSampleIndex, route.landingSampleIndex, point);
}

// From the second iteration on every cup is a higher one. Before that it is the last share of
// them: with 8 cups and a share of 0.25 the limit is 6, so indices 6 and up count. Without cups
// the answer is no.
bool SkyRoutePlanner::IsHigherCup(const RouteRuleBlock& block) const {
    if (_view.CupIteration() > 1) return true;
    return _view.CupCount() >= 1 &&
           _view.CupIndex() >= FloorToInt((1 - block.higherCupShare) * float(_view.CupCount()));
}

bool SkyRoutePlanner::IsRouteFloatingCeiling(const SkyRoute& route) const {
    // These kinds are never judged as ceilings, so LOW_ARC can only befall the remaining ones.
    if (route.kind == ESkyRouteKind::POOL || route.hasAimTarget || route.isRampLaunch) return false;
    return SkyRouteGeometry::IsRouteFloatingCeilingAboveTube(_lanes[size_t(route.laneIndex)], route.launchSampleIndex,
                                                             route.landingSampleIndex, route.items,
                                                             _rules.exemptSamples, _rules.landingRadius);
}

bool SkyRoutePlanner::HasEnoughItems(const SkyRoute& route) const {
    // The test for empty matters when minItemsPerRoute is 0, since a route without items must
    // still fail.
    return !route.items.empty() && int(route.items.size()) >= _rules.minItemsPerRoute;
}

bool SkyRoutePlanner::PassesRouteItemGates(const SkyRoute& route) const {
    return HasEnoughItems(route) && !IsRouteFloatingCeiling(route);
}

// The last pass.

void SkyRoutePlanner::LayoutRoutes() {
    // The last pattern kept on each lane, indexed by laneIndex. A route that is dropped leaves it
    // as it was.
    std::vector<ESkyPatternId> lastPatterns(_lanes.size(), ESkyPatternId::NO_PATTERN);
    // In order along each lane, so that the pattern handed to a rebuilt route is that of its
    // predecessor on the slide and not of the one accepted before it.
    std::ranges::stable_sort(_accepted, {},
                             [](const Route& route) { return std::tuple(route->laneIndex, route->launchSampleIndex); });
    for (const Route& route : _accepted) {
        ESkyPatternId& last = lastPatterns[size_t(route->laneIndex)];
        // Routes that still pass keep their items and cost no random draws; the others get one
        // more layout and are left out if that fails too.
        if (!PassesRouteItemGates(*route) && !TryFinalizeRoute(*route, last)) continue;
        last = route->patternId;
        _plan.routes.push_back(route);
    }
    FinishLayout(_settings.coinCap, _settings.gemCap);
}

// The order matters: shapes, air items and caps change what hangs on the routes, so empty ones are
// dropped and numbered only afterwards, and gems are shared out among the routes that remain.
// Several steps draw from _random, so moving one also changes the plan.
void SkyRoutePlanner::FinishLayout(int coinCap, int gemCap) {
    // Already sorted when coming from LayoutRoutes, but review mode gathers its routes kind by
    // kind.
    std::ranges::stable_sort(_plan.routes, {},
                             [](const Route& route) { return std::tuple(route->laneIndex, route->launchSampleIndex); });
    DropInvalidRoutes();
    PlaceShapeRoutes();
    SkyRouteAirItems::Assign(_plan, _settings, _random, *this,
                             {_rules.minItemsPerRoute, _rules.itemSpacing, _rules.maxAirItemsPerRoute});
    SkyRouteEconomy::ApplyCaps(_plan, coinCap, gemCap, _rules.maxPowerUpsPerRoute, _settings.blockPowerUps);
    DropEmptyRoutesAndIndex();
    PlaceGems(_settings.gemCap);
}

void SkyRoutePlanner::DropInvalidRoutes() {
    std::erase_if(_plan.routes, [&](const Route& route) {
        if (PassesRouteItemGates(*route)) return false;
        // A route with enough items can only have failed as a ceiling, hence LOW_ARC.
        _plan.AddRejection(HasEnoughItems(*route) ? LOW_ARC : NO_ITEMS);
        return true;
    });
}

// How many routes may carry a shape.
int SkyRoutePlanner::GetShapeBudget() const {
    const FlyingRoutesDebug& debug = _settings.debug;
    // A debug mode overrules the settings entirely. Without one, an active tutorial turns shapes
    // on even if they are disabled or suppressed.
    const bool isOn = debug.HasMode() ? debug.IsForcingShapes()
                                      : _settings.shapeTutorialActive ||
                                            (_settings.shapeRoutesEnabled && !_settings.shapeTutorialSuppressed);
    const bool isEverywhere = debug.HasMode() ? debug.IsEveryRouteShaped() : _settings.shapeTutorialActive;
    // The number of routes is an upper bound that may not be reached, since PlaceShapeRoutes
    // passes over routes into the pool.
    return !isOn ? 0 : isEverywhere ? int(_plan.routes.size()) : _rules.maxShapeRoutesPerLevel;
}

// Jumps over pads and off ramps come first, since riders take them more often.
void SkyRoutePlanner::PlaceShapeRoutes() {
    const int budget = GetShapeBudget();
    SkyShapeRoutePlacer placer(_clearance, _rules, float(_settings.shapeSize), _random);
    ESkyShapeId previous = ESkyShapeId::NO_SHAPE;
    // Two passes over the same routes, first the jumps and then the rest, so that a small budget
    // is spent on jumps.
    for (const bool isMidJumpPass : {true, false})
        for (const Route& route : _plan.routes) {
            const bool isMidJump = route->kind == ESkyRouteKind::JUMP_PAD || route->isRampLaunch;
            // Tested before anything is drawn, so a budget of 0 leaves the random source
            // untouched.
            if (_plan.shapeRouteCount >= budget) return;
            if (isMidJump != isMidJumpPass || route->kind == ESkyRouteKind::POOL || route->isShapeRoute) continue;
            // The draw is spent even if the shape finds no room. previous changes only on success,
            // so a shape that was not placed does not count as the last one.
            const ESkyShapeId shape = SkyShapeLibrary::Pick(_random, previous);
            std::vector<SkyRouteItem> items = placer.TryBuildShape(*route, shape);
            if (items.empty()) {
                _plan.AddRejection(NO_SHAPE_ROOM);
                continue;
            }
            route->items = std::move(items);
            route->isShapeRoute = true;
            route->shapeId = previous = shape;
            ++_plan.shapeRouteCount;
        }
}

void SkyRoutePlanner::DropEmptyRoutesAndIndex() {
    std::erase_if(_plan.routes, [&](const Route& route) {
        if (!route->items.empty()) return false;
        _plan.AddRejection(NO_ITEMS);
        return true;
    });
    // Erasing shifts the later routes, so the indices are set again to match their positions.
    _plan.RenumberRoutes();
}

void SkyRoutePlanner::FillDebugInfo() {
    // Null for an index outside the lanes, such as the -1 of a landing lane that was not recorded;
    // the launch lane then stands in for it.
    const auto laneAt = [&](int i) { return i >= 0 && size_t(i) < _lanes.size() ? &_lanes[size_t(i)] : nullptr; };
    for (const Route& route : _plan.routes) {
        const SkyLane *const launch = laneAt(route->laneIndex), *const landing = laneAt(route->landingLaneIndex);
        if (launch)
            route->debugInfo = SkyRouteDiagnostics::Describe(*launch, landing ? *landing : *launch, *route,
                                                             _rules.exemptSamples, _rules.landingRadius);
    }
}

void SkyRoutePlanner::PlaceGems(int gemCap) {
    if (_plan.routes.empty() || gemCap <= 0) return;
    const float share = _random.Range(_rules.gemRouteShareMin, _rules.gemRouteShareMax);
    // At least one route gets gems, but never more than gemCap. For 6 routes a share of 0.4 gives
    // 2.4, thus 2; for 3 routes a share of 0.1 rounds to 0 and is raised to 1.
    const int count = Min(gemCap, Max(1, RoundToInt(share * float(_plan.routes.size()))));
    SkyRouteEconomy::AssignGems(_plan, count, _random);
}

}  // namespace flumeway
