// Buttons that offer something for money.
#pragma once

#include "engine/async/Task.h"
#include "engine/interface/Label.h"

namespace flumeway {

class UIPopup;

class GetCoinsButton : public engine::Component {
    COMPONENT_TYPE(GetCoinsButton, engine::Component)

public:
    engine::Ref<engine::Label> m_CoinsText;
    engine::Ref<engine::Label> m_PriceText;

    void SetButton(int value, const std::string& price) const;
};

// Opens the offer to play without advertisements. It hides itself in builds without a store, and once it is bought.
class NoAdsOfferButton : public engine::Component {
    COMPONENT_TYPE(NoAdsOfferButton, engine::Component)

public:
    void OnClick();

protected:
    void OnEnable() override { CheckAvailability(); }

private:
    void CheckAvailability();  // throws where the settings name no product
    engine::Task<> OpenOffer();
    void OnOfferClosed();

    engine::Ref<UIPopup> _offerPopup;
    std::string _noAdsBundleId;
};

}  // namespace flumeway
