/*
 * Takes a rider off the slide and guides its first moments in the air. The triggers, such as
 * steering, a push, a jet or a gap, check whether the rider may leave; they then meet in DoJump,
 * which ends boost, push and path following before it computes the launch velocity and starts an
 * animation routine. That routine rights the rider, then turns tube contacts and steering on
 * again, unless a guided flight has the rider. Listeners hear of the jump after the take-off.
 */
#include "game/race/riders/RiderJumps.h"

#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/records/CameraPositionRemoteConfig.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/foundation/records/RiderRecords.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/FovManager.h"
#include "game/race/flow/mechanics/TubeMechanics.h"
#include "game/race/flow/mechanics/VelocityPercentageScale.h"
#include "game/race/flow/phases/FtueLevelAnalyticsTracker.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/ScoreManager.h"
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

const CameraPositionRemoteConfig* NewControlConfig() {  // null while the new control scheme is off
    const Ref<RemoteConfigsManager> remote = RemoteConfigsManager::Registered();
    const CameraPositionRemoteConfig* const config = remote ? &remote->GetCameraPositionRemoteConfig() : nullptr;
    return config && config->NewControlEnabled ? config : nullptr;
}

// The player flies freely over a gap unless the level says otherwise.
bool PlayerControlsCutTubeJumps() {
    if (!FeatureManager::IsOn(&FeatureConfiguration::LevelMechanics)) return true;
    const Ref<LevelMechanicsManager> mechanics = LevelMechanicsManager::Registered();
    const Ref<CutTubeLevelMechanic> cuts =
        mechanics ? mechanics->GetMechanic<CutTubeLevelMechanic>(LevelMechanicType::CutTube) : nullptr;
    return !cuts || !cuts->configuration || !cuts->configuration->DisablePlayerControl;
}

float JumpMultiplier() {
    const bool isWide = FeatureManager::IsOn(&FeatureConfiguration::WideTube);
    return isWide ? FeatureManager::Configuration().WideTube.Config().JumpMultiplier : 1;
}

Vector3 LaunchToPool(Vector3 from, Vector3 pool, float fallSpeed) {
    // From below 10 the rider first goes up at 10; from higher it keeps its fall, held to 30:
    // falling at 42 becomes 30, 12 stays 12. The speed of 5 is along the slanted way, so a pool 30
    // ahead and 40 below gives only 3 on the level.
    constexpr float Speed = 5, LowHeight = 10, UpwardSpeed = 10, MaxFallSpeed = 30;
    const Vector3 way = (pool - from).Normalized() * Speed;
    return {way.x, from.y < LowHeight ? UpwardSpeed : Max(-MaxFallSpeed, fallSpeed), way.z};
}

// Also for a rider that leans over the rim.
Vector3 AtFullSpeed(Vector3 launch, Vector2 ahead, float speed) {
    // A lean can tip forward speed out of the level. At a speed of 15.5 a flat part of 14 is kept,
    // while one of 10 is replaced by the full 15.5 ahead. A body that points straight up or down
    // has no flat heading and keeps its launch.
    constexpr float Enough = 0.85f;
    if (launch.XZ().Length() >= Enough * speed || ahead.LengthSquared() <= 0.0001f) return launch;
    const Vector2 flat = ahead.Normalized() * speed;
    return {flat.x, launch.y, flat.y};
}

}  // namespace

// Why it jumps.

void RiderJumps::Jump(bool isSuicide, bool jetstreamJump) {
    if (!rider.CharacterAlive()) return;
    const Racer bumper = duties.bumps.Bumper();
    const bool byPlayer = duties.bumps.WasJustBumpedByPlayer();
    DoJump({.isGamePlayJump = true, .playerBumpedBot = byPlayer, .jetstreamJump = jetstreamJump});
    // Without a listener the credit below is skipped as well. A jump of the rider's own accord
    // gives none to a bumper, and a victim that is the player is passed as null.
    if (duties.owner.Jumped.Count() == 0) return;
    duties.owner.Jumped.Raise(isSuicide, bumper, bumper && bumper->IsPlayer(), false);
    if (!isSuicide && bumper) bumper->KilledSomeone(rider.IsPlayer() ? nullptr : &rider);
}

