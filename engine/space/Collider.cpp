#include "engine/space/Collider.h"

#include "engine/core/Static.h"
#include "engine/picture/Mesh.h"
#include "engine/space/Physics.h"

namespace engine {

FIELDS(RigidBody, isKinematic, useGravity, mass, linearDamping, collisionDetectionMode)
FIELDS(Collider, isTrigger)
FIELDS(BoxCollider, center, size)
FIELDS(SphereCollider, center, radius)
FIELDS(CapsuleCollider, center, radius, height, axis)
FIELDS(MeshCollider, mesh, isConvex)

namespace {

Vector3 Amount(Vector3 v) { return {Abs(v.x), Abs(v.y), Abs(v.z)}; }

}  // namespace

Event<Ref<Collider>>& Collider::Arrived() {
    static Static<Event<Ref<Collider>>> arrived;
    return *arrived;
}

const ShapeRef& Collider::GetShape() const {
    // Scales come back from matrices with a little noise, which is no reason for a new shape.
    const Vector3 scale = Owner().WorldScale();
    if (isOld || Distance(scale, shapeScale) > 1e-4f * shapeScale.Length()) {
        shape = MakeShape(scale);
        shapeScale = scale;
        isOld = false;
    }
    return shape;
}

Bounds Collider::WorldBounds() const {
    if (!GetShape()) return {Owner().Position(), {}};
    const MinMax box = shape->BoxAt(Place());
    return Bounds::FromMinMax(box.min, box.max);
}

void Collider::OnEnable() { ColliderList::Add(*this); }
void Collider::OnDisable() { ColliderList::Remove(*this); }

ShapeRef BoxCollider::MakeShape(Vector3 scale) const {
    return Shape::Box(center * scale, Max(size * Amount(scale), Vector3::One() * 0.001f));
}

ShapeRef SphereCollider::MakeShape(Vector3 scale) const {
    const Vector3 size = Amount(scale);
    return Shape::Sphere(center * scale, radius * Max(size.x, Max(size.y, size.z)));
}

ShapeRef CapsuleCollider::MakeShape(Vector3 scale) const {
    const int along = static_cast<int>(axis);
    const Vector3 size = Amount(scale);
    const float scaledRadius = radius * Max(size[(along + 1) % 3], size[(along + 2) % 3]);
    Vector3 half;
    half[along] = Max(0, height * size[along] * 0.5f - scaledRadius);
    return Shape::Capsule(center * scale - half, center * scale + half, scaledRadius);
}

void MeshCollider::SetMesh(Ref<Mesh> value) {
    mesh = value;
    OnFieldsRead();
}

ShapeRef MeshCollider::MakeShape(Vector3 scale) const {
    if (!mesh) return nullptr;
    std::vector<Vector3> points = mesh->Data().vertices;
    for (Vector3& point : points) point = point * scale;
    return isConvex ? Shape::Hull(points) : Shape::Mesh(points, mesh->Data().indices);
}

}  // namespace engine
