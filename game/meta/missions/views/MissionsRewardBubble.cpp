#include "game/meta/missions/views/MissionsRewardBubble.h"

#include "game/foundation/interface/InterfaceComponents.h"
#include "game/meta/cards/views/RarityCardView.h"
#include "game/ui/ShowPart.h"
#include "game/ui/animation/LoopingAnimations.h"

namespace flumeway {

using namespace engine;

FIELDS(MissionsRewardBubble, _missionsRewardType, _rewardIcon, _rewardCoinsIcon, _rewardGemsIcon, _rewardIconFinalGems,
       _checkMark, _nextMark, _rewardCountText, _uIFloatingAnimation, _grayscale, _cardReward, _epicCardPack2,
       _positionOffset)

void MissionsRewardBubble::SetRewardAmountAndGoal(int goal, int amount) {
    _rewardGoal = goal;
    _rewardAmount = amount;
    SetStateView();
}

void MissionsRewardBubble::SetState(MissionsRewardBubbleState state) {
    _missionsRewardBubbleState = state;
    SetStateView();
}

void MissionsRewardBubble::SetPreview(Preview shown, int count) {
    preview = shown;
    previewCount = shown == Preview::None || shown == Preview::Card ? 0 : Max(count, 1);
    SetStateView();
}

void MissionsRewardBubble::SetCardRewardPreview(Ref<CardData> card, bool showAsLockedPreview) {
    SetPreview(card && _cardReward ? Preview::Card : Preview::None, 0);
    if (preview != Preview::Card) return;
    if (showAsLockedPreview) _cardReward->SetCard(card);
    else _cardReward->SetCardUnlockedPreview(card);
}

void MissionsRewardBubble::SetCurrencyRewardPreview(CurrencyRewardPreviewType type, int amount) {
    constexpr Preview ByType[] = {Preview::None, Preview::Coins, Preview::Gems};
    _rewardAmount = Max(amount, 1);
    SetPreview(ByType[size_t(type)], amount);
}

void MissionsRewardBubble::ClearCurrencyRewardPreview() {
    if (preview == Preview::Coins || preview == Preview::Gems) SetPreview(Preview::None, 0);
}

void MissionsRewardBubble::ClearRegularMissionsRewardPreview() {
    if (preview == Preview::FinalGems) SetPreview(Preview::None, 0);
}

MissionsRewardBubble::Object MissionsRewardBubble::GetCurrencyRewardIconTransform(
    CurrencyRewardPreviewType type) const {
    if (type == CurrencyRewardPreviewType::None) return _rewardIcon;
    return type == CurrencyRewardPreviewType::Coins ? _rewardCoinsIcon : _rewardGemsIcon;
}

void MissionsRewardBubble::SetStateView() {
    const bool isClaimed = _missionsRewardBubbleState == MissionsRewardBubbleState::Claimed;
    const bool isNext = _missionsRewardBubbleState == MissionsRewardBubbleState::Next;
    const bool showsPacks = preview == Preview::EpicPacks, showsOwnReward = preview == Preview::None && !isClaimed;
    ShowPart(_cardReward, preview == Preview::Card);
    ShowPart(_epicCardPack2, showsPacks);
    ShowPart(_rewardCoinsIcon, preview == Preview::Coins);
    ShowPart(_rewardGemsIcon, preview == Preview::Gems);
    ShowPart(_rewardIconFinalGems, preview == Preview::FinalGems);
    ShowPart(_rewardIcon, showsOwnReward || showsPacks);
    ShowPart(_rewardCountText, previewCount > 0 || (showsOwnReward && _rewardAmount > 1));
    _rewardCountText->SetText(std::to_string(previewCount > 0 ? previewCount : _rewardAmount));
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
