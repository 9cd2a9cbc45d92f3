/*
 * Replaces coins of planned routes with air items in two passes. The first goes route by route and
 * rolls each item's chance; the second finds a route for forced items that are still absent. Both
 * go through one placement step, which picks a coin and then either swaps it or, where the item
 * alters the flight's speed, has the host fly the route anew and joins old and new coins. All
 * draws come from the plan's one random source, so their order is part of the result.
 */
#include "game/race/skyroutes/planning/SkyRouteAirItems.h"

#include "game/race/skyroutes/planning/SkyRouteGeometry.h"
#include "game/race/skyroutes/planning/SkyRouteSnapshot.h"

#include <algorithm>
#include <numeric>

namespace flumeway {

using namespace engine;

namespace {

using Items = std::vector<SkyRouteItem>;
using Events = std::vector<SkyRouteAirEvent>;

bool HasAirItem(const SkyRoute& route, const SkyAirItemPlan& item) {
    return std::ranges::count(route.airItems, item.itemIndex, &SkyRouteAirItem::itemIndex) > 0;
}

// Of the flight, at which it passes the place; 0: none.
int FindNearestStep(const std::vector<Vector3>& arc, Vector3 place) {
    int nearest = 0;
    float best = Infinity;
    // The launch and the last point are left out, so 0 can stand for none; an arc of fewer than
    // three points gives it too.
    for (size_t i = 1; i + 1 < arc.size(); ++i) {
        const float distance = (arc[i] - place).LengthSquared();
        if (distance < best) best = distance, nearest = int(i);
    }
    return nearest;
}

// A hit is tied to a step number, and a change of speed at or before it would shift where the
// flight is at that step.
bool HasPadAtOrAfter(const SkyRoute& route, int step) {
    return std::ranges::any_of(route.padHits, [&](const SkyRoutePadHit& hit) { return hit.step >= step; });
}

// Earlier events are kept and the new ones go last, where the refly looks for the boost to
// retarget. Their item index is the place the new item will take in `airItems`, so it must be
// appended there before any other.
Events BuildEvents(const SkyRoute& route, const SkyAirItemPlan& item, int step) {
    Events events = route.airEvents;
    for (const SkyAirEffectPlan& effect : item.effects)
        if (effect.kind == ESkyAirEffect::FLIGHT_SPEED)
            events.push_back({.step = step,
                              .airItemIndex = int(route.airItems.size()),
                              .multiplier = effect.multiplier,
                              .duration = effect.duration});
    return events;
}

// The old items up to the slot, and of the new ones those well behind it.
Items MergeItems(const Items& old, size_t slot, float oldLength, const SkyRoute& route, float itemSpacing) {
    constexpr float NEAR_ZERO = SkyRouteConstants::NEAR_ZERO;
    Items merged(old.begin(), old.begin() + ptrdiff_t(slot));
    // Old coins keep their places in the world, so their fractions must follow the new length:
    // 0.25 of 40 metres becomes 0.2 of 50.
    for (SkyRouteItem& item : merged) item.arcT = Clamp01(item.arcT * oldLength / Max(route.arcLength, NEAR_ZERO));
    // With the air item at 20 metres and a spacing of 2, new coins count from 22 metres on; the
    // coin in the slot itself falls out.
    const float behind = old[slot].arcT * oldLength + itemSpacing;
    for (const SkyRouteItem& item : route.items)
        if (item.arcT * route.arcLength >= behind) merged.push_back(item);
    return merged;
}

float GetArcT(const SkyRoute& route, int step) {
    if (route.arcLength <= SkyRouteConstants::NEAR_ZERO) return 0;
    // The arc starts with the launch point, so step 3 needs the first four points.
    const size_t count = Min(size_t(step) + 1, route.neutralArc.size());
    return SkyRouteGeometry::GetPolylineLength({route.neutralArc.data(), count}) / route.arcLength;
}

}  // namespace

void SkyRouteAirItems::Assign(SkyRoutePlan& plan, const SkyRoutePlanSettings& settings, IRouteRandom& random,
                              ISkyAirRouteHost& host, const Limits& limits) {
    if (settings.airItems.empty() || plan.routes.empty()) return;
    SkyRouteAirItems items(plan, random, host, limits);
    items.AssignByRoute(settings.airItems, settings.airProgress);
    items.GuaranteeForcedItems(settings.airItems);
}

void SkyRouteAirItems::AssignByRoute(const std::vector<SkyAirItemPlan>& items, float progress) {
    const size_t most = size_t(Max(1, limits.maxAirItemsPerRoute));
    // The items are shuffled anew for each route, so the limit does not favour those that come
    // first in the configuration.
    for (const auto& route : plan.routes)
        for (const size_t i : ShuffleIndices(items.size())) {
            if (route->airItems.size() >= most) break;
            // A chance of 0.3 at progress 0.5 gives 0.15. As a draw is never 1, a full chance is
            // always wanted, and one of 0 never.
            const bool isWanted = random.Value() < Clamp01(items[i].maxChancePerRoute * progress);
            // An item marked as changing the path ends this pass for its route once it is placed.
            if (isWanted && TryPlace(*route, items[i]) && items[i].affectsPlannedPath) break;
        }
}

void SkyRouteAirItems::GuaranteeForcedItems(const std::vector<SkyAirItemPlan>& items) {
    for (const SkyAirItemPlan& item : items) {
        const auto has = [&](const auto& route) { return HasAirItem(*route, item); };
        // Items that the first pass has placed need nothing more. The others try the routes in
        // random order until one takes them, without regard to the limit for each route.
        if (!item.isForced || std::ranges::any_of(plan.routes, has)) continue;
        for (const size_t i : ShuffleIndices(plan.routes.size()))
            if (TryPlace(*plan.routes[i], item)) break;
    }
}

std::vector<size_t> SkyRouteAirItems::ShuffleIndices(size_t count) {
    std::vector<size_t> indices(count);
    std::iota(indices.begin(), indices.end(), size_t(0));
    // Each place swaps with itself or a later one, and the last has nothing left to draw. Written
    // as `i + 1 < count`, the test also holds for a count of 0.
    for (size_t i = 0; i + 1 < count; ++i) std::swap(indices[i], indices[size_t(random.Range(int(i), int(count)))]);
    return indices;
}

bool SkyRouteAirItems::TryPlace(SkyRoute& route, const SkyAirItemPlan& item) {
    // A swap costs one coin, so a route that has just the minimum is refused: with a minimum of 5
    // it needs at least 6 items.
    if (route.isShapeRoute || HasAirItem(route, item) || int(route.items.size()) <= limits.minItemsPerRoute)
        return false;
    const int slot = PickSlotIndex(route, item);
    if (slot < 0) return false;
    if (item.affectsPlannedPath) return TryPlacePathChanging(route, item, size_t(slot));
    PlaceStatic(route, item, size_t(slot));
    return true;
}

// The last coin stays: a gem may come there.
int SkyRouteAirItems::PickSlotIndex(const SkyRoute& route, const SkyAirItemPlan& item) {
    const int last = int(route.items.size()) - 2;
    if (last < 0) return -1;
    int from = 0, to = last;
    if (item.slot == ESkyAirSlot::MIDDLE) {
        // For 11 items `last` is 9, and fractions 0.3 and 0.7 give the slots 3 to 7. The second
        // clamp starts at `from`, so the range holds at least one slot.
        from = Clamp(RoundToInt(item.slotMinFraction * float(last + 1)), 0, last);
        to = Clamp(RoundToInt(item.slotMaxFraction * float(last + 1)), from, last);
    }
    std::vector<int> usable;
    for (int i = from; i <= to; ++i) {
        const SkyRouteItem& coin = route.items[size_t(i)];
        if (coin.type == ESkyItemType::COIN && coin.arcT * route.arcLength >= item.minLaunchDistance)
            usable.push_back(i);
    }
    if (usable.empty()) return -1;
    return item.slot == ESkyAirSlot::FIRST ? usable.front() : usable[size_t(random.Range(0, int(usable.size())))];
}

void SkyRouteAirItems::PlaceStatic(SkyRoute& route, const SkyAirItemPlan& item, size_t slot) {
    // A copy, since the erase moves the later items forward and a reference would then show
    // another one.
    const SkyRouteItem coin = route.items[slot];
    route.items.erase(route.items.begin() + ptrdiff_t(slot));
    route.airItems.push_back({coin.position, coin.arcT, item.itemIndex});
}

bool SkyRouteAirItems::TryPlacePathChanging(SkyRoute& route, const SkyAirItemPlan& item, size_t slot) {
    if (route.kind == ESkyRouteKind::POOL) return false;
    // Taken by value before the refly, which hangs the route's items anew.
    const Vector3 place = route.items[slot].position;
    const int step = FindNearestStep(route.neutralArc, place);
    if (step == 0 || HasPadAtOrAfter(route, step)) return false;
    const Events events = BuildEvents(route, item, step);
    // No event was added, so the flight stays as it is and a plain swap will do.
    if (events.size() == route.airEvents.size()) {  // it only spins
        PlaceStatic(route, item, slot);
        return true;
    }
    // A successful refly overwrites the route, so its state, items and length are kept first: the
    // snapshot to go back, the other two to merge.
    SkyRouteSnapshot before = SkyRouteSnapshot::Capture(route);
    const Items oldItems = route.items;
    const float oldLength = route.arcLength;
    if (!host.TryReflyAndRebuild(route, events)) return false;
    route.items = MergeItems(oldItems, slot, oldLength, route, limits.itemSpacing);
    // The merge can leave too few coins even though the flight succeeded; then the whole route
    // goes back to its state before the refly.
    if (int(route.items.size()) < limits.minItemsPerRoute) {
        before.Restore(route);
        return false;
    }
    // The item keeps the old coin's place, but its fraction is measured on the new arc.
    route.airItems.push_back({place, GetArcT(route, step), item.itemIndex});
    return true;
}

}  // namespace flumeway
