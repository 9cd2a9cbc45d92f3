// An obstacle that swings across the slide.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class PendulumObstacleController : public engine::Component {
    COMPONENT_TYPE(PendulumObstacleController, engine::Component)

public:
    float angle = 0;  // of the swing, in degrees
};

}  // namespace flumeway