void RiderJumps::JumpAlone(bool jetstreamJump) {
    rider.SetCharacterStatus(CharacterStatus::ControlJumped);
    Jump(true, jetstreamJump);
}

void RiderJumps::JumpFromControl(Tube exitedTube) {
    if (rider.SharkModeEnabled() || IsSuppressed() || !rider.IsOnTube()) return;
    const Tube from = exitedTube ? exitedTube : rider.pathFollower->CurrentSpline();
    if (rider.IsPlayer()) {
        ++duties.tally.NumberOfDeliberateJumps;
        FtueLevelAnalyticsTracker::RecordPlayerJump(from, IsForcedCutJumpSegment(from));
    }
    JumpAlone();
}

void RiderJumps::JumpFromBump() {
    if (rider.SharkModeEnabled() || !rider.IsOnTube()) return;
    rider.SetCharacterStatus(CharacterStatus::ControlJumped);
    Jump(!duties.bumps.Bumper(), false);
}

void RiderJumps::RoofTriggered() {
    if (rider.CharacterAlive()) JumpAlone();
}

void RiderJumps::JetStreamTriggered() {
    if (!rider.CharacterAlive() || rider.SharkModeEnabled()) return;
    if (rider.IsPlayer()) SoundEffect::Stop_SpeedBoost();  // what bots do far away silences nobody
    const Ref<PowerUpsManager> powers = PowerUpsManager::Registered();
    if (rider.IsPlayer() && powers && powers->isShieldOn) return;
    // DoJump turns tube contacts off, so touching a jet again during the take-off adds no score,
    // sound or mission progress.
    if (rider.IsPlayer() && duties.tubes.TubeCollisionCheckingEnabled) {
        if (const Ref<ScoreManager> score = ScoreManager::Registered()) score->JetStreamUsed();
        AudioLibrary::PlaySFX(SFXAudioType::waterJetTrigger);
        MissionsReportController::ReportMission(MissionsType::Fountains);
    }
    if (rider.IsOnTube()) JumpAlone(true);
}

void RiderJumps::ForceControlJump() {
    if (rider.CharacterAlive() && !rider.SharkModeEnabled() && rider.IsOnTube()) JumpAlone();
}

void RiderJumps::JumpFromLaneDeadEnd() {
    if (!rider.CharacterAlive() || !duties.shark.TryEndSharkModeAtTrackEnd() || !rider.IsOnTube()) return;
    const Ref<LevelManager> level = LevelManager::Registered();
    const Ref<SceneManager> generator = level ? level->DefaultLevelGenerator : nullptr;
    const TubeList* const playersLane =
        generator && generator->LaneCount() >= 2 ? generator->GetLaneSequence(generator->PlayerLaneIndex) : nullptr;
    if (playersLane && duties.flights.TryGuidedJumpToLane(*playersLane)) return;
    if (rider.IsPlayer()) FtueLevelAnalyticsTracker::RecordPlayerJump(rider.pathFollower->CurrentSpline(), true);
    JumpAlone();
}

bool RiderJumps::IsSuppressed() const { return RaceDeterminism::Time() < _suppressAutoJumpUntil; }

// Gaps in the slide.

bool RiderJumps::IsForcedCutJumpSegment(const Tube& tube) {
    return tube && (tube->isCutTube || tube->isCutTubeEnd || tube->GetTubeType() == TubeType::Cut);
}

bool RiderJumps::ShouldTriggerCutTubeJump(const Tube& targetTube) const {
    // The far end of a gap is a forced segment as well. JumpFromCutTube stores the tube it aims
    // for, so landing there does not set off another jump.
    return targetTube && rider.IsOnTube() && !IsSuppressed() && IsForcedCutJumpSegment(targetTube) &&
           targetTube != LastJumpedCutTube;
}

