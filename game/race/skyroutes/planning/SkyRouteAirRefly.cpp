/*
 * Flies a route again after its air events have changed and looks for a new landing on the same
 * lane, at the old sample or farther on. The first attempt flies freely; later ones add an event
 * that steers towards samples ever farther ahead. Each flight must land in time, at a shallow
 * enough angle and with a clear arc, and the first to pass is written into the route. Until then
 * only the route's events change, and they are put back if every attempt fails.
 */
#include "game/race/skyroutes/planning/SkyRouteAirRefly.h"

#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/planning/SkyRouteFlight.h"
#include "game/race/skyroutes/planning/SkyRouteGeometry.h"

namespace flumeway {

using namespace engine;

const SkyLane* SkyRouteAirRefly::TryGetLanding(const SkyRoute& route) const {
    // A negative landing lane means that the route comes down on the lane it left.
    const int lane = route.landingLaneIndex >= 0 ? route.landingLaneIndex : route.laneIndex;
    if (lane < 0 || size_t(lane) >= planning.lanes.size()) return nullptr;
    const SkyLane* const found = &planning.lanes[size_t(lane)];
    return route.landingSampleIndex >= 0 && route.landingSampleIndex < found->Count() ? found : nullptr;
}

// Near ones closely, then far ones in long strides. Attempt 0 has no target.
int SkyRouteAirRefly::GetTargetIndex(int landingIndex, int attempt) const {
    const FlyingRouteRules& rules = planning.rules;
    const int near = Min(attempt, rules.airReflyNearTargets);
    // With three near targets, strides of 4 and 20 and a landing at 100, attempts 1 to 3 aim at
    // 104, 108 and 112, and attempt 4 at 132.
    return landingIndex + near * rules.airReflyNearStride + (attempt - near) * rules.airReflyFarStride;
}

// The steering is an event of its own beside the boost, at the same step and for the same item. A
// route that already aims keeps its own turning rate and delay; others take those of the rules.
SkyRouteAirEvent SkyRouteAirRefly::Retarget(const SkyRoute& route, const SkyRouteAirEvent& boost,
                                            const SkyLaneSample& target) const {
    const FlyingRouteRules& rules = planning.rules;
    return {.step = boost.step,
            .airItemIndex = boost.airItemIndex,
            .hasRetarget = true,
            .retargetPosition = target.position,
            .retargetYawRate = route.hasAimTarget ? route.aimMaxYawRate : rules.aimMaxYawDegreesPerSecond,
            .retargetDelay = route.hasAimTarget ? route.aimSteerDelay : rules.aimSteerDelaySeconds};
}

bool SkyRouteAirRefly::TryRefly(SkyRoute& route, const Events& events) {
    const FlyingRouteRules& rules = planning.rules;
    SkyRoutePlan& plan = planning.plan;
    const SkyLane* const lane = TryGetLanding(route);
    // Without events there would be no last one to retarget below.
    if (!lane || events.empty()) {
        plan.AddAirRefusal(ESkyAirRefusal::LANDING);
        return false;
    }
    const Events before = route.airEvents;
    const int landing = route.landingSampleIndex, last = lane->Count() - 1;
    if (GetTargetIndex(landing, 1) > last) ++plan.airNoSlideAheadCount;

    bool wasBlocked = false, fliesTooFar = false;
    for (int attempt = 0; attempt <= rules.airReflyNearTargets + rules.airReflyFarTargets; ++attempt) {
        // The free flight may land anywhere from the old sample to the lane's end.
        Landings landings{*lane, landing, last};
        // Set afresh in each round, or the targets of failed attempts would pile up.
        route.airEvents = events;
        if (attempt > 0) {
            const int target = GetTargetIndex(landing, attempt), window = rules.airReflyTargetWindowSamples;
            if (target > last) break;
            // The window round the target is cut off at the old landing, so a refly never lands
            // farther back than before; the upper cut keeps it on the lane.
            landings.first = Max(target - window, landing);
            landings.last = Min(target + window, last);
            route.airEvents.push_back(Retarget(route, events.back(), (*lane)[target]));
            ++plan.airAttemptCount;
        }
        Flight flight;
        const std::optional<ESkyAirRefusal> refusal = TryFly(route, landings, flight);
        if (!refusal) {
            Commit(route, *lane, flight);
            if (attempt > 0) ++plan.airRetargetCount;
            return true;
        }
        // A blocked arc in any attempt outranks the other reasons, while a flight out of time
        // counts only for the free attempt. Whatever remains, such as too steep an angle, is
        // reported as a landing refusal.
        wasBlocked |= refusal == ESkyAirRefusal::CLEARANCE;
        if (attempt > 0) ++plan.airAttemptFailures[size_t(*refusal)];
        else fliesTooFar = refusal == ESkyAirRefusal::TIME;
    }
    route.airEvents = before;
    plan.AddAirRefusal(wasBlocked    ? ESkyAirRefusal::CLEARANCE
                       : fliesTooFar ? ESkyAirRefusal::TIME
                                     : ESkyAirRefusal::LANDING);
    return false;
}

// The order matters: the flight must have found its landing before the slide's direction there can
// be read, and the clearance test needs that index as well. An empty result means success.
std::optional<ESkyAirRefusal> SkyRouteAirRefly::TryFly(const SkyRoute& route, const Landings& landings,
                                                       Flight& flight) const {
    if (!TryFlyToLanding(route, landings, flight)) return ESkyAirRefusal::TIME;
    const Vector3 slide = landings.lane[flight.landing].forward;
    if (SkyRouteGeometry::GetLandingAngle(flight.arrivalVelocity, slide) > planning.rules.aimMaxLandingDegrees)
        return ESkyAirRefusal::ANGLE;
    if (!IsArcClear(route, flight)) return ESkyAirRefusal::CLEARANCE;
    return {};
}

bool SkyRouteAirRefly::TryFlyToLanding(const SkyRoute& route, const Landings& landings, Flight& flight) const {
    int lastPadStep = 0;
    for (const SkyRoutePadHit& hit : route.padHits) lastPadStep = Max(lastPadStep, hit.step);
    flight.launchVelocity = SkyRouteFlight::GetLaunchVelocity(route, planning.rules);
    FlightArcSimulator simulator = SkyRouteFlight::Launch(route, route.launchPosition, flight.launchVelocity,
                                                          ESkyArcMode::NEUTRAL, planning.arcParams);
    // The launch point is entry 0, so an index in the arc equals the step number.
    flight.arc.assign(1, route.launchPosition);
    const int steps =
        SkyRouteFlight::GetMaxSteps(SkyRouteFlight::GetMaxFlightSeconds(route, planning.rules), planning.arcParams);
    for (int step = 1; step <= steps; ++step) {
        flight.arc.push_back(simulator.Step());
        SkyRouteFlight::AfterStep(simulator, route, step);
        // No landing counts up to the last pad hit or while the flight still rises; otherwise it
        // could end on a slide it merely passes on its way to a bounce.
        if (step <= lastPadStep || simulator.velocity.y > 0) continue;
        flight.landing = FindLandedSample(route, landings, simulator.position);
        flight.arrivalVelocity = simulator.velocity;
        if (flight.landing >= 0) return true;
    }
    return false;
}

// Returns the first sample in the window that fits, not the nearest. The route's own landing is
// exempt from the ban on certain tubes, and for an aimed route it is measured from the aim target
// instead of the middle line.
int SkyRouteAirRefly::FindLandedSample(const SkyRoute& route, const Landings& landings, Vector3 point) const {
    const FlyingRouteRules& rules = planning.rules;
    for (int i = landings.first; i <= landings.last; ++i) {
        const SkyLaneSample& sample = landings.lane[i];
        const bool isOwn = i == route.landingSampleIndex;
        if (!isOwn && SkyRouteGeometry::IsBannedLanding(sample.flags)) continue;
        const Vector3 place = isOwn && route.hasAimTarget ? route.aimTarget : sample.position;
        if (SkyRouteGeometry::IsValidTubeLanding(point, place, rules.airReflyLandingRadius,
                                                 rules.airReflyLandingHeightMargin))
            return i;
    }
    return -1;
}

bool SkyRouteAirRefly::IsArcClear(const SkyRoute& route, const Flight& flight) const {
    const int landingLane = route.landingLaneIndex >= 0 ? route.landingLaneIndex : route.laneIndex;
    // An aimed route is tested with both its launch and its landing lane, which may differ; the
    // others with the launch lane alone.
    return route.hasAimTarget
               ? planning.clearance.IsArcClearBetween(route.laneIndex, route.launchSampleIndex, landingLane,
                                                      flight.landing, flight.arc)
               : planning.clearance.IsArcClear(route.laneIndex, route.launchSampleIndex, flight.landing, flight.arc);
}

void SkyRouteAirRefly::Commit(SkyRoute& route, const SkyLane& lane, Flight& flight) const {
    // Must come before the index is overwritten: a landing moved from 200 to 230 metres along the
    // lane adds 30 to the skipped track.
    route.skippedTrack += lane[flight.landing].distance - lane[route.landingSampleIndex].distance;
    route.landingSampleIndex = flight.landing;
    route.neutralArc = std::move(flight.arc);
    // Read from the route, since the flight's arc has been moved away; it is the point where the
    // rider came down, not the lane's sample.
    route.landingPosition = route.neutralArc.back();
    route.exitForward = SkyRouteGeometry::GetExitForward(route.neutralArc);
    route.arcLength = SkyRouteGeometry::GetPolylineLength(route.neutralArc);
    // The band is built anew from the same launch velocity, as the old edges belong to the flight
    // before the change. The route's items are left for the caller to renew.
    route.band = SkyRouteFlight::BuildBand(route, route.launchPosition, flight.launchVelocity, planning.arcParams);
}

}  // namespace flumeway
