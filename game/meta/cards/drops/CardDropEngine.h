// Who decides what a pack holds, and the designers' rules for it. An engine only chooses: it credits nothing.
#pragma once

#include "game/foundation/ExportableScripableObject.h"
#include "game/meta/cards/CardData.h"

namespace flumeway {

class ICardDropEngine {
public:
    using Card = engine::Ref<CardData>;
    using Cards = std::vector<Card>;

    virtual ~ICardDropEngine() = default;
    virtual CardDrop DropCards(int count, CardRarity packRarity) = 0;
    virtual CardDrop DropBonus(CardRarity rarity) = 0;
    virtual bool GivesCopiesOf(const CardData&) const { return true; }  // also once the player has one
};

struct CardPackDropConfig {
    CardRarity CardPackRarity = CardRarity::None;
    int CardCount = 0;                  // draws; one that finds nothing adds no card
    int GuaranteedRarityCardCount = 1;  // so many of the first have the pack's own rarity
    float ItemCardChance = 0.5f;        // that a draw tries for an item before a currency
    float CommonCardChance = 0.5f;      // only for the reader: it is what the next two leave
    float RareCardChance = 0.3f;
    float EpicCardChance = 0.2f;
    std::vector<std::string> GuaranteedRewards;  // ids of cards that come on top, owned or not
    static const engine::FieldTable& Fields();
};

class CardDropConfiguration : public ExportableScripableObject {
    OBJECT_TYPE(CardDropConfiguration, ExportableScripableObject)

public:
    std::vector<CardPackDropConfig> CardPackDropConfigs;

    // The first; may be null: packs of that rarity are dropped as Common ones then. An entry for None is a promise of
    // one new skin in each such pack, as long as there are any.
    const CardPackDropConfig* Find(CardRarity packRarity) const;
};

}  // namespace flumeway
