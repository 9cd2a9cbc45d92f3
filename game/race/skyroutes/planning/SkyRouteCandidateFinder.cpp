/*
 * Simulates launches along a lane, throws out flights that end badly and turns the rest into
 * scored routes. The three searches differ in which samples they launch from and what a flight
 * must reach, and meet in TryBuild, which tests the launch, flies it, checks the arc and creates
 * the route. What a flight finds travels in the attempt, while its points stay in _arcBuffer,
 * which holds one flight at a time. So check and creation have to follow their own simulation
 * directly, and one finder can't run two searches at once.
 */
#include "game/race/skyroutes/planning/SkyRouteCandidateFinder.h"

#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/planning/SkyRouteFlight.h"
#include "game/race/skyroutes/planning/SkyRouteGeometry.h"
#include "game/race/skyroutes/planning/SkyRoutePool.h"

namespace flumeway {

using namespace engine;
using enum ESkyRouteRejection;

// Prepares what all searches share: the height of the lowest slide sample, 0 without samples, and
// the turns to try. The yaw limit is the lower of the planning and the flight limit. With a limit
// of 30 and two steps per side the rates become 0, 15, -15, 30, -30; with a limit of 0 only the
// straight flight is left, rather than several copies of it.
SkyRouteCandidateFinder::SkyRouteCandidateFinder(const SkyRoutePlanning& planning) : planning(planning) {
    constexpr size_t ARC_BUFFER_CAPACITY = 512;
    _arcBuffer.reserve(ARC_BUFFER_CAPACITY);
    float lowest = Infinity;
    for (const SkyLane& lane : planning.lanes)
        for (const SkyLaneSample& sample : lane.samples) lowest = Min(lowest, sample.position.y);
    _laneMinY = lowest == Infinity ? 0 : lowest;

    const FlyingRouteRules& rules = planning.rules;
    _yawLimit = Max(0.0f, Min(rules.maxPlanningYawDegreesPerSecond, planning.arcParams.maxAirYawDegreesPerSecond));
    const int steps = _yawLimit > 0 ? Max(0, rules.planningYawStepsPerSide) : 0;
    _yawRates.push_back(0);
    for (int i = 1; i <= steps; ++i)
        for (const float side : {1.0f, -1.0f}) _yawRates.push_back(side * _yawLimit * float(i) / float(steps));
}

// Also takes the -1 that FindPad keeps when no lane has samples, so callers can pass an index
// before they have checked it.
bool SkyRouteCandidateFinder::IsLaneUsable(int lane) const {
    constexpr int MIN_LANE_SAMPLES = 8;
    return lane >= 0 && size_t(lane) < planning.lanes.size() &&
           planning.lanes[size_t(lane)].Count() >= MIN_LANE_SAMPLES;
}

SkyRoutePlan::Routes SkyRouteCandidateFinder::FindShortcuts(int lane) {
    Routes routes;
    if (!IsLaneUsable(lane)) return routes;
    const FlyingRouteRules& rules = planning.rules;
    const int start = rules.minLaunchFromStartSamples;
    const int end = planning.lanes[size_t(lane)].Count() - rules.minLaunchBeforeEndSamples;
    const int candidates = Max(1, rules.maxCandidatesPerLane);
    // Rounds the division up so that no more than `candidates` places are launched from. A range
    // of 200 samples with 30 candidates gives (200 + 29) / 30 = 7, hence 29 launches, unless the
    // rules ask for a wider stride. The cap is on places: each of them is flown once for every yaw
    // rate.
    const int stride = Max(1, Max(rules.launchStrideSamples, (end - start + candidates - 1) / candidates));
    for (int launch = start; launch < end; launch += stride)
        for (const float yawRate : _yawRates)
            TryBuild({.kind = ESkyRouteKind::SINGLE_LANE, .launch = {lane, launch}, .yawRate = yawRate}, routes);
    SkyRoutePlanning::SortBestFirst(routes);
    return routes;
}

// Launches from the samples just before the one nearest to the pad, without a stride and without
// steering. The nearest sample is looked for over all lanes, and with equal distances the earlier
// lane keeps it.
SkyRoutePlan::Routes SkyRouteCandidateFinder::FindPad(const SkyPadInfo& pad) {
    Routes routes;
    SkyRoutePlanning::Place nearest{-1, 0};
    float best = Infinity;
    for (int lane = 0; lane < int(planning.lanes.size()); ++lane) {
        const SkyLane& samples = planning.lanes[size_t(lane)];
        if (samples.Count() == 0) continue;
        const int sample = SkyRouteGeometry::GetNearestSampleIndex(samples, 0, samples.Count() - 1, pad.position);
        const float distance = (samples[sample].position - pad.position).LengthSquared();
        if (distance < best) best = distance, nearest = {lane, sample};
    }
    if (!IsLaneUsable(nearest.lane)) return routes;
    const FlyingRouteRules& rules = planning.rules;
    const int first = Max(rules.minLaunchFromStartSamples, nearest.sample - rules.padLaunchBackSamples);
    for (int launch = first; launch < nearest.sample; ++launch)
        TryBuild({.kind = ESkyRouteKind::JUMP_PAD, .launch = {nearest.lane, launch}, .pad = &pad}, routes);
    SkyRoutePlanning::SortBestFirst(routes);
    return routes;
}

SkyRoutePlan::Routes SkyRouteCandidateFinder::FindPool(int lane, const Bounds& pool) {
    Routes routes;
    if (!IsLaneUsable(lane)) return routes;
    const FlyingRouteRules& rules = planning.rules;
    const int count = planning.lanes[size_t(lane)].Count();
    int first = rules.minLaunchFromStartSamples;
    // Without the full search only the end of the lane is tried. With 300 samples and a window of
    // 80 the launches begin at 220, or later if the minimum from the start is higher.
    if (!rules.poolSearchFullLane) first = Max(first, count - rules.poolLaunchWindowSamples);
    for (int launch = first; launch < count - rules.minLaunchBeforeEndSamples;
         launch += Max(1, rules.launchStrideSamples))
        TryBuild({.kind = ESkyRouteKind::POOL, .launch = {lane, launch}, .pool = &pool}, routes);
    SkyRoutePlanning::SortBestFirst(routes);
    return routes;
}

// Takes the attempt by value, since the simulation writes the landing and the pad step into it.
// The tests that need no flight come first, and the first refusal is the one that counts. Pool
// flights skip the finish zone test.
void SkyRouteCandidateFinder::TryBuild(Attempt attempt, Routes& routes) {
    Refusal refusal;
    if (SkyRouteGeometry::IsBannedLaunch(planning.At(attempt.launch).flags, attempt.kind)) refusal = BANNED_LAUNCH;
    else if (attempt.kind != ESkyRouteKind::POOL && IsInFinishZone(attempt)) refusal = FINISH_ZONE;
    if (!refusal) refusal = SimulateNeutral(attempt);
    if (!refusal) refusal = CheckArc(attempt);
    if (refusal) planning.plan.AddRejection(*refusal);
    else routes.push_back(CreateRoute(attempt));
}

bool SkyRouteCandidateFinder::IsInFinishZone(const Attempt& attempt) const {
    const float length = planning.lanes[size_t(attempt.launch.lane)].Length();
    // With a lane of 400 m and a progress of 0.9, launches from 360 m on are refused.
    return planning.At(attempt.launch).distance >= length * planning.rules.finishZoneProgress;
}

// Flies without a touch on the controls until something is below.
SkyRouteCandidateFinder::Refusal SkyRouteCandidateFinder::SimulateNeutral(Attempt& attempt) {
    constexpr float FALL_FLOOR_MARGIN = 40;
    const FlyingRouteRules& rules = planning.rules;
    // Measured from the lowest sample of all lanes, not just this one. A flight that gets below it
    // is given up before its time is over.
    const float floor = _laneMinY - FALL_FLOOR_MARGIN;
    const bool isPool = attempt.kind == ESkyRouteKind::POOL;
    const SkyLane& lane = planning.lanes[size_t(attempt.launch.lane)];

    FlightArcSimulator simulator(planning.arcParams);
    simulator.Reset(planning.LaunchPoint(attempt.launch), planning.JumpVelocity(attempt.launch), ESkyArcMode::NEUTRAL);
    simulator.SetYawRate(attempt.yawRate);
    // The launch point takes index 0, so the point after step n lies at index n, and padStep can
    // be read as an index into the arc.
    _arcBuffer.assign(1, simulator.position);
    bool hasPassedPad = !attempt.pad, wasAtPad = false;
    float padDistanceBefore = Infinity;
    const int steps =
        SkyRouteFlight::GetMaxSteps(isPool ? rules.poolMaxFlightSeconds : rules.maxFlightSeconds, planning.arcParams);
    for (int step = 1; step <= steps; ++step) {
        const Vector3 point = simulator.Step();
        _arcBuffer.push_back(point);
        if (!hasPassedPad) {
            const float distance = Distance(point, attempt.pad->position);
            wasAtPad |= distance <= rules.padPassRadius;
            // The boost comes one step after the closest point, once the pad radius has been
            // touched. With a radius of 2 and distances of 3, 1.5, 1.2 and 1.6 it is applied at
            // 1.6. The infinite starting distance keeps the first step from counting as moving
            // away.
            if (wasAtPad && distance > padDistanceBefore) {  // it was never closer than a step ago
                simulator.ApplyPadBoost(attempt.pad->forward, attempt.pad->yForce);
                attempt.padStep = step;
                hasPassedPad = true;
            } else if (point.y < floor) {
                return NO_PAD_PASS;
            }
            padDistanceBefore = distance;
        } else if (isPool) {
            const float waterY = SkyRouteGeometry::GetPoolWaterSurfaceY(*attempt.pool);
            // Only a falling point near the surface is tested. With water at 10 and a tolerance of
            // 0.5 that begins at 10.5; outside the pool a point at 10.2 flies on, and one at 9.9
            // has missed.
            if (simulator.velocity.y >= 0 || point.y > waterY + rules.poolWaterSurfaceTolerance) continue;
            if (!SkyRouteGeometry::IsInsidePoolXZ(*attempt.pool, point, rules.poolInsideMargin)) {
                if (point.y < waterY) return POOL_MISSED;  // nobody comes into a pool from below
                continue;
            }
            // A pool has no landing on the slide, but the skipped track and the clearance check
            // need a sample, so the nearest one to the splash stands in.
            attempt.landing = SkyRouteGeometry::GetNearestSampleIndex(lane, 0, lane.Count() - 1, point);
            SkyRoutePoolArcExtension::ExtendNeutralArcToBasin(_arcBuffer, *attempt.pool, rules.poolItemMinAboveWater);
            return {};
        } else {
            // Steps between the tests leave the landing at -1, so that a flight can't end on an
            // untested point. The floor is checked on each of them all the same.
            const bool isTested = step % Max(1, rules.landingTestStrideSteps) == 0;
            attempt.landing = isTested ? TryFindLanding(attempt, point) : -1;
            if (attempt.landing >= 0) return {};
            if (point.y < floor) return NO_LANDING;
        }
    }
    // The time ran out. A pad flight that never got its boost is counted as such, whatever else it
    // missed.
    return !hasPassedPad ? NO_PAD_PASS : isPool ? POOL_MISSED : NO_LANDING;
}

// Looks only at samples a set way ahead of the launch, or the flight would land at once on the
// slide it has just left. Of the valid ones the smallest sum of height and horizontal distance
// wins: 2 up and 0.5 aside (2.5) beats 1 up and 2 aside (3).
int SkyRouteCandidateFinder::TryFindLanding(const Attempt& attempt, Vector3 point) const {
    const FlyingRouteRules& rules = planning.rules;
    const SkyLane& lane = planning.lanes[size_t(attempt.launch.lane)];
    const int last = Min(lane.Count() - 1, attempt.launch.sample + rules.maxLandingAheadSamples);
    int found = -1;
    float best = Infinity;
    for (int i = attempt.launch.sample + rules.minLandingAheadSamples; i <= last; ++i) {
        const Vector3 slide = lane[i].position;
        if (!SkyRouteGeometry::IsValidTubeLanding(point, slide, rules.landingRadius, rules.landingHeightMargin))
            continue;
        const float off = Abs(point.y - slide.y) + SkyRouteGeometry::GetHorizontalDistance(point, slide);
        if (off < best) best = off, found = i;
    }
    return found;
}

// Expects a landing index from a successful simulation, as it reads that sample before anything
// else. Pool flights need only length and clearance; the others must also land well and save
// enough track.
SkyRouteCandidateFinder::Refusal SkyRouteCandidateFinder::CheckArc(const Attempt& attempt) const {
    const FlyingRouteRules& rules = planning.rules;
    const auto& [laneIndex, launch] = attempt.launch;
    const SkyLane& lane = planning.lanes[size_t(laneIndex)];
    const SkyLaneSample& landing = lane[attempt.landing];
    const float length = SkyRouteGeometry::GetPolylineLength(_arcBuffer);
    if (attempt.kind == ESkyRouteKind::POOL) {
        if (length < rules.minPoolArcLength) return TOO_SHORT;
    } else {
        const float skipped = landing.distance - lane[launch].distance;
        if (SkyRouteGeometry::IsBannedLanding(landing.flags)) return BANNED_LANDING;
        if (!SkyRouteGeometry::IsValidTubeLanding(_arcBuffer.back(), landing.position, rules.landingRadius,
                                                  rules.landingHeightMargin))
            return NO_LANDING;
        // The saving has to grow with the flight. At a ratio of 1.2 a flight of 60 m must skip at
        // least 72 m, and one of 80 m at least 96 m.
        if (skipped < rules.minSkippedTrack || length < rules.minArcLength || skipped < length * rules.minSkipRatio)
            return TOO_SHORT;
        if (SkyRouteGeometry::IsCompletelyAboveTube(lane, launch, attempt.landing, _arcBuffer, rules.exemptSamples,
                                                    rules.landingRadius))
            return LOW_ARC;
    }
    if (!planning.clearance.IsArcClear(laneIndex, launch, attempt.landing, _arcBuffer)) return CLEARANCE;
    return {};
}

std::shared_ptr<SkyRoute> SkyRouteCandidateFinder::CreateRoute(const Attempt& attempt) const {
    constexpr float POOL_LATE_LAUNCH_SCORE_BIAS = 2, POOL_AFTER_DOWNWARD_SCORE_BIAS = 1;
    constexpr int PRECEDING_DOWNWARD_LOOKBACK = 4;
    const auto& [laneIndex, launch] = attempt.launch;
    const SkyLane& lane = planning.lanes[size_t(laneIndex)];
    auto route = planning.NewRoute(attempt.kind, attempt.launch, {laneIndex, attempt.landing}, _arcBuffer);
    if (attempt.pad)
        route->padHits = {{attempt.padStep, attempt.pad->position, attempt.pad->forward, attempt.pad->yForce}};
    route->skippedTrack = lane[attempt.landing].distance - lane[launch].distance;
    route->yawRate = attempt.yawRate;
    // Grows evenly with the turn: at half the limit, half the penalty is taken off. The test for 0
    // avoids a division by a limit of 0.
    const float steering = _yawLimit > 0 ? Abs(attempt.yawRate) / _yawLimit * planning.rules.steeringScorePenalty : 0;
    // Track saved per metre flown is the base, so 120 m skipped in 80 m of flight give 1.5.
    // GetCurveBonus also fills in the route's outer sign here.
    route->score =
        route->skippedTrack / Max(route->arcLength, 1.0f) + GetCurveBonus(attempt, route->outerSign) - steering;
    if (attempt.kind == ESkyRouteKind::POOL) {
        const bool isAfterDownward = lane[Max(0, launch - PRECEDING_DOWNWARD_LOOKBACK)].flags & ESkyTubeFlags::DOWNWARD;
        // A late launch earns up to 2 points at full progress, so one at 0.8 gets 1.6, and a
        // downward piece four samples before adds 1.
        route->score += route->levelLaunchProgress * POOL_LATE_LAUNCH_SCORE_BIAS +
                        (isAfterDownward ? POOL_AFTER_DOWNWARD_SCORE_BIAS : 0);
    }
    planning.BuildBand(*route);
    return route;
}

// Launches into a bend that follows a straight or a steep slide are the best.
float SkyRouteCandidateFinder::GetCurveBonus(const Attempt& attempt, float& outerSign) const {
    constexpr int TURN_LOOK_AHEAD = 2, PRECEDING_FAR = 8, PRECEDING_NEAR = 3, PRECEDING_DOWNWARD_LOOKBACK = 4;
    const FlyingRouteRules& rules = planning.rules;
    const SkyLane& lane = planning.lanes[size_t(attempt.launch.lane)];
    // Offsets beyond either end of the lane fall back to its end sample, so the looks back and
    // ahead stay valid near the ends.
    const auto sample = [&](int offset) -> const SkyLaneSample& {
        return lane[Clamp(attempt.launch.sample + offset, 0, lane.Count() - 1)];
    };
    const auto turn = [&](int from, int to) {
        return SkyRouteGeometry::GetSignedTurn(sample(from).forward, sample(to).forward);
    };
    const float bend = turn(-TURN_LOOK_AHEAD, TURN_LOOK_AHEAD);
    // Set for all launches, with or without a bonus; a bend of exactly 0 gives 1.
    outerSign = bend > 0 ? -1.0f : 1.0f;
    const bool wasStraight = Abs(turn(-PRECEDING_FAR, -PRECEDING_NEAR)) < rules.straightTurnThresholdDegrees;
    const bool wasSteep = sample(-PRECEDING_DOWNWARD_LOOKBACK).flags & ESkyTubeFlags::DOWNWARD;
    // With thresholds of 20 for the bend and 5 for the straight, a bend of -25 after a turn of 3
    // gets the bonus. After a turn of 12 it gets it only if the slide was steep.
    return Abs(bend) >= rules.curveTurnThresholdDegrees && (wasStraight || wasSteep) ? rules.curveScoreBonus : 0;
}

}  // namespace flumeway
