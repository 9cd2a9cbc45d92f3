/*
 * Moves the riders' pictures apart while their bodies stay where they are. In a frame, FindRiders
 * matches the list to the race and reads the places, neighbours takes the riders and parts them,
 * and Show turns a rider's shift into an offset and a lean for SmoothMotion. The order matters, as
 * the parting needs fresh places. The list outlives the frame because lift and lean ease on from
 * their last values.
 */
#include "game/presentation/world/ElbowRoom.h"

#include "engine/core/Time.h"
#include "engine/picture/Camera.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(ElbowRoom, apart)

ElbowRoom::Rider::Rider(CharController& racer)
    : racer(&racer), picture(racer.charRigidContainer->GetComponent<SmoothMotion>()) {
    isPlayer = racer.IsPlayer();
}

void ElbowRoom::Rider::FindPlace() {
    const SceneObject& follower = racer->pathFollower->Owner();  // in the air it waits where the rider took off
    body = racer->charRigidContainer->Position();
    right = follower.Right();
    up = follower.Up();
    forward = follower.Forward();
    fromMiddle = Dot(body - follower.Position(), right);
    speed = racer->CurrentSpeed();
    isFlying = !racer->IsOnTube();
}

void ElbowRoom::Rider::Show(float seconds) {
    constexpr float Least = 0.01f, Depth = 6, LiftRate = 40, SinkRate = 8, LeanRate = 15;
    if (shift.LengthSquared() < Least * Least) {
        picture->aside = lift = {};
        picture->lean = lean = {};
        return;
    }
    const Vector3 aside = right * shift.x + forward * shift.y;
    Vector3 onto;
    Quaternion leaning;
    float liftRate = SinkRate;
    if (!isFlying) {
        // Raises the ray's start to the follower's height along up, so that it looks down on the
        // slide beside the body, where the picture will stand.
        const Vector3 above = up * Dot(racer->pathFollower->Owner().Position() - body, up);
        RaceHit floor;
        if (RacePhysics::Raycast(body + above + aside, -up, floor, Depth, racer->SlideLayerMask(),
                                 TriggerRule::Ignore)) {
            onto = floor.point - body - aside;
            leaning = Quaternion::FromTo(racer->charRigidContainer->Up(), floor.normal);
            liftRate = LiftRate;
        }
    }
    // Eases by time, not by frame: at 1/60 s, SinkRate closes about 12% of the gap and LiftRate
    // about 49%. In the air or with no floor found, the goal is no lift.
    lift = Lerp(lift, onto, 1 - Exp(-liftRate * seconds));
    lean = Slerp(lean, leaning, 1 - Exp(-LeanRate * seconds));
    picture->aside = aside + lift;
    picture->lean = lean;
}

void ElbowRoom::OnFrame() {
    if (!SmoothMotion::IsShown() || Time::Delta() <= 0) return;
    FindRiders();
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    neighbours.Begin(apart, camera->Owner().Position());
    for (Rider& rider : riders) {
        // Such a rider is left out of the parting, and the cleared shift makes Show put the
        // picture back on the body at once.
        if (rider.racer->GetCharacterStatus() == CharacterStatus::InSlingshot) rider.shift = {};
        else neighbours.Add(rider);
    }
    neighbours.Part(Time::Delta());
    // The player was added above, so that others can give way, but the player's own picture is not
    // moved.
    for (Rider& rider : riders)
        if (!rider.isPlayer) rider.Show(Time::Delta());
}

void ElbowRoom::FindRiders() {
    const Ref<RaceManager> race = RaceManager::Registered();
    if (!race) return riders.clear();
    const std::vector<Ref<CharController>>& racing = race->RacingCharacters();
    std::erase_if(riders, [&](const Rider& rider) {  // who waits for another race stands where he left the last one
        return !rider.racer || !rider.picture || std::ranges::find(racing, rider.racer) == racing.end();
    });
    for (const Ref<CharController>& racer : racing)
        if (racer && std::ranges::find(riders, racer, &Rider::racer) == riders.end()) riders.emplace_back(*racer);
    for (Rider& rider : riders) rider.FindPlace();
}

}  // namespace flumeway
