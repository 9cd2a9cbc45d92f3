/*
 * Turns a contact in the air into a landing and sets the rider sliding again. A touch, or the ray
 * swept between two steps, leads to CharacterLanded, which sticks the body to the slide and has
 * the path follower look for its place. NearestPositionFound then chooses the roll, and
 * ResumeTubeFollowAfterLanding restarts following and returns control.
 * TubeCollisionCheckingEnabled is the shared gate: while it is off, touches are still recorded but
 * neither land the rider nor make it jump. ForceLand and SetLandAheadPosition put a rider down
 * without that search.
 */
#include "game/race/riders/RiderLanding.h"

#include "engine/core/Time.h"
#include "game/foundation/records/CameraPositionRemoteConfig.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/riders/RiderDuties.h"
#include "game/race/riders/ViewPulse.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

// Null while no manager is registered, so callers test the pointer before they read a setting.
const CameraPositionRemoteConfig* CameraConfig() {
    const Ref<RemoteConfigsManager> remote = RemoteConfigsManager::Registered();
    return remote ? &remote->GetCameraPositionRemoteConfig() : nullptr;
}

// Also false without a level or generator; a failed search for a landing place then ends in
// ReachedLastTube and not in a game over.
bool HasLanes() {
    const Ref<LevelManager> level = LevelManager::Registered();
    return level && level->DefaultLevelGenerator && level->DefaultLevelGenerator->LaneCount() >= 2;
}

}  // namespace

// Contacts.

void RiderLanding::CharacterEnteredTube(Tube tube) {
    if (!tube) return;
    if (!duties.tubes.TubeCollisionCheckingEnabled && !rider.IsOnTube())
        duties.tubes.ForgiveTouch(tube, rider.pathFollower.Get());
    // Who landed in the finish jump would never slide on.
    const bool counts =
        (duties.tubes.IsEmpty() && !rider.isFinishJump()) || (LandsOnTouchedTubes() && !duties.tubes.IsLeft(tube));
    // Recorded after counts is worked out, because counts asks whether the set was empty before
    // this touch.
    duties.tubes.Touch(tube);
    if (counts && duties.tubes.TubeCollisionCheckingEnabled && !rider.IsOnTube()) CharacterLanded();
    duties.boosts.EnterSpeedTube(tube);
}

void RiderLanding::CharacterExitedTube(Tube tube) {
    if (!tube) return;
    duties.tubes.Leave(tube);
    // A slide still touched or still below keeps the rider on, so passing from one piece to the
    // next is no jump.
    if (duties.tubes.IsEmpty() && !duties.pose.HasSlideBelow() && duties.tubes.TubeCollisionCheckingEnabled)
        duties.jumps.JumpFromControl(tube);
    duties.boosts.LeaveSpeedTube(tube);
}

// A rider that comes out of a closed tube upside down falls.
void RiderLanding::OnReachedSplineEnd() {
    // Goes through CharacterExitedTube, so the rider still falls only if no other slide is touched
    // or below.
    const Tube followed = rider.pathFollower->CurrentSpline();
    if (followed && followed->GetTubeType() == TubeType::Closed && duties.pose.AbsRotation() > RiderPose::RimRotation)
        CharacterExitedTube(followed);
}

// When a touch may land the rider although other slides are already in the set. A slingshot, a
// guided jump and the finish jump each rule it out, since the rider's way is then decided
// elsewhere.
bool RiderLanding::LandsOnTouchedTubes() const {
    return !rider.IsOnTube() && rider.GetCharacterStatus() != CharacterStatus::InSlingshot &&
           duties.tubes.TubeCollisionCheckingEnabled && rider.CharacterAlive() &&
           !duties.flights.IsGuidedJumpActive() && !rider.isFinishJump() && LevelManager::IsNormalMode();
}

