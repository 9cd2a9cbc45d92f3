/*
 * Turns a planned route into a simulated flight: a launch velocity from the slide's direction,
 * then the steering, pad bounces and air events on the way. The structs hold no state; what
 * changes in flight lives in the simulator that is handed through. Launch sets it up, and from
 * then on AfterStep has to follow each Step with the matching step number, as SimulateEdge does.
 * BuildBand runs SimulateEdge twice to put a lower and an upper edge around the neutral arc.
 */
#include "game/race/skyroutes/planning/SkyRouteFlight.h"

#include "game/race/skyroutes/FlyingRouteRules.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

// Compared with squared lengths, so a direction counts as missing below a length of 0.01.
constexpr float FORWARD_EPSILON = 0.0001f;

Vector3 DirectionOf(Vector3 way) {
    return way.LengthSquared() < FORWARD_EPSILON ? Vector3::Forward() : way.Normalized();
}

// A jump off a steep slide keeps its horizontal speed (`rebuilds`), one off a ramp does not.
Vector3 BuildVelocity(Vector3 slideForward, const FlyingRouteRules& rules, bool rebuilds, float localSpeed) {
    constexpr float HORIZ_REBUILD_RATIO = 0.85f;
    const Vector3 direction = DirectionOf(slideForward);
    const float speed = localSpeed / rules.playerJumpZSpeedDivisor;
    const Vector3 turned = Quaternion::LookRotation(direction) * Vector3{0, rules.jumpLocalVerticalBias, speed};
    Vector2 level = turned.XZ();
    // A tilted slide takes away level speed: with no vertical bias, a 45 degree slope leaves about
    // 0.71 of it, below 0.85, so the full speed is restored along the level direction; at 20
    // degrees 0.94 remains and is kept. A vertical slide has no level direction, and DirectionOf
    // then supplies world forward.
    if (rebuilds && level.LengthSquared() < HORIZ_REBUILD_RATIO * speed * HORIZ_REBUILD_RATIO * speed)
        level = DirectionOf({direction.x, 0, direction.z}).XZ() * speed;
    level *= rules.planningLaunchSpeedFactor;
    // The height of the turned vector is dropped: the rise is the configured speed, however steep
    // the slide.
    return {level.x, rules.jumpVerticalSpeed, level.y};
}

void AimAt(FlightArcSimulator& simulator, const SkyRoute& route, size_t nextPad) {
    simulator.SetAimTarget(nextPad < route.padHits.size() ? route.padHits[nextPad].position : route.aimTarget,
                           route.aimMaxYawRate, route.aimSteerDelay);
}

void ApplyAirEvents(FlightArcSimulator& simulator, const SkyRoute& route, int step) {
    for (const SkyRouteAirEvent& event : route.airEvents) {
        if (event.step != step) continue;
        if (event.hasRetarget)
            simulator.SetAimTarget(event.retargetPosition, event.retargetYawRate, event.retargetDelay);
        else simulator.ApplySpeedModifier(event.multiplier, event.duration);
    }
}

}  // namespace

Vector3 SkyRouteJumpLaunchModel::GetLaunchVelocity(Vector3 slideForward, const FlyingRouteRules& rules) {
    return BuildVelocity(slideForward, rules, true, rules.jumpTubeLocalSpeed);
}

Vector3 SkyRouteJumpLaunchModel::GetRampLaunchVelocity(Vector3 slideForward, const FlyingRouteRules& rules) {
    return BuildVelocity(slideForward, rules, false, rules.rampTubeLocalSpeed);
}

Vector3 SkyRouteFlight::GetLaunchVelocity(const SkyRoute& route, Vector3 launchForward, const FlyingRouteRules& rules) {
    return route.isRampLaunch ? SkyRouteJumpLaunchModel::GetRampLaunchVelocity(launchForward, rules)
                              : SkyRouteJumpLaunchModel::GetLaunchVelocity(launchForward, rules);
}

Vector3 SkyRouteFlight::GetLaunchVelocity(const SkyRoute& route, const FlyingRouteRules& rules) {
    const bool hasForward = route.launchForward.LengthSquared() > FORWARD_EPSILON;
    return GetLaunchVelocity(route, hasForward ? route.launchForward : route.exitForward, rules);
}

