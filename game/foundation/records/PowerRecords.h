// Power-ups, and the power gauge with its tiers and the shark.
#pragma once

#include "game/foundation/Feature.h"

namespace flumeway {

// Has no IsEnabled member of its own, unlike PowerTiersRemoteConfig; its switches are for single
// parts, such as GaugeActivationEnabled.
struct PowerUpsRemoteConfiguration : FeatureRecord<PowerUpsRemoteConfiguration> {
    // Each over the data asset of its power-up.
    std::string FreezeConfigurationJson, GiantConfigurationJson, RubberDuckConfigurationJson, ShockConfigurationJson,
        MagnetConfigurationJson, GhostConfigurationJson, WaveConfigurationJson, SharkConfigurationJson;
    int GemsBasePrice = 10;
    int GemsAddedPrice = 5;
    int CoinsBasePrice = 500;
    int CoinsAddedPrice = 100;
    bool BuyWithCoins = true;
    bool BuyWithRV = false;
    bool SwitchToRVWhenNotEnoughCurrency = true;
    std::vector<int> RiggedUpgradeOrderInPowerUpType{8, 4, 5};  // shark, giant, ghost
    // Counted out of a hundred, whereas the charges of the gauge further down are shares of 1.
    float ChanceToUpgradeUnlockedPowerUpInPercentage = 50;
    bool SpawnStaticPowerUps = false;
    int FirstAppearance = 2;
    int UiFirstTimeAppearance = 4;
    bool GaugeActivationEnabled = false;
    // With the defaults below, where each feat gives 1 point, three feats of whatever kind make up
    // the 3 points.
    int GaugePointsToFill = 3;
    int GaugePointsLongFly = 1;
    int GaugePointsPerfectLanding = 1;
    int GaugePointsBotKill = 1;
    std::vector<int> GaugeInitiallyUnlockedPowerUpTypes{8, 3};  // shark, shock
    // Same numbers as above, so the sequence is shark, shock, shark.
    std::vector<int> GaugeFtuePowerUpSequence{8, 3, 8};
    float GaugeSharkAirFlightDistance = 40;
    float GaugeSharkAirFlightSpeed = 60;

    // The field is called FirstAppearance here, so this override is what passes it on as the
    // record's first appearance.
    int GetFirstTimeAppearanceValue() const override { return FirstAppearance; }
    // Asks for the level alone, while the missions and leagues records also want IsEnabled. By
    // default it turns true at level 4, two after FirstAppearance.
    bool IsUiEnabled(int level) const { return level >= UiFirstTimeAppearance; }
    static const engine::FieldTable& Fields();
};

struct PowerTiersRemoteConfig : FeatureRecord<PowerTiersRemoteConfig> {
    // Defined in the .cpp, which keeps PowerLevelPricing out of this header; it fills CoinPrices,
    // RvCounts and GemPrices.
    PowerTiersRemoteConfig();

    bool IsEnabled = false;
    bool SharkAutoActivate = false;
    int SpeedTierFromLevel = 10;
    int FlyingTierFromLevel = 30;
    float Tier1SpeedBonus = 1;
    float Tier2SpeedBonus = 1;
    float Tier2FlySpeedBonus = 0.05f;
    float SharkBaseDuration = 2.5f;  // seconds
    float SharkMaxExtension = 3;
    // Charges are shares of the whole gauge.
    float BaseChargePerSecond = 0.06666667f;
    // At about 1/15 a second the gauge takes 15 seconds to fill by time alone; at half that rate
    // it takes 30.
    float FirstPlaceChargeMultiplier = 0.5f;
    // Sixteen coins make 0.96 of the gauge, so it takes a seventeenth to fill it by coins alone.
    float CoinCharge = 0.06f;
    float SpeedPadCharge = 0.15f;
    // Three of these make 0.9, so a full gauge needs a fourth or some other charge.
    float KnockOutCharge = 0.3f;
    float PerfectStartCharge = 0.3f;
    float PerfectLandingCharge = 0.3f;
    float LongFlightCharge = 0.3f;
    float FtueFillAtSeconds = 8;
    float FtueFillSeconds = 2;
    bool BotsIgnoreTierSpeed = true;
    int BotSharkMinRaces = 2;
    int BotSharkMaxRaces = 3;
    float BotSharkDuration = 4;
    float BotSharkSpeedMultiplier = 1.2f;
    // Emptying this table does not make the steps free: PowerLevelPricing then answers with its
    // default prices.
    std::vector<int> CoinPrices;  // of the step from level n to n + 1, at n
    std::vector<int> RvCounts;
    std::vector<int> GemPrices;
    bool PowersTabFtueEnabled = true;
    int PowersTabFtueFromCup = 2;
    std::string CardCatalogJson;
    bool SharkUpgradesEnabled = false;
    int SharkUpgradeMaxLevel = 20;
    // Twenty prices for the twenty levels of SharkUpgradeMaxLevel; change the two together.
    std::vector<int> SharkUpgradePrices{65,   90,   120,  165,  220,  300,  405,  550,  740,  1000,
                                        1135, 1180, 1245, 1330, 1445, 1600, 1810, 2095, 2480, 3000};
    // Over twenty levels this adds up to 3 seconds, more than the whole SharkBaseDuration of 2.5.
    float SharkDurationPerLevel = 0.15f;
    float SharkSpeedPerLevel = 0.01f;
    float SharkChargePerLevel = 0.025f;
    float SharkModeIntroSeconds = 1;
    float SharkTutorialSeconds = 2.5f;
    int SharkLevelMax = 20;
    int SharkUpgradesPerSharkLevel = 3;
    // Two bounds in rising order, both within SharkLevelMax.
    std::vector<int> SharkFormLevels{5, 15};
    static const engine::FieldTable& Fields();
};

}  // namespace flumeway
