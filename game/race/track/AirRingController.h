// A ring in the air that pushes whoever is inside.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class AirRingController : public engine::Component {
    COMPONENT_TYPE(AirRingController, engine::Component)

public:
    float boostAmount = 0;  // upwards, beside the ring's own direction
    float BoostAmount() const { return boostAmount; }
};

}  // namespace flumeway
