// What bundles and the special offer have in common: a title, two prices, a badge that pops in, rewards that float.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/ui/animation/LoopingAnimations.h"

namespace flumeway {

struct OfferPrices {
    std::string price;
    std::string originalPrice;  // what it would be without the discount

    static OfferPrices Of(std::string_view productId, float discountPercent);  // empty where the store knows none
};

class MultiPackView : public engine::Component {
    COMPONENT_TYPE(MultiPackView, engine::Component)
public:
    using Part = engine::Ref<engine::SceneObject>;

    engine::Ref<engine::Button> buyButton;

    std::string Title() const { return titleText->Text(); }
    void ToggleTitleContainer(bool state);
    // As the store has answered. True: the show of what was bought is to follow. Who has left the offer meanwhile gets it
    // without one.
    bool EndPurchase(bool isBought, const std::vector<int>& owed) const;
    virtual void Show() { Owner().SetActive(true); }
    virtual void Hide(float delay);  // not during the show of a purchase
    virtual void DoIdleSequence() {}
    void DiscountHighlight();

protected:
    struct Floating {
        float move = 10;  // units up
        float delay = 0;
    };

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void DoIdleAnimation(Part part, Floating floating);

    Part titleContainer, discountContainer;
    engine::Ref<engine::Label> titleText, priceText, originalPriceText;
    engine::Ref<UIShakingAnimation> discountShake;
    engine::Ease moveEase = engine::Ease::InOutSine, scaleEase = engine::Ease::OutQuad;
    float scaleDuration = 0.3f, rewardsDelay = 0.6f;  // seconds
    float discountPulse = 1.125f;                     // the badge's largest scale

    bool busy = false;
    MotionGroup _idleMotions, _discountMotions;
};

}  // namespace flumeway
