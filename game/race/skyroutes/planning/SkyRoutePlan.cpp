/*
 * Counts a plan's routes and items, looks up air item plans and brings each routeIndex in line
 * with its place in the vector.
 */
#include "game/race/skyroutes/planning/SkyRoutePlan.h"

#include <algorithm>

namespace flumeway {

int SkyRoutePlan::GetRouteCount(ESkyRouteKind kind) const {
    return int(std::ranges::count(routes, kind, [](const auto& route) { return route->kind; }));
}

int SkyRoutePlan::GetItemCount() const {
    size_t count = 0;
    for (const auto& route : routes) count += route->items.size();
    return int(count);
}

// The pointer leads into airItemPlans, so a change to that vector may leave it dangling; null when
// nothing matches.
const SkyAirItemPlan* SkyRoutePlan::FindAirItemPlan(int itemIndex) const {
    const auto found = std::ranges::find(airItemPlans, itemIndex, &SkyAirItemPlan::itemIndex);
    return found == airItemPlans.end() ? nullptr : &*found;
}

void SkyRoutePlan::RenumberRoutes() {
    for (size_t i = 0; i < routes.size(); ++i) routes[i]->routeIndex = int(i);
}

}  // namespace flumeway
