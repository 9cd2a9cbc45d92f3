#include "game/race/braids/RailMesh.h"

namespace flumeway {

using namespace engine;

void RailMesh::Append(std::span<const Point> points, Vector3 across, Paint paint, MeshData& into, int sides) {
    const int first = int(into.vertices.size()), count = int(points.size());
    for (int i = 0; i < count; ++i) {
        const Vector3 way = (points[Min(i + 1, count - 1)].position - points[Max(i - 1, 0)].position).Normalized();
        const Vector3 up = Cross(way, across).Normalized(), right = Cross(up, way);
        for (int side = 0; side < sides; ++side) {
            const float angle = 2 * Pi * float(side) / float(sides);
            const Vector3 normal = right * Cos(angle) + up * Sin(angle);
            into.vertices.push_back(points[i].position + normal * points[i].radius);
            into.normals.push_back(normal);
            into.uvs.push_back({paint == Paint::Lip ? 1.5f : 0, 3});  // see engine/picture/SlideMesh.h
            into.colors.emplace_back();
            if (i == 0) continue;
            const int c = first + i * sides + side, d = first + i * sides + (side + 1) % sides;
            into.indices.insert(into.indices.end(), {c - sides, d - sides, c, d - sides, d, c});
        }
    }
}

}  // namespace flumeway