void RiderJumps::JumpFromCutTube(Tube nextTube) {
    if (!rider.CharacterAlive()) return;
    if (rider.IsPlayer())
        FtueLevelAnalyticsTracker::RecordPlayerJump(
            duties.tubes.IsEmpty() ? rider.pathFollower->CurrentSpline() : duties.tubes.Last(), true);
    duties.tubes.TubeCollisionCheckingEnabled = false;
    const bool wasBoosting = rider.IsBoosting();
    rider.SetCharacterStatus(CharacterStatus::CutTubeJumped);
    // A bot is flown over. The player flies freely if the level lets it, except in shark mode,
    // where it is guided though hasControl may be true.
    const bool hasControl = rider.IsPlayer() && PlayerControlsCutTubeJumps(),
               isGuided = !hasControl || rider.SharkModeEnabled();
    // Told before DoJump because JumpAnimations asks for it: announced later, the routine could
    // turn the rider and switch tube contacts on in the middle of the guided flight.
    duties.flights.Announce(isGuided);
    DoJump({.isGamePlayJump = hasControl, .ignoreSharkMode = true, .isCutTube = true});
    duties.owner.Jumped.Raise(hasControl, nullptr, false, false);
    if (isGuided) {
        duties.owner.DisableControl.Raise();
        duties.flights.StartCutTubeGuidedJump(nextTube);
    }
    // DoJump ends a boost itself; this is for a take-off that it refused, as it does for an
    // inactive rider.
    if (wasBoosting && rider.IsBoosting()) duties.boosts.ForceStopBoosting();
    LastJumpedCutTube = nextTube;
}

void RiderJumps::Slingshot(Vector3 slingshotVelocity, bool enableMagnet) {
    const float scale = VelocityPercentageScale::GetMultiplier();
    // Only the level part is scaled, so the height stays as aimed: a scale of 0.8 makes (10, 12,
    // 20) into (8, 12, 16).
    const Vector3 launch{slingshotVelocity.x * scale, slingshotVelocity.y, slingshotVelocity.z * scale};
    duties.pose.velocity = launch;
    rider.charRigidController->Body().SetKinematic(false);
    // Outside normal mode Launch keeps the velocity that the body has, so the sling's must be
    // there before Jump.
    rider.charRigidController->Body().SetLinearVelocity(launch);
    Jump(false, false);
    if (enableMagnet) rider.StartMagnetPowerUp(true);
}

// Taking off.

void RiderJumps::DoJump(TakeOff how) {
    constexpr float FromBoost = 31, FromCutTube = 13, FromSlide = 31, Other = 25;
    if ((rider.SharkModeEnabled() && !how.ignoreSharkMode) || !rider.Owner().IsActiveInTree()) return;
    wasGameplayJump = how.isGamePlayJump;
    if (const CameraPositionRemoteConfig* const config = NewControlConfig(); config && config->DisableControlOnJump)
        duties.owner.DisableControl.Raise();
    if (how.playerBumpedBot) SoundEffect::Play_OpponentScream();
    else if (rider.IsPlayer() && how.isGamePlayJump && !how.jetstreamJump)
        AudioLibrary::PlaySFX(SFXAudioType::jumpOffTubeV2);
    // A push left running would set the status to Normal and free the steering as soon as it found
    // the rider off the tube.
    duties.bumps.StopBump();
    rider.charVisualController->CancelObstacleHitSpin();

    // Launch divides these speeds: the player's jump from the slide gets 31 / 2 = 15.5, a free
    // flight over a gap 13 / 2 = 6.5. A boost is stopped, but its speed goes before the other
    // cases.
    float speed = how.isCutTube ? FromCutTube : how.isGamePlayJump ? FromSlide : Other;
    if (rider.IsBoosting()) {
        duties.boosts.ForceStopBoosting();
        speed = FromBoost;
    }
    if (rider.GetCharacterStatus() != CharacterStatus::InSlingshot) duties.pose.CharControlUpdatePos();
    rider.pathFollower->StopFollow();
    // Off until the rider is upright, or the tube it is leaving could catch it at once.
    duties.tubes.TubeCollisionCheckingEnabled = false;
    rider.EnableOuterTubeCollision(true);

    if (how.playerBumpedBot && !rider.IsPlayer()) LaunchAheadOfPlayer(how);
    else Launch(how, speed);
    rider.charRigidController->IsNewWaterBoostVisibilityHandled(false, false);
    if (rider.boosterTrails) rider.boosterTrails->SetActive(false);
    if (rider.IsPlayer()) ViewPulse::Start(rider.isFinishJump() ? AnimatedFOVType::FinalJump : AnimatedFOVType::Jump);
}

