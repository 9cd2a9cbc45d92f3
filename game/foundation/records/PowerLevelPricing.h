// What the steps from one power level to the next cost, in each of the ways to pay.
#pragma once

#include <span>
#include <vector>

namespace flumeway {

struct PowerLevelPricing {
    static constexpr int LevelCount = 99;
    static constexpr int BaseCoinPrice = 700;
    static constexpr int AddedCoinPrice = 100;
    static constexpr int MaxRvCount = 3;
    static constexpr int StepLastLevels[] = {3, 6, 10, 20, 35, 99};  // the gem price changes after each
    static constexpr int GemPriceSteps[] = {10, 15, 20, 30, 40, 60};

    // The price of the step from level n to n + 1 stands at n; the first step is free.
    static std::vector<int> BuildDefaultCoinPrices();
    static std::vector<int> BuildDefaultRvCounts();
    static std::vector<int> BuildDefaultGemPrices();

    // Where a table is too short, the default one goes on.
    static int GetCoinPrice(std::span<const int> table, int level);
    static int GetGemPrice(std::span<const int> table, int level);
    static int GetRvCount(std::span<const int> table, int level);

private:
    static int GetEntry(std::span<const int> table, int level, std::vector<int> (*buildDefault)());
};

}  // namespace flumeway
