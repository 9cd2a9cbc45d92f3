/*
 * Computes vertices around an ellipse or along a polyline, then joins them into triangles with an
 * index list from ShapeTopology. The order in which vertices are added has to suit that list: a
 * fan needs the centre first, a strip needs its two sides alternating. Indices are 16-bit, so one
 * mesh can address at most 65,536 vertices.
 */
#include "game/foundation/interface/DrawUtils.h"

namespace flumeway {

using namespace engine;

namespace {

// Spreads steps + 1 points evenly, with both ends included: i = 0 gives `from`, i = steps gives
// `to`. It divides by `steps`, which must therefore be at least 1.
Vector2 DirectionAt(float from, float to, int steps, int i) {
    const float angle = from + (to - from) / float(steps) * float(i);
    return {Cos(angle), Sin(angle)};
}
// Moves a direction from -1..1 to texture coordinates 0..1, so (1, 0) becomes (1, 0.5).
Vector2 UvOf(Vector2 direction) { return (direction + Vector2::One()) * 0.5f; }

}  // namespace

void DrawUtils::DrawArc(GraphicMesh& vh, Vector2 position, Vector2 radius, float from, float to, int steps,
                        Color32 centerColor, Color32 edgeColor) {
    vh.Clear();
    vh.Add(Vector3(position), {0.5f, 0.5f}, centerColor);
    // Inclusive, because `steps` triangles need one more edge point than there are steps. A full
    // circle therefore ends on a second vertex at its starting place.
    for (int i = 0; i <= steps; ++i) {
        const Vector2 direction = DirectionAt(from, to, steps, i);
        vh.Add(Vector3(position + radius * direction), UvOf(direction), edgeColor);
    }
    vh.indices = ShapeTopology::TringleFan(steps);
}

void DrawUtils::DrawInsetArc(GraphicMesh& vh, Vector2 position, Vector2 radius, float from, float to, int steps,
                             Color color, float inset) {
    DrawArc(vh, position, radius, from, to, steps, color, color);
    // Relies on the order in DrawArc: vertex 0 is the centre and vertex 1 the point at `from`.
    for (const size_t raised : {0, 1}) vh.vertices.at(raised).position.y += inset;
}

void DrawUtils::DrawCone(GraphicMesh& vh, Vector2 position, Vector2 radius, float width, float from, float to,
                         int steps, Color color) {
    vh.Clear();
    const Vector2 inner = radius - Vector2(width, width);
    for (int i = 0; i <= steps; ++i) {
        const Vector2 direction = DirectionAt(from, to, steps, i);
        vh.Add(Vector3(position + radius * direction), UvOf(direction), color);
        // The inner point's texture coordinates shrink with its radius, so the texture lies flat
        // across the band. With radius 100 and width 20, direction (1, 0) is scaled to 0.8 and
        // gets u = 0.9. Both radii must be non-zero.
        vh.Add(Vector3(position + inner * direction), UvOf(direction * Vector2(inner.x / radius.x, inner.y / radius.y)),
               color);
    }
    vh.indices = ShapeTopology::TringleStrip(2 * steps);
}

void DrawUtils::DrawLine(GraphicMesh& vh, const std::vector<Vector2>& positions, float width, Color color) {
    vh.Clear();
    const int count = int(positions.size());
    for (int i = 0; i < count; ++i) {
        // The direction at a point runs from its previous to its next neighbour, which evens out
        // corners. At the ends the clamped index uses the point itself instead.
        const Vector2 way = (positions[size_t(Min(i + 1, count - 1))] - positions[size_t(Max(i - 1, 0))]).Normalized();
        const float u = i % 2 == 0 ? 1.0f : 0.0f;
        vh.Add(Vector3(positions[size_t(i)]), {u, 0}, color);
        vh.Add(Vector3(positions[size_t(i)] + width * Vector2(-way.y, way.x)), {u, 1}, color);
    }
    // Two vertices for each position give 2 * count - 2 triangles. No positions give -2, for which
    // the strip loop adds nothing.
    vh.indices = ShapeTopology::TringleStrip(2 * count - 2);
}

void ShapeTopology::BuildTriangleFan(int total, Indices& indices) {
    for (int k = 0; k < total; ++k) indices.insert(indices.end(), {0, uint16_t(k + 2), uint16_t(k + 1)});
}
void ShapeTopology::BuildTriangleStrip(int total, int offset, Indices& indices) {
    for (int k = 0; k < total; ++k) {
        // Every second triangle swaps its last two corners so that all keep the same winding: 0,
        // 1, 2 and then 1, 3, 2.
        const int first = k + offset, turned = k % 2;
        indices.insert(indices.end(), {uint16_t(first), uint16_t(first + 1 + turned), uint16_t(first + 2 - turned)});
    }
}
ShapeTopology::Indices ShapeTopology::TringleFan(int total) {
    Indices indices;
    BuildTriangleFan(total, indices);
    return indices;
}
ShapeTopology::Indices ShapeTopology::TringleStrip(int total, int offset) {
    Indices indices;
    BuildTriangleStrip(total, offset, indices);
    return indices;
}
ShapeTopology::Indices ShapeTopology::TriangleQuad(int total) {
    Indices indices;
    // Expects four vertices for each quad, in order around its edge. Quad 1 becomes 4, 5, 6 and 6,
    // 7, 4.
    for (int quad = 0; quad < total; ++quad)
        for (const int corner : {0, 1, 2, 2, 3, 0}) indices.push_back(uint16_t(4 * quad + corner));
    return indices;
}

}  // namespace flumeway
