#include "game/race/riders/SeenPlace.h"

#include "engine/core/Time.h"
#include "engine/picture/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/SmoothMotion.h"
#include "engine/space/SplineFollower.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/GroundHit.h"
#include "game/race/riders/PathFollower.h"

namespace flumeway {

using namespace engine;

void SeenPlace::Follow(const CharController& rider, SceneObject& model) {
    const bool isOnTube = rider.IsOnTube(), hasLanded = !std::exchange(wasOnTube, isOnTube) && isOnTube;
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
    }
    if (!settling) return;
    settling->aside = eye.ToWorld(settledFrom) - place;
    if (settling->since != landed) return;
    const Vector3 up = player.CharVisualContainer->Up();  // the camera still sinks: he would dive with it
    settling->aside -= up * Min(Dot(settling->aside, up), 0.0f);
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
    const float part = SmoothStep(0, 1, Clamp01(float(Time::Now() - settling->since) / SettleSeconds));
    const float hop = 4 * part * (1 - part) * Hop * settling->aside.Length();  // over the rim
    settling->left = settling->aside * (1 - part) + Vector3::Up() * hop;
    const SceneObject& container = *rider.CharVisualContainer;  // a giant's is scaled
    model.SetLocalPosition(settling->modelPlace + container.ToLocal(container.Position() + settling->left));
    if (part < 1) return;
    model.SetLocalPosition(settling->modelPlace);
    settling.reset();
}

}  // namespace flumeway
