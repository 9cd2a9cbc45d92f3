/*
 * Breaks an obstacle by disabling its colliders and hiding its visuals before an effect is shown,
 * and makes it whole again on reset.
 */
#include "game/race/track/ObstacleController.h"

#include "engine/space/Collider.h"
#include "game/presentation/effects/FxObject.h"
#include "game/race/track/PickupFeedback.h"

namespace flumeway {

FIELDS(ObstacleController, obstaclePos, minMaxAngle, VisualContainer, BreakParticles, BreakParticlesTemplate,
       boxColliders)

void ObstacleController::SetWhole(bool whole) {
    for (const engine::Ref<engine::BoxCollider>& collider : boxColliders)
        if (collider) collider->SetEnabled(whole);
    if (VisualContainer) VisualContainer->SetActive(whole);
}

void ObstacleController::BreakObstacle(engine::Ref<engine::SceneObject>) {
    SetWhole(false);
    // BreakParticles is switched on here only where PlayPooled answers false.
    if (!PickupFeedback::PlayPooled(BreakParticlesTemplate, BreakParticles, Owner(), true) && BreakParticles)
        BreakParticles->SetActive(true);
}

void ObstacleController::ResetObstacle() {
    SetWhole(true);
    // Particles switched on by the last break would otherwise stay active beside the whole
    // obstacle.
    if (BreakParticles) BreakParticles->SetActive(false);
}

}  // namespace flumeway
