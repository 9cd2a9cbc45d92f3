// Rivals are solid in a duel on the slide, down to the camera. Who flies before it, thrown by a shark with his glider
// open, would fill the picture: so he thins out further away.
#pragma once

#include "game/presentation/camera/ThinsNearby.h"

namespace flumeway {

class CharController;

class ThinsRival : public ThinsNearby {
    COMPONENT_TYPE(ThinsRival, ThinsNearby)

public:
    engine::Ref<CharController> charController;
    float nearbyInAir = 12, withoutFoamInAir = 7.5f;
    std::string shaderInAir = "nearby";

protected:
    void OnLateFrame() override;
    engine::Vector3 Place() const override;  // his figure may still be on its way to his body

private:
    bool isInAir = false;
};

}  // namespace flumeway
