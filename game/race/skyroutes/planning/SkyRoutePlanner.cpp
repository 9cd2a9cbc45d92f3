/*
 * Turns the lanes, pads and pool of a level into the routes of one race. Plan rolls how many there
 * shall be and spends that number in a fixed order: pads, ramps, pool, then shortcuts with what is
 * left. A candidate is taken once it keeps its distance from the routes in _accepted and
 * TryFinalizeRoute has hung items on it, so each kind narrows the room for the next. LayoutRoutes
 * then carries the accepted routes into _plan. Review mode skips the distances and fills
 * _plan.routes directly.
 */
#include "game/race/skyroutes/planning/SkyRoutePlanner.h"

#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/planning/SkyRouteRampFinder.h"
#include "game/race/skyroutes/planning/SkyRouteSnapshot.h"

#include <algorithm>

namespace flumeway {

using namespace engine;
using enum ESkyRouteRejection;

namespace {

// Lane i lands at position i, which is why the other methods may use a route's laneIndex directly
// as an index into _lanes.
std::vector<SkyLane> LanesOf(const ISkyRouteLevelView& view) {
    std::vector<SkyLane> lanes;
    for (int i = 0; i < view.LaneCount(); ++i) lanes.push_back({i, view.GetLane(i).samples});
    return lanes;
}

std::vector<SkyPadInfo> PadsOf(const ISkyRouteLevelView& view) {
    std::vector<SkyPadInfo> pads;
    for (int i = 0; i < view.PadCount(); ++i) pads.push_back(view.GetPad(i));
    return pads;
}

void Append(SkyRoutePlan::Routes& routes, SkyRoutePlan::Routes more) {
    routes.insert(routes.end(), std::make_move_iterator(more.begin()), std::make_move_iterator(more.end()));
}

bool IsLaneToLane(const SkyRoute& route) {
    return route.landingLaneIndex >= 0 && route.landingLaneIndex != route.laneIndex;
}

}  // namespace

// Members are initialised in the order of their declaration in the class, not of this list.
// _clearance takes _lanes, _planning takes both of these and _plan, and the finders take
// _planning, so moving a declaration could hand over something not yet built.
SkyRoutePlanner::SkyRoutePlanner(const ISkyRouteLevelView& view, IRouteRandom& random, const FlyingRouteRules& rules,
                                 const FlightArcParams& arcParams, const SkyRoutePlanSettings& settings,
                                 uint32_t routeSeed)
    : _view(view),
      _random(random),
      _rules(rules),
      _arcParams(arcParams),
      _settings(settings),
      _plan(routeSeed, view.LevelSeed(), view.LaneCount()),
      _lanes(LanesOf(view)),
      _pads(PadsOf(view)),
      _clearance(_lanes, rules.tubeClearance, rules.exemptSamples, rules.tubeClearanceMinAirborne,
                 view.SideStrands().samples),
      _planning{_lanes, rules, _arcParams, _clearance, _plan},
      _airRefly(_planning),
      _finder(_planning),
      _builder(rules, random) {
    // Whether _targetFinder holds a value is itself the switch: FindShortcuts and FindPadRoutes
    // use it when it is there and _finder otherwise.
    if (rules.routeSearch == ESkyRouteSearch::AIMED) _targetFinder.emplace(_planning);
}

SkyRoutePlan SkyRoutePlanner::Plan() {
    _plan.padsSeen = _view.PadCount();
    _plan.airItemPlans = _settings.airItems;
    // Rolled before the early returns, so this draw happens even without lanes or in review mode,
    // where the number limits nothing.
    _plan.routesRolled = RollRouteCount();
    if (_lanes.empty()) return std::move(_plan);
    if (_settings.isReviewMode) {
        PlanEveryValidRouteForReview();
        // _plan is moved out here as in the other returns, which is why Plan may run only once.
        return std::move(_plan);
    }
    if (_plan.routesRolled < 1) return std::move(_plan);
    PlanBestPadRoute();
    PlanRampRoutes();
    const int free = _plan.routesRolled - Accepted();
    const bool needsPoolRoute = _rules.enforcePoolRouteEveryRace && _rules.poolRule.enabled;
    // A required pool route may go one beyond the roll. With 3 rolled and 3 accepted, free is 0
    // but PlanPool still gets 1 slot; if it finds nothing it returns 1, and Min brings that back
    // to 0 so that no shortcut takes the extra slot.
    const int left = Min(free, PlanPool(needsPoolRoute ? Max(free, 1) : free));
    if (left >= 1) FillShortcutRoutes(Accepted() + left);
    LayoutRoutes();
    return std::move(_plan);
}

int SkyRoutePlanner::RollRouteCount() {
    // A negative minimum counts as 0, and a maximum below the minimum is raised to it: 3 and 1
    // give 3 and 3.
    const int least = Max(0, _settings.minQuantity), most = Max(_settings.maxQuantity, least);
    const int count = _random.Range(least, most + 1);
    // Levels with two or more lanes scale the roll: a factor of 1.5 turns 4 into 6.
    return _view.LaneCount() < 2 ? count : RoundToInt(_rules.multiLaneRouteFactor * float(count));
}

// Candidates.

SkyRoutePlan::Routes SkyRoutePlanner::FindShortcuts() {
    Routes routes;
    for (int lane = 0; lane < int(_lanes.size()); ++lane)
        Append(routes, _targetFinder ? _targetFinder->FindShortcuts(lane) : _finder.FindShortcuts(lane));
    _plan.shortcutCandidateCount += int(routes.size());
    SkyRoutePlanning::SortBestFirst(routes);
    // The partition must be stable, or the best-first order just made would be lost within both
    // groups.
    std::ranges::stable_partition(routes, [](const Route& route) { return IsLaneToLane(*route); });
    return routes;
}

SkyRoutePlan::Routes SkyRoutePlanner::FindPadRoutes() {
    Routes routes;
    for (int i = 0; i < int(_pads.size()); ++i)
        Append(routes, _targetFinder ? _targetFinder->FindPadRoutes(i, _pads) : _finder.FindPad(_pads[size_t(i)]));
    SkyRoutePlanning::SortBestFirst(routes);
    return routes;
}

SkyRoutePlan::Routes SkyRoutePlanner::FindPoolRoutes() {
    Routes routes;
    Bounds pool;
    if (!_view.TryGetPoolLandingBounds(pool)) return routes;
    for (int lane = 0; lane < int(_lanes.size()); ++lane) Append(routes, _finder.FindPool(lane, pool));
    SkyRoutePlanning::SortBestFirst(routes);
    return routes;
}

// Accepting them.

void SkyRoutePlanner::FillInPasses(const Routes& candidates, int target) {
    // Each pass scales the wanted spacing, and the last one drops it altogether. Even then the
    // launch gap, the keep-out places and the test for duplicates still hold.
    constexpr float SHORTCUT_FILL_SPACING_SCALES[] = {1, 0.75f, 0.5f, 0.35f, 0};
    for (const float scale : SHORTCUT_FILL_SPACING_SCALES) {
        // Only the rejections for distance are forgotten between passes, since a smaller scale may
        // let those routes in. _failedFinalize stays, as a failed layout is not tried again.
        _spacingRejected.clear();
        while (Accepted() < target && TryFillOneFromCandidates(candidates, scale)) {}
        if (Accepted() >= target) return;
    }
}

// Takes at most one route and returns, so the next call starts again from the best candidate.
// Those already turned away in this pass are skipped, which is sound because _accepted only grows
// meanwhile and a route too close stays too close.
bool SkyRoutePlanner::TryFillOneFromCandidates(const Routes& candidates, float spacingScale) {
    for (const Route& route : candidates) {
        if (_failedFinalize.contains(route) || _spacingRejected.contains(route)) continue;
        const bool isTooClose = IsLaunchTooClose(*route) || !IsApartFromAccepted(*route, spacingScale);
        if (isTooClose || IsNearKeepOut(*route) || IsDuplicateAccepted(*route)) {
            _spacingRejected.insert(route);
            if (isTooClose) _plan.AddRejection(SPACING);
            else if (IsNearKeepOut(*route)) _plan.AddRejection(KEEP_OUT);
        } else if (TryFinalizeRoute(*route, GetLastPatternForLane(route->laneIndex))) {
            _accepted.push_back(route);
            return true;
        } else {
            _failedFinalize.insert(route);
        }
    }
    return false;
}

// Needed for the pass without spacing when minLaunchGap is 0, where nothing else would stop a
// candidate from being taken twice.
bool SkyRoutePlanner::IsDuplicateAccepted(const SkyRoute& route) const {
    return std::ranges::any_of(_accepted, [&](const Route& other) {
        return other->laneIndex == route.laneIndex && other->launchSampleIndex == route.launchSampleIndex &&
               other->landingSampleIndex == route.landingSampleIndex &&
               other->landingLaneIndex == route.landingLaneIndex;
    });
}

bool SkyRoutePlanner::IsLaunchTooClose(const SkyRoute& route) const {
    return std::ranges::any_of(_accepted, [&](const Route& other) {
        return Distance(other->launchPosition, route.launchPosition) < _rules.minLaunchGap;
    });
}

bool SkyRoutePlanner::IsApartFromAccepted(const SkyRoute& route, float spacingScale) const {
    if (spacingScale <= 0) return true;
    const float apart = _rules.GetBlock(route.kind).minRouteSpacing * spacingScale;
    // Metres become lane samples, rounded up. A spacing of 40 at scale 0.75 is 30 metres, thus 5
    // samples: beside an accepted route from sample 20 to 50 of the same lane, a new one must
    // launch after 55 or land before 15.
    const int samples = CeilToInt(apart / SkyRouteConstants::LANE_SAMPLE_SPACING);
    return std::ranges::none_of(_accepted, [&](const Route& other) {
        const bool overlaps = other->laneIndex == route.laneIndex &&
                              other->landingSampleIndex + samples >= route.launchSampleIndex &&
                              route.landingSampleIndex >= other->launchSampleIndex - samples;
        // Straight distance between the ends, whatever the lane, so that routes on neighbouring
        // slides keep apart as well.
        const auto isNear = [&](Vector3 place) {
            return Distance(place, other->launchPosition) < apart || Distance(place, other->landingPosition) < apart;
        };
        return overlaps || isNear(route.launchPosition) || isNear(route.landingPosition);
    });
}

bool SkyRoutePlanner::IsNearKeepOut(const SkyRoute& route) const {
    // Pool routes are exempt: the condition ends the loop before its first step.
    for (int i = 0; route.kind != ESkyRouteKind::POOL && i < _view.KeepOutCount(); ++i) {
        const Vector3 place = _view.GetKeepOut(i);
        if (Min(Distance(place, route.launchPosition), Distance(place, route.landingPosition)) < _rules.keepOutDistance)
            return true;
    }
    return false;
}

ESkyPatternId SkyRoutePlanner::GetLastPatternForLane(int lane) const {
    // Backwards, since _accepted is in the order of acceptance until LayoutRoutes sorts it.
    for (size_t i = _accepted.size(); i-- > 0;)
        if (_accepted[i]->laneIndex == lane) return _accepted[i]->patternId;
    return ESkyPatternId::NO_PATTERN;
}

// The kinds of routes.

void SkyRoutePlanner::PlanBestPadRoute() {
    if (!_pads.empty() && _rules.jumpPadRule.enabled) FillInPasses(FindPadRoutes(), Accepted() + 1);
}

void SkyRoutePlanner::PlanRampRoutes() {
    // Ramps never exceed the roll: with 3 rolled, 1 accepted and 4 ramps allowed, the target is 3,
    // so 2 may be added.
    const int target = Min(Accepted() + _rules.maxRampRoutes, _plan.routesRolled);
    if (!_rules.rampRoutesEnabled || !_rules.singleLaneRule.enabled || target <= Accepted()) return;
    FillInPasses(SkyRouteRampFinder(_planning).FindRampRoutes(), target);
}

// One try at full spacing, without the looser passes. Returns the slots that remain, one fewer if
// a route was taken and unchanged if none was.
int SkyRoutePlanner::PlanPool(int slots) {
    if (slots <= 0 || !_rules.poolRule.enabled) return slots;
    for (const Route& route : FindPoolRoutes()) {
        if (!IsApartFromAccepted(*route, 1)) {
            _plan.AddRejection(SPACING);
        } else if (TryFinalizeRoute(*route, ESkyPatternId::NO_PATTERN)) {
            _accepted.push_back(route);
            return slots - 1;
        }
    }
    return slots;
}

void SkyRoutePlanner::FillShortcutRoutes(int target) {
    if (_rules.singleLaneRule.enabled) FillInPasses(FindShortcuts(), target);
}

// For somebody who wants to see all that would do, however close together.
void SkyRoutePlanner::PlanEveryValidRouteForReview() {
    _plan.isReviewMode = true;
    Routes candidates;
    if (_rules.singleLaneRule.enabled) Append(candidates, FindShortcuts());
    if (_rules.poolRule.enabled) Append(candidates, FindPoolRoutes());
    if (_rules.jumpPadRule.enabled) Append(candidates, FindPadRoutes());
    if (_rules.rampRoutesEnabled) Append(candidates, SkyRouteRampFinder(_planning).FindRampRoutes());
    // These routes never enter _accepted, so no spacing is asked of them and no earlier pattern is
    // passed on.
    for (const Route& route : candidates)
        if (TryFinalizeRoute(*route, ESkyPatternId::NO_PATTERN)) _plan.routes.push_back(route);
    constexpr int UNLIMITED = std::numeric_limits<int>::max();
    FinishLayout(UNLIMITED, UNLIMITED);
    FillDebugInfo();
}

// Called back while air items are assigned in FinishLayout. Either the route is flown anew and has
// its items again, or it is put back as it was.
bool SkyRoutePlanner::TryReflyAndRebuild(SkyRoute& route, const std::vector<SkyRouteAirEvent>& events) {
    SkyRouteSnapshot before = SkyRouteSnapshot::Capture(route);
    // TryFinalizeRoute counts its own rejections. The copy takes these back on failure, since the
    // route stays in the plan; the air refusal is kept in another array and remains counted.
    // Random draws are not undone.
    const auto rejections = _plan.rejectionCounts;
    if (_airRefly.TryRefly(route, events)) {
        if (TryFinalizeRoute(route, ESkyPatternId::NO_PATTERN) && PassesRouteItemGates(route)) return true;
        _plan.AddAirRefusal(ESkyAirRefusal::REBUILD);
    }
    before.Restore(route);
    _plan.rejectionCounts = rejections;
    return false;
}

}  // namespace flumeway
