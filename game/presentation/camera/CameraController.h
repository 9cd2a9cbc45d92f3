// The rig that carries the gameplay camera. Its own object moves onto the rider, its child is the camera, whose local
// pose depends on the tube. It follows in the physics step, after the riders; flights, landings, the finish and falls
// take it over for a while. Impact shakes are laid over its pose after each frame and taken back before the next step.
//
// The .cpp files are named for what they hold: Tubes, Moments, Effects.
#pragma once

#include "engine/picture/Camera.h"
#include "game/foundation/SingletonMB.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/presentation/camera/ChaseCamera.h"

namespace engine {
class ParticleSystem;
}

namespace flumeway {

class CameraFOVAdjustment;
class CharController;
class DynamicSpeedEffectController;
class KoOnScreenPresenter;
class TubeSceneController;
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

class CameraController : public SingletonMB<CameraController> {
    COMPONENT_TYPE(CameraController, SingletonMB<CameraController>)

public:
    static constexpr int ExecutionOrder = 1;
    using Racer = engine::Ref<CharController>;
    using Transform = engine::Ref<engine::SceneObject>;
    using Particles = std::vector<engine::Ref<engine::ParticleSystem>>;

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
    engine::Vector3 divePosition{0, 4, -7};         // round the rider on the way into the pool
    engine::Vector3 poolPosition{0, 2, -5.6f};      // and below its surface
    engine::Vector3 stagePosition{0, 3.7f, -8.8f};  // in front of who is celebrated
    float stageLookHeight = 3.2f, stageFieldOfView = 54;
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

    engine::Ref<engine::Camera> MainCamera() const { return camera; }
    engine::Ref<engine::Camera> EffectCamera() const { return effectCamera; }
    engine::Ref<KoOnScreenPresenter> koOnScreenPresenter() const { return koOnScreenPresenterRef; }
    bool isCameraFollowing = false;
    float AirYawRateDegPerSec = 0;  // how fast the rider turns in the air

    // A race, in this order; ResetCamera and PrepareForMainMenuView lead out of it.
    void InitCamera();
    void StartCamera();
    void SwitchToPlayCamera();
    void SetFollowFunction() { SwitchToPlayCamera(); }
    void ResetCamera();
    void ResetPosition();
    void ResetRotation();
    void PrepareForMainMenuView();
    void CancelCameraMotion();
    void TrackCameraMotion(engine::TweenHandle motion) { _cameraMotions.Track(motion); }  // to be cancelled with them
    void Stop() { CancelCameraMotion(); }

    // Whom it follows.
    void SetCameraTarget(Racer charController, Transform splineFollower);
    bool IsCharacterCameraTarget(Racer charController) const;
    void SetPlayView();
    void SetPowerUpOffset(bool enable);
    void SetIsRevive() { isReviveCamera = true; }
    float DistanceFromCamera(const engine::SceneObject& target) const;
    const CameraTubeTransform& GetCameraTubeTransform(TubeType type) const;
    const CameraTubeTransform& DefaultCameraTubeTransform() const { return cameraTubeTransforms.at(0); }

    // The chase, which shows another pose than the rig's own during a frame; see ChaseCamera.h.
    bool IsChaseCameraRace() const { return chase.IsChaseCameraRace(); }
    const std::string& ChaseCameraMode() const { return chase.mode; }  // of this race
    static std::string PreviewChaseCameraMode();                       // of a race that would start now
    engine::Pose GetGameplayCameraPose() const { return chase.GetGameplayCameraPose(); }
    void ApplyChaseOverrideBeforeUpdate() { chase.Apply(true); }
    void RestoreChaseOverride() { chase.RestoreLivePose(); }

    // The lens.
    void SetCameraActive(bool isActive);
    void SetFoV(float fov);
    void ResetFoV();
    void SetFarClipPlane(float farClipPlane);
    void ResetFarClipPlane();
    void ApplyLevelGenerationClipPlanes();

    // Moments.
    void StartCameraAirFollow();
    void CharacterLandedStartFollow();
    void CharacterLanded();
    void FinishJump();
    void DiveAfterRider();             // into the pool, in one step
    void WatchStage(Transform stage);  // who sits there looks at the camera
    void GameOverCamera();
    void ReviveCamera();
    void FocusOnTarget(engine::Vector3 targetPosition);

    // Effects.
    void ShakeCameraOnImpact(float duration, float strength, int vibrato);
    void ShakeCamera(std::function<void()> onComplete, const ShakeCameraValuesClass* overrideValues = nullptr);
    void ShakeCameraOnBoost(float duration, float strength, int vibrato, float randomness,
                            std::function<void()> onComplete);
    engine::Vector3 impactShakeOffset() const { return _impactShakeOffset; }
    void CamDiveParticles();
    void StopCamDiveParticles();
    void CamSpeedParticles();
    void StopCamSpeedParticles();
    void SetFX(engine::Ref<engine::ParticleSystem> fx, bool enable);
    void SetGlidingFx(bool enable) { SetFX(glidingFx, enable); }
    void SetFlyingFx(bool enable) { SetFX(flyingFx, enable); }
    void SetSpeedFx(bool enable) { SetFX(speedFx, enable); }
    void SetDivingFx(bool enable) { SetFX(divingFx, enable); }
    Particles GetDivingParticles() const;
    Particles GetGlidingParticles() const;

