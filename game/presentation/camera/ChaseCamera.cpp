#include "game/presentation/camera/ChaseCamera.h"

#include "engine/core/Profiler.h"
#include "engine/core/Time.h"
#include "engine/scene/SmoothMotion.h"
#include "game/foundation/FeatureConfiguration.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/TutorialSlowMotion.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(ChaseCameraEarlyUpdate)

namespace {

constexpr float MaxChaseStep = 0.1f;                        // seconds
constexpr float DivePitchAddDeg = 25, DivePullback = 1.5f;  // at a full dive

const ChaseCameraRemoteConfig& ChaseConfig() { return FeatureManager::Configuration().ChaseCamera.Config(); }

Routine RestoreAtFrameEnds(Ref<CameraController> rig) {
    for (;;) {
        co_await EndOfFrame();
        rig->RestoreChaseOverride();
    }
}

}  // namespace

void ChaseCameraOverride::SaveLive(const SceneObject& camera, Vector3 appliedShake) {
    _liveLocalPosition = camera.LocalPosition() - appliedShake;
    _liveLocalRotation = camera.LocalRotation();
}
ChasePose ChaseCameraOverride::GetLiveWorldPose(const SceneObject& camera) const {
    const Ref<SceneObject> parent = camera.Parent();
    if (!parent) return {_liveLocalPosition, _liveLocalRotation};
    return {parent->ToWorld(_liveLocalPosition), parent->Rotation() * _liveLocalRotation};
}
void ChaseCameraOverride::Write(SceneObject& camera, const ChasePose& pose, Vector3 appliedShake) {
    camera.SetPlace(pose.position, pose.rotation);
    camera.SetLocalPosition(camera.LocalPosition() + appliedShake);
    isApplied = true;
}
void ChaseCameraOverride::Restore(SceneObject& camera, Vector3 appliedShake) {
    if (std::exchange(isApplied, false)) camera.SetLocalPlace(_liveLocalPosition + appliedShake, _liveLocalRotation);
}
ChasePose ChaseCameraOverride::GetGameplayPose(const SceneObject& camera, Vector3 appliedShake) const {
    const Ref<SceneObject> parent = camera.Parent();
    if (!isApplied || !parent) return {camera.Position(), camera.Rotation()};
    return {parent->ToWorld(_liveLocalPosition + appliedShake), parent->Rotation() * _liveLocalRotation};
}

void ChaseCameraEarlyUpdate::OnFrame() {
    if (_owner) _owner->ApplyChaseOverrideBeforeUpdate();
}

ChaseCamera::ChaseCamera(CameraController& rig) : rig(rig), _chaseCollisionPull(rig) {}

bool ChaseCamera::DecideChaseRace(std::string& mode) {
    ChaseGateInput input;
    if (FeatureManager::HasConfiguration()) {
        input.ConfigEnabled = ChaseConfig().GetIsEnabledValue();
        input.FirstTimeAppearance = ChaseConfig().GetFirstTimeAppearanceValue();
    }
    input.CurrentLevel = FeatureManager::CurrentLevel();
    input.ForceChase = *ChaseCameraDebug::ForceChase;
    input.ForceOff = *ChaseCameraDebug::ForceOff;
    const Ref<LevelManager> levels = LevelManager::Registered();
    input.IsNormalMode = levels && levels->Mode == LevelMode::Normal;
    return ChaseCameraGate::Decide(input, mode);
}

void ChaseCamera::BeginChaseRace() {
    RestoreLivePose();
    _chaseThisRace = DecideChaseRace(mode);
    _chaseHandedOver = false;
    before = latest = {};
    _chaseSession.Reset(false);
    _chaseRig.Reset();
    SetChaseEarlyUpdate(_chaseThisRace);
}
void ChaseCamera::EndChaseRace() {
    RestartChaseRig();
    _chaseThisRace = false;
    SetChaseEarlyUpdate(false);
}
void ChaseCamera::RestartChaseRig() {
    RestoreLivePose();
    _chaseSession.Reset(false);
    _chaseRig.Reset();
}
void ChaseCamera::ResetChaseForRevive() {
    RestoreLivePose();
    _chaseHandedOver = false;
    latest = {};  // so it steps before the next picture
    _chaseSession.Reset(true);
    _chaseRig.Reset();
}
void ChaseCamera::HandOverChase() {
    RestoreLivePose();
    _chaseHandedOver = true;
}

void ChaseCamera::SetChaseEarlyUpdate(bool enable) {
    if (enable && !_chaseEarlyUpdate) {
        _chaseEarlyUpdate = &rig.Owner().AddComponent<ChaseCameraEarlyUpdate>();
        _chaseEarlyUpdate->Bind(&rig);
    }
    if (_chaseEarlyUpdate) _chaseEarlyUpdate->SetEnabled(enable);
}

