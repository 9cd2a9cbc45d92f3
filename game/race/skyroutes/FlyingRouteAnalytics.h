// Tells the analytics what becomes of a race's flight routes, and knows which of them the player entered and left. One
// for each attempt at a race.
#pragma once

#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace engine {
// A declaration is enough here, as the header names Json only in references and as a return type;
// code that builds or reads a payload needs the full type.
class Json;
}

namespace flumeway {

// The way out for the events of FlyingRouteAnalytics. The payload is a local of the calling
// method, so an implementation that needs it after Track returns must copy it.
class IFlyingRouteAnalyticsSink {
public:
    // Needed because the sink is destroyed through a unique_ptr to this base.
    virtual ~IFlyingRouteAnalyticsSink() = default;
    virtual void Track(std::string_view eventName, const engine::Json& payload) = 0;
};

class TolvexFlyingRouteAnalyticsSink final : public IFlyingRouteAnalyticsSink {
public:
    void Track(std::string_view eventName, const engine::Json& payload) override;
};

class FlyingRouteAnalytics {
public:
    // Takes over the sink, which must not be null: it is called without a test.
    FlyingRouteAnalytics(std::unique_ptr<IFlyingRouteAnalyticsSink> sink, uint32_t routeSeed, uint32_t levelSeed,
                         int cupIndex, int laneCount)
        : _sink(std::move(sink)),
          _routeSeed(routeSeed),
          _levelSeed(levelSeed),
          _cupIndex(cupIndex),
          _laneCount(laneCount) {}

    void TrackSpawned(const SkyRoutePlan& plan);  // once
    void OnItemCollected(int route, int item);
    void OnAirItemTriggered(int route, int airItem);
    void OnRouteEnded(int route);

    int GetRouteCount() const { return int(_routes.size()); }
    // Does not check the index, so ask only for 0 up to GetRouteCount() - 1. The route lives at
    // least as long as this object, which shares its ownership.
    const SkyRoute& GetRoute(int i) const { return *_routes[size_t(i)].route; }
    // False for an unknown index too, hence for any index before TrackSpawned.
    bool IsRouteEntered(int i) const { return Has(i) && _routes[size_t(i)].isEntered; }
    bool IsRouteEnded(int i) const { return Has(i) && _routes[size_t(i)].isEnded; }
    static const char* GetKindName(ESkyRouteKind kind);

private:
    // State of one route, at the same index as in the plan. isEnded is set only where isEntered
    // already is.
    struct Progress {
        std::shared_ptr<const SkyRoute> route;
        bool isEntered = false, isEnded = false;
        int collected = 0, airTriggered = 0;
    };
    bool Has(int i) const { return i >= 0 && i < GetRouteCount(); }
    engine::Json NewPayload() const;
    std::string GetAirItemId(int itemIndex) const;
    std::string CountAirItems() const;

    const std::unique_ptr<IFlyingRouteAnalyticsSink> _sink;
    const uint32_t _routeSeed, _levelSeed;
    const int _cupIndex, _laneCount;
    std::vector<Progress> _routes;
    // A copy, so names can still be looked up when the plan is gone.
    std::vector<SkyAirItemPlan> _airItemPlans;
    bool _hasSpawnedTracked = false;
};

}  // namespace flumeway