// A bot that the player pushed off flies on in front of the player.
void RiderJumps::LaunchAheadOfPlayer(const TakeOff& how) {
    constexpr float PartOfPlayersSpeed = 1.2f, UpwardSpeed = 4;
    const Ref<PlayerController> player = PlayerController::Registered();
    const CharController* const pusher = player ? player->characterController.Get() : nullptr;
    // Only the pusher's speed along its own heading counts: 20 ahead gives the bot 24. Without a
    // player it is 0, and outside normal mode the body's own velocity is kept instead.
    const float speed =
        pusher ? Dot(pusher->velocity(), pusher->charRigidController->Owner().Forward()) * PartOfPlayersSpeed : 0;
    Vector3 launch = rider.charRigidController->Owner().DirectionToWorld({0, -2, speed});
    launch.y = UpwardSpeed * (how.isGamePlayJump ? JumpMultiplier() : 1);
    if (!LevelManager::IsNormalMode()) launch = rider.charRigidController->Body().LinearVelocity();
    rider.charRigidController->JumpFollowPlayer(launch);
    jumpAnimationsC.Stop();
    jumpAnimationsC = rider.StartRoutine(JumpFollowPlayerAnimations());
}

void RiderJumps::Launch(const TakeOff& how, float speed) {
    // The player's dive at 25 is quicker in race position 0: 25 / 1.95 is about 12.8, against 11.0
    // elsewhere. A bot's is drawn from its race stream and lies between 8.3 and 12.2; moving or
    // adding a draw would change the numbers that follow in that stream.
    if (rider.IsPlayer()) speed /= how.isGamePlayJump ? 2.0f : rider.CurrentRacePos() == 0 ? 1.95f : 2.275f;
    else speed /= how.isGamePlayJump ? 3.0f : RaceDeterminism::Range(rider.RaceStream(), 2.05f, 3.0f);

    const SceneObject& body = rider.charRigidController->Owner();
    const Vector3 ridden = rider.charRigidController->Body().LinearVelocity();
    const bool isFree = how.isGamePlayJump && !how.jetstreamJump && !how.isCutTube && !how.topPoolTriggered;
    const Ref<GameManager> game = GameManager::Registered();
    // The world height is replaced in the next line, so the -2 along the body's own axis shows
    // only when the body is tilted, as a push along the level.
    Vector3 launch = body.DirectionToWorld({0, -2, speed});
    launch.y = how.jetstreamJump ? 12 : how.isGamePlayJump ? rider.defaultJumpHeight : 10;
    if (how.topPoolTriggered && game && game->poolController)
        launch = LaunchToPool(body.Position(), game->poolController->PoolWater->Position(), ridden.y);
    if (isFree && rider.IsPlayer() && FeatureManager::IsOn(&FeatureConfiguration::AirControlAbConfig))
        launch.y *= Max(0.0f, FeatureManager::Configuration().AirControlAbConfig.Config().InitialJumpHeightMultiplier);
    if (how.isGamePlayJump) launch.y *= JumpMultiplier();
    if (isFree) launch = AtFullSpeed(launch, body.Forward().XZ(), speed);
    rider.charRigidController->Jump(LevelManager::IsNormalMode() ? launch : ridden);
    jumpAnimationsC.Stop();
    jumpAnimationsC = rider.StartRoutine(JumpAnimations(how));
}

// In the air a rider first comes upright, then its flight is its own.

