#include "game/meta/missions/views/MissionsRewardBubble.h"

#include "game/foundation/interface/InterfaceComponents.h"
#include "game/meta/cards/views/RarityCardView.h"
#include "game/ui/ShowPart.h"
#include "game/ui/animation/LoopingAnimations.h"

namespace flumeway {

using namespace engine;

FIELDS(MissionsRewardBubble, _missionsRewardType, _rewardIcon, _checkMark, _nextMark, _rewardCountText,
       _uIFloatingAnimation, _grayscale, _cardReward, _epicCardPack2, _positionOffset)

void MissionsRewardBubble::SetRewardAmountAndGoal(int goal, int amount) {
    _rewardGoal = goal;
    _rewardAmount = amount;
    SetStateView();
}

void MissionsRewardBubble::SetState(MissionsRewardBubbleState state) {
    _missionsRewardBubbleState = state;
    SetStateView();
}

void MissionsRewardBubble::SetCardRewardPreview(Ref<CardData> card, bool showAsLockedPreview) {
    _previewCard = _cardReward ? card : nullptr;
    _epicCardPackPreviewCount = 0;
    SetStateView();
    if (!_previewCard) return;
    if (showAsLockedPreview) _cardReward->SetCard(card);
    else _cardReward->SetCardUnlockedPreview(card);
}

void MissionsRewardBubble::SetEpicCardPackRewardPreview(int packCount) {
    _previewCard = nullptr;
    _epicCardPackPreviewCount = Max(packCount, 1);
    SetStateView();
}

void MissionsRewardBubble::SetStateView() {
    const bool isClaimed = _missionsRewardBubbleState == MissionsRewardBubbleState::Claimed;
    const bool isNext = _missionsRewardBubbleState == MissionsRewardBubbleState::Next;
    const bool showsPacks = _epicCardPackPreviewCount > 0;
    ShowPart(_cardReward, bool(_previewCard));
    ShowPart(_epicCardPack2, showsPacks);
    ShowPart(_rewardIcon, !_previewCard && (!isClaimed || showsPacks));
    ShowPart(_rewardCountText, showsPacks || (!isClaimed && !_previewCard && _rewardAmount > 1));
    _rewardCountText->SetText(std::to_string(showsPacks ? _epicCardPackPreviewCount : _rewardAmount));
    ShowPart(_checkMark, isClaimed);
    ShowPart(_nextMark, isNext);
    if (const Ref<ShineEffect> shine = (showsPacks ? _epicCardPack2 : _rewardIcon)->GetComponent<ShineEffect>())
        isNext ? shine->Play() : shine->Stop();
    isNext ? _uIFloatingAnimation->Play() : _uIFloatingAnimation->Stop();
    isClaimed ? _grayscale->Apply() : _grayscale->Revert();
}

void MissionsRewardBubble::SetProgressBarAnchoredPosition(float barX) {
    RectTransform& rectangle = *RectTransform::Of(Owner());
    if (!_defaultAnchoredPosition) _defaultAnchoredPosition = rectangle.AnchoredPosition();
    rectangle.SetAnchoredPosition(Vector2(barX, _defaultAnchoredPosition->y) + _positionOffset);
}

void MissionsRewardBubble::ClaimReward(MedalTrack& track, int claimOrder) {
    if (!MedalTrack::IsCardPackReward(_missionsRewardType)) track.PlayConfettis();
    track.BeginTrackRewardClaim(_missionsRewardType, _rewardAmount);
    SetState(MissionsRewardBubbleState::Claimed);
    After(float(claimOrder) * CLAIM_DELAY_PER_ORDER, *this,
          [this, track = Ref(&track)] { track->GrantTrackReward(_missionsRewardType, _rewardIcon); });
}

}  // namespace flumeway
