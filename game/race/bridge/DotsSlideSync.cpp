/*
 * Turns the scene's tubes into slides of the race world, and keeps the lanes, which are ordered
 * lists of those slides, in line with the level generator. MarkDirty queues a tube; Sync then
 * drops slides whose tube is gone, builds the queued tubes that are active and refills the lanes.
 * Building comes before the lanes because these are filled with the handles it makes. The
 * _lanesDirty mark links the two: making or forgetting a slide sets it, as does a change in the
 * generator's lists, and SyncLanes clears it.
 */
#include "game/race/bridge/DotsSlideSync.h"

#include "engine/picture/Mesh.h"
#include "engine/space/Collider.h"
#include "engine/space/SlideGenerator.h"
#include "game/race/simulation/SlideWorld.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

constexpr std::string_view RideSurfaceTag = "tube", OuterWallTag = "tubeOuter";
constexpr int TubeLayer = 9;

// A ride surface needs both layer and tag, whereas an outer wall is known by its tag alone.
bool IsRideSurface(const SceneObject& object) { return object.Layer() == TubeLayer && object.HasTag(RideSurfaceTag); }

uint16_t FlagsOf(const TubeSceneController& tube) {
    using Flags = SlideTubeFlags;
    // One tube can carry several flags at once, so a booster that is also the first tube has both
    // bits set.
    int flags = 0;
    if (tube.isBooster) flags |= Flags::Booster;
    if (tube.isBrake) flags |= Flags::Brake;
    if (tube.isCutTube) flags |= Flags::CutTube;
    if (tube.isCutTubeEnd) flags |= Flags::CutTubeEnd;
    if (tube.isFirstScene) flags |= Flags::FirstTube;
    if (tube.isFinishScene) flags |= Flags::FinishTube;
    if (tube.isLaneFinishEnd) flags |= Flags::LaneFinishEnd;
    if (tube.isDownwardStartOrEnd) flags |= Flags::DownwardStartOrEnd;
    return uint16_t(flags);
}

// Where strands of a braid meet, the slide is a mesh of its own.
void AddJunction(const TubeSceneController& tube, std::vector<SlideSurfaceSource>& surfaces) {
    const Ref<SceneObject> junction = tube.isBraidStrand ? tube.Owner().Find("Junction") : nullptr;
    if (!junction || !junction->IsActiveInTree() || !IsRideSurface(*junction)) return;
    const Ref<MeshCollider> collider = junction->GetComponent<MeshCollider>();
    if (!collider || !collider->IsEnabled() || !collider->GetMesh()) return;
    std::vector<Vector3> vertices;
    // These vertices are in world coordinates, so the surface is given no place. Swept surfaces
    // differ: their shape is relative to the tube, whose pose goes along with it.
    for (const Vector3 vertex : collider->GetMesh()->Data().vertices) vertices.push_back(junction->ToWorld(vertex));
    surfaces.push_back({.Layer = junction->Layer(),
                        .Source = collider,
                        .Shape = Shape::Mesh(vertices, collider->GetMesh()->Data().indices)});
}

std::vector<SlideSurfaceSource> SweptSurfacesOf(const TubeSceneController& tube) {
    std::vector<SlideSurfaceSource> surfaces;
    for (const Ref<SlideGenerator>& generator : tube.Owner().FindAllBelow<SlideGenerator>()) {
        const SceneObject& object = generator->Owner();
        const bool isRide = IsRideSurface(object);
        // The shape comes from the generator, but the collider still decides whether the surface
        // counts, and is kept as its source.
        const Ref<MeshCollider> collider = object.GetComponent<MeshCollider>();
        if (!(isRide || object.HasTag(OuterWallTag)) || !collider || !collider->IsEnabled() || !generator->spline)
            continue;
        surfaces.push_back({.Kind = isRide ? SlideSurfaceKind::Ride : SlideSurfaceKind::OuterWall,
                            .Layer = object.Layer(),
                            .Source = collider,
                            .Shape = generator->RideShapeWithin(tube.Owner()),
                            .Place = {tube.Owner().Position(), tube.Owner().Rotation()}});
    }
    return surfaces;
}

// While tubes are laid one by one; the sync then has next to nothing to do.
void PrepareShapes(const TubeSceneController& tube) { SweptSurfacesOf(tube); }

}  // namespace

Handle<SlideTube> DotsSlideSync::TryGetTubeEntity(Ref<TubeSceneController> source) const {
    const auto known =
        std::find_if(tubes.begin(), tubes.end(), [&](const Tube& tube) { return tube.source == source; });
    return source && known != tubes.end() ? known->slide : Handle<SlideTube>{};
}

void DotsSlideSync::MarkDirty(Ref<TubeSceneController> tube) {
    if (!tube) return;
    if (std::find(_dirtyTubes.begin(), _dirtyTubes.end(), tube) == _dirtyTubes.end()) _dirtyTubes.push_back(tube);
    // Done even for a tube that is already queued, since its geometry may have changed again.
    PrepareShapes(*tube);
}

void DotsSlideSync::Release(RaceWorld& world, Ref<TubeSceneController> source) {
    // It must leave the queue as well, or the next Sync would build the tube anew.
    std::erase(_dirtyTubes, source);
    Forget(world, [&](const Tube& tube) { return tube.source == source; });
}

