#include "game/race/riders/SeenPlace.h"

#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/space/SplineFollower.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/GroundHit.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

void SeenPlace::Follow(const CharController& rider, SceneObject& model) {
    constexpr float Least = 0.3f, Most = 10;  // units: further off it was put there by others
    constexpr double PutWithin = 0.08;        // seconds: the race world puts a rival there a step or two after it lands
    constexpr float Leap = 1.5f;              // in a frame, onto the far wall: the one between two lanes has ended
    constexpr float LeapSeconds = 0.3f, SoftSeconds = 0.12f;  // until he has slid down there; to follow that
    const bool isOnTube = rider.IsOnTube(), hasLanded = !std::exchange(wasOnTube, isOnTube) && isOnTube;
    if (hasLanded) {
        RestartGroundHit(rider.groundHitFx, true);
        landed = Time::Now();
    }
    if (const Vector3 aside = WayPutAside(rider); isOnTube && aside.Length() < Most) {
        const bool isPut = Time::Now() - landed <= PutWithin;
        if (aside.Length() > Leap && !isPut) leapt = Time::Now();
        if (Time::Now() - leapt <= LeapSeconds) Settle(aside, Exp(-Time::Delta() / SoftSeconds), model);
        else if (isPut && aside.Length() > Least) Settle(aside, 1, model);
    }
    if (settling) Move(rider, model);
}

// The camera goes along the slide with the player. A rival is seen to leap there, too.
Vector3 SeenPlace::WayPutAside(const CharController& rider) {
    const Vector3 place = rider.CharVisualContainer->Position(), moved = place - std::exchange(lastSeen, place);
    const Vector3 course = rider.pathFollower->Owner().Forward();
    const float ridden =
        rider.IsPlayer() ? Dot(moved, course) : Abs(rider.pathFollower->splineFollower->followSpeed) * Time::Delta();
    return course * ridden - moved;
}

// It may be put aside once more while it settles: then what is left of the first way counts, too.
void SeenPlace::Settle(Vector3 aside, float kept, const SceneObject& model) {
    if (!settling) settling = Settling{.modelPlace = model.LocalPosition()};
    settling->aside = (settling->left + aside) * kept;
    settling->since = Time::Now();
}

void SeenPlace::Move(const CharController& rider, SceneObject& model) {
    constexpr float SettleSeconds = 0.3f, ThroughRoofSeconds = 0.08f, Hop = 0.3f;
    const bool isRoofed = rider.GetCurrentTubeType() == TubeType::Closed;  // the camera is inside at once
    const float seconds = isRoofed ? ThroughRoofSeconds : SettleSeconds;
    const float part = SmoothStep(0, 1, Clamp01(float(Time::Now() - settling->since) / seconds));
    const float hop = isRoofed ? 0 : 4 * part * (1 - part) * Hop * settling->aside.Length();  // over the rim
    settling->left = settling->aside * (1 - part) + Vector3::Up() * hop;
    model.SetLocalPosition(settling->modelPlace + rider.CharVisualContainer->DirectionToLocal(settling->left));
    if (part < 1 && rider.IsOnTube()) return;
    model.SetLocalPosition(settling->modelPlace);
    settling.reset();
}

}  // namespace flumeway
