/*
 * Fills a standing track with collectables, decoration and obstacles, and renews them between
 * races. Whether a level is authored is asked afresh from the cup race being played, and that
 * answer chooses between hand-placed content and generated content. Collectables are placed at
 * once, while addressed decoration and obstacles are loaded one after another below a holder
 * object, whose destruction ends the loading. Restoring replaces authored things completely, but
 * resets generated obstacles where they stand if enough are left.
 */
#include "game/race/track/LevelContent.h"

#include "engine/core/Log.h"
#include "engine/picture/ParticleSystem.h"
#include "game/foundation/AddressablesUtils.h"
#include "game/foundation/FeatureManager.h"
#include "game/meta/cups/cups/CupConfiguration.h"
#include "game/race/braids/custom/CustomBraids.h"
#include "game/race/flow/mechanics/MovingObstacles.h"
#include "game/race/flow/mechanics/ObstacleTrampManager.h"
#include "game/race/flow/mechanics/WideTubeLateral.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/CollectableSpawnManager.h"
#include "game/race/track/CustomLevelRuntimeOptimizer.h"
#include "game/race/track/DecoElementComponent.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/ObstacleController.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/Targets.h"
#include "game/race/track/TubeElementPlacementUtility.h"
#include "game/race/track/TubeSceneController.h"
#include "game/race/track/TubeSegmentVisibilityLod.h"

