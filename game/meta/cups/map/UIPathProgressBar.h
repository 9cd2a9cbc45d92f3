// A ribbon along a smooth path through stations, drawn from the first one as far as its progress says. Its picture is
// laid along the whole path, with the sprite's lower and upper border unstretched at the ends.
#pragma once

#include "engine/interface/Graphic.h"

namespace flumeway {

class UIPathProgressBar final : public engine::Graphic {
    COMPONENT_TYPE(UIPathProgressBar, engine::Graphic)

public:
    using Stations = std::vector<engine::Ref<engine::RectTransform>>;

    int _samplesPerSegment = 10;
    float _width = 36;
    engine::Ref<engine::Sprite> _sprite;  // none: white
    bool _roundedCaps = true;

    float Progress() const { return _progress; }  // share of the path's length
    void SetProgress(float value);
    void SetProgress(float currentValue, float maximumValue);
    void SetPathPoints(Stations points);
    void RefreshPath() { MarkMeshDirty(); }  // after stations have moved

    // Index 2.5 lies half way from the third station to the fourth.
    float GetProgressAtPointIndex(float pointIndex);                                               // along the curve
    bool TryGetWorldPositionAtPointIndex(float pointIndex, engine::Vector3& worldPosition) const;  // in a straight line

    engine::Ref<engine::Texture> MainTexture() const override { return _sprite ? _sprite->texture : nullptr; }

protected:
    void BuildMesh(engine::GraphicMesh& mesh) override;

private:
    int Samples() const { return engine::Max(_samplesPerSegment, 1); }
    void SamplePath();
    void TrimPath(float length);
    float SlicedCoordinate(float distance, float fullLength) const;
    void AddVertex(engine::GraphicMesh& mesh, engine::Vector2 place, engine::Vector2 onSprite) const;
    void AddRoundCap(engine::GraphicMesh& mesh, engine::Vector2 centre, engine::Vector2 outward) const;

    Stations _pathPoints;
    float _progress = 1;
    std::vector<engine::Vector2> _sampledPathCache;
    std::vector<engine::Vector2> _visiblePathCache;
};

}  // namespace flumeway
