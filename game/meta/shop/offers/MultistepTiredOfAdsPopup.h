// The offer to play without advertisements in two steps: first the idea, then what it means and what it costs.
#pragma once

#include "game/meta/shop/offers/NoAdsOfferPopup.h"

namespace flumeway {

class MultistepTiredOfAdsPopup : public NoAdsOfferPopup {
    COMPONENT_TYPE(MultistepTiredOfAdsPopup, NoAdsOfferPopup)
public:
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void OnContinueButtonClick() { ShowStep(true); }

private:
    void ShowStep(bool isSecond);

    std::vector<engine::Ref<engine::SceneObject>> firstStep;  // what only that step shows
    std::vector<engine::Ref<engine::SceneObject>> secondStep;
};

}  // namespace flumeway
