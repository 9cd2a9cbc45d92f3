// Sky routes are drawn from the date, and so from how long the start took. For measurements that are to be compared the
// next race's are drawn anew, always from the same moment.
#pragma once

#include "engine/core/Time.h"
#include "game/race/skyroutes/TrackSkyRoutes.h"
#include "game/race/track/SceneManager.h"
#include "tests/support/Ride.h"

namespace flumeway {

inline int DrawSameSkyRoutes(const Ride& ride) {  // and counts what floats along them
    constexpr int64_t Moment = 639'050'000'000'000'000;
    TrackSkyRoutes& routes = SceneManager::Instance()->SkyRoutes();
    routes.TryReplanSkyRoutesBeforeSpawn();
    ride.Until([&] {
        engine::Time::SetUtcForTests(Moment);
        return routes.Plan() != nullptr;
    });
    size_t items = 0;
    for (const auto& route : routes.Plan()->routes) items += route->items.size();
    return int(items);
}

}  // namespace flumeway
