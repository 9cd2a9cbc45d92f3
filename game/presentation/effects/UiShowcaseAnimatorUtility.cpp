/*
 * Brings a character's animator into an idle state and shows the result at once, without waiting
 * for the next frame. ApplyShowcaseIdleImmediate starts the idle, RandomizeShowcaseIdlePhase can
 * then shift it, and IsPoseReady tells when the character can be revealed. The remaining helpers
 * find the animator, hide or show the meshes and set the scale.
 */
#include "game/presentation/effects/UiShowcaseAnimatorUtility.h"

#include "engine/core/Random.h"
#include "engine/picture/Renderer.h"
#include "game/foundation/interface/IdleVariationRandomizer.h"
#include "game/race/riders/HumanoidController.h"
#include "game/ui/animation/ScaleTweens.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr const char* SHOWCASE_IDLE_STATE = "ShowCase Idle";
constexpr const char* IDLE_STATE = "idle";
constexpr const char* ANIMAL_SHOWCASE_IDLE_STATE = "AnimalShowcaseIdle";
constexpr const char* SHOWCASE_IDLE_PARAMETER = "ShowcaseIdle";
constexpr float CLIP_WEIGHT_EPSILON = 0.001f;

bool CanMove(const Ref<Animator>& animator) {
    return animator && animator->IsActiveAndEnabled() && animator->HasController();
}

}  // namespace

// Can be called repeatedly, since the randomizer is added only once. A controller with the
// parameter gets there by its own transitions; for others the state is played directly.
void UiShowcaseAnimatorUtility::ApplyShowcaseIdleImmediate(Animator animator) {
    if (!CanMove(animator)) return;
    animator->alwaysAnimate = true;
    if (!animator->GetComponent<IdleVariationRandomizer>())
        animator->Owner().AddComponent<IdleVariationRandomizer>().state = SHOWCASE_IDLE_STATE;
    if (animator->HasParameter(SHOWCASE_IDLE_PARAMETER, AnimatorParameterKind::Bool))
        animator->SetBool(SHOWCASE_IDLE_PARAMETER, true);
    else PlayShowcaseIdleState(animator);
    ForceAnimatorEvaluate(animator);
}

// The animator must not be null. The plain idle is the fallback and is played without asking
// whether it exists.
void UiShowcaseAnimatorUtility::PlayShowcaseIdleState(Animator animator) {
    const char* state = IDLE_STATE;
    if (animator->HasState(SHOWCASE_IDLE_STATE)) state = SHOWCASE_IDLE_STATE;
    else if (animator->HasState(ANIMAL_SHOWCASE_IDLE_STATE)) state = ANIMAL_SHOWCASE_IDLE_STATE;
    animator->Play(state);
}

void UiShowcaseAnimatorUtility::ForceAnimatorEvaluate(Animator animator) {
    if (!animator) return;
    animator->Advance(0);  // takes the transitions
    animator->Advance(0);  // and shows where they led
}

// Needs a current state with a length, so the idle has to be started before; that state then
// begins again at a random point.
void UiShowcaseAnimatorUtility::RandomizeShowcaseIdlePhase(Animator animator) {
    if (!animator || animator->CurrentState().length <= 0) return;
    animator->Play(animator->CurrentState().name, 0, Random::Value());
    ForceAnimatorEvaluate(animator);
}

// Early in a transition the current state may have no clips yet, so those of the next one count
// instead. A weight of 0.0005 is still no pose.
bool UiShowcaseAnimatorUtility::HasActiveClipWeight(Animator animator) {
    std::vector<PlayingClip> clips = animator->CurrentClips();
    if (clips.empty() && animator->IsInTransition()) clips = animator->NextClips();
    return std::ranges::any_of(clips, [](const PlayingClip& clip) { return clip.weight > CLIP_WEIGHT_EPSILON; });
}

// Weight alone isn't enough: a clip of some other state, such as one passed through on the way to
// the idle, would show the wrong pose.
bool UiShowcaseAnimatorUtility::IsPoseReady(Animator animator) {
    if (!CanMove(animator) || !HasActiveClipWeight(animator)) return false;
    const AnimatorStateInfo state = animator->CurrentState();
    return std::ranges::any_of(
        std::initializer_list<const char*>{SHOWCASE_IDLE_STATE, IDLE_STATE, ANIMAL_SHOWCASE_IDLE_STATE, "PodiumWin",
                                           "PodiumNeutral", "PodiumLose"},
        [&](const char* name) { return state.Is(name); });
}

void UiShowcaseAnimatorUtility::RevealAfterPoseReady(Object characterRoot, Vector3 targetLocalScale) {
    if (characterRoot) characterRoot->SetLocalScale(targetLocalScale);
}

// The item must have its full size when this is called, as that is read as the goal: a scale of 1
// drops to 0.15 and grows back within 0.3 seconds, overshooting a little.
void UiShowcaseAnimatorUtility::AnimateShowcaseSelection(SceneObject& item) {
    constexpr float FromShare = 0.15f, Seconds = 0.3f;
    const Vector3 full = item.LocalScale();
    item.SetLocalScale(full * FromShare);
    ScaleTo(item, full, Seconds).Ease(Ease::OutBack).Start();
}

// Switches only the renderers, so the objects themselves stay active while hidden. The root must
// not be null.
void UiShowcaseAnimatorUtility::SetSkinnedMeshRenderersEnabled(Object characterRoot, bool enabled) {
    for (const Ref<SkinnedMeshRenderer>& renderer : characterRoot->FindAllBelow<SkinnedMeshRenderer>(true))
        renderer->SetEnabled(enabled);
}

// The figure's own animator goes first; a search below the root is only the fallback.
UiShowcaseAnimatorUtility::Animator UiShowcaseAnimatorUtility::ResolveAnimator(Object characterRoot) {
    if (!characterRoot) return nullptr;
    const Ref<HumanoidController> figure = characterRoot->GetComponent<HumanoidController>();
    return figure && figure->animator ? figure->animator : characterRoot->FindBelow<engine::Animator>(true);
}

}  // namespace flumeway
