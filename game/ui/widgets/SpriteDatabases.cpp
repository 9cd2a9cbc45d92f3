#include "game/ui/widgets/SpriteDatabases.h"

#include "engine/core/Log.h"
#include "game/meta/cards/CardSettings.h"

namespace flumeway {

using namespace engine;

FIELDS(CardSpriteMapping, rarity, icon)
FIELDS(CardRarityToSpriteDatabase, mappings)
FIELDS(CurrencySpriteMapping, currency, icon)
FIELDS(CurrencyToSpriteDatabase, currencyMappings)

Ref<Sprite> CardRarityToSpriteDatabase::GetSprite(CardRarity rarity) const {
    for (const CardSpriteMapping& mapping : mappings)
        if (mapping.rarity == rarity) return mapping.icon;
    Log::Warning("No sprite found in the database for card with rarity: {0}", EnumName(rarity));
    return nullptr;
}

Ref<Sprite> CurrencyToSpriteDatabase::GetSprite(CurrencyType currency) const {
    for (const CurrencySpriteMapping& mapping : currencyMappings)
        if (mapping.currency == currency) return mapping.icon;
    Log::Warning("No sprite found in the database for currency type: {0}", EnumName(currency));
    return nullptr;
}

}  // namespace flumeway
