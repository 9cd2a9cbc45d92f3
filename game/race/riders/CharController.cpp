#include "game/race/riders/CharController.h"

#include "game/foundation/FeatureManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/effects/InertiaRotation.h"
#include "game/race/bridge/DotsRaceSimulation.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/DistanceFromCamera.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/simulation/SlideRider.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(CharController, pathFollower, charRigidController, charVisualController, inertiaRotationRotation,
       distanceFromCamera, charControlGo, charRigidContainer, CharVisualContainer, tubeOuterCollisionCollider,
       boosterTrails, charTrails, groundHitFx, layerMask, controlDelay, splineDirectionSmoothRate, maxControlRotation,
       followSpeed, minWaterSpeed, maxWaterSpeed, defaultJumpHeight, poolFallDeathMargin, maxGliderRotation,
       maxGliderFallSpeed)

namespace {

void Show(const Ref<SceneObject>& object, bool on) {
    if (object) object->SetActive(on);
}

}  // namespace

CharacterBody& CharController::Body() const { return charRigidController->Body(); }
SceneObject& CharController::Follower() const { return pathFollower->Owner(); }
Vector3 CharController::GetCurrentPosition() const { return charRigidController->Owner().Position(); }
Vector3 CharController::GetForwardVector() const { return charRigidController->Owner().Forward(); }
Vector3 CharController::GetVelocityNormalized() const { return Body().LinearVelocity().Normalized(); }
int CharController::RaceStream() const { return RaceDeterminism::StreamOf(const_cast<CharController*>(this)); }

void CharController::OnCreate() {
    if (inertiaRotationRotation) inertiaRotationRotation->Init(this, charRigidContainer, pathFollower);
}

void CharController::OnEnable() {
    charRigidController->GameOverTriggered.Add(this, &CharController::OnGameOverTriggered);
    EventBus::OnRaceStart.Add(this, &CharController::OnRaceStart);
    RaceDeterminism::RaceClockStarted().Add(this, &CharController::ExpireRaceTimers);
}

void CharController::OnDisable() {
    CancelPowerUps();
    CancelCutTubeGuidedJump();
    StopSpeedChange();
    riderBumps.OnRiderDisabled();
    if (charRigidController) charRigidController->GameOverTriggered.Remove(this, &CharController::OnGameOverTriggered);
    EventBus::OnRaceStart.Remove(this, &CharController::OnRaceStart);
    RaceDeterminism::RaceClockStarted().Remove(this, &CharController::ExpireRaceTimers);
}

void CharController::OnGameOverTriggered() { Tell(mGameOverTriggeredCallback); }

void CharController::OnRaceStart() {
    tally.wasRaceGemPickedUp = false;
    tally.NumberOfDeliberateJumps = 0;
    charRigidController->OnRaceStart();
}

void CharController::ExpireRaceTimers() {
    _suppressAutoJumpUntil = 0;
    riderBumps.ExpireMemory();
    charRigidController->ExpireRaceTimers();
}

void CharController::InitCharacter() {
    LastJumpedCutTube = nullptr;
    CancelCutTubeGuidedJump();
    isAlive = isActive = true;
    tubes.TubeCollisionCheckingEnabled = true;
    EnableOuterTubeCollision(false);

    riderSpeed.Reset();
    _reapplyCollisionBrakeOnLand = false;
    charRigidController->Init();

    pathFollower->SetReachedLastTubeEndCallback([this] { ReachedLastTube(); });
    pathFollower->SetReachedLaneDeadEndCallback([this] { JumpFromLaneDeadEnd(); });
    pathFollower->SetReachedLaneFinishCallback([this] { ReachedLaneFinish(); });
    pathFollower->SetReachedSplineEndCallback([this] { OnReachedSplineEnd(); });

    charControlGo->SetPlace({}, {});
    charRigidContainer->SetPlace({}, {});
    steeredRoll = 0;
    SetCharacterInteractionStatus(CharInteractionStatus::Normal);
    tubes.CleanupTubes();
    SetCharacterStatus(CharacterStatus::OnTube);
    charRigidController->StickToTube();
    if (distanceFromCamera) distanceFromCamera->ResetDistance();

    pathFollower->SetFollowerUpdateCallback([this] { FollowSplineUpdate(); });
    pathFollower->InitFollower();

    tally.killedAmount = 0;
    CancelPowerUps();
    jumpAnimationsC.Stop();
    riderBumps.StopDefeatSpin();
    charVisualController->StopBoostAnimation();
    charVisualController->IdleAnimation();
    isInPool = hasGliderOpen = false;
    wasGameplayJump = false;  // or being put on the grid would count as the landing of the last race's jump
    tally.ReviveCount = tally.CoinsCollected = tally.GemsCollected = 0;
    Show(boosterTrails, false);
    Show(groundHitFx, false);
}

void CharController::StartFollow() { pathFollower->StartFollow(); }
void CharController::FindNearestFollowerOffset() { pathFollower->FindNearest(); }

void CharController::RaceStarted() {
    isInFinishJump = false;
    if (characterStatus != CharacterStatus::InSlingshot) pathFollower->StartFollow();
    rotationUnlocked = true;
}

void CharController::Pause(bool paused) {
    if (paused) pathFollower->StopFollow();
    else pathFollower->StartFollow();
}

