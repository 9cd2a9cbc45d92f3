#include "game/presentation/camera/ChaseCameraSession.h"

#include "engine/core/Maths.h"

namespace flumeway {

bool ChaseCameraGate::Decide(const ChaseGateInput& input, std::string& mode) {
    mode.clear();
    if (input.ForceOff || (!input.ForceChase && !input.ConfigEnabled)) return false;
    if (!input.ForceChase && input.CurrentLevel < input.FirstTimeAppearance) mode = ChaseCameraModes::OffFirstTime;
    else if (!input.IsNormalMode) mode = ChaseCameraModes::OffMode;
    else if (input.IsCustomLevel) mode = ChaseCameraModes::OffCustomLevel;
    else mode = ChaseCameraModes::Chase;
    return mode == ChaseCameraModes::Chase;
}

void ChaseCameraSession::Reset(bool snapNext) {
    *this = {};
    _snapNext = snapNext;
}

bool ChaseCameraSession::IsBlendingOut(double time) const {
    return _blendStartTime >= 0 && time - _blendStartTime < double(BlendOutDuration);
}
float ChaseCameraSession::BlendOutWeight(double time) const {
    return _blendStartTime < 0 ? 1 : engine::SmoothStep(0, 1, float(time - _blendStartTime) / BlendOutDuration);
}

ChaseSessionStep ChaseCameraSession::Advance(bool hasInput, bool handedOver, float deltaTime, double time) {
    if (isActive && !hasInput && !handedOver && _heldSeconds + deltaTime <= GraceSeconds) {
        _heldSeconds += deltaTime;
        return ChaseSessionStep::Hold;
    }
    _heldSeconds = 0;
    const bool wasActive = std::exchange(isActive, hasInput && !handedOver);
    if (!isActive) {
        if (wasActive) _blendStartTime = time;
        return ChaseSessionStep::Inactive;
    }
    if (wasActive) return ChaseSessionStep::Continue;
    seedBlendWeight = IsBlendingOut(time) ? BlendOutWeight(time) : -1;
    _blendStartTime = -1;
    return std::exchange(_snapNext, false) ? ChaseSessionStep::Snap : ChaseSessionStep::Seed;
}

}  // namespace flumeway
