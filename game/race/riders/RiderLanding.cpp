// Which contacts bring a rider in the air back onto the slide, where it comes down, and how it goes on from there.
#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/CameraPositionRemoteConfig.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/riders/ViewPulse.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr std::string_view TubeTag = "tube";

const CameraPositionRemoteConfig* CameraConfig() {
    const Ref<RemoteConfigsManager> remote = RemoteConfigsManager::Registered();
    return remote ? &remote->GetCameraPositionRemoteConfig() : nullptr;
}

bool HasLanes() {
    const Ref<LevelManager> level = LevelManager::Registered();
    return level && level->DefaultLevelGenerator && level->DefaultLevelGenerator->LaneCount() >= 2;
}

}  // namespace

// Contacts.

void CharController::CharacterEnteredTube(Tube tube) {
    if (!tube) return;
    if (!TubeCollisionCheckingEnabled() && !IsOnTube()) tubes.ForgiveTouch(tube, pathFollower.Get());
    // Who landed in the finish jump would never slide on.
    const bool counts = (tubes.IsEmpty() && !isFinishJump()) || (LandsOnTouchedTubes() && !tubes.IsLeft(tube));
    tubes.Touch(tube);
    if (counts && TubeCollisionCheckingEnabled() && !IsOnTube()) CharacterLanded();
    EnterSpeedTube(tube);
}

void CharController::CharacterExitedTube(Tube tube) {
    if (!tube) return;
    tubes.Leave(tube);
    if (tubes.IsEmpty() && !tubeAtBottomExists && TubeCollisionCheckingEnabled()) JumpFromControl(tube);
    LeaveSpeedTube(tube);
}

// A rider that comes out of a closed tube upside down falls.
void CharController::OnReachedSplineEnd() {
    constexpr float RimRotation = 90;
    const Tube followed = pathFollower->CurrentSpline();
    if (followed && followed->GetTubeType() == TubeType::Closed && AbsRotation() > RimRotation)
        CharacterExitedTube(followed);
}

bool CharController::LandsOnTouchedTubes() const {
    return !IsOnTube() && characterStatus != CharacterStatus::InSlingshot && TubeCollisionCheckingEnabled() &&
           CharacterAlive() && !_cutTubeGuidedJumpActive && !isFinishJump() && LevelManager::IsNormalMode();
}

void CharController::CheckMissedLanding(Vector3 position) {
    constexpr float MissedLandingSweepMinStep = 0.5f, MissedLandingSweepMaxStep = 5;
    const std::optional<Vector3> start = std::exchange(tubes._missedLandingSweepStart, std::nullopt);
    if (!GameManager::GameStarted() || !LandsOnTouchedTubes()) return;
    if (tubes.IsTouchingTubeSinceTakeOff()) return CharacterLanded();
    const Vector3 way = start ? position - *start : Vector3{};
    const float length = way.Length();
    RaceHit met;
    if (length > MissedLandingSweepMinStep && length < MissedLandingSweepMaxStep &&
        RacePhysics::Raycast(*start, way, met, length, layerMask, TriggerRule::Ignore) &&
        met.collider->Owner().HasTag(TubeTag) && Dot(way, met.normal) < 0) {
        const Tube tube = met.collider->FindAbove<TubeSceneController>();
        if (tube && !tubes.IsLeft(tube)) return CharacterEnteredTube(tube);
    }
    tubes._missedLandingSweepStart = position;
}

void CharController::ForceEnterTubeBelow() {
    if (IsSlideBelow()) CharacterEnteredTube(hit.collider->FindAbove<TubeSceneController>());
}

// However far; as seen from the spline, where the rider's roll points.
bool CharController::IsSlideBelow() {
    return RacePhysics::Raycast(charControlGo->Position(), -charControlGo->Up(), hit, Infinity, layerMask,
                                TriggerRule::Ignore) &&
           hit.collider->Owner().HasTag(TubeTag);
}

