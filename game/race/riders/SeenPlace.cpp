#include "game/race/riders/SeenPlace.h"

#include "engine/core/Time.h"
#include "engine/picture/Camera.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/SmoothMotion.h"
#include "engine/space/SplineFollower.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/GroundHit.h"
#include "game/race/riders/PathFollower.h"

namespace flumeway {

using namespace engine;

namespace {
constexpr float HiddenSeconds = 0.06f;  // below a slide that he touches from there, until the camera is through, too
}

void SeenPlace::Follow(const CharController& rider, SceneObject& model) {
    const bool isOnTube = rider.IsOnTube(), hasLanded = isOnTube && !wasOnTube, hasLeft = wasOnTube && !isOnTube;
    wasOnTube = isOnTube;
    if (hasLeft && rider.groundHitFx) rider.groundHitFx->SetActive(false);  // or his splash would fly along
    if (hasLanded) landed = Time::Now();
    const Vector3 place = rider.CharVisualContainer->Position(), moved = place - std::exchange(lastSeen, place);
    if (rider.IsPlayer()) SettlePlayer(rider, moved, hasLanded, model);
    else SettleRival(rider, moved, model);
    if (settling) Move(rider, model);
    if (rider.IsPlayer() && !rider.enteredPool() && SmoothMotion::IsShown()) KeepFromWall(rider);
    const bool wasLanding = isLanding, isDown = isOnTube && (wasLanding || hasLanded);
    isLanding = isDown && IsAside();
    if (isLanding != wasLanding) rider.charRigidController->HideWaterTrails(isLanding);
    if (isDown && !isLanding) RestartGroundHit(rider.groundHitFx, true);
}

// Who presses against the wall between two lanes is seen beside it: it would cut his ring.
void SeenPlace::KeepFromWall(const CharController& player) {
    constexpr float Radius = 0.85f, Height = 0.35f, Speed = 10;  // metres, of the ring and its middle; per second
    const SceneObject& body = *player.charRigidContainer;
    float aside = 0;
    RaceHit wall;
    for (const float side : {-1.0f, 1.0f})
        if (player.IsOnTube() && RacePhysics::Raycast(body.Position() + body.Up() * Height, body.Right() * side, wall,
                                                      Radius, player.layerMask, TriggerRule::Ignore))
            aside -= side * (Radius - wall.distance);
    float& shown = player.CharVisualContainer->GetComponent<SmoothMotion>()->aside.x;
    shown = MoveTowards(shown, aside, Speed * Time::Delta());
}

// The camera follows his body, which is put far aside where he lands askew, or where the wall between two lanes ends
// under him. So he glides there in the picture, and never leaves it.
void SeenPlace::SettlePlayer(const CharController& player, Vector3 moved, bool hasLanded, const SceneObject& model) {
    constexpr float Leap = 1.5f, Most = 10;  // metres in a frame; further off he was put there by others
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    const SceneObject& eye = camera->Owner();
    const Vector3 place = player.CharVisualContainer->Position(), before = std::exchange(inView, eye.ToLocal(place));
    const Vector3 leapt = ProjectOnPlane(moved, player.pathFollower->Owner().Forward());
    if (player.IsOnTube() && !settling && moved.Length() < Most && (hasLanded || leapt.Length() > Leap)) {
        Settle({}, model);
        settledFrom = before;
        settling->isFromBelow = hasLanded && IsBelowSlide(player, place - moved);
        if (settling->isFromBelow) SplashAtOnce(player);
    }
    if (!settling) return;
    const Vector3 up = player.CharVisualContainer->Up();
    if (settling->isFromBelow) {
        constexpr float Depth = 1.6f, OutOfSight = 10;  // metres: below the water, behind the camera
        const bool isHidden = Time::Now() - settling->since < HiddenSeconds;
        settling->aside = isHidden ? eye.Position() - eye.Forward() * OutOfSight - place : up * -Depth;
        return;
    }
    settling->aside = eye.ToWorld(settledFrom) - place;
    if (settling->since != landed) return;
    settling->aside -= up * Min(Dot(settling->aside, up), 0.0f);  // the camera still sinks: he would dive with it
}

// It hides that he is gone for a moment.
void SeenPlace::SplashAtOnce(const CharController& player) {
    constexpr float Grown = 0.2f;  // seconds
    if (!player.groundHitFx) return;
    RestartGroundHit(player.groundHitFx, true);
    for (const Ref<ParticleSystem>& spray : player.groundHitFx->FindAllBelow<ParticleSystem>()) spray->Simulate(Grown);
}

// Any touch is a landing, also one of the underside.
bool SeenPlace::IsBelowSlide(const CharController& rider, Vector3 place) {
    constexpr float Floor = 2;  // metres below the spline
    const SceneObject& follower = rider.pathFollower->Owner();
    const Vector3 way = place - follower.Position();
    RaceHit floor;
    return Dot(way, follower.Up()) < -Floor &&
           RacePhysics::Raycast(follower.Position(), way, floor, way.Length(), rider.layerMask, TriggerRule::Ignore);
}

// The race world puts him onto his place a step or two after he lands.
void SeenPlace::SettleRival(const CharController& rival, Vector3 moved, const SceneObject& model) {
    constexpr float Least = 0.3f, Most = 10;  // metres; further off he was put there by others
    constexpr double PutWithin = 0.08;        // seconds
    if (!rival.IsOnTube() || Time::Now() - landed > PutWithin) return;
    if (rival.CharVisualContainer->Parent().Get() != rival.charRigidContainer.Get()) return;  // thrown onto the lens
    const SplineFollower& follower = *rival.pathFollower->splineFollower;
    const float ridden = follower.follow ? Abs(follower.followSpeed) * Time::Delta() : 0;  // he may stand
    const Vector3 aside = rival.pathFollower->Owner().Forward() * ridden - moved;
    if (aside.Length() > Least && aside.Length() < Most) Settle(aside, model);
}

// It may be put aside once more while it settles: then what is left of the first way counts, too.
void SeenPlace::Settle(Vector3 aside, const SceneObject& model) {
    if (!settling) settling = Settling{.modelPlace = model.LocalPosition()};
    settling->aside = settling->left + aside;
    settling->since = Time::Now();
}

void SeenPlace::Move(const CharController& rider, SceneObject& model) {
    constexpr float SettleSeconds = 0.3f, Hop = 0.3f;
    constexpr float LeapSeconds = 0.42f, Leap = 2.3f;           // out of the water; metres
    const SceneObject& container = *rider.CharVisualContainer;  // a giant's is scaled
    const bool leaps = settling->isFromBelow;
    const float since = float(Time::Now() - settling->since);
    const float part =
        leaps ? Clamp01((since - HiddenSeconds) / LeapSeconds) : SmoothStep(0, 1, Clamp01(since / SettleSeconds));
    const float arc = 4 * part * (1 - part);
    const Vector3 hop =
        leaps ? container.Up() * (arc * Leap) : Vector3::Up() * (arc * Hop * settling->aside.Length());  // over the rim
    settling->left = settling->aside * (1 - part) + hop;
    model.SetLocalPosition(settling->modelPlace + container.ToLocal(container.Position() + settling->left));
    if (part < 1) return;
    model.SetLocalPosition(settling->modelPlace);
    settling.reset();
}

}  // namespace flumeway
