#include "game/meta/shop/offers/MultiPackView.h"

#include "game/foundation/interface/InterfaceHelpers.h"
#include "game/foundation/motion/Motions.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/shop/store/IAPShopManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/ui/ShowPart.h"
#include "game/ui/animation/PartMotions.h"
#include "game/ui/animation/ScaleTweens.h"

namespace flumeway {

using namespace engine;

FIELDS(MultiPackView, buyButton, titleContainer, discountContainer, titleText, priceText, originalPriceText,
       discountShake, moveEase, scaleEase, scaleDuration, rewardsDelay, discountPulse)

OfferPrices OfferPrices::Of(std::string_view productId, float discountPercent) {
    const std::optional<LocalizedPriceInfo> info = TolvexBrume::GetLocalizedProductPriceInfo(productId);
    if (!info) return {};
    if (discountPercent >= 100) return {info->formattedPrice, ""};
    return {info->formattedPrice,
            LocalizedPriceFormatter::Format(float(info->price) / (1 - discountPercent / 100), info->isoCurrencyCode)};
}

void MultiPackView::ToggleTitleContainer(bool state) { ShowPart(titleContainer, state); }

bool MultiPackView::EndPurchase(bool isBought, const std::vector<int>& owed) const {
    const bool isShown = isBought && IsActiveAndEnabled();
    IAPShopManager::Instance()->OnShopBusyInTransaction.Raise(isShown);
    if (!isShown)
        for (const int entry : owed) CardPackManager::Instance()->KeepForMainMenu(entry);
    return isShown;
}

void MultiPackView::Hide(float delay) {
    if (busy) return;
    IAPShopManager::Instance()->OnShopBusyInTransaction.Raise(false);
    After(delay, *this, [this] { Owner().SetActive(false); });
}

void MultiPackView::OnCreate() {
    IAPShopManager::Instance()->OnShopBusyInTransaction.AddOwned(this, [this](bool isBusy) {
        if (!isBusy) buyButton->SetInteractable(true);  // however the purchase ended, and if it never does
    });
}

// Nothing moves while the shop is closed.
void MultiPackView::OnEnable() {
    DoIdleSequence();
    DiscountHighlight();
}

void MultiPackView::OnDisable() {
    _idleMotions.Kill();
    _discountMotions.Kill();
}

// The part rests in the middle of its parent.
void MultiPackView::DoIdleAnimation(Part part, Floating floating) {
    constexpr float Duration = 2, Rotation = 20;
    RectTransform::Of(*part)->SetAnchoredPosition({});
    part->SetLocalEuler({});
    _idleMotions.Track(PartMotions::MoveY(part, floating.move, Duration)
                           .Ease(moveEase)
                           .Delay(floating.delay)
                           .Loops(-1, LoopType::Yoyo)
                           .Start());
    _idleMotions.Track(BlendableMotion::LocalRotateBy(part, {0, Rotation, Rotation / 10}, Duration, moveEase, -1,
                                                      LoopType::Yoyo, floating.delay));
}

void MultiPackView::DiscountHighlight() {
    constexpr float DISCOUNT_POP_DURATION = 0.5f, DISCOUNT_POP_DELAY = 0.5f, DISCOUNT_YOYO_DURATION = 1.475f,
                    DISCOUNT_YOYO_DELAY = 1.5f;
    _discountMotions.Kill();
    if (!discountContainer->IsActiveInTree()) return;
    discountShake->SetEnabled(false);
    const auto pulse = [this] {
        discountShake->SetEnabled(true);
        _discountMotions.Track(PartMotions::Scale(discountContainer, Vector3::One(), Vector3::One() * discountPulse,
                                                  DISCOUNT_YOYO_DURATION)
                                   .Ease(Ease::OutBounce)
                                   .Delay(DISCOUNT_YOYO_DELAY)
                                   .Loops(-1, LoopType::Yoyo)
                                   .Start());
    };
    _discountMotions.Track(ScaleIn(*discountContainer, DISCOUNT_POP_DURATION)
                               .Ease(Ease::OutBounce)
                               .Delay(DISCOUNT_POP_DELAY)
                               .OnComplete(pulse)
                               .Start());
}

}  // namespace flumeway