void CharController::BounceOffTubeOuterSide(bool hasContact, Vector3 contactNormal) {
    if (IsOnTube() || !TubeCollisionCheckingEnabled()) return;
    CharacterBody& body = Body();
    if (!hasContact) {
        body.SetLinearVelocity({});
        return EnableOuterTubeCollision(false);
    }
    const Vector3 speed = body.LinearVelocity();
    body.SetLinearVelocity(Reflect(speed.Normalized(), contactNormal) * Clamp(speed.Length() / 5, 1.0f, 5.0f));
    if (!IsPlayer()) return;
    AudioLibrary::PlaySFX(SFXAudioType::jumpOnTube);
    HapticManager::Apply(HapticEvent::PlayerLanded);
    charVisualController->HitObstacle();
}

// Landing.

void CharController::CharacterLanded() {
    if (!CharacterAlive()) return;
    EnableOuterTubeCollision(false);
    SetCharacterInteractionStatus(CharInteractionStatus::Normal);
    if (IsPlayer()) EventBus::OnLanded.Raise();
    OnGliderStateChange.Raise(false);
    charRigidController->StickToTube();
    if (const CameraPositionRemoteConfig* const config = CameraConfig();
        config && config->NewControlEnabled && config->DisableControlOnLand)
        Tell(disableControlCallback);
    pathFollower->FindNearest();
    Tell(landedCallback);
    hasGliderOpen = false;
    if (IsPlayer()) {
        AudioLibrary::PlaySFX(SFXAudioType::jumpOnTubeV2);
        ViewPulse::Stop();
    }
    charVisualController->StopMeteor();
    charVisualController->ForceLanding();
    LastJumpedCutTube = nullptr;
}

void CharController::NearestPositionFound() {
    constexpr float PerfectLandingAbsRotationBase = 20;
    const Ref<CameraController> camera = CameraController::Registered();
    const CameraPositionRemoteConfig* const config = CameraConfig();
    if (camera && camera->IsCharacterCameraTarget(this) && !(config && config->IsEnabled)) camera->CharacterLanded();
    CharControlUpdatePos();
    SetCurrentRotation(FindBestLandingRotation());
    if (IsSlideBelow()) {
        tubes.TubeCollisionCheckingEnabled = false;
        charVisualController->IdleAnimation();
    }
    ResumeTubeFollowAfterLanding();
    if (camera && camera->IsCharacterCameraTarget(this)) camera->CharacterLandedStartFollow();
    tubes.TubeCollisionCheckingEnabled = true;

    const Ref<PlayerController> player = PlayerController::Registered();
    if (IsPlayer() && player && Abs(currRot()) < ScaledWithSlideWidth(PerfectLandingAbsRotationBase))
        player->PerfectLand();
    else charVisualController->HitObstacle();
}

void CharController::NearestPositionNotFound() {
    const Ref<RaceManager> race = RaceManager::Registered();
    const Ref<PlayerController> player = PlayerController::Registered();
    const bool hasFinished =
        isFinishJump() || (race && race->HasFinished(this)) || (IsPlayer() && player && player->isFinishedLineReached);
    if (HasLanes() && !hasFinished) charRigidController->GameOverFromFall();
    else ReachedLastTube();
}

void CharController::ResumeTubeFollowAfterLanding() {
    constexpr float PostLandAutoJumpGraceSeconds = 0.15f;
    if (isFinishJump()) return;
    const Tube followed = pathFollower->CurrentSpline();
    if (followed) tubes.Touch(followed);
    _suppressAutoJumpUntil =
        followed && followed->isCutTube ? 0 : RaceDeterminism::Time() + PostLandAutoJumpGraceSeconds;
    SetCharacterStatus(CharacterStatus::OnTube);
    SetSpeed(0);
    pathFollower->StartFollow();
    if (std::exchange(_reapplyCollisionBrakeOnLand, false)) BrakeFromObstacle();
    SnapCharControlAlignmentToSpline();
    Tell(enableControlCallback);
    tubes.TubeCollisionCheckingEnabled = true;
}

// The roll at which the slide below is nearest to where the rider came down.

float CharController::MeasureDistanceAtRotation(float rotation) {
    const Vector3 angles = charControlGo->LocalEuler();
    charControlGo->SetLocalEuler({angles.x, angles.y, rotation});
    return IsSlideBelow() ? Distance(hit.point, charRigidContainer->Position()) : Infinity;
}

