#include "game/race/skyroutes/SkyRouteSpawner.h"

#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/space/Collider.h"
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/SkyAirItem.h"
#include "game/race/skyroutes/SkyAirItemsProvider.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/CollectableSpawnManager.h"

#include <stdexcept>

namespace flumeway {

using namespace engine;

namespace {

CollectableType GetCollectableType(ESkyItemType type) {
    return type == ESkyItemType::GEM        ? CollectableType::Gems
           : type == ESkyItemType::POWER_UP ? CollectableType::PowerUps
                                            : CollectableType::Coins;
}

}  // namespace

Task<std::vector<int>> SkyRouteSpawner::SpawnAsync(Ref<FlyingRouteRules> rules, Job job, CancelToken) {
    std::vector<int> counts;
    double begin = Time::RealNow();
    for (const auto& route : job.plan->routes) {
        counts.push_back(0);
        for (int i = 0; i < int(route->items.size()); ++i) {
            counts.back() += SpawnItem(*rules, job, *route, i);
            if ((Time::RealNow() - begin) * 1000 < job.budgetMilliseconds) continue;
            co_await NextFrame();
            begin = Time::RealNow();
        }
        SpawnAirItems(*rules, job, *route);
    }
    co_return counts;
}

bool SkyRouteSpawner::SpawnItem(const FlyingRouteRules& rules, const Job& job, const SkyRoute& route, int itemIndex) {
    const SkyRouteItem& item = route.items[size_t(itemIndex)];
    const Ref<CollectableController> made = CollectableSpawnManager::Instance()->SpawnCollectable(
        GetCollectableType(item.type), item.position, Quaternion::Identity(), job.container.Get(), false);
    if (!made) return false;
    made->ConfigureForSkyRoute(rules.GetSkyPickupRadius(), SkyRouteConstants::PICKUP_RADIUS);
    if (item.type != ESkyItemType::POWER_UP)
        made->Owner().SetLocalScale(made->Owner().LocalScale() * rules.skyItemScale);
    job.tracker->Register(made, route.routeIndex, itemIndex);
    return true;
}

void SkyRouteSpawner::SpawnAirItems(const FlyingRouteRules& rules, const Job& job, const SkyRoute& route) {
    for (int i = 0; i < int(route.airItems.size()); ++i) {
        const SkyRouteAirItem& item = route.airItems[size_t(i)];
        const SkyAirItemPlan* const plan = job.plan->FindAirItemPlan(item.itemIndex);
        const Ref<SceneObject> prefab = plan ? rules.TryGetAirItemPrefab(plan->id) : nullptr;
        if (!prefab) continue;
        Vector3 heading;
        if (route.band) route.band->EvaluateNeutral(item.arcT, heading);
        SceneObject& made = Copy(*prefab, item.position, Quaternion::LookRotation(heading), job.container.Get());
        made.SetLocalScale(made.LocalScale() * (rules.skyItemScale * plan->scale));
        if (const Ref<SkyAirItem> airItem = made.GetComponent<SkyAirItem>()) {
            airItem->Init(*plan, route.routeIndex, i, job.tracker);
        } else {
            Destroy(&made);
            SkyAirItemsProvider::Report("Air item prefab has no SkyAirItem: " + plan->id);
        }
    }
}

}  // namespace flumeway
