// Follows the player through the routes of one attempt at a race: what it picks up, and when it has left a route.
// Taking the gem in the middle of a shape can bring the rest of the shape with it.
#pragma once

#include "engine/async/Task.h"
#include "game/race/skyroutes/FlyingRouteAnalytics.h"

namespace flumeway {

class CollectableController;

class ISkyAirItemListener {
public:
    virtual ~ISkyAirItemListener() = default;
    virtual void OnAirItemTriggered(int routeIndex, int airItemIndex) = 0;
};

class SkyRouteProgressTracker final : public ISkyAirItemListener,
                                      public std::enable_shared_from_this<SkyRouteProgressTracker> {
public:
    SkyRouteProgressTracker(std::shared_ptr<FlyingRouteAnalytics> analytics, engine::CancelToken cancellationToken)
        : _analytics(std::move(analytics)), _cancellationToken(std::move(cancellationToken)) {}

    void Register(engine::Ref<CollectableController> collectable, int routeIndex, int itemIndex);
    void OnAirItemTriggered(int routeIndex, int airItemIndex) override {
        _analytics->OnAirItemTriggered(routeIndex, airItemIndex);
    }
    void Tick(bool isAirborne, engine::Vector3 playerPosition);
    void EndOpenRoutes();
    bool HasOpenRoutes() const;  // also such that nobody entered
    void Clear() { _items.clear(); }

private:
    struct SkyItemRef {
        engine::Ref<CollectableController> collectable;
        int routeIndex = 0, itemIndex = 0;
    };
    void OnCollected(engine::Ref<CollectableController> collectable);
    void TryChainCollectShape(const SkyItemRef& centre);
    bool IsOpen(int route) const { return _analytics->IsRouteEntered(route) && !_analytics->IsRouteEnded(route); }

    const std::shared_ptr<FlyingRouteAnalytics> _analytics;
    const engine::CancelToken _cancellationToken;
    std::vector<SkyItemRef> _items;
};

struct SkyShapeChainCollect {
    // One after the other, each for one coin.
    static void Run(std::vector<engine::Ref<CollectableController>> collectables, float homeSpeed,
                    engine::CancelToken token);
};

}  // namespace flumeway
