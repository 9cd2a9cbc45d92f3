// What a body of the collision world is made of. Shapes never change once made, so that bodies, and
// queries on other threads, share them.
#pragma once

#include "engine/space/BoundsTree.h"

#include <memory>

namespace engine {

class TriangleMesh;
class Shape;
using ShapeRef = std::shared_ptr<const Shape>;

class Shape {
public:
    enum class Kind : uint8_t { Box, Sphere, Capsule, Hull, Mesh };

    static ShapeRef Box(Vector3 center, Vector3 size, Quaternion rotation = {});
    static ShapeRef Sphere(Vector3 center, float radius);
    static ShapeRef Capsule(Vector3 start, Vector3 end, float radius);
    // The convex hull of the points. Of more than 128, those are kept that lie outermost: about 1 % of its
    // size may be missing. None without points.
    static ShapeRef Hull(std::span<const Vector3> points);
    // A thin surface; solid only where it is closed. Three indices for each triangle. None without a triangle.
    static ShapeRef Mesh(std::span<const Vector3> vertices, std::span<const int32_t> indices);

    Kind GetKind() const { return kind; }
    MinMax BoxAt(const Pose& pose) const;

    // All but meshes: the hull of these points, grown by the radius.
    std::span<const Vector3> Points() const { return points; }
    float Radius() const { return radius; }
    // Boxes.
    const Pose& Frame() const { return frame; }
    Vector3 HalfSize() const { return half; }
    // Meshes.
    const TriangleMesh& Triangles() const { return *mesh; }

    static constexpr int MaxPoints = 128;

private:
    Kind kind = Kind::Box;
    float radius = 0;
    std::vector<Vector3> points;
    Pose frame;
    Vector3 half;
    std::shared_ptr<const TriangleMesh> mesh;
};

}  // namespace engine
