/*
 * Turns a placement into a transform for its mesh and into ground points for the layout checks.
 * Matrix scales the mesh, but FootprintPoints only turns the footprint, since ToPlacement has
 * already multiplied the scale into it.
 */
#include "game/meta/cups/skyline/authoring/SkylinePlacement.h"

namespace flumeway {

using namespace engine;

FIELDS(SkylinePlacement, _kitId, _role, _position, _yaw, _scale, _detail, _footprint, _height, _manual, _verticalScale)
FIELDS(SkylineLayoutData, _groundY, _centre, _islandHalfSize, _islandYaw, _islandOutline, _cityBlocks, _placements,
       _recipeHash)

Matrix4 SkylinePlacement::Matrix() const {
    return Matrix4::Transform(_position, Quaternion::Euler(0, _yaw, 0), {_scale, _scale * VerticalScale(), _scale});
}

std::array<Vector3, 5> SkylinePlacement::FootprintPoints() const {
    const Quaternion turn = Quaternion::Euler(0, _yaw, 0);
    const Vector3 x = turn * Vector3(_footprint.x / 2, 0, 0), z = turn * Vector3(0, 0, _footprint.y / 2);
    // The corners go round in order and all lie at the height of the base.
    return {_position, _position - x - z, _position + x - z, _position + x + z, _position - x + z};
}

}  // namespace flumeway
