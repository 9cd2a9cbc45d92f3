// Routes over bounce pads: a jump onto one, from there onto others, and from the last one onto a slide.
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/planning/SkyRouteFlight.h"
#include "game/race/skyroutes/planning/SkyRouteGeometry.h"
#include "game/race/skyroutes/planning/SkyRouteTargetFinder.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

constexpr float NO_REACH = std::numeric_limits<float>::max();
constexpr float NATURAL_LANDING_FIT = -1;  // before all others

}  // namespace

SkyRoutePlan::Routes SkyRouteTargetFinder::FindPadRoutes(int padIndex, const Pads& pads) {
    PadSearch search{.pads = pads, .progress = BuildPadProgress(pads), .launch = {}, .chain = {}, .best = {}};
    const SkyPadInfo& pad = pads[size_t(padIndex)];
    for (int lane = 0; lane < int(planning.lanes.size()); ++lane)
        for (const Place launch : LaunchesOf(lane)) {
            if (!IsPadInJumpReach(launch, pad, search.progress[size_t(padIndex)]) || !IsLaunchAllowed(launch)) continue;
            search.launch = launch;
            search.chain = {padIndex};
            ExtendPadChain(search);
        }
    return TakeBest(search.best);
}

std::vector<float> SkyRouteTargetFinder::BuildPadProgress(const Pads& pads) const {
    std::vector<float> progress;
    for (const SkyPadInfo& pad : pads) {
        float best = Infinity, found = 0;
        for (int lane = 0; lane < int(planning.lanes.size()); ++lane) {
            const SkyLane& samples = planning.lanes[size_t(lane)];
            if (samples.Count() < MIN_LANE_SAMPLES) continue;
            const int i = SkyRouteGeometry::GetNearestSampleIndex(samples, 0, samples.Count() - 1, pad.position);
            const float distance = (samples[i].position - pad.position).LengthSquared();
            if (distance < best) best = distance, found = Progress({lane, i});
        }
        progress.push_back(found);
    }
    return progress;
}

bool SkyRouteTargetFinder::IsPadInJumpReach(Place launch, const SkyPadInfo& pad, float padProgress) const {
    const FlyingRouteRules& rules = planning.rules;
    const SkyLaneSample& from = planning.At(launch);
    const Vector3 way = pad.position - from.position;
    const float distance = way.XZ().Length();
    return padProgress > Progress(launch) && distance >= MIN_TARGET_DISTANCE && distance <= MaxReach() &&
           SkyRouteGeometry::GetLandingAngle(from.forward, way) <= rules.aimMaxTurnDegrees &&
           IsOnFallCurve(distance, way.y, pad.halfExtents.y + rules.padContactMargin);
}

void SkyRouteTargetFinder::ExtendPadChain(PadSearch& search) {
    if (!SimulatePadFlight(search, nullptr)) return planning.plan.AddRejection(ESkyRouteRejection::NO_PAD_PASS);
    const int lastStep = _padSteps.back();
    const std::vector<int> nextPads = CollectNextPads(search, lastStep);
    CollectPadTargets(search, lastStep);
    const size_t count = Min(_targets.size(), size_t(Max(1, planning.rules.aimMaxTargetsPerLaunch)));
    for (size_t i = 0; i < count; ++i) KeepBestPerSection(search.best, TryBuildPadRoute(search, _targets[i]));
    for (const int next : nextPads) {
        search.chain.push_back(next);
        ExtendPadChain(search);
        search.chain.pop_back();
    }
}

// Over the chain's pads, each of which gives a whole flight's time anew, then onto the target if there is one.
bool SkyRouteTargetFinder::SimulatePadFlight(const PadSearch& search, const TargetCandidate* target) {
    const FlyingRouteRules& rules = planning.rules;
    const int budget = SkyRouteFlight::GetMaxSteps(rules.maxFlightSeconds, planning.arcParams);
    const auto pad = [&](size_t i) -> const SkyPadInfo& { return search.pads[size_t(search.chain[i])]; };
    FlightArcSimulator simulator(planning.arcParams);
    const auto aim = [&](Vector3 at) { simulator.SetAimTarget(at, _aimYawRate, rules.aimSteerDelaySeconds); };
    simulator.Reset(planning.LaunchPoint(search.launch), planning.JumpVelocity(search.launch), ESkyArcMode::NEUTRAL);
    aim(pad(0).position);
    _padSteps.clear();
    _arcBuffer.assign(1, simulator.position);
    for (int step = 1, left = budget; left > 0; ++step, --left) {
        const Vector3 point = simulator.Step();
        _arcBuffer.push_back(point);
        const size_t touched = _padSteps.size();
        if (touched == search.chain.size()) {
            const Descent descent = target ? TestDescent(simulator, target->surface) : Descent::Flies;
            if (descent != Descent::Flies) return descent == Descent::Landed;
        } else if (pad(touched).IsTouching(point, rules.padContactMargin)) {
            _padSteps.push_back(step);
            _bounceHeading = {simulator.velocity.x, 0, simulator.velocity.z};
            simulator.ApplyPadBoost(pad(touched).forward, pad(touched).yForce);
            if (touched + 1 < search.chain.size()) aim(pad(touched + 1).position);
            else if (target) aim(target->surface);
            else simulator.ClearAimTarget();
            left = budget + 1;
        } else if (simulator.velocity.y < 0 &&
                   point.y < pad(touched).position.y - pad(touched).halfExtents.y - rules.padContactMargin) {
            return false;
        }
    }
    return !target && _padSteps.size() == search.chain.size();
}

