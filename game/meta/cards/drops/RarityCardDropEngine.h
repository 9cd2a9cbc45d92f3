// Fills packs by rarity. Each draw rolls a rarity and tries for an item that the player lacks, else for a currency; a
// pack gets at most one drawn card of each kind and each currency, and comes sorted with its best card last.
//
// While skin missions are active items come from their lists, and a pack without a rarity holds one item only.
#pragma once

#include "game/meta/cards/drops/CardDropEngine.h"

namespace flumeway {

class RarityCardDropEngine : public ICardDropEngine {
public:
    // Both lists outlive it.
    RarityCardDropEngine(const Cards& itemCards, const Cards& currencyCards, engine::Ref<CardDropConfiguration> config)
        : _itemCards(itemCards), _currencyCards(currencyCards), _config(config) {}

    CardDrop DropCards(int count, CardRarity packRarity) override;
    CardDrop DropBonus(CardRarity) override { return {}; }
    bool GivesCopiesOf(const CardData& card) const override;

private:
    struct Pack {
        const CardPackDropConfig& rules;
        CardDrop cards;  // so far
    };
    using AnyType = std::optional<CardType>;  // none: of any kind

    Card DrawItem(const Pack& pack, CardRarity rarity) const;
    Card DrawLockedItem(const Pack& pack, CardType type, CardRarity rarity) const;
    Card DrawCurrency(const Pack& pack, CardRarity rarity) const;
    void AddGuaranteedRewards(Pack& pack) const;

    Cards AvailableSkins(const Pack& pack, const std::vector<std::string>& ids, AnyType type) const;
    Card DrawListedSkin(const Pack& pack, AnyType type, CardRarity rarity) const;

    const Cards& _itemCards;
    const Cards& _currencyCards;
    engine::Ref<CardDropConfiguration> _config;
};

}  // namespace flumeway
