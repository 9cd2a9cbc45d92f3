#include "game/presentation/camera/PoolCamera.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/PoolController.h"

namespace flumeway {

using namespace engine;

void PoolCamera::Follow() {
    view.Stop();
    view = rig.StartRoutine(FinishFollow());
}

void PoolCamera::Dive() {
    isUnderWater = true;
    StandByPool(rig.poolPosition, 1);
    rig.Lens().LookAt(rig.Watched().Body().Position());
}

void PoolCamera::Watch(Ref<SceneObject> stage) {
    view.Stop();
    view = rig.StartRoutine(StageFollow(stage));
}

// Above the surface or below it, never in it: that would be seen edge-on.
void PoolCamera::StandByPool(Vector3 stand, float share) {
    constexpr float Below = 1.4f, Above = 2.4f, Near = 9;  // metres from the surface
    constexpr float Room = 1.2f;  // of the pool's radius: inside its basin, and before the crowd
    SceneObject& lens = rig.Lens();
    lens.SetLocalPosition(stand);
    const Ref<GameManager> game = GameManager::Registered();
    Bounds water;
    if (!game || !game->poolController || !game->poolController->TryGetWaterSurfaceBounds(water)) return;
    const float surface = water.center.y + water.extents.y;
    const float height = rig.Watched().Body().Position().y - surface;
    Vector3 place = lens.Position();
    place.y = isUnderWater ? Min(place.y, surface - Below) : Max(place.y, surface + Above);
    const Vector3 out{place.x - water.center.x, 0, place.z - water.center.z};
    const float tooFar = Max(out.Length() - water.extents.x * Room, 0.0f);
    place -= out.Normalized() * (tooFar * share * SmoothStep(0, 1, 1 - height / Near));
    const float pulledIn = stand.XZ().Length() - (place - rig.Owner().Position()).XZ().Length();
    if (!isUnderWater) place.y += Max(pulledIn, 0.0f);  // it looks down on who dives by the rim, from no nearer
    lens.SetPosition(place);
}

// Comes down to the rider and circles it, for as long as the pool has the picture.
Routine PoolCamera::FinishFollow() {
    constexpr float duration = 3, turnEase = 0.8f;  // seconds
    constexpr float sideOffset = -1.5f, mostAside = 0.1f, forwardOffset = -0.5f;
    constexpr float stretchedOut = 1.4f;                 // so far before its body is the middle of who dives
    const auto turnRate = float(Random::Range(20, 30));  // degrees per second
    const double start = Time::Now();
    SceneObject &lens = rig.Lens(), &stand = rig.Owner();
    const Vector3 from = lens.LocalPosition();
    isUnderWater = false;
    Vector3 look;
    for (float t = 0; t < 1; t = float((Time::Now() - start) / double(duration))) {
        const SceneObject& body = rig.Watched().Body();
        rig.GlideTo(body.Position(), t);
        Circle(turnRate);
        StandByPool(isUnderWater ? rig.poolPosition : Lerp(from, rig.divePosition, t), t);
        look = body.Position() + YawOnly(body.Rotation()) * Vector3::Forward() * (forwardOffset + stretchedOut);
        const Quaternion before = lens.Rotation();
        lens.LookAt(look);
        lens.SetRotation(Slerp(before, lens.Rotation(), t * duration / turnEase));
        co_await NextPhysicsStep();
    }
    for (;;) {
        Circle(turnRate * 0.5f);
        stand.SetPosition(rig.Watched().Body().Position());
        StandByPool(isUnderWater ? rig.poolPosition : rig.divePosition, 1);
        const float away = Distance(lens.Position(), stand.Position());  // from close by it must aim closer, too
        const Vector3 target = stand.Position() + stand.Right() * Max(sideOffset, -mostAside * away);
        const Vector3 eased = Lerp(look, target, 12 * Time::Delta());
        look = {eased.x, target.y, eased.z};
        lens.LookAt(look);
        co_await NextPhysicsStep();
    }
}

void PoolCamera::Circle(float degreesPerSecond) {
    Vector3 angles = rig.Owner().LocalEuler();
    angles.y -= degreesPerSecond * Time::FixedStep();
    rig.Owner().SetLocalEuler(angles);
}

// Sways from one side of the stage's middle to the other.
Routine PoolCamera::StageFollow(Ref<SceneObject> stage) {
    constexpr float aside = 9, pace = 0.8f;  // degrees; radians per second
    const float widest = Atan2(Tan(rig.stageFieldOfView * 0.5f * DegreesToRadians) * 0.5625f, rig.camera->Aspect());
    // Narrow pictures show as much to the sides.
    rig.SetFoV(Max(rig.stageFieldOfView, 2 * widest * RadiansToDegrees));
    for (float seconds = 0; stage; seconds += Time::FixedStep()) {
        const float yaw = stage->Euler().y + 180 + aside * Cos(pace * seconds);
        rig.Owner().SetPlace(stage->Position(), Quaternion::Euler(0, yaw, 0));
        rig.Lens().SetLocalPosition(rig.stagePosition);
        rig.Lens().LookAt(stage->Position() + Vector3::Up() * rig.stageLookHeight);
        co_await NextPhysicsStep();
    }
}

}  // namespace flumeway
