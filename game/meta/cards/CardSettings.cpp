#include "game/meta/cards/CardSettings.h"

#include "engine/core/Maths.h"

namespace flumeway {

using namespace engine;

FIELDS(CardStats, _speed, _strength, _airtime)
FIELDS(CardSettings, _name, _id, _viewId, _type, _rarity, _defaultCardCount, _baseStats, _onlyGivenInEvents)
FIELDS(ItemCardSettings)
FIELDS(CurrencyCardSettings, _currencyType, _value)

CardStats::CardStats(const CardStats& baseStats, int level) : _baseStats(&baseStats) { Upgrade(level); }

void CardStats::Upgrade(int level) {
    if (!_baseStats) return;
    const float factor = 1 + 0.1f * float(level - 1);
    _speed = RoundToInt(factor * float(_baseStats->_speed));
    _strength = RoundToInt(factor * float(_baseStats->_strength));
    _airtime = RoundToInt(factor * float(_baseStats->_airtime));
}

CurrencyCardSettings CurrencyCardSettings::CloneWithValue(int value) const {
    CurrencyCardSettings clone = *this;
    clone._value = value;
    return clone;
}

}  // namespace flumeway
