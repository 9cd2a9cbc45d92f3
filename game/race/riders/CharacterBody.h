// A racer's body: velocity, mass and the forces that game code adds. The race world takes the forces
// in every physics step, moves the racers that fly, and writes position and velocity back.
#pragma once

#include "engine/core/Maths.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class RigidBody;
}

namespace flumeway {

// What adds up until the race world takes it.
struct BodyForces {
    engine::Vector3 force, acceleration, impulse, velocityChange;
};

class CharacterBody {
public:
    enum ForceMode { Force = 0, Impulse = 1, VelocityChange = 2, Acceleration = 5 };

    // Takes over what the template says of its rigid body, if it has one.
    CharacterBody(engine::SceneObject& container, engine::RigidBody* settings);

    float mass = 1;
    float linearDamping = 0;  // per second
    bool useGravity = true;
    int collisionDetectionMode = 0;  // 0 discrete, 3 continuous; only kept

    engine::Ref<engine::SceneObject> Transform() const { return container; }
    engine::Vector3 Position() const { return container->Position(); }
    void SetPosition(engine::Vector3 value) { container->SetPosition(value); }
    engine::Quaternion Rotation() const { return container->Rotation(); }
    void SetRotation(engine::Quaternion value) { container->SetRotation(value); }

    // Carried: on the slide, frozen or stopped. It then has no velocity and drops all forces.
    bool IsKinematic() const { return _kinematic; }
    void SetKinematic(bool value);
    engine::Vector3 LinearVelocity() const { return _kinematic ? engine::Vector3{} : _velocity; }
    void SetLinearVelocity(engine::Vector3 value) {
        if (!_kinematic) _velocity = value;
    }
    void SetSimulatedVelocity(engine::Vector3 value) { _velocity = value; }  // for the race world

    void AddForce(engine::Vector3 value, int mode);  // other modes than the four are ignored
    void ClearForces() { forces = {}; }
    BodyForces TakeForces() { return std::exchange(forces, {}); }

private:
    engine::Ref<engine::SceneObject> container;
    bool _kinematic = true;
    engine::Vector3 _velocity;
    BodyForces forces;
};

}  // namespace flumeway
