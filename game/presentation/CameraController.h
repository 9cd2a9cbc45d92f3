// The rig that carries the gameplay camera.
#pragma once

#include "engine/picture/Camera.h"
#include "game/foundation/SingletonMB.h"

namespace engine {
// Declared only, since this header holds nothing but Refs to it; the .cpp includes the full type.
class ParticleSystem;
}

namespace flumeway {

class CharController;
class DynamicSpeedEffectController;
class KoOnScreenPresenter;

class CameraController : public SingletonMB<CameraController> {
    COMPONENT_TYPE(CameraController, SingletonMB<CameraController>)

public:
    using Racer = engine::Ref<CharController>;
    using Particles = std::vector<engine::Ref<engine::ParticleSystem>>;

    // Must be set before SetCameraActive is called, which uses it without a test.
    engine::Ref<engine::Camera> camera;
    engine::Ref<KoOnScreenPresenter> koOnScreenPresenterRef;
    engine::Ref<DynamicSpeedEffectController> speedFovController;
    // In world units. The controller only holds the number and applies no limit itself.
    float animatorOptimizerDistance = 20;  // animators further away rest
    // Starts false, and no method of the controller changes it.
    bool isCameraFollowing = false;
    float AirYawRateDegPerSec = 0;

    // Gives the same reference as the public field, so it is none as long as the field is.
    engine::Ref<engine::Camera> MainCamera() const { return camera; }
    // Takes a reference, so a caller with a Ref that may be none has to test it first.
    float DistanceFromCamera(const engine::SceneObject& object) const;

    // A race.
    void InitCamera();
    void StartCamera();
    void SwitchToPlayCamera();
    void GameOverCamera();
    void Stop();
    void ResetCamera();
    void ResetRotation();
    void SetCameraActive(bool isActive);

    // Whom it follows, and how.
    void SetCameraTarget(Racer racer, engine::Ref<engine::SceneObject> follower);
    bool IsCharacterCameraTarget(Racer racer) const;
    void StartCameraAirFollow();
    void CharacterLanded();
    void CharacterLandedStartFollow();
    void FinishJump();
    void ReviveCamera();
    void SetPlayView();
    void ShakeCameraOnImpact(float seconds, float strength, int vibrato);

    // Its effects.
    void SetFlyingFx(bool on);
    void SetDivingFx(bool on);
    void SetGlidingFx(bool on);
    // The list is returned by value, so adding to it or removing from it changes only the caller's
    // copy.
    Particles GetDivingParticles() const;
    Particles GetGlidingParticles() const;
    void CamSpeedParticles();
    void StopCamSpeedParticles();
    void CamDiveParticles();
    void StopCamDiveParticles();
};

}  // namespace flumeway
