/*
 * Decides whether points, flights and hanging items keep their distance from slide samples.
 * Flights along one lane use a prebuilt grid for the other lanes and walk their own lane, while
 * flights between lanes walk all samples and skip those far from a box around the arc. Both then
 * go on to the side strands, which have no exempt stretch. Items are held against every sample,
 * with limits of their own.
 */
#include "game/race/skyroutes/planning/SkyRouteClearance.h"

#include "game/race/skyroutes/planning/SkyRoutePlan.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

constexpr size_t ARC_CHECK_STRIDE = 2;

// Tests indices 0, 2, 4 and so on, so a single point is tested too, which IsPointClearBetween
// relies on. An empty arc passes.
bool EveryChecked(std::span<const Vector3> arc, auto isClear) {
    for (size_t i = 0; i < arc.size(); i += ARC_CHECK_STRIDE)
        if (!isClear(arc[i])) return false;
    return true;
}

struct ArcBox {
    // Starts inside out, so the first point sets both corners, and the box of an empty arc is far
    // from everything. `to` is made from `from` and must stay behind it.
    Vector3 from = Vector3::One() * Infinity, to = -from;

    explicit ArcBox(std::span<const Vector3> arc) {
        for (const Vector3 point : arc) from = Min(from, point), to = Max(to, point);
    }
    bool IsFarFrom(Vector3 place, float radius) const {  // in the plan
        // The gap is negative inside the box. For a box from x = 0 to 10, a place at x = 14 has a
        // gap of 4 and is far at a radius of 3. Near a corner this may keep a sample that is out
        // of reach, which costs only the exact test.
        const Vector3 gap = Max(from - place, place - to);
        return Max(gap.x, gap.z) > radius;
    }
};

}  // namespace

SkyRouteClearance::SkyRouteClearance(Lanes lanes, float clearance, int exemptSamples, float minAirborneClearance,
                                     Samples sideStrands)
    : _lanes(lanes),
      _sideStrands(sideStrands),
      _clearance(clearance),
      _exemptSamples(exemptSamples),
      _minAirborneClearance(minAirborneClearance) {
    if (_lanes.size() > 1) BuildOtherLaneGrids();
}

// Filled once, so samples added to a lane later would not be found. A lane's own samples are left
// out because its flights start and end on them; IsPointClear walks those with the exemptions.
void SkyRouteClearance::BuildOtherLaneGrids() {
    _otherLaneGrids.assign(_lanes.size(), PointGrid(SkyRouteConstants::GRID_CELL));
    for (size_t lane = 0; lane < _lanes.size(); ++lane)
        for (size_t other = 0; other < _lanes.size(); ++other)
            if (other != lane)
                for (const SkyLaneSample& sample : _lanes[other].samples) _otherLaneGrids[lane].Add(sample.position);
}

bool SkyRouteClearance::IsBlockedBy(const SkyLaneSample& sample, Vector3 point) const {
    const Vector3 offset = point - sample.position;
    const float aside = offset.XZ().LengthSquared();
    // The ball is cut off at the top. With a clearance of 3 and an airborne minimum of 1.5, a
    // point 2 above the sample is free, while one 1 above and 2 aside is blocked (5 < 9).
    if (!sample.IsTunnel())
        return offset.y < _minAirborneClearance && aside + offset.y * offset.y < _clearance * _clearance;
    const float radius = RadiusOf(sample);
    return -_clearance < offset.y && offset.y < _minAirborneClearance + radius && aside < radius * radius;
}

// The margin moves the roof. With a radius of 4 and a clearance of 3, a margin of 0 blocks up to
// 4, but the landing's margin of -3 only up to 1, so that a flight can come down onto its slide.
bool SkyRouteClearance::IsInsideTunnel(const SkyLaneSample& sample, Vector3 point, float roofMargin) const {
    if (!sample.IsTunnel()) return false;
    const Vector3 offset = point - sample.position;
    const float radius = RadiusOf(sample);
    return -_clearance < offset.y && offset.y < radius + roofMargin && offset.XZ().LengthSquared() < radius * radius;
}

