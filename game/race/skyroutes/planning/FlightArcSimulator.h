// Foretells a rider's flight, step by step, with the rules by which riders fly (FlightModel): from the first step of
// flight control on, a rider who touches nothing is exactly where this says. Touches no engine object and allocates
// nothing.
#pragma once

#include "game/race/riders/FlightModel.h"
#include "game/race/simulation/SkyAirSpeedModifiers.h"

#include <limits>

namespace flumeway {

// The tuning of the rider who will fly.
struct FlightArcParams {
    static constexpr float DEFAULT_FIXED_DELTA_TIME = 0.02f, DEFAULT_FORWARD_SPEED = 2, DEFAULT_GRAVITY_FORCE = -8;
    static constexpr float DEFAULT_VELOCITY_LIMIT_Y = 80, DEFAULT_DIVE_SPEED = 25, NEVER = -1;
    static constexpr float NO_YAW_LIMIT = std::numeric_limits<float>::max();

    float fixedDeltaTime = DEFAULT_FIXED_DELTA_TIME;
    float launchHorizontalSpeed = 0;
    float forwardSpeed = DEFAULT_FORWARD_SPEED, gliderForwardSpeed = 1;  // of the speed at the launch
    float gliderGravity = 1, glideControlGravity = 0;                    // their sum is the share of gravity
    float gravityForce = DEFAULT_GRAVITY_FORCE;
    float velocityLimitY = DEFAULT_VELOCITY_LIMIT_Y;
    float flyingGravityRamp = 0;   // more gravity for each second in the air
    float flyForwardModifier = 1;  // along the world's z alone
    float linearDamping = 0;
    float bodyMass = 1;
    bool useFlyingSpeedOverride = false;
    float flyingSpeedOverride = 0;
    bool verticalDiveEnabled = false, diveArmed = true;
    float diveSpeed = DEFAULT_DIVE_SPEED;
    float diveReleaseTime = NEVER;  // seconds after the launch
    bool tiltEnabled = false;
    float tiltDivingGravity = 0, tiltDivingForwardSpeed = 0;
    float tiltGlidingGravity = 0, tiltGlidingForwardSpeed = 0;
    float maxAirYawDegreesPerSecond = NO_YAW_LIMIT;

    static FlightArcParams CreateDefault(float launchSpeed) {
        FlightArcParams params;
        params.launchHorizontalSpeed = launchSpeed;
        return params;
    }
};

enum class ESkyArcMode { NEUTRAL = 0, DIVE = 1, TILT_DIVE = 2, TILT_GLIDE = 3 };

class FlightArcSimulator {
public:
    explicit FlightArcSimulator(const FlightArcParams& params) : params(params) {}

    engine::Vector3 position, velocity;
    float elapsedTime = 0, airborneTime = 0;

    void Reset(engine::Vector3 launchPosition, engine::Vector3 launchVelocity, ESkyArcMode mode);
    engine::Vector3 Step();  // the new position

    // Steering: a constant turn, or towards a place.
    void SetYawRate(float degreesPerSecond);
    void SetAimTarget(engine::Vector3 target, float maxYawDegreesPerSecond, float steerDelaySeconds);
    void ClearAimTarget() { _hasAimTarget = false; }

    void ApplyPadBoost(engine::Vector3 padForward, float yForce);
    void ApplySpeedModifier(float multiplier, float seconds) { _speedModifiers.Add(multiplier, elapsedTime + seconds); }
    float GetSpeedMultiplier() const { return _speedModifiers.GetMultiplier(elapsedTime); }
    float GetStartSpeed(engine::Vector3 launchVelocity) const;

private:
    struct Turn {  // of the heading, in one step
        float sine = 0, cosine = 1;
        static Turn Of(float radians) { return {engine::Sin(radians), engine::Cos(radians)}; }
    };
    void TurnBy(Turn turn);
    void TurnTowardsAimTarget();
    float ResolveDive(float gliding);

    FlightArcParams params;
    engine::Vector2 _flatForward{0, 1};  // x and z
    float _startSpeed = 0, _glideControlGravity = 0, _gliderForwardSpeed = 1;
    VerticalDive dive;
    bool _wantsDive = false, _diveLockedUntilRelease = false;
    float _bounceDiveSuppressUntil = 0, _bounceGravitySuppressUntil = 0;
    Turn _yaw;
    bool _hasAimTarget = false;
    engine::Vector3 _aimTarget;
    Turn _aimYaw;
    float _aimStartTime = 0;
    SkyAirSpeedModifiers _speedModifiers;
};

}  // namespace flumeway
