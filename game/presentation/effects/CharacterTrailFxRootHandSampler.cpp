#include "game/presentation/effects/CharacterTrailFxRootHandSampler.h"

#include "engine/core/Static.h"
#include "engine/picture/Animator.h"
#include "engine/picture/Lines.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RiderRecords.h"
#include "game/modes/slingshot/SlingshotModeManager.h"

#include <algorithm>
#include <array>

namespace flumeway {

using namespace engine;

FIELDS(CharacterTrailFxRootHandSampler, _isFlightPoseFreezeEnabled)

// What any racer's hands last showed in flight, for those whose animators rest.
static Static<std::array<std::optional<Vector3>, 2>> capturedFlightWrists;

void CharacterTrailFxRootHandSampler::OnCreate() { Owner().CollectComponents(trails, true); }

void CharacterTrailFxRootHandSampler::OnEnable() {
    BeginAirborneCycle();
    if (!_isFlightPoseFreezeEnabled) TryCommitEmitSnap(false);
}

void CharacterTrailFxRootHandSampler::OnDisable() {
    if (_isFlightPoseFreezeEnabled) frozenHandOffset.reset();
}

void CharacterTrailFxRootHandSampler::SetEmitting(bool on) {
    for (const Ref<TrailRenderer>& trail : trails) trail->emitting = on;
}
void CharacterTrailFxRootHandSampler::ClearTrails() {
    for (const Ref<TrailRenderer>& trail : trails) trail->Clear();
}

void CharacterTrailFxRootHandSampler::SetEmitAnchor(Transform anchor, Transform hand, bool left) {
    emitAnchor = anchor;
    handBone = hand;
    frozenHandOffset.reset();
    stableFlightPoseFrames = 0;
    handSide = left ? 0 : 1;
    isEmitPoseFrozen = !_isFlightPoseFreezeEnabled;
    SetEmitting(false);
    if (!_isFlightPoseFreezeEnabled) TryCommitEmitSnap(false);
}

void CharacterTrailFxRootHandSampler::SetCorePolishBankPivot(Transform pivot, bool useNudge, bool defer) {
    bankPivot = pivot;
    useCorePolishBankNudge = useNudge && pivot;
    deferEmitUntilAfterLean = useCorePolishBankNudge && defer;
}

void CharacterTrailFxRootHandSampler::SetEmitLocalOffsetTweak(Vector3 offset) {
    emitLocalOffsetTweak = offset;
    ApplyEmitWorldPosition();
}

void CharacterTrailFxRootHandSampler::BeginAirborneCycle() {
    if (_isFlightPoseFreezeEnabled) {
        frozenHandOffset.reset();
        ClearTrails();
    }
    ResetFlightPoseFreeze();
}

void CharacterTrailFxRootHandSampler::ResetFlightPoseFreeze() {
    stableFlightPoseFrames = 0;
    isEmitPoseFrozen = !_isFlightPoseFreezeEnabled;
    SetEmitting(isEmitPoseFrozen && frozenHandOffset);
}

void CharacterTrailFxRootHandSampler::OnFrame() {
    UpdateFlightPoseFreeze();
    if (SlingshotModeManager::IsFlying()) return;  // placed later in the frame
    if (_isFlightPoseFreezeEnabled && !isEmitPoseFrozen) {
        if (handBone) Owner().SetPosition(handBone->Position());
    } else if (!deferEmitUntilAfterLean) {
        ApplyEmitWorldPosition();
    }
}

void CharacterTrailFxRootHandSampler::UpdateFlightPoseFreeze() {
    constexpr int STABLE_FLIGHT_POSE_FRAME_COUNT = 2;
    if (isEmitPoseFrozen) return;
    if (!flightAnimator || !flightAnimator->IsActiveAndEnabled()) return TryFreezeOnCapturedFlightPose();
    if (!IsFlightPoseReady() || !IsEmitConfigured() || !IsWristLocalPlausibleForFlight(HandOnAnchor())) {
        stableFlightPoseFrames = 0;
        return;
    }
    if (++stableFlightPoseFrames < STABLE_FLIGHT_POSE_FRAME_COUNT) return;
    if (!TryCommitEmitSnap(true)) {
        stableFlightPoseFrames = 0;
        return;
    }
    isEmitPoseFrozen = true;
    SetEmitting(true);
}

bool CharacterTrailFxRootHandSampler::IsFlightPoseReady() const {
    static const std::array<NameId, 3> FLIGHT_STATE_HASHES{"falling", "glider", "diveJump"};
    return !flightAnimator->IsInTransition() &&
           std::ranges::count(FLIGHT_STATE_HASHES, flightAnimator->CurrentState().name) > 0;
}

Vector3 CharacterTrailFxRootHandSampler::HandOnAnchor() const { return emitAnchor->ToLocal(handBone->Position()); }

bool CharacterTrailFxRootHandSampler::IsWristLocalPlausibleForFlight(Vector3 local) {
    constexpr float MIN_WRIST_LOCAL_Y_FOR_FLIGHT_EMIT = 0.05f;
    return local.y >= MIN_WRIST_LOCAL_Y_FOR_FLIGHT_EMIT;
}

bool CharacterTrailFxRootHandSampler::TryCommitEmitSnap(bool onlyPlausible) {
    if (!IsEmitConfigured()) return false;
    const Vector3 hand = HandOnAnchor();
    if (onlyPlausible) {
        if (!IsWristLocalPlausibleForFlight(hand)) return false;
        (*capturedFlightWrists)[size_t(handSide)] = hand;
    }
    Freeze(hand);
    return true;
}

void CharacterTrailFxRootHandSampler::TryFreezeOnCapturedFlightPose() {
    stableFlightPoseFrames = 0;
    const std::optional<Vector3>& known = (*capturedFlightWrists)[size_t(handSide)];
    if (!emitAnchor || !known) return;
    isEmitPoseFrozen = true;
    Freeze(*known);
    SetEmitting(true);
}

void CharacterTrailFxRootHandSampler::Freeze(Vector3 handOffset) {
    frozenHandOffset = handOffset;
    ApplyEmitWorldPosition();
    ClearTrails();
}

void CharacterTrailFxRootHandSampler::ApplyEmitWorldPosition() {
    constexpr float CORE_POLISH_BANK_NUDGE_METERS_PER_DEGREE = 0.004f, LeastBank = 0.001f;  // metres, degrees
    if (!frozenHandOffset || !emitAnchor || (_isFlightPoseFreezeEnabled && !isEmitPoseFrozen)) return;
    Vector3 point = emitAnchor->ToWorld(*frozenHandOffset + emitLocalOffsetTweak);
    if (bankPivot) {
        const float turned = Repeat(bankPivot->LocalEuler().z, 360), bank = turned > 180 ? turned - 360 : turned;
        const CorePolishRemoteConfig& polish = FeatureManager::Configuration().CorePolishConfig.Config();
        if (!polish.IsAirTurnLeanActive() && polish.IsFeatureEnabled() && Abs(bank) >= LeastBank)
            point = bankPivot->Position() +
                    Quaternion::AngleAxis(-bank, bankPivot->Forward()) * (point - bankPivot->Position());
        if (useCorePolishBankNudge)
            point += bankPivot->DirectionToWorld({0, 0, bank * CORE_POLISH_BANK_NUDGE_METERS_PER_DEGREE});
    }
    Owner().SetPosition(point);
}

}  // namespace flumeway
