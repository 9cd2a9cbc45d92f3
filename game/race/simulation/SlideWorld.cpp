#include "game/race/simulation/SlideWorld.h"

#include "engine/core/Static.h"
#include "game/race/simulation/RaceWorld.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float ColliderSampleSpacing = 1;  // metres between the rings of a surface, at least
constexpr float SeamOverlap = 0.02f;

// Null for a surface without extent.
ShapeRef MakeShape(const SlideSurfaceSource& source) {
    static const Matrix4 inPlace;
    if (!source.Mesh.indices.empty()) return Shape::Mesh(source.Mesh.positions, source.Mesh.indices);

    // A clipped surface reaches one ring further than it is drawn: riders then find no gap at the seam.
    SweepOptions options{.ringSpacing = ColliderSampleSpacing};
    if (source.ClipFrom > 0) options.clipFrom = source.Spline->Travel(source.ClipFrom, -ColliderSampleSpacing);
    if (source.ClipTo < 1) options.clipTo = source.Spline->Travel(source.ClipTo, ColliderSampleSpacing);
    static Static<SurfaceMesh> mesh;  // keeps its memory
    Sweep(*source.Spline, source.Section, options, inPlace, *mesh);

    // Neighbouring tubes overlap a little, so that nothing slips through the seam.
    const size_t ring = size_t(source.Section.Count()), vertices = mesh->positions.size();
    const Vector3 start = source.Spline->Evaluate(options.clipFrom).forward, end = source.Spline->Evaluate(options.clipTo).forward;
    for (size_t i = 0; i < ring && ring * 2 <= vertices; ++i) {
        mesh->positions[i] -= start * SeamOverlap;
        mesh->positions[vertices - 1 - i] += end * SeamOverlap;
    }
    return Shape::Mesh(mesh->positions, mesh->indices);
}

}  // namespace

Handle<SlideTube> SlideWorld::CreateTube(RaceWorld& world, SlideTube tube, std::span<const SlideSurfaceSource> sources) {
    const Handle<SlideTube> handle = world.tubes.Add(std::move(tube));
    ++world.structure;
    for (const SlideSurfaceSource& source : sources) {
        ShapeRef shape = MakeShape(source);
        if (!shape) continue;
        const Handle<SlideSurface> surface = world.surfaces.Add({handle, source.Kind, source.Layer, source.Source});
        const uint32_t category = source.Kind == SlideSurfaceKind::Ride ? SlidePhysicsCategories::SlideRide
                                                                        : SlidePhysicsCategories::SlideOuterWall;
        world.surfaces.Find(surface)->Body = world.collisions.Add({.shape = std::move(shape),
                                                                   .filter = {category, SlidePhysicsCategories::Character},
                                                                   .user = BodyOwner{.surface = surface}.User()});
        world.tubes.Find(handle)->Surfaces.push_back(surface);
    }
    return handle;
}

void SlideWorld::DestroyTube(RaceWorld& world, Handle<SlideTube> handle) {
    const SlideTube* const tube = world.tubes.Find(handle);
    if (!tube) return;
    for (const Handle<SlideSurface> surface : tube->Surfaces) {
        world.collisions.Remove(world.surfaces.Find(surface)->Body);
        world.surfaces.Remove(surface);
    }
    world.tubes.Remove(handle);
    ++world.structure;
}

const SlideLane* SlideWorld::FindLane(const RaceWorld& world, int index) {
    for (const SlideLane& lane : world.lanes)
        if (lane.Index == index) return &lane;
    return nullptr;
}

void SlideWorld::SetLane(RaceWorld& world, SlideLane lane) {
    if (const SlideLane* const known = FindLane(world, lane.Index)) {
        world.lanes[size_t(known - world.lanes.data())] = std::move(lane);
        return;
    }
    world.lanes.push_back(std::move(lane));
    ++world.structure;
}

void SlideWorld::TrimLanes(RaceWorld& world, int count) {
    if (std::erase_if(world.lanes, [count](const SlideLane& lane) { return lane.Index >= count; })) ++world.structure;
}

}  // namespace flumeway
