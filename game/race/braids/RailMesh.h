// Round bars that are drawn with a slide's own material: the edges between lanes, and arches over them.
#pragma once

#include "engine/picture/Mesh.h"

#include <span>

namespace flumeway {

struct RailMesh {
    struct Point {
        engine::Vector3 position;
        float radius = 0;
    };
    enum class Paint { Wall, Lip };

    // `across` is a direction that the bar never takes.
    static void Append(std::span<const Point> points, engine::Vector3 across, Paint paint, engine::MeshData& into,
                       int sides = 8);
};

}  // namespace flumeway
