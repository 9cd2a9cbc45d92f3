#include "game/race/track/PendulumObstacleController.h"

#include "engine/scene/SceneObject.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

FIELDS(PendulumObstacleController, swing, maxAngle, period)

void PendulumObstacleController::OnPhysicsStep() {
    angle = maxAngle * engine::Sin(RaceDeterminism::Time() / period * 2 * engine::Pi);
    swing->SetLocalEuler({0, 0, angle});
}

}  // namespace flumeway
