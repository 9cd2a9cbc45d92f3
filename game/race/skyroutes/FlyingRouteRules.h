// The tuning of flight routes: one data asset at the address "FlyingRouteRules", loaded when a race needs it and kept
// until the game quits. The planner reads it on its own thread, so nothing may change it once it is loaded. Metres,
// seconds and degrees; a sample is one of a lane (SkyLane), 6 m apart at most.
#pragma once

#include "engine/data/Assets.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"

#include <map>

namespace engine {
class AudioClip;
}

namespace flumeway {

// Rules that differ by the kind of a route.
struct RouteRuleBlock {
    bool enabled = true;
    float higherCupShare = 0.3f;                     // of the cups, the last ones: patterns start later there
    float cutStartMin = 0.25f, cutStartMax = 0.45f;  // where on the arc, then
    float leadInPowerUpChance = 0.25f;
    std::vector<float> patternWeights{4, 2, 2, 1, 1};  // by ESkyPatternId
    float minRouteSpacing = 60;

    float GetPatternWeight(ESkyPatternId pattern) const;  // 0 where there is none
    static const engine::FieldTable& Fields();
};

struct SkyAirItemPrefab {
    std::string id;             // as the air items' configuration names it
    std::string prefabAddress;  // of its template
    static const engine::FieldTable& Fields();
};

class FlyingRouteRules : public engine::DataAsset {
    OBJECT_TYPE(FlyingRouteRules, engine::DataAsset)

public:
    static constexpr const char* ADDRESS = "FlyingRouteRules";

    RouteRuleBlock poolRule, jumpPadRule, singleLaneRule;

    // How riders take off.
    float launchSpeed = 22;
    float planningLaunchSpeedFactor = 0.88f;  // of the horizontal speed that the jump would give
    float maxCollectibleHeight = 0.35f;       // of the room above the arc
    float launchHeight = 1;                   // above the slide's middle line
    float jumpTubeLocalSpeed = 31;
    float playerJumpZSpeedDivisor = 2;
    float jumpLocalVerticalBias = -2;
    float jumpVerticalSpeed = 7;
    float rampTubeLocalSpeed = 13;
    float maxFlightSeconds = 7, poolMaxFlightSeconds = 14;

    // The search that tries launches and looks where they lead.
    bool poolSearchFullLane = true;
    int launchStrideSamples = 2;
    int maxCandidatesPerLane = 80;
    int minLaunchFromStartSamples = 4, minLaunchBeforeEndSamples = 6;
    int minLandingAheadSamples = 3, maxLandingAheadSamples = 60;
    int landingTestStrideSteps = 5;
    float minArcLength = 30, minPoolArcLength = 8;
    float minSkippedTrack = 36;
    float minSkipRatio = 0.9f;  // of the arc's length
    float landingRadius = 6, landingHeightMargin = 3;
    float curveTurnThresholdDegrees = 20, straightTurnThresholdDegrees = 6;
    float curveScoreBonus = 0.5f;
    float maxPlanningYawDegreesPerSecond = 20;
    int planningYawStepsPerSide = 2;
    float steeringScorePenalty = 0.5f;

    // The search that picks landings and aims at them.
    ESkyRouteSearch routeSearch = ESkyRouteSearch::AIMED;
    float aimMinSkippedTrack = 60, aimMinCrossLaneSkip = 20;
    float aimMaxShortcutRatio = 0.6f;  // straight way to skipped track
    float aimMaxYawDegreesPerSecond = 35;
    float aimSteerDelaySeconds = 0.3f;
    float aimMaxTurnDegrees = 50, aimMaxLandingDegrees = 90;
    float aimPathAllowance = 1.25f;  // how much longer than straight the way may be
    int aimLaunchStrideSamples = 2, aimTargetStrideSamples = 2;
    int aimMaxTargetsPerLaunch = 4;
    float aimKickerBonus = 0.5f;  // for a slide that rises before the launch
    int aimKickerLookbackSamples = 4;
    float aimKickerMinRise = 0.02f;

    // Where routes may go.
    engine::LayerMask terrainLayers;  // that no route may cross
    float minLaunchGap = 10;
    float startZoneProgress = 0.05f, finishZoneProgress = 0.9f;  // of a lane: no launches before and after
    bool showAllRoutesForReview = false;
    bool printRouteLogs = true;
    float tubeClearance = 3.5f, tubeClearanceMinAirborne = 4;
    int exemptSamples = 3;  // next to launch and landing, which may not be in the way
    float itemMinHeightAboveSlide = 4;
    float itemSlideClearRadius = 0;  // 0: tubeClearance

