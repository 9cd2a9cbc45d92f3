#include "game/features/powertiers/cards/PowerCard.h"

#include "engine/data/Type.h"
#include "engine/data/ValueTypes.h"

namespace flumeway {

FIELDS(PowerCard, id, effect, value, rarity, currency)
FIELDS(PowerCardLevel, level, theme, cards)
FIELDS(PowerEffectCap, effect, max)

bool PowerCardEffects::IsTierUnlock(PowerCardEffect effect) {
    return effect == PowerCardEffect::SpeedTierUnlock || effect == PowerCardEffect::FlyingTierUnlock;
}

PowerCardTheme PowerCardEffects::GetTheme(PowerCardEffect effect) {
    using enum PowerCardEffect;
    if (effect <= ChargeOnKnockOut || effect == StartCharge) return PowerCardTheme::Charge;
    if (effect <= SharkAfterglow) return PowerCardTheme::Shark;
    return effect <= Tier1Magnet || effect == SpeedTierUnlock ? PowerCardTheme::Tier1 : PowerCardTheme::Tier2;
}

const PowerCard* PowerCardLevel::FindCard(std::string_view id) const {
    for (const PowerCard& card : cards)
        if (card.id == id) return &card;
    return nullptr;
}

}  // namespace flumeway
