#include "game/race/riders/CharController.h"

#include "game/presentation/camera/CameraController.h"
#include "game/presentation/effects/InertiaRotation.h"
#include "game/race/bridge/DotsRaceSimulation.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/DistanceFromCamera.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/RiderDuties.h"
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
    Listen(charRigidController->GameOverTriggered, &CharController::OnGameOverTriggered);
    Listen(EventBus::OnRaceStart, &CharController::OnRaceStart);
    Listen(RaceDeterminism::RaceClockStarted(), &CharController::ExpireRaceTimers);
}

void CharController::OnDisable() {
    CancelPowerUps();
    duties->flights.CancelCutTubeGuidedJump();
    duties->speed.StopSpeedChange();
    duties->bumps.OnRiderDisabled();
}

void CharController::OnGameOverTriggered() { duties->owner.GameOverTriggered.Raise(); }

void CharController::OnRaceStart() {
    tally.wasRaceGemPickedUp = false;
    tally.NumberOfDeliberateJumps = 0;
    charRigidController->OnRaceStart();
}

void CharController::ExpireRaceTimers() {
    duties->jumps.Suppress(0);
    duties->bumps.ExpireMemory();
    charRigidController->ExpireRaceTimers();
}

void CharController::InitCharacter() {
    duties->jumps.ForgetCutTube();
    duties->flights.CancelCutTubeGuidedJump();
    isAlive = isActive = true;
    isPaused = isInFinishJump = false;  // or being put on the grid would not count as a landing
    duties->tubes.TubeCollisionCheckingEnabled = true;
    EnableOuterTubeCollision(false);

    duties->speed.Reset();
    duties->landing.BrakeOnLanding(false);
    charRigidController->Init();

    pathFollower->SetReachedLastTubeEndCallback([this] { ReachedLastTube(); });
    pathFollower->SetReachedLaneDeadEndCallback([this] { duties->jumps.JumpFromLaneDeadEnd(); });
    pathFollower->SetReachedLaneFinishCallback([this] { ReachedLaneFinish(); });
    pathFollower->SetReachedSplineEndCallback([this] { duties->landing.OnReachedSplineEnd(); });

    charControlGo->SetPlace({}, {});
    charRigidContainer->SetPlace({}, {});
    duties->pose.PushRotation(0);
    SetCharacterInteractionStatus(CharInteractionStatus::Normal);
    duties->tubes.CleanupTubes();
    SetCharacterStatus(CharacterStatus::OnTube);
    charRigidController->StickToTube();
    if (distanceFromCamera) distanceFromCamera->ResetDistance();

    pathFollower->SetFollowerUpdateCallback([this] { FollowSplineUpdate(); });
    pathFollower->InitFollower();

    tally.killedAmount = 0;
    CancelPowerUps();
    duties->jumps.StopAnimations();
    duties->bumps.StopDefeatSpin();
    charVisualController->StopBoostAnimation();
    charVisualController->IdleAnimation();
    isInPool = false;
    duties->air.CloseGlider();
    duties->jumps.ForgetLastJump();  // or being put on the grid would count as the landing of the last race's jump
    tally.ReviveCount = tally.CoinsCollected = tally.GemsCollected = 0;
    Show(boosterTrails, false);
    Show(groundHitFx, false);
}

void CharController::StartFollow() { pathFollower->StartFollow(); }
void CharController::FindNearestFollowerOffset() { pathFollower->FindNearest(); }

void CharController::SetFollowOffset(float raceDistance) {
    duties->tubes.CleanupTubes();
    pathFollower->SetFollowOffsetDistance(raceDistance);
}

void CharController::RaceStarted() {
    isInFinishJump = false;
    if (characterStatus != CharacterStatus::InSlingshot) pathFollower->StartFollow();
    rotationUnlocked = true;
}

void CharController::Pause(bool paused) {
    isPaused = paused;
    if (paused) pathFollower->StopFollow();
    else if (IsOnTube()) pathFollower->StartFollow();
}

void CharController::FreezeCharacter() {
    if (!CharacterAlive()) return;
    charRigidController->Freeze();
    duties->flights.Hold(true);
    pathFollower->StopFollow();
}

void CharController::UnFreezeCharacter() {
    charRigidController->UnFreeze();
    duties->flights.Hold(false);
    Pause(false);
}

