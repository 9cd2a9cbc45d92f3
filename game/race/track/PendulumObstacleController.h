// An obstacle that swings across the slide, in time with the race clock.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class PendulumObstacleController : public engine::Component {
    COMPONENT_TYPE(PendulumObstacleController, engine::Component)

public:
    engine::Ref<engine::SceneObject> swing;
    float maxAngle = 50;  // degrees to either side
    float period = 2.6f;  // seconds

    float angle = 0;  // at present

protected:
    void OnPhysicsStep() override;
};

}  // namespace flumeway