void RiderLanding::CheckMissedLanding(Vector3 position) {
    constexpr float MissedLandingSweepMinStep = 0.5f, MissedLandingSweepMaxStep = 5;
    // Taking the start out also clears it, so each return below ends the sweep and no later flight
    // begins from an old point. On a first step there is no start: the way is zero, no ray is cast
    // and the position is merely noted.
    const std::optional<Vector3> start = std::exchange(duties.tubes._missedLandingSweepStart, std::nullopt);
    if (!GameManager::GameStarted() || !LandsOnTouchedTubes()) return;
    // Such a touch may have come while it could not count, and no new contact need follow, so it
    // is made good here.
    if (duties.tubes.IsTouchingTubeSinceTakeOff()) return CharacterLanded();
    const Vector3 way = start ? position - *start : Vector3{};
    const float length = way.Length();
    RaceHit met;
    // A step of 2 is swept, one of 0.3 or of 6 is not. The negative dot product demands a surface
    // that faces the rider's way, so a slide met from behind does not catch it.
    if (length > MissedLandingSweepMinStep && length < MissedLandingSweepMaxStep &&
        RacePhysics::Raycast(*start, way, met, length, rider.layerMask, TriggerRule::Ignore) &&
        met.collider->Owner().HasTag(RiderPose::TubeTag) && Dot(way, met.normal) < 0) {
        const Tube tube = met.collider->FindAbove<TubeSceneController>();
        // A slide the rider has left is passed over, or the sweep would put it straight back where
        // it jumped from.
        if (tube && !duties.tubes.IsLeft(tube)) return CharacterEnteredTube(tube);
    }
    // The next step sweeps on from here, so short steps are not added up.
    duties.tubes._missedLandingSweepStart = position;
}

void RiderLanding::ForceEnterTubeBelow() {
    // IsSlideBelow casts the ray and leaves its result in Hit(), which therefore may be read only
    // after it has returned true.
    if (duties.pose.IsSlideBelow()) CharacterEnteredTube(duties.pose.Hit().collider->FindAbove<TubeSceneController>());
}

void RiderLanding::BounceOffTubeOuterSide(bool hasContact, Vector3 contactNormal) {
    if (rider.IsOnTube() || !duties.tubes.TubeCollisionCheckingEnabled) return;
    CharacterBody& body = rider.charRigidController->Body();
    // Without a contact there is no normal to reflect on, so the body is stopped and the outer
    // side no longer collides.
    if (!hasContact) {
        body.SetLinearVelocity({});
        return rider.EnableOuterTubeCollision(false);
    }
    const Vector3 speed = body.LinearVelocity();
    // Keeps a fifth of the speed, within 1 to 5: 20 becomes 4, 3 is raised to 1, and 40 is held at
    // 5.
    body.SetLinearVelocity(Reflect(speed.Normalized(), contactNormal) * Clamp(speed.Length() / 5, 1.0f, 5.0f));
    if (!rider.IsPlayer()) return;
    AudioLibrary::PlaySFX(SFXAudioType::jumpOnTube);
    HapticManager::Apply(HapticEvent::PlayerLanded);
    rider.charVisualController->HitObstacle();
}

// Landing.

void RiderLanding::CharacterLanded() {
    if (!rider.CharacterAlive()) return;
    rider.EnableOuterTubeCollision(false);
    rider.SetCharacterInteractionStatus(CharInteractionStatus::Normal);
    if (rider.IsPlayer()) EventBus::OnLanded.Raise();
    rider.OnGliderStateChange.Raise(false);
    rider.charRigidController->StickToTube();
    // Control is taken away here only if both settings are on; ResumeTubeFollowAfterLanding raises
    // EnableControl later.
    if (const CameraPositionRemoteConfig* const config = CameraConfig();
        config && config->NewControlEnabled && config->DisableControlOnLand)
        duties.owner.DisableControl.Raise();
    rider.pathFollower->FindNearest();
    duties.owner.Landed.Raise();
    duties.air.CloseGlider();
    if (rider.IsPlayer()) {
        AudioLibrary::PlaySFX(SFXAudioType::jumpOnTubeV2);
        ViewPulse::Stop();
    }
    rider.charVisualController->StopMeteor();
    rider.charVisualController->ForceLanding();
    duties.jumps.ForgetCutTube();
}

void RiderLanding::NearestPositionFound() {
    constexpr float PerfectLandingAbsRotationBase = 20;
    const Ref<CameraController> camera = CameraController::Registered();
    const CameraPositionRemoteConfig* const config = CameraConfig();
    if (camera && camera->IsCharacterCameraTarget(&rider) && !(config && config->IsEnabled)) camera->CharacterLanded();
    // Brings the control to the follower's new place first, because the search for the roll casts
    // its rays from there.
    duties.pose.CharControlUpdatePos();
    duties.pose.SetCurrentRotation(FindBestLandingRotation());
    if (duties.pose.IsSlideBelow()) {
        // Moving and turning the rider may raise touches and exits; with checking off they cause
        // neither a second landing nor a jump.
        duties.tubes.TubeCollisionCheckingEnabled = false;
        rider.charVisualController->IdleAnimation();
    }
    ResumeTubeFollowAfterLanding();
    if (camera && camera->IsCharacterCameraTarget(&rider)) camera->CharacterLandedStartFollow();
    // Needed here as well, since ResumeTubeFollowAfterLanding returns early in a finish jump,
    // before it turns checking on.
    duties.tubes.TubeCollisionCheckingEnabled = true;

    const Ref<PlayerController> player = PlayerController::Registered();
    // On a slide of normal width a player's roll of 12 is a perfect landing and one of 30 is a
    // hit. Bots take the other branch at any roll.
    if (rider.IsPlayer() && player &&
        Abs(duties.pose.currRot()) < RiderPose::ScaledWithSlideWidth(PerfectLandingAbsRotationBase))
        player->PerfectLand();
    else rider.charVisualController->HitObstacle();
}

