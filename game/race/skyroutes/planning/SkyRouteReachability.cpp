/*
 * Simulates the route's neutral flight from its launch and counts the items that come within the
 * pickup radius, in the order of arcT. The flight ends when all are collected or its time is up,
 * and what was not counted by then is cut off the end of the list.
 */
#include "game/race/skyroutes/planning/SkyRouteReachability.h"

#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/planning/SkyRouteFlight.h"
#include "game/race/skyroutes/planning/SkyRouteLayout.h"

namespace flumeway {

using namespace engine;

std::vector<SkyRouteItem> SkyRouteReachability::Filter(const SkyRoute& route, const FlightArcParams& arcParams,
                                                       const FlyingRouteRules& rules, std::vector<SkyRouteItem> items) {
    constexpr int SUBSTEPS = SkyRouteConstants::REACHABILITY_SUBSTEPS;
    if (items.empty()) return items;
    SkyRouteItemSparsifier::SortByArcT(items);
    const float radius = rules.GetSkyPickupRadius();
    size_t collected = 0;
    // Only the next item is tested, so one that is missed holds up the rest, but several in reach
    // of one point are taken together.
    const auto collectAt = [&](Vector3 position) {
        while (collected < items.size() && Distance(items[collected].position, position) <= radius) ++collected;
    };

    FlightArcSimulator simulator = SkyRouteFlight::Launch(
        route, route.launchPosition, SkyRouteFlight::GetLaunchVelocity(route, rules), ESkyArcMode::NEUTRAL, arcParams);
    const int steps = SkyRouteFlight::GetMaxSteps(SkyRouteFlight::GetMaxFlightSeconds(route, rules), arcParams);
    collectAt(route.launchPosition);
    for (int step = 1; step <= steps && collected < items.size(); ++step) {
        const Vector3 from = simulator.position, to = simulator.Step();
        SkyRouteFlight::AfterStep(simulator, route, step);
        // Points within the step are tested too, or a fast rider could leap past an item: with
        // four substeps, a step of 2 is checked every 0.5.
        for (int i = 1; i <= SUBSTEPS; ++i) collectAt(Lerp(from, to, float(i) / SUBSTEPS));
    }
    items.resize(collected);
    return items;
}

}  // namespace flumeway
