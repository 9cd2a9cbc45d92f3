// What makes one racer ride; the player's and the bots' riders derive from it. Two numbers say where it is on the
// slide: the way along the tube, which its PathFollower holds, and the roll around it, in degrees, positive to the
// right.
//
// While a race world runs, that world moves the rider: it reads the steering from here and hands poses and contacts
// back. A player's rider also works without one, by its own rays. All timers run on race time, so that a race repeats.
//
// The .cpp files are named for what they hold. A duty with state of its own is a class that this one holds, as its
// speed and its bumps are: this one gets no further fields.
#pragma once

#include "game/race/bridge/RacePhysics.h"
#include "game/race/riders/GuidedFlight.h"
#include "game/race/riders/ISpeedProvider.h"
#include "game/race/riders/RiderBumps.h"
#include "game/race/riders/RiderSettings.h"
#include "game/race/riders/RiderSpeed.h"
#include "game/race/riders/RiderStatus.h"
#include "game/race/riders/TubeContacts.h"
#include "game/race/track/ILevelGenerator.h"
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

namespace flumeway {

class BoosterController;
class CharacterBody;
class CharRigidController;
class CharVisualController;
class DistanceFromCamera;
class ICollectable;
class InertiaRotation;
class PathFollower;
class PlayerProfile;
class PowerupTracker;
enum class TubeType;
struct SlideRider;
struct SlideRiderPose;

enum class PowerUpType;

class CharController : public engine::Component, public ISpeedProvider, public RiderSettings, public RiderStatus {
    COMPONENT_TYPE(CharController, engine::Component)

public:
    using Racer = engine::Ref<CharController>;
    using Tube = engine::Ref<TubeSceneController>;
    using Transform = engine::Ref<engine::SceneObject>;

    Transform DotsControlTransform() const { return charControlGo; }
    Transform CharacterTransform() const { return charRigidContainer; }
    Transform DotsVisualTransform() const { return charRigidContainer; }
    engine::Ref<engine::Collider> TubeOuterCollider() const { return tubeOuterCollisionCollider; }
    engine::LayerMask SlideLayerMask() const { return layerMask; }

    virtual engine::Ref<PlayerProfile> GetProfile() const = 0;

    // A race, in this order.
    virtual void InitCharacter();
    void StartCharacter() { StartFollow(); }
    void StartFollow();
    void RaceStarted();
    void Pause(bool paused);
    void FreezeCharacter();
    void UnFreezeCharacter();
    void StopCharacter();
    virtual void ExpireRaceTimers();
    void SetCharacterAlive(bool value) { isAlive = value; }
    void SetActiveCharacter(bool value) { isActive = value; }

    // Status. Every change goes through the setters, which tell the others.
    void SetCharacterStatus(CharacterStatus value);
    void SetCharacterInteractionStatus(CharInteractionStatus value);
    bool IsCharacterOnTube(TubeType type) const;  // whether it touches one of this type
    bool IsOnClosedTube() const;
    bool IsOnWater() const;  // near the bottom of the slide
    TubeType GetCurrentTubeType() const;
    void SetSharkModeEnabled(bool value) { isShark = value; }

    // What its owner is told. Each may be missing.
    using DisableControlCallback = std::function<void()>;  // steering is locked
    using EnableControlCallback = std::function<void()>;   // and free again
    using ImpactCallback = std::function<void()>;
    using FinishJumpCallback = std::function<void()>;
    using LandedCallback = std::function<void()>;
    using JumpAnimationsFinishedCallback = std::function<void()>;
    using JumpedCallback =
        std::function<void(bool isSuicide, Racer killerChar, bool playerBumpedBot, bool isTrampJump)>;
    using KilledCallback = std::function<void(Racer deadChar)>;         // none when the victim is the player
    using ControlFeedbackCallback = std::function<void(float newRot)>;  // a collision has moved the roll
    void SetDisableControlCallback(DisableControlCallback callback) { disableControlCallback = std::move(callback); }
    void SetEnableControlCallback(EnableControlCallback callback) { enableControlCallback = std::move(callback); }
    void SetImpactCallback(ImpactCallback callback) { impactCallback = std::move(callback); }
    void SetFinishJumpCallback(FinishJumpCallback callback) { finishJumpCallback = std::move(callback); }
    void SetLandedCallback(LandedCallback callback) { landedCallback = std::move(callback); }
    void SetJumpedCallback(JumpedCallback callback) { jumpedCallback = std::move(callback); }
    void SetKilledCallback(KilledCallback callback) { killedCallback = std::move(callback); }
    void SetControlFeedback(ControlFeedbackCallback callback) { controlFeedbackCallback = std::move(callback); }
    void SetGameOverTriggeredCallback(std::function<void()> callback) {
        mGameOverTriggeredCallback = std::move(callback);
    }
    engine::Event<bool> OnGliderStateChange;  // true in the air
    engine::Event<> HitObstacle, StartBoostSucceed;

