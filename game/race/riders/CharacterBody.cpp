#include "game/race/riders/CharacterBody.h"

namespace flumeway {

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
