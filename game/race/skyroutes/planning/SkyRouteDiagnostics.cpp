/*
 * Turns a finished plan and its routes into lines of log text. LogSummary writes one line of
 * counters for the whole plan, LogEnterLevel a header and a line for each route, and Describe
 * measures one flight against its slide. The text is put together from small helpers that return
 * an empty string where they have nothing to say. Lines that are logged here pass through
 * SkyRouteLog::Info, which drops them unless the current rules ask for route logs.
 */
#include "game/race/skyroutes/planning/SkyRouteDiagnostics.h"

#include "engine/core/Log.h"
#include "engine/scene/Loop.h"
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/planning/SkyRouteGeometry.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

constexpr const char* LOG_PREFIX = SkyRouteConstants::LOG_PREFIX;

// " NAME=3" for each reason that was counted.
template <class Reason>
std::string CountsOf(std::span<const int> counts) {
    std::string text;
    // The index is cast to the reason, so the counts have to lie in the order of the enum's
    // values, starting at 0. Counts of 0, 3, 0, 1 give two entries, for the reasons 1 and 3.
    for (size_t i = 0; i < counts.size(); ++i)
        if (counts[i] != 0) text += Format(" {0}={1}", EnumName(Reason(i)), counts[i]);
    return text;
}

std::string DescribePoolPlacement(const SkyRoute& route) {
    // An empty list has to leave here, as minmax needs at least one element.
    if (route.kind != ESkyRouteKind::POOL || route.items.empty()) return {};
    const auto [lowest, highest] =
        std::ranges::minmax(route.items, {}, [](const SkyRouteItem& item) { return item.position.y; });
    return Format(" | launchY={0:F0} itemsY={1:F0}..{2:F0}", route.launchPosition.y, lowest.position.y,
                  highest.position.y);
}

}  // namespace

// Stays silent while there are no current rules. The message goes in as an argument and not as the
// format, so braces inside it are not taken for placeholders.
void SkyRouteLog::Info(std::string_view message) {
    const Ref<FlyingRouteRules> rules = FlyingRouteRules::Current();
    if (rules && rules->printRouteLogs) Log::Warning("{0}", message);
}

// Takes both lanes since a flight may end on another one. The height over the slide is measured
// only if both arguments are the same object: they are compared by address, so a copy of the lane
// would be described as lane-to-lane.
std::string SkyRouteDiagnostics::Describe(const SkyLane& launchLane, const SkyLane& landingLane, const SkyRoute& route,
                                          int exempt, float corridorRadius) {
    if (route.launchSampleIndex >= launchLane.Count() || route.landingSampleIndex >= landingLane.Count())
        return "arc not measured (span too short)";
    const SkyLaneSample& launch = launchLane[route.launchSampleIndex];
    const SkyLaneSample& landing = landingLane[route.landingSampleIndex];
    return Format("launch L{0} s={1} tube {2} [{3}] | land L{4} s={5} tube {6} [{7}] | {8} | {9}", launchLane.laneIndex,
                  route.launchSampleIndex, launch.tubeIndex, ESkyTubeFlags::Names(launch.flags), landingLane.laneIndex,
                  route.landingSampleIndex, landing.tubeIndex, ESkyTubeFlags::Names(landing.flags),
                  DescribeSteering(route),
                  &launchLane == &landingLane ? DescribeArcOverSlide(launchLane, route, exempt, corridorRadius)
                                              : "lane-to-lane (no over-slide measure)");
}

std::string SkyRouteDiagnostics::DescribeArcOverSlide(const SkyLane& lane, const SkyRoute& route, int exempt,
                                                      float corridorRadius) {
    int from = 0, to = 0;
    size_t first = 0, end = 0;
    // The stretches near launch and landing are cut from both the slide and the arc before
    // measuring. If either has too little left, there is nothing to measure.
    if (!SkyRouteGeometry::TryGetTubeCheckSampleSpan(lane, route.launchSampleIndex, route.landingSampleIndex, exempt,
                                                     from, to) ||
        !SkyRouteGeometry::TryTrimArc(route.neutralArc, first, end))
        return "arc not measured (span too short)";
    int walked = 0, over = 0;
    float aside = 0, lowest = Infinity, highest = -Infinity;
    // Walks with the stride of the geometry's own test. The distance aside is taken from all
    // walked points, but the heights only from those within the corridor, since a height over a
    // slide far to the side says nothing.
    for (size_t i = first; i < end; i += SkyRouteGeometry::ABOVE_TUBE_ARC_STRIDE, ++walked) {
        const Vector3 point = route.neutralArc[i];
        const Vector3 slide = lane[SkyRouteGeometry::GetNearestSampleIndex(lane, from, to, point)].position;
        const float distance = SkyRouteGeometry::GetHorizontalDistance(point, slide);
        aside = Max(aside, distance);
        if (distance > corridorRadius) continue;
        ++over;
        // Relative to the nearest slide sample, so a negative value means that the flight dips
        // below it.
        lowest = Min(lowest, point.y - slide.y);
        highest = Max(highest, point.y - slide.y);
    }
    // Without a point over the slide the two heights are still infinite, so they are left out.
    // This also catches a walk without points, which would divide by 0 below.
    if (over == 0) return Format("over slide 0% of arc | max {0:F1} m to the side", aside);
    // With 20 points walked and 5 of them in the corridor this reads 25%.
    return Format("over slide {0:F0}% of arc, {1:F1} to {2:F1} m above | max {3:F1} m to the side",
                  100 * float(over) / float(walked), lowest, highest, aside);
}

