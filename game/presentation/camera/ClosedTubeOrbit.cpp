/*
 * Keeps an angle that follows the rider round the wall of a closed tube, and turns camera
 * positions by it. Step finds the tube, places its axis, measures the rider's angle and eases the
 * kept one towards it. Roll, Turned and Lift then read what the last Step left. Off the wall the
 * target is zero, and the axis of the last known tube still serves for the way back. EaseOut and
 * Reset take the angle down without that axis.
 */
#include "game/presentation/camera/ClosedTubeOrbit.h"

#include "engine/picture/Renderer.h"
#include "engine/space/SlideGenerator.h"
#include "game/presentation/camera/WatchedRider.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {
constexpr float ClosedTubeOrbitEpsilonDeg = 0.01f;
constexpr float ClosedTubeOrbitFollowRate = 20;
constexpr float MaxCameraYOffset = 4.5f;
}  // namespace

// Measures in the plane across the axis, so neither the slope of the tube nor the rider's place
// along it counts. If the tube stands upright or he is on the axis, one of the two directions
// vanishes and the fallback is returned.
float ClosedTubeOrbit::RiderAngle(Vector3 riderOffset, Vector3 axis, float fallbackDeg) {
    const bool hasAxis = axis.LengthSquared() >= std::numeric_limits<float>::min();
    const Vector3 down = hasAxis ? ProjectOnPlane(Vector3::Down(), axis) : Vector3::Down();
    const Vector3 offset = hasAxis ? ProjectOnPlane(riderOffset, axis) : riderOffset;
    if (down.LengthSquared() < MinPlaneSqrMagnitude || offset.LengthSquared() < MinPlaneSqrMagnitude)
        return fallbackDeg;
    return SignedAngle(down, offset, axis);
}

Vector3 ClosedTubeOrbit::OrbitAround(Vector3 position, Vector3 center, Vector3 axis, float angleDeg) {
    return center + Quaternion::AngleAxis(angleDeg, axis) * (position - center);
}

// True inside a closed tube whose wall is known.
bool ClosedTubeOrbit::FindShell(const WatchedRider& rider) {
    if (!rider.IsComplete() || !rider.HasBody()) return false;
    const CharController& character = *rider.characterController;
    if (!character.pathFollower || !character.IsOnTube()) return false;
    const Ref<TubeSceneController> tube = character.pathFollower->CurrentSpline();
    if (!tube || tube->GetTubeType() != TubeType::Closed || !tube->closedTubeMeshRenderer) return false;
    // The offset of this tube is known already, so the search for its generator is spared.
    if (_closedTubeOrbitTube == tube) return true;
    const Ref<TubeGenerator> shell = tube->closedTubeMeshRenderer->GetComponent<TubeGenerator>();
    if (!shell) return false;
    _closedTubeOrbitTube = tube;
    _closedTubeShellOffset = shell->offset;
    return _hasClosedTubeShellOffset = true;
}

void ClosedTubeOrbit::Step(const WatchedRider& rider, Vector3 axis, float seconds, bool mayTurn) {
    constexpr float Ease = 0.8f;  // seconds until it turns with all its speed
    // FindShell is not asked while turning is forbidden, and the rider then counts as off the
    // wall.
    const bool wasOnShell = std::exchange(_closedTubeRiderOnShell, mayTurn && FindShell(rider));
    // The clock restarts both when he comes onto the wall and when he leaves it, so both turns
    // begin softly.
    shellSeconds = wasOnShell == _closedTubeRiderOnShell ? shellSeconds + seconds : 0;
    // Still done after he has left the wall, as the camera turns back about this moving centre.
    if (_hasClosedTubeShellOffset) {
        const SceneObject& follower = *rider.playerSplineFollowerGo;
        _closedTubeAxisCenter = follower.Position() + follower.Rotation() * _closedTubeShellOffset;
    }
    float target = 0;
    if (_closedTubeRiderOnShell) {
        const Vector3 offset = rider.Body().Position() - _closedTubeAxisCenter;
        _closedTubeRiderRadius = offset.Length();
        // The present angle is the fallback, so the camera holds still where none can be measured.
        target = RiderAngle(offset, axis, _closedTubeOrbitDeg);
    }
    // In a step of 0.02 seconds the first part is 1 - Exp(-0.4) = 0.33. At 0.4 seconds on the wall
    // the second is 0.5 cubed, 0.125, so about 4% of the gap is closed.
    const float factor = (1 - Exp(-ClosedTubeOrbitFollowRate * seconds)) * Pow(Clamp01(shellSeconds / Ease), 3);
    // Takes the short way round, from 170 to -170 through 180, and DeltaAngle brings the result
    // back into half a turn either way.
    _closedTubeOrbitDeg = DeltaAngle(0, LerpAngle(_closedTubeOrbitDeg, target, factor));
    // Easing never quite arrives. Without this snap the orbit would stay active for good.
    if (!_closedTubeRiderOnShell && Abs(_closedTubeOrbitDeg) < ClosedTubeOrbitEpsilonDeg) _closedTubeOrbitDeg = 0;
    _closedTubeOrbitActive = _hasClosedTubeShellOffset && (_closedTubeRiderOnShell || _closedTubeOrbitDeg != 0);
}

float ClosedTubeOrbit::EaseOut(float seconds) {
    // From here Roll and Turned give no turn, so the caller has to use the returned angle.
    _closedTubeRiderOnShell = _closedTubeOrbitActive = false;
    const float share = 1 - Exp(-ClosedTubeOrbitFollowRate * seconds);
    _closedTubeOrbitDeg = DeltaAngle(0, LerpAngle(_closedTubeOrbitDeg, 0, share));
    if (Abs(_closedTubeOrbitDeg) < ClosedTubeOrbitEpsilonDeg) _closedTubeOrbitDeg = 0;
    return _closedTubeOrbitDeg;
}

void ClosedTubeOrbit::Reset() {
    _closedTubeOrbitDeg = 0;
    _closedTubeOrbitActive = _closedTubeRiderOnShell = false;
}

Vector3 ClosedTubeOrbit::Turned(Vector3 position, Vector3 axis) const {
    return _closedTubeOrbitActive ? OrbitAround(position, _closedTubeAxisCenter, axis, _closedTubeOrbitDeg) : position;
}

float ClosedTubeOrbit::Lift(const WatchedRider& rider) const {
    if (!rider.HasBody()) return 0;
    if (!_closedTubeRiderOnShell)
        return Min(Abs(rider.playerSplineFollowerGo->Position().y - rider.Body().Position().y), MaxCameraYOffset);
    // Not beyond the axis: wide tubes would push a rider on their sides out of the picture.
    const float toAxis = _closedTubeShellOffset.Length();
    // A rider nearer to the axis than the slide's own point lowers the camera: 2.6 metres out of 3
    // give -0.4.
    return Clamp(_closedTubeRiderRadius - toAxis, -MaxCameraYOffset, Min(toAxis, MaxCameraYOffset));
}

}  // namespace flumeway
