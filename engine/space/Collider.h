// What can be touched: boxes, spheres, capsules and meshes on scene objects. They are data and move nothing.
// Physics answers casts against them; a race mirrors them into a world of its own.
#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "engine/space/Shape.h"

namespace engine {

class Mesh;

// Makes the colliders on its object and below it belong together, and carries the values of a body in flight.
class RigidBody final : public Component {
    COMPONENT_TYPE(RigidBody, Component)

public:
    bool isKinematic = false;
    bool useGravity = true;
    float mass = 1, linearDamping = 0;
    int collisionDetectionMode = 0;
    Vector3 velocity, angularVelocity;
};

class Collider : public Component {
    COMPONENT_TYPE(Collider, Component)

public:
    bool IsTrigger() const { return isTrigger; }
    void SetTrigger(bool value) { isTrigger = value; }

    // With the object's world scale, to be placed at its position and rotation. None where there is nothing to touch.
    const ShapeRef& GetShape() const;
    Pose Place() const { return {Owner().Position(), Owner().Rotation()}; }
    Bounds WorldBounds() const;
    Ref<RigidBody> AttachedBody() const { return FindAbove<RigidBody>(); }

    static Event<Ref<Collider>>& Arrived();  // raised when one first becomes active in a scene

protected:
    void OnCreate() override { Arrived().Raise(this); }
    void OnEnable() override;
    void OnDisable() override;
    void OnFieldsRead() override { isOld = true; }
    virtual ShapeRef MakeShape(Vector3 scale) const = 0;
    template <typename Value>
    void Set(Value& field, Value value) {
        if (!(field == value)) field = value, isOld = true;
    }

private:
    friend class ColliderList;

    bool isTrigger = false;
    int number = -1;  // in the list of those that casts meet
    mutable ShapeRef shape;
    mutable Vector3 shapeScale;
    mutable bool isOld = true;
};

class BoxCollider final : public Collider {
    COMPONENT_TYPE(BoxCollider, Collider)

public:
    Vector3 Center() const { return center; }
    Vector3 Size() const { return size; }
    void SetCenter(Vector3 value) { Set(center, value); }
    void SetSize(Vector3 value) { Set(size, value); }

protected:
    ShapeRef MakeShape(Vector3 scale) const override;

private:
    Vector3 center, size{1, 1, 1};
};

class SphereCollider final : public Collider {
    COMPONENT_TYPE(SphereCollider, Collider)

public:
    Vector3 Center() const { return center; }
    float Radius() const { return radius; }
    void SetCenter(Vector3 value) { Set(center, value); }
    void SetRadius(float value) { Set(radius, value); }

protected:
    ShapeRef MakeShape(Vector3 scale) const override;

private:
    Vector3 center;
    float radius = 0.5f;
};

class CapsuleCollider final : public Collider {
    COMPONENT_TYPE(CapsuleCollider, Collider)

public:
    enum class Axis { X, Y, Z };

    Vector3 Center() const { return center; }
    float Radius() const { return radius; }
    float Height() const { return height; }  // with both ends
    void SetCenter(Vector3 value) { Set(center, value); }
    void SetRadius(float value) { Set(radius, value); }
    void SetHeight(float value) { Set(height, value); }

protected:
    ShapeRef MakeShape(Vector3 scale) const override;

private:
    Vector3 center;
    float radius = 0.5f, height = 2;
    Axis axis = Axis::Y;
};
ENUM_NAMES(CapsuleCollider::Axis, X, Y, Z)

class MeshCollider final : public Collider {
    COMPONENT_TYPE(MeshCollider, Collider)

public:
    Ref<Mesh> GetMesh() const { return mesh; }
    void SetMesh(Ref<Mesh> value);  // also after the mesh itself has changed

protected:
    ShapeRef MakeShape(Vector3 scale) const override;

private:
    Ref<Mesh> mesh;
    bool isConvex = false;  // solid: the hull of the mesh's points
};

}  // namespace engine
