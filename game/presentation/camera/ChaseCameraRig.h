// The pose of a camera that chases a rider: behind it on the slide, turned with the slide's pitch and with the rider's
// way round it; behind and above it in the air. Offset and turn are kept in a frame that moves along with the rider,
// and are eased there, so speed never leaves the camera behind. Angles are in degrees, distances in metres.
#pragma once

#include "engine/core/Maths.h"

#include <array>

namespace flumeway {

struct ChaseCameraRemoteConfig;

enum class ChaseRiderState { Slide = 0, Air = 1 };

struct ChaseInput {
    ChaseRiderState State = ChaseRiderState::Slide;
    engine::Vector3 Anchor;  // the frame's origin
    float RigYawDeg = 0;     // the frame's yaw
    engine::Vector3 RiderPosition;

    // On the slide.
    float TrackPitchDeg = 0;
    float RollDeg = 0;  // of the rider, round the slide
    bool IsClosedTube = false, IsDownwardTube = false;
    engine::Vector3 PresetPosition, NormalPresetPosition;  // for this kind of slide, and for the usual one
    float PresetPitchDeg = 0, NormalPresetPitchDeg = 0;
    engine::Vector3 PowerUpOffset;

    // In the air.
    float DiveIntensity = 0;                      // 0 to 1
    float DivePitchAddDeg = 0, DivePullback = 0;  // at a full dive
    float AirYawRateDegPerSec = 0;
};

using ChasePose = engine::Pose;

class ChaseCameraRig {
public:
    using Config = ChaseCameraRemoteConfig;

    // What the camera strives for: a pitch of the frame, and a place and a turn inside it.
    struct Target {
        float framePitchDeg = 0;
        engine::Vector3 offset;
        engine::Quaternion rotation;
    };

    bool HasPose() const { return _hasPose; }
    void Reset();  // the next step is at its target at once
    void Seed(const ChaseInput& input, const Config& config, const ChasePose& camera);  // goes on from this pose
    ChasePose Step(const ChaseInput& input, const Config& config, float deltaTime, float easeTimeScale);
    ChasePose Hold(engine::Vector3 anchor, float rigYawDeg);  // moves along without easing
    void RememberAnchor(const ChaseInput& input);

    static Target ComputeTarget(const ChaseInput& input, const Config& config, engine::Vector3 velocity, float rollDeg);
    static Target SlideTarget(const ChaseInput& input, const Config& config, float rollDeg);
    static Target AirTarget(const ChaseInput& input, const Config& config, engine::Vector3 velocity);
    // Sideways, towards the rider.
    static engine::Vector3 RiderCenteringOffset(const ChaseInput& input, const Config& config, const Target& target);
    // The camera's up: as it is in orbit, but leaning no further from the frame's than it may.
    static engine::Vector3 CappedViewUp(engine::Vector3 forward, engine::Vector3 orbitedUp, float maxTilt);
    // Degrees to the right, from these on, by which the camera must turn lest the picture's side cuts the rider; `width`:
    // of half the picture, a metre before the eye.
    static float TurnAfterRider(const ChasePose& camera, engine::Vector3 rider, float width, float turned);
    static float RollTarget(const ChaseInput& input);
    static float ClampFramePitch(float degrees);
    static engine::Quaternion Frame(float pitch, float yaw) { return engine::Quaternion::Euler(pitch, yaw, 0); }
    static float Blend(float rate, float deltaTime);  // share of the way that is made in this time
    static float NormalizeDegrees(float degrees) { return engine::DeltaAngle(0, degrees); }

private:
    ChasePose Place(engine::Vector3 anchor, float rigYawDeg) const;

    bool _hasPose = false, _hasPreviousAnchor = false;
    float _framePitchDeg = 0, _rollDeg = 0;
    engine::Vector3 _localOffset, _previousAnchor;
    engine::Quaternion _localRotation;
    ChaseRiderState _previousState = ChaseRiderState::Slide;
};

struct CameraFrustum {
    // What a camera would see from a pose in which no camera stands.
    static std::array<engine::Plane, 6> CalculatePlanes(const engine::Matrix4& projection, const ChasePose& pose);
};

}  // namespace flumeway
