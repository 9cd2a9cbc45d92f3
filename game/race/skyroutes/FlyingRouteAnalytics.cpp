/*
 * Turns what happens on a race's sky routes into analytics events. TrackSpawned has to come first:
 * it stores the routes, and until then the other handlers find no route and return without a word.
 * A route is entered with its first collected item and can end only after that; both are reported
 * at most once per route, while air items are reported on each trigger. Events start from the same
 * base payload and leave through the sink.
 */
#include "game/race/skyroutes/FlyingRouteAnalytics.h"

#include "engine/data/Json.h"
#include "game/sdk/TolvexBrume.h"
#include "game/services/AnalyticsController.h"

#include <algorithm>
#include <map>

namespace flumeway {

using namespace engine;

void TolvexFlyingRouteAnalyticsSink::Track(std::string_view eventName, const Json& payload) {
    TolvexBrume::TrackCustomEventWithContext(eventName, payload, "custom", AnalyticsController::Providers);
}

// A kind other than POOL and JUMP_PAD is reported as a single lane.
const char* FlyingRouteAnalytics::GetKindName(ESkyRouteKind kind) {
    return kind == ESkyRouteKind::POOL ? "pool" : kind == ESkyRouteKind::JUMP_PAD ? "jump_pad" : "single_lane";
}

// Seeds, cup and lane count go into each event, so that the events of one race can be matched with
// one another.
Json FlyingRouteAnalytics::NewPayload() const {
    return Json::Object(
        {{"route_seed", _routeSeed}, {"level_seed", _levelSeed}, {"cup_index", _cupIndex}, {"lane_count", _laneCount}});
}

// An index without a plan still gets a readable name: 7 becomes "item_7".
std::string FlyingRouteAnalytics::GetAirItemId(int itemIndex) const {
    const auto found = std::ranges::find(_airItemPlans, itemIndex, &SkyAirItemPlan::itemIndex);
    return found == _airItemPlans.end() ? Format("item_{0}", itemIndex) : found->id;
}

// "air_booster:2,air_obstacle:1"
std::string FlyingRouteAnalytics::CountAirItems() const {
    // The map sorts by item index, so the same items give the same text whatever the order of the
    // routes. Indices 3, 1, 3 give the name of 1 with a count of 1, then the name of 3 with a
    // count of 2.
    std::map<int, int> counts;
    for (const Progress& progress : _routes)
        for (const SkyRouteAirItem& item : progress.route->airItems) ++counts[item.itemIndex];
    std::string text;
    for (const auto& [itemIndex, count] : counts)
        text += Format("{0}{1}:{2}", text.empty() ? "" : ",", GetAirItemId(itemIndex), count);
    return text;
}

void FlyingRouteAnalytics::TrackSpawned(const SkyRoutePlan& plan) {
    // The flag is set on the way in, so a second call, even with another plan, neither appends
    // routes nor sends an event.
    if (std::exchange(_hasSpawnedTracked, true)) return;
    for (const auto& route : plan.routes) _routes.push_back({.route = route});
    _airItemPlans = plan.airItemPlans;
    Json payload = NewPayload();
    // Reads _routes and _airItemPlans, so both must be filled before this line.
    payload.Set("air_items_spawned", CountAirItems());
    payload.Set("routes_rolled", plan.routesRolled);
    payload.Set("routes_spawned", GetRouteCount());
    payload.Set("count_pool", plan.GetRouteCount(ESkyRouteKind::POOL));
    payload.Set("count_jump_pad", plan.GetRouteCount(ESkyRouteKind::JUMP_PAD));
    payload.Set("count_single_lane", plan.GetRouteCount(ESkyRouteKind::SINGLE_LANE));
    _sink->Track("flying_routes_spawned", payload);
}

// Indices out of range and routes already ended are ignored. The count goes up per call without
// remembering which item it was, so the caller has to report an item once.
void FlyingRouteAnalytics::OnItemCollected(int i, int item) {
    if (!Has(i) || IsRouteEnded(i)) return;
    Progress& progress = _routes[size_t(i)];
    ++progress.collected;
    // Comes after the count, so the item that opens the route is included in items_collected.
    if (std::exchange(progress.isEntered, true)) return;
    Json payload = NewPayload();
    payload.Set("route_index", i);
    payload.Set("route_kind", GetKindName(progress.route->kind));
    payload.Set("pattern_id", EnumName(progress.route->patternId));
    payload.Set("lane", progress.route->laneIndex);
    payload.Set("entry_item_index", item);
    payload.Set("items_total", int(progress.route->items.size()));
    _sink->Track("flying_route_entered", payload);
}

void FlyingRouteAnalytics::OnAirItemTriggered(int i, int airItem) {
    // Has must be tested first, because GetRoute does not check its index.
    if (!Has(i) || airItem < 0 || size_t(airItem) >= GetRoute(i).airItems.size()) return;
    Progress& progress = _routes[size_t(i)];
    // Triggering an air item does not enter the route; only a collected item does, so a route with
    // triggers alone sends no end event.
    ++progress.airTriggered;
    Json payload = NewPayload();
    payload.Set("air_item_id", GetAirItemId(progress.route->airItems[size_t(airItem)].itemIndex));
    payload.Set("route_index", i);
    payload.Set("item_index", airItem);
    payload.Set("route_kind", GetKindName(progress.route->kind));
    _sink->Track("flying_air_item_triggered", payload);
}

void FlyingRouteAnalytics::OnRouteEnded(int i) {
    // A route that was never entered ends silently, and a repeated end is ignored.
    if (!IsRouteEntered(i) || IsRouteEnded(i)) return;
    Progress& progress = _routes[size_t(i)];
    progress.isEnded = true;
    Json payload = NewPayload();
    payload.Set("route_index", i);
    payload.Set("items_collected", progress.collected);
    payload.Set("air_items_triggered", progress.airTriggered);
    payload.Set("items_total", int(progress.route->items.size()));
    _sink->Track("flying_route_ended", payload);
}

}  // namespace flumeway