float CharController::FindBestLandingRotation() {
    constexpr float Limit = 75, WideStep = 15;
    float best = 0, nearest = Infinity;
    const auto attempt = [&](float rotation) {
        rotation = Clamp(rotation, -Limit, Limit);
        if (const float distance = MeasureDistanceAtRotation(rotation); distance < nearest)
            nearest = distance, best = rotation;
    };
    float low = -Limit, high = Limit;
    for (int round = 0; round < 12 && high - low >= 2; ++round) {
        const float third = (high - low) / 3;
        const float left = MeasureDistanceAtRotation(low + third), right = MeasureDistanceAtRotation(high - third);
        if (left < right) high -= third;
        else low += third;
    }
    const float center = Round((low + high) / 2);
    for (const float rotation : {center - 1, center, center + 1}) attempt(rotation);
    if (nearest < Infinity) return best;
    for (float rotation = -Limit; rotation <= Limit; rotation += WideStep) attempt(rotation);
    if (nearest == Infinity) return 0;
    const float around = best;
    for (float away = -7; away <= 7; ++away) attempt(around + away);
    return best;
}

// Put down by others.

void CharController::ForceLand() {
    SetCharacterInteractionStatus(CharInteractionStatus::Normal);
    SetCharacterStatus(CharacterStatus::OnTube);
    CharControlUpdatePos();
    SnapControlRoll(0);
    Tell(landedCallback);
    charRigidController->StickToTube();
    if (IsSlideBelow()) {
        Tell(disableControlCallback);
        charVisualController->IdleAnimation();
        EnableOuterTubeCollision(false);
    }
    ResumeTubeFollowAfterLanding();
    ForceUpdatePositionAndRotation();
}

void CharController::SetFollowOffset(float raceDistance) {
    tubes.CleanupTubes();
    pathFollower->SetFollowOffsetDistance(raceDistance);
}

// Drops a bot onto the slide there, from above and aside.
void CharController::SetLandAheadPosition(float raceDistance) {
    constexpr float Above = 10, Aside = 20;
    tubes.TubeCollisionCheckingEnabled = true;
    EnableOuterTubeCollision(false);
    SetFollowOffset(raceDistance);
    Tell(disableControlCallback);
    riderBumps.StopBump();
    ForceStopBoosting();
    pathFollower->StopFollow();
    const float side = RaceDeterminism::Range(RaceStream(), 0, 2) == 0 ? Aside : -Aside;
    charRigidContainer->SetPosition(Follower().Position() + Vector3{side, Above, 0});
    SetCharacterStatus(CharacterStatus::ControlJumped);
    charVisualController->CharacterAnimationFall();
    OnGliderStateChange.Raise(true);
    charRigidContainer->SetLocalEuler({0, Follower().LocalEuler().y, 0});
    const Vector3 visual = CharVisualContainer->LocalEuler();
    CharVisualContainer->SetLocalEuler({visual.x, 0, visual.z});
    if (jumpedCallback) jumpedCallback(true, Bumper(), Bumper() && Bumper()->IsPlayer(), false);
    CharControlUpdatePos();
    SnapControlRoll(0);
    if (!IsSlideBelow()) return;
    landAheadMovementC.Stop();
    landAheadMovementC = StartRoutine(LandAheadMovement(hit.point));
}

Routine CharController::LandAheadMovement(Vector3 end) {
    const Vector3 start = charRigidContainer->Position();
    for (float part = 0; part < 1;) {
        part += Time::FixedStep();
        charRigidContainer->SetPosition(Lerp(start, end, part));
        co_await NextPhysicsStep();
    }
    ForceLand();
}

// A player who falls past the pool is lost.
void CharController::CheckFallDeathSafetyNet() {
    if (IsOnTube() || !GameManager::GameStarted() || !CharacterAlive() || enteredPool() || isFinishJump() ||
        airRescueFlightActive || !LevelManager::IsNormalMode())
        return;
    const Ref<GameManager> game = GameManager::Registered();
    const Ref<PlayerController> player = PlayerController::Registered();
    if (!player || !game || !game->poolController || !game->poolController->PoolWater) return;
    if (GetCurrentPosition().y < game->poolController->PoolWater->Position().y - poolFallDeathMargin)
        player->GameOver(false);
}

}  // namespace flumeway
