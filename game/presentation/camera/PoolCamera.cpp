#include "game/presentation/camera/PoolCamera.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/scene/SmoothMotion.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/DiveArc.h"
#include "game/presentation/camera/FovManager.h"
#include "game/presentation/effects/StandsOnPool.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PoolController.h"

namespace flumeway {

using namespace engine;

namespace {
constexpr float HalfRound = 150;  // degrees: from behind the rider to where he comes towards the camera

Ref<PoolController> Pool() {
    const Ref<GameManager> game = GameManager::Registered();
    return game ? game->poolController : nullptr;
}

bool FindWater(Bounds& water) {
    const Ref<PoolController> pool = Pool();
    return pool && pool->TryGetWaterSurfaceBounds(water);
}

// Behind who just reaches the near edge it would show the rim and bare ground, so it comes to stand right above the rim:
// so high that he and his splash stay in the picture.
Vector3 OverRim(Vector3 lens, Vector3 splash) {
    constexpr float Beyond = 0.8f, Away = 8;  // metres outside the water, and from the splash
    const Ref<PoolController> pool = Pool();
    if (!pool || !pool->IsInPool(splash)) return lens;
    const Vector3 place = pool->InsideRim(lens, -Beyond, Infinity);
    const float aside = (place - splash).XZ().Length();
    if (place == lens || aside >= Away) return place;
    return {place.x, Max(place.y, splash.y + Sqrt(Away * Away - aside * aside)), place.z};
}

// The rim leaves room for his crown of water.
Vector3 SplashOf(const CharController& rider, Vector3 entry) {
    const Ref<SceneObject> effects = rider.charRigidController->PoolWaterEffects;
    const Ref<StandsOnPool> crown = effects ? effects->GetComponent<StandsOnPool>() : nullptr;
    return crown ? crown->PlaceOf(entry) : entry;
}

bool HasRoomBelow(const CameraController& rig, Vector3 rider, float yaw) {
    constexpr float Inside = 0.8f;  // of the water's radius
    Bounds water;
    if (!FindWater(water)) return true;
    const Vector3 away = rider + Quaternion::Euler(0, yaw, 0) * rig.poolPosition - water.center;
    return Vector3(away.x, 0, away.z).Length() < water.extents.x * Inside;
}

}  // namespace

void PoolCamera::Follow() {
    Stop();
    isFollowing = true;
    view = rig.StartRoutine(FinishFollow());
}

void PoolCamera::Sink() {
    Stop();
    view = rig.StartRoutine(FollowFall());
}

// Whichever way he came in, his face is to be seen. He comes up further on, and the camera stays before him: there, too,
// it must not be behind the pool's wall. After a slingshot's shot it does not circle, and may stand on either side.
void PoolCamera::Dive() {
    constexpr float Step = 10;                            // degrees
    constexpr float Way = 10, ShotWay = 2, Circled = 25;  // metres that he swims in sight; degrees by then
    isUnderWater = true;
    if (!isFollowing) heading = rig.Owner().LocalEuler().y;
    const Vector3 way = Quaternion::Euler(0, heading, 0) * Vector3::Forward() * (isFollowing ? Way : ShotWay);
    const Vector3 exit = rig.Watched().Body().Position() + way;
    float turn = HalfRound, side = 1;
    while (turn > 0 && !HasRoomBelow(rig, exit, heading - side * turn - (isFollowing ? Circled : 0))) {
        if (!isFollowing) side = -side;
        if (side > 0) turn -= Step;
    }
    yaw = heading - side * turn;
    StandBelow();
    if (isFollowing) return;
    view.Stop();
    view = rig.StartRoutine(FollowBelow());
}

void PoolCamera::Watch(Ref<SceneObject> stage) {
    Stop();
    view = rig.StartRoutine(StageFollow(stage));
}

void PoolCamera::Stop() {
    view.Stop();
    PutBack();
    clearView.End();
    isFollowing = isUnderWater = false;
}

void PoolCamera::ClearTheView() {
    if (isFollowing) clearView.Keep(*rig.camera, rig.Watched(), !isUnderWater);
}

void PoolCamera::ShowAside(Vector3 way) {
    const CharController& rider = *rig.Watched().characterController;
    shownAside = rider.CharVisualContainer->GetComponent<SmoothMotion>();
    if (shownAside) shownAside->aside = rider.charRigidContainer->DirectionToLocal({way.x, 0, way.z});
}

void PoolCamera::PutBack() {
    if (const Ref<SmoothMotion> figure = std::exchange(shownAside, nullptr)) figure->aside = {};
}

float PoolCamera::Surface() const {
    Bounds water;
    return FindWater(water) ? water.center.y + water.extents.y : rig.Watched().Body().Position().y;
}

Routine PoolCamera::FinishFollow() {
    constexpr float WholeFlight = 2;  // seconds; in a shorter one the camera comes round less far
    constexpr float Parting = 0.6f;   // from this part of it on the rig leaves the rider for the place of the splash
    constexpr float Late = 1.8f;      // it comes round late: over the pool, and so with that in the picture
    constexpr float Aim = 0.8f;       // seconds until it looks at him alone
    constexpr float Settling = 0.1f, LookRate = 15, Crown = 1.8f;  // a step; per second; metres that the splash rises
    constexpr float Inwards = 6, Aside = 0.08f, Rim = 3;  // per second; seconds; metres of it that are not looked at
    constexpr float Sinking = 0.5f, Turning = 0.1f;       // seconds: he is still seen; until it turns at its full rate
    const float step = Time::FixedStep(), circling = 0.5f * float(Random::Range(20, 30));  // degrees per second
    if (!LevelManager::IsNormalMode()) co_return;  // who is shot over the pool has reached it high up: see Sink()
    SceneObject &lens = rig.Lens(), &stand = rig.Owner();
    const WatchedRider& rider = rig.Watched();
    const Pose from{lens.LocalPosition(), lens.LocalRotation()};
    yaw = heading = stand.LocalEuler().y;
    DiveArc arc{rider.Body().Position(), {}};
    const Vector3 above = stand.Position() - arc.place;  // where the rig comes from: it sinks to him softly
    Vector3 splash = arc.place;
    float part = 0;
    for (float seconds = step; part < 1 && !rider.characterController->enteredPool(); seconds += step) {
        const Vector3 before = std::exchange(arc.place, rider.Body().Position());
        arc.speed = (arc.place - before) / step;
        const float left = arc.SecondsTo(Surface());
        part = Max(part, seconds / (seconds + left));
        splash = {arc.place.x + arc.speed.x * left, Surface(), arc.place.z + arc.speed.z * left};
        const float swing = SmoothStep(0, 1, Pow(part, Late)) * Min((seconds + left) / WholeFlight, 1.0f);
        yaw = heading - HalfRound * swing;
        const Vector3 aim = Lerp(arc.place, splash, SmoothStep(0, 1, (part - Parting) / (1 - Parting)));
        rig.GlideTo(aim + above * (1 - SmoothStep(0, 1, seconds / Aim)), Min(seconds * 2, 1.0f));
        stand.SetLocalEuler({0, yaw, 0});
        lens.SetLocalPosition(Lerp(Lerp(from.position, rig.flightPosition, swing),
                                   Lerp(rig.flightPosition, rig.divePosition, swing), swing));
        lens.LookAt(Lerp(arc.place, splash, 0.05f));
        lens.SetLocalRotation(Slerp(from.rotation, lens.LocalRotation(), SmoothStep(0, 1, seconds / Aim)));
        co_await NextPhysicsStep();
    }
    const Ref<PoolController> pool = Pool();
    const Vector3 fallen = rider.Body().Position();
    const Vector3 aside = SplashOf(*rider.characterController, fallen) - fallen;
    splash = SplashOf(*rider.characterController, splash);
    const Vector3 middle = pool ? pool->InsideRim(splash, Rim) : splash;
    for (float seconds = step; !isUnderWater; seconds += step) {
        ShowAside(aside * SmoothStep(0, 1, seconds / Aside));
        yaw -= circling * step;
        rig.GlideTo(splash, Settling);
        stand.SetLocalEuler({0, yaw, 0});
        lens.SetPosition(Lerp(lens.Position(), OverRim(lens.Position(), splash), Inwards * step));
        const Quaternion before = lens.Rotation();
        lens.LookAt(Lerp(splash, middle + Vector3::Up() * Crown, SmoothStep(0, 1, seconds / Sinking)));
        lens.SetRotation(Slerp(before, lens.Rotation(), LookRate * step * Min(seconds / Turning, 1.0f)));
        co_await NextPhysicsStep();
    }
    PutBack();
    for (;;) {
        yaw -= circling * step;
        StandBelow();
        co_await NextPhysicsStep();
    }
}

Routine PoolCamera::FollowFall() {
    SceneObject& stand = rig.Owner();
    const auto height = [&] { return Max(rig.Watched().Body().Position().y, Surface()); };
    const float above = stand.Position().y - height();
    for (;;) {
        const Vector3 place = stand.Position();
        stand.SetPosition({place.x, height() + above, place.z});
        co_await NextPhysicsStep();
    }
}

Routine PoolCamera::FollowBelow() {
    constexpr float Below = 2.8f;  // metres under the picture's middle, where the chest is
    for (;;) {
        StandBelow(Below);
        co_await NextPhysicsStep();
    }
}

void PoolCamera::StandBelow(float lower) {
    constexpr float Depth = 1.4f;  // at least, so that the surface is never seen edge-on
    SceneObject& lens = rig.Lens();
    const Vector3 body = rig.Watched().Body().Position();
    rig.Owner().SetPlace(body, Quaternion::Euler(0, yaw, 0));
    lens.SetLocalPosition(rig.poolPosition);
    const Vector3 place = lens.Position();
    lens.SetPosition({place.x, Min(place.y, Surface() - Depth), place.z});
    lens.LookAt(body + Vector3::Up() * lower);
}

// Sways from one side of the stage's middle to the other.
Routine PoolCamera::StageFollow(Ref<SceneObject> stage) {
    constexpr float aside = 9, pace = 0.8f;  // degrees; radians per second
    rig.SetFoV(FieldOfViewIn(rig.camera->Aspect(), rig.stageFieldOfView));
    for (float seconds = 0; stage; seconds += Time::FixedStep()) {
        const float yaw = stage->Euler().y + 180 + aside * Cos(pace * seconds);
        rig.Owner().SetPlace(stage->Position(), Quaternion::Euler(0, yaw, 0));
        rig.Lens().SetLocalPosition(rig.stagePosition);
        rig.Lens().LookAt(stage->Position() + Vector3::Up() * rig.stageLookHeight);
        co_await NextPhysicsStep();
    }
}

}  // namespace flumeway
