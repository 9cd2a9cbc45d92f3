#include "game/race/track/BoosterController.h"

#include "engine/picture/Animator.h"
#include "game/foundation/GameObjectPool.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(BoosterController, FIELD_AS(VisualGO, "BoosterVisual"),
       FIELD_AS(SpeedLessFromPlayer, "BoosterSpeedLessFromPlayer"), FIELD_AS(MaxAngle, "BoosterMaxAngle"))

void BoosterController::Init() { Ride(PlayerDistance() + SpawnDistanceFromPlayer, RaceDeterminism::BoosterStream); }

void BoosterController::Collect() {
    if (animator) animator->Play("Boost");
}

// The arrows reach far ahead of their middle: they would ride out into the air over the end of the last slide.
void BoosterController::OnFrame() {
    constexpr float Reach = 5;  // metres
    const Ref<LevelManager> level = LevelManager::Registered();
    if (!animator || !level || !level->LevelGenerator) return;
    const float left = pathFollower->SequenceTotalLength() - pathFollower->FollowerDistancePassed;
    animator->Owner().SetActive(!level->LevelGenerator->FinishTube() || left > Reach);
}

void BoosterController::ReturnToPool() {
    StopRiding();
    GameObjectPool::ReturnOrDestroy(&Owner());
}

}  // namespace flumeway
