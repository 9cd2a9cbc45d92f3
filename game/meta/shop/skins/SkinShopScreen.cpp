/*
 * Runs the page of skins: a grid filtered by a type tab and a rarity tab, beside a picture of the
 * stage that ShopItemsPreviewManager draws. Open sets the tabs, fills the grid, restores the
 * selected items and focuses; ChangeTab fills and focuses again. _previewedCard is the card last
 * selected or tried on, and RestorePreview clears it. The card manager's events are subscribed in
 * SetupData and can arrive while the page is hidden, so their handlers test whether it is active.
 */
#include "game/meta/shop/skins/SkinShopScreen.h"

#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/views/RarityCardView.h"
#include "game/meta/missions/skins/SkinMissionsService.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/meta/shop/skins/NewSkinNotificationService.h"
#include "game/meta/shop/skins/ShopItemsPreviewManager.h"
#include "game/meta/shop/store/ShopViews.h"
#include "game/modes/slingshot/SlingshotEventReward.h"
#include "game/presentation/camera/CameraController.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/transitions/SimpleTransitions.h"
#include "game/ui/views/UIManager.h"
#include "game/ui/widgets/RisingToast.h"
#include "game/ui/widgets/TabBarView.h"

namespace flumeway {

using namespace engine;

FIELDS(SkinShopScreen, itemTabBarView, rarityTabBarView, cardsScrollRect, _itemsPreviewImage, toast, _skinName)
METHODS(SkinShopScreen, OnPreviewPressed, OnPreviewReleased)

namespace {

// The order of these names is the order in the grid, as PlaceInShop compares the shelf first.
enum class Shelf { Owned, Earned, Bought, InEvents, Found };

// The first match wins: a locked card that has mission progress and can also be bought stands with
// the earned ones. While skin missions are off, locked cards all share the last shelf.
Shelf ShelfOf(const Ref<CardData>& card) {
    if (card->IsUnlocked()) return Shelf::Owned;
    if (!SkinMissionsService::IsSkinMissionsActive()) return Shelf::Found;
    if (card->ShouldShowSkinMissionProgress() || SlingshotEventReward::IsRewardCard(card)) return Shelf::Earned;
    if (card->CanBePurchasedWithGems()) return Shelf::Bought;
    return card->IsEffectivelyOnlyGivenInEvents() ? Shelf::InEvents : Shelf::Found;
}

// Compared from left to right: shelf, mission order, rarity, name. The order is 0 outside the
// earned shelf and so decides nothing there. The rarity is negated to put higher values first: 3
// becomes -3 and comes before 1, which becomes -1.
auto PlaceInShop(const Ref<CardData>& card) {
    const Shelf shelf = ShelfOf(card);
    const int order = shelf == Shelf::Earned ? SkinMissionsService::Config().GetSkinMissionShopOrder(card->Id()) : 0;
    return std::tuple(shelf, order, -int(card->Rarity()), std::string_view(card->Settings->Name()));
}

void ActivateRaceCamera() {
    if (const Ref<CameraController> rig = CameraController::Registered()) rig->SetCameraActive(true);
}

}  // namespace

bool SkinShopScreen::ComesBefore(const Card& x, const Card& y) { return PlaceInShop(x) < PlaceInShop(y); }

void SkinShopScreen::SetupData() {
    _itemsPreviewImage->SetTexture(ShopItemsPreviewManager::Instance()->GetCameraTargetTexture());
    CardManager& cards = *CardManager::Instance();  // from here on, so that its first opening knows the latest prize
    cards.OnCardSelected.Add(this, &SkinShopScreen::OnCardSelected);
    cards.OnCardPreviewRequested.Add(this, &SkinShopScreen::OnCardPreviewRequested);
    cards.OnShowNotEnoughGems.Add(this, &SkinShopScreen::ShowNotEnoughGemsToast);
    cards.OnShowLockedCardInfo.Add(this, &SkinShopScreen::ShowLockedCardToast);
}

void SkinShopScreen::OnStart() {
    UIScreen::OnStart();
    After(0, *this, [this] {  // when the bars have started, each on its first tab
        // Set before the handlers are added, so that this first activation doesn't reach them.
        itemTabBarView->SetActiveTab(itemTabIndex);
        itemTabBarView->OnTabActivated.Add(this, &SkinShopScreen::OnItemTabActivated);
        rarityTabBarView->OnTabActivated.Add(this, &SkinShopScreen::OnRarityTabActivated);
    });
}

void SkinShopScreen::Open(bool useTransition, TransitionParams transitionParams) {
    // Without parameters, or with those of another transition, this is null; the page then counts
    // as not coming from home and the camera rig doesn't slide.
    const auto* const tabs = dynamic_cast<const UISlideTransitionParams*>(transitionParams.get());
    comesFromHome = tabs && tabs->PrevIndex == NavigationBar::HOME_TAB_INDEX;
    // A card selected while the page was hidden has left its type here, so the page opens on that
    // card's tab.
    itemTabIndex = lastSelectedType;
    rarityTabIndex = 0;
    ShopItemsPreviewManager::Instance()->SetShopView(true);  // so that the stage slides in with the page
    UIScreen::Open(useTransition, transitionParams);
    const Ref<CameraController> rig = CameraController::Registered();
    if (useTransition && rig && tabs && tabs->PrevIndex == NavigationBar::SHOP_TAB_INDEX)
        tabs->NextIndex < NavigationBar::CARDS_TAB_INDEX ? rig->SlideInLeft() : rig->SlideInRight();
    // The indices are already stored, so if a bar reports its tab back, ChangeTab finds no change
    // and returns.
    itemTabBarView->SetActiveTab(itemTabIndex);
    rarityTabBarView->SetActiveTab(rarityTabIndex);
    // The grid must be filled before Focus, which looks for the selected card in it.
    // RestorePreview only glides the camera; the Focus after it snaps the camera when coming from
    // home.
    SetCards();
    RestorePreview();
    Focus(comesFromHome);
}

void SkinShopScreen::OnOpened() {
    UIScreen::OnOpened();
    NewSkinNotificationService::MarkAllUnlockedAsSeen();
    ActivateRaceCamera();
}

void SkinShopScreen::Close(bool useTransition, TransitionParams transitionParams) {
    // Must come before the shop view ends: it sets a focus, which unlocks a turntable and applies
    // the shop's shadow color, and SetShopView(false) then undoes both.
    RestorePreview();
    ShopItemsPreviewManager::Instance()->SetShopView(false);
    UIScreen::Close(useTransition, transitionParams);
    const auto* const tabs = dynamic_cast<const UISlideTransitionParams*>(transitionParams.get());
    const Ref<CameraController> rig = CameraController::Registered();
    if (!useTransition || !rig || !tabs || tabs->PrevIndex == -1 || tabs->NextIndex == NavigationBar::HOME_TAB_INDEX)
        return;
    // The page leaves against the direction of travel: going from tab 1 to tab 3 calls
    // SlideOutRight, going from 3 to 1 calls SlideOutLeft.
    tabs->PrevIndex < tabs->NextIndex ? rig->SlideOutRight() : rig->SlideOutLeft();
}

void SkinShopScreen::OnClosed() {
    NewSkinNotificationService::MarkAllUnlockedAsSeen();
    if (!dynamic_cast<NewMainMenuScreen*>(UIManager::Instance()->CurrentScreen().Get()))
        ActivateRaceCamera();  // it has its own
    UIScreen::OnClosed();
}

// The grid.

CardType SkinShopScreen::TabType() const {
    // Also catches a type stored by OnCardSelected that has no tab here.
    if (itemTabIndex < 0 || itemTabIndex >= int(std::size(ItemCardTypes))) throw std::out_of_range("index");
    return ItemCardTypes[itemTabIndex];
}

void SkinShopScreen::SetCards() {
    // The tab index is cast straight to a rarity, so the tabs must stand in the order of the
    // enum's values. None lets every rarity through.
    const auto rarity = CardRarity(rarityTabIndex);
    shownCards.clear();
    for (const Card& card : CardManager::Instance()->ItemCards())
        if (card->Type() == TabType() && (rarity == CardRarity::None || card->Rarity() == rarity))
            shownCards.push_back(card);
    std::ranges::sort(shownCards, ComesBefore);
    cardsScrollRect->SetItems(shownCards);
}

void SkinShopScreen::Focus(bool snapCamera) {
    const auto selected = std::ranges::find(shownCards, CardManager::Instance()->GetSelectedCard(TabType()));
    // The selected card may be missing, for instance when the rarity tab filters it out; the grid
    // then goes to its top.
    cardsScrollRect->ScrollTo(selected == shownCards.end() ? 0 : int(selected - shownCards.begin()));
    ShopItemsPreviewManager::Instance()->SetFocus(TabType(), snapCamera);
    // The remembered type serves for one opening only. The next one starts on the first tab,
    // unless another card is selected while the page is hidden.
    lastSelectedType = 0;
    RefreshSkinName();
}

void SkinShopScreen::ChangeTab(int& tabIndex, int index) {
    // The new index is stored before anything else runs, so after a change of the item tab
    // TabType() already gives the new type. Pressing the current tab again does nothing.
    if (std::exchange(tabIndex, index) == index) return;
    RarityCardView::HideActiveConfirmPurchaseButton();
    // A change of rarity keeps the item being tried on, as its type still matches the tab.
    if (_previewedCard && _previewedCard->Type() != TabType()) RestorePreview();  // it was only tried on
    SetCards();
    Focus(false);
}

// The stage.

void SkinShopScreen::SetTouchingPreviewZone(bool isTouching) {
    ShopItemsPreviewManager::Instance()->SetTouchingPreviewZone(isTouching);
}

// Takes off whatever was tried on by putting the selected items back on the stage. The confirm
// button goes too, since it belongs to a card that is no longer previewed.
void SkinShopScreen::RestorePreview() {
    RarityCardView::HideActiveConfirmPurchaseButton();
    _previewedCard = nullptr;
    ShopItemsPreviewManager::Instance()->RestoreSelectedCardsPreview(TabType(), false);
}

void SkinShopScreen::OnCardSelected(Card card) {
    RarityCardView::HideActiveConfirmPurchaseButton();
    _previewedCard = card;
    // The type's value is later used as a tab index, so the item types must have the same values
    // as their places in ItemCardTypes.
    if (Owner().IsActiveInTree()) RefreshSkinName();
    else lastSelectedType = int(card->Type());
}

void SkinShopScreen::OnCardPreviewRequested(Card card) {
    // While the page is hidden a request is dropped and not kept for later, unlike a selection.
    if (!card->IsItem() || !Owner().IsActiveInTree()) return;
    _previewedCard = card;
    ShopItemsPreviewManager::Instance()->PreviewCard(card, true);
    RefreshSkinName();
}

void SkinShopScreen::RefreshSkinName() {
    const bool isTriedOn = _previewedCard && _previewedCard->Type() == TabType();
    const Card card = isTriedOn ? _previewedCard : CardManager::Instance()->GetSelectedCard(TabType());
    // A card being tried on shows its name even while locked, a selected one only if unlocked.
    // Either way skin missions must be active or the card must be the event's reward; with no card
    // at all the label is hidden.
    const bool isShown = card && (isTriedOn || card->IsUnlocked()) &&
                         (SkinMissionsService::IsSkinMissionsActive() || SlingshotEventReward::IsRewardCard(card));
    _skinName->Owner().SetActive(isShown);
    if (isShown) _skinName->SetText(card->Settings->Name());
}

// Toasts.

void SkinShopScreen::ShowNotEnoughGemsToast() { toast->Show(ShopViews::NotEnough(CurrencyType::Gems)); }

void SkinShopScreen::ShowLockedCardToast(Card card) {
    // The reward is tested first, so a reward card that is also given only in events gets the
    // reward's own text.
    if (SlingshotEventReward::IsRewardCard(card)) toast->Show(SlingshotEventReward::GetTooltipText());
    else if (card->IsEffectivelyOnlyGivenInEvents())
        toast->Show(Localization::TranslationOr("AVAILABLE_IN_EVENTS", "AVAILABLE IN EVENTS"));
    else toast->Show(Localization::TranslationOr("FIND_IN_CARD_PACKS", "FIND IN CARD PACKS"));
}

}  // namespace flumeway