std::vector<int> SkyRouteTargetFinder::CollectNextPads(const PadSearch& search, int lastStep) const {
    const FlyingRouteRules& rules = planning.rules;
    std::vector<int> next;
    if (int(search.chain.size()) >= rules.maxPadsPerRoute) return next;
    const Vector3 bounce = _arcBuffer[size_t(lastStep)];
    const float lastProgress = search.progress[size_t(search.chain.back())];
    for (int i = 0; i < int(search.pads.size()); ++i) {
        const SkyPadInfo& pad = search.pads[size_t(i)];
        if (search.progress[size_t(i)] <= lastProgress || std::ranges::count(search.chain, i) > 0) continue;
        const float reach = GetBouncedReach(lastStep, pad.position.y);
        const Vector3 way = pad.position - bounce;
        if (reach != NO_REACH && way.XZ().Length() <= reach + pad.GetHalfWidth() + rules.padContactMargin &&
            SkyRouteGeometry::GetLandingAngle(_bounceHeading, way) <= rules.aimMaxTurnDegrees)
            next.push_back(i);
    }
    return next;
}

// How far from the pad the flight comes down to a height.
float SkyRouteTargetFinder::GetBouncedReach(int padStep, float height) const {
    for (size_t i = size_t(padStep) + 1; i < _arcBuffer.size(); ++i)
        if (_arcBuffer[i].y <= height && _arcBuffer[i].y < _arcBuffer[i - 1].y)
            return SkyRouteGeometry::GetHorizontalDistance(_arcBuffer[i], _arcBuffer[size_t(padStep)]);
    return NO_REACH;
}

void SkyRouteTargetFinder::CollectPadTargets(const PadSearch& search, int padStep) {
    _targets.clear();
    TargetCandidate target;
    for (const Place place : _landings)
        if (TryMakePadTarget(search, padStep, place, target)) _targets.push_back(target);
    Place natural;
    if (TryFindNaturalLanding(padStep, search.progress[size_t(search.chain.back())], natural) &&
        TryMakePadTarget(search, padStep, natural, target)) {
        target.order = NATURAL_LANDING_FIT;
        _targets.push_back(target);
    }
    std::ranges::stable_sort(_targets, {}, &TargetCandidate::order);
}

bool SkyRouteTargetFinder::TryMakePadTarget(const PadSearch& search, int padStep, Place place,
                                            TargetCandidate& target) const {
    const FlyingRouteRules& rules = planning.rules;
    const SkyLaneSample& sample = planning.At(place);
    const float skipped = GetSkippedTrack(search.launch, place);
    if (search.progress[size_t(search.chain.back())] >= Progress(place) ||
        !SkipsEnough(search.launch, place, skipped) || (sample.IsTunnel() && sample.roofHeight <= 0))
        return false;
    const Vector3 way = sample.Surface() - _arcBuffer[size_t(padStep)];
    const float distance = way.XZ().Length(), turn = SkyRouteGeometry::GetLandingAngle(_bounceHeading, way);
    if (distance < MIN_TARGET_DISTANCE || turn > rules.aimMaxTurnDegrees ||
        SkyRouteGeometry::GetLandingAngle(way, sample.forward) > rules.aimMaxLandingDegrees)
        return false;
    const float reach = GetBouncedReach(padStep, sample.Surface().y);
    target = {place, sample.Surface(), skipped, turn, Abs(distance - reach)};
    return reach != NO_REACH;
}

// Where the flight comes down by itself.
bool SkyRouteTargetFinder::TryFindNaturalLanding(int padStep, float padProgress, Place& landing) const {
    const FlyingRouteRules& rules = planning.rules;
    for (size_t i = size_t(padStep) + 1; i < _arcBuffer.size(); ++i) {
        const Vector3 point = _arcBuffer[i];
        if (point.y >= _arcBuffer[i - 1].y) continue;
        float best = rules.landingRadius;
        for (int lane = 0; lane < int(planning.lanes.size()); ++lane)
            for (int sample = 0; sample < planning.lanes[size_t(lane)].Count(); ++sample) {
                const Vector3 surface = planning.At({lane, sample}).Surface();
                if (Abs(point.y - surface.y) > rules.landingHeightMargin || Progress({lane, sample}) <= padProgress)
                    continue;
                const float distance = SkyRouteGeometry::GetHorizontalDistance(point, surface);
                if (distance < best) best = distance, landing = {lane, sample};
            }
        if (best < rules.landingRadius) return true;
    }
    return false;
}

std::shared_ptr<SkyRoute> SkyRouteTargetFinder::TryBuildPadRoute(const PadSearch& search,
                                                                 const TargetCandidate& target) {
    const bool hasLanded = SimulatePadFlight(search, &target);
    auto route = FinishRoute(ESkyRouteKind::JUMP_PAD, search.launch, target, hasLanded);
    if (!route) return nullptr;
    for (size_t i = 0; i < search.chain.size(); ++i) {
        const SkyPadInfo& pad = search.pads[size_t(search.chain[i])];
        route->padHits.push_back({_padSteps[i], pad.position, pad.forward, pad.yForce});
    }
    route->score += planning.rules.padChainScoreBonus * float(search.chain.size() - 1);
    return route;
}

}  // namespace flumeway
