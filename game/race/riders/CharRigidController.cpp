/*
 * Moves a racer's body between two states: kinematic on the slide, and free in the air under
 * forces and velocities set here. Jump or JumpFollowPlayer frees the body and turns on the gravity
 * that OnPhysicsStep then applies in each step, until StickToTube takes it back. Steering, rings
 * and bounce pads change the velocity in between. The gravity flag, the time in the air and the
 * body's mass are shared by these steps, so a launch has to set them before the next physics step.
 */
#include "game/race/riders/CharRigidController.h"

#include "engine/core/Time.h"
#include "engine/interface/Label.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/space/Physics.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/modes/slingshot/SlingshotFlyController.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/effects/FxObject.h"
#include "game/presentation/effects/NewVFXRuntimeSwap.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/DistanceFromCamera.h"
#include "game/race/riders/FlyController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

FIELDS(CharRigidController, charController, rb, flyController, slingshotFlyController, sphereCollider, GravityForce,
       ForwardSpeed, _velocityLimitY, GlideMaxDrag, trampJumpSensitivity, AirControlSensitivity, PoolExitCurve,
       bumpSparkFx, electricFxPrefab, electricFxV2Prefab, newPoolWaterEffectsFx, poolWaterExitEffectsFx, bumpParticle,
       BumpSparkContainer, PoolWaterEffects, TubeMiddleWaterEffects, flyFallFX, flyPedalFX, freezeWaveFXObject,
       multiplierText)

namespace {

constexpr int DiscreteCollision = 0, ContinuousCollision = 3;
// Lower than any race time, so a time limit set to it has already passed.
constexpr float Never = std::numeric_limits<float>::lowest();

Vector3 Flat(Vector3 v) { return {v.x, 0, v.z}; }

}  // namespace

// Made on first use from the template's body, so calls that come before OnStart work too. Go
// through this method, as the field is null until then.
CharacterBody& CharRigidController::Body() {
    if (!body) body = std::make_unique<CharacterBody>(Owner(), rb.Get());
    return *body;
}

bool CharRigidController::IsPlayer() const { return charController && charController->IsPlayer(); }

void CharRigidController::OnEnable() { ExpireRaceTimers(); }

// Read once, so a later change of the feature doesn't reach the gravity in OnPhysicsStep.
void CharRigidController::OnStart() { _hybridMetaCached = FeatureManager::IsOn(&FeatureConfiguration::HybridMeta); }

void CharRigidController::Init() {
    if (PoolWaterEffects) PoolWaterEffects->SetActive(false);
    IsNewWaterBoostVisibilityHandled(false, false);
    PoolWaterEnteredRoutineC.Stop();
    StopFlyingRoutineC();
    if (const Ref<NewVFXRuntimeSwap> effects = NewVfx()) effects->SetPoolWaterEntered(false);
}

void CharRigidController::OnRaceStart() {
    if (!LevelManager::IsNormalMode()) return;
    Body().linearDamping = 0;
    Body().mass = 1;
}

// Without this, limits left from an earlier race could still lie ahead of the new race's clock and
// hold back its dives.
void CharRigidController::ExpireRaceTimers() { _bounceDiveSuppressUntil = _bounceGravitySuppressUntil = Never; }

void CharRigidController::OnPhysicsStep() {
    constexpr float HybridGravity = 1.5f, AIR_RING_FORCE = 1000;
    if (charController) charController->CheckMissedLanding(Owner().Position());
    // The mass counts twice: the force is divided by it once when it moves the body, so a racer
    // falls at gravity times mass. A bot launched with 1.3 falls 1.3 times as fast as one with 1.
    // The finish jump goes without the extra 1.5, which keeps it in line with
    // EstimateFinishJumpFallTime.
    if (useGravity) {
        _airborneTime += Time::FixedStep();
        const float mass = Body().mass;
        const bool isHeavy = _hybridMetaCached && !(charController && charController->isFinishJump());
        Body().AddForce(
            Physics::Gravity() * (mass * mass * FlyingGravityMultiplier(_airborneTime) * (isHeavy ? HybridGravity : 1)),
            CharacterBody::Force);
    }
    if (isAirBoosting) Body().AddForce(airBoostDirection * AIR_RING_FORCE, CharacterBody::Force);

    // Without a camera there is no distance to judge by, and the splash stays as it was.
    const Ref<CameraController> camera = CameraController::Registered();
    if (camera && charController && charController->distanceFromCamera)
        ShowTubeMiddleSplash(charController->IsOnWater() &&
                             charController->distanceFromCamera->GetDistanceFromCamera() <
                                 camera->animatorOptimizerDistance);
}

