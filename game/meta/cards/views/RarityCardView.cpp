#include "game/meta/cards/views/RarityCardView.h"

#include "game/foundation/interface/InterfaceComponents.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/views/CardViewParts.h"
#include "game/meta/missions/skins/SkinMissionsService.h"
#include "game/modes/slingshot/SlingshotEventReward.h"

namespace flumeway {

using namespace engine;

FIELDS(RarityCardView, _useTypeIcon, _forceNamedFrame, _previewImage, _largePreviewImage, _rarityStateView,
       _cardGrayscale, _cardTypeImage, _selectedStates, _lockedState, _lockedStateText, _lockedStetePreviewImage,
       _eventOnlyLockedState, _missionsOnlyLockedState, _skinMissionProgressState, _skinMissionProgressFill,
       _missionFillerBar, _missionAmount, _missionDescrption, _newLockedTitle, _cardButton, _customActionButton,
       _fxHolder, _purchaseInfo, _purchaseButton, _confirmPurchaseButton, _purchasePriceAmount, _timerIcon,
       _slingMissionDescrption, _goalHaze)
METHODS(RarityCardView, Callback_OnCardClicked)

void RarityCardView::OnCreate() {
    _customActionButton->Clicked.Add(this, &RarityCardView::OnCustomActionClicked);
    ShowPart(_customActionButton, bool(_clickCallback));
    if (_purchaseButton) _purchaseButton->Clicked.Add(this, &RarityCardView::OnPurchaseButtonClicked);
    if (_confirmPurchaseButton) {
        _confirmPurchaseButton->Clicked.Add(this, &RarityCardView::AttemptPurchase);
        _confirmPurchaseOriginalScale = _confirmPurchaseButton->Owner().LocalScale();
        _confirmPurchaseButton->Owner().SetActive(false);
    }
    EnsurePurchasePriceBar();
}

void RarityCardView::OnDestroy() {
    StopFollowing();
    _revealMotions.Kill();
}

void RarityCardView::SetData(const Ref<engine::Object>& item) {
    ListCell::SetData(item);
    SetCard(dynamic_cast<CardData*>(item.Get()));
}

void RarityCardView::StopFollowing() {
    if (_cardData) _cardData->Updated.Remove(std::exchange(following, {}));
}

void RarityCardView::SetCard(Ref<CardData> card, CardDropType type) {
    constexpr float PreviewWidth = 256, EpicPreviewWidth = 286;
    dropType = type;
    StopFollowing();
    if (!card) return;
    if (card != _cardData) HideConfirmPurchaseButton();
    _cardData = card;
    following = card->Updated.AddOwned(this, [this](Ref<CardData>, bool) { UpdateCardState(); });
    const CardManager& cards = *CardManager::Instance();
    if (const ViewSettings* const view = cards.GetView(card->Id()))
        for (const Ref<Image>& picture : {_previewImage, _lockedStetePreviewImage, _largePreviewImage})
            if (picture) picture->SetSprite(view->Preview());
    const Ref<Sprite> kind = card->IsItem() ? cards.GetViewConfiguration()->GetCardTypeSprite(card->Type()) : nullptr;
    if (kind) _cardTypeImage->SetSprite(kind);
    _cardTypeImage->Owner().Parent()->SetActive(card->IsItem());
    _rarityStateView->SetRarity(*card);
    for (const Ref<Image>& picture : {_previewImage, _lockedStetePreviewImage})
        CardViewParts::FitToWidth(*picture, card->Rarity() == CardRarity::Epic ? EpicPreviewWidth : PreviewWidth);
    UpdateCardState();
}

void RarityCardView::SetCardUnlockedPreview(Ref<CardData> card) {
    SetCard(card);
    if (!card) return;
    StopFollowing();
    ShowUnlocked();
    _cardButton->SetInteractable(false);
}

void RarityCardView::UpdateCardState() {
    if (!_cardData) return;
    if (!_cardData->IsUnlocked()) return ShowLocked();
    ShowUnlocked();
    ShowSelected(_cardData->IsSelected());
    _cardButton->SetInteractable(!_cardData->IsSelected() || SkinMissionsService::IsSkinMissionsActive());
}

void RarityCardView::ShowSelected(bool isSelected) {
    for (const Object& mark : _selectedStates) ShowPart(mark, isSelected);
}

void RarityCardView::ShowUnlocked() {
    ShowSelected(false);
    for (const Object& part : {_lockedState, _eventOnlyLockedState, _skinMissionProgressState, _missionsOnlyLockedState,
                               _purchaseInfo, _timerIcon})
        ShowPart(part, false);
    ShowPart(_purchasePriceBarRectMask, false);
    ShowPart(_slingMissionDescrption, false);
    _cardButton->SetInteractable(true);
    _cardGrayscale->Revert();
    const bool hasNoName = SkinMissionsService::IsSkinMissionsActive() && !_isInRevealSequence && !_forceNamedFrame;
    _rarityStateView->SetRarity(*_cardData, hasNoName);
    ShowPart(_previewImage, !hasNoName || !_largePreviewImage);
    ShowPart(_largePreviewImage, hasNoName);
    ShowPart(_lockedStetePreviewImage, false);
    PlaceSilhouette(false);
}

RarityCardView::LockedLook RarityCardView::ChooseLockedLook() const {
    if (SlingshotEventReward::IsRewardCard(_cardData)) return LockedLook::SlingshotReward;
    if (!SkinMissionsService::IsSkinMissionsActive() && _cardData->IsEffectivelyOnlyGivenInEvents())
        return LockedLook::EventOnly;
    if (_cardData->ShouldShowSkinMissionProgress()) return LockedLook::MissionProgress;
    return _cardData->CanBePurchasedWithGems() ? LockedLook::GemPurchase : LockedLook::Plain;
}

bool RarityCardView::IsInfoOnlyLockedCard() const {
    return SkinMissionsService::IsSkinMissionsActive() && !_cardData->IsUnlocked() &&
           !_cardData->CanBePurchasedWithGems() && !_cardData->ShouldShowSkinMissionProgress();
}

void RarityCardView::PlaceSilhouette(bool isAboveGoal) {
    if (!_goalHaze) return;
    _goalHaze->SetActive(isAboveGoal);
    _lockedStetePreviewImage->Owner().SetLocalScale(Vector3::One() * (isAboveGoal ? 0.8f : 1));
    _lockedStetePreviewImage->GetRectTransform().SetAnchoredPosition({0, isAboveGoal ? 25.f : 8.f});
}

void RarityCardView::ShowLocked() {
    using Parts = CardViewParts;
    const LockedLook look = ChooseLockedLook();
    const bool isReward = look == LockedLook::SlingshotReward, hasProgress = look == LockedLook::MissionProgress,
               isForSale = look == LockedLook::GemPurchase;
    ShowSelected(false);
    _rarityStateView->DisableTitle();
    Parts::Write(_newLockedTitle, _cardData->Settings->Name());
    if (IsInfoOnlyLockedCard()) Parts::Write(_lockedStateText, Localization::TranslationOr("LOCKED", "Locked"));
    else Parts::Write(_lockedStateText, _cardData->Settings->Name());

    ShowPart(_lockedState, isForSale || look == LockedLook::Plain);
    ShowPart(_eventOnlyLockedState, look == LockedLook::EventOnly);
    ShowPart(_missionsOnlyLockedState, false);
    ShowPart(_skinMissionProgressState, isReward || hasProgress);
    ShowPart(_missionAmount, hasProgress);
    ShowPart(_missionDescrption, hasProgress);
    ShowPart(_missionFillerBar, hasProgress);
    ShowPart(_timerIcon, isReward);
    ShowPart(_slingMissionDescrption, isReward);
    ShowPart(_purchaseInfo, isForSale);
    ShowPart(_lockedStateText, !isForSale);
    if (hasProgress) {
        const SkinMissionProgress& mission = *_cardData->GetSkinMissionProgress();
        if (_skinMissionProgressFill) _skinMissionProgressFill->SetFillAmount(mission.GetFillAmount());
        Parts::Write(_missionAmount, std::to_string(mission.GetProgress()) + "/" + std::to_string(mission.Goal()));
        Parts::Write(_missionDescrption, mission.GetDescription());
    }
    if (isReward) Parts::Write(_slingMissionDescrption, SlingshotEventReward::GetPreviewDescription());
    if (isForSale) Parts::Write(_purchasePriceAmount, std::to_string(_cardData->GetPurchaseGemPrice()));

    _cardGrayscale->Apply();
    _cardButton->SetInteractable(isReward || SkinMissionsService::IsSkinMissionsActive());
    SyncPurchasePriceBar(isForSale);
    ShowPart(_previewImage, false);
    ShowPart(_largePreviewImage, false);
    ShowPart(_lockedStetePreviewImage, true);
    PlaceSilhouette(isReward || hasProgress);
    HideConfirmPurchaseButton();
}

void RarityCardView::Callback_OnCardClicked() {
    const Ref<CardData> card = _cardData;
    if (!card) return;
    CardManager& cards = *CardManager::Instance();
    if (card->IsUnlocked()) {
        HideActiveConfirmPurchaseButton();
        if (!card->IsSelected()) CardViewParts::Select(*card);
        else if (cards.ShouldRestoreShopPreview(card)) cards.RequestCardPreview(card);
        return;
    }
    const bool isReward = SlingshotEventReward::IsRewardCard(card), wasConfirming = IsConfirming();
    if (!isReward && !SkinMissionsService::IsSkinMissionsActive()) return;
    HideActiveConfirmPurchaseButton();
    cards.RequestCardPreview(card);
    if (isReward || IsInfoOnlyLockedCard()) cards.ShowLockedCardInfo(card);
    else if (!wasConfirming) ShowConfirmPurchaseButton();
}

void RarityCardView::SetCustomClickCallback(Action callback, bool disableAfterClick) {
    _clickCallback = std::move(callback);
    _disableAfterClick = disableAfterClick;
    _customActionButton->Owner().SetActive(true);
    _customActionButton->SetInteractable(true);
}

void RarityCardView::OnCustomActionClicked() {
    const Action callback = _clickCallback;
    if (_disableAfterClick) {
        _clickCallback = nullptr;
        _customActionButton->SetInteractable(false);
        _customActionButton->Owner().SetActive(false);
    }
    if (callback) callback();
}

}  // namespace flumeway
