/*
 * Plays one race frame by frame: Play() counts the outcome, looks at the rider, and drags the
 * finger by a look that is a reaction time old. On the slide the target is a roll angle, beyond
 * the rim for a jump; in the air it is a point to glide towards, chosen from coins and landings.
 * `dragged` sums what the finger really steered, and a sight keeps the sum of its moment, so that
 * steering already under way is not repeated. KeepCount() must run before Look(), because
 * TakeOff() reads the `wantedRoll` that Look() clears in the air.
 */
#include "game/debug/player/Hand.h"

#include "engine/core/Time.h"
#include "game/debug/PowerSteps.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/FlightModel.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float OverTheRim = 125;  // degrees of roll

int ItemsOf(const CharController& rider) { return rider.Tally().CoinsCollected + rider.Tally().GemsCollected; }

}  // namespace

bool Hand::Play() {
    if (!GameManager::GameStarted() && !HasBegun()) return true;
    // From now on HasBegun() holds, so a game that is no longer started ends the hand instead of
    // making it wait.
    if (!HasBegun()) air.emplace();
    const Ref<PlayerController> player = PlayerController::Instance();
    const CharController& rider = *player->characterController;
    KeepCount(rider);
    if (!GameManager::GameStarted() || !rider.CharacterAlive() || rider.enteredPool()) {
        finger.Lift();
        return false;
    }
    const bool wantsPower = style != HandStyle::Idle && PowerSteps::AwaitsDoubleTap() && rider.IsOnTube();
    // The drag ends before the double tap starts, and until that task is over Play() returns
    // early, so the two never share the finger.
    if (doubleTap.IsOver() && (wantsPower || PowerSteps::IsHeldByTutorial())) {
        finger.Lift();
        doubleTap = PowerSteps::DoubleTap();
    }
    if (!doubleTap.IsOver()) return true;
    if (style == HandStyle::Idle || Time::Delta() == 0) return true;

    air->FeelSpeed(rider);
    // The front becomes the newest sight that is at least 0.25 s old, or the oldest there is. With
    // sights of 0.70, 0.74 and 0.78 at time 1.00, the one of 0.74 stays in front.
    sights.push_back(Look(rider));
    while (sights.size() > 1 && sights[1].time <= Time::Now() - ReactionSeconds) sights.pop_front();
    const Sight& seen = sights.front();
    // Seen at a roll of 10 with 30 wanted, and 5 degrees dragged since: 15 are left to steer.
    const float degrees =
        seen.isOnSlide ? seen.wantedRoll - (seen.roll + dragged - seen.dragged) : SteerInAir(rider, seen);
    finger.PullDown(!seen.isOnSlide && IsDiving());
    // Counts the finger's real movement, so a frame spent on a new grip adds nothing and the rest
    // is asked for again.
    dragged += finger.Drag(degrees / player->Sensitivity, Time::UnscaledDelta()) * player->Sensitivity;
    return true;
}

