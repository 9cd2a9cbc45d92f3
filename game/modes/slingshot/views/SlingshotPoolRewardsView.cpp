/*
 * Reveals a pool's rewards and grants them on claim. Show rebuilds the slots, then runs the chain
 * of shake, opening and pop-in, or goes straight to the pop-in when either chest part is unset;
 * the claim button comes last. The steps put their motions into _rewardMotions, so that Hide can
 * stop whatever is still running. A claim grants every slot's reward, hides the view and then
 * calls the callback given to Show.
 */
#include "game/modes/slingshot/views/SlingshotPoolRewardsView.h"

#include "game/meta/cards/views/RarityCardView.h"
#include "game/meta/shop/economy/CurrencyHUD.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(SlingshotPoolRewardsView, _rewardView, _rewardPositions, _rewardClaimButton, _chestClosed, _chestOpenCanvasGroup)
METHODS(SlingshotPoolRewardsView, OnRewardClaimClicked)

void SlingshotPoolRewardsView::Show(const std::vector<SlingshotPoolReward>& rewards, std::function<void()> onClaimed) {
    constexpr float REWARD_POP_DELAY = 1;
    // Must come first: Hide also switches the object off and drops the stored callback, so after
    // the next two lines it would undo them.
    Hide();
    Owner().SetActive(true);
    _onRewardsClaimed = std::move(onClaimed);
    ShowPart(_rewardClaimButton, false);
    SpawnRewardCards(rewards);
    const bool hasChest = _chestClosed && _chestOpenCanvasGroup;
    ShowPart(_chestClosed, hasChest);
    ShowPart(_chestOpenCanvasGroup, false);
    if (hasChest) ShakeChest();
    else PlayRewardsPopIn(REWARD_POP_DELAY);
}

void SlingshotPoolRewardsView::Hide() {
    _rewardMotions.Kill();
    ClearCards();
    _onRewardsClaimed = nullptr;
    Owner().SetActive(false);
}

void SlingshotPoolRewardsView::SpawnRewardCards(const std::vector<SlingshotPoolReward>& rewards) {
    for (const Ref<SceneObject>& place : _rewardPositions) ShowPart(place, false);
    for (size_t i = 0; i < rewards.size(); ++i) {
        RewardSlot& slot = _rewardSlots.emplace_back(RewardSlot{rewards[i]});
        // A reward without a position still gets a slot, so it is granted though never shown: with
        // 3 positions and 5 rewards, the last two slots have no card.
        if (i < _rewardPositions.size()) slot.card = SlingshotPoolRewards::TryCreateCardData(slot.Reward);
        if (!slot.card) continue;
        ShowPart(_rewardPositions[i], true);
        RarityCardView& view = CopyOf(*_rewardView, _rewardPositions[i].Get());
        view.SetForceNamedFrame(true);
        view.SetCardUnlockedPreview(slot.card);
        slot.View = &view.Owner();
        slot.View->SetLocalScale({});
    }
}

void SlingshotPoolRewardsView::ClearCards() {
    // The member is emptied before anything is destroyed, so a later call, such as the one from
    // OnDestroy, finds nothing to destroy twice.
    for (const RewardSlot& slot : std::exchange(_rewardSlots, {})) {
        Destroy(slot.View);
        Destroy(slot.card);
    }
}

void SlingshotPoolRewardsView::ShakeChest() {
    constexpr float CHEST_SHAKE_DELAY = 1, CHEST_SHAKE_DURATION = 0.4f, CHEST_SHAKE_ROTATION_Z = 12,
                    CHEST_SHAKE_VIBRATO = 10;
    _chestClosed->SetLocalRotation({});
    // The chest waits 1 second and shakes for 0.4, so OpenChest runs about 1.4 seconds after Show.
    _rewardMotions.Track(Tween::Punch({0, 0, CHEST_SHAKE_ROTATION_Z}, CHEST_SHAKE_DURATION, CHEST_SHAKE_VIBRATO,
                                      [this](Vector3 angles) { _chestClosed->SetLocalEuler(angles); })
                             .Delay(CHEST_SHAKE_DELAY)
                             .OnComplete([this] { OpenChest(); })
                             .Link(*this)
                             .Start());
}

void SlingshotPoolRewardsView::OpenChest() {
    constexpr float CHEST_OPEN_HOLD_DURATION = 0.5f, CHEST_FADE_DURATION = 0.3f;
    const Ref<CanvasGroup> chest = _chestOpenCanvasGroup;
    ShowPart(_chestClosed, false);
    ShowPart(chest, true);
    chest->alpha = 1;
    AudioLibrary::PlaySFX(SFXAudioType::chestOpen);
    // The pop-in and the fade below wait the same 0.5 seconds, so the first card starts to grow as
    // the open chest starts to fade.
    PlayRewardsPopIn(CHEST_OPEN_HOLD_DURATION);
    _rewardMotions.Track(Tween(1.0f, 0.0f, CHEST_FADE_DURATION, [chest](float alpha) { chest->alpha = alpha; })
                             .Delay(CHEST_OPEN_HOLD_DURATION)
                             .OnComplete([chest] { ShowPart(chest, false); })
                             .Link(chest)
                             .Start());
}

void SlingshotPoolRewardsView::PlayRewardsPopIn(float delay) {
    constexpr float REWARD_POP_STAGGER = 0.15f, REWARD_POP_DURATION = 0.3f;
    for (const RewardSlot& slot : _rewardSlots) {
        const Ref<SceneObject> view = slot.View;
        if (!view) continue;
        _rewardMotions.Track(
            Tween(Vector3(), Vector3::One(), REWARD_POP_DURATION, [view](Vector3 size) { view->SetLocalScale(size); })
                .Ease(Ease::OutBack)
                .Delay(delay)
                .Link(view)
                .Start());
        delay += REWARD_POP_STAGGER;
    }
    // With three cards and a first delay of 0.5, they start at 0.5, 0.65 and 0.8, and delay ends
    // at 0.95. The button then shows at 1.25, shortly after the last card is full size at 1.1.
    // Slots without a view add no delay.
    _rewardMotions.Track(After(delay + REWARD_POP_DURATION, *this, [this] { ShowPart(_rewardClaimButton, true); }));
}

void SlingshotPoolRewardsView::OnRewardClaimClicked() {
    // Taking the callback out makes a second click return below, so one Show grants once. Show
    // therefore needs a callback that is not empty, or the claim grants nothing.
    const std::function<void()> then = std::exchange(_onRewardsClaimed, nullptr);
    if (!then) return;
    for (const RewardSlot& slot : _rewardSlots) {
        const bool flies =
            slot.View && CurrencyHUD::Instance()->IsCurrencyVisible(SlingshotPoolRewards::GetCurrencyType(slot.Reward));
        // The card's parent is passed rather than the card itself, which Hide destroys right
        // after.
        SlingshotPoolRewards::GrantReward(slot.Reward, flies ? slot.View->Parent() : nullptr);
    }
    Hide();
    // Called last, so a callback that calls Show again is not undone by Hide.
    then();
}

}  // namespace flumeway
