// How a rider leaves the slide. All ways end in DoJump, which hands it to its body with a launch velocity().
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/CameraPositionRemoteConfig.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/foundation/records/RiderRecords.h"
#include "game/meta/missions/MissionsReportController.h"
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
#include "game/race/riders/ViewPulse.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"
#include "engine/core/Time.h"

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

}  // namespace

// Why it jumps.

void CharController::Jump(bool isSuicide, bool jetstreamJump) {
    if (!CharacterAlive()) return;
    const Racer bumper = Bumper();
    const bool byPlayer = riderBumps.WasJustBumpedByPlayer();
    DoJump({.isGamePlayJump = true, .playerBumpedBot = byPlayer, .jetstreamJump = jetstreamJump});
    if (!jumpedCallback) return;
    jumpedCallback(isSuicide, bumper, bumper && bumper->IsPlayer(), false);
    if (!isSuicide && bumper) bumper->KilledSomeone(IsPlayer() ? nullptr : this);
}

void CharController::JumpAlone(bool jetstreamJump) {
    SetCharacterStatus(CharacterStatus::ControlJumped);
    Jump(true, jetstreamJump);
}

void CharController::JumpFromControl(Tube exitedTube) {
    if (SharkModeEnabled() || RaceDeterminism::Time() < _suppressAutoJumpUntil || !IsOnTube()) return;
    const Tube from = exitedTube ? exitedTube : pathFollower->CurrentSpline();
    if (IsPlayer()) {
        ++tally.NumberOfDeliberateJumps;
        FtueLevelAnalyticsTracker::RecordPlayerJump(from, IsForcedCutJumpSegment(from));
    }
    JumpAlone();
}

void CharController::RoofTriggered() {
    if (CharacterAlive()) JumpAlone();
}

void CharController::JetStreamTriggered() {
    if (!CharacterAlive() || SharkModeEnabled()) return;
    if (IsPlayer()) SoundEffect::Stop_SpeedBoost();  // what bots do far away silences nobody
    const Ref<PowerUpsManager> powers = PowerUpsManager::Registered();
    if (IsPlayer() && powers && powers->isShieldOn) return;
    if (IsPlayer() && TubeCollisionCheckingEnabled()) {
        if (const Ref<ScoreManager> score = ScoreManager::Registered()) score->JetStreamUsed();
        AudioLibrary::PlaySFX(SFXAudioType::waterJetTrigger);
        MissionsReportController::ReportMission(MissionsType::Fountains);
    }
    if (IsOnTube()) JumpAlone(true);
}

void CharController::ForceControlJump() {
    if (CharacterAlive() && !SharkModeEnabled() && IsOnTube()) JumpAlone();
}

void CharController::JumpFromLaneDeadEnd() {
    if (!CharacterAlive() || !TryEndSharkModeAtTrackEnd() || !IsOnTube()) return;
    const Ref<LevelManager> level = LevelManager::Registered();
    const Ref<SceneManager> generator = level ? level->DefaultLevelGenerator : nullptr;
    const TubeList* const playersLane =
        generator && generator->LaneCount() >= 2 ? generator->GetLaneSequence(generator->PlayerLaneIndex) : nullptr;
    if (playersLane && TryGuidedJumpToLane(*playersLane)) return;
    if (IsPlayer()) FtueLevelAnalyticsTracker::RecordPlayerJump(pathFollower->CurrentSpline(), true);
    JumpAlone();
}

// Gaps in the slide.

bool CharController::IsForcedCutJumpSegment(const Tube& tube) {
    return tube && (tube->isCutTube || tube->isCutTubeEnd || tube->GetTubeType() == TubeType::Cut);
}

bool CharController::ShouldTriggerCutTubeJump(Tube targetTube) const {
    return targetTube && IsOnTube() && RaceDeterminism::Time() >= _suppressAutoJumpUntil &&
           IsForcedCutJumpSegment(targetTube) && targetTube != LastJumpedCutTube;
}

void CharController::JumpFromCutTube(Tube nextTube) {
    if (!CharacterAlive()) return;
    if (IsPlayer())
        FtueLevelAnalyticsTracker::RecordPlayerJump(tubes.IsEmpty() ? pathFollower->CurrentSpline() : tubes.Last(),
                                                    true);
    tubes.TubeCollisionCheckingEnabled = false;
    const bool wasBoosting = IsBoosting();
    SetCharacterStatus(CharacterStatus::CutTubeJumped);
    const bool hasControl = IsPlayer() && PlayerControlsCutTubeJumps(), isGuided = !hasControl || SharkModeEnabled();
    _cutTubeGuidedJumpActive = isGuided;
    DoJump({.isGamePlayJump = hasControl, .ignoreSharkMode = true, .isCutTube = true});
    if (jumpedCallback) jumpedCallback(hasControl, nullptr, false, false);
    if (isGuided) {
        Tell(disableControlCallback);
        StartCutTubeGuidedJump(nextTube);
    }
    if (wasBoosting && IsBoosting()) ForceStopBoosting();
    LastJumpedCutTube = nextTube;
}