template <typename Test>
void DotsSlideSync::Forget(RaceWorld& world, Test test) {
    // The test destroys slides as it goes, which works because erase_if asks exactly once for each
    // element.
    const size_t gone = std::erase_if(tubes, [&](const Tube& tube) {
        const bool goes = test(tube);
        if (goes) SlideWorld::DestroyTube(world, tube.slide);
        return goes;
    });
    if (gone) _lanesDirty = true;
}

void DotsSlideSync::Sync(RaceWorld& world) {
    Forget(world, [](const Tube& tube) { return !tube.source; });
    // BuildDirtyTubes uses the queued tubes without checking them, so those that were destroyed
    // while waiting go first.
    std::erase(_dirtyTubes, nullptr);
    BuildDirtyTubes(world);
    SyncLanes(world);
}

void DotsSlideSync::BuildDirtyTubes(RaceWorld& world) {
    // An empty queue ends here too, as none_of is true for an empty range.
    if (std::ranges::none_of(_dirtyTubes, [](const auto& tube) { return tube->Owner().IsActiveInTree(); })) return;
    std::vector<Ref<TubeSceneController>> waiting;
    // The queue is taken out whole, because Release erases from _dirtyTubes and would otherwise
    // change the list under this loop.
    for (const Ref<TubeSceneController>& tube : std::exchange(_dirtyTubes, {})) {
        if (!tube->Owner().IsActiveInTree()) {
            waiting.push_back(tube);
            continue;
        }
        Release(world, tube);
        // One sample alone spans no stretch of slide. Such a tube has already lost its old slide
        // and stays without one until it is marked dirty again.
        if (!tube->splineComputer || tube->splineComputer->Curve().Samples().size() < 2) continue;
        const SlideTube slide{.Spline = tube->splineComputer->Curve(),
                              .ProgressLength = tube->Length(),
                              .Type = tube->GetTubeType(),
                              .Flags = FlagsOf(*tube),
                              .Backward = tube->IsBackward(),
                              .Source = tube};
        std::vector<SlideSurfaceSource> surfaces = SweptSurfacesOf(*tube);
        AddJunction(*tube, surfaces);
        tubes.push_back({tube, SlideWorld::CreateTube(world, slide, surfaces)});
        // The lanes still hold the handle of the slide that was replaced, so they must be refilled
        // even if the generator's lists are the same.
        _lanesDirty = true;
    }
    _dirtyTubes = std::move(waiting);
}

void DotsSlideSync::SyncLanes(RaceWorld& world) {
    const Ref<LevelManager> level = LevelManager::Registered();
    // Leaving here keeps _lanesDirty as it is, so the work waits until there is a level.
    if (!level || !level->LevelGenerator) return;
    SceneManager* const generator = level->DefaultLevelGenerator.Get();
    const int laneCount = generator ? generator->LaneCount() : 0;
    static const TubeList none;

    // visit(index, tubes, complete) for the main chain and each racing lane.
    const auto eachLane = [&](auto visit) {
        visit(SlideLane::MainChainIndex, level->LevelGenerator->Tubes(), bool(level->LevelGenerator->FinishTube()));
        for (int i = 0; i < laneCount; ++i) {
            // A missing lane is visited as an empty one, so that each signature keeps its
            // position.
            const TubeList* const lane = generator->GetLaneSequence(i);
            visit(i, lane ? *lane : none, generator->IsLaneComplete(i));
        }
    };
    size_t seen = 0;
    eachLane([&](int, const TubeList& list, bool isComplete) {
        // Length, both ends and completeness stand for the whole list, which spares comparing
        // every tube. When A B C becomes B C D the length stays 3, but both ends differ.
        const LaneSignature now{list.size(), list.empty() ? ObjectId{} : list.front().GetKey().id,
                                list.empty() ? ObjectId{} : list.back().GetKey().id, isComplete};
        // No list has this length, so a lane seen for the first time differs from its signature
        // and marks the lanes dirty.
        if (seen == _laneSignatures.size()) _laneSignatures.push_back({~size_t{}});
        if (!(_laneSignatures[seen] == now)) _lanesDirty = true;
        _laneSignatures[seen++] = now;
    });
    // Fewer lanes than before count as a change too: with 3 seen and 5 stored, the last 2
    // signatures are cut off.
    if (seen != _laneSignatures.size()) _lanesDirty = true;
    _laneSignatures.resize(seen);
    if (!_lanesDirty) return;

    _lanesDirty = false;
    eachLane([&](int index, const TubeList& list, bool isComplete) {
        SlideLane lane{index, isComplete};
        // A tube without a slide gives an empty handle that holds its place in the lane; building
        // it later sets _lanesDirty and fills the gap.
        for (const Ref<TubeSceneController>& tube : list) lane.Tubes.push_back(TryGetTubeEntity(tube));
        SlideWorld::SetLane(world, std::move(lane));
    });
    SlideWorld::TrimLanes(world, laneCount);
    world.tubes.Each([](Handle<SlideTube>, SlideTube& tube) {
        // Flags were read when the slide was built; reading them again picks up marks set on the
        // tube since then.
        if (tube.Source) tube.Flags = FlagsOf(*tube.Source);
    });
}

}  // namespace flumeway
