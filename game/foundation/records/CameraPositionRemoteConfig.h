// How the gameplay camera follows, and how the rider takes touches.
#pragma once

#include "game/foundation/RemoteConfigsManager.h"
#include "game/foundation/Vector3Utils.h"

namespace flumeway {

// One row of TubePositions: the camera's place and rotation for one tube type.
struct TubeCameraPosition {
    int tubeType = 0;
    SerializableVector position, rotation;
    static const engine::FieldTable& Fields();
};

// Flags start off and numbers at zero, so the record describes no working camera until its values
// are filled in.
struct CameraPositionRemoteConfig : RemoteConfig {
    using Base = RemoteConfig;

    bool IsEnabled = false;
    SerializableVector CameraAirPosition, CameraAirRotation;
    float CameraAirTransitionDuration = 0;
    float AirDeltaPosY = 0;
    float CameraLandingDuration = 0;
    float CamXFollowReaction = 0;
    // Empty by default, and nothing here keeps two rows from naming the same tubeType.
    std::vector<TubeCameraPosition> TubePositions;
    bool NewControlEnabled = false;
    float AirControlMultiplier = 0;
    float PlayerRotationWithoutChangeCameraPositionLimit = 0;  // degrees
    // Starts at 0, so code that divides by it has to make sure first that a value was set.
    float LocalCameraFollowerRotationDivider = 0;
    bool DisableControlOnJump = false;
    bool DisableControlOnLand = false;
    bool BackToCenter = false;
    float JumpRotationTime = 0;
    SerializableVector PowerUpOffsetPosition;
    float FlyingSpeed = 0;
    bool NewFlyingControlEnabled = false;
    SerializableVector CameraStartPosition, CameraStartRotation;
    static const engine::FieldTable& Fields();
};

}  // namespace flumeway
