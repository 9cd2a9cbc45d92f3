// Sells the shark's upgrades: for coins, or for a video to a player who is short of them.
#pragma once

#include "game/features/powertiers/progress/SharkUpgradeProgress.h"

#include <functional>

namespace flumeway {

class PowerTiersRuntime;

class SharkUpgradeShop {
public:
    static constexpr std::string_view RvPlacement = "shark_upgrade_rv";
    static constexpr std::string_view CoinsPayMethod = "coins";
    static constexpr std::string_view RvPayMethod = "rv";

    explicit SharkUpgradeShop(PowerTiersRuntime& runtime) : _runtime(runtime) {}

    static int Coins();
    static bool IsAdAvailable();
    static bool IsRvWhenShort();

    SharkUpgradeProgress Progress() const;
    SharkUpgradePrice GetPrice(SharkUpgradeType type) const {
        return Progress().GetPrice(type, Coins(), IsRvWhenShort());
    }
    int GetLevel(SharkUpgradeType type) const { return Progress().GetLevel(type); }
    bool ShowBadge() const;  // coins can buy one

    bool TryBuyWithCoins(SharkUpgradeType type);
    bool TryWatchRv(SharkUpgradeType type, std::function<void(bool isBought)> done);  // false: no video began

private:
    void OnBought(SharkUpgradeType type, std::string_view payMethod);

    PowerTiersRuntime& _runtime;
};

}  // namespace flumeway
