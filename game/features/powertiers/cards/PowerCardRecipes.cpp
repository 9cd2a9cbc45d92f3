/*
 * Makes the game's own catalogue by rule, starting from nothing but the level number. BuildLevels
 * walks the levels in order and chooses theme, effects and currencies; the builder then works out
 * rarity, value and id for each card, and adds a cap for each effect. The result is the same on
 * each run, which stored card ids rely on. Rarity multipliers and first levels also serve the
 * reuse of cards and the validator.
 */
#include "game/features/powertiers/cards/PowerCardRecipes.h"

#include "engine/core/Format.h"
#include "game/foundation/records/PowerLevelPricing.h"

namespace flumeway {

namespace {

struct EffectWorth {
    // The base value is what a card gives before its rarity counts, and the cap limits the sum of
    // all learned cards. With 0.015 and 0.15, ten Common cards reach the cap.
    float baseValue, cap;
};
// In the order of PowerCardEffect.
constexpr EffectWorth EffectWorths[] = {
    {0.015f, 0.15f}, {0.005f, 0.045f}, {0.015f, 0.1f},   {0.03f, 0.3f},  {0.1f, 2},   {0.1f, 0.6f},
    {0.015f, 0.2f},  {0.025f, 0.4f},   {0.05f, 0.5f},    {0.07f, 1},     {0.075f, 1}, {0.015f, 0.25f},
    {2, 12},         {0.075f, 1},      {0.005f, 0.045f}, {0.005f, 0.1f}, {1, 1}};
// Only the count is compared, so the order has to be kept by hand.
static_assert(std::size(EffectWorths) == PowerCardEffects::Count, "each PowerCardEffect has its worth, in that order");

// Levels of a theme go round these.
std::span<const PowerCardEffect> ThemeEffects(PowerCardTheme theme) {
    using enum PowerCardEffect;
    static constexpr PowerCardEffect Charge[] = {ChargeOverTime, ChargeInAir, ChargeOnKnockOut, ChargePerCoin,
                                                 StartCharge};
    static constexpr PowerCardEffect Shark[] = {SharkDuration, SharkKillExtend, SharkSpeed, SharkSize, SharkAfterglow};
    static constexpr PowerCardEffect Tier1[] = {Tier1Speed, Tier1Boost, Tier1Magnet};
    static constexpr PowerCardEffect Tier2[] = {Tier2Speed, Tier2Charge, Tier2FlySpeed};
    // Indexed by theme, so it follows the order of PowerCardTheme. The lists are static because
    // the returned span points into them. Tier2Bump is in none of them: BuildLevels places it.
    static constexpr std::span<const PowerCardEffect> All[] = {Charge, Shark, Tier1, Tier2};
    return All[size_t(theme)];
}

}  // namespace

PowerCardTheme PowerCardRecipes::GetTheme(int level) {
    using enum PowerCardTheme;
    constexpr PowerCardTheme EarlyThemes[] = {Charge, Shark};
    constexpr PowerCardTheme SpeedThemes[] = {Tier1, Charge, Shark};
    constexpr PowerCardTheme AllThemes[] = {Tier2, Charge, Shark, Tier1};
    // Odd levels are Charge and even ones Shark. The max keeps a level below 1 from giving a
    // negative index.
    if (level < SpeedTierLevel) return EarlyThemes[std::max(level - 1, 0) % 2];
    // Counting from the first level of each band makes it open with its new theme: level 10 is
    // Tier1, 11 Charge, 12 Shark, 13 Tier1 again, and level 30 is Tier2.
    return level < FlyingTierLevel ? SpeedThemes[(level - SpeedTierLevel) % 3]
                                   : AllThemes[(level - FlyingTierLevel) % 4];
}

PowerCardCurrency PowerCardRecipes::GetSecondCurrency(int level) {
    using enum PowerCardCurrency;
    constexpr PowerCardCurrency SecondCardCurrencies[] = {Rv, Gems, Coins};
    // Level 2 gives Rv, 3 Gems, 4 Coins, 5 Rv again. Levels 4, 7, 10 and so on therefore cost only
    // coins, and can offer a reused card.
    return level < 2 ? Coins : SecondCardCurrencies[(level - 2) % 3];
}

PowerCardRarity PowerCardRecipes::GetRarity(int level, PowerCardCurrency currency) {
    using enum PowerCardRarity;
    const bool costsCoins = currency == PowerCardCurrency::Coins;
    // Coins buy Common below level 31 and Rare from there on. Other currencies give Rare, then
    // Epic; from level 61 Gems give Legendary while Rv stays at Epic.
    if (level < MidBandFirstLevel) return costsCoins || level <= 1 ? Common : Rare;
    if (costsCoins) return Rare;
    return level >= LateBandFirstLevel && currency == PowerCardCurrency::Gems ? Legendary : Epic;
}

float PowerCardRecipes::GetBaseValue(PowerCardEffect effect) {
    return PowerCardEffects::IsDefined(effect) ? EffectWorths[size_t(effect)].baseValue : 0;
}

float PowerCardRecipes::GetCap(PowerCardEffect effect) {
    return PowerCardEffects::IsDefined(effect) ? EffectWorths[size_t(effect)].cap : 0;
}

float PowerCardRecipes::GetRarityMultiplier(PowerCardRarity rarity) {
    switch (rarity) {
        case PowerCardRarity::Rare: return RareMultiplier;
        case PowerCardRarity::Epic: return EpicMultiplier;
        case PowerCardRarity::Legendary: return LegendaryMultiplier;
        // Common and unknown rarities count as 1, so AsCoins never divides by 0.
        default: return 1;
    }
}

std::string PowerCardRecipes::GetCardId(int level, PowerCardEffect effect) {
    return engine::Format("L{0:00}_{1}", level, engine::EnumName(effect));
}

int PowerCardRecipes::GetFirstLevel(PowerCardTheme theme) {
    // Has to agree with GetTheme, or the validator would report levels that the recipes themselves
    // made.
    return theme == PowerCardTheme::Tier1 ? SpeedTierLevel : theme == PowerCardTheme::Tier2 ? FlyingTierLevel : 1;
}

std::vector<PowerCardRecipe> PowerCardRecipes::BuildLevels() {
    std::vector<PowerCardRecipe> recipes;
    std::array<size_t, 4> levelsOfTheme{};
    for (int level = 1; level <= PowerLevelPricing::LevelCount; ++level) {
        const PowerCardTheme theme = GetTheme(level);
        const std::span<const PowerCardEffect> effects = ThemeEffects(theme);
        // Counts the earlier levels of the same theme. The first Charge level offers effects 0 and
        // 1 of its list, the next 1 and 2, so neighbours overlap by one and both effects of a
        // level differ.
        const size_t turn = levelsOfTheme[size_t(theme)]++;
        PowerCardRecipe recipe{.Level = level,
                               .Theme = theme,
                               .Effects = {effects[turn % effects.size()], effects[(turn + 1) % effects.size()]},
                               .Currencies = {PowerCardCurrency::Coins, GetSecondCurrency(level)}};
        // Level 3 is a Charge level, so StartCharge fits its theme. Its second card is
        // ChargeOnKnockOut, so the effects still differ.
        if (level == HeadStartLevel) {
            recipe.Effects[0] = PowerCardEffect::StartCharge;
            recipe.ValueOverrides[0] = HalfTierStartCharge;
        }
        if (level == Tier2BumpLevel) recipe.Effects[1] = PowerCardEffect::Tier2Bump;
        recipes.push_back(recipe);
    }
    return recipes;
}

std::string PowerCardRecipes::GetHash(std::span<const PowerCardRecipe> recipes) {
    uint32_t hash = 2166136261;  // FNV-1a
    // Order counts, and overrides enter in thousandths: 0.5 as 500. Base values, caps and rarity
    // multipliers are not part of it, so changing only those leaves the hash as it was.
    for (const PowerCardRecipe& recipe : recipes)
        for (size_t i = 0; i < recipe.Effects.size(); ++i)
            for (const int part :
                 {int(recipe.Effects[i]), int(recipe.Currencies[i]), int(recipe.ValueOverrides[i] * 1000)})
                hash = (hash ^ uint32_t(part)) * 16777619;
    return std::to_string(hash);
}

PowerCardLevel PowerCardCatalogBuilder::BuildLevel(const PowerCardRecipe& recipe) {
    PowerCardLevel level{recipe.Level, recipe.Theme, {}};
    for (size_t i = 0; i < recipe.Effects.size(); ++i) {
        const PowerCardEffect effect = recipe.Effects[i];
        const PowerCardRarity rarity = PowerCardRecipes::GetRarity(recipe.Level, recipe.Currencies[i]);
        float value = recipe.ValueOverrides[i] > 0 ? recipe.ValueOverrides[i] : PowerCardRecipes::GetBaseValue(effect);
        // A yes/no effect must stay at 1; on an Epic card the multiplier would make it 2, which
        // the validator refuses.
        if (!PowerCardEffects::IsBinary(effect)) value *= PowerCardRecipes::GetRarityMultiplier(rarity);
        level.cards.push_back(
            {PowerCardRecipes::GetCardId(recipe.Level, effect), effect, value, rarity, recipe.Currencies[i]});
    }
    return level;
}

PowerCardCatalogData PowerCardCatalogBuilder::Build(std::span<const PowerCardRecipe> recipes) {
    PowerCardCatalogData catalog;
    for (const PowerCardRecipe& recipe : recipes) catalog.levels.push_back(BuildLevel(recipe));
    // Every effect gets an entry, as the validator demands.
    for (int effect = 0; effect < PowerCardEffects::Count; ++effect)
        catalog.caps.push_back({PowerCardEffect(effect), PowerCardRecipes::GetCap(PowerCardEffect(effect))});
    return catalog;
}

}  // namespace flumeway
