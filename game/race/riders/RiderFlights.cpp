/*
 * Carries a rider along a guided path to a chosen landing point. The callers differ in how they
 * pick the point: across a gap, on another lane, or, for one lost in the air, ahead on the track
 * or in the pool. They all go through StartGuidedJump, which first clears the state of the
 * previous flight, and a finished flight ends in CompleteCutTubeGuidedJump, which lands the rider
 * and gives the steering back. CheckAirborneStall is a watchdog that starts a rescue by itself.
 */
#include "game/race/riders/RiderFlights.h"

#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/TutorialSlowMotion.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/RiderDuties.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

void RiderFlights::StartGuidedJump(Vector3 end, float duration, float arcScale, Ease ease) {
    // The cancel resets the flags and the landing callback, so what belongs to the new flight must
    // be set after it; TryStartAirRescueFlight relies on that order. Tube contacts go off so that
    // a tube on the way does not catch the rider.
    CancelCutTubeGuidedJump();
    duties.tubes.TubeCollisionCheckingEnabled = false;
    _cutTubeGuidedJumpActive = true;
    rider.charRigidController->StickToTube();
    GuidedFlight::Plan plan{.end = end, .duration = duration, .arcScale = arcScale, .ease = ease};
    if (!rider.IsPlayer()) plan.botStream = rider.RaceStream();
    flight.Start(*rider.charRigidContainer, plan, [this, end] { CompleteCutTubeGuidedJump(end); });
}

void RiderFlights::CancelCutTubeGuidedJump() {
    _cutTubeGuidedJumpActive = airRescueFlightActive = _airRescueToPool = false;
    _airRescueLanded = nullptr;
    flight.Cancel();
}

void RiderFlights::CompleteCutTubeGuidedJump(Vector3 landing) {
    // The state is taken out before anything is called, because the landing callback may start
    // another flight: that would be refused while the flag is set, and its own state would be lost
    // if this were cleared afterwards.
    _cutTubeGuidedJumpActive = airRescueFlightActive = false;
    const auto landed = std::exchange(_airRescueLanded, nullptr);
    const bool toPool = std::exchange(_airRescueToPool, false);
    if (toPool) {
        duties.owner.EnableControl.Raise();
        if (!rider.CharacterAlive()) return;
        rider.charRigidContainer->SetPosition(landing);
        return rider.PoolWaterEntered();
    }
    // If the status has changed during the flight, the rider is neither moved nor landed and the
    // callback is dropped, but the steering still comes back.
    const bool lands = rider.CharacterAlive() && rider.GetCharacterStatus() == CharacterStatus::CutTubeJumped;
    if (lands) {
        rider.charRigidContainer->SetPosition(landing);
        duties.landing.CharacterLanded();
    }
    duties.owner.EnableControl.Raise();
    if (landed && lands && rider.IsOnTube()) landed();
}

void RiderFlights::PoolEntered() {
    // The water may be met before the flight is over. Cancelling does not free the steering, so it
    // is done here; after a flight that ended by itself the flag is already false and nothing
    // happens twice.
    if (!_airRescueToPool) return;
    CancelCutTubeGuidedJump();
    duties.owner.EnableControl.Raise();
}

// Over a gap.

void RiderFlights::StartCutTubeGuidedJump(const Tube& nextTube) {
    const Vector3 from = rider.charRigidContainer->Position();
    const Vector3 landing = rider.IsPlayer() ? GetCutTubeLandingPosition(nextTube, from)
                                             : ResolveBotCutTubeLandingWorldPosition(nextTube, from);
    StartGuidedJump(landing, 0, 1, Ease::InOutSine);
}

Vector3 RiderFlights::GetCutTubeLandingPosition(const Tube& nextTube, Vector3 approachPosition) const {
    // Only the near 35 percent of the next tube is searched, so the landing can't be far down it.
    // A backward tube is entered at 1, which makes the range 0.65 to 1. Without a curve the
    // approach position itself comes back.
    constexpr double LandingPart = 0.35;  // the first of the slide
    if (!nextTube || !nextTube->splineComputer) return approachPosition;
    const SplineCurve& curve = nextTube->splineComputer->Curve();
    const bool isBackward = nextTube->IsBackward();
    return curve
        .Evaluate(curve.Project(approachPosition, isBackward ? 1 - LandingPart : 0, isBackward ? 1 : LandingPart))
        .position;
}

