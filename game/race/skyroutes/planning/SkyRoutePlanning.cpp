/*
 * Does the groundwork that the searches share: where a jump starts, how fast it leaves, how a
 * finished arc becomes a route, and how routes are ranked. NewRoute has to come before BuildBand,
 * which reads the launch position and heading stored in the route, and a score has to be set
 * before the routes are sorted.
 */
#include "game/race/skyroutes/planning/SkyRoutePlanning.h"

#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/planning/SkyRouteFlight.h"
#include "game/race/skyroutes/planning/SkyRouteGeometry.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

Vector3 SkyRoutePlanning::LaunchPoint(Place place) const {
    return At(place).position + Vector3::Up() * rules.launchHeight;
}

Vector3 SkyRoutePlanning::JumpVelocity(Place place) const {
    return SkyRouteJumpLaunchModel::GetLaunchVelocity(At(place).forward, rules);
}

std::shared_ptr<SkyRoute> SkyRoutePlanning::NewRoute(ESkyRouteKind kind, Place launch, Place landing,
                                                     const std::vector<Vector3>& arc) const {
    // Launching from sample 30 of 61 gives a progress of 30 / 60 = 0.5. A lane with a single
    // sample gives 0 instead of a division by zero.
    const int lastSample = lanes[size_t(launch.lane)].Count() - 1;
    auto route = std::make_shared<SkyRoute>();
    route->kind = kind;
    route->laneIndex = launch.lane;
    route->launchSampleIndex = launch.sample;
    route->landingLaneIndex = landing.lane;
    route->landingSampleIndex = landing.sample;
    route->levelLaunchProgress = lastSample > 0 ? float(launch.sample) / float(lastSample) : 0;
    // The arc must hold at least one point, since an empty vector has no front or back.
    route->launchPosition = arc.front();
    route->landingPosition = arc.back();
    route->launchForward = At(launch).forward;
    route->exitForward = SkyRouteGeometry::GetExitForward(arc);
    route->neutralArc = arc;
    route->arcLength = SkyRouteGeometry::GetPolylineLength(arc);
    return route;
}

void SkyRoutePlanning::BuildBand(SkyRoute& route) const {
    const Vector3 velocity = SkyRouteFlight::GetLaunchVelocity(route, route.launchForward, rules);
    route.band = SkyRouteFlight::BuildBand(route, route.launchPosition, velocity, arcParams);
}

void SkyRoutePlanning::SortBestFirst(SkyRoutePlan::Routes& routes) {
    // Routes with equal scores keep the order in which they were found.
    std::ranges::stable_sort(routes, std::ranges::greater(), [](const auto& route) { return route->score; });
}

}  // namespace flumeway
