/*
 * Builds the default price tables and looks prices up. A lookup takes the given table's entry, or
 * the default at the same level where the table is too short, and never returns less than 0.
 */
#include "game/foundation/records/PowerLevelPricing.h"

#include <algorithm>

namespace flumeway {

std::vector<int> PowerLevelPricing::BuildDefaultCoinPrices() {
    std::vector<int> prices(LevelCount);
    // Level 1 costs 700, level 2 800, and level 98, the last, 10400.
    for (int level = 1; level < LevelCount; ++level)
        prices[size_t(level)] = BaseCoinPrice + AddedCoinPrice * (level - 1);
    return prices;
}

std::vector<int> PowerLevelPricing::BuildDefaultRvCounts() {
    std::vector<int> counts(LevelCount, 1);
    counts[0] = 0;
    // Entries 1 to 29 stay at 1, and 30 to 98 become 2.
    std::fill(counts.begin() + 30, counts.end(), 2);
    return counts;
}

std::vector<int> PowerLevelPricing::BuildDefaultGemPrices() {
    std::vector<int> prices(LevelCount);
    for (int level = 1, step = 0; level < LevelCount; ++level) {
        // Moves on at the bound itself: levels 1 and 2 cost 10, level 3 already 15, and 35 to 98
        // cost 60.
        if (level >= StepLastLevels[step]) ++step;
        prices[size_t(level)] = GemPriceSteps[step];
    }
    return prices;
}

int PowerLevelPricing::GetEntry(std::span<const int> table, int level, std::vector<int> (*buildDefault)()) {
    if (level < 0 || level >= LevelCount) return 0;
    return std::max(size_t(level) < table.size() ? table[size_t(level)] : buildDefault()[size_t(level)], 0);
}

int PowerLevelPricing::GetCoinPrice(std::span<const int> table, int level) {
    return GetEntry(table, level, BuildDefaultCoinPrices);
}
int PowerLevelPricing::GetGemPrice(std::span<const int> table, int level) {
    return GetEntry(table, level, BuildDefaultGemPrices);
}
int PowerLevelPricing::GetRvCount(std::span<const int> table, int level) {
    // The cap holds for given tables too: an entry of 5 counts as 3.
    return std::min(GetEntry(table, level, BuildDefaultRvCounts), MaxRvCount);
}

}  // namespace flumeway
