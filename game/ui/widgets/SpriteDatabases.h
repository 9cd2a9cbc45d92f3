// Which icon stands for what. The first entry for a key counts; a key without one gives none, and a warning.
#pragma once

#include "engine/picture/Sprite.h"
#include "game/foundation/CurrencyType.h"

namespace flumeway {

enum class CardRarity;

struct CardSpriteMapping {
    CardRarity rarity{};
    engine::Ref<engine::Sprite> icon;
    static const engine::FieldTable& Fields();
};

class CardRarityToSpriteDatabase : public engine::DataAsset {
    OBJECT_TYPE(CardRarityToSpriteDatabase, engine::DataAsset)

public:
    std::vector<CardSpriteMapping> mappings;
    engine::Ref<engine::Sprite> GetSprite(CardRarity rarity) const;
};

struct CurrencySpriteMapping {
    CurrencyType currency{};
    engine::Ref<engine::Sprite> icon;
    static const engine::FieldTable& Fields();
};

class CurrencyToSpriteDatabase : public engine::DataAsset {
    OBJECT_TYPE(CurrencyToSpriteDatabase, engine::DataAsset)

public:
    std::vector<CurrencySpriteMapping> currencyMappings;
    engine::Ref<engine::Sprite> GetSprite(CurrencyType currency) const;
};

}  // namespace flumeway
