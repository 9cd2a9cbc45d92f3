/*
 * Reads and raises the shark's upgrade levels in the record and says what the next step costs.
 * Reads and writes both go through StoredLevel and are held between 0 and MaxLevel.
 */
#include "game/features/powertiers/progress/SharkUpgradeProgress.h"

#include <algorithm>

namespace flumeway {

// Can hand out a changeable level from a const method because Data is a reference to a record held
// elsewhere.
int& SharkUpgradeProgress::StoredLevel(SharkUpgradeType type) const {
    return type == SharkUpgradeType::Speed      ? Data.SharkSpeedLevel
           : type == SharkUpgradeType::Duration ? Data.SharkDurationLevel
                                                : Data.SharkChargeLevel;
}

int SharkUpgradeProgress::GetLevel(SharkUpgradeType type) const {
    // Reading leaves the record as it is: a stored 7 under a MaxLevel of 5 counts as 5, and counts
    // as 7 again if the maximum rises.
    return std::clamp(StoredLevel(type), 0, Settings.MaxLevel);
}
void SharkUpgradeProgress::SetLevel(SharkUpgradeType type, int level) {
    StoredLevel(type) = std::clamp(level, 0, Settings.MaxLevel);
}

int SharkUpgradeProgress::TotalUpgrades() const {
    return GetLevel(SharkUpgradeType::Speed) + GetLevel(SharkUpgradeType::Duration) +
           GetLevel(SharkUpgradeType::Charge);
}

SharkUpgradePrice SharkUpgradeProgress::GetPrice(SharkUpgradeType type, int coins, bool isRvWhenShort) const {
    if (IsMaxLevel(type)) return {SharkUpgradePriceKind::Max, 0};
    const int price = Settings.GetPrice(GetLevel(type));
    // At a price of 100, 99 coins turn the offer into one video and 100 do not.
    if (isRvWhenShort && coins < price) return {SharkUpgradePriceKind::Rv, 1};
    return {SharkUpgradePriceKind::Coins, price};
}

bool SharkUpgradeProgress::CanBuyWithCoins(SharkUpgradeType type, int coins) const {
    return !IsMaxLevel(type) && coins >= Settings.GetPrice(GetLevel(type));
}

bool SharkUpgradeProgress::TryBuyWithCoins(SharkUpgradeType type, int coins, int& price) {
    // Set before the level rises, so the caller gets the price of the step bought, not of the
    // next; it is also set when the purchase fails.
    price = Settings.GetPrice(GetLevel(type));
    if (!CanBuyWithCoins(type, coins)) return false;
    SetLevel(type, GetLevel(type) + 1);
    return true;
}

bool SharkUpgradeProgress::TryBuyWithRv(SharkUpgradeType type) {
    if (IsMaxLevel(type)) return false;
    SetLevel(type, GetLevel(type) + 1);
    return true;
}

}  // namespace flumeway
