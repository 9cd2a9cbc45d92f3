#include "game/meta/shop/store/IAPShopScreen.h"

#include "engine/interface/Layout.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/interface/ScrollRectExtensions.h"
#include "game/foundation/texts/Translate.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/missions/skins/SkinMissionsService.h"
#include "game/meta/shop/deals/CardDealViews.h"
#include "game/meta/shop/deals/CardDealsManager.h"
#include "game/meta/shop/economy/CurrencyHUD.h"
#include "game/meta/shop/offers/SpecialOfferView.h"
#include "game/meta/shop/store/IAPShopItemWidget.h"
#include "game/meta/shop/store/IAPShopManager.h"
#include "game/meta/shop/store/LootBoxAvailability.h"
#include "game/ui/ShowPart.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(IAPShopScreen, scrollRect, gemsContainer, dealsContainer, coinsContainer, specialOfferContainer,
       specialOfferView, bundleContainer, dealCoinsWidget, dealCommonCardPackWidget, inputsBlocker, gemsBonusText,
       cardDealsView, _discountCardDeals)

static Task<> LoadShopScreenThen(Ref<const Component> owner, std::function<void(IAPShopScreen&)> then) {
    const Task<Ref<IAPShopScreen>> load = ScreenManager::Instance()->PreloadScreenAsync<IAPShopScreen>();
    const Ref<IAPShopScreen> screen = co_await load;
    if (owner && screen) then(*screen);
}

Ref<IAPShopScreen> IAPShopScreen::Loaded() { return UIManager::Instance()->GetScreen<IAPShopScreen>(); }

void IAPShopScreen::WhenLoaded(const Component& owner, std::function<void(IAPShopScreen&)> then) {
    LoadShopScreenThen(&owner, std::move(then));
}

void IAPShopScreen::SetupData() {
    _dealsContainerOriginalSiblingIndex = dealsContainer->Owner().SiblingIndex();
    IAPShopManager& shop = *IAPShopManager::Instance();
    shop.GemsDealAvailabilityChanged.Add(this, &IAPShopScreen::OnDealAvailabilityChanged);
    shop.CoinsDealAvailabilityChanged.Add(this, &IAPShopScreen::OnDealAvailabilityChanged);
    shop.OnShopBusyInTransaction.Add(this, &IAPShopScreen::InputsBlocker);
    if (shop.CanUseGemsDeal() || shop.CanUseCoinsDeal()) OnDealAvailabilityChanged(true);
    cardDealsView->MustDisableView.Add(this, &IAPShopScreen::HideCardDeals);
    LootBoxAvailability::OnAvailabilityChanged.Add(this, &IAPShopScreen::ApplyLootBoxForRvLayout);
}

void IAPShopScreen::RefreshLocales() {
    constexpr int BonusPercent = 60;
    gemsBonusText->SetText(Translate("%_BONUS", BonusPercent));
}

void IAPShopScreen::ApplyCardDealsVisibility() {
    const bool hasSkinMissions = SkinMissionsService::IsSkinMissionsActive();
    const bool hasDailyDeals = FeatureManager::IsOn(&FeatureConfiguration::CardDeals) && !hasSkinMissions &&
                               CardManager::Instance()->LockedItemCardCount() >= CardDealsManager::CARD_DEAL_POOL_SIZE;
    ShowPart(cardDealsView, hasDailyDeals);
    ShowPart(_discountCardDeals, CardDealsManager::Instance()->HasSkinMissionShopDealAvailable());
}

void IAPShopScreen::HideCardDeals() { ShowPart(cardDealsView, false); }

void IAPShopScreen::ApplyLootBoxForRvLayout() {
    const bool hasLootBox = LootBoxAvailability::IsLootBoxForRvEnabled();
    IAPShopManager::Instance()->RebuildProducts();
    ShowPart(dealCoinsWidget, !hasLootBox);
    ShowPart(dealCommonCardPackWidget, hasLootBox);
    dealsContainer->Owner().SetSiblingIndex(hasLootBox ? specialOfferContainer->Owner().SiblingIndex() + 1
                                                       : _dealsContainerOriginalSiblingIndex);
    for (const Ref<IAPShopItemWidget>& widget : Owner().FindAllBelow<IAPShopItemWidget>()) widget->Refresh();
}

void IAPShopScreen::Open(bool useTransition, TransitionParams transitionParams) {
    UIScreen::Open(useTransition, std::move(transitionParams));
    RefreshLocales();
    ApplyCardDealsVisibility();
    ApplyLootBoxForRvLayout();
    StartRoutine(FocusAtOpening());
    OnShopScreenOpen.Raise();
}

Routine IAPShopScreen::FocusAtOpening() {
    co_await NextFrame();
    if (hasPlace) co_return;
    if (specialOfferContainer->Owner().IsActive())
        ScrollRectExtensions::FocusOnItem(scrollRect, *specialOfferContainer);
    else scrollRect->SetNormalizedPosition({0, 1});
}

void IAPShopScreen::OnOpened() {
    UIScreen::OnOpened();
    OnDealAvailabilityChanged(false);
    InputsBlocker(false);
}

void IAPShopScreen::Close(bool useTransition, TransitionParams transitionParams) {
    UIScreen::Close(useTransition, std::move(transitionParams));
    OnDealAvailabilityChanged(false);
    hasPlace = false;
}

void IAPShopScreen::OnDealAvailabilityChanged(bool isAvailable) {
    const IAPShopManager& shop = *IAPShopManager::Instance();
    NavigationBar::Instance()->SetNotificationActive<IAPShopScreen>(isAvailable || shop.CanUseGemsDeal() ||
                                                                    shop.CanUseCoinsDeal());
}

void IAPShopScreen::Focus(CurrencyType currencyType) {
    hasPlace = true;
    if (currencyType == CurrencyType::Gems) ScrollRectExtensions::FocusOnItem(scrollRect, *gemsContainer);
    if (currencyType == CurrencyType::Coins) ScrollRectExtensions::FocusOnItem(scrollRect, *coinsContainer);
}

void IAPShopScreen::FocusOnRow(Row row) {
    constexpr float Duration = 0.5f;
    ScrollRectExtensions::FocusOnItem(scrollRect, *row, Duration);
}

void IAPShopScreen::FocusOnCardDeals() { ScrollRectExtensions::FocusOnItem(scrollRect, *dealsContainer); }

void IAPShopScreen::RefreshScrollRect() { Layout::RebuildNow(*scrollRect->content); }

void IAPShopScreen::InputsBlocker(bool state) {
    ShowPart(inputsBlocker, state);
    NavigationBar::Instance()->SetInteractable(!state);
    CurrencyHUD::Instance()->SetInteractable(!state);
}

}  // namespace flumeway