void ChaseCamera::RestoreLivePose() {
    if (rig.camera) _chaseOverride.Restore(rig.Lens(), rig.Impact().Applied());
}
ChasePose ChaseCamera::GetGameplayCameraPose() const {
    return rig.camera ? _chaseOverride.GetGameplayPose(rig.Lens(), rig.Impact().Applied()) : ChasePose();
}

void ChaseCamera::Apply(bool beforeUpdate) {
    if (!_chaseThisRace || !rig.camera) return;
    if (!_chaseEndOfFrameRoutine.IsRunning()) _chaseEndOfFrameRoutine = rig.StartRoutine(RestoreAtFrameEnds(&rig));
    RestoreLivePose();
    SceneObject& lens = rig.Lens();
    const Vector3 shake = rig.Impact().Applied();
    _chaseOverride.SaveLive(lens, shake);
    const ChasePose live = _chaseOverride.GetLiveWorldPose(lens);
    if (const double now = Time::PhysicsNow(); now > latest.time) {
        const float sinceLast = latest.time < 0 ? Time::FixedStep() : Min(float(now - latest.time), MaxChaseStep);
        before = std::exchange(latest, {latest.pose, now});
        Step(sinceLast, live);
        liveBefore = live;
        if (before.time < 0) before = latest;
    }
    if (_chaseSession.IsActive()) {
        if (!beforeUpdate || !_chaseHandedOver)
            _chaseOverride.Write(lens, beforeUpdate ? latest.pose : WithRider(Shown()), shake);
    } else if (!beforeUpdate && _chaseSession.IsBlendingOut(Time::Now())) {
        _chaseOverride.Write(lens, Blended(live, _chaseSession.BlendOutWeight(Time::Now())), shake);
    }
}

// Between the last two steps, as all that moves in physics steps is drawn.
ChasePose ChaseCamera::Shown() const {
    const double behind = double((1 - SmoothMotion::ShownPart()) * Time::FixedStep()), way = latest.time - before.time;
    const float part = way > 0 ? Clamp01(float(1 - behind / way)) : 1;
    return {Lerp(before.pose.position, latest.pose.position, part),
            Slerp(before.pose.rotation, latest.pose.rotation, part)};
}

// He may swing from wall to wall faster than the camera follows.
ChasePose ChaseCamera::WithRider(const ChasePose& pose) {
    constexpr float BackRate = 5;  // per second
    turned *= Exp(-BackRate * Time::Delta());
    const WatchedRider& watched = rig.Watched();
    if (watched.IsComplete() && watched.characterController->IsOnTube()) {
        const float width = Tan(rig.camera->fieldOfView * 0.5f * DegreesToRadians) * rig.camera->Aspect();
        turned = ChaseCameraRig::TurnAfterRider(pose, watched.Figure()->Position(), width, turned);
    }
    return {pose.position, pose.rotation * Quaternion::Euler(0, turned, 0)};
}

ChasePose ChaseCamera::Blended(const ChasePose& live, float weight) const {
    return live * ChasePose{Lerp(blendFrom.position, {}, weight), Slerp(blendFrom.rotation, {}, weight)};
}

void ChaseCamera::Step(float deltaTime, const ChasePose& live) {
    static ProfilerMarker marker("ChaseCamera.Step");
    const ProfilerMarker::Scope scope(marker);
    const bool wasActive = _chaseSession.IsActive();
    const float cameraTimeScale = TutorialSlowMotion::CameraTimeScale();
    ChaseInput input;
    const bool hasInput = BuildInput(input);
    ChasePose next;
    switch (_chaseSession.Advance(hasInput, _chaseHandedOver, deltaTime, Time::Now())) {
        case ChaseSessionStep::Inactive:
            turned = 0;
            if (wasActive) blendFrom = liveBefore.Inverse() * latest.pose;
            latest.pose = _chaseSession.IsBlendingOut(Time::Now())
                              ? Blended(live, _chaseSession.BlendOutWeight(Time::Now()))
                              : live;
            return;
        case ChaseSessionStep::Hold: {
            const Pose body = BodyAnchor();
            input.Anchor = _chaseAnchorOnBody ? body.position : rig.Owner().Position();
            next =
                _chaseRig.Hold(input.Anchor, (_chaseAnchorOnBody ? body.rotation : rig.Owner().Rotation()).ToEuler().y);
            break;
        }
        case ChaseSessionStep::Seed:
            _chaseRig.Seed(input, ChaseConfig(),
                           _chaseSession.SeedBlendWeight() < 0 ? live : Blended(live, _chaseSession.SeedBlendWeight()));
            _chaseCollisionPull.Release();
            next = _chaseRig.Step(input, ChaseConfig(), deltaTime, cameraTimeScale);
            break;
        case ChaseSessionStep::Snap:
            _chaseRig.Reset();
            _chaseCollisionPull.Release();
            next = _chaseRig.Step(input, ChaseConfig(), deltaTime, cameraTimeScale);
            before.time = -1;
            turned = 0;
            break;
        case ChaseSessionStep::Continue: next = _chaseRig.Step(input, ChaseConfig(), deltaTime, cameraTimeScale); break;
    }
    // The rig comes down a little into the slide on which the rider lands; that hides nothing.
    const bool landsInTheOpen = liveWriter == ChaseLiveWriter::Landing && !input.IsClosedTube;
    // Nor do slides round who flies: they open, or have a clear roof.
    const bool isClear = landsInTheOpen || input.State == ChaseRiderState::Air;
    _chaseCollisionPull.Draw(input.Anchor, next.position, isClear ? LayerMask{0} : rig.tubeCollisionLayerMask,
                             deltaTime * cameraTimeScale);
    latest.pose = next;
}

