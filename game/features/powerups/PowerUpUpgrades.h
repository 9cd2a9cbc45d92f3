// Buying levels: the player pays, chance picks the type. And giving them all up again.
#pragma once

#include "engine/core/Event.h"
#include "game/features/powerups/PowerUpLevels.h"
#include "game/foundation/CurrencyType.h"

namespace flumeway {

class PowerUpUpgrades {
public:
    using Types = PowerUpLevels::Types;
    static constexpr std::string_view PurchaseCountKey = "PowerUpPurchaseCount";

    explicit PowerUpUpgrades(const PowerUpLevels& levels) : levels(levels) {}

    engine::Event<PowerUpType> PowerUpV2Upgrade;  // it gained a level, or was unlocked
    engine::Event<> PowerUpsV2RandomSelectionStart;
    engine::Event<> AllPowerUpsV2Reset;

    // The price, which rises with each purchase.
    static CurrencyType UpgradeCurrency();  // coins, gems or a video
    static int GetPowerUpV2UpgradeCostCoins();
    static int GetPowerUpV2UpgradeCostGems();
    static int UpgradeCost();  // in that currency
    static bool HasEnoughCurrencyToBuyUpgrade();
    bool CanBuyUpgrade() const { return !AreAllPowerUpsV2MaxedOut() && HasEnoughCurrencyToBuyUpgrade(); }

    // A purchase.
    static bool TryPayForUpgrade();  // UpgradeRandomPowerUpLevel must follow in the same call
    static int OweUpgradeXp();       // its entry among the owed rewards; 0 where upgrades give none
    PowerUpType UpgradeRandomPowerUpLevel(PowerUpType excluded);  // None where all are at their maximum
    void UpgradePowerUpV2(PowerUpType type);
    void GetLockedAndUnlockedUpgradablePowerUps(Types& locked, Types& unlocked) const;
    bool AreAllPowerUpsV2MaxedOut() const;
    std::string GetUpgradablePowerUpV2(int wantedUpgrades,
                                       bool isGenericParameter) const;  // for a mission; empty where none fits

    // All at once.
    void CountEarlierPurchases();  // levels that were bought before purchases were counted raise the price all the same
    void ResetAllPowerUpsV2ForFreeContent();
    void ResetAllPowerUpsV2();
    void MaxOutAllPowerUpsV2();

private:
    bool AreFirstSecondAndThirdRiggedPowerUpsUpgradable() const;
    PowerUpType GetRiggedRandomPowerUpType(const Types& types, PowerUpType excluded) const;

    const PowerUpLevels& levels;
    PowerUpType previousRandomPowerUpType = PowerUpType::None;
};

}  // namespace flumeway
