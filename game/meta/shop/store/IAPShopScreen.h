// The shop's tab: rows of offers, deals, gems and coins in one list. It is loaded with the game, since the managers of
// the offers fill its sections and its deals light the tab's badge.
#pragma once

#include "engine/core/StaticEvent.h"
#include "engine/interface/Label.h"
#include "engine/interface/ScrollView.h"
#include "game/foundation/CurrencyType.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class CardDealsView;
class DiscountCardDeals;
class SpecialOfferView;

class IAPShopScreen : public UIScreen {
    COMPONENT_TYPE(IAPShopScreen, UIScreen)
public:
    using Row = engine::Ref<engine::RectTransform>;

    inline static engine::StaticEvent<> OnShopScreenOpen;

    static engine::Ref<IAPShopScreen> Loaded();  // none before that
    static void WhenLoaded(const engine::Component& owner, std::function<void(IAPShopScreen&)> then);

    Row specialOfferContainer;
    engine::Ref<SpecialOfferView> specialOfferView;
    engine::Ref<engine::SceneObject> bundleContainer;

    void SetupData() override;
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void Close(bool useTransition, TransitionParams transitionParams = nullptr) override;

    void KeepPlace() { hasPlace = true; }  // at the next opening
    void Focus(CurrencyType currencyType);
    void FocusOnRow(Row row);  // over half a second
    void FocusOnCardDeals();
    void RefreshScrollRect();
    void RefreshLocales();
    void InputsBlocker(bool state);

protected:
    void OnOpened() override;

private:
    void ApplyCardDealsVisibility();
    void HideCardDeals();
    void ApplyLootBoxForRvLayout();
    void OnDealAvailabilityChanged(bool isAvailable);
    engine::Routine FocusAtOpening();

    engine::Ref<engine::ScrollView> scrollRect;
    Row gemsContainer, dealsContainer, coinsContainer;
    engine::Ref<engine::SceneObject> dealCoinsWidget, dealCommonCardPackWidget, inputsBlocker;
    engine::Ref<engine::Label> gemsBonusText;
    engine::Ref<CardDealsView> cardDealsView;
    engine::Ref<DiscountCardDeals> _discountCardDeals;

    int _dealsContainerOriginalSiblingIndex = -1;
    bool hasPlace = false;  // in its list; else it opens at the top or at the special offer
};

}  // namespace flumeway
