/*
 * Places its owner where a hand's trails begin, and switches those trails on and off. The hand's
 * position is stored in the anchor's space and turned back into a world position whenever the
 * point is placed, with a correction for the bank of a pivot. With the pose freeze enabled, the
 * owner follows the hand, silent, until a flight pose has held for two frames running. If the
 * animator is missing or inactive, the offset last captured for that side by any sampler serves
 * instead. Without the freeze, the hand's place is taken at once.
 */
#include "game/presentation/effects/CharacterTrailFxRootHandSampler.h"

#include "engine/core/Static.h"
#include "engine/picture/Animator.h"
#include "engine/picture/Lines.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RiderRecords.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/track/LevelManager.h"

#include <algorithm>
#include <array>

namespace flumeway {

using namespace engine;

FIELDS(CharacterTrailFxRootHandSampler, _isFlightPoseFreezeEnabled)

// What any racer's hands last showed in flight, for those whose animators rest.
static Static<std::array<std::optional<Vector3>, 2>> CAPTURED_FLIGHT_WRIST_LOCAL_OFFSETS;

void CharacterTrailFxRootHandSampler::OnCreate() { Owner().CollectComponents(_trailRenderers, true); }

void CharacterTrailFxRootHandSampler::OnEnable() {
    // Without the freeze this keeps the old offset, and the snap below replaces it if anchor and
    // hand are set.
    BeginAirborneCycle();
    if (!_isFlightPoseFreezeEnabled) TryCommitEmitSnap(false);
}

void CharacterTrailFxRootHandSampler::OnDisable() {
    if (_isFlightPoseFreezeEnabled) _frozenHandLocalOffsetOnAnchor.reset();
}

void CharacterTrailFxRootHandSampler::SetEmitting(bool on) {
    for (const Ref<TrailRenderer>& trail : _trailRenderers) trail->emitting = on;
}
void CharacterTrailFxRootHandSampler::ClearTrails() {
    for (const Ref<TrailRenderer>& trail : _trailRenderers) trail->Clear();
}

void CharacterTrailFxRootHandSampler::SetEmitAnchor(Transform anchor, Transform hand, bool left) {
    _emitAnchor = anchor;
    // May be null, where there is no anchor or it has no such component. OnFrame then leaves the
    // emitting as it is.
    _figure = anchor ? anchor->GetComponent<HumanoidController>() : nullptr;
    _handBone = hand;
    // The old offset belonged to another hand or anchor, so it goes, and the count of stable
    // frames with it.
    _frozenHandLocalOffsetOnAnchor.reset();
    _stableFlightPoseFrameCount = 0;
    _handSideIndex = left ? 0 : 1;
    // Without the freeze there is no pose to wait for, so it counts as frozen from the start.
    _isEmitPoseFrozen = !_isFlightPoseFreezeEnabled;
    SetEmitting(false);
    if (!_isFlightPoseFreezeEnabled) TryCommitEmitSnap(false);
}

void CharacterTrailFxRootHandSampler::SetCorePolishBankPivot(Transform pivot, bool useNudge, bool defer) {
    _bankPivotTransform = pivot;
    // The nudge needs a pivot, and deferring needs the nudge. When deferred, OnFrame no longer
    // places a frozen point, and a caller has to use ApplyEmitWorldPosition.
    _useCorePolishBankNudge = useNudge && pivot;
    _shouldDeferEmitUntilAfterContainerLean = _useCorePolishBankNudge && defer;
}

void CharacterTrailFxRootHandSampler::SetEmitLocalOffsetTweak(Vector3 offset) {
    _emitLocalOffsetTweak = offset;
    ApplyEmitWorldPosition();
}

void CharacterTrailFxRootHandSampler::BeginAirborneCycle() {
    if (_isFlightPoseFreezeEnabled) {
        _frozenHandLocalOffsetOnAnchor.reset();
        ClearTrails();
    }
    ResetFlightPoseFreeze();
}

void CharacterTrailFxRootHandSampler::ResetFlightPoseFreeze() {
    _stableFlightPoseFrameCount = 0;
    _isEmitPoseFrozen = !_isFlightPoseFreezeEnabled;
    // With the freeze enabled this is always off, as the flag has just been cleared. Otherwise it
    // needs an offset to start from.
    SetEmitting(_isEmitPoseFrozen && _frozenHandLocalOffsetOnAnchor);
}

void CharacterTrailFxRootHandSampler::OnFrame() {
    // Comes before the placing, so that a pose frozen in this frame is already used below.
    UpdateFlightPoseFreeze();
    if (_isEmitPoseFrozen && _figure)  // who spins would wind them round himself
        SetEmitting(_frozenHandLocalOffsetOnAnchor && !_figure->IsSpinning());
    if (SlingshotModeManager::IsFlying()) return;  // placed later in the frame
    if (_isFlightPoseFreezeEnabled && !_isEmitPoseFrozen) {
        if (_handBone) Owner().SetPosition(_handBone->Position());
    } else if (!_shouldDeferEmitUntilAfterContainerLean) {
        ApplyEmitWorldPosition();
    }
}

void CharacterTrailFxRootHandSampler::UpdateFlightPoseFreeze() {
    constexpr int STABLE_FLIGHT_POSE_FRAME_COUNT = 2;
    if (_isEmitPoseFrozen) return;
    // An animator at rest brings no flight pose, so waiting for one would not end.
    if (!_flightAnimator || !_flightAnimator->IsActiveAndEnabled()) return TryFreezeOnCapturedFlightPose();
    // The order matters: HandOnAnchor uses both anchor and hand, so isEmitConfigured has to be
    // asked before it.
    if (!IsFlightPoseReady() || !isEmitConfigured() || !IsWristLocalPlausibleForFlight(HandOnAnchor())) {
        // The good frames must follow one another; a single bad one starts the count again.
        _stableFlightPoseFrameCount = 0;
        return;
    }
    // The first good frame raises the count to 1 and returns; the second goes on to the snap.
    if (++_stableFlightPoseFrameCount < STABLE_FLIGHT_POSE_FRAME_COUNT) return;
    if (!TryCommitEmitSnap(true)) {
        _stableFlightPoseFrameCount = 0;
        return;
    }
    _isEmitPoseFrozen = true;
    SetEmitting(true);
}

// During a transition the pose is a blend of two states, so it is refused even if one of them is a
// flight state. The caller has checked the animator.
bool CharacterTrailFxRootHandSampler::IsFlightPoseReady() const {
    static const std::array<NameId, 3> FLIGHT_STATE_HASHES{"falling", "glider", "diveJump"};
    return !_flightAnimator->IsInTransition() &&
           std::ranges::count(FLIGHT_STATE_HASHES, _flightAnimator->CurrentState().name) > 0;
}

Vector3 CharacterTrailFxRootHandSampler::HandOnAnchor() const { return _emitAnchor->ToLocal(_handBone->Position()); }

bool CharacterTrailFxRootHandSampler::IsWristLocalPlausibleForFlight(Vector3 local) {
    // In the anchor's own units: a wrist at 0.04 is refused, one at 0.05 passes.
    constexpr float MIN_WRIST_LOCAL_Y_FOR_FLIGHT_EMIT = 0.05f;
    return local.y >= MIN_WRIST_LOCAL_Y_FOR_FLIGHT_EMIT;
}

bool CharacterTrailFxRootHandSampler::TryCommitEmitSnap(bool onlyPlausible) {
    if (!isEmitConfigured()) return false;
    const Vector3 hand = HandOnAnchor();
    // Only a hand that passed the check goes into the store shared by all samplers. SnapEmitPoint
    // takes any pose, so it leaves the store alone.
    if (onlyPlausible) {
        if (!IsWristLocalPlausibleForFlight(hand)) return false;
        (*CAPTURED_FLIGHT_WRIST_LOCAL_OFFSETS)[size_t(_handSideIndex)] = hand;
    }
    Freeze(hand);
    return true;
}

void CharacterTrailFxRootHandSampler::TryFreezeOnCapturedFlightPose() {
    _stableFlightPoseFrameCount = 0;
    const std::optional<Vector3>& known = (*CAPTURED_FLIGHT_WRIST_LOCAL_OFFSETS)[size_t(_handSideIndex)];
    // Nothing captured for this side yet: it keeps waiting and asks again next frame. The hand
    // bone isn't needed here.
    if (!_emitAnchor || !known) return;
    // Set before Freeze, because ApplyEmitWorldPosition places nothing in freeze mode until the
    // pose counts as frozen.
    _isEmitPoseFrozen = true;
    Freeze(*known);
    SetEmitting(true);
}

void CharacterTrailFxRootHandSampler::Freeze(Vector3 handOffset) {
    _frozenHandLocalOffsetOnAnchor = handOffset;
    ApplyEmitWorldPosition();
    ClearTrails();
}

void CharacterTrailFxRootHandSampler::ApplyEmitWorldPosition() {
    constexpr float CORE_POLISH_BANK_NUDGE_METERS_PER_DEGREE = 0.004f, LeastBank = 0.001f;  // metres, degrees
    if (!_frozenHandLocalOffsetOnAnchor || !_emitAnchor || (_isFlightPoseFreezeEnabled && !_isEmitPoseFrozen)) return;
    // The tweak is added in the anchor's space, so it turns with the figure.
    Vector3 point = _emitAnchor->ToWorld(*_frozenHandLocalOffsetOnAnchor + _emitLocalOffsetTweak);
    if (_bankPivotTransform) {
        // Brings the angle into -180 to 180, so that a slight bank to either side is a small
        // number: 350 becomes -10, and 10 stays 10.
        const float turned = Repeat(_bankPivotTransform->LocalEuler().z, 360),
                    bank = turned > 180 ? turned - 360 : turned;
        const CorePolishRemoteConfig& polish = FeatureManager::Configuration().CorePolishConfig.Config();
        // Turns the point back about the pivot by the bank, so 10 degrees of bank turn it by -10.
        // This is left out while the air turn lean is active.
        if (!polish.IsAirTurnLeanActive(LevelManager::HasNormalLevel()) && polish.IsFeatureEnabled() &&
            Abs(bank) >= LeastBank)
            point = _bankPivotTransform->Position() + Quaternion::AngleAxis(-bank, _bankPivotTransform->Forward()) *
                                                          (point - _bankPivotTransform->Position());
        // Shifts along the pivot's own z axis, to the side the bank's sign gives: 10 degrees make
        // 0.04 metres.
        if (_useCorePolishBankNudge)
            point += _bankPivotTransform->DirectionToWorld({0, 0, bank * CORE_POLISH_BANK_NUDGE_METERS_PER_DEGREE});
    }
    Owner().SetPosition(point);
}

}  // namespace flumeway