// The player falls faster the longer a flight lasts, where the level wants it.
float CharRigidController::FlyingGravityMultiplier(float airborneSeconds) const {
    // Bots, and a player without a configuration, fall at a constant rate.
    if (!IsPlayer() || !FeatureManager::HasConfiguration()) return 1;
    return FlightModel::GravityRamp(FeatureManager::Configuration().LevelGeneration.Config().flyingGravityRamp,
                                    airborneSeconds);
}

// On and off the slide.

void CharRigidController::Jump(Vector3 velocity) {
    // Comes before the velocity, since a kinematic body is placed from outside and isn't driven by
    // one.
    Body().SetKinematic(false);
    if (LevelManager::IsNormalMode()) Body().mass = 1;
    // Starts the gravity ramp afresh; otherwise the time of the last flight would make this one
    // fall faster from the start.
    _airborneTime = 0;
    useGravity = true;
    Body().SetLinearVelocity(velocity);
    JumpStartVelocity = Body().LinearVelocity();
    NormalPhysics();
    EnableAirborneCollision();
    if (const Ref<NewVFXRuntimeSwap> effects = NewVfx()) effects->RefreshCharacterTrailVisibility();
    if (IsPlayer()) SetFlyControllerEnabled(true);
}

void CharRigidController::JumpFollowPlayer(Vector3 velocity) {
    constexpr float Mass = 1.3f;
    // NaN is the one value that doesn't equal itself, so this turns it into 0 and passes other
    // values through.
    const auto orZero = [](float value) { return value == value ? value : 0; };
    Body().SetKinematic(false);
    _airborneTime = 0;
    useGravity = true;
    Body().mass = Mass;
    Body().SetLinearVelocity({orZero(velocity.x), velocity.y, orZero(velocity.z)});
    JumpStartVelocity = Body().LinearVelocity();
    EnableAirborneCollision();
}

void CharRigidController::EnableAirborneCollision() {
    Body().collisionDetectionMode = _preDiveCollisionDetectionMode = ContinuousCollision;
}

// The reverse of a jump. Both gravities go off, the race world's and the racer's own, and the
// damping that gliding built up is cleared while the body is still free.
void CharRigidController::StickToTube() {
    SetFlyControllerEnabled(false);
    if (!Body().IsKinematic()) Body().linearDamping = 0;
    Body().SetKinematic(true);
    Body().collisionDetectionMode = DiscreteCollision;
    Body().useGravity = false;
    GlideControlGravity = 0;
    useGravity = false;
    StopFlyingRoutineC();
}

void CharRigidController::Freeze() { Body().SetKinematic(true); }
void CharRigidController::UnFreeze() { Body().SetKinematic(false); }

void CharRigidController::PrepareForSlingshot(float airDrag, float mass) {
    Body().SetKinematic(true);
    Body().linearDamping = airDrag;
    Body().mass = mass;
    // Takes the place of the racer's own gravity, which is switched off below so that the two
    // don't add up. The body stays kinematic until it is released.
    Body().useGravity = true;  // the race world's
    GlideControlGravity = 0;
    useGravity = false;
    if (slingshotFlyController) slingshotFlyController->ForceDisable();
    SnapOutOfDivePose();
}

void CharRigidController::OverrideLaunchVelocity(Vector3 velocity) {
    Body().SetLinearVelocity(velocity);
    // Kept equal to the real launch, so that readers of the start velocity don't see the one from
    // before.
    JumpStartVelocity = velocity;
}

void CharRigidController::HoldLaunchDirection(Vector3 direction, float speed) {
    // Equals a length of 0.01. A direction straight up or down flattens to 0 and has no heading to
    // normalise, so the launch is left as it was.
    constexpr float LAUNCH_DIRECTION_EPSILON = 0.0001f;  // squared length
    const Vector3 way = Flat(direction);
    if (Body().IsKinematic() || way.LengthSquared() < LAUNCH_DIRECTION_EPSILON) return;
    const Vector3 heading = way.Normalized();
    // Only the horizontal part is replaced; the climb or fall the body already has is kept.
    OverrideLaunchVelocity({heading.x * speed, Body().LinearVelocity().y, heading.z * speed});
    Owner().SetRotation(Quaternion::LookRotation(heading));
}