FlightArcSimulator SkyRouteFlight::Launch(const SkyRoute& route, Vector3 launchPoint, Vector3 launchVelocity,
                                          ESkyArcMode mode, const FlightArcParams& params) {
    FlightArcSimulator simulator(params);
    simulator.Reset(launchPoint, launchVelocity, mode);
    ApplySteering(simulator, route);
    return simulator;
}

void SkyRouteFlight::ApplySteering(FlightArcSimulator& simulator, const SkyRoute& route) {
    if (route.hasAimTarget) AimAt(simulator, route, 0);
    else simulator.SetYawRate(route.yawRate);
}

void SkyRouteFlight::AfterStep(FlightArcSimulator& simulator, const SkyRoute& route, int step) {
    // Air events come first, so on a step that has both, a pad's new aim is set after a retarget.
    ApplyAirEvents(simulator, route, step);
    const auto hit = std::ranges::find(route.padHits, step, &SkyRoutePadHit::step);
    if (hit == route.padHits.end()) return;
    simulator.ApplyPadBoost(hit->forward, hit->yForce);
    // With two pads, hitting the first aims at the second, and hitting the second gives index 2,
    // past the end, which selects the route's final target.
    if (route.hasAimTarget) AimAt(simulator, route, size_t(hit - route.padHits.begin()) + 1);
}

float SkyRouteFlight::GetMaxFlightSeconds(const SkyRoute& route, const FlyingRouteRules& rules) {
    if (route.kind == ESkyRouteKind::POOL) return rules.poolMaxFlightSeconds;
    // Each pad grants another full flight: two pads allow three times maxFlightSeconds. The extra
    // for air events is added once, however many there are.
    return float(route.padHits.size() + 1) * rules.maxFlightSeconds +
           (route.airEvents.empty() ? 0 : rules.airBoostExtraFlightSeconds);
}

int SkyRouteFlight::GetMaxSteps(float seconds, const FlightArcParams& params) {
    return CeilToInt(seconds / params.fixedDeltaTime);
}

std::vector<Vector3> SkyRouteFlight::SimulateEdge(const SkyRoute& route, Vector3 launchPoint, Vector3 launchVelocity,
                                                  int steps, ESkyArcMode mode, const FlightArcParams& params) {
    FlightArcSimulator simulator = Launch(route, launchPoint, launchVelocity, mode, params);
    // The launch point is entry 0, so entry n is the position after step n, before that step's
    // bounce or retarget acts.
    std::vector<Vector3> points{launchPoint};
    points.reserve(size_t(steps) + 1);
    for (int step = 1; step <= steps; ++step) {
        points.push_back(simulator.Step());
        AfterStep(simulator, route, step);
    }
    return points;
}

std::shared_ptr<const SkyArcBand> SkyRouteFlight::BuildBand(const SkyRoute& route, Vector3 launchPoint,
                                                            Vector3 launchVelocity, const FlightArcParams& params) {
    const ESkyArcMode lower = params.verticalDiveEnabled ? ESkyArcMode::DIVE
                              : params.tiltEnabled       ? ESkyArcMode::TILT_DIVE
                                                         : ESkyArcMode::NEUTRAL;
    const ESkyArcMode upper = params.tiltEnabled ? ESkyArcMode::TILT_GLIDE : ESkyArcMode::NEUTRAL;
    // One step fewer than the neutral arc has points, so both edges get as many points as it has
    // and equal indexes mean equal flight time.
    const int steps = int(route.neutralArc.size()) - 1;
    const auto edge = [&](ESkyArcMode mode) {
        return SimulateEdge(route, launchPoint, launchVelocity, steps, mode, params);
    };
    return std::make_shared<SkyArcBand>(route.neutralArc, edge(lower), edge(upper));
}

void SkyRouteNeutralSnap::SnapItemsToNeutralArc(SkyRoute& route) {
    if (!route.band) return;
    // Only arcT decides the new place, so side offsets and heights are lost, and arcT must be
    // final before this runs.
    for (SkyRouteItem& item : route.items) item.position = route.band->EvaluateNeutral(item.arcT);
}

}  // namespace flumeway
