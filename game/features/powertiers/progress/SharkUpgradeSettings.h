// The steps of the shark's upgrades, and the shark levels at which its next form begins.
#pragma once

#include "engine/data/Fields.h"

namespace flumeway {

struct PowerTiersRemoteConfig;

enum class SharkUpgradeType { Speed = 0, Duration = 1, Charge = 2 };
ENUM_NAMES(SharkUpgradeType, Speed, Duration, Charge)

enum class SharkForm { Starter = 0, Speed = 1, Mega = 2 };
ENUM_NAMES(SharkForm, Starter, Speed, Mega)

struct SharkUpgradeSettings {
    int MaxLevel = 0;            // of each upgrade
    std::vector<int> Prices;     // coins for the step from level n to n + 1, at n; the last one goes on
    float DurationPerLevel = 0;  // seconds
    float SpeedPerLevel = 0;     // added to the shark's factor
    float ChargePerLevel = 0;    // share added to every gain of the gauge

    static SharkUpgradeSettings From(const PowerTiersRemoteConfig& config);  // brought into range
    static std::vector<int> BuildDefaultPrices();
    int GetPrice(int level) const;
};

// The three upgrades together give the shark its level, and the level its form.
struct SharkLevelSettings {
    static constexpr int FormCount = 3;

    int MaxLevel = 1;
    int UpgradesPerLevel = 1;
    std::vector<int> FormLevels;

    static SharkLevelSettings From(const PowerTiersRemoteConfig& config);
    static std::vector<int> BuildDefaultFormLevels();
    int GetLevel(int upgrades) const;            // from 1
    float GetLevelProgress(int upgrades) const;  // towards the next, 0 to 1
    SharkForm GetForm(int sharkLevel) const;
    int GetNextFormLevel(int sharkLevel) const;  // 0: none follows
};

}  // namespace flumeway
