/*
 * Prices an upgrade, takes the payment, chooses the type and stores its new level. These are
 * separate steps: UpgradePowerUpV2 charges nothing, so the caller settles the payment first. The
 * stored purchase count ties them together, as it raises the price and also gives the place in the
 * rigged order of the first three purchases. A purchase ends in UpgradePowerUpV2, which saves
 * before it tells listeners, analytics and missions; the resets and MaxOutAllPowerUpsV2 write the
 * levels directly.
 */
#include "game/features/powerups/PowerUpUpgrades.h"

#include "engine/core/Random.h"
#include "engine/data/Preferences.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powerups/PowerUpFeature.h"
#include "game/features/powerups/upgrades/PowerUpsUIV2Screen.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/missions/leagues/LeaguesManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr auto Config = &PowerUpFeature::Config;

}  // namespace

CurrencyType PowerUpUpgrades::UpgradeCurrency() {
    // Videos go before coins, and gems are what remains when neither switch is on.
    return Config().BuyWithRV ? CurrencyType::RV : Config().BuyWithCoins ? CurrencyType::Coins : CurrencyType::Gems;
}

int PowerUpUpgrades::GetPowerUpV2UpgradeCostCoins() {
    // The count covers purchases of all types together: a base of 100 and a step of 50 make 250
    // after three, whichever types they went to.
    return Config().CoinsBasePrice + Config().CoinsAddedPrice * Preferences::GetInt(PurchaseCountKey);
}
int PowerUpUpgrades::GetPowerUpV2UpgradeCostGems() {
    return Config().GemsBasePrice + Config().GemsAddedPrice * Preferences::GetInt(PurchaseCountKey);
}
int PowerUpUpgrades::UpgradeCost() {
    return Config().BuyWithCoins ? GetPowerUpV2UpgradeCostCoins() : GetPowerUpV2UpgradeCostGems();
}

bool PowerUpUpgrades::HasEnoughCurrencyToBuyUpgrade() {
    return Config().BuyWithRV || CurrencyManager::Instance()->IsEnoughBalance(UpgradeCurrency(), UpgradeCost());
}

bool PowerUpUpgrades::TryPayForUpgrade() {
    // With videos there is no balance to charge, so false does not have to mean that the player is
    // short of currency.
    if (Config().BuyWithRV || !HasEnoughCurrencyToBuyUpgrade()) return false;
    CurrencyManager::Instance()->RemoveBalance(UpgradeCurrency(), UpgradeCost(),
                                               TransactionPlacement::powerup_v2_upgrade);
    return true;
}

int PowerUpUpgrades::OweUpgradeXp() {
    // 0 means that no XP is owed, and nothing is entered in OwedRewards.
    if (!LeaguesManager::IsUiEnabled() || !FeatureManager::Configuration().Leagues.Config().XpOnPowerUp) return 0;
    return OwedRewards::Owe(CurrencyType::XP, LeaguesManager::XpRewards().UpgradePowerup,
                            TransactionPlacement::powerup_upgrade);
}

void PowerUpUpgrades::GetLockedAndUnlockedUpgradablePowerUps(Types& locked, Types& unlocked) const {
    for (const PowerUpSettings& settings : levels.powerUpsV2Configuration->powerUpSettings) {
        const PowerUpType type = settings.type;
        if (IsRealPowerUp(type) && levels.GetPowerUpV2CurrentLevel(type) < levels.GetPowerUpV2MaxLevel(type))
            (levels.IsPowerUpV2Locked(type) ? locked : unlocked).push_back(type);
    }
}

bool PowerUpUpgrades::AreAllPowerUpsV2MaxedOut() const {
    Types upgradable;
    // One list serves as both outputs, since only its emptiness matters here.
    GetLockedAndUnlockedUpgradablePowerUps(upgradable, upgradable);
    return upgradable.empty();
}

