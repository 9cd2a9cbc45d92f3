#include "game/meta/cards/CardRewards.h"

#include "game/meta/cards/CardManager.h"
#include "game/meta/shop/economy/OwedRewards.h"

namespace flumeway {

using namespace engine;

int CardRewards::OweCard(const CardData& card, std::string_view placement) {
    if (const CurrencyCardSettings* const currency = card.CurrencySettings())
        return OwedRewards::Owe(currency->GetCurrencyType(), currency->Value(), TransactionPlacement::cardPack);
    return OwedRewards::Owe({.kind = std::string(CardKind), .id = card.Id(), .placement = std::string(placement)});
}

int CardRewards::OwePack(CardRarity rarity, ScreenPlacement placement) {
    return OwedRewards::Owe({.kind = std::string(PackKind),
                             .id = std::string(EnumName(rarity)),
                             .placement = std::string(EnumName(placement))});
}

void CardRewards::OweCards(CardDrop& cards) {
    for (CardDataWrapper& card : cards)
        if (!card.IsBonus() && card.OwedEntry == 0) card.OwedEntry = OweCard(*card.Card);
}

void CardRewards::AddCardKind() {
    OwedRewards::AddKind(std::string(CardKind), [](const OwedReward& reward, OwedRewards::Origin) {
        const Ref<CardManager> cards = CardManager::Registered();
        if (!cards || !cards->GetCardData(reward.id)) return false;
        cards->AddCardCount(reward.id, reward.amount, reward.placement);
        return true;
    });
}

}  // namespace flumeway
