#include "game/meta/shop/store/IAPShopItemWidget.h"

#include "game/foundation/texts/Translate.h"
#include "game/meta/shop/store/IAPShopManager.h"
#include "game/meta/shop/store/ShopViews.h"
#include "game/sdk/TolvexBrume.h"
#include "game/ui/ShowPart.h"
#include "game/ui/widgets/RisingToast.h"

namespace flumeway {

using namespace engine;

FIELDS(IAPShopItemWidget, productId, priceText, quantityText, dealText, button, notification, adIcon, noVideoIcon,
       uiShiny, cantBuyToast)
METHODS(IAPShopItemWidget, TryBuy)

void IAPShopItemWidget::OnCreate() {
    IAPShopManager::Instance()->Initialized.Add(this, &IAPShopItemWidget::Refresh);  // prices may come late
    IAPShopManager::Instance()->OnShopBusyInTransaction.Add(this, &IAPShopItemWidget::OnShopBusy);
    if (IsDailyDealWidget()) TolvexBrume::SubscribeOnRewardedVideoLoaded(this, &IAPShopItemWidget::OnVideoLoaded);
}

void IAPShopItemWidget::OnEnable() {
    Refresh();
    if (IsDailyDealWidget()) StartRoutine(CountDown());
}

Routine IAPShopItemWidget::CountDown() {
    constexpr float DEAL_COOLDOWN_REFRESH_INTERVAL_SECONDS = 1;
    while (true) {
        co_await Seconds(DEAL_COOLDOWN_REFRESH_INTERVAL_SECONDS);
        Refresh();
    }
}

void IAPShopItemWidget::Refresh() {
    if (!IsActiveAndEnabled()) return;
    IAPShopManager::Product* const product = IAPShopManager::Instance()->GetProduct(productId);
    if (!product) return;
    product->Origin = &Owner();
    if (quantityText) quantityText->SetText(std::to_string(product->Quantity));
    if (IsDailyDealWidget()) return TrySetDealsInfo(product->BoughtWithCurrencyType == CurrencyType::RV);
    const bool isInStore = product->BoughtWithCurrencyType == CurrencyType::IAP;
    const std::string price = isInStore ? TolvexBrume::GetLocalizedProductPrice(productId) : ToText(product->Price);
    if (priceText) priceText->SetText(price);
    button->SetInteractable(!price.empty() && !isWaiting);
}

void IAPShopItemWidget::TrySetDealsInfo(bool isRvCurrencyDeal) {
    const IAPShopManager& shop = *IAPShopManager::Instance();
    const bool isGems = productId == IAPShopManager::GemsDealId;
    const bool isClaimable = isGems ? shop.CanUseGemsDeal() : shop.CanUseCoinsDeal();
    button->SetInteractable(isClaimable && !isWaiting);
    ShowPart(notification, isClaimable);
    ShowPart(adIcon, isClaimable && isRvCurrencyDeal);
    const bool lacksVideo = isRvCurrencyDeal && !TolvexBrume::IsRewardedVideoAvailable();
    ShowPart(noVideoIcon, !isClaimable && lacksVideo);
    if (uiShiny && uiShiny->IsPlaying() != isClaimable) isClaimable ? uiShiny->Play() : uiShiny->Stop();
    if (!dealText) return;
    if (isClaimable) dealText->SetText(Translate("CLAIM_EXCLAM_MARK"));
    else if (lacksVideo) dealText->SetText("");
    else
        dealText->SetText(isGems ? shop.GetCooldownHoursMinutesBeforeGemsDealRefresh()
                                 : shop.GetCooldownHoursMinutesBeforeCoinsDealRefresh());
}

void IAPShopItemWidget::TryBuy() {
    isWaiting = true;
    button->SetInteractable(false);
    const bool hasBegun =
        IAPShopManager::Instance()->Buy(productId, [self = Ref<IAPShopItemWidget>(this)](bool isBought) {
            if (self) self->OnBuyResult(isBought);
        });
    if (!hasBegun) Release();
}

void IAPShopItemWidget::Release() {
    isWaiting = false;
    button->SetInteractable(true);
    Refresh();
}

void IAPShopItemWidget::OnShopBusy(bool isBusy) {
    if (!isBusy && isWaiting) Release();  // the store may never answer
}

void IAPShopItemWidget::OnBuyResult(bool isBought) {
    isWaiting = false;
    const IAPShopManager::Product* const product = IAPShopManager::Instance()->GetProduct(productId);
    const bool lacksGems = !isBought && product && product->BoughtWithCurrencyType == CurrencyType::Gems;
    if (lacksGems && cantBuyToast)
        cantBuyToast->ShowAt(button->Owner().Position(), ShopViews::NotEnough(CurrencyType::Gems),
                             [this] { Release(); });
    else Release();
}

}  // namespace flumeway
