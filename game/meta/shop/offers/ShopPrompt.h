// The main menu shows the second row of bundles in a popup, at most once in a configured number of minutes.
#pragma once

#include "engine/interface/Label.h"
#include "game/foundation/SingletonMB.h"
#include "game/meta/shop/offers/OfferPrompt.h"

namespace flumeway {

class BundleView;

class ShopPromptManager : public SingletonMB<ShopPromptManager> {
    COMPONENT_TYPE(ShopPromptManager, SingletonMB<ShopPromptManager>)
public:
    engine::Event<> OnCountdownStarted, OnCountDownEnded;

    void TryShowPrompt();  // at its turn
    bool IsCountdownInProgress();

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Initialize();
    void StartCountdown();
    void OnScreenOpened(engine::Ref<UIScreen> screen);

    PromptWindow window{"SHOP_PROMPT_DATE_TIME"};
    engine::DateTime windowEnd;  // local; while it is watched
    bool countdownStarted = false;
};

class ShopPromptPopup : public OfferPromptPopup {
    COMPONENT_TYPE(ShopPromptPopup, OfferPromptPopup)
public:
    static engine::Ref<engine::RectTransform> PromotedRow();  // none where the shop has no such row
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;

private:
    void SetContent(engine::Ref<engine::RectTransform> content);
    void TryBuy(engine::Ref<engine::RectTransform> content, engine::Ref<BundleView> original);  // in the shop

    engine::Ref<engine::SceneObject> contentContainer;
    engine::Ref<engine::Label> titleText;
};

}  // namespace flumeway
