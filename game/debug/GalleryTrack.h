// A slide for the gallery: a spline through control points, level-headed and banked in bends, with the half-pipe of
// the game round it.
#pragma once

#include "engine/picture/SlideMesh.h"
#include "engine/scene/SceneObject.h"

#include <vector>

namespace flumeway {

class GalleryTrack {
public:
    explicit GalleryTrack(const std::vector<engine::Vector3>& points, float halfWidth = 4.74f, float depth = 2.7f);

    float Length() const { return ways.back(); }
    engine::SlideRing RingAt(float way) const;
    engine::Matrix4 FrameAt(float way) const;  // x right, y up, z along
    // Standing on the wall: y away from it, z along. `angle`: 0 on the floor, ±90 at the rims.
    engine::Matrix4 PlaceAt(float way, float angle = 0, float lift = 0) const;
    float RadiusAt(float angle) const;  // of the wall, across

    struct Colors {
        uint32_t main, band, lip, stripe, outside;
    };
    static constexpr Colors Coral{0xFF5147, 0xFF7A5C, 0xFFF3DC, 0xFFC91F, 0xE23A4A};
    void Build(engine::SceneObject& root, const Colors& colors, float collarEvery = 18, float collarWidth = 1) const;
    void AddPillars(engine::SceneObject& root, float from, float to, float every, float foot = 0,
                    float thickness = 1) const;

private:
    engine::Vector3 At(float way) const;
    float TurnAt(float way) const;  // radians a metre, above 0 to the right
    engine::Vector2 Wall(float angle, float lift, engine::Vector2& normal) const;

    float halfWidth, depth;
    std::vector<engine::Vector3> places;
    std::vector<float> ways;
};

}  // namespace flumeway