bool ChaseCamera::BuildInput(ChaseInput& input) {
    const WatchedRider& watched = rig.Watched();
    if (_chaseHandedOver || !watched.IsComplete()) return false;
    const CharController& rider = *watched.characterController;
    if (!rider.Owner().IsActiveInTree()) return false;
    const bool isRigWithRider = liveWriter != ChaseLiveWriter::None;
    if (liveWriter == ChaseLiveWriter::Slide || liveWriter == ChaseLiveWriter::Landing) {
        input = SlideInput();
    } else if (!ChaseConfig().AirChaseEnabled) {
        return false;
    } else if (isRigWithRider) {
        input = AirInput(rig.Owner().Position(), rig.Owner().Euler().y);
    } else {
        const CharacterStatus status = rider.GetCharacterStatus();
        if (status == CharacterStatus::OnTube || status == CharacterStatus::InSlingshot) return false;
        if (!rig.isCameraFollowing || !watched.HasBody()) return false;
        const Pose anchor = BodyAnchor();
        input = AirInput(anchor.position, anchor.rotation.ToEuler().y);
    }
    _chaseAnchorOnBody = !isRigWithRider;
    return true;
}

Pose ChaseCamera::BodyAnchor() const {
    if (!rig.Watched().HasBody()) return {rig.Owner().Position(), rig.Owner().Rotation()};
    const SceneObject& body = rig.Watched().Body();
    return {body.Position() + CameraController::AirOffset(), body.Rotation()};
}

ChaseInput ChaseCamera::SlideInput() const {
    const WatchedRider& watched = rig.Watched();
    const TubeType type = watched.characterController->GetCurrentTubeType();
    const CameraTubeTransform &preset = rig.GetCameraTubeTransform(type),
                              &usual = rig.GetCameraTubeTransform(TubeType::Normal);
    ChaseInput input = AirInput(rig.Owner().Position(), rig.Owner().Euler().y);
    input.State = ChaseRiderState::Slide;
    input.TrackPitchDeg = watched.playerSplineFollowerGo->Euler().x;
    input.RollDeg = watched.characterController->currRot();
    const Ref<TubeSceneController> tube = watched.characterController->pathFollower->CurrentSpline();
    input.IsClosedTube = type == TubeType::Closed || (tube && tube->ShouldUseClosedTubeMesh());  // also a steep one
    input.IsDownwardTube = type == TubeType::Downward;
    input.PresetPosition = preset.position;
    input.PresetPitchDeg = preset.rotation.x;
    input.NormalPresetPosition = usual.position;
    input.NormalPresetPitchDeg = usual.rotation.x;
    input.PowerUpOffset = rig.PowerUpOffset();
    input.DiveIntensity = input.AirYawRateDegPerSec = 0;
    return input;
}

ChaseInput ChaseCamera::AirInput(Vector3 anchor, float yaw) const {
    ChaseInput input;
    input.State = ChaseRiderState::Air;
    input.Anchor = anchor;
    input.RigYawDeg = yaw;
    input.RiderPosition = rig.Watched().HasBody() ? rig.Watched().Body().Position() : anchor;
    input.DiveIntensity = rig.Watched().DiveIntensity();
    input.DivePitchAddDeg = DivePitchAddDeg;
    input.DivePullback = DivePullback;
    input.AirYawRateDegPerSec = rig.AirYawRateDegPerSec();
    return input;
}

}  // namespace flumeway
