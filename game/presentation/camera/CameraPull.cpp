#include "game/presentation/camera/CameraPull.h"

#include "game/presentation/camera/CameraSettings.h"
#include "game/race/bridge/RacePhysics.h"

namespace flumeway {

using namespace engine;

namespace {
constexpr float CameraCollisionPullInSpeed = 18, CameraCollisionPullOutSpeed = 4;  // per second
constexpr float CameraCollisionDeadZone = 0.05f, CameraCollisionMinDistance = 0.0001f;
}  // namespace

bool CameraPull::Draw(Vector3 origin, Vector3& place, LayerMask layers, float seconds) {
    const Vector3 way = place - origin;
    const float length = way.Length();
    if (length <= CameraCollisionMinDistance) return false;
    const Vector3 direction = way / length;
    float target = 0;
    RaceHit hit;
    const float radius = Max(settings.cameraCollisionRadius, 0.001f);
    if (layers.bits && RacePhysics::SphereCast(origin, radius, direction, hit, length, layers, TriggerRule::Ignore)) {
        const float clearance = Max(settings.cameraCollisionSkin, radius + settings.camera->nearPlane);
        target = Clamp(length - Max(hit.distance - clearance, 0.0f), 0.0f, length);
        if (target < CameraCollisionDeadZone) target = 0;
    }
    const float rate = target > pull ? CameraCollisionPullInSpeed : CameraCollisionPullOutSpeed;
    pull += (target - pull) * Clamp01(1 - Exp(-rate * seconds));
    if (pull <= CameraCollisionMinDistance) return false;
    place = origin + direction * Max(length - pull, 0.0f);
    return true;
}

}  // namespace flumeway
