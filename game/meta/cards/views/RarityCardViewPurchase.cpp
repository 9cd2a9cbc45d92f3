// A locked card that is for sale: its price bar, and the button that asks once more.
#include "engine/core/Static.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/views/CardViewParts.h"
#include "game/meta/cards/views/RarityCardView.h"
#include "game/meta/shop/skins/SkinPurchase.h"
#include "game/ui/UIButtonView.h"
#include "game/ui/animation/ScaleTweens.h"

namespace flumeway {

using namespace engine;

namespace {

Static<Ref<RarityCardView>> _activeConfirmPurchaseCard;

void MatchRectToWorldRect(RectTransform& target, const RectTransform& source) {
    const std::array<Vector3, 4> corners = source.WorldCorners();
    const Vector3 extent = corners[2] - corners[0], scale = target.Owner().Parent()->WorldScale();
    target.Owner().SetPlace((corners[0] + corners[2]) * 0.5f, source.Owner().Rotation());
    target.SetSizeDelta({extent.x / (scale.x == 0 ? 1 : scale.x), extent.y / (scale.y == 0 ? 1 : scale.y)});
}

}  // namespace

bool RarityCardView::IsConfirming() const { return _activeConfirmPurchaseCard->Get() == this; }

void RarityCardView::OnPurchaseButtonClicked() {
    if (!_cardData || !_cardData->CanBePurchasedWithGems()) return;
    CardManager::Instance()->RequestCardPreview(_cardData);
    ShowConfirmPurchaseButton();
}

void RarityCardView::ShowConfirmPurchaseButton() {
    constexpr float CONFIRM_APPEAR_SCALE_DURATION = 0.15f, CONFIRM_APPEAR_RELEASE_SCALE = 1.1f;
    if (!_confirmPurchaseButton || !_cardData || !_cardData->CanBePurchasedWithGems()) return;
    HideActiveConfirmPurchaseButton();
    _activeConfirmPurchaseCard = this;
    SceneObject& button = _confirmPurchaseButton->Owner();
    button.SetActive(true);
    const Ref<UIButtonView> view = button.GetComponent<UIButtonView>();
    const Ref<UIButtonViewSettings> feel = view ? view->Settings : nullptr;
    const Ease ease = feel ? feel->ScaleEase : Ease::InOutSine;
    const float seconds = feel ? feel->ScaleDuration : CONFIRM_APPEAR_SCALE_DURATION;
    const Vector3 peak = _confirmPurchaseOriginalScale * (feel ? feel->ReleaseScale : CONFIRM_APPEAR_RELEASE_SCALE);
    Sequence appear;
    appear.Append(ScaleTo(button, peak, seconds).Ease(ease))
        .Append(ScaleTo(button, _confirmPurchaseOriginalScale, seconds).Ease(ease));
    _confirmAppearMotions.Track(appear.Link(button).Start());
}

void RarityCardView::HideConfirmPurchaseButton() {
    if (!IsConfirming()) return;
    _activeConfirmPurchaseCard = nullptr;
    _confirmAppearMotions.Kill();
    _confirmPurchaseButton->Owner().SetLocalScale(_confirmPurchaseOriginalScale);
    _confirmPurchaseButton->Owner().SetActive(false);
}

void RarityCardView::HideActiveConfirmPurchaseButton() {
    if (const Ref<RarityCardView> view = *_activeConfirmPurchaseCard) view->HideConfirmPurchaseButton();
}

void RarityCardView::AttemptPurchase() {
    HideConfirmPurchaseButton();
    SkinPurchase::Attempt(_cardData);
}

// The bar behind the price is the foot of the card's own frame.
void RarityCardView::EnsurePurchasePriceBar() {
    if (_purchasePriceBarRectMask || !_purchaseInfo) return;
    RectTransform& mask = RectTransform::Create("PurchasePriceBarMask", _purchaseInfo.Get());
    mask.Owner().SetAsFirstSibling();
    mask.Stretch();
    _purchasePriceBarRectMask = &mask.Owner().AddComponent<RectMask>();
    _purchasePriceBarImage =
        &RectTransform::Create("PurchasePriceBarImage", &mask.Owner()).Owner().AddComponent<Image>();
    _purchasePriceBarImage->SetRaycastTarget(false);
    mask.Owner().SetLayerOfTree(_purchaseInfo->Layer());
    mask.Owner().SetActive(false);
}

void RarityCardView::SyncPurchasePriceBar(bool isShown) {
    constexpr float PURCHASE_PRICE_BAR_VISIBLE_RATIO = 0.24f;
    EnsurePurchasePriceBar();
    if (!_purchasePriceBarRectMask) return;
    const Ref<Image> frame = isShown ? _rarityStateView->GetActiveFrame() : nullptr;
    ShowPart(_purchasePriceBarRectMask, bool(frame));
    if (!frame) return;
    _purchasePriceBarImage->SetSprite(frame->GetSprite());
    _purchasePriceBarImage->SetMode(frame->Mode());
    _purchasePriceBarImage->SetOverhang(frame->Overhang());
    _purchasePriceBarImage->SetPixelsPerUnitMultiplier(frame->PixelsPerUnitMultiplier());
    MatchRectToWorldRect(_purchasePriceBarImage->GetRectTransform(), frame->GetRectTransform());
    const float height = RectTransform::Of(*_purchaseInfo)->Height();
    _purchasePriceBarRectMask->padding = {0, 0, 0, Max(0.0f, height - PURCHASE_PRICE_BAR_VISIBLE_RATIO * height)};
}

}  // namespace flumeway