bool SkyRouteClearance::IsItemBlockedBy(const SkyLaneSample& sample, Vector3 point, float minHeight,
                                        float clearRadius) const {
    const Vector3 offset = point - sample.position;
    const float radius = sample.IsTunnel() ? RadiusOf(sample) : clearRadius;
    const float top = sample.IsTunnel() ? radius + minHeight : minHeight;
    return -_clearance < offset.y && offset.y < top && offset.XZ().LengthSquared() < radius * radius;
}

bool SkyRouteClearance::IsPointClear(int laneIndex, int launch, int landing, Vector3 point) const {
    if (!_otherLaneGrids.empty() && _otherLaneGrids[size_t(laneIndex)].AnyWithin(point, _clearance)) return false;
    const SkyLane& lane = _lanes[size_t(laneIndex)];
    // With a launch at 100, a landing at 160 and 6 exempt samples, 106 to 154 are tested. On a
    // short hop the range is empty and only the other lanes count.
    const int last = Min(lane.Count() - 1, landing - _exemptSamples);
    for (int i = launch + _exemptSamples; i <= last; ++i)
        if (IsBlockedBy(lane[i], point)) return false;
    return true;
}

bool SkyRouteClearance::IsPointClearBetween(int launchLane, int launch, int landingLane, int landing,
                                            Vector3 point) const {
    return IsArcClearBetween(launchLane, launch, landingLane, landing, {&point, 1});
}

bool SkyRouteClearance::IsArcClear(int lane, int launch, int landing, Points arc) const {
    return EveryChecked(arc, [&](Vector3 point) { return IsPointClear(lane, launch, landing, point); }) &&
           IsClearOfSideStrands(arc);
}

bool SkyRouteClearance::IsArcClearBetween(int launchLane, int launch, int landingLane, int landing, Points arc) const {
    const ArcBox box(arc);
    const int exempt = _exemptSamples;
    for (int laneIndex = 0; laneIndex < int(_lanes.size()); ++laneIndex) {
        const SkyLane& lane = _lanes[size_t(laneIndex)];
        for (int i = 0; i < lane.Count(); ++i) {
            const SkyLaneSample& sample = lane[i];
            if (box.IsFarFrom(sample.position, RadiusOf(sample))) continue;
            // The exempt stretch reaches twice as far in the direction of the flight: for a launch
            // at 100 and 6 samples, from 94 to 112. The landing mirrors this, and where both
            // overlap the launch rule holds. Open samples in these stretches don't block.
            const bool isLaunch = laneIndex == launchLane && i >= launch - exempt && i <= launch + 2 * exempt;
            const bool isLanding = laneIndex == landingLane && i >= landing - 2 * exempt && i <= landing + exempt;
            const auto isClear = [&](Vector3 point) {
                return !(isLaunch    ? IsInsideTunnel(sample, point, 0)
                         : isLanding ? IsInsideTunnel(sample, point, -_clearance)
                                     : IsBlockedBy(sample, point));
            };
            if (!EveryChecked(arc, isClear)) return false;
        }
    }
    return IsClearOfSideStrands(arc);
}

bool SkyRouteClearance::IsClearOfSideStrands(Points arc) const {
    const ArcBox box(arc);
    return std::ranges::all_of(_sideStrands, [&](const SkyLaneSample& sample) {
        return box.IsFarFrom(sample.position, RadiusOf(sample)) ||
               EveryChecked(arc, [&](Vector3 point) { return !IsBlockedBy(sample, point); });
    });
}

bool SkyRouteClearance::IsItemClear(Vector3 point, float minHeight, float clearRadius) const {
    const auto blocks = [&](const SkyLaneSample& sample) {
        return IsItemBlockedBy(sample, point, minHeight, clearRadius);
    };
    return std::ranges::none_of(_sideStrands, blocks) &&
           std::ranges::none_of(_lanes, [&](const SkyLane& lane) { return std::ranges::any_of(lane.samples, blocks); });
}

}  // namespace flumeway