Hand::Sight Hand::Look(const CharController& rider) {
    constexpr double ChooseEvery = 0.1, AfterLanding = 0.8, JumpWithin = 1.2;  // seconds
    // In the air the next choice keeps moving ahead, so after a landing the rider heads for the
    // middle for 0.8 s. A chosen jump stands for 1.2 s, or it could be dropped halfway up the
    // wall.
    if (!rider.IsOnTube()) {
        wantedRoll = 0;
        nextChoice = Time::Now() + AfterLanding;
    } else if (style != HandStyle::Middle && Time::Now() >= nextChoice) {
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
        if (const std::optional<float> side = air->FindJump(rider, ReactionSeconds + UpTheWall))
            return *side * OverTheRim;
    return slide.ChooseRoll(rider);
}

float Hand::SteerInAir(const CharController& rider, const Sight& seen) {
    const float turnPerDegree = rider.charRigidController->AirControlSensitivity;
    // Never 0, as it divides below: a sight of this very frame counts as one frame old, and Play()
    // has returned already when the clock stands still.
    const float late = Max(Time::Delta(), float(Time::Now() - seen.time));
    Glide then = seen.glide;
    then.isDiving = IsDiving();
    const Glide now = air->After(then, late, (dragged - seen.dragged) * turnPerDegree / late);
    const std::optional<Vector3> aim = ChooseAim(now);
    // From a turn rate to degrees of the finger: 20 degrees a second over 0.02 s are 0.4, which at
    // 0.5 per degree take a drag of 0.8.
    return aim ? AirSense::TurnRate(now, *aim) * Time::Delta() / turnPerDegree : 0;
}

// Coins are followed until that would spoil the landing. Pads and rings change a flight, so the landing is checked
// anew. A glide that would carry too far ends in a dive.
std::optional<Vector3> Hand::ChooseAim(const Glide& now) {
    constexpr float Soon = 0.2f, LastSeconds = 1.2f;
    // `isDiving` comes from IsDiving(), so there is a landing to read here. A dive is kept while
    // its forecast stays safe; otherwise everything is chosen anew from a level glide.
    if (now.isDiving && (landing = air->Foresee(now, landing->approach))->IsSafe())
        return air->AimFor(now, landing->approach);
    Glide level = now;
    level.isDiving = false;
    const std::optional<Vector3> coin = trail ? AirSense::NextCoin(*trail, now.position) : std::nullopt;
    // The landing is judged from where the rider would be after 0.2 s of turning to the coin, so
    // the detour itself is part of the forecast.
    const Glide later = coin ? air->After(level, Soon, AirSense::TurnRate(now, *coin)) : level;
    if (landing) landing = air->Foresee(later, landing->approach);
    if (!landing || !landing->IsSafe()) landing = air->ChooseLanding(later, wantedLanding);
    // Far from the trail's end a coin wins over any landing: on a trail of 90 m, until 30 m from
    // its landing place.
    if (coin && Distance(now.position, trail->landingPosition) >= trail->arcLength / 3) return coin;
    if (landing && !landing->IsSafe() && Time::Now() > takeOffTime + FlightModel::DiveGraceSeconds)
        if (const std::optional<AirSense::Landing> dive = air->ChooseDive(now, wantedLanding)) {
            landing = dive;
            return air->AimFor(now, dive->approach);
        }
    if (coin) {
        // An unsafe landing at most 1.2 s away makes the hand give up the coin, and the landing is
        // chosen again without the detour.
        if (!landing || landing->IsSafe() || landing->seconds > LastSeconds) return coin;
        landing = air->ChooseLanding(level, wantedLanding);
    }
    if (!landing) return {};
    return air->AimFor(now, landing->approach);
}

void Hand::KeepCount(const CharController& rider) {
    const int finish = RaceManager::Instance()->GetPlayerFinishPosition();
    // Read before `hasFinished` is renewed, so the frame of the finish still sets the time, and
    // later ones don't.
    if (!outcome.hasFinished) outcome.seconds = RaceDeterminism::Time();
    outcome.hasFinished = finish >= 0 && rider.CharacterAlive();
    outcome.place = (outcome.hasFinished ? finish : rider.CurrentRacePos()) + 1;
    outcome.riders = Max(outcome.riders, int(RaceManager::Instance()->RacingCharacters().size()));
    outcome.knockOuts = rider.Tally().killedAmount;
    outcome.jumps = rider.Tally().NumberOfDeliberateJumps;

    // Counted before the trail is dropped, so that items taken up to the frame of landing are
    // included.
    if (trail) outcome.trailItemsCollected += ItemsOf(rider) - std::exchange(itemsBeforeTrail, ItemsOf(rider));
    if (rider.IsOnTube()) trail = nullptr;
    // The threshold is tested first, so `hasDived` is set by a real dive alone, and a flight adds
    // at most one until TakeOff() resets it.
    outcome.dives += rider.charRigidController->DiveIntensity() > VerticalDive::DiveActiveThreshold &&
                     !std::exchange(hasDived, true);
    if (std::exchange(wasOnSlide, rider.IsOnTube()) && !rider.IsOnTube()) TakeOff(rider);
}

// Who did not choose to jump only wants to get back onto the slide.
void Hand::TakeOff(const CharController& rider) {
    constexpr float PlainGlide = 120, Shortcut = 600;  // metres along the course
    // An exact comparison works because ChooseRoll() returns the constant itself, with a sign, for
    // a jump.
    const bool isChosen = Abs(wantedRoll) == OverTheRim;
    wantedLanding = air->DistanceAt(rider.GetCurrentPosition()) + (isChosen ? Shortcut : PlainGlide);
    landing.reset();
    hasDived = false;
    takeOffTime = Time::Now();
    if (style != HandStyle::Fly) return;
    trail = air->FindTrail(rider.GetCurrentPosition());
    if (!trail) return;
    // The trail's own end replaces the general shortcut distance; when it leads to the pool, the
    // goal lies 120 m beyond.
    wantedLanding = air->DistanceAt(trail->landingPosition) + (trail->kind == ESkyRouteKind::POOL ? PlainGlide : 0);
    ++outcome.trails;
    outcome.trailItems += int(trail->items.size());
    itemsBeforeTrail = ItemsOf(rider);
}

}  // namespace flumeway