void CharController::Slingshot(Vector3 slingshotVelocity, bool enableMagnet) {
    const float scale = VelocityPercentageScale::GetMultiplier();
    poseVelocity = {slingshotVelocity.x * scale, slingshotVelocity.y, slingshotVelocity.z * scale};
    Body().SetKinematic(false);
    Body().SetLinearVelocity(velocity());
    Jump(false, false);
    if (enableMagnet) StartMagnetPowerUp(true);
}

// Taking off.

void CharController::DoJump(TakeOff how) {
    constexpr float FromBoost = 31, FromCutTube = 13, FromSlide = 31, Other = 25;
    if ((SharkModeEnabled() && !how.ignoreSharkMode) || !Owner().IsActiveInTree()) return;
    wasGameplayJump = how.isGamePlayJump;
    if (const CameraPositionRemoteConfig* const config = NewControlConfig(); config && config->DisableControlOnJump)
        Tell(disableControlCallback);
    if (how.playerBumpedBot) SoundEffect::Play_OpponentScream();
    else if (IsPlayer() && how.isGamePlayJump && !how.jetstreamJump) AudioLibrary::PlaySFX(SFXAudioType::jumpOffTubeV2);
    riderBumps.StopBump();
    charVisualController->CancelObstacleHitSpin();

    float speed = how.isCutTube ? FromCutTube : how.isGamePlayJump ? FromSlide : Other;
    if (IsBoosting()) {
        ForceStopBoosting();
        speed = FromBoost;
    }
    if (characterStatus != CharacterStatus::InSlingshot) CharControlUpdatePos();
    pathFollower->StopFollow();
    tubes.TubeCollisionCheckingEnabled = false;
    EnableOuterTubeCollision(true);

    if (how.playerBumpedBot && !IsPlayer()) LaunchBehindPlayer(how);
    else Launch(how, speed);
    charRigidController->IsNewWaterBoostVisibilityHandled(false, false);
    if (boosterTrails) boosterTrails->SetActive(false);
    if (IsPlayer()) ViewPulse::Start(isFinishJump() ? AnimatedFOVType::FinalJump : AnimatedFOVType::Jump);
}

// A bot that the player pushed off flies on in front of the player.
void CharController::LaunchBehindPlayer(const TakeOff& how) {
    constexpr float PartOfPlayersSpeed = 1.2f, UpwardSpeed = 4;
    const Ref<PlayerController> player = PlayerController::Registered();
    const CharController* const rider = player ? player->characterController.Get() : nullptr;
    const float speed =
        rider ? Dot(rider->velocity(), rider->charRigidController->Owner().Forward()) * PartOfPlayersSpeed : 0;
    Vector3 launch = charRigidController->Owner().DirectionToWorld({0, -2, speed});
    launch.y = UpwardSpeed * (how.isGamePlayJump ? JumpMultiplier() : 1);
    if (!LevelManager::IsNormalMode()) launch = Body().LinearVelocity();
    charRigidController->JumpFollowPlayer(launch);
    jumpAnimationsC.Stop();
    jumpAnimationsC = StartRoutine(JumpFollowPlayerAnimations());
}

