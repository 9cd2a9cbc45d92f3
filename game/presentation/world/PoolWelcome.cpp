#include "game/presentation/world/PoolWelcome.h"

#include "engine/picture/Environment.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/PlayerController.h"

namespace flumeway {

using namespace engine;

FIELDS(PoolWelcome, splash, bullseye, sky, depth)

void PoolWelcome::OnEnable() {
    EventBus::OnEnterPool.Add(this, &PoolWelcome::Entered);
    EventBus::OnRestartLevel.Add(this, &PoolWelcome::Leave);
    EventBus::OnMainMenu.Add(this, &PoolWelcome::Leave);
    EventBus::OnCountDownStart.Add(this, &PoolWelcome::Leave);
}

void PoolWelcome::OnDisable() {
    EventBus::OnEnterPool.Remove(this, &PoolWelcome::Entered);
    EventBus::OnRestartLevel.Remove(this, &PoolWelcome::Leave);
    EventBus::OnMainMenu.Remove(this, &PoolWelcome::Leave);
    EventBus::OnCountDownStart.Remove(this, &PoolWelcome::Leave);
    Leave();
}

void PoolWelcome::Entered() {
    stage = Stage::Entered;
    bullseye->SetActive(false);
}

void PoolWelcome::OnLateFrame() {
    if (stage == Stage::Away) return;
    const Ref<CharController> rider = PlayerController::Rider();
    if (!rider) return;
    const Vector3 place = rider->charRigidContainer->Position();
    const bool isDeep = place.y < Owner().Position().y - depth;
    splash->SetPlace({place.x, Owner().Position().y, place.z}, YawOnly(rider->charRigidContainer->Rotation()));
    if (stage == Stage::Entered && isDeep) stage = Stage::Diving;
    if (stage == Stage::Diving && !isDeep) {
        stage = Stage::Surfaced;
        splash->SetActive(true);
        rider->charVisualController->CharacterAnimationIdleSwim();
    }
    // In every frame: the camera brings the sky of before along when it comes up.
    if (stage == Stage::Surfaced) Environment::Current().skybox = sky;
}

void PoolWelcome::Leave() {
    stage = Stage::Away;
    splash->SetActive(false);
    bullseye->SetActive(true);
    if (Environment::Current().skybox == sky) Environment::Current().skybox = nullptr;
}

}  // namespace flumeway
