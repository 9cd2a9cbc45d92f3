// Where a hand's trail begins. The trail doesn't hang on the hand, which wobbles: it keeps the place, relative to the
// figure, that the hand had once the flight's pose had settled. Until then it leaves nothing behind.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Animator;
class TrailRenderer;
}  // namespace engine

namespace flumeway {

class CharacterTrailFxRootHandSampler : public engine::Component {
    COMPONENT_TYPE(CharacterTrailFxRootHandSampler, engine::Component)

public:
    using Transform = engine::Ref<engine::SceneObject>;

    bool _isFlightPoseFreezeEnabled = true;  // wait for a pose of flight

    void SetFlightPoseSource(engine::Ref<engine::Animator> animator) { flightAnimator = animator; }
    void SetEmitAnchor(Transform anchor, Transform handBone, bool left);  // the figure, and its hand
    void SetCorePolishBankPivot(Transform pivot, bool useNudge, bool defer);
    void SetEmitLocalOffsetTweak(engine::Vector3 offset);
    void ApplyEmitWorldPosition();
    void RefreshEmitWorldPosition() { ApplyEmitWorldPosition(); }
    void BeginAirborneCycle();
    void ResetFlightPoseFreeze();                       // waits for the pose again, with the trail as it is
    void SnapEmitPoint() { TryCommitEmitSnap(false); }  // to the hand, whatever its pose
    bool ShouldDeferEmitUntilAfterContainerLean() const { return deferEmitUntilAfterLean; }
    bool IsEmitConfigured() const { return emitAnchor && handBone; }
    bool IsEmitAnchorMatch(Transform root) const { return root && root == emitAnchor; }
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

    std::vector<engine::Ref<engine::TrailRenderer>> trails;
    Transform emitAnchor, handBone, bankPivot;
    engine::Ref<engine::Animator> flightAnimator;
    engine::Vector3 emitLocalOffsetTweak;
    std::optional<engine::Vector3> frozenHandOffset;  // on the anchor
    bool useCorePolishBankNudge = false, deferEmitUntilAfterLean = false;
    bool isEmitPoseFrozen = false;
    int stableFlightPoseFrames = 0;
    int handSide = 0;  // 0 left, 1 right
};

}  // namespace flumeway
