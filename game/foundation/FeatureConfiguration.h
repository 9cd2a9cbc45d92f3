// Every feature's record, in one data asset that the boot fills once a launch and everybody reads live:
//
//     #include "game/foundation/records/TrackRecords.h"
//     const LevelGenerationRemoteConfig& generation = FeatureManager::Configuration().LevelGeneration.Config();
//     if (FeatureManager::Configuration().Missions) ...      // is it on for this player? needs no record's header
#pragma once

#include "engine/data/DataAsset.h"
#include "game/foundation/Feature.h"

namespace flumeway {

struct AdsConfig;
struct AirControlRemoteConfig;
struct BraidedLanesRemoteConfig;
struct BundlesRemoteConfig;
struct CardDealsRemoteConfig;
struct CardRemoteConfiguration;
struct CharacterBehaviorRemoteConfig;
struct ChaseCameraRemoteConfig;
struct ChestRoomRemoteConfig;
struct CorePolishRemoteConfig;
struct CupRemoteConfiguration;
struct CuratedLevelSeedsRemoteConfig;
struct CustomCupLevelsRemoteConfig;
struct DelayedUiElementsConfig;
struct DownhillBraidsRemoteConfig;
struct EarlyRaceEaseRemoteConfig;
struct EliminationRaceRemoteConfiguration;
struct FairRubberbandingRemoteConfig;
struct FlyGlideDiveRemoteConfig;
struct FlyingCollectiblesRemoteConfig;
struct GemReviveRemoteConfiguration;
struct HybridMetaRemoteConfiguration;
struct IAPShopRemoteConfig;
struct IntertwinedLanesRemoteConfig;
struct LeaguesRemoteConfig;
struct LevelGenerationRemoteConfig;
struct LevelMechanicsRemoteConfig;
struct LocalNotificationConfig;
struct MissionsRemoteConfiguration;
struct NewFTUERemoteConfig;
struct NewVFXRemoteConfiguration;
struct NoAdsOfferRemoteConfig;
struct PerformanceRemoteConfig;
struct PlayAgainModeRemoteConfig;
struct PowerTiersRemoteConfig;
struct PowerUpsRemoteConfiguration;
struct ProgressionMapRemoteConfig;
struct QualityTierRemoteConfig;
struct RVMeterRemoteConfig;
struct RenderPipelineRemoteConfig;
struct ReviewPromptRemoteConfig;
struct RewardBubbleConfig;
struct RuntimeBudgetRemoteConfig;
struct SeasonsRemoteConfig;
struct SkinMissionsRemoteConfig;
struct SkylineCupRemoteConfig;
struct SlingshotEventRemoteConfig;
struct SlingshotRemoteConfig;
struct SmartBotsRemoteConfig;
struct SpecialMissionsRemoteConfiguration;
struct SpecialOffer;
struct SpeedCapRemoteConfig;
struct StartBoostRemoteConfiguration;
struct TiredOfAdsPopupRemoteConfig;
struct TransparentClosedTubeRemoteConfig;
struct VerticalDiveRemoteConfig;
struct VirtualJoystickRemoteConfig;
struct WideTubeRemoteConfig;
struct GoogleChromePromotionConfig;
struct GoogleChromePromotionLocalisation;

class FeatureConfiguration : public engine::DataAsset {
    OBJECT_TYPE(FeatureConfiguration, engine::DataAsset)

public:
    FeatureConfiguration();
    ~FeatureConfiguration() override;