// Bots spread over the slide behind a gap, so that they don't land on each other. The order of the draws is part of a
// race's story.
Vector3 RiderFlights::ResolveBotCutTubeLandingWorldPosition(Tube cutEndTube, Vector3 approachPosition) const {
    constexpr float Width = 2.8f, NextTubeChance = 0.1f;
    if (!cutEndTube || !cutEndTube->splineComputer) return GetCutTubeLandingPosition(cutEndTube, approachPosition);
    const int stream = rider.RaceStream(), number = GuidedFlight::RacerNumber(stream);
    const auto draw = [stream](float from, float to) { return RaceDeterminism::Range(stream, from, to); };
    // Racer 5 gets 5/17 of 0.26 plus 0.08, about 0.156 of the slide, moved by up to 0.05 either
    // way.
    float share = Clamp(float(number % 17) / 17 * 0.26f + 0.08f + draw(-0.05f, 0.05f), 0.08f, 0.34f);
    Tube next;
    // The chance is drawn first in this condition, so the number is used up whether or not there
    // is a next tube. A tube that is itself a gap is no landing place.
    if (RaceDeterminism::Value(stream) < NextTubeChance &&
        rider.pathFollower->TryGetSuccessorTube(cutEndTube, 1, next) && next->splineComputer &&
        !RiderJumps::IsForcedCutJumpSegment(next)) {
        cutEndTube = next;
        share = draw(0.05f, 0.18f);
    }
    const bool isWide = FeatureManager::IsOn(&FeatureConfiguration::WideTube);
    const float width =
        Width * (isWide ? FeatureManager::Configuration().WideTube.Config().GetEffectiveSlideWidthMultiplier() : 1);
    // The racer's number gives up to 0.85 of the width and chance up to 0.15, so the sum stays
    // within the width. With a width of 2.8, racer 5 is put at -0.40, give or take 0.42.
    const float aside = width * (float(number % 13 - 6) / 6) * 0.85f + draw(-0.15f * width, 0.15f * width);
    const SplineSample sample =
        cutEndTube->splineComputer->Curve().Evaluate(cutEndTube->IsBackward() ? 1 - share : share);
    return sample.position + sample.Right() * aside;
}

// Another lane.

bool RiderFlights::TryGuidedJumpToLane(const TubeList& targetLane) {
    Vector3 landing;
    // All that can refuse the hop is asked before the first change, so false leaves the rider as
    // it was and JumpFromLaneDeadEnd can still make a plain jump.
    if (!rider.CharacterAlive() || rider.SharkModeEnabled() || !rider.IsOnTube() ||
        !TryResolveLaneHopLanding(targetLane, landing))
        return false;
    const bool wasBoosting = rider.IsBoosting();
    duties.tubes.TubeCollisionCheckingEnabled = false;
    rider.SetCharacterStatus(CharacterStatus::CutTubeJumped);
    _cutTubeGuidedJumpActive = true;
    duties.jumps.DoJump({.ignoreSharkMode = true, .isCutTube = true});
    duties.owner.Jumped.Raise(false, nullptr, false, false);
    duties.owner.DisableControl.Raise();
    StartGuidedJump(landing, 0, 1, Ease::InOutSine);
    if (wasBoosting && rider.IsBoosting()) duties.boosts.ForceStopBoosting();
    return true;
}

bool RiderFlights::TryResolveLaneHopLanding(const TubeList& lane, Vector3& landing) const {
    constexpr float LaneHopForwardDistance = 45, LaneHopMaxDistance = 90, LaneHopMaxClimb = 3;
    landing = {};
    const Vector2 course = duties.pose.velocity.XZ();
    const Vector2 heading = course.LengthSquared() >= 1 ? course : rider.charRigidContainer->Forward().XZ();
    if (heading.LengthSquared() < 0.0001f) return false;
    const Vector2 ahead = heading.Normalized() * LaneHopForwardDistance;
    const Vector3 from = rider.charRigidContainer->Position(), probe = from + Vector3{ahead.x, 0, ahead.y};
    float nearest = Infinity;
    for (const Tube& tube : lane) {
        if (!tube || !tube->splineComputer) continue;
        const SplineCurve& curve = tube->splineComputer->Curve();
        const Vector3 candidate = curve.Evaluate(curve.Project(probe)).position;
        const float distance = Distance(candidate, probe);
        if (distance >= nearest) continue;
        nearest = distance;
        landing = candidate;
    }
    // Only the tube nearest to the point 45 ahead is judged, and against where the rider is now:
    // 60 away and 20 lower passes, 60 away and 4 higher fails. A lane without curves leaves
    // nearest infinite.
    return nearest < Infinity && Distance(landing.XZ(), from.XZ()) <= LaneHopMaxDistance &&
           landing.y - from.y <= LaneHopMaxClimb;
}

