// What changes how the game is shown and what that costs: cameras, effects, quality, late interface elements, and how
// often rivals think and move.
#pragma once

#include "game/foundation/Feature.h"

namespace flumeway {

struct ChaseCameraRemoteConfig : FeatureRecord<ChaseCameraRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 1;
    float PitchFollow = 1;
    bool DownwardChase = true;
    float OrbitFollowOpen = 0.4f;
    float OrbitFollowClosed = 1;
    float MaxOrbitDeg = 90;
    float MaxTiltDeg = 35;
    float RollDamping = 6;
    float PositionDamping = 6;
    float RotationDamping = 8;
    float DistanceScale = 1;
    float HeightScale = 1;
    float RiderCentering = 1;
    bool AirChaseEnabled = true;
    float AirDistance = 6;
    float AirHeight = 3;
    float AirPitchFollow = 0.6f;
    float AirMaxPitchDeg = 50;
    float AirMaxBankDeg = 8;
    static const engine::FieldTable& Fields();
};

// The slides of the first cup's races, by the race's number from 1.
struct NewVFXTubeMaterialDefaults {
    static bool TryGetForceFirstCupMaterialName(int raceNumber, std::string& materialName);
};

struct NewVFXRemoteConfiguration : FeatureRecord<NewVFXRemoteConfiguration> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 0;
    bool HasNewTrails = false;
    bool HasNewKoOnScreen = false;
    float KoCooldownSeconds = 10;
    float PostKoOffScreenDelaySeconds = 0.5f;

    bool IsNewTrailsEnabled() const { return IsFeatureEnabled() && HasNewTrails; }
    bool IsNewKoOnScreenEnabled() const { return IsFeatureEnabled() && HasNewKoOnScreen; }
    bool UsesFullNewTubeMaterialRandomPool() const { return IsFeatureEnabled(); }
    bool HasForcedFirstCupMaterialName(int raceNumber, std::string& materialName) const;
    static const engine::FieldTable& Fields();
};

struct PerformanceRemoteConfig : FeatureRecord<PerformanceRemoteConfig> {
    bool IsEnabled = true;
    int FirstTimeAppearance = 0;
    bool IsOptimizedMovementEnabled = true;
    bool IsOptimizedAIEnabled = true;
    float OptimizedMovementUpdateIntervalInSeconds = 0.2f;
    float OptimizedAIUpdateIntervalInSeconds = 0.2f;
    bool IsRuntimeBatchingEnabled = true;
    static const engine::FieldTable& Fields();
};

struct QualityTierRemoteConfig : FeatureRecord<QualityTierRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    int MinSystemMemoryMb = 3072;
    int MaxSystemMemoryMb = 4096;
    bool DisableHdr = false;             // for bright pictures and
    bool DisablePostProcessing = false;  // for effects over the whole picture; so far there are neither
    int TargetFrameRate = 0;
    static const engine::FieldTable& Fields();
};

struct RenderPipelineRemoteConfig : FeatureRecord<RenderPipelineRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    bool SrpBatcherEnabled = true;
    bool AllowOpenGLES = true;
    bool RenderPerfAnalyticsEnabled = false;
    static const engine::FieldTable& Fields();
};

struct RuntimeBudgetRemoteConfig : FeatureRecord<RuntimeBudgetRemoteConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    int MenuTargetFrameRate = 0;
    static const engine::FieldTable& Fields();
};

struct DelayedUiElementsConfig : FeatureRecord<DelayedUiElementsConfig> {
    bool IsEnabled = false;
    int FirstTimeAppearance = 0;
    std::vector<std::string> ElementsData;  // "continue_1.5": an id without "_", and its delay in seconds

    const std::map<std::string, float>& IdToDelayMap();  // built at the first question, then kept
    static const engine::FieldTable& Fields();

private:
    std::optional<std::map<std::string, float>> _idToDelayMap;
};

}  // namespace flumeway
