#include "game/features/powerups/upgrades/PowerUpLadder.h"

#include "engine/data/Preferences.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/meta/shop/economy/CurrencyManager.h"

namespace flumeway {

using namespace engine;

FIELDS(ElementLevelValues, price, upgradeAmount)
FIELDS(PowerUpData, PowerUpLevels)

int PowerUpLadder::GetCurrentLevel() const {
    return Max(Preferences::GetInt(PowerUpsManager::GetPlayerPrefPowerUpKey(type)), 0);
}

bool PowerUpLadder::IsLocked() const {
    return !IsFirstUpgradeFree() && !Preferences::Has(PowerUpsManager::GetPlayerPrefPowerUpKey(type));
}

bool PowerUpLadder::HasEnoughCoinsToBuyNextUpgrade() const {
    return !IsMaxedOut() && CurrencyManager::Instance()->IsEnoughBalance(CurrencyType::Coins, Next().price);
}

float PowerUpLadder::GetCurrentPowerUpValue() const {
    float total = 0;
    for (int level = 0; level <= Min(GetCurrentLevel(), GetMaxLevel()); ++level)
        total += levels[size_t(level)].upgradeAmount;
    return total;
}

bool PowerUpLadder::TryPay() const {
    if (!HasEnoughCoinsToBuyNextUpgrade()) return false;
    CurrencyManager::Instance()->RemoveBalance(CurrencyType::Coins, Next().price,
                                               TransactionPlacement::powerup_upgrade);
    return true;
}

int PowerUpLadder::Climb() const {
    const int level = NextLevel();
    Preferences::SetInt(PowerUpsManager::GetPlayerPrefPowerUpKey(type), level);
    PlayerPrefsFlush::FlushNow();
    return level;
}

}  // namespace flumeway
