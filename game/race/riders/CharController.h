// What makes one racer ride; the player's rider and the bots' derive from it. Two numbers say where it is on the slide:
// the way along the tube, which its PathFollower holds, and the roll around it, in degrees, positive to the right.
//
// While a race world runs, that world moves the rider: it reads the steering from here and hands poses and contacts
// back. A player's rider also works without one, by its own rays. All timers run on race time, so that a race repeats.
//
// What its template sets is in RiderSettings.h, what it is doing in RiderStatus.h. How it does it is the matter of
// duties with a class and a state of their own, which RiderDuties.h lists: a new one goes there, and no field here.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/Component.h"
#include "game/race/riders/ISpeedProvider.h"
#include "game/race/riders/RiderCallbacks.h"
#include "game/race/riders/RiderSettings.h"
#include "game/race/riders/RiderStatus.h"
#include "game/race/track/ILevelGenerator.h"

#include <memory>

namespace flumeway {

class BoosterController;
class CharacterBody;
class ICollectable;
class PlayerProfile;
enum class PowerUpType;
enum class TubeType;
struct RiderDuties;
struct SlideRider;
struct SlideRiderPose;

class CharController : public engine::Component, public ISpeedProvider, public RiderSettings, public RiderStatus {
    COMPONENT_TYPE(CharController, engine::Component)

public:
    using Racer = engine::Ref<CharController>;
    using Tube = engine::Ref<TubeSceneController>;

    CharController();
    ~CharController() override;
    virtual engine::Ref<PlayerProfile> GetProfile() const = 0;

    // A race, in this order.
    virtual void InitCharacter();              // as new, before each race
    void SetFollowOffset(float raceDistance);  // puts it there on the track
    void SetCameraTarget();                    // the camera follows it
    void StartCharacter() { StartFollow(); }   // it slides to the start
    void StartFollow();
    virtual void ExpireRaceTimers();  // the race clock begins
    void RaceStarted();               // from now on it may be steered
    void RacePositionUpdated(int newPosition);
    void Pause(bool paused);
    void FreezeCharacter();
    void UnFreezeCharacter();
    virtual void ReachedLastTube();    // it dives into the pool
    virtual void ReachedLaneFinish();  // beside the pool
    virtual void PoolWaterEntered();
    void PoolWaterExit();
    void StopCharacter();                    // it has fallen, or the race is over for it
    void StandUp(bool stars, bool isFloor);  // where it fell
    void ReviveCharacter(float raceDistance, bool isNewRevive);

    // What it tells its owner (see RiderCallbacks.h), and everybody.
    void SetDisableControlCallback(DisableControlCallback callback);
    void SetEnableControlCallback(EnableControlCallback callback);
    void SetImpactCallback(ImpactCallback callback);
    void SetFinishJumpCallback(FinishJumpCallback callback);
    void SetLandedCallback(LandedCallback callback);
    void SetJumpedCallback(JumpedCallback callback);
    void SetKilledCallback(KilledCallback callback);
    void SetControlFeedback(ControlFeedbackCallback callback);
    void SetGameOverTriggeredCallback(GameOverTriggeredCallback callback);
    engine::Event<bool> OnGliderStateChange;  // true in the air
    engine::Event<> HitObstacle, StartBoostSucceed;

    // What it can be asked, beside its status.
    engine::Vector3 GetCurrentPosition() const;  // of the body, as the next two
    engine::Vector3 GetForwardVector() const;
    engine::Vector3 GetVelocityNormalized() const;
    engine::Vector3 velocity() const;  // of its visible pose
    float GetCurrentRotation() const;  // its roll, within half a turn
    float currRot() const;             // as it was steered
    float AbsRotation() const;
    bool IsCharacterOnTube(TubeType type) const;  // whether it touches one of this type
    bool IsOnClosedTube() const;
    bool IsOnWater() const;  // near the bottom of the slide
    TubeType GetCurrentTubeType() const;
    bool TubeCollisionCheckingEnabled() const;  // whether a touch of the slide may land it
    bool IsGuidedJumpActive() const;
    bool IsAirRescueFlightActive() const;
    bool isGliderOpened() const;
    CharRidingStatus charRidingStatus() const;
    bool WasGameplayJump() const;  // the last one
    Racer BumperChar() const;      // who touched it last; forgotten after a second
    bool HasBumpRoutine() const;
    bool IsBotSharkRiding() const;
    float BotSharkSpeedMultiplier() const;
    virtual bool IsVisibleByGameCamera() const { return true; }
    int RaceStream() const;  // of chance

    // Its speed, in metres per second: a sum of terms with owners of their own.
    float CurrentSpeed() const override;
    float GetCurrentTotalSpeed() const { return CurrentSpeed(); }
    float GetBotCopySpeed() const;
    float DefaultSpeed() const;
    float RaceSpeed() const;
    void SetSpeed(float deltaSpeed);  // the term of what changes it for a while
    void SetDefaultSpeed(float speed);
    void SetRaceSpeed(float speedValue);
    void SetDifficultySpeed(float speed);
    void SetPowerTierSpeed(float speedBonus, float sharkSpeedBonus, float boostMultiplier);
    void RefreshFollowSpeed();
    void CopySpeed(const CharController& source);
    void CopySpeedWithDelta(const CharController& source, float delta);
    void CopySpeedScaled(const CharController& source, float multiplier);

