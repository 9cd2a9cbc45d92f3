#include "engine/space/Shape.h"

#include "engine/space/Triangles.h"

#include <algorithm>

namespace engine {

ShapeRef Shape::Box(Vector3 center, Vector3 size, Quaternion rotation) {
    auto shape = std::make_shared<Shape>();
    shape->kind = Kind::Box;
    shape->frame = {center, rotation};
    shape->half = size * 0.5f;
    for (int i = 0; i < 8; i++) {
        const Vector3 corner{i & 1 ? 1.0f : -1.0f, i & 2 ? 1.0f : -1.0f, i & 4 ? 1.0f : -1.0f};
        shape->points.push_back(shape->frame.Point(shape->half * corner));
    }
    return shape;
}

ShapeRef Shape::Sphere(Vector3 center, float radius) {
    auto shape = std::make_shared<Shape>();
    shape->kind = Kind::Sphere;
    shape->points = {center};
    shape->radius = radius;
    return shape;
}

ShapeRef Shape::Capsule(Vector3 start, Vector3 end, float radius) {
    auto shape = std::make_shared<Shape>();
    shape->kind = Kind::Capsule;
    shape->points = {start, end};
    shape->radius = radius;
    return shape;
}

ShapeRef Shape::Hull(std::span<const Vector3> points) {
    if (points.empty()) return nullptr;
    auto shape = std::make_shared<Shape>();
    shape->kind = Kind::Hull;
    if (points.size() <= MaxPoints) {
        shape->points.assign(points.begin(), points.end());
        return shape;
    }
    // Directions spread evenly over a sphere: equal steps in height, each turned on by the golden angle.
    std::vector<size_t> kept;
    for (int i = 0; i < MaxPoints; i++) {
        const float height = 1 - (2 * i + 1) / float(MaxPoints), across = Sqrt(1 - height * height),
                    turn = i * 2.3999632f;
        const Vector3 direction{across * Cos(turn), height, across * Sin(turn)};
        size_t best = 0;
        for (size_t k = 1; k < points.size(); k++) {
            if (Dot(points[k], direction) > Dot(points[best], direction)) best = k;
        }
        kept.push_back(best);
    }
    std::sort(kept.begin(), kept.end());
    kept.erase(std::unique(kept.begin(), kept.end()), kept.end());
    for (size_t index : kept) shape->points.push_back(points[index]);
    return shape;
}

ShapeRef Shape::Mesh(std::span<const Vector3> vertices, std::span<const int32_t> indices) {
    auto shape = std::make_shared<Shape>();
    shape->kind = Kind::Mesh;
    shape->mesh = std::make_shared<TriangleMesh>(vertices, indices);
    return shape->mesh->Groups().empty() ? nullptr : shape;
}

// Of a box that is turned by `rotation`, a hair larger than rounding can make it.
static MinMax AroundTurned(Vector3 center, Vector3 half, Quaternion rotation) {
    const auto amount = [](Vector3 v) { return Max(v, -v); };
    const Vector3 reach =
        amount(rotation.Right()) * half.x + amount(rotation.Up()) * half.y + amount(rotation.Forward()) * half.z;
    const Vector3 safe = reach + (reach + amount(center)) * 3e-7f;
    return {center - safe, center + safe};
}

MinMax Shape::BoxAt(const Pose& pose) const {
    if (kind == Kind::Box) return AroundTurned(pose.Point(frame.position), half, pose.rotation * frame.rotation);
    if (kind == Kind::Mesh) {
        const MinMax& own = mesh->Box();
        return pose == Pose{} ? own : AroundTurned(pose.Point(own.Center()), (own.max - own.min) * 0.5f, pose.rotation);
    }
    MinMax box;
    for (Vector3 point : points) box.Add(pose.Point(point));
    return box.Grown(radius);
}

}  // namespace engine
