// Which icon stands for what. The first entry for a key counts; a key without one gives none, and a warning.
#pragma once

#include "engine/picture/Sprite.h"
#include "game/foundation/CurrencyType.h"

namespace flumeway {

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
