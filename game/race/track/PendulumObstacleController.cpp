#include "game/race/track/PendulumObstacleController.h"

#include "engine/scene/SceneObject.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

FIELDS(PendulumObstacleController, swing, maxAngle, period)

void PendulumObstacleController::OnEnable() {
    Listen(RaceDeterminism::StepStarted(), &PendulumObstacleController::StepStarted);
}

float PendulumObstacleController::AngleAt(float time) const {
    return maxAngle * engine::Sin(time / period * 2 * engine::Pi);
}
void PendulumObstacleController::Turn(float degrees) { swing->SetLocalEuler({0, 0, degrees}); }

void PendulumObstacleController::StepStarted() { Turn(angle = AngleAt(RaceDeterminism::Time())); }
void PendulumObstacleController::OnFrame() { Turn(AngleAt(RaceDeterminism::FrameTime())); }

}  // namespace flumeway
