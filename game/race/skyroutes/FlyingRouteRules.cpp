/*
 * Loads the one rules asset and the assets it refers to, and answers lookups in its tables. The
 * asset's load state is shared by the whole program: LoadAsync moves it on, Current and
 * IsNotLoading read it, and callers that come during a load wait for that one. Prefabs and the
 * sound are fetched separately by the Ensure methods, and their getters only look at what has been
 * fetched. The lookups meant for any thread read tuning fields alone, not these handles, which
 * belong to the main thread.
 */
#include "game/race/skyroutes/FlyingRouteRules.h"

#include "engine/core/Static.h"
#include "engine/sound/AudioClip.h"
#include "game/sdk/TolvexBrume.h"

#include <algorithm>
#include <stdexcept>

namespace flumeway {

using namespace engine;

// These lists name the tuning members of the three types. The members that hold loaded prefabs and
// the sound are left out, because they are filled while the game runs.
FIELDS(RouteRuleBlock, enabled, higherCupShare, cutStartMin, cutStartMax, leadInPowerUpChance, patternWeights,
       minRouteSpacing)
FIELDS(SkyAirItemPrefab, id, prefabAddress)
FIELDS(FlyingRouteRules, poolRule, jumpPadRule, singleLaneRule, launchSpeed, planningLaunchSpeedFactor,
       maxCollectibleHeight, launchHeight, jumpTubeLocalSpeed, playerJumpZSpeedDivisor, jumpLocalVerticalBias,
       jumpVerticalSpeed, rampTubeLocalSpeed, maxFlightSeconds, poolMaxFlightSeconds, poolSearchFullLane,
       launchStrideSamples, maxCandidatesPerLane, minLaunchFromStartSamples, minLaunchBeforeEndSamples,
       minLandingAheadSamples, maxLandingAheadSamples, landingTestStrideSteps, minArcLength, minPoolArcLength,
       minSkippedTrack, minSkipRatio, landingRadius, landingHeightMargin, curveTurnThresholdDegrees,
       straightTurnThresholdDegrees, curveScoreBonus, maxPlanningYawDegreesPerSecond, planningYawStepsPerSide,
       steeringScorePenalty, routeSearch, aimMinSkippedTrack, aimMinCrossLaneSkip, aimMaxShortcutRatio,
       aimMaxYawDegreesPerSecond, aimSteerDelaySeconds, aimMaxTurnDegrees, aimMaxLandingDegrees, aimPathAllowance,
       aimLaunchStrideSamples, aimTargetStrideSamples, aimMaxTargetsPerLaunch, aimKickerBonus, aimKickerLookbackSamples,
       aimKickerMinRise, terrainLayers, minLaunchGap, startZoneProgress, finishZoneProgress, showAllRoutesForReview,
       printRouteLogs, tubeClearance, tubeClearanceMinAirborne, exemptSamples, itemMinHeightAboveSlide,
       itemSlideClearRadius, padPassRadius, padLaunchBackSamples, padContactMargin, maxPadsPerRoute, padChainScoreBonus,
       rampRoutesEnabled, maxRampRoutes, rampGapMinDistance, enforcePoolRouteEveryRace, multiLaneRouteFactor,
       poolInsideMargin, poolPlanningBoundsInflate, poolWaterSurfaceTolerance, poolItemMinAboveWater,
       poolItemVerticalLift, poolDescentCenterStartArcT, poolDescentCenterBias, poolLaunchWindowSamples,
       snapItemsToNeutralArc, itemSpacing, maxSideOffset, minBandHalfHeight, leadInMinItems, leadInMaxItems,
       leadInSideOffset, gemRouteShareMin, gemRouteShareMax, skyItemScale, maxPowerUpsPerRoute, minItemsPerRoute,
       maxShapeRoutesPerLevel, shapeCentreClearance, shapeVerticalLift, shapeAnchorMinArcT, shapeAnchorMaxArcT,
       shapeAnchorSteps, shapeOvalWidthRatio, starburstDepthTiltDegrees, chainCollectOnCentre, chainCollectHomeSpeed,
       chainCollectSuccessSfxAddress, airItemPrefabs, maxAirItemsPerRoute, airBoostExtraFlightSeconds,
       airReflyLandingRadius, airReflyLandingHeightMargin, airReflyNearTargets, airReflyNearStride, airReflyFarTargets,
       airReflyFarStride, airReflyTargetWindowSamples, skyPickupRadius, airMagnetEnabled, airMagnetBoxEdge,
       keepOutDistance, staticPowerUpStartPercent, staticPowerUpEndPercent, staticPowerUpSteps, chestKeyPercent)

namespace {

// Lives outside the asset, since it is needed before there is one.
struct Loading {
    AssetHandle<FlyingRouteRules> handle;  // kept until the game quits
    // True from the request until its wait is over; it makes later callers wait instead of loading
    // again.
    bool isLoading = false;
    // Stays set once a failure was reported, so repeated attempts do not fill the log.
    bool hasReportedMissingAsset = false;
};
Static<Loading> loading;

}  // namespace

// A pattern beyond the list weighs 0, and so does a negative entry: with the five default weights,
// pattern 5 gives 0. Callers can thus add weights up without going below zero.
float RouteRuleBlock::GetPatternWeight(ESkyPatternId pattern) const {
    const int i = int(pattern);
    return i >= 0 && size_t(i) < patternWeights.size() ? Max(0.0f, patternWeights[size_t(i)]) : 0;
}

// A kind other than JUMP_PAD and POOL falls to the single lane's rules.
const RouteRuleBlock& FlyingRouteRules::GetBlock(ESkyRouteKind kind) const {
    return kind == ESkyRouteKind::JUMP_PAD ? jumpPadRule : kind == ESkyRouteKind::POOL ? poolRule : singleLaneRule;
}

// Zero or less in the data means the constant.
float FlyingRouteRules::GetSkyPickupRadius() const {
    return skyPickupRadius > 0 ? skyPickupRadius : SkyRouteConstants::PICKUP_RADIUS;
}

Ref<FlyingRouteRules> FlyingRouteRules::Current() { return loading->handle.Result(); }
// A function of its own so that Until can ask it again while LoadAsync waits.
bool FlyingRouteRules::IsNotLoading() { return !loading->isLoading; }

void FlyingRouteRules::StartLoad() {
    // After a failed load both conditions hold again, so a later call makes a new attempt. The
    // task is not kept; whoever needs the result calls LoadAsync or Current.
    if (!Current() && IsNotLoading()) LoadAsync();
}

// Three cases: a load under way is awaited, a missing asset is loaded, and one that is there is
// returned directly. The result can be null after a failure, so callers must test it.
Task<Ref<FlyingRouteRules>> FlyingRouteRules::LoadAsync() {
    // Those who wait here neither try again nor report; they get whatever the running load
    // brought.
    if (loading->isLoading) co_await Until(IsNotLoading);
    else if (!Current()) {
        // Must be set before the first wait, or a second caller arriving meanwhile would start its
        // own load.
        loading->isLoading = true;
        loading->handle = Assets::Load<FlyingRouteRules>(ADDRESS);
        co_await loading->handle;
        // Cleared before the result is looked at, so waiting callers go on and a new attempt is
        // possible even if no asset came.
        loading->isLoading = false;
        // The flag is touched only when the asset is missing, because the second half of the
        // condition is not evaluated otherwise.
        if (!Current() && !std::exchange(loading->hasReportedMissingAsset, true))
            ReportSafely(std::make_exception_ptr(std::logic_error(
                "FlyingRouteRules did not load from its address \"FlyingRouteRules\": sky routes cannot plan")));
    }
    co_return Current();
}

void FlyingRouteRules::ReportSafely(std::exception_ptr exception) {
    try {
        TolvexBrume::LogException(exception);
    } catch (...) {  // a report that fails stops nobody
    }
}

// The view points into airItemPrefabs and is good only while that list is unchanged. Where an id
// occurs twice, the first entry counts.
std::string_view FlyingRouteRules::GetAirItemPrefabAddress(std::string_view id) const {
    const auto found = std::ranges::find(airItemPrefabs, id, &SkyAirItemPrefab::id);
    return found == airItemPrefabs.end() ? std::string_view() : found->prefabAddress;
}

// The ids are taken by value because the coroutine outlives the call's arguments while it waits.
// Prefabs load one after another, so the time adds up over the ids.
Task<> FlyingRouteRules::EnsureAirItemPrefabsLoadedAsync(std::vector<std::string> ids) {
    for (const std::string& id : ids) {
        const std::string_view address = GetAirItemPrefabAddress(id);
        // Unknown ids and prefabs already there are passed over, so calling again with the same
        // ids is cheap.
        if (address.empty() || TryGetAirItemPrefab(id)) continue;
        const AssetHandle<SceneObject> prefab = Assets::Load<SceneObject>(address);
        co_await prefab;
        // Only a success is stored, so a failed id is requested anew by the next call.
        if (prefab.Succeeded()) _loadedAirItemPrefabs[id] = prefab;
    }
}

// Never starts a load: an id that EnsureAirItemPrefabsLoadedAsync has not stored gives null.
Ref<SceneObject> FlyingRouteRules::TryGetAirItemPrefab(const std::string& id) const {
    const auto found = _loadedAirItemPrefabs.find(id);
    return found == _loadedAirItemPrefabs.end() ? nullptr : found->second.Result();
}

// Starts the load and returns without waiting, so the clip may come later than this call. The kept
// handle prevents a second request, and an empty address means no sound is loaded.
void FlyingRouteRules::EnsureChainCollectSfxLoadedAsync() {
    if (!_loadedChainCollectSfx && !chainCollectSuccessSfxAddress.empty())
        _loadedChainCollectSfx = Assets::Load<AudioClip>(chainCollectSuccessSfxAddress);
}

Ref<AudioClip> FlyingRouteRules::GetChainCollectSuccessSfx() const { return _loadedChainCollectSfx.Result(); }

}  // namespace flumeway
