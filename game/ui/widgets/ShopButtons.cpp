#include "game/ui/widgets/ShopButtons.h"

#include "game/sdk/core/TolvexSettings.h"
#include "game/services/NoAdsOffer.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(GetCoinsButton, m_CoinsText, m_PriceText)
FIELDS(NoAdsOfferButton)
METHODS(NoAdsOfferButton, OnClick)

void GetCoinsButton::SetButton(int value, const std::string& price) const {
    m_CoinsText->SetText(std::to_string(value));
    m_PriceText->SetText(price);
}

void NoAdsOfferButton::CheckAvailability() {
    if (!TolvexSettings::Exists()) throw std::runtime_error("[NoAdsButton] Couldn't find TolvexSettings.");
    const TolvexSettings& settings = TolvexSettings::Get();
    if (!settings.IsIAPEnabled || NoAdsOffer::IsOwned()) return Owner().SetActive(false);
    _noAdsBundleId = settings.noAdsProductId;
    if (_noAdsBundleId.empty())
        throw std::runtime_error(
            "[NoAdsButton] You'll need to fill the 'No Ads Bundle Id' in order to use this component.");
    Owner().SetActive(true);
}

void NoAdsOfferButton::OnClick() { OpenOffer(); }

Task<> NoAdsOfferButton::OpenOffer() {
    const Type* const type = Type::Find("NoAdsOfferPopup");
    const Task<Ref<UIPopup>> opening = PopupManager::Instance()->ShowPopupAsync(type);
    _offerPopup = co_await opening;
    if (IsAlive() && _offerPopup) _offerPopup->Closed.Add(this, &NoAdsOfferButton::OnOfferClosed);
}

void NoAdsOfferButton::OnOfferClosed() {
    _offerPopup->Closed.Remove(this, &NoAdsOfferButton::OnOfferClosed);
    CheckAvailability();
}

}  // namespace flumeway
