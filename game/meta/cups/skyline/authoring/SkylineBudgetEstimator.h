// What a layout costs to draw from one place, by the renderer's own rules of distance.
#pragma once

#include "game/meta/cups/skyline/authoring/SkylinePlacement.h"

#include <span>

namespace flumeway {

struct SkylineBudgetEstimator {
    struct Piece {
        int triangles = 0;
        bool isProp = false;
        bool hasFacade = false;
    };
    struct Cost {
        int triangles = 0;
        int draws = 0;
        bool operator==(const Cost&) const = default;
    };

    static engine::Bounds BoundsOf(const SkylinePlacement& placement);
    static Cost Estimate(std::span<const SkylinePlacement> placements, int detail,
                         const std::array<engine::Plane, 6>& planes, engine::Vector3 cameraPosition,
                         const std::function<Piece(const std::string& kitId)>& pieceOf);
};

}  // namespace flumeway