void CharController::Launch(const TakeOff& how, float speed) {
    if (IsPlayer()) speed /= how.isGamePlayJump ? 2.0f : CurrentRacePos() == 0 ? 1.95f : 2.275f;
    else speed /= how.isGamePlayJump ? 3.0f : RaceDeterminism::Range(RaceStream(), 2.05f, 3.0f);

    SceneObject& body = charRigidController->Owner();
    Vector3 launch = body.DirectionToWorld({0, -2, speed});
    launch.y = how.jetstreamJump ? 12 : how.isGamePlayJump ? defaultJumpHeight : 10;
    const bool isFree = how.isGamePlayJump && !how.jetstreamJump && !how.isCutTube && !how.topPoolTriggered;
    const Ref<GameManager> game = GameManager::Registered();
    if (how.topPoolTriggered && game && game->poolController) {
        constexpr float LowHeight = 10, MaxFallSpeed = 30;
        const Vector3 way = (game->poolController->PoolWater->Position() - body.Position()).Normalized() * 5;
        launch = {way.x, body.Position().y < LowHeight ? 10 : Max(-MaxFallSpeed, Body().LinearVelocity().y), way.z};
    }
    if (isFree && IsPlayer() && FeatureManager::IsOn(&FeatureConfiguration::AirControlAbConfig))
        launch.y *= Max(0.0f, FeatureManager::Configuration().AirControlAbConfig.Config().InitialJumpHeightMultiplier);
    if (how.isGamePlayJump) launch.y *= JumpMultiplier();
    if (!LevelManager::IsNormalMode()) {
        launch = Body().LinearVelocity();
    } else if (isFree &&
               launch.XZ().Length() < 0.85f * speed) {  // a rider that leans over the rim still flies off at full speed
        const Vector2 ahead = body.Forward().XZ();
        if (ahead.LengthSquared() > 0.0001f) {
            const Vector2 flat = ahead.Normalized() * speed;
            launch = {flat.x, launch.y, flat.y};
        }
    }
    charRigidController->Jump(launch);
    jumpAnimationsC.Stop();
    jumpAnimationsC = StartRoutine(JumpAnimations(how));
}

// In the air a rider first comes upright, then its flight is its own.

Routine CharController::StraightenUp(float seconds, bool isSmooth) {
    const float begin = RaceDeterminism::Time();
    const Vector3 from = charRigidContainer->LocalEuler();
    const float yaw = characterStatus == CharacterStatus::InSlingshot ? from.y : Follower().LocalEuler().y;
    for (float part = 0; part < 1;) {
        part = Clamp01((RaceDeterminism::Time() - begin) / seconds);
        if (isSmooth) part = SmoothStep(0, 1, part);
        charRigidContainer->SetLocalEuler(
            {LerpAngle(from.x, 0, part), LerpAngle(from.y, yaw, part), LerpAngle(from.z, 0, part)});
        const Vector3 visual = CharVisualContainer->LocalEuler();
        CharVisualContainer->SetLocalEuler({visual.x, LerpAngle(visual.y, 0, part), visual.z});
        co_await NextPhysicsStep();
    }
}

Routine CharController::JumpAnimations(TakeOff how) {
    constexpr float StraightenSeconds = 0.5f, NoseDownSeconds = 2, NoseDownPitch = 80;
    const Ref<CameraController> camera = CameraController::Registered();
    if (camera && camera->IsCharacterCameraTarget(this) && (how.isGamePlayJump || how.isCutTube))
        camera->StartCameraAirFollow();
    if (_cutTubeGuidedJumpActive && how.isCutTube) co_return;
    if (how.isGamePlayJump) {
        OnGliderStateChange.Raise(true);
        charVisualController->CharacterAnimationFall();
    } else {
        charVisualController->CharacterAnimationDiveJump(false);
    }
    if (!how.topPoolTriggered) {
        const CameraPositionRemoteConfig* const config = NewControlConfig();
        const float seconds = config ? config->JumpRotationTime : StraightenSeconds;
        if (seconds > 0) co_await StraightenUp(seconds, !config);
    }
    if (!_cutTubeGuidedJumpActive) tubes.TubeCollisionCheckingEnabled = true;
    if (how.isGamePlayJump) {
        Tell(enableControlCallback);
        charRigidController->StartFlightControl();
        Tell(jumpAnimationsFinishedCallback);
    } else {
        const float begin = RaceDeterminism::Time();
        const Vector3 from = charRigidContainer->LocalEuler();
        for (float part = 0; part < 1;) {
            part = SmoothStep(0, 1, Clamp01((RaceDeterminism::Time() - begin) / NoseDownSeconds));
            const Vector3 now = charRigidContainer->LocalEuler();
            charRigidContainer->SetLocalEuler({LerpAngle(from.x, NoseDownPitch, part), now.y, now.z});
            co_await NextPhysicsStep();
        }
    }
    if (how.isCutTube) co_return;
    co_await RaceDeterminism::NextStep();
    if (charRidingStatus() != CharRidingStatus::Riding) co_return;
    ridingStatus = CharRidingStatus::Normal;
    OpenGlider();
}

Routine CharController::JumpFollowPlayerAnimations() {
    constexpr float StraightenSeconds = 0.5f;
    OnGliderStateChange.Raise(true);
    charVisualController->CharacterAnimationFall();
    co_await StraightenUp(StraightenSeconds, true);
    Tell(enableControlCallback);
    tubes.TubeCollisionCheckingEnabled = true;
}

}  // namespace flumeway
