#include "game/debug/player/Hand.h"

#include "engine/core/Time.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float OverTheRim = 125;  // degrees of roll

int ItemsOf(const CharController& rider) { return rider.CoinsCollected + rider.GemsCollected; }

}  // namespace

bool Hand::Play() {
    if (!GameManager::GameStarted() && !HasBegun()) return true;
    if (!HasBegun()) air.emplace();
    const Ref<PlayerController> player = PlayerController::Instance();
    const CharController& rider = *player->characterController;
    KeepCount(rider);
    if (!GameManager::GameStarted() || !rider.CharacterAlive || rider.enteredPool) {
        finger.Lift();
        return false;
    }
    if (style == HandStyle::Idle || Time::Delta() == 0) return true;

    sights.push_back(Look(rider));
    while (sights.size() > 1 && sights[1].time <= Time::Now() - ReactionSeconds) sights.pop_front();
    const Sight& seen = sights.front();
    const float degrees =
        seen.isOnSlide ? seen.wantedRoll - (seen.roll + dragged - seen.dragged) : SteerInAir(rider, seen);
    dragged += finger.Drag(degrees / player->Sensitivity, Time::UnscaledDelta()) * player->Sensitivity;
    return true;
}

Hand::Sight Hand::Look(const CharController& rider) {
    constexpr double ChooseEvery = 0.1;  // seconds
    if (!rider.IsOnTube()) wantedRoll = 0;
    else if (style != HandStyle::Middle && Time::Now() >= nextChoice) {
        constexpr double JumpWithin = 1.2;
        wantedRoll = ChooseRoll(rider);
        nextChoice = Time::Now() + (Abs(wantedRoll) == OverTheRim ? JumpWithin : ChooseEvery);
    }
    return {.time = Time::Now(),
            .dragged = dragged,
            .isOnSlide = rider.IsOnTube(),
            .roll = rider.GetCurrentRotation(),
            .wantedRoll = wantedRoll,
            .glide = {rider.GetCurrentPosition(), rider.charRigidContainer->Euler().y,
                      rider.charRigidController->Body().LinearVelocity().y}};
}

float Hand::ChooseRoll(const CharController& rider) {
    constexpr float UpTheWall = 0.3f;  // seconds
    if (style == HandStyle::Fly)
        if (const std::optional<AirSense::Jump> jump = air->FindJump(rider, ReactionSeconds + UpTheWall))
            return jump->side * OverTheRim;
    return slide.ChooseRoll(rider);
}

float Hand::SteerInAir(const CharController& rider, const Sight& seen) {
    constexpr float Eagerness = 7;  // per second: how much of the error it takes out
    constexpr float TopTurn = 150;  // degrees per second
    const float turnPerDegree = rider.charRigidController->AirControlSensitivity;
    const float turned = (dragged - seen.dragged) * turnPerDegree;
    Glide now = seen.glide;
    now.heading += turned / 2;
    now = air->After(now, float(Time::Now() - seen.time));
    now.heading += turned / 2;

    const std::optional<Vector3> coin = trail ? air->NextCoin(*trail, now) : std::nullopt;
    const Vector3 way = (coin ? *coin : air->ChooseLanding(now)) - now.position;
    const float error = DeltaAngle(now.heading, Atan2(way.x, way.z) / DegreesToRadians);
    return Clamp(error * Eagerness, -TopTurn, TopTurn) * Time::Delta() / turnPerDegree;
}

void Hand::KeepCount(const CharController& rider) {
    const int finish = RaceManager::Instance()->GetPlayerFinishPosition();
    if (!outcome.hasFinished) outcome.seconds = RaceDeterminism::Time();
    outcome.hasFinished = finish >= 0 && rider.CharacterAlive;
    outcome.place = (outcome.hasFinished ? finish : rider.CurrentRacePos) + 1;
    outcome.riders = Max(outcome.riders, int(RaceManager::Instance()->RacingCharacters().size()));
    outcome.jumps = rider.NumberOfDeliberateJumps;

    if (trail) outcome.trailItemsCollected += ItemsOf(rider) - std::exchange(itemsBeforeTrail, ItemsOf(rider));
    if (rider.IsOnTube()) trail = nullptr;
    if (!std::exchange(wasOnSlide, rider.IsOnTube()) || rider.IsOnTube() || style != HandStyle::Fly) return;
    trail = air->FindTrail({rider.GetCurrentPosition()});
    if (!trail) return;
    ++outcome.trails;
    outcome.trailItems += int(trail->items.size());
    itemsBeforeTrail = ItemsOf(rider);
}

}  // namespace flumeway