    // Speed, in units per second: see RiderSpeed.
    float CurrentSpeed() const override { return ComputeTotalSpeed(true); }
    float ComputeTotalSpeed(bool includePowerTiers) const { return riderSpeed.ComputeTotalSpeed(includePowerTiers); }
    float GetCurrentTotalSpeed() const { return ComputeTotalSpeed(true); }
    float DefaultSpeed() const { return riderSpeed.DefaultSpeed(); }
    float RaceSpeed() const { return riderSpeed.RaceSpeed(); }
    void SetSpeed(float deltaSpeed) { riderSpeed.SetSpeed(deltaSpeed); }
    void SetDefaultSpeed(float speed) { riderSpeed.SetDefaultSpeed(speed); }
    void SetRaceSpeed(float speedValue) { riderSpeed.SetRaceSpeed(speedValue); }
    void SetDifficultySpeed(float speed) { riderSpeed.SetDifficultySpeed(speed); }
    void SetPowerTierSpeed(float speedBonus, float sharkSpeedBonus, float boostMultiplier) {
        riderSpeed.SetPowerTierSpeed(speedBonus, sharkSpeedBonus, boostMultiplier);
    }
    void RefreshFollowSpeed() { riderSpeed.Push(); }
    float GetBotCopySpeed() const { return ComputeTotalSpeed(!PowerTierBotsIgnoreSpeed); }
    void CopySpeed(const CharController& source);
    void CopySpeedWithDelta(const CharController& source, float delta);
    void CopySpeedScaled(const CharController& source, float multiplier);

    // Timed changes of it. A negative duration is the level's own.
    void Boost(engine::Ref<engine::Component> boosterCollectable, float duration, bool useVFX, bool isStartBoost,
               bool isPerfectLandingBoost);
    void WavePowerUpBoost(const engine::Curve& curve, float duration, float maxAcc);
    void ForceStopBoosting();
    void Accelerate(Racer pusher);
    void Brake(bool realBrake, float brakeMultiply, float durMultiply);
    void StopSpeedChange() { riderSpeed.StopSpeedChange(); }

    // A bot that rides as a shark.
    void StartBotSharkRide(float speedMultiplier);
    bool TryUseBotSharkPush(float cooldown);
    void EndBotSharkRide();
    bool IsBotSharkRiding() const { return isBotShark; }
    float BotSharkSpeedMultiplier() const { return botSharkSpeedMultiplier; }

    // Steering.
    void ControlCharacter(float rot, float totalDeltaTouch, float tilt);
    void ControlInTube(float rot) { SetCurrentRotation(rot); }
    void SetCurrentRotation(float rot);
    float GetCurrentRotation() const { return steeredRoll > 180 ? steeredRoll - 360 : steeredRoll; }
    void SnapControlRoll(float rot);               // at once, without smoothing
    float currRot() const { return steeredRoll; }  // as it was steered, also beyond half a turn
    float AbsRotation() const { return absoluteRoll; }
    virtual bool IsRotationClamped() const = 0;
    void OpenGlider();
    void RotateGlider(float xRot);
    bool isGliderOpened() const { return hasGliderOpen; }

    // Bumps (see RiderBumps) and hits.
    void BumpToRight(float bumpForce, Racer bumper, bool canKnockOut);
    void BumpToLeft(float bumpForce, Racer bumper, bool canKnockOut);
    void BumpToRightByPendulum(float bumpForce) { BumpToRight(bumpForce, nullptr, true); }
    void BumpToLeftByPendulum(float bumpForce) { BumpToLeft(bumpForce, nullptr, true); }
    void BumpStopControl();
    void PendulumTriggered(engine::SceneObject& touched);
    virtual void ObstacleTriggered(Transform obstacle);
    void PlayAirObstacleSpin();
    void DefeatSpinOnClosedTube(Racer killer) { riderBumps.DefeatSpinOnClosedTube(killer); }
    virtual void Impact();
    void KillByPlayer();
    void KilledSomeone(Racer deadChar);
    bool HasBumpRoutine() const { return riderBumps.HasBumpRoutine(); }
    Racer Bumper() const { return riderBumps.Bumper(); }       // who touched it last; forgotten after a second
    engine::Vector3 velocity() const { return poseVelocity; }  // of its visible pose

