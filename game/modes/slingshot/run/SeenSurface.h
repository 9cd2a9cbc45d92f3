// Scenery has no colliders. This tells where a line meets what is seen of it.
#pragma once

#include "engine/picture/Renderer.h"
#include "engine/space/Triangles.h"

namespace flumeway {

class SeenSurface {
public:
    explicit SeenSurface(const engine::MeshRenderer& renderer);  // which has a mesh

    bool Hides(engine::Vector3 from, engine::Vector3 to) const;
    // The height of its upper side right above or below a place that is nearest to it, within so many metres.
    std::optional<float> HeightNear(engine::Vector3 place, float reach) const;

private:
    engine::SceneObject& space;
    engine::TriangleMesh mesh;
};

}  // namespace flumeway
