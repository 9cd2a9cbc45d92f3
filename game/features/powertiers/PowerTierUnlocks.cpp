/*
 * Decides which tiers a player may use, from two sources: the power level reached and the unlock
 * cards learned. GetRaceUnlocks() joins the two, and the gauge then uses StepDown() to pass over
 * locked tiers. The cards are rebuilt from their ids, where the suffix names the tier and the
 * number after the L gives the level.
 */
#include "game/features/powertiers/PowerTierUnlocks.h"

#include "game/features/powertiers/cards/PowerCardRecipes.h"

#include <algorithm>
#include <charconv>

namespace flumeway {

const PowerTierUnlocks PowerTierUnlocks::All{true, true};
const PowerTierUnlocks PowerTierUnlocks::SharkOnly{false, false};

PowerTierUnlocks PowerTierUnlocks::ForLevel(int powerLevel, int speedLevel, int flyingLevel) {
    return {powerLevel >= speedLevel, powerLevel >= flyingLevel};
}

int PowerTierUnlocks::TierUnlockedAt(int powerLevel, int speedLevel, int flyingLevel) {
    // Flight is tested first, so it wins where both tiers unlock at the same level. Levels below 1
    // unlock nothing, even if an unlock level is 0.
    return powerLevel < 1 ? 0 : powerLevel == flyingLevel ? 2 : powerLevel == speedLevel ? 1 : 0;
}

// With only the shark unlocked, 3 stays 3 while 2 and 1 fall to 0.
int PowerTierUnlocks::StepDown(int tier) const {
    while (tier > 0 && !IsUnlocked(tier)) --tier;
    return std::max(tier, 0);
}

std::vector<int> PowerTierUnlocks::GetSegmentBounds() const {
    // All tiers give 0, 1, 2, 3; the shark alone gives 0, 3.
    std::vector<int> bounds{0};
    for (int tier = 1; tier <= 3; ++tier)
        if (IsUnlocked(tier)) bounds.push_back(tier);
    return bounds;
}

PowerTierUnlockLevels PowerTierUnlockLevels::Capped(int speedLevel, int flyingLevel) {
    return {std::min(speedLevel, PowerCardRecipes::SpeedTierLevel),
            std::min(flyingLevel, PowerCardRecipes::FlyingTierLevel)};
}

bool PowerTierUnlockLevels::IsAboveCatalog(int speedLevel, int flyingLevel) {
    return speedLevel > PowerCardRecipes::SpeedTierLevel || flyingLevel > PowerCardRecipes::FlyingTierLevel;
}

PowerCardEffect PowerTierUnlockCards::GetEffect(int tier) {
    // Any tier but 1 yields the flight effect, so callers rule out 0 beforehand.
    return tier == 1 ? PowerCardEffect::SpeedTierUnlock : PowerCardEffect::FlyingTierUnlock;
}

int PowerTierUnlockCards::GetTier(PowerCardEffect effect) {
    return effect == PowerCardEffect::SpeedTierUnlock ? 1 : effect == PowerCardEffect::FlyingTierUnlock ? 2 : 0;
}

int PowerTierUnlockCards::GetLevel(std::string_view id) {
    const size_t end = id.find('_');
    if (!id.starts_with('L') || end == std::string_view::npos || end < 2) return 0;
    int level = 0;
    // "L12_SpeedTierUnlock" gives 12. The digits must run right up to the underscore, so "L12x_"
    // gives 0; a number too large for int leaves level at 0.
    return std::from_chars(id.data() + 1, id.data() + end, level).ptr == id.data() + end ? level : 0;
}

bool PowerTierUnlockCards::Owns(const LearnedCardIds& learned, int tier) {
    return tier != 0 && std::ranges::any_of(learned, [=](std::string_view id) { return TierOfId(id) == tier; });
}

PowerCard PowerTierUnlockCards::Create(int level, PowerCardEffect effect) {
    return {PowerCardRecipes::GetCardId(level, effect), effect, 1, PowerCardRarity::Common, PowerCardCurrency::Coins};
}

std::optional<PowerCard> PowerTierUnlockCards::FindCard(std::string_view id) {
    if (!IsUnlockId(id)) return std::nullopt;
    return Create(GetLevel(id), GetEffect(TierOfId(id)));
}

std::optional<PowerCard> PowerTierUnlockCards::ForLevel(int level, PowerTierUnlockLevels levels,
                                                        const LearnedCardIds& learned) {
    const int tier = levels.TierAt(level);
    // Ownership goes by tier, not level: a card bought at another level also counts.
    if (tier == 0 || Owns(learned, tier)) return std::nullopt;
    return Create(level, GetEffect(tier));
}

std::set<int> PowerTierUnlockCards::GetBoughtLevels(const LearnedCardIds& learned) {
    std::set<int> levels;
    for (const std::string& id : learned)
        if (IsUnlockId(id)) levels.insert(GetLevel(id));
    return levels;
}

PowerTierUnlocks PowerTierUnlockCards::GetRaceUnlocks(int powerLevel, PowerTierUnlockLevels levels,
                                                      const LearnedCardIds& learned) {
    const PowerTierUnlocks reached =
        PowerTierUnlocks::ForLevel(powerLevel, levels.SpeedFromLevel, levels.FlyingFromLevel);
    // A learned card keeps its tier open even if the unlock level now lies above the player's.
    return {reached.IsSpeedUnlocked || Owns(learned, 1), reached.IsFlyingUnlocked || Owns(learned, 2)};
}

}  // namespace flumeway
