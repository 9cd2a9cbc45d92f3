/*
 * Measures distances from the camera rig and switches its camera on or off. The other methods are
 * placeholders that call NOT_BUILT_YET, and those with a result then return a neutral one, false
 * or an empty list. No state passes between the methods, so their order does not matter here.
 */
#include "game/presentation/CameraController.h"

#include "engine/core/Log.h"

#include "engine/picture/ParticleSystem.h"
#include "game/presentation/DynamicSpeedEffectController.h"
#include "game/presentation/KoOnScreenPresenter.h"

namespace flumeway {

// Of the public members only camera is listed here; the other references and numbers are not.
FIELDS(CameraController, camera)

float CameraController::DistanceFromCamera(const engine::SceneObject& object) const {
    // Measured from the rig's own object, not from the camera it carries, so an offset between the
    // two is not counted.
    return engine::Distance(Owner().Position(), object.Position());
}
bool CameraController::IsCharacterCameraTarget(Racer) const {
    NOT_BUILT_YET();
    return false;
}
CameraController::Particles CameraController::GetDivingParticles() const {
    NOT_BUILT_YET();
    // An empty list, so a loop over the result does nothing.
    return {};
}
CameraController::Particles CameraController::GetGlidingParticles() const {
    NOT_BUILT_YET();
    return {};
}
void CameraController::InitCamera() { NOT_BUILT_YET(); }
void CameraController::StartCamera() { NOT_BUILT_YET(); }
void CameraController::SwitchToPlayCamera() { NOT_BUILT_YET(); }
void CameraController::GameOverCamera() { NOT_BUILT_YET(); }
void CameraController::Stop() { NOT_BUILT_YET(); }
void CameraController::ResetCamera() { NOT_BUILT_YET(); }
void CameraController::ResetRotation() { NOT_BUILT_YET(); }
// Switches only the camera component, while the rig's object stays active. The camera must be set,
// since it is used unchecked.
void CameraController::SetCameraActive(bool isActive) { camera->SetEnabled(isActive); }
void CameraController::SetCameraTarget(Racer, engine::Ref<engine::SceneObject>) { NOT_BUILT_YET(); }
void CameraController::StartCameraAirFollow() { NOT_BUILT_YET(); }
void CameraController::CharacterLanded() { NOT_BUILT_YET(); }
void CameraController::CharacterLandedStartFollow() { NOT_BUILT_YET(); }
void CameraController::FinishJump() { NOT_BUILT_YET(); }
void CameraController::ReviveCamera() { NOT_BUILT_YET(); }
void CameraController::SetPlayView() { NOT_BUILT_YET(); }
void CameraController::ShakeCameraOnImpact(float, float, int) { NOT_BUILT_YET(); }
void CameraController::SetFlyingFx(bool) { NOT_BUILT_YET(); }
void CameraController::SetDivingFx(bool) { NOT_BUILT_YET(); }
void CameraController::SetGlidingFx(bool) { NOT_BUILT_YET(); }
void CameraController::CamSpeedParticles() { NOT_BUILT_YET(); }
void CameraController::StopCamSpeedParticles() { NOT_BUILT_YET(); }
void CameraController::CamDiveParticles() { NOT_BUILT_YET(); }
void CameraController::StopCamDiveParticles() { NOT_BUILT_YET(); }

}  // namespace flumeway
