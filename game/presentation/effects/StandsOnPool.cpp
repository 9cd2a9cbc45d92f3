/*
 * Fixes a place and a turn once, in the first late frame after enabling or spawning, and then
 * holds the effect there while whatever it hangs below moves on.
 */
#include "game/presentation/effects/StandsOnPool.h"

#include "engine/picture/Camera.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/effects/FxObject.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/PoolController.h"

namespace flumeway {

using namespace engine;

FIELDS(StandsOnPool, room)

void StandsOnPool::OnCreate() {
    home = {Owner().LocalPosition(), Owner().LocalRotation()};
    if (const Ref<FxObject> effect = GetComponent<FxObject>()) effect->OnSpawned.Add(this, &StandsOnPool::Begin);
}

Quaternion StandsOnPool::TurnToCamera() const {
    const Ref<CameraController> rig = CameraController::Registered();
    // Yaw alone keeps it upright; the half turn makes it face against the camera's view.
    if (!rig || !rig->camera) return YawOnly(Owner().Rotation());
    return YawOnly(rig->camera->Owner().Rotation()) * Quaternion::Euler(0, 180, 0);
}

Vector3 StandsOnPool::PlaceOf(Vector3 entry) const {
    const Ref<GameManager> game = GameManager::Registered();
    return game && game->poolController ? game->poolController->SplashPlace(entry, room) : entry;
}

void StandsOnPool::OnLateFrame() {
    if (!place) {
        place = Pose{PlaceOf(Owner().Position()), TurnToCamera()};
    } else if (Pose{Owner().Position(), Owner().Rotation()} == stood) {
        return;
    }
    Owner().SetPlace(place->position, place->rotation);
    // Read back, the pose may differ in its last digits from the one set; comparing with this
    // spares an unmoved effect another write.
    stood = {Owner().Position(), Owner().Rotation()};
}

}  // namespace flumeway
