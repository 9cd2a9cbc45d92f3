#include "game/meta/shop/offers/MultistepTiredOfAdsPopup.h"

namespace flumeway {

using namespace engine;

FIELDS(MultistepTiredOfAdsPopup, firstStep, secondStep)
METHODS(MultistepTiredOfAdsPopup, OnContinueButtonClick)

void MultistepTiredOfAdsPopup::Open(bool useTransition, TransitionParams transitionParams) {
    ShowStep(false);
    NoAdsOfferPopup::Open(useTransition, std::move(transitionParams));
}

void MultistepTiredOfAdsPopup::ShowStep(bool isSecond) {
    for (const Ref<SceneObject>& part : firstStep) part->SetActive(!isSecond);
    for (const Ref<SceneObject>& part : secondStep) part->SetActive(isSecond);
}

}  // namespace flumeway
