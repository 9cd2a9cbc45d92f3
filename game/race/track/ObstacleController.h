// Something on the slide that riders must steer around. Who hits it breaks it; for the next attempt it is whole again.
// Something that does more to riders than that implements IRacerTriggerReceiver; see RiderTouches.h.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class BoxCollider;
}

namespace flumeway {

class FxObject;

class ObstacleController : public engine::Component {
    COMPONENT_TYPE(ObstacleController, engine::Component)

public:
    enum class ObstaclePos { Left = 0, Center = 1, Right = 2, Left_Right = 3 };
    ObstaclePos obstaclePos = ObstaclePos::Left;  // the part of the slide's width that it blocks
    engine::Vector2 minMaxAngle;                  // degrees around the slide, among which it is placed
    engine::Ref<engine::SceneObject> VisualContainer;
    engine::Ref<engine::SceneObject> BreakParticles;  // below it; may be none
    engine::Ref<FxObject> BreakParticlesTemplate;     // or one of the shared effects
    std::vector<engine::Ref<engine::BoxCollider>> boxColliders;

    void BreakObstacle(engine::Ref<engine::SceneObject> rider);
    void ResetObstacle();

private:
    void SetWhole(bool whole);
};
ENUM_NAMES(ObstacleController::ObstaclePos, Left, Center, Right, Left_Right)

}  // namespace flumeway
