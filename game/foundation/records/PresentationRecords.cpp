/*
 * Lists the fields of the records for camera, effects, performance and delayed UI, and holds two
 * lookups. IdToDelayMap turns entries such as "shop_1.5" into a map from id to seconds at its
 * first call and keeps it. The material lookup gives the first three races a fixed name, and
 * NewVFXRemoteConfiguration puts its feature switch in front of it.
 */
#include "game/foundation/records/PresentationRecords.h"

#include "engine/core/Log.h"
#include "engine/core/Numbers.h"

#include <charconv>

namespace flumeway {

FIELDS(ChaseCameraRemoteConfig, IsEnabled, FirstTimeAppearance, PitchFollow, DownwardChase, OrbitFollowOpen,
       OrbitFollowClosed, MaxOrbitDeg, MaxTiltDeg, RollDamping, PositionDamping, RotationDamping, DistanceScale,
       HeightScale, RiderCentering, AirChaseEnabled, AirDistance, AirHeight, AirPitchFollow, AirMaxPitchDeg,
       AirMaxBankDeg)
FIELDS(NewVFXRemoteConfiguration, IsEnabled, FirstTimeAppearance, HasNewTrails, HasNewKoOnScreen, KoCooldownSeconds,
       PostKoOffScreenDelaySeconds)
FIELDS(PerformanceRemoteConfig, IsEnabled, FirstTimeAppearance, IsOptimizedMovementEnabled, IsOptimizedAIEnabled,
       OptimizedMovementUpdateIntervalInSeconds, OptimizedAIUpdateIntervalInSeconds, IsRuntimeBatchingEnabled)
FIELDS(QualityTierRemoteConfig, IsEnabled, FirstTimeAppearance, MinSystemMemoryMb, MaxSystemMemoryMb, DisableHdr,
       DisablePostProcessing, TargetFrameRate)
FIELDS(RenderPipelineRemoteConfig, IsEnabled, FirstTimeAppearance, SrpBatcherEnabled, AllowOpenGLES,
       RenderPerfAnalyticsEnabled)
FIELDS(RuntimeBudgetRemoteConfig, IsEnabled, FirstTimeAppearance, MenuTargetFrameRate)
FIELDS(DelayedUiElementsConfig, IsEnabled, FirstTimeAppearance, ElementsData)

const std::map<std::string, float>& DelayedUiElementsConfig::IdToDelayMap() {
    if (_idToDelayMap) return *_idToDelayMap;
    // Made before the loop, so even an empty or wholly broken list counts as built and its errors
    // are logged once. Later changes to ElementsData are not seen.
    _idToDelayMap.emplace();
    for (const std::string& entry : ElementsData) {
        // Exactly one underscore is allowed, so an id cannot hold one itself: "shop_button_2" is
        // logged and skipped.
        if (std::ranges::count(entry, '_') != 1) {
            engine::Log::Error("Delayed element {0} has wrong format", entry);
            continue;
        }
        const size_t divider = entry.find('_');
        const std::string delay = entry.substr(divider + 1);
        float seconds = 0;
        const auto [end, error] = engine::FromChars(delay.data(), delay.data() + delay.size(), seconds);
        // The number has to reach the end of the text, so "1.5s" is refused, and so is the empty
        // delay of "shop_". A negative number is not turned away here.
        if (error != std::errc() || end != delay.data() + delay.size()) {
            engine::Log::Error("Could not parse {0} as float", delay);
            continue;
        }
        // A repeated id keeps its first delay, as emplace does not overwrite.
        if (!_idToDelayMap->emplace(entry.substr(0, divider), seconds).second)
            engine::Log::Error("Delayed element {0} is there twice", entry);
    }
    return *_idToDelayMap;
}

bool NewVFXTubeMaterialDefaults::TryGetForceFirstCupMaterialName(int raceNumber, std::string& materialName) {
    constexpr std::array ForceFirstCupMaterialNames{"SlideWaves_01", "SlideWaves_02", "SlideWaves_03"};
    materialName.clear();
    // Races count from 1: race 1 gets SlideWaves_01, race 3 SlideWaves_03, and 0 or 4 leave the
    // name empty and give false. The upper bound follows the array, so a name added there covers
    // one more race.
    if (raceNumber >= 1 && raceNumber <= int(ForceFirstCupMaterialNames.size()))
        materialName = ForceFirstCupMaterialNames[size_t(raceNumber - 1)];
    return !materialName.empty();
}

bool NewVFXRemoteConfiguration::HasForcedFirstCupMaterialName(int raceNumber, std::string& materialName) const {
    // Cleared here as well, because with the feature off the lookup below is not called and an old
    // name would stay in the caller's string.
    materialName.clear();
    return IsFeatureEnabled() && NewVFXTubeMaterialDefaults::TryGetForceFirstCupMaterialName(raceNumber, materialName);
}

}  // namespace flumeway
