// The body side of a racer: flight, what its body touches, and the effects that stick to it. On the slide the body is
// carried; in the air the race world moves it by the forces and the velocity that are set here, and the flight routine
// sets that velocity anew in every step.
#pragma once

#include "engine/async/Tween.h"
#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "game/race/riders/CharacterBody.h"
#include "game/race/riders/FlightModel.h"
#include "game/race/simulation/SkyAirSpeedModifiers.h"

#include <memory>

namespace engine {
class Label;
class ParticleSystem;
class RigidBody;
class SphereCollider;
}  // namespace engine

namespace flumeway {

class CharController;
class FlyController;
class FxObject;
class NewVFXRuntimeSwap;
class SlingshotFlyController;
class TubeSceneController;

class CharRigidController : public engine::Component {
    COMPONENT_TYPE(CharRigidController, engine::Component)

public:
    using Transform = engine::Ref<engine::SceneObject>;

    // What its template sets.
    engine::Ref<CharController> charController;
    engine::Ref<engine::RigidBody> rb;                           // its first values; nothing else moves by it
    engine::Ref<FlyController> flyController;                    // the player's
    engine::Ref<SlingshotFlyController> slingshotFlyController;  // the player's
    engine::Ref<engine::SphereCollider> sphereCollider;          // how big the racer is to others
    float GravityForce = -8;                                     // metres per second squared, while it flies by itself
    float ForwardSpeed = 2;                                      // of the speed at which it took off
    float _velocityLimitY = 80;
    float GlideMaxDrag = 4;
    float trampJumpSensitivity = 0;   // sideways speed for each unit of steering
    float AirControlSensitivity = 1;  // degrees of turning for each
    engine::Curve PoolExitCurve;      // of the way up from the pool's ground
    engine::Ref<FxObject> bumpSparkFx, electricFxPrefab, electricFxV2Prefab, newPoolWaterEffectsFx,
        poolWaterExitEffectsFx;
    engine::Ref<engine::ParticleSystem> bumpParticle;
    Transform BumpSparkContainer, PoolWaterEffects, TubeMiddleWaterEffects, flyFallFX, flyPedalFX, freezeWaveFXObject;
    engine::Ref<engine::Label> multiplierText;

    CharacterBody& Body();

    // A race.
    void Init();
    void OnRaceStart();
    void ExpireRaceTimers();
    engine::Event<> GameOverTriggered;

    // On and off the slide.
    void StickToTube();
    void Jump(engine::Vector3 velocity);
    void JumpFollowPlayer(engine::Vector3 velocity);  // of a bot that the player pushed off
    void Freeze();
    void UnFreeze();
    void Stop() { Freeze(); }
    void PrepareForSlingshot(float airDrag, float mass);
    void OverrideLaunchVelocity(engine::Vector3 velocity);
    void HoldLaunchDirection(engine::Vector3 direction, float speed);
    engine::Vector3 JumpStartVelocity;
    float EstimateFinishJumpFallTime(float verticalSpeed, float drop);  // seconds; 0: never

    // In the air.
    void StartFlightControl();
    void StopFlyingRoutineC();
    void SetFlyControllerEnabled(bool enabled);
    void AirControl(float steering, float tilt);
    void ControlInTrampAir(float steering);
    void NormalPhysics() { GliderGravity = GliderForwardSpeed = 1; }
    void GliderPhysics();
    void ChangeGlideControlGravity(float gravity);
    void AddAirSpeedModifier(float multiplier, float seconds);
    void FloatingSpeedRingTrigger(engine::SceneObject& ring, float boostSeconds, float upForce);
    void BounceTrigger(engine::SceneObject& pad, float upForce);
    bool BouncedRecently() const;
    float DiveIntensity() const { return dive.intensity; }  // 0 to 1
    void SnapOutOfDivePose();
    void TurnHumanoidBack();  // at once, from its dive: what turns it next ends where it began
    float GlideControlGravity = 0, GliderForwardSpeed = 1;  // the player's tilt decides
    bool doGlider = false;

    // Called by the race world in the second half of a physics step.
    virtual void OnDotsWallHit(engine::Vector3 normal);
    virtual void OnDotsTubeContact(engine::Ref<TubeSceneController> tube, bool entered);
    virtual void HandleTriggerEnter(engine::Ref<engine::Collider> other);
    virtual void HandleTriggerExit(engine::Ref<engine::Collider> other);
    void MeetRacer(engine::SceneObject& other);
    void StartAirBoost(engine::Vector3 direction);  // until it leaves the ring

    // Falls and the pool.
    void GameOver(bool isFloor);
    void GameOverFromFall() { GameOver(false); }
    void PoolWaterEntered(bool shouldFloat);
    void SplashIntoWater() { PlayPooledFx(newPoolWaterEffectsFx); }

    // Effects.
    float GetCharRadius() const;
    void BumpSpark(engine::Vector3 position);
    void BumpTrail();
    void StopBumpTrail();
    bool TryBeginBumpTrailFollowing(Transform target);  // for whoever shows the racer elsewhere
    void EndBumpTrailFollowing();
    void SetElectricVFX(bool on);
    bool IsNewWaterBoostVisibilityHandled(bool show, bool perfectLanding);
    void SetNewVfxCharacterTrailSuppressed(bool suppressed);
    void HideWaterTrails(bool hidden);
    void AddMultiplier();

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnPhysicsStep() override;
    void OnLateFrame() override;
    void OnDisable() override;

private:
    bool IsPlayer() const;
    bool TakesPart() const;
    float FlyingGravityMultiplier(float airborneSeconds) const;
    void EnableAirborneCollision();

    engine::Routine FlyingRoutine();
    void FlyingStep();
    float DiveStep(float gliding);
    void PitchHumanoid();
    void EndDive(bool atOnce);
    void ShowDiveDash(bool on);

    void StopAirBoost();
    void ReportFinishJumpOnKillFloor();
    engine::Routine PoolWaterEnteredRoutine(bool finishedWithCollider);
    void PlayPooledFx(const engine::Ref<FxObject>& effect);
    void ShowTubeMiddleSplash(bool on);
    engine::Ref<NewVFXRuntimeSwap> NewVfx();

    std::unique_ptr<CharacterBody> body;  // made on first use
    bool useGravity = false;              // its own, while no flight routine runs
    float _airborneTime = 0;              // seconds since it took off
    bool _hybridMetaCached = false;
    bool isAirBoosting = false;
    engine::Vector3 airBoostDirection;

    engine::RoutineHandle FlyingRoutineC, PoolWaterEnteredRoutineC;
    float GliderGravity = 1;
    float startSpeed = 0, flightTime = 0;
    SkyAirSpeedModifiers _airSpeed;
    float _bounceDiveSuppressUntil = 0, _bounceGravitySuppressUntil = 0;  // race times

    VerticalDive dive;
    bool _verticalDiveEnabled = false, _diveArmed = false, _diveLockedUntilRelease = false;
    int _preDiveCollisionDetectionMode = 0;
    std::optional<engine::Pose> preDiveHumanoid;  // its place while the dive pitches it
    engine::TweenHandle _diveRotationHandle;

    struct TrailPlace {
        Transform parent;
        engine::Vector3 position, scale;
        engine::Quaternion rotation;
    };
    std::optional<TrailPlace> trailPlace;  // of the bump trail, while it follows somebody else
    engine::Ref<FxObject> _activeElectricFx;
    engine::Ref<NewVFXRuntimeSwap> _newVfxRuntime;
    int multiplierCount = 1;
    engine::TweenHandle _multiplierPunchHandle;
};

}  // namespace flumeway