    // Jumps.
    void Jump(bool isSuicide, bool jetstreamJump);
    void JumpFromControl(Tube exitedTube);
    void JumpFromBump();
    void JumpFromLaneDeadEnd();
    void JumpFromCutTube(Tube nextTube);
    bool ShouldTriggerCutTubeJump(Tube targetTube) const;
    static bool IsForcedCutJumpSegment(const Tube& tube);
    void RoofTriggered();
    void JetStreamTriggered();
    void ForceControlJump();
    void Slingshot(engine::Vector3 slingshotVelocity, bool enableMagnet);
    bool WasGameplayJump() const { return wasGameplayJump; }  // the last one

    // Flights along an arc, to a chosen place.
    static constexpr float AirRescueMaxSeconds = 2.5f;
    bool TryGuidedJumpToLane(const TubeList& targetLane);
    bool TryStartAirRescueFlight(float distanceAhead, float speed, float maxSeconds = AirRescueMaxSeconds,
                                 engine::Ease ease = engine::Ease::InOutSine, std::function<void()> onLanded = nullptr,
                                 float minRaceDistance = 0);
    bool IsGuidedJumpActive() const { return _cutTubeGuidedJumpActive; }
    bool IsAirRescueFlightActive() const { return airRescueFlightActive; }

    // Landing.
    void CharacterEnteredTube(Tube tube);
    void CharacterExitedTube(Tube tube);
    void CheckMissedLanding(engine::Vector3 position);  // each step: between two steps a slide may have been passed
    void NearestPositionFound();
    void NearestPositionNotFound();
    void ForceLand();
    void ForceEnterTubeBelow();
    void BounceOffTubeOuterSide(bool hasContact, engine::Vector3 contactNormal);
    void SetLandAheadPosition(float raceDistance);
    void SetFollowOffset(float raceDistance);
    void EnableOuterTubeCollision(bool on);
    bool TubeCollisionCheckingEnabled() const { return tubes.TubeCollisionCheckingEnabled; }
    void SetTubeCollisionCheckingEnabled(bool value) { tubes.TubeCollisionCheckingEnabled = value; }

    // The end of the track, the pool, and back again.
    virtual void ReachedLastTube();
    virtual void ReachedLaneFinish();
    virtual void PoolWaterEntered();
    void PoolWaterExit();
    void StandUp(bool stars, bool isFloor);
    void ReviveCharacter(float raceDistance, bool isNewRevive);
    void ActivateSlingshotMode(engine::Vector3 position, float airDrag, float mass);
    void RacePositionUpdated(int newPosition);

    // What it picks up.
    virtual void CoinTriggered(engine::Ref<ICollectable>) {}
    virtual void BoosterTriggered(engine::Ref<BoosterController> booster);
    virtual void PowerUpTriggered(PowerUpType forcedType);
    void PickupGem(engine::Ref<ICollectable> gem, int amount);
    void StartMagnetPowerUp(bool immediate);
    void CancelPowerUps();

    // Where it is.
    virtual bool IsVisibleByGameCamera() const { return true; }
    engine::Vector3 GetCurrentPosition() const;  // of the body, as the next two
    engine::Vector3 GetForwardVector() const;
    engine::Vector3 GetVelocityNormalized() const;
    void FindNearestFollowerOffset();  // to the body, on the track
    void RotateCharacter(float seconds);
    void SetCameraTarget();
    void SetFollowingTubeCallback();  // its follower stands on another tube
    int RaceStream() const;           // of chance

    // For the race world, in the order of its step.
    void ReadDotsRiderInputs(SlideRider& rider, bool readTransforms);
    bool DotsFollowsSpline() const;
    bool DotsAppliesVisualPose(const SlideRiderPose& pose) const;
    void ForceUpdatePositionAndRotation();  // to where its follower is now
    virtual void DotsFollowSplineAfterPose(const SlideRiderPose& pose);
    void DotsFollowSplineUpdate() { FollowSplineUpdateCore(); }  // for a bot without a pose
    bool UsesDotsReactions() const { return !IsPlayer(); }       // the player's are routines
    bool HasDotsReactions() const { return riderSpeed.IsChanging() || riderBumps.IsRunning(); }
    void DotsReactionsStep();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnPhysicsStep() override;
    virtual void FollowSplineUpdate() { FollowSplineUpdateCore(); }
    virtual void CheckPassedDistance();
    void RecordFinish();
    bool rotationUnlocked = false;  // it may be steered

private:
    friend class RiderBumps;

    template <class... Args>
    static void Tell(const std::function<void(Args...)>& callback, std::type_identity_t<Args>... args) {
        if (callback) callback(args...);
    }
    static float ScaledWithSlideWidth(float degrees);  // an angle on a slide of usual width
    void OnGameOverTriggered();
    void OnRaceStart();
    CharacterBody& Body() const;
    engine::SceneObject& Follower() const;  // the object that its path follower moves

    // Every step.
    void FollowSplineUpdateCore();
    void HoldIfStanding();
    void FollowSplineChecks();

