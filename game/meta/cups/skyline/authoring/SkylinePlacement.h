// A city before it is baked: which piece of the kit stands where. Metres and degrees.
#pragma once

#include "engine/core/Maths.h"
#include "engine/data/DataAsset.h"

#include <array>

namespace flumeway {

enum class SkylinePlacementRole {
    Fill = 0,
    Landmark = 1,
    Statue = 2,
    FinishRoof = 3,
    Backdrop = 4,
    Plate = 5,
    Clash = 6
};
ENUM_NAMES(SkylinePlacementRole, Fill, Landmark, Statue, FinishRoof, Backdrop, Plate, Clash)

struct SkylinePlacement {
    std::string _kitId;
    SkylinePlacementRole _role = SkylinePlacementRole::Fill;
    engine::Vector3 _position;  // the middle of its base
    float _yaw = 0;
    float _scale = 1;
    int _detail = 0;             // the lowest level at which it is drawn
    engine::Vector2 _footprint;  // along its own x and z
    float _height = 0;
    bool _manual = false;      // from an edit by hand
    float _verticalScale = 1;  // on top of the scale
    static const engine::FieldTable& Fields();

    bool IsManual() const { return _manual; }
    float VerticalScale() const { return _verticalScale > 0 ? _verticalScale : 1; }
    float TopY() const { return _position.y + _height; }
    engine::Matrix4 Matrix() const;
    std::array<engine::Vector3, 5> FootprintPoints() const;  // the middle, then the corners
};

class SkylineLayoutData : public engine::DataAsset {
    OBJECT_TYPE(SkylineLayoutData, engine::DataAsset)

public:
    float _groundY = 0;
    engine::Vector3 _centre;
    engine::Vector2 _islandHalfSize;
    float _islandYaw = 0;
    std::vector<engine::Vector2> _islandOutline;
    std::vector<engine::Vector2> _cityBlocks;
    std::vector<SkylinePlacement> _placements;
    std::string _recipeHash;
};

}  // namespace flumeway
