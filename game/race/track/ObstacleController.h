// Something on the slide that riders must steer around.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class ObstacleController : public engine::Component {
    COMPONENT_TYPE(ObstacleController, engine::Component)

public:
    enum class ObstaclePos { Left = 0, Center = 1, Right = 2, Left_Right = 3 };
    ObstaclePos obstaclePos = ObstaclePos::Left;  // the part of the slide's width that it blocks
};
ENUM_NAMES(ObstacleController::ObstaclePos, Left, Center, Right, Left_Right)

}  // namespace flumeway
