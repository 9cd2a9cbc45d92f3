// The offer to play without the advertisements between races. Its product is named in the services' settings.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class NoAdsOfferPopup : public UIPopup {
    COMPONENT_TYPE(NoAdsOfferPopup, UIPopup)
public:
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void OnBuyButtonClick();

private:
    engine::Ref<engine::Button> buyButton;
    engine::Ref<engine::Label> priceText;
};

}  // namespace flumeway