    Feature<HybridMetaRemoteConfiguration> HybridMeta;
    Feature<SpecialOffer> specialOffer;
    Feature<RewardBubbleConfig> RewardBubble;
    Feature<LocalNotificationConfig> LocalNotification;
    Feature<MissionsRemoteConfiguration> Missions;
    Feature<SpecialMissionsRemoteConfiguration> SpecialMissions;
    Feature<SkinMissionsRemoteConfig> SkinMissions;
    Feature<GemReviveRemoteConfiguration> GemRevive;
    Feature<LeaguesRemoteConfig> Leagues;
    Feature<EliminationRaceRemoteConfiguration> EliminationRace;
    Feature<FairRubberbandingRemoteConfig> FairRubberbanding;
    Feature<ChestRoomRemoteConfig> Chestroom;
    Feature<CardRemoteConfiguration> Cards;
    Feature<PowerUpsRemoteConfiguration> PowerUps;
    Feature<CupRemoteConfiguration> Cups;
    Feature<IAPShopRemoteConfig> Shop;
    Feature<SmartBotsRemoteConfig> SmartBots;
    Feature<WideTubeRemoteConfig> WideTube;
    Feature<CardDealsRemoteConfig> CardDeals;
    Feature<StartBoostRemoteConfiguration> StartBoost;
    Feature<LevelMechanicsRemoteConfig> LevelMechanics;
    Feature<BundlesRemoteConfig> Bundles;
    Feature<TiredOfAdsPopupRemoteConfig> TiredOfAdsPopup;
    Feature<NoAdsOfferRemoteConfig> NoAdsOffer;
    Feature<DelayedUiElementsConfig> delayedUiElementsConfig;
    Feature<RVMeterRemoteConfig> rvMeterRemoteConfig;
    Feature<PerformanceRemoteConfig> PerformanceConfig;
    Feature<AirControlRemoteConfig> AirControlAbConfig;
    Feature<EarlyRaceEaseRemoteConfig> EarlyRaceEaseConfig;
    Feature<SpeedCapRemoteConfig> SpeedCapAbTest;
    Feature<CorePolishRemoteConfig> CorePolishConfig;
    Feature<FlyingCollectiblesRemoteConfig> FlyingCollectibles;
    Feature<NewVFXRemoteConfiguration> NewVFX;
    Feature<ProgressionMapRemoteConfig> ProgressionMap;
    Feature<FlyGlideDiveRemoteConfig> FlyGlideDiveConfig;
    Feature<NewFTUERemoteConfig> NewFTUEConfig;
    Feature<SlingshotRemoteConfig> SlingshotConfig;
    Feature<SlingshotEventRemoteConfig> SlingshotEventConfig;
    Feature<VirtualJoystickRemoteConfig> VirtualJoystick;
    Feature<CuratedLevelSeedsRemoteConfig> CuratedLevelSeeds;
    Feature<CustomCupLevelsRemoteConfig> CustomCupLevels;
    Feature<VerticalDiveRemoteConfig> VerticalDiveConfig;
    Feature<LevelGenerationRemoteConfig> LevelGeneration;
    Feature<TransparentClosedTubeRemoteConfig> TransparentClosedTube;
    Feature<BraidedLanesRemoteConfig> BraidedLanes;
    Feature<DownhillBraidsRemoteConfig> DownhillBraids;
    Feature<IntertwinedLanesRemoteConfig> IntertwinedLanes;
    Feature<ChaseCameraRemoteConfig> ChaseCamera;
    Feature<PowerTiersRemoteConfig> PowerTiers;
    Feature<CharacterBehaviorRemoteConfig> CharacterBehavior;
    Feature<RuntimeBudgetRemoteConfig> RuntimeBudget;
    Feature<QualityTierRemoteConfig> QualityTier;
    Feature<RenderPipelineRemoteConfig> RenderPipeline;
    Feature<SkylineCupRemoteConfig> SkylineCup;
    Feature<ReviewPromptRemoteConfig> ReviewPrompt;
    Feature<SeasonsRemoteConfig> Seasons;
    Feature<PlayAgainModeRemoteConfig> PlayAgainModeConfig;
    Feature<AdsConfig> adsConfig;
    std::unique_ptr<GoogleChromePromotionConfig> GoogleChromePromotion;
    std::unique_ptr<GoogleChromePromotionLocalisation> googleChromePromotionLocalisation;

    // Gives every feature a new record, lets `fill` overwrite its defaults, and registers by type those that data
    // looks up that way.
    void ReadRecords(const std::function<void(FeatureConfig& record)>& fill);

    // Also registers the record by its type; each type once.
    template <class T>
    void InitializeConfig(Feature<T>& feature, std::shared_ptr<T> record) {
        feature.Initialize(record);
        Register(std::move(record));
    }
    FeatureConfig* GetConfigOfType(std::string_view recordType) const;  // null for a type that is not registered

    std::map<std::string_view, FeatureBase*> Features();  // by field name

private:
    void Register(std::shared_ptr<FeatureConfig> record);
    std::map<std::string_view, std::shared_ptr<FeatureConfig>> _typeToConfig;
};

}  // namespace flumeway
