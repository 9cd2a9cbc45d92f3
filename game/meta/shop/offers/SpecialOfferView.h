// The card of the special offer, in the shop and in its prompt.
#pragma once

#include "engine/interface/ShineEffect.h"
#include "engine/picture/ParticleSystem.h"
#include "game/meta/shop/offers/MultiPackView.h"

namespace flumeway {

class SpecialOfferView : public MultiPackView {
    COMPONENT_TYPE(SpecialOfferView, MultiPackView)
public:
    void Setup(std::string_view discountPattern);  // "{0}%"; nothing where the store knows no price
    void Show() override;
    void DoIdleSequence() override;
    void SetCountdownLayout(bool value);  // the title makes room for the time that is left
    void SetPromptPopupButtonsActive(bool value);
    void DoBuySequence(std::vector<int> entries);  // in OwedRewards: of the coins, and of the gems
    void HideAfterCardPackComplete();
    void StopAllFX();
    static int PackIDtoSprite(std::string_view id);  // which of the packs' pictures stands for it

protected:
    void OnFrame() override;

private:
    engine::Task<> GiveRewards(std::vector<int> entries, engine::CancelToken life);
    void BuyConfirmedEffect();
    void DoFocusAnimation(Part reward, engine::Ref<engine::ShineEffect> shine, int entry);
    void DoHideAnimation(Part part, float delay);
    void FinishBuyWithoutCardPack();

    Part windowTransform, focusTransform, gemsTransform, coinsTransform;
    engine::Ref<engine::ParticleSystem> confettis_FX, sparkles_FX;
    engine::Ref<engine::ShineEffect> buttonShine, gemsShine, coinsShine;
    Part promptPopupButtonsParentTransform, promptCountdownTransform;
    engine::Ref<engine::Label> coinsQuantityText, gemsQuantityText, discountPercentText, countdownText;

    MotionGroup _buyMotions;
    double nextCountdownAt = 0;  // unscaled seconds
};

}  // namespace flumeway
