/*
 * Remembers in the player preferences which item cards have been seen, and keeps one flag in
 * memory for the badge. Initialize hooks OnSkinChanged to the card manager's events; from then on
 * an unlocked card not yet seen either lights the badge or, with the shop as the current screen,
 * is marked as seen at once.
 */
#include "game/meta/shop/skins/NewSkinNotificationService.h"

#include "game/meta/cards/CardManager.h"
#include "game/meta/shop/skins/SkinShopScreen.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

Static<Ref<CardManager>> _subscribedManager;
Static<bool> _hasNewSkins;

PlayerPrefsBool SeenFlag(const CardData& card) { return {"NewSkin_" + card.Id() + "_Seen"}; }
bool IsNewSkin(const Ref<CardData>& card) {
    return card && card->IsItem() && card->IsUnlocked() && !SeenFlag(*card).Value();
}

// The value is kept even while no bar is registered, so that Refresh can pass it on later.
void SetNewSkinBadge(bool isOn) {
    _hasNewSkins = isOn;
    if (const Ref<NavigationBar> bar = NavigationBar::Registered()) bar->SetNotificationActive<SkinShopScreen>(isOn);
}

void SeeAllSkins() {
    for (const Ref<CardData>& card : (*_subscribedManager)->ItemCards())
        if (IsNewSkin(card)) SeenFlag(*card).SetValue(true);
    SetNewSkinBadge(false);
}

void OnSkinChanged(Ref<CardData> card) {
    if (!IsNewSkin(card)) return;
    const Ref<UIManager> manager = UIManager::Registered();
    const bool isInShop = manager && dynamic_cast<SkinShopScreen*>(manager->CurrentScreen().Get());
    if (isInShop) SeenFlag(*card).SetValue(true);
    SetNewSkinBadge(!isInShop);
}

}  // namespace

void NewSkinNotificationService::Initialize() {
    const Ref<CardManager> cards = CardManager::Registered();
    // An empty card list returns before the manager is remembered, so a later call can still
    // subscribe. The same manager is refused, or its handlers would be added twice.
    if (!cards || cards == *_subscribedManager || cards->ItemCards().empty()) return;
    _subscribedManager = cards;  // the one before is gone, and its events with it
    cards->OnCardUnlocked.Add(&OnSkinChanged);
    cards->OnCardUpdated.Add(&OnSkinChanged);
    const PlayerPrefsBool migrated("NewSkin_SeenStateMigrated");
    if (migrated.Value()) return SetNewSkinBadge(std::ranges::any_of(cards->ItemCards(), IsNewSkin));
    // The marking comes before the flag: a run cut short between the two simply marks again next
    // time.
    SeeAllSkins();
    migrated.SetValue(true);
}

void NewSkinNotificationService::Refresh() { SetNewSkinBadge(*_hasNewSkins); }

void NewSkinNotificationService::MarkAllUnlockedAsSeen() {
    if (*_hasNewSkins && *_subscribedManager) SeeAllSkins();
}

}  // namespace flumeway
