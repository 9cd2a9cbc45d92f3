// The camera in closed tubes, and with a slide between it and the rider.
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/ClosedTubeOrbit.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/riders/CharacterBody.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/track/TubeSceneController.h"
#include "engine/core/Time.h"
#include "engine/picture/Renderer.h"
#include "engine/space/SlideGenerator.h"

namespace flumeway {

using namespace engine;

namespace {
constexpr float ClosedTubeOrbitEpsilonDeg = 0.01f;
constexpr float ClosedTubeOrbitFollowRate = 20;
constexpr float MaxCameraYOffset = 4.5f;
constexpr float CameraCollisionPullInSpeed = 18, CameraCollisionPullOutSpeed = 4;  // per second
constexpr float CameraCollisionDeadZone = 0.05f, CameraCollisionMinDistance = 0.0001f;
constexpr const char* ClosedTubeShellLayerName = "tubeOuter";
}  // namespace

// Whether the rider is inside a closed tube whose wall is known, and where its body is.
bool CameraController::RiderOnShell(Vector3& body) {
    if (!characterController || !playerSplineFollowerGo || !characterController->charRigidController) return false;
    if (!characterController->pathFollower || !characterController->IsOnTube()) return false;
    const Ref<TubeSceneController> tube = characterController->pathFollower->CurrentSpline();
    if (!tube || tube->GetTubeType() != TubeType::Closed || !tube->closedTubeMeshRenderer) return false;
    if (_closedTubeOrbitTube != tube) {
        const Ref<TubeGenerator> shell = tube->closedTubeMeshRenderer->GetComponent<TubeGenerator>();
        if (!shell) return false;
        _closedTubeOrbitTube = tube;
        _closedTubeShellOffset = shell->offset;
        _hasClosedTubeShellOffset = true;
    }
    body = Body().Position();
    return true;
}

Vector3 CameraController::OrbitAxis() const { return Quaternion::Euler(0, Owner().Euler().y, 0) * Vector3::Forward(); }

void CameraController::StepClosedTubeOrbit() {
    constexpr float Ease = 0.8f;  // seconds until it turns with all its speed
    Vector3 body;
    const bool wasOnShell = std::exchange(_closedTubeRiderOnShell, !IsChaseCameraRace() && RiderOnShell(body));
    shellSeconds = wasOnShell == _closedTubeRiderOnShell ? shellSeconds + StepSeconds() : 0;
    const float factor = (1 - Exp(-ClosedTubeOrbitFollowRate * StepSeconds())) * Pow(Clamp01(shellSeconds / Ease), 3);
    if (_hasClosedTubeShellOffset)
        _closedTubeAxisCenter =
            playerSplineFollowerGo->Position() + playerSplineFollowerGo->Rotation() * _closedTubeShellOffset;
    float target = 0;
    if (_closedTubeRiderOnShell) {
        const Vector3 offset = body - _closedTubeAxisCenter;
        _closedTubeRiderRadius = offset.Length();
        target = ClosedTubeOrbit::RiderAngle(offset, OrbitAxis(), _closedTubeOrbitDeg);
    }
    _closedTubeOrbitDeg = DeltaAngle(0, LerpAngle(_closedTubeOrbitDeg, target, factor));
    if (!_closedTubeRiderOnShell && Abs(_closedTubeOrbitDeg) < ClosedTubeOrbitEpsilonDeg) _closedTubeOrbitDeg = 0;
    _closedTubeOrbitActive = _hasClosedTubeShellOffset && (_closedTubeRiderOnShell || _closedTubeOrbitDeg != 0);
}

// In the air; what is left of the turn is the rig's roll.
float CameraController::EaseOutClosedTubeOrbit() {
    _closedTubeRiderOnShell = _closedTubeOrbitActive = false;
    _closedTubeOrbitDeg =
        DeltaAngle(0, LerpAngle(_closedTubeOrbitDeg, 0, 1 - Exp(-ClosedTubeOrbitFollowRate * StepSeconds())));
    if (Abs(_closedTubeOrbitDeg) < ClosedTubeOrbitEpsilonDeg) _closedTubeOrbitDeg = 0;
    return _closedTubeOrbitDeg;
}

void CameraController::ResetClosedTubeOrbit(bool levelRig) {
    _closedTubeOrbitDeg = 0;
    _closedTubeOrbitActive = _closedTubeRiderOnShell = false;
    if (!levelRig) return;
    const Vector3 angles = Owner().LocalEuler();
    Owner().SetLocalEuler({angles.x, angles.y, 0});
}

Vector3 CameraController::OrbitedPosition(Vector3 position) const {
    if (!_closedTubeOrbitActive) return position;
    return ClosedTubeOrbit::OrbitAround(position, _closedTubeAxisCenter, OrbitAxis(), _closedTubeOrbitDeg);
}

float CameraController::ClosedTubeLift() const {
    if (!characterController->charRigidController) return 0;
    if (!_closedTubeRiderOnShell)
        return Min(Abs(playerSplineFollowerGo->Position().y - Body().Position().y), MaxCameraYOffset);
    // Not beyond the axis: wide tubes would push a rider on their sides out of the picture.
    const float toAxis = _closedTubeShellOffset.Length();
    return Clamp(_closedTubeRiderRadius - toAxis, -MaxCameraYOffset, Min(toAxis, MaxCameraYOffset));
}

// Keeps slides out of the way from the origin to the wanted place: quick to draw the camera in, slow to let it out.
bool CameraController::Pull(Vector3 origin, Vector3 desired, float& pull, LayerMask layers, float seconds,
                            Vector3& result) const {
    const Vector3 way = desired - origin;
    const float length = way.Length();
    if (length <= CameraCollisionMinDistance) return false;
    const Vector3 direction = way / length;
    float target = 0;
    RaceHit hit;
    const float radius = Max(cameraCollisionRadius, 0.001f);
    if (layers.bits && RacePhysics::SphereCast(origin, radius, direction, hit, length, layers, TriggerRule::Ignore)) {
        const float clearance = Max(cameraCollisionSkin, radius + camera->nearPlane);
        target = Clamp(length - Max(hit.distance - clearance, 0.0f), 0.0f, length);
        if (target < CameraCollisionDeadZone) target = 0;
    }
    const float rate = target > pull ? CameraCollisionPullInSpeed : CameraCollisionPullOutSpeed;
    pull += (target - pull) * Clamp01(1 - Exp(-rate * seconds));
    if (pull <= CameraCollisionMinDistance) return false;
    result = origin + direction * Max(length - pull, 0.0f);
    return true;
}

void CameraController::PullOnSlide() {
    if (!camera || !characterController->IsOnTube() || !tubeCollisionLayerMask.bits) return;
    Vector3 place;
    if (Pull(Owner().Position(), Lens().Position(), _cameraCollisionPull, tubeCollisionLayerMask, StepSeconds(), place))
        Lens().SetPosition(place);
}

void CameraController::PullInAir(Vector3 body) {
    if (!camera || !tubeCollisionLayerMask.bits) return;
    const int shellLayer = Layers::Find(ClosedTubeShellLayerName);
    const LayerMask shell{shellLayer >= 0 ? 1u << shellLayer : 0};
    const Vector3 way = Lens().Position() - body;
    const float length = way.Length();
    RaceHit hit;
    LayerMask layers;  // none, unless a closed tube hides the rider
    if (length > CameraCollisionMinDistance && shell.bits &&
        RacePhysics::Raycast(body, way / length, hit, length, shell, TriggerRule::Ignore))
        layers.bits = tubeCollisionLayerMask.bits | shell.bits;
    Vector3 place;
    if (Pull(body, Lens().Position(), _airCameraCollisionPull, layers, StepSeconds(), place)) Lens().SetPosition(place);
}

}  // namespace flumeway