bool PowerUpUpgrades::AreFirstSecondAndThirdRiggedPowerUpsUpgradable() const {
    const std::vector<int>& order = Config().RiggedUpgradeOrderInPowerUpType;
    // Exactly three entries are required because the purchase count, 0 to 2, indexes the list. A
    // single type at its top level switches the whole order off.
    return order.size() == 3 && std::ranges::all_of(order, [this](int type) {
               return levels.GetPowerUpV2CurrentLevel(PowerUpType(type)) <
                      levels.GetPowerUpV2MaxLevel(PowerUpType(type));
           });
}

// Neither the excluded type nor the last one, as far as the list allows.
PowerUpType PowerUpUpgrades::GetRiggedRandomPowerUpType(const Types& types, PowerUpType excluded) const {
    // The excluded type is struck out first, so it counts for more than the previous one: from
    // Ghost and Wave, with Ghost excluded and Wave last, Wave is left and comes again. A list of
    // one is kept even if its type is excluded.
    Types wanted = types;
    for (const PowerUpType unwanted : {excluded, previousRandomPowerUpType})
        if (wanted.size() > 1) std::erase(wanted, unwanted);
    return wanted.empty() ? PowerUpType::None : wanted[size_t(Random::Range(0, int(wanted.size())))];
}

PowerUpType PowerUpUpgrades::UpgradeRandomPowerUpLevel(PowerUpType excluded) {
    const int purchases = Preferences::GetInt(PurchaseCountKey);
    PowerUpType type = PowerUpType::None;
    if (purchases >= 0 && purchases < 3 && AreFirstSecondAndThirdRiggedPowerUpsUpgradable()) {
        // This path passes over the excluded type and leaves previousRandomPowerUpType as it was.
        type = PowerUpType(Config().RiggedUpgradeOrderInPowerUpType[size_t(purchases)]);
    } else {
        Types locked, unlocked;
        GetLockedAndUnlockedUpgradablePowerUps(locked, unlocked);
        // With nothing locked there is no draw, and with nothing unlocked to improve the choice
        // falls on the locked ones. Otherwise, at a chance of 30, a random value of 0.25 improves
        // and 0.45 unlocks.
        const bool improves =
            locked.empty() ||
            (!unlocked.empty() && Random::Value() * 100 < Config().ChanceToUpgradeUnlockedPowerUpInPercentage);
        type = previousRandomPowerUpType = GetRiggedRandomPowerUpType(improves ? unlocked : locked, excluded);
    }
    // None arrives here when both lists are empty; nothing is stored or counted then.
    if (type == PowerUpType::None) Log::Error("PowerUpManager: Can't increment power-up of type {0}", EnumName(type));
    else UpgradePowerUpV2(type);
    return type;
}

void PowerUpUpgrades::UpgradePowerUpV2(PowerUpType type) {
    const std::string key = PowerUpLevels::GetPlayerPrefPowerUpKey(type);
    const bool isUnlock = !Preferences::Has(key);
    // The first purchase of a type stores level 0, which unlocks it; later ones add 1. So the
    // key's presence has to be read before SetInt creates it.
    const int level = isUnlock ? 0 : levels.GetPowerUpV2CurrentLevel(type) + 1;
    // Leaves before anything is written: at level 4 of 4 the purchase count stays and no event is
    // raised.
    if (level > levels.GetPowerUpV2MaxLevel(type)) return;
    Preferences::SetInt(key, level);
    Preferences::SetInt(PurchaseCountKey, Preferences::GetInt(PurchaseCountKey) + 1);
    PlayerPrefsFlush::FlushNow();
    // Raised after the level is stored, so a listener that asks for the current level gets the new
    // one.
    PowerUpV2Upgrade.Raise(type);
    AnalyticsController::PowerUpUpgradeBought(EnumName(type), level, DataManager::GetRaceSettings().RaceNum + 1);
    levels.ReportMission(isUnlock ? MissionsType::Unlock_Powerup : MissionsType::Upgrade_Powerup, type);
}

