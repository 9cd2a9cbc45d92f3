#include "game/race/riders/CharRigidController.h"

#include "engine/core/Log.h"
#include "game/race/riders/CharController.h"

namespace flumeway {

FIELDS(CharRigidController, charController)

CharacterBody& CharRigidController::Body() {
    if (!body) body = std::make_unique<CharacterBody>(Owner());
    return *body;
}

void CharRigidController::OnDotsWallHit(engine::Vector3) { NOT_BUILT_YET(); }
void CharRigidController::OnDotsTubeContact(engine::Ref<TubeSceneController>, bool) { NOT_BUILT_YET(); }
void CharRigidController::HandleTriggerEnter(engine::Ref<engine::Collider>) { NOT_BUILT_YET(); }
void CharRigidController::HandleTriggerExit(engine::Ref<engine::Collider>) { NOT_BUILT_YET(); }

}  // namespace flumeway
