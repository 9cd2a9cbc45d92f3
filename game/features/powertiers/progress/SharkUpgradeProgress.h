// The shark's three upgrades in a player's record, which it looks at and changes. Paying and saving are the shop's.
#pragma once

#include "game/features/powertiers/progress/PowerLevelStore.h"
#include "game/features/powertiers/progress/SharkUpgradeSettings.h"

namespace flumeway {

// Together these types join the player's record with the upgrade settings: they turn stored levels
// into bonuses, prices and purchases. A price is a kind with an amount, and Max comes with 0 as
// there is nothing left to buy.
enum class SharkUpgradePriceKind { Coins = 0, Rv = 1, Max = 2 };

struct SharkUpgradePrice {
    SharkUpgradePriceKind Kind = SharkUpgradePriceKind::Coins;
    int Amount = 0;  // coins, or videos
};

struct SharkUpgradeProgress {
    // Refers to the record, so a purchase through a copy of this struct changes the same record,
    // which must outlive it.
    PowerLevelSaveData& Data;
    SharkUpgradeSettings Settings;

    int GetLevel(SharkUpgradeType type) const;
    void SetLevel(SharkUpgradeType type, int level);
    bool IsMaxLevel(SharkUpgradeType type) const { return GetLevel(type) >= Settings.MaxLevel; }
    float DurationBonus() const { return Settings.DurationPerLevel * float(GetLevel(SharkUpgradeType::Duration)); }
    float SpeedBonus() const { return Settings.SpeedPerLevel * float(GetLevel(SharkUpgradeType::Speed)); }
    float ChargeBonus() const { return Settings.ChargePerLevel * float(GetLevel(SharkUpgradeType::Charge)); }
    int TotalUpgrades() const;
    // Not below 0, as GetLevel caps each upgrade: with a MaxLevel of 5 and levels 5, 2 and 0 it is
    // 15 - 7 = 8.
    int UpgradesLeft() const { return 3 * Settings.MaxLevel - TotalUpgrades(); }

    SharkUpgradePrice GetPrice(SharkUpgradeType type, int coins, bool isRvWhenShort) const;
    bool CanBuyWithCoins(SharkUpgradeType type, int coins) const;
    bool TryBuyWithCoins(SharkUpgradeType type, int coins, int& price);
    bool TryBuyWithRv(SharkUpgradeType type);

private:
    int& StoredLevel(SharkUpgradeType type) const;
};

}  // namespace flumeway
