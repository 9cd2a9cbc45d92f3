#include "game/race/riders/CharacterBody.h"

#include "engine/space/Collider.h"

namespace flumeway {

CharacterBody::CharacterBody(engine::SceneObject& container, engine::RigidBody* settings) : container(&container) {
    if (!settings) return;
    kinematic = settings->isKinematic;
    if (!kinematic) velocity = settings->velocity;
    mass = settings->mass;
    linearDamping = settings->linearDamping;
    useGravity = settings->useGravity;
    collisionDetectionMode = settings->collisionDetectionMode;
    settings->isKinematic = true;  // from now on only this one moves
}

void CharacterBody::SetKinematic(bool value) {
    kinematic = value;
    if (!value) return;
    velocity = {};
    forces = {};
}

void CharacterBody::AddForce(engine::Vector3 value, int mode) {
    if (kinematic) return;
    if (mode == Force) forces.force += value;
    else if (mode == Impulse) forces.impulse += value;
    else if (mode == VelocityChange) forces.velocityChange += value;
    else if (mode == Acceleration) forces.acceleration += value;
}

}  // namespace flumeway