    // What changes it for a while. A negative duration is the level's own.
    void Boost(engine::Ref<engine::Component> boosterCollectable, float duration, bool useVFX, bool isStartBoost,
               bool isPerfectLandingBoost);
    void WavePowerUpBoost(const engine::Curve& curve, float duration, float maxAcc);
    void Accelerate(Racer pusher);
    void Brake(bool realBrake, float brakeMultiply, float durMultiply);
    void StartBotSharkRide(float speedMultiplier);
    bool TryUseBotSharkPush(float cooldown);
    void EndBotSharkRide();

    // Steering.
    void ControlCharacter(float rot, float totalDeltaTouch, float tilt);
    void SetCurrentRotation(float rot);
    void SnapControlRoll(float rot);  // at once, without smoothing
    void RotateGlider(float xRot);
    virtual bool IsRotationClamped() const = 0;

    // Bumps, hits and knock-outs.
    void BumpToRight(float bumpForce, Racer bumper, bool canKnockOut);
    void BumpToLeft(float bumpForce, Racer bumper, bool canKnockOut);
    void BumpStopControl();
    void PendulumTriggered(engine::SceneObject& touched);
    virtual void ObstacleTriggered(Transform obstacle);
    void PlayAirObstacleSpin();
    void DefeatSpinOnClosedTube(Racer killer);
    virtual void Impact();
    void KillByPlayer();
    void KilledSomeone(Racer deadChar);
    void RotateCharacter(float seconds);  // in a whirlpool

    // Jumps, and flights along an arc to a chosen place.
    void JumpFromBump();
    void JumpFromCutTube(Tube nextTube);
    bool ShouldTriggerCutTubeJump(Tube targetTube) const;
    static bool IsForcedCutJumpSegment(const Tube& tube);
    void RoofTriggered();
    void JetStreamTriggered();
    void ForceControlJump();
    void ActivateSlingshotMode(engine::Vector3 position, float airDrag, float mass);
    void Slingshot(engine::Vector3 slingshotVelocity, bool enableMagnet);
    bool TryGuidedJumpToLane(const TubeList& targetLane);
    static constexpr float AirRescueMaxSeconds = 2.5f;
    bool TryStartAirRescueFlight(float distanceAhead, float speed, float maxSeconds = AirRescueMaxSeconds,
                                 engine::Ease ease = engine::Ease::InOutSine, std::function<void()> onLanded = nullptr,
                                 float minRaceDistance = 0);

    // The slide, as it is touched, left and met again.
    void CharacterEnteredTube(Tube tube);
    void CharacterExitedTube(Tube tube);
    void CheckMissedLanding(engine::Vector3 position);  // each step: between two steps a slide may have been passed
    void BounceOffTubeOuterSide(bool hasContact, engine::Vector3 contactNormal);
    void SetFollowingTubeCallback();   // its follower stands on another tube
    void FindNearestFollowerOffset();  // to the body, on the track; the next two answer
    void NearestPositionFound();
    void NearestPositionNotFound();
    void ForceLand();
    void ForceEnterTubeBelow();
    void SetLandAheadPosition(float raceDistance);
    void EnableOuterTubeCollision(bool on);
    void SetTubeCollisionCheckingEnabled(bool value);

    // What it picks up.
    virtual void CoinTriggered(engine::Ref<ICollectable>) {}
    virtual void BoosterTriggered(engine::Ref<BoosterController> booster);
    virtual void PowerUpTriggered(PowerUpType forcedType);
    void PickupGem(engine::Ref<ICollectable> gem, int amount);
    void StartMagnetPowerUp(bool immediate);

    // Its status, by those who decide it. Changes of the first two are told to others.
    void SetCharacterStatus(CharacterStatus value);
    void SetCharacterInteractionStatus(CharInteractionStatus value);
    void SetCharacterAlive(bool value) { isAlive = value; }
    void SetActiveCharacter(bool value) { isActive = value; }
    void SetSharkModeEnabled(bool value) { isShark = value; }

    // For the race world, in the order of its step.
    void ReadDotsRiderInputs(SlideRider& rider, bool readTransforms);
    bool DotsFollowsSpline() const;
    bool DotsAppliesVisualPose(const SlideRiderPose& pose) const;
    void ForceUpdatePositionAndRotation();  // to where its follower is now
    virtual void DotsFollowSplineAfterPose(const SlideRiderPose& pose);
    void DotsFollowSplineUpdate() { FollowSplineUpdateCore(); }  // for a bot without a pose
    bool UsesDotsReactions() const { return !IsPlayer(); }       // the player's are routines
    bool HasDotsReactions() const;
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

private:
    void OnGameOverTriggered();
    void OnRaceStart();
    CharacterBody& Body() const;
    engine::SceneObject& Follower() const;  // the object that its path follower moves
    void FollowSplineUpdateCore();
    void FollowSplineChecks();
    void HoldIfStanding();
    void FinishJump();
    void ResetTubePoseAfterRevive();
    void CancelPowerUps();

    const std::unique_ptr<RiderDuties> duties;
};

}  // namespace flumeway
