// Simple flat shapes for graphics of one's own: call them from BuildMesh. Angles are in radians; each call first
// clears the mesh.
#pragma once

#include "engine/interface/Graphic.h"

namespace flumeway {

struct DrawUtils {
    static void DrawArc(engine::GraphicMesh& vh, engine::Vector2 position, engine::Vector2 radius, float from, float to,
                        int steps, engine::Color32 centerColor, engine::Color32 edgeColor);
    // The middle and the first edge point are raised by `inset`.
    static void DrawInsetArc(engine::GraphicMesh& vh, engine::Vector2 position, engine::Vector2 radius, float from,
                             float to, int steps, engine::Color color, float inset);
    static void DrawCone(engine::GraphicMesh& vh, engine::Vector2 position, engine::Vector2 radius, float width,
                         float from, float to, int steps, engine::Color color);  // a ring's band, `width` inwards
    static void DrawLine(engine::GraphicMesh& vh, const std::vector<engine::Vector2>& positions, float width,
                         engine::Color color);  // `width` to the left of the way
};

// Which vertices make the triangles. Totals count triangles, of quads the quads.
struct ShapeTopology {
    using Indices = std::vector<uint16_t>;
    static Indices TringleFan(int total);
    static Indices TringleStrip(int total, int offset = 0);
    static Indices TriangleFan(int total) { return TringleFan(total); }
    static Indices TriangleStrip(int total, int offset = 0) { return TringleStrip(total, offset); }
    static Indices TriangleQuad(int total);
    // These append.
    static void BuildTriangleFan(int total, Indices& indices);
    static void BuildTriangleStrip(int total, int offset, Indices& indices);
};

using MeshDrawUtils = DrawUtils;

}  // namespace flumeway
