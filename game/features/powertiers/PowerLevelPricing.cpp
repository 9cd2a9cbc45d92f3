/*
 * Builds the default price tables by power level, with entry 0 at zero in all three.
 */
#include "game/features/powertiers/PowerLevelPricing.h"

namespace flumeway {

std::vector<int> PowerLevelPricing::BuildDefaultCoinPrices() {
    std::vector<int> prices(LevelCount);
    for (int level = 1; level < LevelCount; ++level)
        prices[size_t(level)] = BaseCoinPrice + AddedCoinPrice * (level - 1);
    return prices;
}

std::vector<int> PowerLevelPricing::BuildDefaultRvCounts() {
    std::vector<int> counts(LevelCount, 1);
    counts[0] = 0;
    // Levels 1 to 29 keep a count of 1. LevelCount must be at least 30, or this range would start
    // past the end.
    std::fill(counts.begin() + 30, counts.end(), 2);
    return counts;
}

std::vector<int> PowerLevelPricing::BuildDefaultGemPrices() {
    std::vector<int> prices(LevelCount);
    for (int level = 1, step = 0; level < LevelCount; ++level) {
        if (level >= StepLastLevels[step]) ++step;
        prices[size_t(level)] = GemPriceSteps[step];
    }
    return prices;
}

}  // namespace flumeway
