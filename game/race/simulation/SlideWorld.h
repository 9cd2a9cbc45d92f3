// Makes and ends tubes and lanes of the race world. DotsSlideSync is the only one that does.
#pragma once

#include "engine/space/SlideSurface.h"
#include "game/race/simulation/SlideTube.h"

namespace flumeway {

struct RaceWorld;

// One surface of a tube: a cross-section swept along a spline, or a mesh.
struct SlideSurfaceSource {
    SlideSurfaceKind Kind = SlideSurfaceKind::Ride;
    int Layer = 0;
    engine::Ref<engine::Collider> Source;
    const engine::SplineCurve* Spline = nullptr;
    engine::SlideSection Section;
    double ClipFrom = 0, ClipTo = 1;  // the part of the spline that it covers, in percents
    engine::SurfaceMesh Mesh;         // in the world; counts where it has triangles
};

class SlideWorld {
public:
    static Handle<SlideTube> CreateTube(RaceWorld& world, SlideTube tube, std::span<const SlideSurfaceSource> surfaces);
    static void DestroyTube(RaceWorld& world, Handle<SlideTube> tube);  // harmless when it is gone

    static void SetLane(RaceWorld& world, SlideLane lane);     // replaces the one with its index
    static void TrimLanes(RaceWorld& world, int count);        // racing lanes; the main chain stays
    static const SlideLane* FindLane(const RaceWorld& world, int index);
};

}  // namespace flumeway
