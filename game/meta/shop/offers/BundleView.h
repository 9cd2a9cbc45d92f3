// A bundle in the shop, in three sizes. Once it is paid it shows
// what is owed for it: the currencies one by one, then the packs.
#pragma once

#include "engine/interface/Layout.h"
#include "game/meta/shop/offers/BundleData.h"
#include "game/meta/shop/offers/MultiPackView.h"

namespace flumeway {

class BundleItem : public engine::Component {
    COMPONENT_TYPE(BundleItem, engine::Component)
public:
    engine::Ref<engine::SceneObject> container;  // what floats

    void Setup(engine::Ref<engine::Sprite> icon, int amount);

private:
    engine::Ref<engine::Image> _icon;
    engine::Ref<engine::Label> _amountText;
};

class BundleView : public MultiPackView {
    COMPONENT_TYPE(BundleView, MultiPackView)
public:
    void Setup(engine::Ref<BundleData> bundleData, const OfferPrices& prices,
               int number);  // of the untitled ones of its size
    void DoIdleSequence() override;
    void TryBuy();

protected:
    void OnEnable() override;
    virtual Part PlaceOfItem(int) { return bundleItemContainer; }
    virtual void ArrangeItems() {}

    Part bundleItemContainer;
    std::vector<engine::Ref<BundleItem>> bundleItems;

private:
    void SetTitle();
    void OnBuyResult(bool isBought, const std::vector<int>& owed);
    engine::Task<> DoBuySequence(std::vector<int> entries, engine::CancelToken life);
    void GiveCardPackReward();

    Part tagContainer;
    engine::Ref<engine::Label> discountPercentageText;
    engine::Ref<BundleItem> bundleItemPrefab;
    std::map<BundleItemType, engine::Ref<engine::Sprite>> bundleItemIcons;
    std::string titleKey;  // of the numbered title

    engine::Ref<BundleData> _bundleData;
    int titleNumber = 0;
    std::vector<int> cardPacks;  // the entries of those still to open
};

class SmallBundleView : public BundleView {
    COMPONENT_TYPE(SmallBundleView, BundleView)
};

// The first item large on the left, the others in rows beside it.
class MediumBundleView : public BundleView {
    COMPONENT_TYPE(MediumBundleView, BundleView)
protected:
    Part PlaceOfItem(int index) override;
    void ArrangeItems() override;

private:
    Part rowPrefab, leftSideContentContainer, verticalContentContainer;
};

// Four to six items stand staggered.
class LargeBundleView : public BundleView {
    COMPONENT_TYPE(LargeBundleView, BundleView)
public:
    void DoIdleSequence() override;

protected:
    void ArrangeItems() override;
};

}  // namespace flumeway