void RiderLanding::NearestPositionNotFound() {
    const Ref<RaceManager> race = RaceManager::Registered();
    const Ref<PlayerController> player = PlayerController::Registered();
    const bool hasFinished = rider.isFinishJump() || (race && race->HasFinished(&rider)) ||
                             (rider.IsPlayer() && player && player->isFinishedLineReached);
    // Only a rider that has not finished, on a track of two lanes or more, is lost when no place
    // is found.
    if (HasLanes() && !hasFinished) rider.charRigidController->GameOverFromFall();
    else rider.ReachedLastTube();
}

void RiderLanding::ResumeTubeFollowAfterLanding() {
    constexpr float PostLandAutoJumpGraceSeconds = 0.15f;
    if (rider.isFinishJump()) return;
    const Tube followed = rider.pathFollower->CurrentSpline();
    // Counts the followed slide as touched even if no contact was reported, so the set is not
    // empty when following starts.
    if (followed) duties.tubes.Touch(followed);
    // Landing at race time 42 holds automatic jumps back until 42.15, while contacts settle. A cut
    // tube gets 0, so there a jump is possible at once.
    duties.jumps.Suppress(followed && followed->isCutTube ? 0 : RaceDeterminism::Time() + PostLandAutoJumpGraceSeconds);
    rider.SetCharacterStatus(CharacterStatus::OnTube);
    duties.speed.SetSpeed(0);
    if (!rider.IsPaused()) rider.pathFollower->StartFollow();
    // The exchange clears the flag, so one hit in the air brakes one landing.
    if (std::exchange(_reapplyCollisionBrakeOnLand, false)) duties.boosts.BrakeFromObstacle();
    // The control is lined up before the body, which copies pitch and yaw from it.
    duties.pose.SnapCharControlAlignmentToSpline();
    duties.pose.TurnBodyAlongControl();
    duties.owner.EnableControl.Raise();
    duties.tubes.TubeCollisionCheckingEnabled = true;
}

// The roll at which the slide below is nearest to where the rider came down.

float RiderLanding::MeasureDistanceAtRotation(float rotation) {
    // Turns the real control and leaves it at the roll tried, because the ray goes down from the
    // control. A miss counts as Infinity and so never beats a hit.
    const Vector3 angles = rider.charControlGo->LocalEuler();
    rider.charControlGo->SetLocalEuler({angles.x, angles.y, rotation});
    return duties.pose.IsSlideBelow() ? Distance(duties.pose.Hit().point, rider.charRigidContainer->Position())
                                      : Infinity;
}

float RiderLanding::FindBestLandingRotation() {
    constexpr float Limit = 75, WideStep = 15;
    float best = 0, nearest = Infinity;
    // The strict comparison keeps the earlier of two equal rolls, and the clamp lets callers try
    // beyond the limit.
    const auto attempt = [&](float rotation) {
        rotation = Clamp(rotation, -Limit, Limit);
        if (const float distance = MeasureDistanceAtRotation(rotation); distance < nearest)
            nearest = distance, best = rotation;
    };
    float low = -Limit, high = Limit;
    // Each round drops a third of the range: 150 degrees shrink to 100, then 67, and after eleven
    // rounds to about 1.7, which ends the loop.
    for (int round = 0; round < 12 && high - low >= 2; ++round) {
        const float third = (high - low) / 3;
        const float left = MeasureDistanceAtRotation(low + third), right = MeasureDistanceAtRotation(high - third);
        // Two misses are equal and move low upwards, so the search can walk past a slide that lies
        // to the other side. The scan below makes up for that.
        if (left < right) high -= third;
        else low += third;
    }
    const float center = Round((low + high) / 2);
    for (const float rotation : {center - 1, center, center + 1}) attempt(rotation);
    if (nearest < Infinity) return best;
    // Tries every 15 degrees from -75 to 75 when the narrowing has found nothing.
    for (float rotation = -Limit; rotation <= Limit; rotation += WideStep) attempt(rotation);
    if (nearest == Infinity) return 0;
    // A copy, since attempt changes best during the loop. Seven degrees each way close the gaps of
    // the scan: 15 covers 8 to 22, and 30 covers 23 to 37.
    const float around = best;
    for (float away = -7; away <= 7; ++away) attempt(around + away);
    return best;
}