// Goes from the special case to the plain one: a ramp jump is not steered, a flight without a
// target has just its constant turn, and the rest are aimed.
std::string SkyRouteDiagnostics::DescribeSteering(const SkyRoute& route) {
    if (route.isRampLaunch)
        return Format("ramp jump, unsteered | skip {0:F0} m, flight {1:F0} m", route.skippedTrack, route.arcLength);
    if (!route.hasAimTarget) return DescribeTurn(route.yawRate);
    // The ratio sets the straight way to the target against the track it saves: 60 m straight for
    // 150 m skipped is 0.40, and lower means a better shortcut. The divisor is at least 1, so a
    // route that skips nothing doesn't divide by 0.
    const float straight = SkyRouteGeometry::GetHorizontalDistance(route.launchPosition, route.aimTarget);
    return Format("aimed {0:F0} deg/s | skip {1:F0} m, ratio {2:F2}, flight {3:F0} m", route.aimMaxYawRate,
                  route.skippedTrack, straight / Max(1.0f, route.skippedTrack), route.arcLength);
}

// The sign carries the side and is dropped from the number: -15 becomes "turn 15 deg/s left".
std::string SkyRouteDiagnostics::DescribeTurn(float yawRate) {
    return yawRate == 0 ? "straight" : Format("turn {0:F0} deg/s {1}", Abs(yawRate), yawRate > 0 ? "right" : "left");
}

// The flag picks routes, not items: a route with at least one air event adds all its air items,
// one without adds none.
int SkyRouteDebug::CountAirItems(const SkyRoutePlan& plan, bool onlyFlightChanging) {
    size_t count = 0;
    for (const auto& route : plan.routes)
        if (!onlyFlightChanging || !route->airEvents.empty()) count += route->airItems.size();
    return int(count);
}

void SkyRouteDebug::LogSummary(const SkyRoutePlan& plan, float planMilliseconds, int startFrame) {
    std::string line = Format("{0} plan {1:F1} ms (background) frames {2}-{3}", LOG_PREFIX, planMilliseconds,
                              startFrame, Loop::FrameNumber());
    // Counts routes, unlike CountAirItems, so a route with three items that change its flight adds
    // one here.
    const auto changed =
        std::ranges::count_if(plan.routes, [](const auto& route) { return !route->airEvents.empty(); });
    // The order of the rows is the order in the line, and a new counter needs only a new row. All
    // values share one signed 64-bit type so that a single loop can print them.
    const std::pair<const char*, int64_t> values[] = {{"routeSeed", plan.routeSeed},
                                                      {"levelSeed", plan.levelSeed},
                                                      {"lanes", plan.laneCount},
                                                      {"padsSeen", plan.padsSeen},
                                                      {"rolled", plan.routesRolled},
                                                      {"built", int64_t(plan.routes.size())},
                                                      {"pool", plan.GetRouteCount(ESkyRouteKind::POOL)},
                                                      {"pad", plan.GetRouteCount(ESkyRouteKind::JUMP_PAD)},
                                                      {"lane", plan.GetRouteCount(ESkyRouteKind::SINGLE_LANE)},
                                                      {"coins", plan.coinCount},
                                                      {"gems", plan.gemCount},
                                                      {"powerUps", plan.powerUpCount},
                                                      {"airPlans", int64_t(plan.airItemPlans.size())},
                                                      {"airItems", CountAirItems(plan, false)},
                                                      {"airFlightChanged", changed},
                                                      {"airRetargeted", plan.airRetargetCount},
                                                      {"airTried", plan.airAttemptCount},
                                                      {"airNoSlideAhead", plan.airNoSlideAheadCount}};
    for (const auto& [name, value] : values) line += Format(" {0}={1}", name, value);
    // These three labels stay in the line even if nothing was counted, as only the entries after
    // them are left out.
    line += " airTryFailed:" + CountsOf<ESkyAirRefusal>(plan.airAttemptFailures);
    line += " airRefused:" + CountsOf<ESkyAirRefusal>(plan.airRefusalCounts);
    line += " rejections:" + CountsOf<ESkyRouteRejection>(plan.rejectionCounts);
    SkyRouteLog::Info(line);
}

