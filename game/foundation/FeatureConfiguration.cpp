#include "game/foundation/FeatureConfiguration.h"

#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/records/PowerRecords.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/foundation/records/RiderRecords.h"
#include "game/foundation/records/ServiceRecords.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/foundation/records/SlingshotRecords.h"
#include "game/foundation/records/TrackRecords.h"

namespace flumeway {

FIELDS(FeatureConfiguration, HybridMeta, FIELD_AS(specialOffer, "SpecialOffer"), RewardBubble, LocalNotification,
       Missions, SpecialMissions, SkinMissions, GemRevive, Leagues, EliminationRace, FairRubberbanding, Chestroom,
       Cards, PowerUps, Cups, Shop, SmartBots, WideTube, CardDeals, StartBoost, LevelMechanics, Bundles,
       TiredOfAdsPopup, NoAdsOffer, FIELD_AS(delayedUiElementsConfig, "DelayedUiElementsConfig"),
       FIELD_AS(rvMeterRemoteConfig, "RVMeterRemoteConfig"), PerformanceConfig, AirControlAbConfig, EarlyRaceEaseConfig,
       SpeedCapAbTest, CorePolishConfig, FlyingCollectibles, NewVFX, ProgressionMap, FlyGlideDiveConfig, NewFTUEConfig,
       SlingshotConfig, SlingshotEventConfig, VirtualJoystick, CuratedLevelSeeds, CustomCupLevels, VerticalDiveConfig,
       LevelGeneration, TransparentClosedTube, BraidedLanes, DownhillBraids, IntertwinedLanes, ChaseCamera, PowerTiers,
       CharacterBehavior, RuntimeBudget, QualityTier, RenderPipeline, SkylineCup, ReviewPrompt, Seasons,
       PlayAgainModeConfig, FIELD_AS(adsConfig, "AdsConfig"))

namespace {

template <class... Records>
struct RecordTypes {
    static bool Has(std::string_view type) { return ((type == engine::TypeName<Records>()) || ...); }
};
using FoundByType =  // by GetConfigOfType
    RecordTypes<AirControlRemoteConfig, EarlyRaceEaseRemoteConfig, SpeedCapRemoteConfig, CorePolishRemoteConfig,
                NewVFXRemoteConfiguration, PlayAgainModeRemoteConfig, SlingshotRemoteConfig, SlingshotEventRemoteConfig,
                VirtualJoystickRemoteConfig, CuratedLevelSeedsRemoteConfig, CustomCupLevelsRemoteConfig, AdsConfig,
                VerticalDiveRemoteConfig, TransparentClosedTubeRemoteConfig, LevelGenerationRemoteConfig,
                BraidedLanesRemoteConfig, DownhillBraidsRemoteConfig, IntertwinedLanesRemoteConfig,
                ChaseCameraRemoteConfig, PowerTiersRemoteConfig, CharacterBehaviorRemoteConfig,
                RuntimeBudgetRemoteConfig, QualityTierRemoteConfig, RenderPipelineRemoteConfig, SkylineCupRemoteConfig,
                FlyingCollectiblesRemoteConfig, ReviewPromptRemoteConfig, SeasonsRemoteConfig>;

}  // namespace

FeatureConfiguration::FeatureConfiguration()
    : GoogleChromePromotion(std::make_unique<GoogleChromePromotionConfig>()),
      googleChromePromotionLocalisation(std::make_unique<GoogleChromePromotionLocalisation>()) {}
FeatureConfiguration::~FeatureConfiguration() = default;

void FeatureConfiguration::ReadRecords(const std::function<void(FeatureConfig& record)>& fill) {
    _typeToConfig.clear();
    for (const auto& [name, feature] : Features()) {
        feature->Renew();
        fill(*feature->Record());
        if (FoundByType::Has(feature->Record()->RecordType())) Register(feature->SharedRecord());
    }
}

FeatureConfig* FeatureConfiguration::GetConfigOfType(std::string_view recordType) const {
    const auto found = _typeToConfig.find(recordType);
    return found == _typeToConfig.end() ? nullptr : found->second.get();
}

void FeatureConfiguration::Register(std::shared_ptr<FeatureConfig> record) {
    const std::string_view type = record->RecordType();
    if (!_typeToConfig.emplace(type, std::move(record)).second)
        throw std::invalid_argument("a record of type " + std::string(type) + " is registered already");
}

std::map<std::string_view, FeatureBase*> FeatureConfiguration::Features() {
    std::map<std::string_view, FeatureBase*> features;
    for (const engine::Field& field : Fields().All())
        features[field.key] = static_cast<FeatureBase*>(field.address(static_cast<Object*>(this)));
    return features;
}

}  // namespace flumeway
