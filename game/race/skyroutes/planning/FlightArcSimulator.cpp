#include "game/race/skyroutes/planning/FlightArcSimulator.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float LongAgo = std::numeric_limits<float>::lowest();
constexpr float MIN_HEADING_SQR = 1e-12f;

}  // namespace

float FlightArcSimulator::GetStartSpeed(Vector3 launchVelocity) const {
    return params.useFlyingSpeedOverride ? params.flyingSpeedOverride : launchVelocity.XZ().Length();
}

void FlightArcSimulator::Reset(Vector3 launchPosition, Vector3 launchVelocity, ESkyArcMode mode) {
    *this = FlightArcSimulator(params);
    position = launchPosition;
    velocity = launchVelocity;
    _bounceDiveSuppressUntil = _bounceGravitySuppressUntil = LongAgo;
    const Vector2 flat = launchVelocity.XZ();
    if (flat.LengthSquared() > MIN_HEADING_SQR) _flatForward = flat / flat.Length();
    _startSpeed = GetStartSpeed(launchVelocity);

    _wantsDive = mode == ESkyArcMode::DIVE && params.verticalDiveEnabled && params.diveArmed;
    _glideControlGravity = params.glideControlGravity;
    _gliderForwardSpeed = params.gliderForwardSpeed;
    if (params.tiltEnabled && mode == ESkyArcMode::TILT_DIVE) {
        _glideControlGravity = params.tiltDivingGravity;
        _gliderForwardSpeed = params.tiltDivingForwardSpeed;
    } else if (params.tiltEnabled && mode == ESkyArcMode::TILT_GLIDE) {
        _glideControlGravity = params.tiltGlidingGravity;
        _gliderForwardSpeed = params.tiltGlidingForwardSpeed;
    }
}

Vector3 FlightArcSimulator::Step() {
    const float step = params.fixedDeltaTime;
    elapsedTime += step;
    if (!_hasAimTarget) TurnBy(_yaw);
    else if (elapsedTime >= _aimStartTime) TurnTowardsAimTarget();

    const float speed = _startSpeed * params.forwardSpeed * _gliderForwardSpeed * GetSpeedMultiplier();
    airborneTime += step;
    const float gravity = elapsedTime < _bounceGravitySuppressUntil
                              ? 0
                              : (params.gliderGravity + _glideControlGravity) * params.gravityForce *
                                    FlightModel::GravityRamp(params.flyingGravityRamp, airborneTime);
    const float vertical = ResolveDive(FlightModel::Glide(velocity.y, gravity, step, params.velocityLimitY));
    const float kept = Clamp01(1 - step * params.linearDamping);
    velocity = Vector3{_flatForward.x * speed, vertical, _flatForward.y * speed * params.flyForwardModifier} * kept;
    return position += velocity * step;
}

float FlightArcSimulator::ResolveDive(float gliding) {
    const bool isReleased = params.diveReleaseTime >= 0 && elapsedTime >= params.diveReleaseTime;
    if (isReleased) _diveLockedUntilRelease = false;
    const bool mayDive = !_diveLockedUntilRelease && !isReleased && elapsedTime >= FlightModel::DiveGraceSeconds;
    return dive.Step(_wantsDive && mayDive ? 1 : 0, velocity.y, gliding, elapsedTime > _bounceDiveSuppressUntil,
                     params.diveSpeed, params.fixedDeltaTime);
}

void FlightArcSimulator::TurnBy(Turn turn) {  // to the right for a positive angle
    if (turn.sine == 0 && turn.cosine == 1) return;
    _flatForward = Vector2{_flatForward.x * turn.cosine + _flatForward.y * turn.sine,
                           _flatForward.y * turn.cosine - _flatForward.x * turn.sine}
                       .Normalized();
}

void FlightArcSimulator::TurnTowardsAimTarget() {
    const Vector2 offset = (_aimTarget - position).XZ();
    const Vector2 wanted = offset.LengthSquared() > MIN_HEADING_SQR ? offset.Normalized() : Vector2();
    if (wanted == Vector2()) return;
    if (Dot(_flatForward, wanted) >= _aimYaw.cosine) {
        _flatForward = wanted;
        return;
    }
    const bool isRight = _flatForward.y * wanted.x - _flatForward.x * wanted.y >= 0;
    TurnBy({isRight ? _aimYaw.sine : -_aimYaw.sine, _aimYaw.cosine});
}

void FlightArcSimulator::SetYawRate(float degreesPerSecond) {
    _yaw = Turn::Of(degreesPerSecond * DegreesToRadians * params.fixedDeltaTime);
}

void FlightArcSimulator::SetAimTarget(Vector3 target, float maxYawDegreesPerSecond, float steerDelaySeconds) {
    _hasAimTarget = true;
    _aimTarget = target;
    _aimYaw = Turn::Of(Min(Pi, Max(0.0f, maxYawDegreesPerSecond) * DegreesToRadians * params.fixedDeltaTime));
    _aimStartTime = elapsedTime + Max(0.0f, steerDelaySeconds);
}

// The next step makes the horizontal speed anew: of the bounce only the vertical part and the pauses last.
void FlightArcSimulator::ApplyPadBoost(Vector3 padForward, float yForce) {
    constexpr float BOUNCE_Y_FORCE_SCALE = 10, DIVE_BOUNCE_EXTRA = 10, BOUNCE_DIVE_SUPPRESS_SECONDS = 1;
    const float mass = Max(params.bodyMass, 0.0001f);
    velocity.x += padForward.x / mass;
    velocity.z += padForward.z / mass;
    velocity.y = (padForward.y + BOUNCE_Y_FORCE_SCALE * yForce + DIVE_BOUNCE_EXTRA * dive.intensity) / mass;
    _bounceDiveSuppressUntil = elapsedTime + BOUNCE_DIVE_SUPPRESS_SECONDS;
    if (!dive.isDiving) return;
    dive.speedBefore = velocity.y;
    _diveLockedUntilRelease = true;
    _bounceGravitySuppressUntil = elapsedTime + BOUNCE_DIVE_SUPPRESS_SECONDS;
}

}  // namespace flumeway
