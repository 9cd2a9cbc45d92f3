#include "game/ui/widgets/SpriteDatabases.h"

#include "engine/core/Log.h"

namespace flumeway {

using namespace engine;

FIELDS(CurrencySpriteMapping, currency, icon)
FIELDS(CurrencyToSpriteDatabase, currencyMappings)

Ref<Sprite> CurrencyToSpriteDatabase::GetSprite(CurrencyType currency) const {
    for (const CurrencySpriteMapping& mapping : currencyMappings)
        if (mapping.currency == currency) return mapping.icon;
    Log::Warning("No sprite found in the database for currency type: {0}", EnumName(currency));
    return nullptr;
}

}  // namespace flumeway
