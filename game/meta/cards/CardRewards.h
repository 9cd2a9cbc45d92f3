// Cards and packs in the ledger of what is owed. Whoever opens them at once needs none of this: CardPackManager writes
// down what it is handed. It is for a price that is taken now and a show that comes later:
//
//     const int entry = CardRewards::OwePack(CardRarity::Epic, ScreenPlacement::bundle);
//     ... when the bundle has burst:
//     CardPackManager::Instance()->OpenOwedCardPack(entry, then);
//
// At the next main menu a card that nobody showed is credited quietly, and a pack that nobody opened opens there.
#pragma once

#include "game/meta/cards/CardData.h"
#include "game/meta/cards/packs/CardPack.h"

namespace flumeway {

struct CardRewards {
    static constexpr std::string_view CardKind = "Card";      // its id is the card's
    static constexpr std::string_view PackKind = "CardPack";  // its id is the rarity's name
    static constexpr std::string_view DefaultPlacement = "default";

    // Each gives the entry's number. A currency card is owed as what it pays.
    static int OweCard(const CardData& card, std::string_view placement = DefaultPlacement);
    static int OwePack(CardRarity rarity, ScreenPlacement placement);
    static void OweCards(CardDrop& cards);  // all but bonus cards and those that have their entry

    static void AddCardKind();  // CardPackManager adds that of packs
};

}  // namespace flumeway
