#include "game/race/riders/CharacterBody.h"

#include "engine/space/Collider.h"

namespace flumeway {

CharacterBody::CharacterBody(engine::SceneObject& container, engine::RigidBody* settings) : container(&container) {
    if (!settings) return;
    _kinematic = settings->isKinematic;
    if (!_kinematic) _velocity = settings->velocity;
    mass = settings->mass;
    linearDamping = settings->linearDamping;
    useGravity = settings->useGravity;
    collisionDetectionMode = settings->collisionDetectionMode;
    settings->isKinematic = true;  // from now on only this one moves
}

void CharacterBody::SetKinematic(bool value) {
    _kinematic = value;
    if (!value) return;
    _velocity = {};
    forces = {};
}

void CharacterBody::AddForce(engine::Vector3 value, int mode) {
    if (_kinematic) return;
    if (mode == Force) forces.force += value;
    else if (mode == Impulse) forces.impulse += value;
    else if (mode == VelocityChange) forces.velocityChange += value;
    else if (mode == Acceleration) forces.acceleration += value;
}

}  // namespace flumeway
