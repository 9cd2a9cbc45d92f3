// Makes pickups and air items of a plan, a few in each frame.
#pragma once

#include "engine/async/Task.h"
#include "game/race/skyroutes/SkyRouteProgressTracker.h"

namespace engine {
class SceneObject;
}

namespace flumeway {

class FlyingRouteRules;

class SkyRouteSpawner {
public:
    struct Job {
        std::shared_ptr<const SkyRoutePlan> plan;
        engine::Ref<engine::SceneObject> container;  // that all stands below
        std::shared_ptr<SkyRouteProgressTracker> tracker;
        float budgetMilliseconds = 0;  // of each frame
    };
    // How many pickups came of each route. Cancelling ends it; what stands already stays.
    static engine::Task<std::vector<int>> SpawnAsync(engine::Ref<FlyingRouteRules> rules, Job job, engine::CancelToken);

private:
    static bool SpawnItem(const FlyingRouteRules& rules, const Job& job, const SkyRoute& route, int itemIndex);
    static void SpawnAirItems(const FlyingRouteRules& rules, const Job& job, const SkyRoute& route);
};

}  // namespace flumeway