    void BoostingFinished();
    void AccelerationFinished();
    void Slow();
    void ForceStopSlow();
    void EnterSpeedTube(const Tube& tube);
    void LeaveSpeedTube(const Tube& tube);
    bool IsBoostTube(const Tube& tube) const;
    bool IsOnAnyBoostTube() const;
    bool TryEndSharkModeAtTrackEnd();

    void ControlInAir(float rot, float tilt);
    void ApplyBraidLaneKeeping();
    void ResolveBraidSplitLane();
    void CharControlUpdatePos();
    void SnapCharControlAlignmentToSpline();
    void ApplyDotsRiderPose(const SlideRiderPose& pose);
    void RaycastCharVisualPos();
    bool RaycastDown(float range);
    bool RaycastSphere(float range);
    bool RaycastBelow();
    void UpdateCharVisualPosRaycasted();
    bool TryApplyFarBotVisualPose();
    void CharVelocityCalculate();

    void BrakeFromObstacle();

    struct TakeOff {
        bool isGamePlayJump = false, playerBumpedBot = false, jetstreamJump = false, ignoreSharkMode = false,
             topPoolTriggered = false, isCutTube = false;
    };
    void DoJump(TakeOff how);
    void JumpAlone(bool jetstreamJump = false);  // nobody else's doing
    void LaunchBehindPlayer(const TakeOff& how);
    void Launch(const TakeOff& how, float speed);
    engine::Routine JumpAnimations(TakeOff how);
    engine::Routine JumpFollowPlayerAnimations();
    engine::Routine StraightenUp(float seconds, bool isSmooth);

    bool TryResolveLaneHopLanding(const TubeList& lane, engine::Vector3& landing) const;
    void StartGuidedJump(engine::Vector3 end, float duration, float arcScale, engine::Ease ease);
    void CompleteCutTubeGuidedJump(engine::Vector3 landing);
    void CancelCutTubeGuidedJump();
    void StartCutTubeGuidedJump(const Tube& nextTube);
    engine::Vector3 GetCutTubeLandingPosition(const Tube& nextTube, engine::Vector3 approachPosition) const;
    engine::Vector3 ResolveBotCutTubeLandingWorldPosition(Tube cutEndTube, engine::Vector3 approachPosition) const;
    bool TryGetPoolLanding(engine::Vector3& landing) const;
    void CheckAirborneStall();

    bool LandsOnTouchedTubes() const;
    void OnReachedSplineEnd();
    void CharacterLanded();
    float FindBestLandingRotation();
    float MeasureDistanceAtRotation(float rotation);
    bool IsSlideBelow();
    void ResumeTubeFollowAfterLanding();
    engine::Routine LandAheadMovement(engine::Vector3 end);
    void CheckFallDeathSafetyNet();

    void FinishJump();
    void ResetTubePoseAfterRevive();

    DisableControlCallback disableControlCallback;
    EnableControlCallback enableControlCallback;
    ImpactCallback impactCallback;
    FinishJumpCallback finishJumpCallback;
    LandedCallback landedCallback;
    JumpAnimationsFinishedCallback jumpAnimationsFinishedCallback;
    JumpedCallback jumpedCallback;
    KilledCallback killedCallback;
    ControlFeedbackCallback controlFeedbackCallback;
    std::function<void()> mGameOverTriggeredCallback;

    RiderSpeed riderSpeed{*this};
    RiderBumps riderBumps{*this};
    engine::RoutineHandle jumpAnimationsC, landAheadMovementC;
    bool isBotShark = false;
    float botSharkSpeedMultiplier = 1;
    float _botSharkNextPushTime = 0;
    float steeredRoll = 0, absoluteRoll = 0;  // degrees
    bool hasGliderOpen = false, wasGameplayJump = false;

    TubeContacts tubes;
    RaceHit hit;                       // of the last ray to the slide below
    bool tubeAtBottomExists = false;   // it met one
    float _suppressAutoJumpUntil = 0;  // race time: leaving the slide is no jump yet
    bool _reapplyCollisionBrakeOnLand = false;
    Tube LastJumpedCutTube;
    GuidedFlight flight;
    bool _cutTubeGuidedJumpActive = false, airRescueFlightActive = false, _airRescueToPool = false;
    std::function<void()> _airRescueLanded;
    engine::Vector3 _airStallAnchor;  // the player hangs here
    double _airStallSince = -1;       // below 0: nothing is watched

    float currentTilt = 0;
    engine::Vector3 charVisualControlR;  // from the control transform to the visible rider
    engine::Vector3 lastPos;             // of the last estimate of its velocity
    double lastTime = 0;
    engine::Vector3 poseVelocity;
};

}  // namespace flumeway