// The counts in `spawnedPerRoute` belong to the routes by index. A list that is too short is fine:
// the routes beyond its end get -1, which leaves the spawned part out of their line.
void SkyRoutePlayerLog::LogEnterLevel(const SkyRoutePlan& plan, uint32_t routeSeed,
                                      std::span<const int> spawnedPerRoute) {
    const size_t count = plan.routes.size();
    std::string header = Format("{0} {1} sky route{2} (rolled {3}, seed {4}, level {5})", LOG_PREFIX, count,
                                count == 1 ? "" : "s", plan.routesRolled, routeSeed, plan.levelSeed);
    // The reasons are of interest here only when no route came through; the summary lists them
    // either way.
    if (count == 0) header += " rejections" + CountsOf<ESkyRouteRejection>(plan.rejectionCounts);
    SkyRouteLog::Info(header);
    for (size_t i = 0; i < count; ++i)
        SkyRouteLog::Info(DescribeRoute(*plan.routes[i], i < spawnedPerRoute.size() ? spawnedPerRoute[i] : -1, plan));
}

std::string SkyRoutePlayerLog::DescribeRoute(const SkyRoute& route, int spawned, const SkyRoutePlan& plan) {
    // The last two parts have no space before them in the format because they bring their own
    // separator, or are empty.
    return Format("{0} route {1} {2} {3}{4}{5}", LOG_PREFIX, route.routeIndex, DescribeLocation(route),
                  DescribeContents(route.items, spawned), DescribePoolPlacement(route), DescribeAirItems(route, plan));
}

std::string SkyRoutePlayerLog::DescribeLocation(const SkyRoute& route) {
    constexpr float LATE_LEVEL_PROGRESS = 0.55f;
    const float progress = route.levelLaunchProgress;
    const int percent = Clamp(RoundToInt(progress * 100), 0, 100);
    // The kind goes before the progress, so a pad launch at 0.62 reads "jump pad (~62%)" and not
    // "late". The percentage is clamped for display, while the comparisons below use the raw
    // progress.
    if (route.kind == ESkyRouteKind::JUMP_PAD) return Format("jump pad (~{0}%)", percent);
    if (route.kind == ESkyRouteKind::POOL) return Format("pool route (~{0}%)", percent);
    if (progress <= SkyRouteConstants::BEGINNING_LAUNCH_PROGRESS) return Format("beginning (~{0}%)", percent);
    if (progress >= LATE_LEVEL_PROGRESS) return Format("late (~{0}%)", percent);
    return Format("mid (~{0}%, lane {1})", percent, route.laneIndex);
}

// Types with a count of 0 are skipped. 12 coins and 1 gem of which 10 items were spawned give
// "(12c 1g | spawned 10/13)". A spawned count of 0 is still shown; only a negative one means
// unknown.
std::string SkyRoutePlayerLog::DescribeContents(const std::vector<SkyRouteItem>& items, int spawned) {
    if (items.empty()) return "(empty)";
    std::string text;
    const std::pair<int, const char*> counts[] = {{CountItems(items, ESkyItemType::COIN), "c"},
                                                  {CountItems(items, ESkyItemType::POWER_UP), "p"},
                                                  {CountItems(items, ESkyItemType::GEM), "g"}};
    for (const auto& [count, letter] : counts)
        if (count > 0) text += Format("{0}{1}{2}", text.empty() ? "" : " ", count, letter);
    if (spawned >= 0) text += Format(" | spawned {0}/{1}", spawned, items.size());
    return "(" + text + ")";
}

std::string SkyRoutePlayerLog::DescribeAirItems(const SkyRoute& route, const SkyRoutePlan& plan) {
    if (route.airItems.empty()) return {};
    std::string text = " | air";
    for (const SkyRouteAirItem& item : route.airItems) {
        // An item whose plan can't be found is still listed, with "?" for its id.
        const SkyAirItemPlan* const planned = plan.FindAirItemPlan(item.itemIndex);
        // `arcT` is a share of the flight's length, so 0.25 on an arc of 80 m is printed as 20m.
        text += Format(" {0}@{1}m", planned ? planned->id : "?", RoundToInt(item.arcT * route.arcLength));
    }
    return text + (route.airEvents.empty() ? "" : " (flight changed)");
}

}  // namespace flumeway
