/*
 * Takes a snapshot of the race's surroundings for route planning. The constructor reads the level
 * seed, the pool, the lanes, the side strands, the pads, the points to keep clear of and the cups,
 * each into its own field, and the getters serve only those fields. Lanes must be built before the
 * keep-outs, because these are measured along the first lane. The pool is kept as one box, which
 * is widened on request for planning and left as it is for landing.
 */
#include "game/race/skyroutes/SceneManagerSkyRouteLevelView.h"

#include "engine/picture/Renderer.h"
#include "engine/space/Collider.h"
#include "game/race/braids/BraidCatalog.h"
#include "game/race/flow/mechanics/AirBoosters.h"
#include "game/race/flow/mechanics/NearTubeSpawnManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/SkyLaneBuilder.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

// The surface of the finish pool, as well as the pool can tell.
std::optional<Bounds> GetRawPoolBounds() {
    constexpr const char* POOL_TOP_WATER_NAME = "topWater hole";
    constexpr Vector3 FALLBACK_POOL_SIZE{40, 2, 50};
    const Ref<PoolController> pool = GameManager::Instance()->poolController;
    // Without a pool or its water the result stays empty, and both pool getters return false.
    if (!pool || !pool->PoolWater) return {};
    Bounds surface;
    if (pool->TryGetWaterSurfaceBounds(surface)) return surface;
    const Ref<SceneObject> top = pool->PoolWater->Find(POOL_TOP_WATER_NAME);
    Ref<Renderer> renderer = top ? top->GetComponent<Renderer>() : nullptr;
    if (!renderer) renderer = pool->PoolWater->FindBelow<Renderer>();
    // The last resort is a fixed box at the water's position. It is halved because Bounds takes
    // extents: 40 by 2 by 50 becomes 20, 1 and 25.
    return renderer ? renderer->WorldBounds() : Bounds{pool->PoolWater->Position(), FALLBACK_POOL_SIZE * 0.5f};
}

SkyPadInfo PadOf(const SceneObject& object, float yForce) {
    SkyPadInfo pad{object.Position(), object.Forward(), yForce, {}, object.Rotation()};
    // Without a box the pad keeps the object's own position and empty half extents.
    if (const Ref<BoxCollider> box = object.GetComponent<BoxCollider>()) {
        pad.position = object.ToWorld(box->Center());
        pad.halfExtents = box->Size() * object.WorldScale() * 0.5f;
    }
    return pad;
}

}  // namespace

SceneManagerSkyRouteLevelView::SceneManagerSkyRouteLevelView(SceneManager& track, const FlyingRouteRules& rules)
    : _levelSeed(LevelRandom::Seed()),
      _poolLandingBounds(GetRawPoolBounds()),
      _poolInflation(Vector3{1, 0, 1} * Max(0.0f, rules.poolPlanningBoundsInflate)) {
    BuildLanes(track);
    BuildSideStrands(track);
    BuildPads();
    BuildKeepOuts(rules);
    ReadCups();
}

// A lane without slides is left out, and the next one takes its number.
void SceneManagerSkyRouteLevelView::BuildLanes(SceneManager& track) {
    // A track with one lane skips the loop and is built from Tubes() below.
    for (int i = 0; track.LaneCount() > 1 && i < track.LaneCount(); ++i) {
        const TubeList* const tubes = track.GetLaneSequence(i);
        SkyLane lane = SkyLaneBuilder::Build(int(_lanes.size()), tubes ? *tubes : TubeList());
        if (lane.Count() > 0) _lanes.push_back(std::move(lane));
    }
    // Guarantees at least one lane, which AddKeepOutAtPercent needs for front(). That lane may
    // still have no samples.
    if (_lanes.empty()) _lanes.push_back(SkyLaneBuilder::Build(0, track.Tubes()));
}

// On a junction they are still the floor of the main track.
void SceneManagerSkyRouteLevelView::BuildSideStrands(SceneManager& track) {
    TubeList apart;
    for (const Ref<TubeSceneController>& tube : track.Braids().SideTubes())
        if (!tube->GetBraidSegment() || !tube->GetBraidSegment()->HasJunction()) apart.push_back(tube);
    // -1 lies outside the lane numbers, which start at 0.
    _sideStrands = SkyLaneBuilder::Build(-1, apart);
}

void SceneManagerSkyRouteLevelView::BuildPads() {
    for (const Ref<SceneObject>& object : NearTubeSpawnManager::Instance()->SpawnedObjects()) {
        const Ref<BouncePad> pad = object ? object->GetComponent<BouncePad>() : nullptr;
        if (pad) _pads.push_back(PadOf(*object, pad->YForce()));
    }
}

// Power-ups and the chest's key lie on the first lane.
void SceneManagerSkyRouteLevelView::BuildKeepOuts(const FlyingRouteRules& rules) {
    const int steps = rules.staticPowerUpSteps;
    // At least one point is added, even for 0 steps. Three steps from 20 to 80 percent give the
    // fractions 0, 0.5 and 1, so 20, 50 and 80. Below two steps the fraction is fixed at 0, as
    // steps - 1 would divide by zero.
    for (int i = 0; i < Max(steps, 1); ++i)
        AddKeepOutAtPercent(Lerp(float(rules.staticPowerUpStartPercent), float(rules.staticPowerUpEndPercent),
                                 steps < 2 ? 0 : float(i) / float(steps - 1)));
    AddKeepOutAtPercent(float(rules.chestKeyPercent));
}

void SceneManagerSkyRouteLevelView::AddKeepOutAtPercent(float percent) {
    const std::vector<SkyLaneSample>& samples = _lanes.front().samples;
    if (samples.empty()) return;
    const float distance = _lanes.front().Length() * percent / 100;
    // Needs samples in ascending order of distance. The point snaps to the first sample at or past
    // the distance: at 25 percent of a length of 400, with samples at 96 and 104, it is the one at
    // 104. Past the end it is the last sample.
    const auto found = std::ranges::lower_bound(samples, distance, {}, &SkyLaneSample::distance);
    _keepOuts.push_back((found == samples.end() ? samples.back() : *found).position);
}

void SceneManagerSkyRouteLevelView::ReadCups() {
    const std::optional<RaceInCups>& race = RaceInCups::Current();
    // Outside the cups the fields keep their defaults: index 0, count 0, iteration 1.
    if (!race) return;
    _cupIndex = race->cupIndex;
    _cupCount = int(race->racesOfCups.size());
    _cupIteration = race->pass;
}

bool SceneManagerSkyRouteLevelView::TryGetPoolLandingBounds(Bounds& bounds) const {
    bounds = _poolLandingBounds.value_or(Bounds());
    return _poolLandingBounds.has_value();
}

bool SceneManagerSkyRouteLevelView::TryGetPoolBounds(Bounds& bounds) const {
    if (!TryGetPoolLandingBounds(bounds)) return false;
    // Only the caller's copy grows, and by the inflation on each side: 5 makes it 10 wider along x
    // and z, while the height stays.
    bounds.extents += _poolInflation;
    return true;
}

}  // namespace flumeway
