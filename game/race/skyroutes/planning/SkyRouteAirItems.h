// Puts air items in the place of coins. One that changes the flight has the route flown and laid out anew behind it.
#pragma once

#include "game/race/skyroutes/planning/RouteRandom.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace flumeway {

class ISkyAirRouteHost {
public:
    virtual ~ISkyAirRouteHost() = default;
    // Flies the route with these events and hangs its items anew; false leaves it as it was.
    virtual bool TryReflyAndRebuild(SkyRoute& route, const std::vector<SkyRouteAirEvent>& events) = 0;
};

class SkyRouteAirItems {
public:
    struct Limits {
        int minItemsPerRoute = 0;
        float itemSpacing = 0;
        int maxAirItemsPerRoute = 1;
    };
    static void Assign(SkyRoutePlan& plan, const SkyRoutePlanSettings& settings, IRouteRandom& random,
                       ISkyAirRouteHost& host, const Limits& limits);

private:
    SkyRouteAirItems(SkyRoutePlan& plan, IRouteRandom& random, ISkyAirRouteHost& host, const Limits& limits)
        : plan(plan), random(random), host(host), limits(limits) {}

    void AssignByRoute(const std::vector<SkyAirItemPlan>& items, float progress);
    void GuaranteeForcedItems(const std::vector<SkyAirItemPlan>& items);
    std::vector<size_t> ShuffleIndices(size_t count);
    bool TryPlace(SkyRoute& route, const SkyAirItemPlan& item);
    int PickSlotIndex(const SkyRoute& route, const SkyAirItemPlan& item);  // -1: none
    void PlaceStatic(SkyRoute& route, const SkyAirItemPlan& item, size_t slot);
    bool TryPlacePathChanging(SkyRoute& route, const SkyAirItemPlan& item, size_t slot);

    SkyRoutePlan& plan;
    IRouteRandom& random;
    ISkyAirRouteHost& host;
    const Limits limits;
};

}  // namespace flumeway
