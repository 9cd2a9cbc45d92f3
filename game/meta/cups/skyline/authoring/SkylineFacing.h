// Turns a piece so that its blind side, a direction of its own, faces away from the tracks. Metres and degrees.
#pragma once

#include "game/meta/cups/skyline/authoring/SkylineTrackField.h"

#include <span>

namespace flumeway {

struct SkylineFacing {
    using Tracks = std::span<const SkylinePolyline>;
    static constexpr float ViewRadius = 600;
    static constexpr float MinWeightDistance = 30;  // nearer points weigh no more
    static constexpr float FacingCosine = 0.3f;
    static constexpr int Turns = 4;
    static constexpr float QuarterTurn = 90;

    static engine::Vector2 BlindNormal(float yaw, engine::Vector3 blindSide);
    static float Exposure(engine::Vector3 position, float yaw, engine::Vector3 blindSide, Tracks tracks);
    static float BestYaw(engine::Vector3 position, float yaw, engine::Vector3 blindSide, Tracks tracks);
    static bool FacesNearestTrack(engine::Vector3 position, float yaw, engine::Vector3 blindSide, Tracks tracks);
};

}  // namespace flumeway
