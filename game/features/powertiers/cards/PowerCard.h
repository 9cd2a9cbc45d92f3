// The cards that the player learns, one with each power level, and what they can do.
#pragma once

#include "engine/data/Fields.h"

namespace flumeway {

enum class PowerCardTheme { Charge = 0, Shark = 1, Tier1 = 2, Tier2 = 3 };
ENUM_NAMES(PowerCardTheme, Charge, Shark, Tier1, Tier2)

enum class PowerCardRarity { Common = 0, Rare = 1, Epic = 2, Legendary = 3 };
ENUM_NAMES(PowerCardRarity, Common, Rare, Epic, Legendary)

enum class PowerCardCurrency { Coins = 0, Rv = 1, Gems = 2 };  // Rv: rewarded videos
ENUM_NAMES(PowerCardCurrency, Coins, Rv, Gems)

// Names are part of stored card ids, numbers of remote catalogues.
enum class PowerCardEffect {
    ChargePerCoin = 0,
    ChargeOverTime,
    ChargeInAir,
    ChargeOnKnockOut,
    SharkDuration,
    SharkKillExtend,
    SharkSpeed,
    SharkSize,
    SharkAfterglow,
    StartCharge,
    Tier1Speed,
    Tier1Boost,
    Tier1Magnet,
    Tier2Speed,
    Tier2Charge,
    Tier2FlySpeed,
    Tier2Bump,
    SpeedTierUnlock,
    FlyingTierUnlock,
};
ENUM_NAMES(PowerCardEffect, ChargePerCoin, ChargeOverTime, ChargeInAir, ChargeOnKnockOut, SharkDuration,
           SharkKillExtend, SharkSpeed, SharkSize, SharkAfterglow, StartCharge, Tier1Speed, Tier1Boost, Tier1Magnet,
           Tier2Speed, Tier2Charge, Tier2FlySpeed, Tier2Bump, SpeedTierUnlock, FlyingTierUnlock)

struct PowerCardEffects {
    static constexpr int Count = int(PowerCardEffect::SpeedTierUnlock);  // that stand in a catalogue and add up
    static constexpr int PresentedCount = Count + 2;                     // with the two that unlock a tier

    static bool IsDefined(PowerCardEffect effect) { return int(effect) >= 0 && int(effect) < Count; }
    static bool IsBinary(PowerCardEffect effect) { return effect == PowerCardEffect::Tier2Bump; }  // yes or no
    static bool IsTierUnlock(PowerCardEffect effect);
    static PowerCardTheme GetTheme(PowerCardEffect effect);
};

struct PowerCard {
    std::string id;  // unique in a catalogue; stored once it is learned
    PowerCardEffect effect{};
    float value = 0;
    PowerCardRarity rarity{};
    PowerCardCurrency currency{};
    static const engine::FieldTable& Fields();
};

struct PowerCardLevel {
    int level = 0;
    PowerCardTheme theme{};
    std::vector<PowerCard> cards;  // of which the player picks one

    const PowerCard* FindCard(std::string_view id) const;  // null where it has none
    static const engine::FieldTable& Fields();
};

struct PowerEffectCap {
    PowerCardEffect effect{};
    float max = 0;  // of all learned cards together
    static const engine::FieldTable& Fields();
};

}  // namespace flumeway
