// What the author of the gameplay camera sets; see CameraController.h. Angles are in degrees, distances in metres.
#pragma once

#include "engine/picture/Camera.h"

namespace engine {
class ParticleSystem;
}

namespace flumeway {

class CameraFOVAdjustment;
class DynamicSpeedEffectController;
class KoOnScreenPresenter;
enum class TubeType;

// Where the camera stands, seen from the rig, while the rider is in a tube of this type.
struct CameraTubeTransform {
    TubeType tubeType{};
    engine::Vector3 position, rotation;
    static const engine::FieldTable& Fields();
};

struct ShakeCameraValuesClass {
    float duration = 2.25f, strength = 1, randomness = 90;
    int vibrato = 10;
    static const engine::FieldTable& Fields();
};

struct CameraSettings {
    engine::Ref<engine::Camera> camera, effectCamera;
    engine::Ref<CameraFOVAdjustment> cameraFOVAdjustment;
    engine::Ref<DynamicSpeedEffectController> speedFovController;
    engine::Ref<KoOnScreenPresenter> koOnScreenPresenterRef;
    engine::Ref<engine::ParticleSystem> speedFx, flyingFx, glidingFx, divingFx;
    std::vector<CameraTubeTransform> cameraTubeTransforms;  // the first is the default

    // Single views.
    engine::Vector3 levelStartDefaultPosition{0.5f, 3, -5.5f}, levelStartDefaultRotation{27, 0, 0};
    engine::Vector3 startCameraControllerPosition{3.66f, 2.59f, -2.41f},
        startCameraControllerRotation{-6.774f, -31.279f, 0};
    engine::Vector3 startCameraLocalRotation{32, 3, 0};
    engine::Vector3 failScreeCamLocalPos, failScreenCamLocalRot;
    engine::Vector3 flightPosition{0, 7, -14};      // round who dives into the pool, while he flies: past the podium
    engine::Vector3 divePosition{0, 2.4f, -5.6f};   // when he hits the water
    engine::Vector3 poolPosition{0, 2, -5};         // and below its surface
    engine::Vector3 stagePosition{0, 3.7f, -8.8f};  // in front of who is celebrated
    float stageLookHeight = 3.6f, stageFieldOfView = 54;
    engine::Vector3 airPosition{0, 5, -3}, airRotation{40, 0, 0};
    engine::Vector3 slingshotAirPosition{0, 0, -4}, slingshotAirRotation{10, 0, 0}, slingshotAirDeltaPos{0, 1.4f, 0};

    // How it follows; rates per second.
    float cameraSmoothFollowRot = 0, camXFollowReaction = 0, camSmoothDeltaRotSpeed = 0;
    float camDriftK = 1;  // divides the lead into a bend
    float jumpTransitionSpeed = 1.5f, landingTransitionSpeed = 1.5f;
    float gameFeelAirMaxPitchDeg = 75;
    float animatorOptimizerDistance = 20;  // animators further away rest
    engine::LayerMask tubeCollisionLayerMask;
    float cameraCollisionRadius = 0.1f, cameraCollisionSkin = 0.25f;
    ShakeCameraValuesClass shakeCameraValues;
    float shakeDuration = 0.5f;  // of the move to the view of a fall
    float slideAnimationDuration = 0.3f, slideAnimationDistance = 5;
};

}  // namespace flumeway
