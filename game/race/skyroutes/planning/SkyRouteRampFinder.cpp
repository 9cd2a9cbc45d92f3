/*
 * Looks along each lane for marked lips with a wide enough gap behind them, flies an unsteered
 * jump from each, and makes a route of those that come down well further along the same lane.
 * SimulateRampFlight leaves its arc and arrival velocity in members, which TryBuildRampRoute reads
 * for its checks and for the route, so no other flight may come in between. A refused jump is
 * counted in the plan by its reason.
 */
#include "game/race/skyroutes/planning/SkyRouteRampFinder.h"

#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/planning/SkyRouteFlight.h"
#include "game/race/skyroutes/planning/SkyRouteGeometry.h"

namespace flumeway {

using namespace engine;
using enum ESkyRouteRejection;

SkyRoutePlan::Routes SkyRouteRampFinder::FindRampRoutes() {
    SkyRoutePlan::Routes routes;
    // The first and last samples are left out because a lip needs a neighbour on both sides: the
    // one before gives the heading, the one after the width of the gap.
    for (int lane = 0; lane < int(planning.lanes.size()); ++lane)
        for (int i = 1; i < planning.lanes[size_t(lane)].Count() - 1; ++i)
            if (IsRampGap(planning.lanes[size_t(lane)], i))
                if (auto route = TryBuildRampRoute({lane, i})) routes.push_back(std::move(route));
    SkyRoutePlanning::SortBestFirst(routes);
    return routes;
}

bool SkyRouteRampFinder::IsRampGap(const SkyLane& lane, int lip) const {
    return lane[lip].flags & ESkyTubeFlags::RAMP_LIP &&
           Distance(lane[lip].position, lane[lip + 1].position) >= planning.rules.rampGapMinDistance;
}

std::shared_ptr<SkyRoute> SkyRouteRampFinder::TryBuildRampRoute(Place lip) {
    const auto refuse = [&](ESkyRouteRejection reason) {
        planning.plan.AddRejection(reason);
        return nullptr;
    };
    const SkyLaneSample& from = planning.At(lip);
    if (SkyRouteGeometry::IsBannedLaunch(from.flags)) return refuse(BANNED_LAUNCH);
    // The heading comes from the last step of the slide up to the lip, not from the forward
    // direction stored in the lip's sample. It is not normalised, so its length is that of the
    // step.
    const Vector3 forward = from.position - planning.At({lip.lane, lip.sample - 1}).position;
    const int landing =
        SimulateRampFlight(lip, SkyRouteJumpLaunchModel::GetRampLaunchVelocity(forward, planning.rules));
    if (landing < 0) return refuse(NO_LANDING);
    const SkyLaneSample& touchdown = planning.At({lip.lane, landing});
    if (SkyRouteGeometry::GetLandingAngle(_arrivalVelocity, touchdown.forward) > planning.rules.aimMaxLandingDegrees)
        return refuse(AIM_LANDING_ANGLE);
    if (!planning.clearance.IsArcClearBetween(lip.lane, lip.sample, lip.lane, landing, _arcBuffer))
        return refuse(CLEARANCE);

    auto route = planning.NewRoute(ESkyRouteKind::SINGLE_LANE, lip, {lip.lane, landing}, _arcBuffer);
    route->isRampLaunch = true;
    // NewRoute has filled in the sample's own forward direction. This must be replaced before
    // BuildBand, which takes its launch velocity from it.
    route->launchForward = forward;
    route->skippedTrack = touchdown.distance - from.distance;
    // Skipping 60 of slide with an arc of 40 scores 1.5. An arc shorter than 1 counts as 1, so
    // that it cannot blow up the score.
    route->score = route->skippedTrack / Max(1.0f, route->arcLength);
    planning.BuildBand(*route);
    return route;
}

int SkyRouteRampFinder::SimulateRampFlight(Place lip, Vector3 velocity) {
    FlightArcSimulator simulator(planning.arcParams);
    simulator.Reset(planning.LaunchPoint(lip), velocity, ESkyArcMode::NEUTRAL);
    _arcBuffer.assign(1, simulator.position);
    for (int steps = SkyRouteFlight::GetMaxSteps(planning.rules.maxFlightSeconds, planning.arcParams); steps > 0;
         --steps) {
        _arcBuffer.push_back(simulator.Step());
        // A rising rider cannot touch down, which keeps the slide close behind the lip from ending
        // the flight at once.
        const int touchdown = simulator.velocity.y < 0 ? TryFindTouchdown(lip, simulator.position) : -1;
        _arrivalVelocity = simulator.velocity;
        if (touchdown >= 0) return touchdown;
    }
    return -1;
}

int SkyRouteRampFinder::TryFindTouchdown(Place lip, Vector3 point) const {
    const SkyLane& lane = planning.lanes[size_t(lip.lane)];
    int found = -1;
    // Starts at the allowed radius and shrinks with each hit, so the nearest sample in reach wins,
    // and the earlier one where two are equally near.
    float best = planning.rules.landingRadius;
    for (int i = lip.sample + 1; i < lane.Count(); ++i) {
        if (lane[i].IsTunnel() && lane[i].roofHeight <= 0) continue;
        const Vector3 surface = lane[i].Surface();
        const float distance = SkyRouteGeometry::GetHorizontalDistance(point, surface);
        if (distance < best && Abs(point.y - surface.y) <= planning.rules.landingHeightMargin)
            best = distance, found = i;
    }
    return found;
}

}  // namespace flumeway