// Steps the fall as the physics does, speed first and then height, with drop counted downwards.
// With steps of 0.02, gravity -10, mass 1, no ramp, no starting speed and a drop of 0.01, it falls
// 0.004, then 0.012 in all, and returns 0.04. The mass must already be the one the jump will have.
// 0 means that the drop wasn't reached within MaxSteps.
float CharRigidController::EstimateFinishJumpFallTime(float verticalSpeed, float drop) {
    constexpr int MaxSteps = 1000;
    const float step = Time::FixedStep(), gravity = Physics::Gravity().y * Body().mass;
    float fallen = 0;
    for (int i = 1; i <= MaxSteps; ++i) {
        const float seconds = step * float(i);
        verticalSpeed += step * gravity * FlyingGravityMultiplier(seconds);
        fallen += step * verticalSpeed;
        if (fallen <= -drop) return seconds;
    }
    return 0;
}

// Steering in the air.

void CharRigidController::GliderPhysics() {
    // Sets a steady sink of 1 whatever the speed of the fall was. NormalPhysics puts the two
    // glider factors back to 1.
    const Vector3 velocity = Body().LinearVelocity();
    Body().SetLinearVelocity({velocity.x, -1, velocity.z});
    GliderGravity = 0.5f;
    GliderForwardSpeed = 2;
}

// Pulling up brakes more and more.
void CharRigidController::ChangeGlideControlGravity(float gravity) {
    constexpr float DragStep = 0.1f;
    float& drag = Body().linearDamping;
    // Compares with the value of the call before, which is why that is stored last. From 0, the
    // values -1, -2, -2 raise the drag to 0.1, 0.2 and 0.3, and a following -1 clears it.
    drag = gravity <= GlideControlGravity && drag < GlideMaxDrag ? drag + DragStep : 0;
    GlideControlGravity = gravity;
}

// Steering adds to the heading with each call, while the tilt replaces the old one.
void CharRigidController::AirControl(float steering, float tilt) {
    const Vector3 angles = Owner().Euler();
    Owner().SetEuler({angles.x, angles.y + AirControlSensitivity * steering, tilt});
}

void CharRigidController::ControlInTrampAir(float steering) {
    Body().SetLinearVelocity(Body().LinearVelocity() + Owner().Right() * (trampJumpSensitivity * steering));
}

void CharRigidController::AddAirSpeedModifier(float multiplier, float seconds) {
    // Stored as a race time at which it ends, not as a countdown.
    _airSpeed.Add(multiplier, RaceDeterminism::Time() + seconds);
}

void CharRigidController::FloatingSpeedRingTrigger(SceneObject& ring, float boostSeconds, float upForce) {
    // Drops the vertical speed first, so the lift is the same however fast the racer was falling.
    Body().SetLinearVelocity(Flat(Body().LinearVelocity()));
    Body().AddForce(ring.Forward() + Vector3{0, upForce, 0}, CharacterBody::Impulse);
    if (charController) charController->Boost(nullptr, boostSeconds, true, false, false);
}

void CharRigidController::BounceTrigger(SceneObject& pad, float upForce) {
    constexpr float BounceDiveSuppressDuration = 1, UpForceScale = 10, DiveBounceExtra = 10;
    const float now = RaceDeterminism::Time();
    _bounceDiveSuppressUntil = now + BounceDiveSuppressDuration;
    // A deeper dive bounces higher: on a level pad, an upForce of 2 and a dive intensity of 0.5
    // give 20 + 5 = 25 upwards.
    airBoostDirection = pad.Forward() + Vector3{0, upForce * UpForceScale + dive.intensity * DiveBounceExtra, 0};
    Body().SetLinearVelocity(Flat(Body().LinearVelocity()));
    Body().AddForce(airBoostDirection, CharacterBody::Impulse);
    if (charController) charController->charVisualController->HitObstacle();
    if (!dive.isDiving) return;
    _diveLockedUntilRelease = true;
    // An impulse changes the speed by itself divided by the mass, so this is the upward speed
    // after the bounce. The lower bound avoids a division by zero.
    dive.speedBefore = airBoostDirection.y / Max(Body().mass, 0.0001f);
    _bounceGravitySuppressUntil = now + BounceDiveSuppressDuration;
}

bool CharRigidController::BouncedRecently() const { return RaceDeterminism::Time() < _bounceDiveSuppressUntil; }

}  // namespace flumeway
