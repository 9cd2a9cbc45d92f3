#include "game/race/track/BoosterController.h"

#include "engine/picture/Animator.h"
#include "game/foundation/GameObjectPool.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

FIELDS(BoosterController, FIELD_AS(VisualGO, "BoosterVisual"),
       FIELD_AS(SpeedLessFromPlayer, "BoosterSpeedLessFromPlayer"), FIELD_AS(MaxAngle, "BoosterMaxAngle"))

void BoosterController::Init() { Ride(PlayerDistance() + SpawnDistanceFromPlayer, RaceDeterminism::BoosterStream); }

void BoosterController::Collect() {
    if (animator) animator->Play("Boost");
}

void BoosterController::ReturnToPool() {
    StopRiding();
    GameObjectPool::ReturnOrDestroy(&Owner());
}

}  // namespace flumeway