// Put down by others.

void RiderLanding::ForceLand() {
    // Takes the follower's present place and a roll of 0, with no search and no test for a living
    // rider.
    rider.SetCharacterInteractionStatus(CharInteractionStatus::Normal);
    rider.SetCharacterStatus(CharacterStatus::OnTube);
    duties.pose.CharControlUpdatePos();
    duties.pose.SnapControlRoll(0);
    duties.owner.Landed.Raise();
    rider.charRigidController->StickToTube();
    if (duties.pose.IsSlideBelow()) {
        duties.owner.DisableControl.Raise();
        rider.charVisualController->IdleAnimation();
        rider.EnableOuterTubeCollision(false);
    }
    ResumeTubeFollowAfterLanding();
    rider.ForceUpdatePositionAndRotation();
}

// Drops a bot onto the slide there, from above and aside.
void RiderLanding::SetLandAheadPosition(float raceDistance) {
    constexpr float Above = 10, Aside = 20;
    duties.tubes.TubeCollisionCheckingEnabled = true;
    rider.EnableOuterTubeCollision(false);
    // Must come before the drop point is computed below, which is measured from the follower's
    // position.
    rider.SetFollowOffset(raceDistance);
    duties.owner.DisableControl.Raise();
    duties.bumps.StopBump();
    duties.boosts.ForceStopBoosting();
    rider.pathFollower->StopFollow();
    // Drawn from the rider's own race stream, so the choice belongs to the race's determinism. The
    // offset is along the world axes, not across the slide.
    const float side = RaceDeterminism::Range(rider.RaceStream(), 0, 2) == 0 ? Aside : -Aside;
    rider.charRigidContainer->SetPosition(rider.pathFollower->Owner().Position() + Vector3{side, Above, 0});
    rider.SetCharacterStatus(CharacterStatus::ControlJumped);
    rider.charVisualController->CharacterAnimationFall();
    rider.OnGliderStateChange.Raise(true);
    rider.charRigidContainer->SetLocalEuler({0, rider.pathFollower->Owner().LocalEuler().y, 0});
    const Vector3 visual = rider.CharVisualContainer->LocalEuler();
    rider.CharVisualContainer->SetLocalEuler({visual.x, 0, visual.z});
    const Racer bumper = duties.bumps.Bumper();
    duties.owner.Jumped.Raise(true, bumper, bumper && bumper->IsPlayer(), false);
    duties.pose.CharControlUpdatePos();
    duties.pose.SnapControlRoll(0);
    if (!duties.pose.IsSlideBelow()) return;
    // Two descents at once would both write the position, so an earlier one is stopped first.
    landAheadMovementC.Stop();
    landAheadMovementC = rider.StartRoutine(LandAheadMovement(duties.pose.Hit().point));
}

Routine RiderLanding::LandAheadMovement(Vector3 end) {
    const Vector3 start = rider.charRigidContainer->Position();
    // part grows by seconds, so the descent lasts one second of physics time: about 50 steps of
    // 0.02. It is raised before the move, so the last step arrives at the end point.
    for (float part = 0; part < 1;) {
        part += Time::FixedStep();
        rider.charRigidContainer->SetPosition(Lerp(start, end, part));
        co_await NextPhysicsStep();
    }
    ForceLand();
}

// A player who falls past the pool is lost.
void RiderLanding::CheckFallDeathSafetyNet() {
    if (rider.IsOnTube() || !GameManager::GameStarted() || !rider.CharacterAlive() || rider.enteredPool() ||
        rider.isFinishJump() || duties.flights.IsAirRescueFlightActive() || !LevelManager::IsNormalMode())
        return;
    const Ref<GameManager> game = GameManager::Registered();
    const Ref<PlayerController> player = PlayerController::Registered();
    if (!player || !game || !game->poolController || !game->poolController->PoolWater) return;
    // With the water at 10 and a margin of 15, the player is lost below -5.
    if (rider.GetCurrentPosition().y < game->poolController->PoolWater->Position().y - rider.poolFallDeathMargin)
        player->GameOver(false);
}

}  // namespace flumeway