    // The menus' way from screen to screen.
    void SlideInLeft();
    void SlideInRight();
    void SlideOutRight();
    void SlideOutLeft();

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnPhysicsStep() override;
    void OnLateFrame() override;
    void OnDisable() override;

private:
    friend class ChaseCamera;
    static engine::Vector3 AirOffset();  // of the rig above a body in the air
    engine::SceneObject& Lens() const { return camera->Owner(); }
    engine::SceneObject& Body() const;  // of the followed rider
    Transform Visual() const;           // what is seen of it
    float DiveIntensity() const;
    float FollowFactor(float rate) const;  // share of the way in one physics step
    float Roll() const;                    // sideways shift for a rider high on the wall
    void OnNextLevel();
    void ResolveFollowReaction();
    void SetLevelStartView();
    void Follow();
    void FollowRotation(float share = 1);  // of its usual pace
    void RememberTrackRotation();
    float StepSeconds() const;  // at the camera's pace
    // The rig goes on as it moved and turns towards the place, the more the larger the share; at 1 it is there. So no
    // change of what it follows is a jolt.
    void GlideTo(engine::Vector3 place, float share);

    // Closed tubes, and slides between the rider and the camera.
    bool RiderOnShell(engine::Vector3& body);
    void StepClosedTubeOrbit();
    float EaseOutClosedTubeOrbit();
    void ResetClosedTubeOrbit(bool levelRig);
    engine::Vector3 OrbitAxis() const;
    engine::Vector3 OrbitedPosition(engine::Vector3 position) const;
    float ClosedTubeLift() const;
    float ClosedTubeRigRoll() const { return _closedTubeOrbitActive ? _closedTubeOrbitDeg : 0; }
    bool Pull(engine::Vector3 origin, engine::Vector3 desired, float& pull, engine::LayerMask layers, float seconds,
              engine::Vector3& result) const;
    void PullOnSlide();
    void PullInAir(engine::Vector3 body);

    engine::Routine AirFollow();
    engine::Routine LandingTransition();
    engine::Routine FinishFollow();
    engine::Routine StageFollow(Transform stage);
    void Circle(float degreesPerSecond);
    void StandByPool(engine::Vector3 stand, float share);
    void AirStep(float t);
    void StayAboveSea();
    void SlingshotAirStep(float t);
    void SampleAirYaw(float yaw);
    void ForgetAirYaw();

    void RunShake(const ShakeCameraValuesClass& values, std::function<void()> onComplete);
    void ApplyImpactShake();
    void TakeBackImpactShake();
    void DriveDiveEffect();
    void AlignSpeedLines();
    void RestoreSpeedLines();
    engine::Ref<engine::ParticleSystem> SpeedLines();
    void Slide(float from, float to);

    Racer characterController;
    Transform playerSplineFollowerGo;
    bool camEnabled = true;  // off while a moment owns the rig
    bool isReviveCamera = false;
    float defaultFoV = 60, defaultFarClipPlane = 0, defaultNearClipPlane = 0;
    engine::Vector3 cameraLocalPositionCache, cameraLocalRotationCache;
    engine::Vector3 cameraLocalPositionTarget, cameraLocalRotationTarget;
    float cameraTargetYOffset = 0;  // above the follower
    engine::Vector3 playerPowerUpOffset;
    float camPrevYaw = 0, camSmoothDeltaYaw = 0;  // the track's turn in one step
    engine::Vector3 rigStep;                      // the way that it expects to go in a step, as of the time below
    engine::Vector3 rigAim;                       // where it was to be then
    double rigMovedAt = -1;
    float followSeconds = 10, viewSeconds = 10;  // since the race started, and since the view last changed
    TubeType viewOf{};
    float sideways = 0;  // eased Roll
    float playerRotationWithoutChangeCameraPositionLimit = 35, localCameraFollowerRotationDivider = 30;
    engine::RoutineHandle airFollow, landing, finishFollow;
    bool isUnderWater = false;
    MotionGroup _cameraMotions;
    ChaseCamera chase{*this};

    float _closedTubeOrbitDeg = 0;  // about the tube's axis
    bool _closedTubeOrbitActive = false, _closedTubeRiderOnShell = false, _hasClosedTubeShellOffset = false;
    engine::Ref<TubeSceneController> _closedTubeOrbitTube;
    engine::Vector3 _closedTubeShellOffset, _closedTubeAxisCenter;
    float _closedTubeRiderRadius = 0;
    float shellSeconds = 10;  // since the rider came onto a closed tube's wall, or left it
    float _cameraCollisionPull = 0, _airCameraCollisionPull = 0;  // metres

    bool _hasAirYawSample = false;
    float _prevAirYaw = 0, _smoothedAirYawRateDegPerSec = 0;

    engine::Vector3 _impactShakeOffset, _impactShakeOffsetApplied;
    engine::TweenHandle _impactShakeHandle;
    Particles _divingFxSystems;
    std::vector<float> _divingFxBaseRates;
    engine::Ref<engine::ParticleSystem> _speedLineFx;
    engine::Vector3 _speedFxAuthoredLocalPosition, _speedLineFxAuthoredLocalPosition;
    bool _shouldAlignSpeedLinesToPlayer = true;
};

}  // namespace flumeway
