// The cards' tab: the player's wardrobe as a grid, by kind and rarity, below the stage on which things are tried on.
// Selecting and buying are the business of the cards' views; the screen follows what CardManager tells.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/PooledList.h"
#include "game/meta/cards/CardData.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class RisingToast;
class TabBarView;

class SkinShopScreen : public UIScreen {
    COMPONENT_TYPE(SkinShopScreen, UIScreen)

public:
    using Card = engine::Ref<CardData>;

    void SetupData() override;
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void Close(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void SetTouchingPreviewZone(bool isTouching);
    void OnPreviewPressed() { SetTouchingPreviewZone(true); }
    void OnPreviewReleased() { SetTouchingPreviewZone(false); }
    void ShowNotEnoughGemsToast();
    void OpenNextOn(CardType type) { lastSelectedType = int(type); }  // its tab, once

    // Owned cards first, then what can be earned, bought, won in events, found.
    static bool ComesBefore(const Card& x, const Card& y);

protected:
    void OnStart() override;
    void OnOpened() override;
    void OnClosed() override;

private:
    CardType TabType() const;
    void SetCards();
    void Focus(bool snapCamera);
    void OnItemTabActivated(int index) { ChangeTab(itemTabIndex, index); }
    void OnRarityTabActivated(int index) { ChangeTab(rarityTabIndex, index); }
    void ChangeTab(int& tabIndex, int index);
    void OnCardSelected(Card card);
    void OnCardPreviewRequested(Card card);
    void RefreshSkinName();
    void RestorePreview();
    void ShowLockedCardToast(Card card);

    engine::Ref<TabBarView> itemTabBarView, rarityTabBarView;  // in the order of the kinds' and rarities' numbers
    engine::Ref<engine::PooledList> cardsScrollRect;
    engine::Ref<engine::RawImage> _itemsPreviewImage;
    engine::Ref<RisingToast> toast;  // why a card can't be had here
    engine::Ref<engine::Label> _skinName;

    int itemTabIndex = 0;
    int rarityTabIndex = 0;    // 0: all
    int lastSelectedType = 0;  // the tab on which it opens
    bool comesFromHome = false;
    std::vector<Card> shownCards;
    Card _previewedCard;
};

}  // namespace flumeway
