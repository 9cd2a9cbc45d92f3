// An obstacle that swings across the slide. Its angle follows from the race clock alone, so a race repeats; between two
// steps it is only drawn further on.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class PendulumObstacleController : public engine::Component {
    COMPONENT_TYPE(PendulumObstacleController, engine::Component)

public:
    engine::Ref<engine::SceneObject> swing;
    float maxAngle = 50;  // degrees to either side
    float period = 2.6f;  // seconds

    float angle = 0;  // in this step; above 0 to the right

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    void StepStarted();
    float AngleAt(float time) const;
    void Turn(float degrees);
};

}  // namespace flumeway
