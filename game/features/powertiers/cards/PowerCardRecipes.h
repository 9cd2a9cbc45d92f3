// The rules from which the game's own catalogue is made. Ids are stored with the player: a change that gives a level
// other effects takes learned cards away.
#pragma once

#include "game/features/powertiers/cards/PowerCardCatalogData.h"

#include <span>

namespace flumeway {

// What is chosen for a level, before rarity and value are worked out. The same index in the three
// arrays means the same card; the first one costs coins.
struct PowerCardRecipe {
    int Level = 0;
    PowerCardTheme Theme{};
    std::array<PowerCardEffect, 2> Effects{};
    std::array<PowerCardCurrency, 2> Currencies{};
    std::array<float, 2> ValueOverrides{};  // 0: the effect's base value
};

struct PowerCardRecipes {
    static constexpr int GeneratorVersion = 5;
    static constexpr int MidBandFirstLevel = 31;
    static constexpr int LateBandFirstLevel = 61;
    static constexpr float RareMultiplier = 1.5f;
    static constexpr float EpicMultiplier = 2;
    static constexpr float LegendaryMultiplier = 2.5f;
    // Both tier levels steer GetTheme, so moving one changes the themes of later levels, and with
    // them the card ids.
    static constexpr int SpeedTierLevel = 10;
    static constexpr int FlyingTierLevel = 30;
    static constexpr int HeadStartLevel = 3;
    // Replaces the base value only, so rarity would still multiply it. The first card of level 3
    // is Common, which leaves 0.5.
    static constexpr float HalfTierStartCharge = 0.5f;
    // Needs a Tier2 level whose second card does not cost coins, or a reused card could take the
    // slot. Level 38 is one: (38 - 30) % 4 is 0, and its second currency is Rv.
    static constexpr int Tier2BumpLevel = 38;

    static std::vector<PowerCardRecipe> BuildLevels();
    static std::string GetHash(std::span<const PowerCardRecipe> recipes);
    static PowerCardTheme GetTheme(int level);
    static PowerCardCurrency GetSecondCurrency(int level);
    static PowerCardRarity GetRarity(int level, PowerCardCurrency currency);
    static float GetBaseValue(PowerCardEffect effect);
    static float GetCap(PowerCardEffect effect);
    static float GetRarityMultiplier(PowerCardRarity rarity);
    static std::string GetCardId(int level, PowerCardEffect effect);  // "L03_StartCharge"
    static int GetFirstLevel(PowerCardTheme theme);
    static bool IsTierUnlockLevel(int level) { return level == SpeedTierLevel || level == FlyingTierLevel; }
};

struct PowerCardCatalogBuilder {
    static PowerCardCatalogData Build(std::span<const PowerCardRecipe> recipes);
    static PowerCardLevel BuildLevel(const PowerCardRecipe& recipe);
};

}  // namespace flumeway
