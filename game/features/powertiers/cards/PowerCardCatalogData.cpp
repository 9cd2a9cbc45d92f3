/*
 * Looks up levels, caps and cards, adds up what learned cards are worth, and picks a missed card
 * to offer again for coins. Learned cards are kept as ids alone; FindCard turns each id back into
 * a card, and PowerStats::Compute sums the values by effect and then applies the caps. TryPick
 * uses those totals to leave out effects that are already at their cap.
 */
#include "game/features/powertiers/cards/PowerCardCatalogData.h"

#include "engine/data/Type.h"
#include "game/features/powertiers/PowerTierUnlocks.h"
#include "game/features/powertiers/cards/PowerCardRecipes.h"

#include <algorithm>

namespace flumeway {

FIELDS(PowerCardCatalogData, levels, caps)

const PowerCardLevel* PowerCardCatalogData::GetLevel(int level) const {
    const auto found = std::ranges::find(levels, level, &PowerCardLevel::level);
    return found == levels.end() ? nullptr : &*found;
}

bool PowerCardCatalogData::TryGetCap(PowerCardEffect effect, float& max) const {
    const auto found = std::ranges::find(caps, effect, &PowerEffectCap::effect);
    // Written on failure too, so go by the result: to Compute a missing cap means no limit, not a
    // limit of 0.
    max = found == caps.end() ? 0 : found->max;
    return found != caps.end();
}

std::optional<PowerCard> PowerCardCatalogData::FindCard(std::string_view id) const {
    if (id.empty()) return std::nullopt;
    // Reused cards are stored nowhere. The suffix is cut off, the original is found, and AsCoins
    // works out the reused card anew from its level.
    for (const PowerCardLevel& level : levels)
        if (const PowerCard* const card = level.FindCard(PowerCardReuse::GetOriginalId(id)))
            return PowerCardReuse::IsReusedId(id) ? PowerCardReuse::AsCoins(*card, level) : *card;
    return PowerTierUnlockCards::FindCard(id);
}

const PowerStats PowerStats::None;

PowerStats PowerStats::Compute(const LearnedCardIds& learned, const PowerCardCatalogData& catalog) {
    PowerStats stats;
    for (const std::string& id : learned)
        if (const auto card = catalog.FindCard(id); card && PowerCardEffects::IsDefined(card->effect))
            stats.totals[size_t(card->effect)] += std::max(card->value, 0.0f);
    // Capping waits for the whole sum, since several cards may share an effect.
    for (size_t effect = 0; effect < stats.totals.size(); ++effect)
        if (float cap = 0; catalog.TryGetCap(PowerCardEffect(effect), cap))
            stats.totals[effect] = std::min(stats.totals[effect], cap);
    return stats;
}

bool PowerCardReuse::IsCoinsOnlyLevel(const PowerCardLevel& level) {
    // The size test also matters for an empty level, for which all_of would be true; TryPick reads
    // cards[0] after this check.
    return level.level > 1 && level.cards.size() > 1 && std::ranges::all_of(level.cards, [](const PowerCard& card) {
               return card.currency == PowerCardCurrency::Coins;
           });
}

std::string_view PowerCardReuse::GetOriginalId(std::string_view id) {
    // The result points into `id` and must not outlive it.
    return IsReusedId(id) ? id.substr(0, id.size() - IdSuffix.size()) : id;
}

PowerCard PowerCardReuse::AsCoins(const PowerCard& card, const PowerCardLevel& origin) {
    PowerCard reused = card;
    reused.id = GetReusedId(card.id);
    reused.currency = PowerCardCurrency::Coins;
    if (!origin.cards.empty() && origin.cards[0].currency == PowerCardCurrency::Coins)
        reused.rarity = origin.cards[0].rarity;
    // The old rarity is divided out and the new one multiplied in: an Epic 0.2 becomes 0.2 / 2 *
    // 1.5 = 0.15 as a Rare. Yes/no effects keep their value.
    if (!PowerCardEffects::IsBinary(card.effect))
        reused.value = card.value / PowerCardRecipes::GetRarityMultiplier(card.rarity) *
                       PowerCardRecipes::GetRarityMultiplier(reused.rarity);
    return reused;
}

bool PowerCardReuse::TryPick(const PowerCardCatalogData& catalog, const LearnedCardIds& learned,
                             const PowerCardLevel& offered, PowerCard& card, int& originLevel) {
    originLevel = 0;
    if (!IsCoinsOnlyLevel(offered)) return false;
    const PowerStats stats = PowerStats::Compute(learned, catalog);
    const std::set<int> unlockLevels = PowerTierUnlockCards::GetBoughtLevels(learned);
    const auto isWorthOffering = [&](const PowerCard& candidate) {
        float cap = 0;
        return candidate.effect != offered.cards[0].effect &&
               std::ranges::none_of(learned, [&](std::string_view id) { return GetOriginalId(id) == candidate.id; }) &&
               !(catalog.TryGetCap(candidate.effect, cap) && cap <= stats.Get(candidate.effect));
    };
    // The first match in catalogue order wins, so on a sorted catalogue the earliest missed card
    // comes back first.
    for (const PowerCardLevel& origin : catalog.levels) {
        if (origin.level <= 1 || origin.level >= offered.level || unlockLevels.contains(origin.level)) continue;
        // On an earlier coins-only level the second place is the one that a reused card takes, so
        // only the first card counts as missed.
        const size_t candidates = IsCoinsOnlyLevel(origin) ? 1 : origin.cards.size();
        for (size_t i = 0; i < candidates; ++i) {
            if (!isWorthOffering(origin.cards[i])) continue;
            card = AsCoins(origin.cards[i], origin);
            originLevel = origin.level;
            return true;
        }
    }
    return false;
}

}  // namespace flumeway
