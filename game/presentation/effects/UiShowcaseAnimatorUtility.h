// Puts characters that stand in menus into a clean idle pose.
#pragma once

#include "engine/picture/Animator.h"

namespace flumeway {

struct UiShowcaseAnimatorUtility {
    using Animator = engine::Ref<engine::Animator>;
    using Object = engine::Ref<engine::SceneObject>;

    static void ApplyShowcaseIdleImmediate(Animator animator);
    static void RandomizeShowcaseIdlePhase(Animator animator);  // so that several don't move in step
    static void PlayShowcaseIdleState(Animator animator);       // the first idle state that it has
    static void ForceAnimatorEvaluate(Animator animator);       // shows the pose of this moment
    static bool IsPoseReady(Animator animator);                 // callers keep a character hidden until then
    static bool HasActiveClipWeight(Animator animator);
    static void RevealAfterPoseReady(Object characterRoot, engine::Vector3 targetLocalScale);
    static void AnimateShowcaseSelection(engine::SceneObject& item);  // it springs up to its size
    static void SetSkinnedMeshRenderersEnabled(Object characterRoot, bool enabled);
    static Animator ResolveAnimator(Object characterRoot);  // none for a missing root
};

}  // namespace flumeway
