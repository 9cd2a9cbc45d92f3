/*
 * Holds one character and one floatie, each under an origin object of its own, and poses the
 * character there. Setting either destroys what its origin held before, then parents the new
 * object with a zero local place and the origin's layer. Poses run as routines over several
 * frames, so they compare their character with the current one before they touch it.
 */
#include "game/meta/cups/showcase/PlayerAvatarView.h"

#include "game/meta/shop/transports/Transports.h"
#include "game/presentation/effects/UiShowcaseAnimatorUtility.h"
#include "game/race/riders/HumanoidController.h"

namespace flumeway {

using namespace engine;

FIELDS(PlayerAvatarView, _avatarOrigin, _floatieOrigin)

namespace {

void EmptyOrigin(const Ref<SceneObject>& origin) {
    if (!origin) return;
    // Walks a copy of the list, so that destroying children can't upset the loop.
    for (SceneObject* const child : std::vector(origin->Children().begin(), origin->Children().end())) Destroy(child);
}

void PutAtOrigin(SceneObject& object, SceneObject& origin) {
    object.SetParent(&origin, false);
    object.SetLocalPlace({}, {});
    object.SetLayerOfTree(origin.Layer());
}

}  // namespace

void PlayerAvatarView::SetAvatar(Object character) {
    ClearAvatar();
    _avatar = character;
    PutAtOrigin(*character, *_avatarOrigin);
    if (const Ref<HumanoidController> humanoid = character->GetComponent<HumanoidController>()) {
        humanoid->isPlayer = true;
        humanoid->ApplyRootMotion(false);
        // Moves the origin, not the character, whose own local place stays zero.
        _avatarOrigin->SetLocalPlace(AVATAR_ORIGIN_OFFSET, {});
    }
    if (const Ref<Animator> animator = UiShowcaseAnimatorUtility::ResolveAnimator(character)) {
        animator->SetEnabled(true);
        UiShowcaseAnimatorUtility::ApplyShowcaseIdleImmediate(animator);
        UiShowcaseAnimatorUtility::RandomizeShowcaseIdlePhase(animator);
    }
}

void PlayerAvatarView::SetFloatie(Object floatie) {
    EmptyOrigin(_floatieOrigin);
    PutAtOrigin(*floatie, *_floatieOrigin);
    if (const Ref<TransportBuoy> model = floatie->GetComponent<TransportBuoy>()) model->EnableModel(true);
}

void PlayerAvatarView::ClearAvatar() {
    // Forgetting the character also stops waiting poses: they find that theirs is no longer the
    // current one.
    _avatar = nullptr;
    EmptyOrigin(_avatarOrigin);
}

void PlayerAvatarView::PlayAnimation(AvatarAnimations animation, float delay) {
    if (_avatar) StartRoutine(Pose(_avatar, animation, delay));
}

void PlayerAvatarView::KeepShowcaseAnimatorAlive() {
    const Ref<Animator> animator = UiShowcaseAnimatorUtility::ResolveAnimator(_avatar);
    if (!animator) return;
    animator->SetEnabled(true);
    animator->alwaysAnimate = true;
    // A pose that is ready is left as it is; starting the idle again each time would cut it short.
    if (!UiShowcaseAnimatorUtility::IsPoseReady(animator))
        UiShowcaseAnimatorUtility::ApplyShowcaseIdleImmediate(animator);
    UiShowcaseAnimatorUtility::ForceAnimatorEvaluate(animator);
}

Routine PlayerAvatarView::Pose(Object avatar, AvatarAnimations animation, float delay) {
    co_await NextFrame();
    // A character replaced during the first frame skips the delay, and the next line ends the
    // routine.
    if (delay > 0 && avatar && avatar == _avatar) co_await Seconds(delay);
    // Checked after the waits, since the character may have been destroyed or replaced meanwhile.
    if (!avatar || avatar != _avatar) co_return;
    const Ref<Animator> animator = UiShowcaseAnimatorUtility::ResolveAnimator(avatar);
    if (animation != AvatarAnimations::Idle) {
        const Ref<HumanoidController> humanoid = avatar->GetComponent<HumanoidController>();
        if (!humanoid) co_return;
        // Cheering passes 0 and Neutral 1; Idle never gets here.
        humanoid->PodiumShowcaseNoSad(animation == AvatarAnimations::Cheering ? 0 : 1);
        UiShowcaseAnimatorUtility::ForceAnimatorEvaluate(animator);
        co_return;
    }
    if (!animator) co_return;
    UiShowcaseAnimatorUtility::ApplyShowcaseIdleImmediate(animator);
    // The idle gets two ends of frames to take hold before its phase is shifted.
    for (int i = 0; i < POSE_END_OF_FRAME_WAITS; ++i) co_await EndOfFrame();
    UiShowcaseAnimatorUtility::RandomizeShowcaseIdlePhase(animator);
}

}  // namespace flumeway