void CharController::FreezeCharacter() {
    if (!CharacterAlive()) return;
    charRigidController->Freeze();
    pathFollower->StopFollow();
}

void CharController::UnFreezeCharacter() {
    charRigidController->UnFreeze();
    pathFollower->StartFollow();
}

void CharController::StopCharacter() {
    charRigidController->Stop();
    isAlive = false;
    CancelPowerUps();
    _reapplyCollisionBrakeOnLand = false;
    charVisualController->CancelObstacleHitSpin();
}

void CharController::EnableOuterTubeCollision(bool on) {
    if (tubeOuterCollisionCollider) tubeOuterCollisionCollider->Owner().SetActive(on);
}

// Status.

void CharController::SetCharacterStatus(CharacterStatus value) {
    if (value == characterStatus) return;
    EventBus::OnCharacterStatusChange.Raise(Racer(this), characterStatus, value);
    if (IsOnTube()) tubes.RecordTakeOffTubes(pathFollower.Get());
    characterStatus = value;
}

void CharController::SetCharacterInteractionStatus(CharInteractionStatus value) {
    if (value == charInteractionStatus) return;
    if (IsPlayer()) EventBus::OnCharInteractionStatusChange.Raise(charInteractionStatus, value);
    charInteractionStatus = value;
}

bool CharController::IsCharacterOnTube(TubeType type) const {
    for (const Tube& tube : tubes.TubesThatCharacterIsOn())
        if (tube && tube->GetTubeType() == type) return true;
    return false;
}

bool CharController::IsOnClosedTube() const { return IsCharacterOnTube(TubeType::Closed); }

TubeType CharController::GetCurrentTubeType() const {
    const Tube followed = pathFollower->CurrentSpline();
    for (const Tube& tube : tubes.TubesThatCharacterIsOn())
        if (tube && tube == followed) return tube->RideTubeType();
    return tubes.Last() ? tubes.Last()->RideTubeType() : TubeType::Normal;
}

// Steps and frames.

void CharController::OnFrame() {
    if (!GameManager::GameStarted()) HoldIfStanding();
}

// In a race it decides where riders are, so it happens in the steps.
void CharController::OnPhysicsStep() {
    if (!GameManager::GameStarted()) return;
    HoldIfStanding();
    if (!IsPlayer()) return;
    CheckFallDeathSafetyNet();
    CheckAirborneStall();
}

void CharController::HoldIfStanding() {
    if (!pathFollower->IsFollowing() && IsOnTube()) ForceUpdatePositionAndRotation();
}

bool CharController::DotsFollowsSpline() const {
    return CharacterAlive() && Owner().IsActiveInTree() && !_cutTubeGuidedJumpActive;
}

bool CharController::DotsAppliesVisualPose(const SlideRiderPose& pose) const { return pose.SurfaceHit && IsOnTube(); }

void CharController::FollowSplineUpdateCore() {
    if (!DotsFollowsSpline()) return;
    riderBumps.ForgetOldBumper();
    Body().SetKinematic(IsOnTube());
    ForceUpdatePositionAndRotation();
    FollowSplineChecks();
}

void CharController::DotsFollowSplineAfterPose(const SlideRiderPose& pose) {
    if (!DotsFollowsSpline()) return;
    riderBumps.ForgetOldBumper();
    Body().SetKinematic(IsOnTube());
    charVisualController->RollAnimation();
    tubeAtBottomExists = pose.SurfaceHit;
    if (DotsAppliesVisualPose(pose)) charVisualControlR = CharVisualContainer->Position() - charControlGo->Position();
    CharVelocityCalculate();
    CheckPassedDistance();
    FollowSplineChecks();
}

void CharController::ForceUpdatePositionAndRotation() {
    ResolveBraidSplitLane();
    SlideRiderPose pose;
    if (DotsRaceSimulation::TryGetRiderPose(pathFollower, pose)) {
        ApplyDotsRiderPose(pose);
    } else {
        CharControlUpdatePos();
        charVisualController->RollAnimation();
        RaycastCharVisualPos();
    }
    CharVelocityCalculate();
    CheckPassedDistance();
}

// A rider that rolls over the rim, or has no slide below it any more, falls.
void CharController::FollowSplineChecks() {
    constexpr float RimRotation = 90;
    tubes.CleanupMissingTubes();
    if (RaceDeterminism::Time() < _suppressAutoJumpUntil) return;
    if (AbsRotation() > RimRotation && !IsOnClosedTube()) tubes.CleanupTubes();
    if (tubes.IsEmpty() && !tubeAtBottomExists && GameManager::GameStarted() && TubeCollisionCheckingEnabled())
        JumpFromControl(nullptr);
}

void CharController::SetCameraTarget() {
    if (const Ref<CameraController> camera = CameraController::Registered()) camera->SetCameraTarget(this, &Follower());
}

void CharController::SetFollowingTubeCallback() {
    const Ref<CameraController> camera = CameraController::Registered();
    if (camera && camera->IsCharacterCameraTarget(this)) camera->isCameraFollowing = true;
}

void CharController::RotateCharacter(float seconds) {
    if (CharacterAlive() && charVisualController->humanoidController)
        charVisualController->humanoidController->RotateCharacter(seconds);
}

}  // namespace flumeway
