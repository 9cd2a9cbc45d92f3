#include "game/presentation/camera/WatchedRider.h"

#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharacterBody.h"

namespace flumeway {

using namespace engine;

bool WatchedRider::HasBody() const { return characterController && characterController->charRigidController; }

SceneObject& WatchedRider::Body() const { return *characterController->charRigidController->Body().Transform(); }

Ref<SceneObject> WatchedRider::Visual() const {
    if (!characterController) return nullptr;
    const Ref<SceneObject> visual = characterController->CharVisualContainer;
    return visual ? visual : characterController->charRigidContainer;
}

float WatchedRider::DiveIntensity() const {
    return HasBody() ? characterController->charRigidController->DiveIntensity() : 0;
}

}  // namespace flumeway
