// The boot's synchronous part: records, quality and the way of drawing. Whatever fails here is reported and costs no
// more than itself.
#include "game/foundation/ABTestLoader.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/SkipItsRemovalMigration.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/foundation/records/ServiceRecords.h"
#include "game/meta/cups/seasons/SeasonManager.h"
#include "game/presentation/audio/AudioManager.h"
#include "game/presentation/quality/GraphicsStateWarmup.h"
#include "game/presentation/quality/QualityController.h"
#include "game/presentation/quality/RenderPerfReport.h"
#include "game/presentation/quality/RenderPipelineSwitch.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/sdk/TolvexBrume.h"

namespace flumeway {

using namespace engine;

namespace {

template <class Work>
bool Guarded(Work work) {
    try {
        work();
        return true;
    } catch (...) {
        TolvexBrume::LogException(std::current_exception());
        return false;
    }
}

}  // namespace

void ABTestLoader::InitializeFeatures() {
    FeatureManager::Initialize(&RaceManager::GetCurrentProgressionLevel, &RaceManager::GetCompletedRacesCount);
    FeatureConfiguration& features = FeatureManager::Configuration();
    Guarded([&] { features.ReadRecords([](FeatureConfig& record) { TolvexBrume::ReadItem(record); }); });
    Guarded([&] { features.SpecialMissions.Config().ParseOrderedMissions(); });
    Guarded([&] { features.SkinMissions.Config().ParseSkinMissions(); });
    Guarded([&] { features.SkinMissions.Config().ParseCardPackConfig(); });
    Guarded([] { RaceManager::EnsureCuratedSeedSalt(); });
    Guarded([&] {
        SeasonManager::Initialize(features.Seasons.Config());
        SeasonManager::StartForegroundRolloverWatch(CancelToken::LifeOf(*this));
    });
    Guarded([&] {
        *features.GoogleChromePromotion = TolvexBrume::GetItemOrDefault<GoogleChromePromotionConfig>();
        *features.googleChromePromotionLocalisation =
            TolvexBrume::GetItemsOrDefaults<GoogleChromePromotionLocalisation>().front();
    });
    AudioManager::ApplyNewUserAudioDefaults(true, true);
    SkipItsRemovalMigration::Run();
}

void ABTestLoader::ApplyQualityTiers() {
    const Ref<QualityController> quality = QualityController::Registered();
    if (!quality) {
        Log::Warning("[Bootstrap] No QualityController: runtime budget and render pipeline not applied");
        return TolvexBrume::SetCrashReportingCustomData("menu_target_frame_rate", "no_quality_controller");
    }
    const FeatureConfiguration& features = FeatureManager::Configuration();
    quality->ApplyRuntimeBudget(features.RuntimeBudget);
    const int menuRate = features.RuntimeBudget ? features.RuntimeBudget.Config().MenuTargetFrameRate : 0;
    TolvexBrume::SetCrashReportingCustomData("menu_target_frame_rate", std::to_string(menuRate));

    bool isOverridden = false;
    Guarded([&] { isOverridden = quality->ApplyQualityTier(features.QualityTier); });
    TolvexBrume::SetCrashReportingCustomData("quality_tier_override", isOverridden ? "on" : "off");

    Guarded([&] {
        const RenderPipelineRemoteConfig& pipeline = features.RenderPipeline.Config();
        if (pipeline.RenderPerfAnalyticsEnabled) RenderPerfReport::Enable();
        RenderPipelineSwitch::Apply(pipeline, quality->IsHdrEnabled(), quality->IsMsaaEnabled());
        GraphicsStateWarmup::WarmUpCurrentQuality();
    });
}

}  // namespace flumeway
