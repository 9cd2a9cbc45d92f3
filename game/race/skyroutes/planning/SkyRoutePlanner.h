// Decides once for a race which flights over the slides become routes, and what hangs along them: at most one over
// bounce pads, a few jumps off ramps, one into the pool, and shortcuts. Candidates come best first and are taken
// greedily, in passes that ask for ever less distance between routes.
//
// It may run on any thread: it touches nothing but what it is given. The same view, settings and random source give
// the same plan, so the order of draws must not change.
#pragma once

#include "game/race/skyroutes/planning/ISkyRouteLevelView.h"
#include "game/race/skyroutes/planning/SkyRouteAirItems.h"
#include "game/race/skyroutes/planning/SkyRouteAirRefly.h"
#include "game/race/skyroutes/planning/SkyRouteCandidateFinder.h"
#include "game/race/skyroutes/planning/SkyRouteLayout.h"
#include "game/race/skyroutes/planning/SkyRouteTargetFinder.h"

#include <optional>
#include <set>

namespace flumeway {

class SkyRoutePlanner final : public ISkyAirRouteHost {
public:
    // What is given by reference must outlive the planner.
    SkyRoutePlanner(const ISkyRouteLevelView& view, IRouteRandom& random, const FlyingRouteRules& rules,
                    const FlightArcParams& arcParams, const SkyRoutePlanSettings& settings, uint32_t routeSeed);

    SkyRoutePlan Plan();  // once
    bool TryReflyAndRebuild(SkyRoute& route, const std::vector<SkyRouteAirEvent>& events) override;

private:
    using Route = std::shared_ptr<SkyRoute>;
    using Routes = SkyRoutePlan::Routes;
    using Candidates = std::set<Route>;  // only ever asked whether it holds one

    // Candidates, best first.
    Routes FindShortcuts();  // of all lanes, those from lane to lane before the others
    Routes FindPadRoutes();
    Routes FindPoolRoutes();

    // Accepting them.
    void FillInPasses(const Routes& candidates, int target);  // until so many are accepted
    bool TryFillOneFromCandidates(const Routes& candidates, float spacingScale);
    bool IsDuplicateAccepted(const SkyRoute& route) const;
    bool IsLaunchTooClose(const SkyRoute& route) const;
    bool IsApartFromAccepted(const SkyRoute& route, float spacingScale) const;
    bool IsNearKeepOut(const SkyRoute& route) const;
    ESkyPatternId GetLastPatternForLane(int lane) const;
    int Accepted() const { return int(_accepted.size()); }

    // The kinds of routes, in their order.
    int RollRouteCount();
    void PlanBestPadRoute();
    void PlanRampRoutes();
    int PlanPool(int slots);  // slots that are left
    void FillShortcutRoutes(int target);
    void PlanEveryValidRouteForReview();

    // What hangs along a route.
    bool TryFinalizeRoute(SkyRoute& route, ESkyPatternId previousPattern);
    void FilterByClearance(const SkyRoute& route, std::vector<SkyRouteItem>& items) const;
    bool EndsWell(SkyRoute& route);
    bool IsItemClear(const SkyRoute& route, engine::Vector3 point) const;
    bool IsHigherCup(const RouteRuleBlock& block) const;
    bool IsRouteFloatingCeiling(const SkyRoute& route) const;
    bool HasEnoughItems(const SkyRoute& route) const;
    bool PassesRouteItemGates(const SkyRoute& route) const;

    // The last pass over all accepted routes.
    void LayoutRoutes();
    void FinishLayout(int coinCap, int gemCap);
    void DropInvalidRoutes();
    void PlaceShapeRoutes();
    int GetShapeBudget() const;
    void DropEmptyRoutesAndIndex();
    void PlaceGems(int gemCap);
    void FillDebugInfo();

    const ISkyRouteLevelView& _view;
    IRouteRandom& _random;
    const FlyingRouteRules& _rules;
    const FlightArcParams _arcParams;
    const SkyRoutePlanSettings _settings;
    SkyRoutePlan _plan;
    std::vector<SkyLane> _lanes;
    std::vector<SkyPadInfo> _pads;
    const SkyRouteClearance _clearance;
    const SkyRoutePlanning _planning;
    SkyRouteAirRefly _airRefly;
    SkyRouteCandidateFinder _finder;
    std::optional<SkyRouteTargetFinder> _targetFinder;  // in place of the other one, but for the pool
    SkyRouteLayoutBuilder _builder;

    Routes _accepted;             // in the order in which they were taken
    Candidates _failedFinalize;   // not tried again
    Candidates _spacingRejected;  // not in this pass
};

}  // namespace flumeway