    // Bounce pads and ramps.
    float padPassRadius = 4;
    int padLaunchBackSamples = 18;
    float padContactMargin = 1;
    int maxPadsPerRoute = 3;
    float padChainScoreBonus = 1;
    bool rampRoutesEnabled = true;
    int maxRampRoutes = 2;
    float rampGapMinDistance = 12;

    // The pool.
    bool enforcePoolRouteEveryRace = false;
    float multiLaneRouteFactor = 1.5f;  // more routes where there are several lanes
    float poolInsideMargin = 1.5f;
    float poolPlanningBoundsInflate = 16;
    float poolWaterSurfaceTolerance = 0.75f;
    float poolItemMinAboveWater = 1.25f;
    float poolItemVerticalLift = 1.75f;
    float poolDescentCenterStartArcT = 0.35f, poolDescentCenterBias = 0.75f;
    int poolLaunchWindowSamples = 70;

    // What hangs along a route.
    bool snapItemsToNeutralArc = true;
    float itemSpacing = 6;
    float maxSideOffset = 2, minBandHalfHeight = 1.25f;
    int leadInMinItems = 2, leadInMaxItems = 3;
    float leadInSideOffset = 1.2f;
    float gemRouteShareMin = 0.1f, gemRouteShareMax = 0.2f;
    float skyItemScale = 1.5f;
    int maxPowerUpsPerRoute = 3;
    int minItemsPerRoute = 3;

    // Shapes of coins.
    int maxShapeRoutesPerLevel = 2;
    float shapeCentreClearance = 3, shapeVerticalLift = 0;
    float shapeAnchorMinArcT = 0.3f, shapeAnchorMaxArcT = 0.7f;
    int shapeAnchorSteps = 9;
    float shapeOvalWidthRatio = 0.65f;
    float starburstDepthTiltDegrees = 25;
    bool chainCollectOnCentre = false;
    float chainCollectHomeSpeed = 60;
    std::string chainCollectSuccessSfxAddress;

    // Air items.
    std::vector<SkyAirItemPrefab> airItemPrefabs;
    int maxAirItemsPerRoute = 1;
    float airBoostExtraFlightSeconds = 3;
    float airReflyLandingRadius = 12, airReflyLandingHeightMargin = 6;
    int airReflyNearTargets = 16, airReflyNearStride = 2;  // landings tried beyond the old one, in samples
    int airReflyFarTargets = 24, airReflyFarStride = 8;
    int airReflyTargetWindowSamples = 5;

    // Picking up, and what stands on the slide already.
    float skyPickupRadius = 4.5f;
    bool airMagnetEnabled = false;
    float airMagnetBoxEdge = 25;
    float keepOutDistance = 18;
    int staticPowerUpStartPercent = 25, staticPowerUpEndPercent = 85, staticPowerUpSteps = 5;
    int chestKeyPercent = 45;

    // Main thread.
    static engine::Ref<FlyingRouteRules> Current();
    static bool IsNotLoading();
    static void StartLoad();  // unless it is there, or coming
    static engine::Task<engine::Ref<FlyingRouteRules>> LoadAsync();
    engine::Task<> EnsureAirItemPrefabsLoadedAsync(std::vector<std::string> ids);
    engine::Ref<engine::SceneObject> TryGetAirItemPrefab(const std::string& id) const;
    void EnsureChainCollectSfxLoadedAsync();
    engine::Ref<engine::AudioClip> GetChainCollectSuccessSfx() const;
    static void ReportSafely(std::exception_ptr exception);

    // Any thread.
    const RouteRuleBlock& GetBlock(ESkyRouteKind kind) const;
    float GetSkyPickupRadius() const;
    float GetItemSlideClearRadius() const { return itemSlideClearRadius > 0 ? itemSlideClearRadius : tubeClearance; }
    std::string_view GetAirItemPrefabAddress(std::string_view id) const;  // empty: none

private:
    std::map<std::string, engine::AssetHandle<engine::SceneObject>> _loadedAirItemPrefabs;
    engine::AssetHandle<engine::AudioClip> _loadedChainCollectSfx;
};

}  // namespace flumeway