void CharController::StopCharacter() {
    charRigidController->Stop();
    isAlive = false;
    CancelPowerUps();
    duties->landing.BrakeOnLanding(false);
    charVisualController->CancelObstacleHitSpin();
}

void CharController::EnableOuterTubeCollision(bool on) {
    if (tubeOuterCollisionCollider) tubeOuterCollisionCollider->Owner().SetActive(on);
}

// Status.

void CharController::SetCharacterStatus(CharacterStatus value) {
    if (value == characterStatus) return;
    EventBus::OnCharacterStatusChange.Raise(Racer(this), characterStatus, value);
    if (IsOnTube()) duties->tubes.RecordTakeOffTubes(pathFollower.Get());
    characterStatus = value;
}

void CharController::SetCharacterInteractionStatus(CharInteractionStatus value) {
    if (value == charInteractionStatus) return;
    if (IsPlayer()) EventBus::OnCharInteractionStatusChange.Raise(charInteractionStatus, value);
    charInteractionStatus = value;
}

// Steering.

void CharController::ControlCharacter(float rot, float totalDeltaTouch, float tilt) {
    if (!CharacterAlive() || !rotationUnlocked || IsGuidedJumpActive()) return;
    charRigidController->doGlider = false;
    if (IsPlayer()) charRigidController->SetFlyControllerEnabled(!IsOnTube());
    if (IsOnTube()) duties->pose.ControlInTube(rot);
    else if (characterStatus == CharacterStatus::TrampolineJump)
        charRigidController->ControlInTrampAir(totalDeltaTouch);
    else if (characterStatus == CharacterStatus::ControlJumped || IsPlayer())
        duties->air.ControlInAir(totalDeltaTouch, tilt);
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
    duties->landing.CheckFallDeathSafetyNet();
    duties->flights.CheckAirborneStall();
}

void CharController::HoldIfStanding() {
    if (!pathFollower->IsFollowing() && IsOnTube()) ForceUpdatePositionAndRotation();
}

bool CharController::DotsFollowsSpline() const {
    return CharacterAlive() && Owner().IsActiveInTree() && !duties->flights.IsGuidedJumpActive();
}

bool CharController::DotsAppliesVisualPose(const SlideRiderPose& pose) const { return pose.SurfaceHit && IsOnTube(); }

void CharController::FollowSplineUpdateCore() {
    if (!DotsFollowsSpline()) return;
    duties->bumps.ForgetOldBumper();
    Body().SetKinematic(IsOnTube());
    ForceUpdatePositionAndRotation();
    FollowSplineChecks();
}

void CharController::DotsFollowSplineAfterPose(const SlideRiderPose& pose) {
    if (!DotsFollowsSpline()) return;
    duties->bumps.ForgetOldBumper();
    Body().SetKinematic(IsOnTube());
    duties->pose.NoteDotsRiderPose(pose);
    duties->pose.CharVelocityCalculate();
    CheckPassedDistance();
    FollowSplineChecks();
}

void CharController::ForceUpdatePositionAndRotation() {
    duties->pose.ResolveBraidSplitLane();
    SlideRiderPose pose;
    if (DotsRaceSimulation::TryGetRiderPose(pathFollower, pose)) {
        duties->pose.ApplyDotsRiderPose(pose);
    } else {
        duties->pose.CharControlUpdatePos();
        charVisualController->RollAnimation();
        duties->pose.RaycastCharVisualPos();
    }
    duties->pose.CharVelocityCalculate();
    CheckPassedDistance();
}

// A rider that rolls over the rim, or has no slide below it any more, falls.
void CharController::FollowSplineChecks() {
    TubeContacts& tubes = duties->tubes;
    tubes.CleanupMissingTubes();
    if (duties->jumps.IsSuppressed()) return;
    if (AbsRotation() > RiderPose::RimRotation && !IsOnClosedTube()) tubes.CleanupTubes();
    if (tubes.IsEmpty() && !duties->pose.HasSlideBelow() && GameManager::GameStarted() &&
        tubes.TubeCollisionCheckingEnabled)
        duties->jumps.JumpFromControl(nullptr);
}

bool CharController::HasDotsReactions() const { return duties->speed.IsChanging() || duties->bumps.IsRunning(); }

void CharController::DotsReactionsStep() {
    if (duties->speed.IsChanging()) duties->speed.SpeedChangePass();
    if (duties->bumps.IsRunning()) duties->bumps.DotsBumpPass();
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
