#include "game/meta/shop/offers/NoAdsOfferPopup.h"

#include "game/meta/shop/store/IAPShopManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/sdk/core/TolvexSettings.h"
#include "game/services/NoAdsOffer.h"

namespace flumeway {

using namespace engine;

FIELDS(NoAdsOfferPopup, buyButton, priceText)
METHODS(NoAdsOfferPopup, OnBuyButtonClick)

void NoAdsOfferPopup::Open(bool useTransition, TransitionParams transitionParams) {
    UIPopup::Open(useTransition, std::move(transitionParams));
    const std::string price = TolvexBrume::GetLocalizedProductPrice(TolvexSettings::Get().noAdsProductId);
    priceText->SetText(price);
    buyButton->SetInteractable(!price.empty() && !NoAdsOffer::IsOwned());
}

void NoAdsOfferPopup::OnBuyButtonClick() {
    IAPShopManager::Instance()->Buy(TolvexSettings::Get().noAdsProductId,
                                    [self = Ref<NoAdsOfferPopup>(this)](bool isBought) {
                                        if (isBought && self) self->Close();
                                    });
}

}  // namespace flumeway
