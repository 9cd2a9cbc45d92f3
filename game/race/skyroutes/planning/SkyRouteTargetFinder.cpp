/*
 * Finds steered jumps from a lane to places further down the course. The constructor measures the
 * lanes, lists the landing places and records one sample fall. For each allowed launch,
 * FindShortcuts then gathers targets with cheap tests, flies towards the straightest few and keeps
 * the best route per pair of tubes. A simulated flight leaves its arc and arrival velocity in
 * members that FinishRoute reads, so the two must follow each other directly.
 */
#include "game/race/skyroutes/planning/SkyRouteTargetFinder.h"

#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/planning/SkyRouteFlight.h"
#include "game/race/skyroutes/planning/SkyRouteGeometry.h"

#include <algorithm>

namespace flumeway {

using namespace engine;
using enum ESkyRouteRejection;

SkyRouteTargetFinder::SkyRouteTargetFinder(const SkyRoutePlanning& planning) : planning(planning) {
    constexpr size_t ARC_BUFFER_CAPACITY = 512;
    _arcBuffer.reserve(ARC_BUFFER_CAPACITY);
    for (int lane = 0; lane < int(planning.lanes.size()); ++lane) {
        const SkyLane& samples = planning.lanes[size_t(lane)];
        // At least 1, because Progress divides by it.
        _laneLengths.push_back(Max(1.0f, samples.Length()));
        // The new entries are zero, which is UNCHECKED.
        _launchChecks.emplace_back(samples.samples.size());
        for (int i = 0; i < samples.Count(); i += Max(1, planning.rules.aimTargetStrideSamples))
            _landings.push_back({lane, i});
    }
    // The lower of both limits, so that the aim never asks for a faster turn than the flight
    // parameters grant.
    _aimYawRate =
        Max(0.0f, Min(planning.rules.aimMaxYawDegreesPerSecond, planning.arcParams.maxAirYawDegreesPerSecond));
    BuildDropTable();
}

// Lanes.

std::vector<SkyRoutePlanning::Place> SkyRouteTargetFinder::LaunchesOf(int lane) const {
    const FlyingRouteRules& rules = planning.rules;
    std::vector<Place> launches;
    // A lane index out of range counts as an empty lane and gives no launches.
    const int count = lane >= 0 && size_t(lane) < planning.lanes.size() ? planning.lanes[size_t(lane)].Count() : 0;
    if (count < MIN_LANE_SAMPLES) return launches;
    // With 100 samples, 5 kept free at the start, 10 at the end and a stride of 4, the launches
    // are 5, 9 and so on up to 89.
    for (int i = rules.minLaunchFromStartSamples; i < count - rules.minLaunchBeforeEndSamples;
         i += Max(1, rules.aimLaunchStrideSamples))
        launches.push_back({lane, i});
    return launches;
}

float SkyRouteTargetFinder::GetSkippedTrack(Place launch, Place target) const {
    if (launch.lane == target.lane) return planning.At(target).distance - planning.At(launch).distance;
    // Lanes differ in length, so progress is compared and measured on the launch lane: from 0.2 to
    // 0.5 on a lane of 400 skips 120. A target further back gives a negative number.
    return _laneLengths[size_t(launch.lane)] * (Progress(target) - Progress(launch));
}

bool SkyRouteTargetFinder::SkipsEnough(Place launch, Place target, float skipped) const {
    const FlyingRouteRules& rules = planning.rules;
    return skipped >= (launch.lane == target.lane ? rules.aimMinSkippedTrack : rules.aimMinCrossLaneSkip);
}

// Each place is judged once and the answer kept, so its refusal enters the plan's count only once,
// however often it is asked for.
bool SkyRouteTargetFinder::IsLaunchAllowed(Place place) {
    ELaunchCheck& check = _launchChecks[size_t(place.lane)][size_t(place.sample)];
    if (check == ELaunchCheck::UNCHECKED) check = IsLaunchAllowedUncached(place);
    return check == ELaunchCheck::ALLOWED;
}

SkyRouteTargetFinder::ELaunchCheck SkyRouteTargetFinder::IsLaunchAllowedUncached(Place place) const {
    const SkyLaneSample& sample = planning.At(place);
    const float length = _laneLengths[size_t(place.lane)];
    const auto block = [&](ESkyRouteRejection reason) {
        planning.plan.AddRejection(reason);
        return ELaunchCheck::BLOCKED;
    };
    if (SkyRouteGeometry::IsBannedLaunch(sample.flags)) return block(BANNED_LAUNCH);
    // On a lane of 500 with zones at 0.1 and 0.9, launches are allowed from 50 up to, but not
    // including, 450.
    if (sample.distance < length * planning.rules.startZoneProgress) return block(START_ZONE);
    if (sample.distance >= length * planning.rules.finishZoneProgress) return block(FINISH_ZONE);
    return ELaunchCheck::ALLOWED;
}

// A slide that rises before the launch throws the rider up.
float SkyRouteTargetFinder::GetKickerBonus(Place launch) const {
    const FlyingRouteRules& rules = planning.rules;
    // One steep sample in the stretch before the launch is enough, and more of them add nothing.
    // The stretch is cut off at the start of the lane.
    for (int i = Max(0, launch.sample - rules.aimKickerLookbackSamples); i < launch.sample; ++i)
        if (planning.At({launch.lane, i}).forward.y >= rules.aimKickerMinRise) return rules.aimKickerBonus;
    return 0;
}

// How a jump falls.

void SkyRouteTargetFinder::BuildDropTable() {
    // A single unsteered jump, heading level from the origin, stands for all launches, so the
    // table knows nothing of the slope of a real one.
    FlightArcSimulator simulator(planning.arcParams);
    simulator.Reset({0, planning.rules.launchHeight, 0},
                    SkyRouteJumpLaunchModel::GetLaunchVelocity(Vector3::Forward(), planning.rules),
                    ESkyArcMode::NEUTRAL);
    _dropTable.assign(1, planning.rules.launchHeight);
    float travelled = 0;
    for (int steps = SkyRouteFlight::GetMaxSteps(planning.rules.maxFlightSeconds, planning.arcParams); steps > 0;
         --steps) {
        const Vector3 from = simulator.position, to = simulator.Step();
        const float way = SkyRouteGeometry::GetHorizontalDistance(from, to);
        // A step straight down covers no ground, and would be a division by zero below.
        if (way == 0) continue;
        // The size of the table is the next whole metre to fill. A step from 3.6 to 5.2 fills
        // entries 4 and 5, at 0.25 and 0.875 of its way.
        while (float(_dropTable.size()) <= travelled + way)
            _dropTable.push_back(Lerp(from.y, to.y, (float(_dropTable.size()) - travelled) / way));
        travelled += way;
    }
}

float SkyRouteTargetFinder::GetDropHeight(float distance) const {
    // A distance of 7.4 mixes 60% of entry 7 with 40% of entry 8. Past the end both entries are
    // the last one, so the height stays level there.
    const int last = int(_dropTable.size()) - 1, i = Clamp(FloorToInt(distance), 0, last);
    return Lerp(_dropTable[size_t(i)], _dropTable[size_t(Min(i + 1, last))], distance - float(i));
}

// The rider may come there straight, or by a way that is a little longer.
bool SkyRouteTargetFinder::IsOnFallCurve(float distance, float height, float slack) const {
    const float straight = GetDropHeight(distance);
    // With an allowance of 1.1, a target at 20 is also looked up at 22. If the heights there are
    // -8 and -10 and the margin is 1, anything from -11 to -7 passes.
    const float curved = GetDropHeight(Min(distance * planning.rules.aimPathAllowance, MaxReach()));
    const float margin = planning.rules.landingHeightMargin + slack;
    return Min(straight, curved) - margin <= height && height <= Max(straight, curved) + margin;
}

// Shortcuts.

SkyRoutePlan::Routes SkyRouteTargetFinder::FindShortcuts(int lane) {
    BestPerSection best;
    for (const Place launch : LaunchesOf(lane)) {
        if (!IsLaunchAllowed(launch)) continue;
        CollectTargets(launch);
        // The targets are sorted, so the limit drops the least direct ones. At least one is tried
        // even if the rule says 0.
        const size_t count = Min(_targets.size(), size_t(Max(1, planning.rules.aimMaxTargetsPerLaunch)));
        for (size_t i = 0; i < count; ++i) KeepBestPerSection(best, TryBuildAimedRoute(launch, _targets[i]));
    }
    return TakeBest(best);
}

void SkyRouteTargetFinder::CollectTargets(Place launch) {
    const FlyingRouteRules& rules = planning.rules;
    const SkyLaneSample& from = planning.At(launch);
    _targets.clear();
    for (const Place place : _landings) {
        const SkyLaneSample& sample = planning.At(place);
        const float skipped = GetSkippedTrack(launch, place);
        // Comes before the ratio is used, since a positive minimum keeps zero and negative skips
        // out of that division.
        if (!SkipsEnough(launch, place, skipped) || (sample.IsTunnel() && sample.roofHeight <= 0)) continue;
        const Vector3 surface = sample.Surface(), way = surface - from.position;
        const float distance = way.XZ().Length(), ratio = distance / skipped;
        if (distance < MIN_TARGET_DISTANCE || distance > MaxReach()) continue;
        // Between lanes the ratio bars nothing, but it still sets the order in which targets are
        // tried.
        if (launch.lane == place.lane && ratio > rules.aimMaxShortcutRatio) continue;
        const float turn = SkyRouteGeometry::GetLandingAngle(from.forward, way);
        // The height is taken from the launch sample, as in the table, whose first entry is the
        // launch height above it.
        if (turn > rules.aimMaxTurnDegrees || !IsOnFallCurve(distance, way.y) ||
            SkyRouteGeometry::GetLandingAngle(way, sample.forward) > rules.aimMaxLandingDegrees)
            continue;
        _targets.push_back({place, surface, skipped, turn, ratio});
    }
    std::ranges::stable_sort(_targets, {}, &TargetCandidate::order);
}

SkyRouteTargetFinder::Descent SkyRouteTargetFinder::TestDescent(const FlightArcSimulator& simulator, Vector3 target) {
    const FlyingRouteRules& rules = planning.rules;
    // While the rider rises, nothing is decided, even close to the target.
    if (simulator.velocity.y >= 0) return Descent::Flies;
    // A falling rider cannot come back up, so the flight is given up early: with a margin of 2 and
    // a target at height 10, it ends below 8.
    if (simulator.position.y - target.y < -rules.landingHeightMargin) return Descent::Missed;
    if (!SkyRouteGeometry::IsValidTubeLanding(simulator.position, target, rules.landingRadius,
                                              rules.landingHeightMargin))
        return Descent::Flies;
    _arrivalVelocity = simulator.velocity;
    return Descent::Landed;
}

bool SkyRouteTargetFinder::SimulateAimedFlight(Place launch, const TargetCandidate& target) {
    FlightArcSimulator simulator(planning.arcParams);
    simulator.Reset(planning.LaunchPoint(launch), planning.JumpVelocity(launch), ESkyArcMode::NEUTRAL);
    simulator.SetAimTarget(target.surface, _aimYawRate, planning.rules.aimSteerDelaySeconds);
    // The launch point goes in first, as NewRoute takes the ends of the arc for the launch and
    // landing positions.
    _arcBuffer.assign(1, simulator.position);
    for (int steps = SkyRouteFlight::GetMaxSteps(planning.rules.maxFlightSeconds, planning.arcParams); steps > 0;
         --steps) {
        _arcBuffer.push_back(simulator.Step());
        const Descent descent = TestDescent(simulator, target.surface);
        if (descent != Descent::Flies) return descent == Descent::Landed;
    }
    // Running out of time counts as a miss.
    return false;
}

std::shared_ptr<SkyRoute> SkyRouteTargetFinder::TryBuildAimedRoute(Place launch, const TargetCandidate& target) {
    // The flight is an argument, so it is over before FinishRoute starts to read what it left
    // behind.
    return FinishRoute(ESkyRouteKind::SINGLE_LANE, launch, target, SimulateAimedFlight(launch, target));
}

// Of the last flight; none, and a reason, where it is no good.
std::shared_ptr<SkyRoute> SkyRouteTargetFinder::FinishRoute(ESkyRouteKind kind, Place launch,
                                                            const TargetCandidate& target, bool hasLanded) {
    const FlyingRouteRules& rules = planning.rules;
    const auto refuse = [&](ESkyRouteRejection reason) {
        planning.plan.AddRejection(reason);
        return nullptr;
    };
    // Must be the first check: without a landing, the arrival velocity is not that of this flight.
    if (!hasLanded) return refuse(AIM_MISSED);
    if (SkyRouteGeometry::GetLandingAngle(_arrivalVelocity, planning.At(target.place).forward) >
        rules.aimMaxLandingDegrees)
        return refuse(AIM_LANDING_ANGLE);
    if (!planning.clearance.IsArcClearBetween(launch.lane, launch.sample, target.place.lane, target.place.sample,
                                              _arcBuffer))
        return refuse(AIM_BLOCKED);

    auto route = planning.NewRoute(kind, launch, target.place, _arcBuffer);
    route->skippedTrack = target.skipped;
    route->hasAimTarget = true;
    route->aimTarget = target.surface;
    // The route carries the yaw rate and delay that the test flight used, so that it can be flown
    // again in the same way.
    route->aimMaxYawRate = _aimYawRate;
    route->aimSteerDelay = rules.aimSteerDelaySeconds;
    // A turn of 15 with a limit of 60 and a penalty of 0.2 costs 0.05. A limit of 0 costs nothing,
    // which avoids the division.
    const float steering =
        rules.aimMaxTurnDegrees > 0 ? target.turn / rules.aimMaxTurnDegrees * rules.steeringScorePenalty : 0;
    route->score = target.skipped / Max(1.0f, route->arcLength) + GetKickerBonus(launch) - steering;
    return route;
}

void SkyRouteTargetFinder::KeepBestPerSection(BestPerSection& best, std::shared_ptr<SkyRoute> route) const {
    // Packs both lanes and both tubes into one number, like digits in base 1024. Lane 0, tube 2 to
    // lane 1, tube 5 gives (2 * 1024 + 1) * 1024 + 5 = 2098181. The last three must stay below
    // 1024, or different pairs could share a key.
    constexpr uint64_t SECTION_KEY_STRIDE = 1024;
    if (!route) return;
    const auto tubeAt = [&](int lane, int sample) { return uint64_t(planning.At({lane, sample}).tubeIndex); };
    uint64_t key = uint64_t(route->laneIndex);
    key = key * SECTION_KEY_STRIDE + tubeAt(route->laneIndex, route->launchSampleIndex);
    key = key * SECTION_KEY_STRIDE + uint64_t(route->landingLaneIndex);
    key = key * SECTION_KEY_STRIDE + tubeAt(route->landingLaneIndex, route->landingSampleIndex);
    std::shared_ptr<SkyRoute>& kept = best[key];
    // On equal scores the route that was found first stays.
    if (!kept || route->score > kept->score) kept = std::move(route);
}

SkyRoutePlan::Routes SkyRouteTargetFinder::TakeBest(BestPerSection& best) const {
    Routes routes;
    for (auto& [key, route] : best) {
        // Bands are built only here, for the winners, not for each route that was beaten on the
        // way.
        planning.BuildBand(*route);
        // Moving leaves null pointers in the map, so it must not be used again afterwards. The map
        // is walked by key, which is also the order that equal scores keep.
        routes.push_back(std::move(route));
    }
    SkyRoutePlanning::SortBestFirst(routes);
    return routes;
}

}  // namespace flumeway
