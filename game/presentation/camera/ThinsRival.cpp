#include "game/presentation/camera/ThinsRival.h"

#include "game/race/riders/CharController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/HumanoidController.h"

namespace flumeway {

using namespace engine;

FIELDS(ThinsRival, charController, nearbyInAir, withoutFoamInAir, shaderInAir)

void ThinsRival::OnLateFrame() {
    if (charController->IsOnTube() == isInAir) {
        isInAir = !isInAir;
        OnDisable();  // in its solid colours, which it changes anew
        std::swap(nearby, nearbyInAir);
        std::swap(withoutFoam, withoutFoamInAir);
        std::swap(shader, shaderInAir);
    }
    ThinsNearby::OnLateFrame();
}

Vector3 ThinsRival::Place() const {
    const Ref<HumanoidController> figure = charController->charVisualController->humanoidController;
    return figure ? figure->Owner().Position() : Owner().Position();
}

}  // namespace flumeway
