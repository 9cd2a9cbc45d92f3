// Where a hand's trail begins. The trail doesn't hang on the hand, which wobbles: it keeps the place, relative to the
// figure, that the hand had once the flight's pose had settled. Until then it leaves nothing behind.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Animator;
class TrailRenderer;
}  // namespace engine

namespace flumeway {

class HumanoidController;

class CharacterTrailFxRootHandSampler : public engine::Component {
    COMPONENT_TYPE(CharacterTrailFxRootHandSampler, engine::Component)

public:
    using Transform = engine::Ref<engine::SceneObject>;

    bool _isFlightPoseFreezeEnabled = true;  // wait for a pose of flight

    void SetFlightPoseSource(engine::Ref<engine::Animator> animator) { _flightAnimator = animator; }
    void SetEmitAnchor(Transform anchor, Transform handBone, bool left);  // the figure, and its hand
    void SetCorePolishBankPivot(Transform pivot, bool useNudge, bool defer);
    void SetEmitLocalOffsetTweak(engine::Vector3 offset);
    void ApplyEmitWorldPosition();
    void RefreshEmitWorldPosition() { ApplyEmitWorldPosition(); }
    void BeginAirborneCycle();
    void ResetFlightPoseFreeze();                       // waits for the pose again, with the trail as it is
    void SnapEmitPoint() { TryCommitEmitSnap(false); }  // to the hand, whatever its pose
    bool ShouldDeferEmitUntilAfterContainerLean() const { return _shouldDeferEmitUntilAfterContainerLean; }
    bool isEmitConfigured() const { return _emitAnchor && _handBone; }
    bool IsEmitAnchorMatch(Transform root) const { return root && root == _emitAnchor; }
    static bool IsWristLocalPlausibleForFlight(engine::Vector3 local);

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void SetEmitting(bool on);
    void ClearTrails();
    void UpdateFlightPoseFreeze();
    bool IsFlightPoseReady() const;
    bool TryCommitEmitSnap(bool onlyPlausible);
    void TryFreezeOnCapturedFlightPose();
    void Freeze(engine::Vector3 handOffset);
    engine::Vector3 HandOnAnchor() const;

    std::vector<engine::Ref<engine::TrailRenderer>> _trailRenderers;
    engine::Ref<HumanoidController> _figure;
    Transform _emitAnchor, _handBone, _bankPivotTransform;
    engine::Ref<engine::Animator> _flightAnimator;
    engine::Vector3 _emitLocalOffsetTweak;
    std::optional<engine::Vector3> _frozenHandLocalOffsetOnAnchor;  // on the anchor
    bool _useCorePolishBankNudge = false, _shouldDeferEmitUntilAfterContainerLean = false;
    bool _isEmitPoseFrozen = false;
    int _stableFlightPoseFrameCount = 0;
    int _handSideIndex = 0;  // 0 left, 1 right
};

}  // namespace flumeway