// Back to the track.

bool RiderFlights::TryStartAirRescueFlight(float distanceAhead, float speed, float maxSeconds, Ease ease,
                                           std::function<void()> onLanded, float minRaceDistance) {
    constexpr float MinSeconds = 0.4f;
    if (!rider.CharacterAlive() || rider.IsOnTube() || rider.GetCharacterStatus() == CharacterStatus::InSlingshot ||
        _cutTubeGuidedJumpActive)
        return false;
    const Vector3 from = rider.charRigidContainer->Position();
    Vector3 target;
    bool isPastTrackEnd = false;
    if (!rider.pathFollower->TryGetTrackPointAhead(from, distanceAhead, Infinity, minRaceDistance, target,
                                                   isPastTrackEnd))
        return false;
    const bool toPool = isPastTrackEnd && rider.IsPlayer() && TryGetPoolLanding(target);

    duties.jumps.StopAnimations();
    rider.SetCharacterStatus(CharacterStatus::CutTubeJumped);
    duties.owner.DisableControl.Raise();
    // The flight time is distance by speed, but at least 0.4 s: 60 away at 30 takes 2 s if
    // maxSeconds allows it, 6 away takes 0.4 s rather than 0.2. The fields below are set only now
    // because the start clears them.
    StartGuidedJump(target, Clamp(Distance(from, target) / Max(1.0f, speed), MinSeconds, Max(MinSeconds, maxSeconds)),
                    toPool ? 1 : 0, ease);
    airRescueFlightActive = true;
    _airRescueToPool = toPool;
    if (!toPool) _airRescueLanded = std::move(onLanded);
    return true;
}

bool RiderFlights::TryGetPoolLanding(Vector3& landing) const {
    const Ref<GameManager> game = GameManager::Registered();
    const Ref<SceneObject> water = game && game->poolController ? game->poolController->PoolWater : nullptr;
    if (water) landing = water->Position();
    return bool(water);
}

// A player who hangs in the air without moving is flown back. This counts the game's time: it must also help when the
// race clock stands still.
void RiderFlights::CheckAirborneStall() {
    constexpr double AirStallSeconds = 1.5;
    constexpr float AirStallDistance = 0.5f, AirStallRescueDistanceAhead = 10, AirStallRescueSpeed = 30;
    const Ref<LevelManager> level = LevelManager::Registered();
    const bool isWatched =
        GameManager::GameStarted() && rider.CharacterAlive() && !rider.enteredPool() && !rider.isFinishJump() &&
        !rider.IsOnTube() && rider.GetCharacterStatus() != CharacterStatus::InSlingshot && !airRescueFlightActive &&
        !_cutTubeGuidedJumpActive && !TutorialSlowMotion::IsActive() && level && level->Mode == LevelMode::Normal;
    if (!isWatched) {
        _airStallSince = -1;
        return;
    }
    const Vector3 at = rider.GetCurrentPosition();
    const double now = Time::PhysicsNow();
    // The anchor moves only when the rider is more than 0.5 from it, so a slow drift counts as
    // hanging too: at 0.2 per second it is 0.3 away after 1.5 s and is flown back.
    if (_airStallSince < 0 || Distance(at, _airStallAnchor) > AirStallDistance) {
        _airStallAnchor = at;
        _airStallSince = now;
    } else if (now - _airStallSince >= AirStallSeconds) {
        _airStallSince = -1;
        Log::Warning("[AirStall] player held in the air at {0} ({1}): flown back to the track",
                     Format("({0:F2}, {1:F2}, {2:F2})", at.x, at.y, at.z), EnumName(rider.GetCharacterStatus()));
        if (!rider.TryStartAirRescueFlight(AirStallRescueDistanceAhead, AirStallRescueSpeed))
            rider.charRigidController->GameOverFromFall();
    }
}

}  // namespace flumeway
