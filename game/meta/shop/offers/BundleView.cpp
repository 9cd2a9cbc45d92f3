#include "game/meta/shop/offers/BundleView.h"

#include "game/foundation/motion/Vibration.h"
#include "game/foundation/texts/Localization.h"
#include "game/foundation/texts/Translate.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/meta/shop/store/IAPShopManager.h"
#include "game/meta/shop/store/ShopViews.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/ui/ShowPart.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(BundleItem, container, _icon, _amountText)
FIELDS(BundleView, bundleItemContainer, bundleItems, tagContainer, discountPercentageText, bundleItemPrefab,
       bundleItemIcons, titleKey, _bundleData, titleNumber)
METHODS(BundleView, TryBuy)
FIELDS(SmallBundleView)
FIELDS(MediumBundleView, rowPrefab, leftSideContentContainer, verticalContentContainer)
FIELDS(LargeBundleView)

void BundleItem::Setup(Ref<Sprite> icon, int amount) {
    _icon->SetSprite(icon);
    ShowPart(_icon, bool(icon));
    _amountText->SetText(std::to_string(amount));
    ShowPart(_amountText, amount >= 0);
}

void BundleView::Setup(Ref<BundleData> bundleData, const OfferPrices& prices, int number) {
    _bundleData = bundleData;
    titleNumber = number;
    ShowPart(discountContainer, bundleData->showDiscountBadge);
    ShowPart(tagContainer, bundleData->isPopular);
    priceText->SetText(prices.price);
    originalPriceText->SetText(prices.originalPrice);
    ShowPart(originalPriceText, bundleData->discountPercent != 0);
    discountPercentageText->SetText(ToText(bundleData->discountPercent) + "%");
    for (const BundleItemData& data : bundleData->bundleItemDatas) {
        BundleItem& item = CopyOf(*bundleItemPrefab, PlaceOfItem(int(bundleItems.size())).Get());
        const auto icon = bundleItemIcons.find(data.type);
        item.Setup(icon == bundleItemIcons.end() ? nullptr : icon->second, data.amount);
        bundleItems.push_back(&item);
    }
    ArrangeItems();
    if (IsActiveAndEnabled()) OnEnable();
}

void BundleView::OnEnable() {
    if (!_bundleData) return;
    SetTitle();  // the language may be another one by now
    MultiPackView::OnEnable();
}

void BundleView::SetTitle() {
    const std::string& own = _bundleData->overwrittenTitle;
    titleText->SetText(own.empty()                   ? Translate(titleKey, titleNumber)
                       : Localization::KeyExist(own) ? Translate(own)
                                                     : own);
}

void BundleView::DoIdleSequence() {
    _idleMotions.Kill();
    for (size_t i = 0; i < bundleItems.size(); ++i)
        DoIdleAnimation(bundleItems[i]->container, {.move = 10, .delay = float(i) * 0.15f});
}

void BundleView::TryBuy() {
    buyButton->SetInteractable(false);
    const auto show = [self = Ref<BundleView>(this)](bool isBought, const std::vector<int>& owed) {
        if (self) self->OnBuyResult(isBought, owed);
    };
    if (!IAPShopManager::Instance()->BuyOffer(_bundleData->id, show)) buyButton->SetInteractable(true);
}

void BundleView::OnBuyResult(bool isBought, const std::vector<int>& owed) {
    if (EndPurchase(isBought, owed)) DoBuySequence(owed, CancelToken::LifeOf(*this));
}

Task<> BundleView::DoBuySequence(std::vector<int> entries, CancelToken) {
    constexpr float BumpStrength = 0.25f;
    busy = true;
    Vibration::BumpScale(&Owner(), BumpStrength, scaleDuration, scaleEase, Ease::InOutSine);
    AudioLibrary::PlaySFX(SFXAudioType::specialOfferBuy);
    size_t next = 0;
    for (size_t i = 0; i < bundleItems.size(); ++i) {
        const BundleItemData item = _bundleData->bundleItemDatas[i];
        for (size_t packs = item.Packs().size(); packs > 0; --packs) cardPacks.push_back(entries.at(next++));
        if (!item.IsCurrency()) continue;
        OwedRewards::Credit(entries.at(next++), &bundleItems[i]->Owner());
        co_await Seconds(rewardsDelay);
    }
    if (IsActiveAndEnabled()) co_return GiveCardPackReward();
    busy = false;  // the player has gone meanwhile
    EndPurchase(true, std::exchange(cardPacks, {}));
}

void BundleView::GiveCardPackReward() {
    if (cardPacks.empty()) {
        busy = false;
        IAPShopManager::Instance()->OnShopBusyInTransaction.Raise(false);
        return ShopViews::GoToMainMenu();
    }
    const int entry = cardPacks.front();
    cardPacks.erase(cardPacks.begin());
    UIManager& views = *UIManager::Instance();
    views.ClosePopup(views.CurrentPopup());  // the screen stays until the pack covers it
    CardPackManager::Instance()->OpenOwedCardPack(entry, [self = Ref<BundleView>(this)] {
        if (self) self->GiveCardPackReward();
    });
}

MultiPackView::Part MediumBundleView::PlaceOfItem(int index) {
    constexpr int ItemsInRow = 4;
    if (index % ItemsInRow == 0) Copy(*rowPrefab, verticalContentContainer.Get());
    return index == 0 ? leftSideContentContainer : verticalContentContainer->Child(index / ItemsInRow);
}

void MediumBundleView::ArrangeItems() {
    if (!bundleItems.empty()) RectTransform::Of(bundleItems.front()->Owner())->Stretch();
}

void LargeBundleView::DoIdleSequence() {
    _idleMotions.Kill();
    for (size_t i = 0; i < bundleItems.size(); ++i)
        DoIdleAnimation(bundleItems[i]->container, {.move = 15, .delay = i % 2 ? 0.3f : 0.15f});
}

void LargeBundleView::ArrangeItems() {
    constexpr float StaggeredSize = 0.82f;  // so that two rows fit between the title and the price
    struct Stagger {
        float spacing;
        std::vector<Vector2> offsets;
    };
    const Stagger staggers[] = {
        {-110, {{0, -50}, {-20, 50}, {20, 50}, {0, -50}}},
        {-155, {{0, -50}, {0, 135}, {0, -50}, {0, 135}, {0, -50}}},
        {-180, {{67.5f, -50}, {-67.5f, 150}, {67.5f, -50}, {-67.5f, 150}, {67.5f, -50}, {-67.5f, 150}}}};
    for (const Stagger& stagger : staggers) {
        if (stagger.offsets.size() != bundleItems.size()) continue;
        bundleItemContainer->GetComponent<HorizontalLayoutGroup>()->SetSpacing(stagger.spacing);
        for (size_t i = 0; i < bundleItems.size(); ++i) {
            SceneObject& place = *bundleItems[i]->container->Parent();
            RectTransform::Of(place)->SetAnchoredPosition(stagger.offsets[i]);
            place.SetLocalScale(Vector3::One() * StaggeredSize);
        }
    }
    if (bundleItems.size() != 4 && bundleItems.size() != 5) return;

    // They keep their places, and overlap in another order.
    Layout::RebuildNow(*RectTransform::Of(*bundleItemContainer));
    bundleItemContainer->GetComponent<HorizontalLayoutGroup>()->SetEnabled(false);
    if (bundleItems.size() == 4) return bundleItemContainer->Child(1)->SetSiblingIndex(0);
    bundleItemContainer->Child(1)->SetSiblingIndex(4);
    bundleItemContainer->Child(2)->SetSiblingIndex(3);
}

}  // namespace flumeway
