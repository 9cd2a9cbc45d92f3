/*
 * Checks a gem purchase, takes the price and grants the card, all within one call.
 */
#include "game/meta/shop/skins/SkinPurchase.h"

#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"

namespace flumeway {

using namespace engine;

bool SkinPurchase::Attempt(const Ref<CardData>& card) {
    if (!card || !card->CanBePurchasedWithGems()) return false;
    CurrencyManager& currencies = *CurrencyManager::Instance();
    CardManager& cards = *CardManager::Instance();
    const int price = card->GetPurchaseGemPrice();
    // Both checks stand before the first change, so a result of false means that no gems were
    // taken and no card was added here.
    if (!currencies.IsEnoughBalance(CurrencyType::Gems, price)) {
        cards.ShowNotEnoughGems();
        return false;
    }
    currencies.RemoveBalance(CurrencyType::Gems, price, TransactionPlacement::skins_shop);
    // The card is added before the pack screen is asked to show it, so ownership doesn't depend on
    // that screen.
    cards.AddCardCount(card->Id(), 1, "skin_mission_purchase");
    CardPackManager::Instance()->ShowCard(card, 0, nullptr, ScreenPlacement::skins_shop);
    return true;
}

}  // namespace flumeway
