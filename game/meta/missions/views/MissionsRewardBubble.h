// One reward on a track of medals. It only shows: its track owes the reward, and gives it when the bubble asks.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/ShineEffect.h"
#include "game/meta/missions/MedalTrack.h"

namespace flumeway {

class CardData;
class Grayscale;
class RarityCardView;
class UIFloatingAnimation;

enum class MissionsRewardBubbleState { Available = 0, Next = 1, Claimed = 2 };

class MissionsRewardBubble : public engine::Component {
    COMPONENT_TYPE(MissionsRewardBubble, engine::Component)

public:
    using Object = engine::Ref<engine::SceneObject>;
    enum class CurrencyRewardPreviewType { None = 0, Coins = 1, Gems = 2 };

    static constexpr float CLAIM_DELAY_PER_ORDER = 0.5f;  // seconds

    MissionsRewardType MissionRewardType() const { return _missionsRewardType; }
    MissionsRewardBubbleState MissionsRewardState() const { return _missionsRewardBubbleState; }
    int GetRewardGoal() const { return _rewardGoal; }

    void SetRewardAmountAndGoal(int goal, int amount);
    void SetState(MissionsRewardBubbleState state);
    void SetProgressBarAnchoredPosition(float barX);
    void ClaimReward(MedalTrack& track, int claimOrder);  // from 1: those reached at once follow each other

    // In place of its icon; each ends the other.
    void SetCardRewardPreview(engine::Ref<CardData> card, bool showAsLockedPreview);
    void SetEpicCardPackRewardPreview(int packCount) { SetPreview(Preview::EpicPacks, packCount); }
    void SetCoinsRewardPreview(int amount) { SetCurrencyRewardPreview(CurrencyRewardPreviewType::Coins, amount); }
    void SetGemsRewardPreview(int amount) { SetCurrencyRewardPreview(CurrencyRewardPreviewType::Gems, amount); }
    void SetCurrencyRewardPreview(CurrencyRewardPreviewType type, int amount);  // it becomes the reward's amount
    void SetRegularMissionsGemsRewardPreview(int gems) { SetPreview(Preview::FinalGems, gems); }
    void ClearCurrencyRewardPreview();
    void ClearRegularMissionsRewardPreview();
    Object GetCurrencyRewardIconTransform(CurrencyRewardPreviewType type) const;

private:
    enum class Preview { None, Card, EpicPacks, Coins, Gems, FinalGems };

    void SetPreview(Preview shown, int count);
    void SetStateView();

    MissionsRewardType _missionsRewardType = MissionsRewardType::Coins;
    Object _rewardIcon;
    Object _rewardCoinsIcon, _rewardGemsIcon, _rewardIconFinalGems;
    Object _checkMark;
    Object _nextMark;  // shown while it is the next
    engine::Ref<engine::Label> _rewardCountText;
    engine::Ref<UIFloatingAnimation> _uIFloatingAnimation;
    engine::Ref<Grayscale> _grayscale;
    engine::Ref<RarityCardView> _cardReward;  // these two only on the event's last bubble
    Object _epicCardPack2;
    engine::Vector2 _positionOffset;

    std::optional<engine::Vector2> _defaultAnchoredPosition;
    Preview preview = Preview::None;
    int previewCount = 0;  // 0: the preview brings no number
    int _rewardAmount = 0;
    int _rewardGoal = 0;
    MissionsRewardBubbleState _missionsRewardBubbleState = MissionsRewardBubbleState::Available;
};

}  // namespace flumeway
