// A slide for the effects' stage: a spline through control points, level-headed and banked in bends, with the half-pipe
// of the game round it, on pillars that stand in the sea.
#pragma once

#include "engine/picture/SlideMesh.h"
#include "engine/scene/SceneObject.h"

#include <vector>

namespace engine {
class Material;
}

namespace flumeway {

class StageTrack {
public:
    explicit StageTrack(const std::vector<engine::Vector3>& points);

    float Length() const { return ways.back(); }
    engine::Matrix4 FrameAt(float way) const;  // x right, y up, z along
    // Standing on the wall: y away from it, z along. `angle`: 0 on the floor, ±90 at the rims.
    engine::Matrix4 PlaceAt(float way, float angle, float lift) const;
    void Build(engine::SceneObject& root) const;

private:
    engine::Vector3 At(float way) const;
    float TurnAt(float way) const;  // radians a metre, above 0 to the right
    engine::SlideRing RingAt(float way) const;
    std::vector<engine::SlideRing> Rings(float from, float to, int steps) const;
    void BuildPiece(engine::SceneObject& root, std::span<const engine::Vector2> section, float from, float to,
                    engine::Material& shell) const;
    void BuildCollars(engine::SceneObject& root, std::span<const engine::Vector2> section,
                      engine::Material& shell) const;
    void AddPillars(engine::SceneObject& root) const;

    std::vector<engine::Vector3> places;
    std::vector<float> ways;
};

}  // namespace flumeway