Routine RiderJumps::StraightenUp(float seconds, bool isSmooth) {
    // The container turns from its angles at the start, so the turn takes the given time whatever
    // the step; seconds must be above 0, which JumpAnimations checks. Smoothed, a roll of 60 is
    // still about 50.6 after a quarter of the time and 30 after half. The visual's yaw is blended
    // from its present value, so it closes in faster.
    const float begin = RaceDeterminism::Time();
    const Vector3 from = rider.charRigidContainer->LocalEuler();
    const float yaw = rider.GetCharacterStatus() == CharacterStatus::InSlingshot
                          ? from.y
                          : rider.pathFollower->Owner().LocalEuler().y;
    for (float part = 0; part < 1;) {
        part = Clamp01((RaceDeterminism::Time() - begin) / seconds);
        if (isSmooth) part = SmoothStep(0, 1, part);
        rider.charRigidContainer->SetLocalEuler(
            {LerpAngle(from.x, 0, part), LerpAngle(from.y, yaw, part), LerpAngle(from.z, 0, part)});
        const Vector3 visual = rider.CharVisualContainer->LocalEuler();
        rider.CharVisualContainer->SetLocalEuler({visual.x, LerpAngle(visual.y, 0, part), visual.z});
        co_await NextPhysicsStep();
    }
}

Routine RiderJumps::JumpAnimations(TakeOff how) {
    constexpr float StraightenSeconds = 0.5f, NoseDownSeconds = 2, NoseDownPitch = 80;
    const Ref<CameraController> camera = CameraController::Registered();
    if (camera && camera->IsCharacterCameraTarget(&rider) && (how.isGamePlayJump || how.isCutTube))
        camera->StartCameraAirFollow();
    // A guided flight leads the body itself. The camera is set before this exit, so it follows
    // such a flight too.
    if (duties.flights.IsGuidedJumpActive() && how.isCutTube) co_return;
    if (how.isGamePlayJump) {
        rider.OnGliderStateChange.Raise(true);
        rider.charVisualController->CharacterAnimationFall();
    } else {
        rider.charVisualController->CharacterAnimationDiveJump(false);
    }
    if (!how.topPoolTriggered) {
        const CameraPositionRemoteConfig* const config = NewControlConfig();
        const float seconds = config ? config->JumpRotationTime : StraightenSeconds;
        if (seconds > 0) co_await StraightenUp(seconds, !config);
    }
    // A rescue flight may have begun while the rider was righting itself, and its contacts must
    // stay off.
    if (!duties.flights.IsGuidedJumpActive()) duties.tubes.TubeCollisionCheckingEnabled = true;
    if (how.isGamePlayJump) {
        duties.owner.EnableControl.Raise();
        rider.charRigidController->StartFlightControl();
    } else {
        // Only the pitch is blended from the start; yaw and roll are read anew in each step, so
        // other turns are kept. A level rider points 40 degrees down after 1 s and 80 after 2.
        const float begin = RaceDeterminism::Time();
        const Vector3 from = rider.charRigidContainer->LocalEuler();
        for (float part = 0; part < 1;) {
            part = SmoothStep(0, 1, Clamp01((RaceDeterminism::Time() - begin) / NoseDownSeconds));
            const Vector3 now = rider.charRigidContainer->LocalEuler();
            rider.charRigidContainer->SetLocalEuler({LerpAngle(from.x, NoseDownPitch, part), now.y, now.z});
            co_await NextPhysicsStep();
        }
    }
    if (how.isCutTube) co_return;
    co_await RaceDeterminism::NextStep();
    duties.air.LeaveRide();
}

Routine RiderJumps::JumpFollowPlayerAnimations() {
    constexpr float StraightenSeconds = 0.5f;
    rider.OnGliderStateChange.Raise(true);
    rider.charVisualController->CharacterAnimationFall();
    co_await StraightenUp(StraightenSeconds, true);
    duties.owner.EnableControl.Raise();
    duties.tubes.TubeCollisionCheckingEnabled = true;
}

}  // namespace flumeway
