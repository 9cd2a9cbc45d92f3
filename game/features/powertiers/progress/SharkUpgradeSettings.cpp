/*
 * Turns the remote config into settings that the shark's upgrades can count with, and derives
 * level, progress and form from the number of upgrades. The limits set in both From methods are
 * what the later divisions and lookups rely on.
 */
#include "game/features/powertiers/progress/SharkUpgradeSettings.h"

#include "engine/core/Maths.h"
#include "game/foundation/records/PowerRecords.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

SharkUpgradeSettings SharkUpgradeSettings::From(const PowerTiersRemoteConfig& config) {
    return {.MaxLevel = Max(config.SharkUpgradeMaxLevel, 0),
            .Prices = config.SharkUpgradePrices.empty() ? BuildDefaultPrices() : config.SharkUpgradePrices,
            .DurationPerLevel = Max(config.SharkDurationPerLevel, 0),
            .SpeedPerLevel = Max(config.SharkSpeedPerLevel, 0),
            .ChargePerLevel = Max(config.SharkChargePerLevel, 0)};
}

std::vector<int> SharkUpgradeSettings::BuildDefaultPrices() { return PowerTiersRemoteConfig().SharkUpgradePrices; }

int SharkUpgradeSettings::GetPrice(int level) const {
    // With prices 100, 200, 300, level 1 costs 200 and level 7 costs 300; a negative entry counts
    // as free.
    return Max(Prices[size_t(Clamp(level, 0, int(Prices.size()) - 1))], 0);
}

SharkLevelSettings SharkLevelSettings::From(const PowerTiersRemoteConfig& config) {
    // At least 1 each, as UpgradesPerLevel is a divisor.
    return {Max(config.SharkLevelMax, 1), Max(config.SharkUpgradesPerSharkLevel, 1), config.SharkFormLevels};
}

std::vector<int> SharkLevelSettings::BuildDefaultFormLevels() { return PowerTiersRemoteConfig().SharkFormLevels; }

// With 3 upgrades per level, 0 to 2 give level 1 and 3 give level 2.
int SharkLevelSettings::GetLevel(int upgrades) const { return Min(MaxLevel, Max(upgrades, 0) / UpgradesPerLevel + 1); }

float SharkLevelSettings::GetLevelProgress(int upgrades) const {
    // Full at the top level; before it, 4 upgrades at 3 per level give 1/3.
    return GetLevel(upgrades) >= MaxLevel ? 1 : float(Max(upgrades, 0) % UpgradesPerLevel) / float(UpgradesPerLevel);
}

SharkForm SharkLevelSettings::GetForm(int sharkLevel) const {
    // Counts the thresholds reached, in whatever order they are listed, and skips those of 0 or
    // less. With 3 and 6, level 4 has reached one: Speed.
    const auto reached = std::ranges::count_if(FormLevels, [=](int level) { return level > 0 && level <= sharkLevel; });
    return SharkForm(Min(int(reached), FormCount - 1));
}

int SharkLevelSettings::GetNextFormLevel(int sharkLevel) const {
    // Thresholds beyond the last form lead nowhere and are not reported.
    if (GetForm(sharkLevel) == SharkForm::Mega) return 0;
    int next = 0;
    for (const int level : FormLevels)
        if (level > sharkLevel && (next == 0 || level < next)) next = level;
    return next;
}

}  // namespace flumeway
