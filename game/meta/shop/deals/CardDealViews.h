// The shop's two blocks of card deals, and their tiles. They read the deals anew whenever they are shown.
#pragma once

#include "engine/interface/Selectable.h"
#include "engine/interface/ShineEffect.h"
#include "game/meta/cards/views/RarityStateView.h"
#include "game/meta/shop/deals/CardDealsManager.h"

namespace flumeway {

class RisingToast;

class CardDealWidget : public engine::Component {
    COMPONENT_TYPE(CardDealWidget, engine::Component)
public:
    struct Deal {
        engine::Ref<CardData> card;  // none: the tile hides
        CardDealsManager::Cost cost;
        std::optional<int> discountPercent;
    };

    void Initialize(const Deal& shown);
    void Callback_OnBuyButtonClicked();

protected:
    void OnDisable() override;

private:
    void SetCardRarityAndPreview();
    void SetPurchased(bool isPurchased);
    void AdjustCostRootPosition();
    void OnCardRevealComplete();

    engine::Ref<engine::Button> buyButton;
    engine::Ref<engine::Image> previewImage, typeImage, coinsImage, gemsImage;
    engine::Ref<RarityStateView> rarityStateView;
    engine::Ref<engine::RectTransform> costRoot;
    engine::Ref<engine::Label> costText, purchasedText, _discountAmount;
    engine::Ref<engine::ShineEffect> previewUIShiny;
    engine::Ref<engine::SceneObject> newNotificationObject, _discountBadge;
    engine::Ref<RisingToast> cantBuyToast;

    Deal deal;
    engine::Ref<CardData> seenCard;  // it is no longer new
};

class CardDealsBlock : public engine::Component {
    COMPONENT_TYPE(CardDealsBlock, engine::Component)
protected:
    void OnCreate() override;
    void OnEnable() override;
    virtual void InitializeWidgets() {}
    virtual std::string TimeLeft() const { return {}; }

    std::vector<engine::Ref<CardDealWidget>> cardDealWidgets;

private:
    engine::Routine CountDown();

    engine::Ref<engine::Label> countdownText;
};

class CardDealsView : public CardDealsBlock {
    COMPONENT_TYPE(CardDealsView, CardDealsBlock)
public:
    engine::Event<> MustDisableView;  // too few cards are locked

protected:
    void InitializeWidgets() override;
    std::string TimeLeft() const override { return CardDealsManager::GetTimeSpanUntilMidnightFormatted(); }
};

class DiscountCardDeals : public CardDealsBlock {
    COMPONENT_TYPE(DiscountCardDeals, CardDealsBlock)
protected:
    void InitializeWidgets() override;
    std::string TimeLeft() const override;
};

// Which of the daily gifts are there at first. The shop settles it again whenever it opens.
class DealABSwitcher : public engine::Component {
    COMPONENT_TYPE(DealABSwitcher, engine::Component)
protected:
    void OnCreate() override;
    void OnEnable() override { ShowPackDeal(); }
    void OnStart() override { ShowPackDeal(); }

private:
    void ShowPackDeal();

    engine::Ref<engine::SceneObject> coinsDeal;
    engine::Ref<engine::SceneObject> _cardPackRVDeal;
};

}  // namespace flumeway
