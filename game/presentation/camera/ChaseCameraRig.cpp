#include "game/presentation/camera/ChaseCameraRig.h"

#include "engine/picture/Camera.h"
#include "game/foundation/records/PresentationRecords.h"

namespace flumeway {

using namespace engine;

namespace {
constexpr float MinFlightSpeed = 3;       // metres per second; slower, it has no direction
constexpr float BankYawRateForMax = 110;  // degrees per second
constexpr float MaxFramePitchDeg = 85;
constexpr float AirLookAheadDistance = 2;
constexpr float MaxRiderCenteringDistance = 4;
constexpr float MinScreenUpSqrMagnitude = 0.000001f;
}  // namespace

float ChaseCameraRig::ClampFramePitch(float degrees) {
    return Clamp(NormalizeDegrees(degrees), -MaxFramePitchDeg, MaxFramePitchDeg);
}
float ChaseCameraRig::Blend(float rate, float deltaTime) {
    return deltaTime > 0 ? 1 - Exp(-Max(rate, 0.0f) * deltaTime) : 0;
}
float ChaseCameraRig::RollTarget(const ChaseInput& input) {
    return input.State == ChaseRiderState::Slide ? NormalizeDegrees(input.RollDeg) : 0;
}

Vector3 ChaseCameraRig::CappedViewUp(Vector3 forward, Vector3 orbitedUp, float maxTilt) {
    const Vector3 level = ProjectOnPlane(Vector3::Up(), forward);
    if (level.LengthSquared() < MinScreenUpSqrMagnitude) return orbitedUp;
    const float tilt = Clamp(SignedAngle(level, orbitedUp, forward), -maxTilt, maxTilt);
    return Quaternion::AngleAxis(tilt, forward) * level.Normalized();
}

float ChaseCameraRig::TurnAfterRider(const ChasePose& camera, Vector3 rider, float width, float turned) {
    constexpr float Near = 2, Ring = 0.95f;  // metres: nobody nearer is seen whole; half a ring's width
    constexpr float LargestRing = 0.45f;     // part of half the picture
    constexpr float Soft = 4, Most = 15;     // degrees
    const Vector3 seen = camera.LocalPoint(rider);
    const float depth = Max(seen.z, Near), side = Atan2(width, 1) * RadiansToDegrees;
    const float aside = Atan2(seen.x, depth) * RadiansToDegrees;
    const float free = side - Min(Atan2(Ring, depth) * RadiansToDegrees, LargestRing * side);
    const auto atLeast = [](float turn, float least) {  // begins softly
        const float near = Max(1 - Abs(turn - least) / Soft, 0.0f);
        return Max(turn, least) + near * near * Soft / 4;
    };
    return Clamp(-atLeast(-atLeast(turned, aside - free), -aside - free), -Most, Most);
}

ChaseCameraRig::Target ChaseCameraRig::SlideTarget(const ChaseInput& input, const Config& config, float rollDeg) {
    const bool isLikeUsual = input.IsDownwardTube && config.DownwardChase;
    const Vector3 preset = isLikeUsual ? input.NormalPresetPosition : input.PresetPosition;
    const float pitch = isLikeUsual ? input.NormalPresetPitchDeg : input.PresetPitchDeg;

    const float follow = input.IsClosedTube ? config.OrbitFollowClosed : config.OrbitFollowOpen;
    const Quaternion orbit = Quaternion::Euler(0, 0, Clamp(follow * rollDeg, -config.MaxOrbitDeg, config.MaxOrbitDeg));
    const Quaternion look = orbit * Quaternion::Euler(pitch, 0, 0);
    const Vector3 forward = look * Vector3::Forward();

    Target target;
    if (!input.IsDownwardTube || isLikeUsual)
        target.framePitchDeg = config.PitchFollow * ClampFramePitch(input.TrackPitchDeg);
    target.offset = orbit * (preset * Vector3(1, config.HeightScale, config.DistanceScale) + input.PowerUpOffset);
    target.rotation = Quaternion::LookRotation(forward, CappedViewUp(forward, look * Vector3::Up(), config.MaxTiltDeg));
    return target;
}

ChaseCameraRig::Target ChaseCameraRig::AirTarget(const ChaseInput& input, const Config& config, Vector3 velocity) {
    const float climb = velocity.LengthSquared() >= MinFlightSpeed * MinFlightSpeed ? velocity.Normalized().y : 0;
    const float dive = Clamp01(input.DiveIntensity), distance = config.AirDistance + dive * input.DivePullback;
    const float bank = -config.AirMaxBankDeg * Clamp(input.AirYawRateDegPerSec / BankYawRateForMax, -1.0f, 1.0f);

    Target target;
    target.framePitchDeg = ClampFramePitch(
        Clamp(Asin(-climb) * RadiansToDegrees * config.AirPitchFollow, -config.AirMaxPitchDeg, config.AirMaxPitchDeg));
    target.offset = {0, config.AirHeight, -distance};
    target.rotation = Quaternion::LookRotation({0, -config.AirHeight, distance + AirLookAheadDistance},
                                               Quaternion::Euler(0, 0, bank) * Vector3::Up()) *
                      Quaternion::Euler(dive * input.DivePitchAddDeg, 0, 0);
    return target;
}

Vector3 ChaseCameraRig::RiderCenteringOffset(const ChaseInput& input, const Config& config, const Target& target) {
    if (config.RiderCentering <= 0) return {};
    const Quaternion frame = Frame(target.framePitchDeg, input.RigYawDeg);
    const Vector3 rider = frame.Inverse() * (input.RiderPosition - input.Anchor);
    const Vector3 right = target.rotation * Vector3::Right();
    return right * Clamp(config.RiderCentering * Dot(rider - target.offset, right), -MaxRiderCenteringDistance,
                         MaxRiderCenteringDistance);
}

ChaseCameraRig::Target ChaseCameraRig::ComputeTarget(const ChaseInput& input, const Config& config, Vector3 velocity,
                                                     float rollDeg) {
    Target target =
        input.State == ChaseRiderState::Air ? AirTarget(input, config, velocity) : SlideTarget(input, config, rollDeg);
    target.offset += RiderCenteringOffset(input, config, target);
    return target;
}

void ChaseCameraRig::Reset() {
    _hasPose = _hasPreviousAnchor = false;
    _rollDeg = 0;
}

void ChaseCameraRig::RememberAnchor(const ChaseInput& input) {
    _previousAnchor = input.Anchor;
    _previousState = input.State;
    _hasPreviousAnchor = true;
}

void ChaseCameraRig::Seed(const ChaseInput& input, const Config& config, const ChasePose& camera) {
    _rollDeg = RollTarget(input);
    _framePitchDeg = ComputeTarget(input, config, {}, _rollDeg).framePitchDeg;
    const Quaternion toFrame = Frame(_framePitchDeg, input.RigYawDeg).Inverse();
    _localOffset = toFrame * (camera.position - input.Anchor);
    _localRotation = toFrame * camera.rotation;
    RememberAnchor(input);
    _hasPose = true;
}

ChasePose ChaseCameraRig::Place(Vector3 anchor, float rigYawDeg) const {
    const Quaternion frame = Frame(_framePitchDeg, rigYawDeg);
    return {anchor + frame * _localOffset, frame * _localRotation};
}

ChasePose ChaseCameraRig::Step(const ChaseInput& input, const Config& config, float deltaTime, float easeTimeScale) {
    Vector3 velocity;
    if (_hasPreviousAnchor && deltaTime > 0 && _previousState == input.State)
        velocity = (input.Anchor - _previousAnchor) / deltaTime;
    RememberAnchor(input);

    const float eased = deltaTime * easeTimeScale, roll = RollTarget(input);
    _rollDeg = _hasPose ? NormalizeDegrees(LerpAngle(_rollDeg, roll, Blend(config.RollDamping, eased))) : roll;
    const Target target = ComputeTarget(input, config, velocity, _rollDeg);
    const float turn = _hasPose ? Blend(config.RotationDamping, eased) : 1;
    const float move = _hasPose ? Blend(config.PositionDamping, eased) : 1;
    _framePitchDeg = Lerp(_framePitchDeg, target.framePitchDeg, turn);
    _localOffset = Lerp(_localOffset, target.offset, move);
    _localRotation = _hasPose ? Slerp(_localRotation, target.rotation, turn) : target.rotation;
    _hasPose = true;
    return Place(input.Anchor, input.RigYawDeg);
}

ChasePose ChaseCameraRig::Hold(Vector3 anchor, float rigYawDeg) {
    if (_hasPreviousAnchor) _previousAnchor = anchor;
    return Place(anchor, rigYawDeg);
}

std::array<Plane, 6> CameraFrustum::CalculatePlanes(const Matrix4& projection, const ChasePose& pose) {
    return FrustumOf(projection * Matrix4::Transform(pose.position, pose.rotation, Vector3::One()).AffineInverse());
}

}  // namespace flumeway
