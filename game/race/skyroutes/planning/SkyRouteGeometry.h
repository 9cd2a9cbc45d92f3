// Tests of flights over lanes and the pool. "Horizontal" is in the plane of x and z.
#pragma once

#include "game/race/skyroutes/planning/SkyLane.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"

#include <span>

namespace flumeway {

struct SkyRouteGeometry {
    using Points = std::span<const engine::Vector3>;

    static constexpr int LAUNCH_BANS =
        ESkyTubeFlags::FIRST_SCENE | ESkyTubeFlags::FINISH_SCENE | ESkyTubeFlags::DOWNWARD | ESkyTubeFlags::CLOSED;
    static bool IsBannedLaunch(int flags) { return flags & LAUNCH_BANS; }
    static bool IsBannedLaunch(int flags, ESkyRouteKind kind) {  // into the pool one may leave a downward tube
        return flags & (kind == ESkyRouteKind::POOL ? LAUNCH_BANS & ~ESkyTubeFlags::DOWNWARD : LAUNCH_BANS);
    }
    static bool IsBannedLanding(int flags) { return flags & ESkyTubeFlags::CLOSED; }

    static float GetHorizontalDistance(engine::Vector3 a, engine::Vector3 b) { return Distance(a.XZ(), b.XZ()); }
    static float GetPolylineLength(Points points);
    static engine::Vector3 GetExitForward(Points arc);                             // level, at its end
    static float GetSignedTurn(engine::Vector3 from, engine::Vector3 to);          // degrees, to the right positive
    static float GetLandingAngle(engine::Vector3 arrival, engine::Vector3 slide);  // degrees, seen from above

    static bool IsValidTubeLanding(engine::Vector3 point, engine::Vector3 sample, float radius, float heightMargin) {
        return GetHorizontalDistance(point, sample) <= radius && engine::Abs(point.y - sample.y) <= heightMargin;
    }
    static bool IsInsidePoolXZ(const engine::Bounds& pool, engine::Vector3 point, float margin);
    static float GetPoolWaterSurfaceY(const engine::Bounds& pool) { return pool.Max().y; }

    // Samples of a lane from `from` to `to`, both included.
    static int GetNearestSampleIndex(const SkyLane& lane, int from, int to, engine::Vector3 point);
    // Those between launch and landing that a flight is measured against.
    static bool TryGetTubeCheckSampleSpan(const SkyLane& lane, int launch, int landing, int exempt, int& from, int& to);
    static bool IsOverCorridor(const SkyLane& lane, int from, int to, engine::Vector3 point, float corridorRadius,
                               float& height);

    // Whether a flight hangs over its own slide all the way: those below would run into its coins from underneath.
    static bool IsCompletelyAboveTube(const SkyLane& lane, int launch, int landing, Points arc, int exempt,
                                      float corridorRadius);
    static bool IsRouteFloatingCeilingAboveTube(const SkyLane& lane, int launch, int landing,
                                                std::span<const SkyRouteItem> items, int exempt, float corridorRadius);
    // Without the ends of an arc; false where nothing is left.
    static constexpr int ABOVE_TUBE_ARC_STRIDE = 2;
    static bool TryTrimArc(Points arc, size_t& first, size_t& end);
};

}  // namespace flumeway
