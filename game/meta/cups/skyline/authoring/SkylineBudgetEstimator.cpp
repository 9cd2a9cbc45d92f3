/*
 * Adds up the triangles and draws of the placements that one camera sees at a given detail. Each
 * visible placement is dropped as a distant prop, reduced to a box as distant fill, or counted as
 * its full piece. Triangles add up per placement, while a shared set of keys makes each kit piece
 * or far cell pay for its draws once.
 */
#include "game/meta/cups/skyline/authoring/SkylineBudgetEstimator.h"

#include "engine/core/Format.h"
#include "engine/picture/Camera.h"
#include "game/meta/cups/skyline/city/SkylineCityData.h"

#include <set>

namespace flumeway {

using namespace engine;

Bounds SkylineBudgetEstimator::BoundsOf(const SkylinePlacement& placement) {
    // Starts at the placement's own position, so the box does not stretch to the world's origin.
    Bounds box{placement._position, {}};
    for (const Vector3 point : placement.FootprintPoints()) {
        box.Encapsulate(point);
        box.Encapsulate(point + Vector3::Up() * placement._height);
    }
    return box;
}

SkylineBudgetEstimator::Cost SkylineBudgetEstimator::Estimate(std::span<const SkylinePlacement> placements, int detail,
                                                              const std::array<Plane, 6>& planes,
                                                              Vector3 cameraPosition,
                                                              const std::function<Piece(const std::string&)>& pieceOf) {
    Cost cost;
    std::set<std::string> drawn;
    for (const SkylinePlacement& placement : placements) {
        const Bounds box = BoundsOf(placement);
        if (placement._detail > detail || !IsInFrustum(planes, box)) continue;
        // Measured to the nearest point of the box, so a wide building counts as near once its
        // closest side is.
        const float distance = Sqrt(box.DistanceSquared(cameraPosition));
        const Piece piece = pieceOf(placement._kitId);
        if (piece.isProp && distance > SkylineLodRules::PropCullDistance) continue;
        if (!piece.isProp && placement._role == SkylinePlacementRole::Fill && distance > SkylineLodRules::FarDistance) {
            const Vector2 cell = placement._position.XZ() / SkylineLodRules::FarCellSize;
            cost.triangles += SkylineLodRules::BoxTriangles;
            // Three far buildings in one cell cost three boxes of triangles but one draw. The
            // "cell|" prefix keeps these keys apart from the kit ids in the same set, and flooring
            // keeps the cells on either side of 0 distinct.
            cost.draws += drawn.insert(Format("cell|{0}|{1}", FloorToInt(cell.x), FloorToInt(cell.y))).second;
        } else {
            cost.triangles += piece.triangles;
            if (drawn.insert(placement._kitId).second) cost.draws += piece.hasFacade ? 2 : 1;
        }
    }
    return cost;
}

}  // namespace flumeway
