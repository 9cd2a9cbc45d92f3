// A chest shakes, opens onto the cards of a pool's rewards, and waits for them to be claimed.
#pragma once

#include "engine/interface/Canvas.h"
#include "engine/interface/Selectable.h"
#include "engine/scene/Component.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/modes/slingshot/rules/SlingshotPoolRewards.h"

namespace flumeway {

class RarityCardView;

class SlingshotPoolRewardsView : public engine::Component {
    COMPONENT_TYPE(SlingshotPoolRewardsView, engine::Component)

public:
    void Show(const std::vector<SlingshotPoolReward>& rewards, std::function<void()> onClaimed);
    void Hide();  // what was not claimed stays owed
    void OnRewardClaimClicked();

protected:
    void OnDestroy() override { ClearCards(); }

private:
    struct RewardSlot {
        SlingshotPoolReward Reward;
        engine::Ref<CardData> card = nullptr;
        engine::Ref<engine::SceneObject> View = nullptr;  // none: there is no card for it, or no place
    };

    void SpawnRewardCards(const std::vector<SlingshotPoolReward>& rewards);
    void ClearCards();
    void ShakeChest();
    void OpenChest();
    void PlayRewardsPopIn(float delay);

    engine::Ref<RarityCardView> _rewardView;  // a template
    std::vector<engine::Ref<engine::SceneObject>> _rewardPositions;
    engine::Ref<engine::Button> _rewardClaimButton;
    engine::Ref<engine::SceneObject> _chestClosed;  // these two may be none
    engine::Ref<engine::CanvasGroup> _chestOpenCanvasGroup;

    std::vector<RewardSlot> _rewardSlots;
    MotionGroup _rewardMotions;
    std::function<void()> _onRewardsClaimed;
};

}  // namespace flumeway
