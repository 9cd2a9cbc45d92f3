/*
 * Keeps the tubes, surfaces, collision bodies and lanes of a race world in step. A tube lists its
 * surfaces by handle, a surface names its tube and its body, and the body carries the surface's
 * handle as user data, so a hit on a body can be led back to its tube. CreateTube builds these
 * links and DestroyTube takes them down in the opposite direction. The world's structure counter
 * goes up when a tube or lane is added or removed, but not when SetLane replaces a lane.
 */
#include "game/race/simulation/SlideWorld.h"

#include "game/race/simulation/RaceWorld.h"

namespace flumeway {

using namespace engine;

Handle<SlideTube> SlideWorld::CreateTube(RaceWorld& world, SlideTube tube,
                                         std::span<const SlideSurfaceSource> sources) {
    const Handle<SlideTube> handle = world.tubes.Add(std::move(tube));
    ++world.structure;
    for (const SlideSurfaceSource& source : sources) {
        // A source without a shape gets no record at all, so the tube's Surfaces can be shorter
        // than the sources and places in the two need not match.
        if (!source.Shape) continue;
        const Handle<SlideSurface> surface = world.surfaces.Add({handle, source.Kind, source.Layer, source.Source});
        const uint32_t category = source.Kind == SlideSurfaceKind::Ride ? SlidePhysicsCategories::SlideRide
                                                                        : SlidePhysicsCategories::SlideOuterWall;
        // The surface is added before its body because the body's user data needs the finished
        // handle. The record is then looked up by handle, as Add returns no pointer.
        world.surfaces.Find(surface)->Body =
            world.collisions.Add({.shape = source.Shape,
                                  .pose = source.Place,
                                  .filter = {category, SlidePhysicsCategories::Character},
                                  .user = BodyOwner{.surface = surface}.User()});
        world.tubes.Find(handle)->Surfaces.push_back(surface);
    }
    return handle;
}

void SlideWorld::DestroyTube(RaceWorld& world, Handle<SlideTube> handle) {
    // This pointer holds through the loop because only surfaces and bodies are removed there; the
    // tube goes last, since its list drives the loop.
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
        // FindLane gives a const pointer into the vector, so its distance from the start is the
        // place to overwrite. That place need not equal lane.Index, as lanes lie in the order they
        // were added.
        world.lanes[size_t(known - world.lanes.data())] = std::move(lane);
        return;
    }
    world.lanes.push_back(std::move(lane));
    ++world.structure;
}

void SlideWorld::TrimLanes(RaceWorld& world, int count) {
    // With a count of 2, lanes 0 and 1 stay and 2 and up go, as do gaps in the numbering; a
    // negative index stays for any count from 0 up. The counter moves only if something was
    // erased.
    if (std::erase_if(world.lanes, [count](const SlideLane& lane) { return lane.Index >= count; })) ++world.structure;
}

}  // namespace flumeway
