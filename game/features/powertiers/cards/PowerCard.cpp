/*
 * Lists the fields of the card records, sorts card effects into themes and finds a level's card by
 * its id.
 */
#include "game/features/powertiers/cards/PowerCard.h"

namespace flumeway {

FIELDS(PowerCard, id, effect, value, rarity, currency)
FIELDS(PowerCardLevel, level, theme, cards)
FIELDS(PowerEffectCap, effect, max)

bool PowerCardEffects::IsTierUnlock(PowerCardEffect effect) {
    return effect == PowerCardEffect::SpeedTierUnlock || effect == PowerCardEffect::FlyingTierUnlock;
}

PowerCardTheme PowerCardEffects::GetTheme(PowerCardEffect effect) {
    using enum PowerCardEffect;
    // The Tier 2 effects break out to the shared return below, which also takes a value outside
    // the enum.
    switch (effect) {
        case ChargePerCoin:
        case ChargeOverTime:
        case ChargeInAir:
        case ChargeOnKnockOut:
        case StartCharge: return PowerCardTheme::Charge;
        case SharkDuration:
        case SharkKillExtend:
        case SharkSpeed:
        case SharkSize:
        case SharkAfterglow: return PowerCardTheme::Shark;
        case Tier1Speed:
        case Tier1Boost:
        case Tier1Magnet:
        case SpeedTierUnlock: return PowerCardTheme::Tier1;
        case Tier2Speed:
        case Tier2Charge:
        case Tier2FlySpeed:
        case Tier2Bump:
        case FlyingTierUnlock: break;
    }
    return PowerCardTheme::Tier2;
}

const PowerCard* PowerCardLevel::FindCard(std::string_view id) const {
    // The first match wins if ids repeat. The result points into cards, so changing that vector
    // can leave it dangling.
    for (const PowerCard& card : cards)
        if (card.id == id) return &card;
    return nullptr;
}

}  // namespace flumeway
