#include "game/presentation/camera/WatchedRider.h"

#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/CharacterBody.h"
#include "game/race/riders/HumanoidController.h"

namespace flumeway {

using namespace engine;

bool WatchedRider::HasBody() const { return characterController && characterController->charRigidController; }

SceneObject& WatchedRider::Body() const { return *characterController->charRigidController->Body().Transform(); }

Ref<SceneObject> WatchedRider::Visual() const {
    if (!characterController) return nullptr;
    const Ref<SceneObject> visual = characterController->CharVisualContainer;
    return visual ? visual : characterController->charRigidContainer;
}

Ref<SceneObject> WatchedRider::Figure() const {
    const Ref<CharVisualController> look = characterController ? characterController->charVisualController : nullptr;
    return look && look->humanoidController ? Ref<SceneObject>(&look->humanoidController->Owner()) : Visual();
}

float WatchedRider::DiveIntensity() const {
    return HasBody() ? characterController->charRigidController->DiveIntensity() : 0;
}

}  // namespace flumeway