namespace flumeway {

using namespace engine;

namespace {

// Destroys the whole object that carries the component, not just the component. Entries without a
// tube are skipped.
template <class T>
void DestroyAllOn(const std::vector<LevelContent::Tube>& tubes) {
    for (const LevelContent::Tube& tube : tubes)
        if (tube)
            for (const Ref<T>& one : tube->Owner().FindAllBelow<T>(true))
                if (one) Destroy(&one->Owner());
}

}  // namespace

LevelContent::Level LevelContent::GetCupMappedLevelData() const {
    // An authored level is used only on the first pass of a cup, with custom cup levels switched
    // on and the progression map switched off.
    const std::optional<RaceInCups>& race = RaceInCups::Played();
    if (!FeatureManager::IsOn(&FeatureConfiguration::CustomCupLevels) || !race ||
        FeatureManager::IsOn(&FeatureConfiguration::ProgressionMap) || race->pass != 1)
        return nullptr;
    // The outer optional tells whether the map was looked for, the inner reference whether it was
    // found. A missing map is therefore remembered too and not searched for again.
    if (!_cupLevelMap)
        _cupLevelMap =
            Assets::Exists(CupLevelMap::ResourcePath) ? Assets::Get<CupLevelMap>(CupLevelMap::ResourcePath) : nullptr;
    // The map counts cups from one, the race from zero: cupIndex 0 asks for cup 1. The race number
    // is passed on unchanged.
    return *_cupLevelMap ? (*_cupLevelMap)->GetLevel(race->cupIndex + 1, race->raceInCup) : nullptr;
}

bool LevelContent::UseCustomLevel() const { return bool(GetCupMappedLevelData()); }

// Tubes.

std::vector<LevelContent::Tube> LevelContent::LaneTubes() const {
    std::vector<Tube> tubes;
    // Without lanes the loop still runs once and takes the track's own tubes.
    for (int i = 0; i < Max(track.LaneCount(), 1); ++i) {
        const TubeList& lane = track.LaneCount() > 0 ? *track.GetLaneSequence(i) : track.Tubes();
        tubes.insert(tubes.end(), lane.begin(), lane.end());
    }
    return tubes;
}

// Saved anchor indices count along this list, so a change of order would move authored elements to
// other tubes. Without racing lanes, the anchors of custom lanes come after those of the track.
std::vector<LevelContent::Tube> LevelContent::GetAllTubesForPlacement() const {
    if (track.LaneCount() > 0) return LaneTubes();
    const TubeList anchors = track.Braids().Custom().GetAnchorTubes();
    std::vector<Tube> tubes(anchors.begin(), anchors.end());
    track.Braids().Custom().AppendCustomLaneAnchors(tubes);
    return tubes;
}

// Compares distances to the tubes' origins, not to the nearest point of their slides. An empty
// entry counts as infinitely far, the first of two equals wins, and without tubes the result is
// none.
LevelContent::Tube LevelContent::FindNearestTubeAcrossLanes(Vector3 position) const {
    Tube nearest;
    float least = Infinity;
    for (const std::vector<Tube>& tubes : {LaneTubes(), track.Braids().Custom().CustomLaneTubes()})
        for (const Tube& tube : tubes) {
            const float square = tube ? (tube->Owner().Position() - position).LengthSquared() : Infinity;
            if (square < least) least = square, nearest = tube;
        }
    return nearest;
}

// Collectables.

void LevelContent::PlaceLevelCollectables(Level level) {
    HasCustomCollectables = level->HasCustomCollectables();
    _spawnRandomCollectables = level->SpawnRandomCollectables;
    // Clearing must come before spawning, because authored collectables on an element become
    // children of these same tubes and would be destroyed with the random ones.
    if (!_spawnRandomCollectables) {
        DestroyAllOn<CoinTarget>(LaneTubes());
        DestroyAllOn<CollectableController>(LaneTubes());
    }
    ActivateCustomLevelRuntimeOptimizers();
    SpawnLevelCollectables(*level);
}

void LevelContent::ActivateCustomLevelRuntimeOptimizers() {
    CustomLevelRuntimeOptimizer::Activate();
    // Only the player's lane is handed over for visibility, not the other lanes.
    const TubeList& lane = track.LaneCount() > 0 ? *track.GetLaneSequence(track.PlayerLaneIndex) : track.Tubes();
    TubeSegmentVisibilityLod::Activate({lane.begin(), lane.end()}, false);
}

void LevelContent::SpawnLevelCollectables(const CustomLevelData& level) {
    const CustomBraids& lanes = track.Braids().Custom();
    const TubeList anchors = lanes.GetAnchorTubes();
    const int startingTubes = FeatureManager::IsOn(&FeatureConfiguration::NewFTUEConfig) ? 0 : 1;
    // Custom lanes get the first chance at each pattern; one they refuse goes to the main anchors.
    for (const SpawnedCollectablePatternData& pattern : level.CollectablePatterns)
        if (!lanes.TrySpawnCustomLaneCollectablePattern(pattern))
            CollectableSpawnManager::Instance()->SpawnCollectablePattern(pattern, &anchors, startingTubes);
    for (const ManualCollectablePlacement& placement : level.ManualCollectables) SpawnManualCollectable(placement);
}

void LevelContent::SpawnManualCollectable(const ManualCollectablePlacement& placement) {
    const Tube start = track.StartingTube();
    // Despite its name, the saved position is relative to the start tube as long as there is one.
    const Vector3 position = start ? start->Owner().ToWorld(placement.WorldPosition) : placement.WorldPosition;
    const bool isOnElement = placement.Mode == CollectablePlacementMode::OnElement;
    // On an element, the collectable takes the rotation of the nearest tube and becomes its child.
    // Otherwise it takes the start tube's rotation and hangs directly below the track, where
    // DestroyDetachedLevelCollectables finds it.
    const Tube frame = isOnElement ? FindNearestTubeAcrossLanes(position) : start;
    const Ref<CollectableController> made = CollectableSpawnManager::Instance()->SpawnCollectable(
        placement.Type, position, frame ? frame->Owner().Rotation() : Quaternion(),
        isOnElement && frame ? &frame->Owner() : &track.Transform());
    CollectableController::ApplySavedDistanceLod(made, placement.DistanceLod);
}

void LevelContent::DestroyDetachedLevelCollectables() {
    SceneObject& host = track.Transform();
    // Runs backwards so that a removed child does not shift the indices still to come.
    for (int i = host.ChildCount(); i-- > 0;)
        if (host.Child(i)->GetComponent<CollectableController>()) Destroy(host.Child(i));
}

// What is loaded by its address.

void LevelContent::Holder::Clear() {
    Destroy(object);
    assets.clear();
}

// One at a time. The holder goes with the track and with the generator: without it, nothing here may be touched.
template <class Placement>
Task<> LevelContent::SpawnElementsAsync(Holder* holder, std::vector<Placement> placements) {
    if (placements.empty()) co_return;
    if (!holder->object) holder->object = &SceneObject::Create(holder->name, &track.Transform());
    // Keeps its own reference to the parent. After a Clear and a new spawn the holder has another
    // object, and a check of that one would let the old run go on and place everything twice.
    const Ref<SceneObject> parent = holder->object;
    for (const Placement& placement : placements) {
        if (placement.Address.empty()) continue;
        const AssetHandle<SceneObject> load = Assets::Load<SceneObject>(placement.Address);
        co_await load;
        if (!parent) co_return;
        // A failed load costs only this element; the rest still follow.
        if (!load.Succeeded()) {
            ReportFailedLoad(placement.Address);
            continue;
        }
        holder->assets.push_back(load);
        try {
            // The tubes are asked for again each time, since they may have changed during the
            // load.
            const Pose place = TubeElementPlacementUtility::ResolveSavedPlacement(placement, GetAllTubesForPlacement(),
                                                                                  track.StartingTube());
            SceneObject& element = Copy(*load.Result(), place.position, place.rotation, parent.Get());
            // A scale left at its default counts as not set and becomes one.
            element.SetLocalScale(NearlyEqual(placement.LocalScale, {}) ? Vector3::One() : placement.LocalScale);
            Fit(element, placement);
        } catch (const std::exception&) { Log::CurrentException(placement.Address); }
    }
}

Task<> LevelContent::SpawnDecoElementsAsync(Level level) {
    return SpawnElementsAsync(&decoration, level->DecoElements);
}

void LevelContent::Fit(SceneObject& element, const DecoElementPlacement& placement) const {
    // A component that the template already carries, even on a child, is filled in rather than
    // doubled.
    Ref<DecoElementComponent> deco = element.FindBelow<DecoElementComponent>(true);
    if (!deco) deco = &element.AddComponent<DecoElementComponent>();
    deco->Address = placement.Address;
    deco->OverrideDistanceLod = placement.OverrideDistanceLod;
    deco->ActiveDistance = placement.ActiveDistance;
    deco->InactiveDistance = placement.InactiveDistance;
    DecoColliderUtility::ApplyColliderPolicy(&element, placement);
    if (!element.FindBelow<ParticleSystem>(true)) return;
    Ref<DecoParticleDistanceLod> particles = element.GetComponent<DecoParticleDistanceLod>();
    if (!particles) particles = &element.AddComponent<DecoParticleDistanceLod>();
    // The distances have to be configured before the initialization, and both need the element in
    // its final place.
    particles->Configure(placement.OverrideDistanceLod, placement.ActiveDistance, placement.InactiveDistance);
    particles->InitializeAfterPlacement();
}

// One that stands across its slide is as much wider as the slide is.
void LevelContent::Fit(SceneObject& element, const ObstaclePlacement& placement) const {
    const Tube anchor = placement.UseSplineAnchor ? TubeElementPlacementUtility::GetTubeByIndex(
                                                        GetAllTubesForPlacement(), placement.AnchorTubeIndex)
                                                  : nullptr;
    // The rotation is taken relative to the anchor, so an obstacle that turns along with a bend
    // still counts as lying across its slide. Without a spline anchor or a tube at that index the
    // scale stays as saved.
    if (anchor &&
        WideTubeLateral::IsLateralAxisAligned((anchor->Owner().Rotation().Inverse() * element.Rotation()).ToEuler()))
        WideTubeLateral::ApplyToLocalScaleX(&element, anchor);
}

// Obstacles.

float LevelContent::StartGridEnd() {
    constexpr float ShortestStartGrid = 180, BehindGrid = 25;
    // A start offset of 100 gives 180, one of 170 gives 195.
    return Max(ShortestStartGrid, GameManager::Instance()->GetTotalPlayersStartOffset() + BehindGrid);
}

void LevelContent::PlaceObstacles() {
    if (!GameManager::Registered()) return;
    _lastObstacleSpawnOffset = StartGridEnd();
    _spawnedProceduralObstacleCount = 0;
    const Level level = GetCupMappedLevelData();
    // The task is not awaited, so authored obstacles appear after this returns. An authored level
    // that wants random ones forces the procedural spawn.
    if (level && !level->SpawnRandomObstacles) SpawnElementsAsync(&obstacles, level->Obstacles);
    else SpawnProceduralObstacles(bool(level));
}

void LevelContent::SpawnProceduralObstacles(bool force) {
    const LevelRandom::Scope scope;
    ObstacleTrampManager& manager = *ObstacleTrampManager::Instance();
    manager.SetObstacleCount(0);
    GameManager::Instance()->SpawnObstacles(_lastObstacleSpawnOffset, force);
    _spawnedProceduralObstacleCount = 0;
    // Counts what really stands after the spawn; RestoreProceduralObstacles measures later losses
    // against this number.
    for (const Tube& tube : track.Tubes())
        _spawnedProceduralObstacleCount += int(tube->Owner().FindAllBelow<ObstacleController>(true).size());
}

// Resets every obstacle that is left. If 12 were spawned and 11 remain, all are destroyed and
// spawned anew; a recorded count of zero never leads to a new spawn.
void LevelContent::RestoreProceduralObstacles() {
    const std::vector<Tube> tubes = LaneTubes();
    int count = 0;
    for (const Tube& tube : tubes)
        for (const Ref<ObstacleController>& obstacle : tube->Owner().FindAllBelow<ObstacleController>(true)) {
            obstacle->ResetObstacle();
            ++count;
        }
    if (count >= _spawnedProceduralObstacleCount) return;
    DestroyAllOn<ObstacleController>(tubes);
    SpawnProceduralObstacles(true);
}

void LevelContent::RememberCoins() { coins.Remember(track.AllSlides()); }

void LevelContent::RestorePreservedRaceContent() {
    if (track.Tubes().empty()) return;
    const Level level = GetCupMappedLevelData();
    // SpawnLevelCollectables places the full set, not just what was picked up, so every remaining
    // collectable has to go first: those directly below the track, those on lanes and those on
    // side tubes.
    if (level && level->HasCustomCollectables()) {
        CustomLevelRuntimeOptimizer::Deactivate();
        DestroyDetachedLevelCollectables();
        DestroyAllOn<CollectableController>(LaneTubes());
        DestroyAllOn<CollectableController>(track.Braids().SideTubes());
        SpawnLevelCollectables(*level);
        ActivateCustomLevelRuntimeOptimizers();
        CustomLevelRuntimeOptimizer::RefreshDistanceLod();
    } else {
        const TubeList slides = track.AllSlides();  // only races lay collectables there, in rows
        DestroyAllOn<CollectableController>({slides.begin(), slides.end()});
    }
    // Coins return only after the collectables of the last race have been cleared from the slides.
    coins.PutBack(track.AllSlides());
    if (level && !level->SpawnRandomObstacles) {
        // Clearing first stops a load still under way and makes the next spawn create a fresh
        // parent.
        obstacles.Clear();
        SpawnElementsAsync(&obstacles, level->Obstacles);
    } else {
        RestoreProceduralObstacles();
        track.Braids().RestoreBraidStrandObstacles();
        for (const Tube& slide : track.AllSlides())
            for (const Ref<MovingObstacleSingleBlade>& blade :
                 slide->Owner().FindAllBelow<MovingObstacleSingleBlade>(true))
                blade->SetBroken(false);
    }
}

// Resets the flags so that the next level gets random collectables unless it says otherwise.
// Objects already placed stay, and so does the cup map.
void LevelContent::ForgetLevel() {
    coins.Forget();
    HasCustomCollectables = false;
    _spawnRandomCollectables = true;
}

void LevelContent::Clear() {
    ForgetLevel();
    decoration.Clear();
    obstacles.Clear();
}

}  // namespace flumeway
