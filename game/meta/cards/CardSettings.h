// What a card is before the player owns it: its kind, its rarity, and what designers say about it.
#pragma once

#include "engine/data/Fields.h"
#include "game/foundation/CurrencyType.h"

namespace flumeway {

enum class CardType { Character = 0, Floatie = 1, Glider = 2, Currency = 3, AdsFreePeriod = 4 };
ENUM_NAMES(CardType, Character, Floatie, Glider, Currency, AdsFreePeriod)
inline constexpr CardType ItemCardTypes[] = {CardType::Character, CardType::Floatie, CardType::Glider};

enum class CardRarity { None = 0, Common = 1, Rare = 2, Epic = 3 };  // None: of packs alone
ENUM_NAMES(CardRarity, None, Common, Rare, Epic)

class CardStats {
public:
    CardStats() = default;
    CardStats(const CardStats& baseStats, int level);  // the base outlives it
    void Upgrade(int level);                           // every level adds a tenth of the base

    int Speed() const { return _speed; }
    int Strength() const { return _strength; }
    int Airtime() const { return _airtime; }
    static const engine::FieldTable& Fields();

private:
    const CardStats* _baseStats = nullptr;
    int _speed = 0;
    int _strength = 0;
    int _airtime = 0;
};

struct CardSettings {
    std::string _name;
    std::string _id;  // saved games hold it
    std::string _viewId;
    CardType _type = CardType::Character;  // follows from the list in which it stands
    CardRarity _rarity = CardRarity::None;
    int _defaultCardCount = 0;  // above 0: owned from the first start
    CardStats _baseStats;
    bool _onlyGivenInEvents = false;  // never drawn, dropped or offered

    const std::string& Name() const { return _name; }
    const std::string& Id() const { return _id; }
    const std::string& ViewId() const { return _viewId; }
    CardType Type() const { return _type; }
    CardRarity Rarity() const { return _rarity; }
    int DefaultCardCount() const { return _defaultCardCount; }
    const CardStats& BaseStats() const { return _baseStats; }
    bool OnlyGivenInEvents() const { return _onlyGivenInEvents; }
    void OverrideViewId(std::string viewId) { _viewId = std::move(viewId); }
    static const engine::FieldTable& Fields();
};

struct ItemCardSettings : CardSettings {
    using Base = CardSettings;
    static const engine::FieldTable& Fields();
};

struct CurrencyCardSettings : CardSettings {
    using Base = CardSettings;
    CurrencyType _currencyType = CurrencyType::None;
    int _value = 0;  // what it pays

    CurrencyType GetCurrencyType() const { return _currencyType; }
    int Value() const { return _value; }
    CurrencyCardSettings CloneWithValue(int value) const;
    static const engine::FieldTable& Fields();
};

}  // namespace flumeway
