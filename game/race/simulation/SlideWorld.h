// Makes and ends tubes and lanes of the race world. DotsSlideSync is the only one that does.
#pragma once

#include "engine/space/Shape.h"
#include "game/race/simulation/SlideTube.h"

namespace flumeway {

struct RaceWorld;

// One surface of a tube.
struct SlideSurfaceSource {
    SlideSurfaceKind Kind = SlideSurfaceKind::Ride;
    int Layer = 0;
    engine::Ref<engine::Collider> Source;
    engine::ShapeRef Shape;  // none for a surface without extent
    engine::Pose Place;      // of the shape
};

class SlideWorld {
public:
    static Handle<SlideTube> CreateTube(RaceWorld& world, SlideTube tube, std::span<const SlideSurfaceSource> surfaces);
    static void DestroyTube(RaceWorld& world, Handle<SlideTube> tube);  // harmless when it is gone

    static void SetLane(RaceWorld& world, SlideLane lane);  // replaces the one with its index
    static void TrimLanes(RaceWorld& world, int count);     // racing lanes; the main chain stays
    static const SlideLane* FindLane(const RaceWorld& world, int index);
};

}  // namespace flumeway
