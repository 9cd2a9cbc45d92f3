/*
 * Shows cards for sale in the shop and handles buying them. Each block fetches its deals from
 * CardDealsManager and gives one to each widget, which draws the card, its price and whether it is
 * owned. A block fills its widgets when enabled and again when the manager reports a change, while
 * a countdown text is refreshed alongside. A purchase marks the widget at once, and the end of the
 * card reveal leads back to the shop.
 */
#include "game/meta/shop/deals/CardDealViews.h"

#include "game/meta/cards/CardManager.h"
#include "game/meta/shop/offers/BundlesManager.h"
#include "game/meta/shop/store/IAPShopScreen.h"
#include "game/meta/shop/store/LootBoxAvailability.h"
#include "game/meta/shop/store/ShopViews.h"
#include "game/ui/ShowPart.h"
#include "game/ui/animation/LoopingAnimations.h"
#include "game/ui/widgets/RisingToast.h"

namespace flumeway {

using namespace engine;

FIELDS(CardDealWidget, buyButton, previewImage, typeImage, coinsImage, gemsImage, rarityStateView, costRoot, costText,
       purchasedText, _discountAmount, previewUIShiny, newNotificationObject, _discountBadge, cantBuyToast)
METHODS(CardDealWidget, Callback_OnBuyButtonClicked)
FIELDS(CardDealsBlock, cardDealWidgets, countdownText)
FIELDS(CardDealsView)
FIELDS(DiscountCardDeals)
FIELDS(DealABSwitcher, coinsDeal, _cardPackRVDeal)

void CardDealWidget::Initialize(const Deal& shown) {
    deal = shown;
    // A deal without a card hides the widget, and the return below keeps the rest from reading a
    // missing card.
    Owner().SetActive(bool(deal.card));
    if (!deal.card) return;
    SetCardRarityAndPreview();
    ShowPart(coinsImage, deal.cost.currency == CurrencyType::Coins);
    ShowPart(gemsImage, deal.cost.currency == CurrencyType::Gems);
    costText->SetText(std::to_string(deal.cost.amount));
    AdjustCostRootPosition();
    _discountAmount->SetText(Format("-{0}%", deal.discountPercent.value_or(0)));
    SetPurchased(deal.card->IsUnlocked());
}

// Remembers the card when the widget goes off screen, so its "new" mark is gone next time, while a
// different card in the same place gets one.
void CardDealWidget::OnDisable() { seenCard = deal.card; }

void CardDealWidget::SetCardRarityAndPreview() {
    const CardManager& cards = *CardManager::Instance();
    if (const ViewSettings* const view = cards.GetView(deal.card->Id())) previewImage->SetSprite(view->Preview());
    typeImage->SetSprite(cards.GetViewConfiguration()->GetCardTypeSprite(deal.card->Type()));
    rarityStateView->SetRarity(*deal.card);
    // Must follow the sprite change, since the native size is the base for the scaling below.
    previewImage->SetNativeSize();
    RectTransform& rect = *RectTransform::Of(previewImage->Owner());
    const float width = deal.card->Rarity() == CardRarity::Epic ? 286 : 256;
    // Scales both sides by one factor to keep the proportions: a 512 by 640 image becomes 256 by
    // 320. A width of 0 is skipped, as it would divide by zero.
    if (rect.Width() > 0) rect.SetSize(rect.Size() * (width / rect.Width()));
}

void CardDealWidget::AdjustCostRootPosition() {
    constexpr float XByDigits[] = {-31.5f, -16.2f, 0};
    const int cost = deal.cost.amount;
    // The digit count picks the offset: 45 has two digits and gets -16.2. Prices outside 1 to 999
    // have no entry and leave the position as it was.
    if (cost >= 1 && cost <= 999)
        costRoot->SetAnchoredPosition({XByDigits[std::to_string(cost).size() - 1], costRoot->AnchoredPosition().y});
}

void CardDealWidget::SetPurchased(bool isPurchased) {
    buyButton->SetInteractable(!isPurchased);
    ShowPart(purchasedText, isPurchased);
    ShowPart(costRoot, !isPurchased);
    // Tests whether a discount was given, not its size, so ordinary deals, which pass none, show
    // no badge.
    ShowPart(_discountBadge, !isPurchased && deal.discountPercent);
    ShowPart(newNotificationObject, !isPurchased && seenCard != deal.card);
    previewUIShiny->SetEnabled(!isPurchased && deal.card->Rarity() == CardRarity::Epic);
    if (const Ref<UIRotatingAnimation> rocking = previewImage->FindAbove<UIRotatingAnimation>())
        rocking->SetEnabled(!isPurchased);
}

void CardDealWidget::Callback_OnBuyButtonClicked() {
    // The reveal ends some time later, so the callback holds a Ref and does nothing if the widget
    // has gone.
    const auto onRevealed = [self = Ref<CardDealWidget>(this)] {
        if (self) self->OnCardRevealComplete();
    };
    // Shown as purchased as soon as the buy succeeds, without waiting for the reveal, which also
    // disables the button. A refused buy shows the toast, unless it is already up.
    if (CardDealsManager::TryBuy(deal.card, deal.cost, onRevealed)) SetPurchased(true);
    else if (!cantBuyToast->IsShown())
        cantBuyToast->ShowAt(buyButton->Owner().Position(), ShopViews::NotEnough(deal.cost.currency));
}

void CardDealWidget::OnCardRevealComplete() {
    constexpr float DEAL_FOCUS_DELAY = 0.25f;
    ShopViews::GoToShop();
    // Gives the shop a quarter of a second to come up before focusing. The unscaled clock keeps
    // this going when game time is slowed or stopped.
    After(
        DEAL_FOCUS_DELAY, *this, [] { IAPShopScreen::Loaded()->FocusOnCardDeals(); }, TweenClock::Unscaled);
}

void CardDealsBlock::OnCreate() {
    CardDealsManager& deals = *CardDealsManager::Instance();
    for (Event<bool>* event :
         {&deals.CardDealsInitialized, &deals.CardDealsRefreshed, &deals.SkinMissionShopDealRefreshed}) {
        event->AddOwned(this, [this](bool) {
            // A hidden block ignores the event; it reads the current deals when it is next
            // enabled.
            if (IsActiveAndEnabled()) InitializeWidgets();
        });
    }
}

void CardDealsBlock::OnEnable() { StartRoutine(CountDown()); }

Routine CardDealsBlock::CountDown() {
    constexpr float Interval = 0.25f;
    co_await EndOfFrame();  // the shop has settled which block it shows
    InitializeWidgets();
    while (true) {
        // The text is renewed four times a second in unscaled time; the widgets are not rebuilt
        // here.
        countdownText->SetText(TimeLeft());
        co_await UnscaledSeconds(Interval);
    }
}

void CardDealsView::InitializeWidgets() {
    const CardDealsManager& deals = *CardDealsManager::Instance();
    // Checked before the pool is indexed below; an incomplete pool asks for the view to be
    // disabled instead.
    if (!deals.IsCardPoolComplete()) return MustDisableView.Raise();
    for (size_t i = 0; i < cardDealWidgets.size(); ++i) {
        const Ref<CardData> card = deals.CardDataPool().at(i);
        cardDealWidgets[i]->Initialize(
            {card, CardDealsManager::GetCardDealCurrencyAndCost(card->Rarity()), std::nullopt});
    }
}

void DiscountCardDeals::InitializeWidgets() {
    const CardDealsManager& deals = *CardDealsManager::Instance();
    if (!deals.HasSkinMissionShopDealAvailable()) return Owner().SetActive(false);
    // Widgets match DealTypes by position, so the block needs at least one widget for each type;
    // `at` throws if there are fewer.
    for (size_t i = 0; i < std::size(CardDealsManager::DealTypes); ++i) {
        const Ref<CardData> card = deals.GetSkinMissionShopDealCard(CardDealsManager::DealTypes[i]);
        const int price = CardDealsManager::GetSkinMissionShopDealDiscountedGemPrice(card);
        cardDealWidgets.at(i)->Initialize(
            {card, {CurrencyType::Gems, price}, CardDealsManager::GetSkinMissionShopDealDiscountPercent()});
    }
}

std::string DiscountCardDeals::TimeLeft() const {
    return CardDealsManager::Instance()->GetSkinMissionShopDealTimeRemainingFormatted();
}

// Decided once at creation, whereas the pack deal is checked whenever ShowPackDeal is called.
void DealABSwitcher::OnCreate() { ShowPart(coinsDeal, BundlesManager::IsAvailable()); }

void DealABSwitcher::ShowPackDeal() { ShowPart(_cardPackRVDeal, LootBoxAvailability::IsLootBoxForRvEnabled()); }

}  // namespace flumeway
