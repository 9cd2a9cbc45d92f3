/*
 * Lists the fields of the two power records and fills the price tables of PowerTiersRemoteConfig.
 * Its constructor takes all three from PowerLevelPricing, so a fresh record holds 99 entries in
 * each, with the free first step at index 0. Values read later may replace a table by a shorter
 * one, and the lookups in PowerLevelPricing then go on with the same defaults.
 */
#include "game/foundation/records/PowerRecords.h"

#include "game/foundation/records/PowerLevelPricing.h"

namespace flumeway {

// The eight configuration texts are listed as plain strings, so reading this record does not check
// what is inside them. A member added to the struct has to be added to this list too.
FIELDS(PowerUpsRemoteConfiguration, FreezeConfigurationJson, GiantConfigurationJson, RubberDuckConfigurationJson,
       ShockConfigurationJson, MagnetConfigurationJson, GhostConfigurationJson, WaveConfigurationJson,
       SharkConfigurationJson, GemsBasePrice, GemsAddedPrice, CoinsBasePrice, CoinsAddedPrice, BuyWithCoins, BuyWithRV,
       SwitchToRVWhenNotEnoughCurrency, RiggedUpgradeOrderInPowerUpType, ChanceToUpgradeUnlockedPowerUpInPercentage,
       SpawnStaticPowerUps, FirstAppearance, UiFirstTimeAppearance, GaugeActivationEnabled, GaugePointsToFill,
       GaugePointsLongFly, GaugePointsPerfectLanding, GaugePointsBotKill, GaugeInitiallyUnlockedPowerUpTypes,
       GaugeFtuePowerUpSequence, GaugeSharkAirFlightDistance, GaugeSharkAirFlightSpeed)
FIELDS(PowerTiersRemoteConfig, IsEnabled, SharkAutoActivate, SpeedTierFromLevel, FlyingTierFromLevel, Tier1SpeedBonus,
       Tier2SpeedBonus, Tier2FlySpeedBonus, SharkBaseDuration, SharkMaxExtension, BaseChargePerSecond,
       FirstPlaceChargeMultiplier, CoinCharge, SpeedPadCharge, KnockOutCharge, PerfectStartCharge, PerfectLandingCharge,
       LongFlightCharge, FtueFillAtSeconds, FtueFillSeconds, BotsIgnoreTierSpeed, BotSharkMinRaces, BotSharkMaxRaces,
       BotSharkDuration, BotSharkSpeedMultiplier, CoinPrices, RvCounts, GemPrices, PowersTabFtueEnabled,
       PowersTabFtueFromCup, CardCatalogJson, SharkUpgradesEnabled, SharkUpgradeMaxLevel, SharkUpgradePrices,
       SharkDurationPerLevel, SharkSpeedPerLevel, SharkChargePerLevel, SharkModeIntroSeconds, SharkTutorialSeconds,
       SharkLevelMax, SharkUpgradesPerSharkLevel, SharkFormLevels)

PowerTiersRemoteConfig::PowerTiersRemoteConfig()
    : CoinPrices(PowerLevelPricing::BuildDefaultCoinPrices()),
      RvCounts(PowerLevelPricing::BuildDefaultRvCounts()),
      GemPrices(PowerLevelPricing::BuildDefaultGemPrices()) {}

}  // namespace flumeway