void PowerUpUpgrades::ResetAllPowerUpsV2ForFreeContent() {
    for (const PowerUpSettings& settings : levels.powerUpsV2Configuration->powerUpSettings) {
        const PowerUpType type = settings.type;
        if (!IsRealPowerUp(type)) continue;
        const bool stays =
            PowerUpFeature::IsGaugeAbConfigured()
                ? PowerUpLevels::IsPowerUpInitiallyUnlocked(settings)
                : type == PowerUpType::Freeze || type == PowerUpType::Shock || type == PowerUpType::Giant;
        // Types that stay go back to level 0, whatever they had reached; for the others the key
        // must go, because a stored 0 would still mean unlocked.
        if (stays) Preferences::SetInt(PowerUpLevels::GetPlayerPrefPowerUpKey(type), 0);
        else Preferences::Delete(PowerUpLevels::GetPlayerPrefPowerUpKey(type));
    }
    Preferences::SetInt(PurchaseCountKey, 0);
    if (const Ref<PowerUpsUIV2Screen> screen = UIManager::Instance()->GetScreen<PowerUpsUIV2Screen>())
        screen->ResetForFreeContent();
}

void PowerUpUpgrades::ResetAllPowerUpsV2() {
    Preferences::SetInt(PurchaseCountKey, 0);
    for (const PowerUpType type : RealPowerUpTypes) {
        Preferences::Delete(PowerUpLevels::GetPlayerPrefPowerUpKey(type));
        AllPowerUpsV2Reset.Raise();
    }
}

void PowerUpUpgrades::MaxOutAllPowerUpsV2() {
    for (const PowerUpType type : RealPowerUpTypes) {
        // Writing the key also unlocks a locked type. The purchase count is not touched, so the
        // prices stay where they were.
        Preferences::SetInt(PowerUpLevels::GetPlayerPrefPowerUpKey(type), levels.GetPowerUpV2MaxLevel(type));
        PowerUpV2Upgrade.Raise(type);
    }
}

std::string PowerUpUpgrades::GetUpgradablePowerUpV2(int wantedUpgrades, bool isGenericParameter) const {
    if (PowerTiersRuntime::IsPowerLevelEnabled())
        return PowerTiersRuntime::Instance()->LevelsLeft() >= Max(wantedUpgrades, 1)
                   ? levels.GetPowerUpName(PowerUpType::Shark)
                   : "";
    Types types, unlocked;
    GetLockedAndUnlockedUpgradablePowerUps(types, unlocked);
    types.insert(types.end(), unlocked.begin(), unlocked.end());
    // Here wantedUpgrades is held against the number of types, not of levels: 3 wanted with two
    // upgradable types gives an empty name.
    if (int(types.size()) < Max(wantedUpgrades, 1)) {
        Log::Warning("Cannot get random upgradable power-up");
        return "";
    }
    const PowerUpType type = types[size_t(Random::Range(0, int(types.size())))];
    // For a generic parameter the drawn type alone must have room: 3 wanted at level 2 of 4 needs
    // 5, so the name is empty, and no other type is tried.
    return !isGenericParameter ||
                   levels.GetPowerUpV2MaxLevel(type) >= wantedUpgrades + levels.GetPowerUpV2CurrentLevel(type)
               ? levels.GetPowerUpName(type)
               : "";
}

void PowerUpUpgrades::CountEarlierPurchases() {
    constexpr std::string_view AdjustedKey = "PowerUpAdjusted";
    // Runs once per stored profile; a second pass would add the same levels again and raise the
    // prices.
    if (Preferences::GetInt(AdjustedKey) != 0) return;
    int purchases = Preferences::GetInt(PurchaseCountKey);
    // Levels 2, 0 and 3 add 5 purchases, so a mere unlock adds none. Max keeps the -1 of an empty
    // table from lowering the sum.
    for (const PowerUpType type : RealPowerUpTypes) purchases += Max(levels.GetPowerUpV2CurrentLevel(type), 0);
    Preferences::SetInt(PurchaseCountKey, purchases);
    Preferences::SetInt(AdjustedKey, 1);
}

}  // namespace flumeway
