// The rig that carries the gameplay camera. Its own object moves onto the rider, its child is the camera, whose local
// pose depends on the tube. It follows in the physics step, after the riders; flights, landings, the finish and falls
// take it over for a while. Impact shakes are laid over its pose after each frame and taken back before the next step.
//
// What it can be set to is in CameraSettings.h. Each thing that it does besides following has a class of its own, named
// in the last lines below.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/presentation/camera/AirTurn.h"
#include "game/presentation/camera/CameraPull.h"
#include "game/presentation/camera/CameraSettings.h"
#include "game/presentation/camera/ChaseCamera.h"
#include "game/presentation/camera/ClosedTubeOrbit.h"
#include "game/presentation/camera/DiveStreaks.h"
#include "game/presentation/camera/ImpactShake.h"
#include "game/presentation/camera/PoolCamera.h"
#include "game/presentation/camera/RigGlide.h"
#include "game/presentation/camera/SpeedLines.h"
#include "game/presentation/camera/WatchedRider.h"

namespace flumeway {

class CameraController : public SingletonMB<CameraController>, public CameraSettings {
    COMPONENT_TYPE(CameraController, SingletonMB<CameraController>)

public:
    static constexpr int ExecutionOrder = 1;
    using Racer = engine::Ref<CharController>;
    using Transform = engine::Ref<engine::SceneObject>;
    using Particles = std::vector<engine::Ref<engine::ParticleSystem>>;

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

    // Whom it follows, and from where.
    void SetCameraTarget(Racer charController, Transform splineFollower);
    bool IsCharacterCameraTarget(Racer charController) const;
    const WatchedRider& Watched() const { return rider; }
    bool isCameraFollowing = false;
    void SetIsRevive() { isReviveCamera = true; }
    void SetPlayView();
    void SetPowerUpOffset(bool enable);
    engine::Vector3 PowerUpOffset() const { return playerPowerUpOffset; }
    const CameraTubeTransform& GetCameraTubeTransform(TubeType type) const;
    const CameraTubeTransform& DefaultCameraTubeTransform() const { return cameraTubeTransforms.at(0); }
    float DistanceFromCamera(const engine::SceneObject& target) const;
    void GlideTo(engine::Vector3 place, float share);  // see RigGlide.h

    // The chase, which shows another pose than the rig's own during a frame.
    bool IsChaseCameraRace() const { return chase.IsChaseCameraRace(); }
    const std::string& ChaseCameraMode() const { return chase.mode; }  // of this race
    static std::string PreviewChaseCameraMode();                       // of a race that would start now
    engine::Pose GetGameplayCameraPose() const { return chase.GetGameplayCameraPose(); }
    void ApplyChaseOverrideBeforeUpdate() { chase.Apply(true); }
    void RestoreChaseOverride() { chase.RestoreLivePose(); }

    // The lens.
    engine::Ref<engine::Camera> MainCamera() const { return camera; }
    engine::Ref<engine::Camera> EffectCamera() const { return effectCamera; }
    engine::SceneObject& Lens() const { return camera->Owner(); }
    void SetCameraActive(bool isActive);
    void SetFoV(float fov);
    void ResetFoV();
    void SetFarClipPlane(float farClipPlane);
    void ResetFarClipPlane();
    void ApplyLevelGenerationClipPlanes();

    // Moments.
    void StartCameraAirFollow();
    static engine::Vector3 AirOffset();  // of the rig above a body in the air
    float AirYawRateDegPerSec() const { return airTurn.Rate(); }
    void CharacterLandedStartFollow();
    void CharacterLanded();
    void FinishJump();
    void SinkWithRider() { pool.Sink(); }
    void DiveAfterRider() { pool.Dive(); }
    void WatchStage(Transform stage) { pool.Watch(stage); }
    void GameOverCamera();
    void ReviveCamera();
    void FocusOnTarget(engine::Vector3 targetPosition);

    // Effects.
    void ShakeCameraOnImpact(float duration, float strength, int vibrato);
    void ShakeCamera(std::function<void()> onComplete, const ShakeCameraValuesClass* overrideValues = nullptr);
    void ShakeCameraOnBoost(float duration, float strength, int vibrato, float randomness,
                            std::function<void()> onComplete);
    const ImpactShake& Impact() const { return impact; }
    engine::Vector3 impactShakeOffset() const { return impact.Offset(); }
    void CamDiveParticles() { diveStreaks.Play(); }
    void StopCamDiveParticles() { diveStreaks.Stop(); }
    void CamSpeedParticles() { speedLines.Play(); }
    void StopCamSpeedParticles() { speedLines.Stop(); }
    void SetFX(engine::Ref<engine::ParticleSystem> fx, bool enable);
    void SetGlidingFx(bool enable) { SetFX(glidingFx, enable); }
    void SetFlyingFx(bool enable) { SetFX(flyingFx, enable); }
    void SetSpeedFx(bool enable) { SetFX(speedFx, enable); }
    void SetDivingFx(bool enable) { SetFX(divingFx, enable); }
    Particles GetDivingParticles() const;
    Particles GetGlidingParticles() const;
    engine::Ref<KoOnScreenPresenter> koOnScreenPresenter() const { return koOnScreenPresenterRef; }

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
    struct LensPose {
        engine::Vector3 position, rotation;  // below the rig
    };

    void OnNextLevel();
    void ResolveFollowReaction();
    void SetLevelStartView();

    static float StepSeconds();            // at the camera's pace
    float FollowFactor(float rate) const;  // share of the way in one physics step
    float Roll() const;                    // sideways shift for a rider high on the wall
    engine::Vector3 Ahead() const;         // level, as the rig looks
    void Follow();
    // The rig's place over the slide, towards whose height it makes this share of the way.
    engine::Vector3 PlaceOnSlide(const CameraTubeTransform& view, float share);
    void FollowRotation(float share = 1);  // of its usual pace
    void RememberTrackRotation();
    void PullOnSlide();

    engine::Routine AirFollow();
    void AirStep(float t);
    void SlingshotAirStep(float t);
    void PullInAir(engine::Vector3 body);
    void StayAboveSea();
    engine::Routine LandingTransition();

    void LevelRig();
    void RunShake(const ShakeCameraValuesClass& values, std::function<void()> onComplete);
    void Slide(float from, float to);

    WatchedRider rider;
    LensPose authored, wanted;  // where the lens was at first, and where it is heading
    float defaultFoV = 60, defaultFarClipPlane = 0, defaultNearClipPlane = 0;
    bool camEnabled = true;  // off while a moment owns the rig
    bool isReviveCamera = false;
    engine::RoutineHandle airFollow, landing;
    MotionGroup _cameraMotions;

    // Following on slides.
    engine::Vector3 playerPowerUpOffset;
    float cameraTargetYOffset = 0;                // above the rider's point on the slide
    float sideways = 0;                           // eased Roll
    float camPrevYaw = 0, camSmoothDeltaYaw = 0;  // the track's turn in one step
    float followSeconds = 10, viewSeconds = 10;   // since the race started, and since the view last changed
    TubeType viewOf{};
    float playerRotationWithoutChangeCameraPositionLimit = 35, localCameraFollowerRotationDivider = 30;

    RigGlide glide;
    ClosedTubeOrbit orbit;
    CameraPull slidePull{*this}, airPull{*this};
    AirTurn airTurn;
    PoolCamera pool{*this};
    ChaseCamera chase{*this};
    ImpactShake impact;
    SpeedLines speedLines;
    DiveStreaks diveStreaks;
};

}  // namespace flumeway
