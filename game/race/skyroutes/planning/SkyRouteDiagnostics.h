// Texts about planned flight routes, for those who tune them. Nothing in an ordinary race writes them.
#pragma once

#include "game/race/skyroutes/planning/SkyLane.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"

#include <span>

namespace flumeway {

struct SkyRouteLog {
    static void Info(std::string_view message);  // where the loaded rules print routes; main thread
};

struct SkyRouteDiagnostics {
    static std::string Describe(const SkyLane& launchLane, const SkyLane& landingLane, const SkyRoute& route,
                                int exempt, float corridorRadius);
    static std::string DescribeArcOverSlide(const SkyLane& lane, const SkyRoute& route, int exempt,
                                            float corridorRadius);
    static std::string DescribeSteering(const SkyRoute& route);
    static std::string DescribeTurn(float yawRate);
};

struct SkyRouteDebug {
    static void LogSummary(const SkyRoutePlan& plan, float planMilliseconds, int startFrame);
    static int CountAirItems(const SkyRoutePlan& plan, bool onlyFlightChanging);
};

struct SkyRoutePlayerLog {
    // With what was spawned of each route, if that is known.
    static void LogEnterLevel(const SkyRoutePlan& plan, uint32_t routeSeed, std::span<const int> spawnedPerRoute);
    static std::string DescribeRoute(const SkyRoute& route, int spawned, const SkyRoutePlan& plan);
    static std::string DescribeLocation(const SkyRoute& route);
    static std::string DescribeContents(const std::vector<SkyRouteItem>& items, int spawned);  // -1: not known
    static std::string DescribeAirItems(const SkyRoute& route, const SkyRoutePlan& plan);
};

}  // namespace flumeway
