// The race world's copy of one tube: its course, and the surfaces that riders slide on or bounce off. All of it
// stands in world space and never changes; a tube of the scene that changed is built anew.
#pragma once

#include "engine/core/Object.h"
#include "engine/space/SplineCurve.h"
#include "game/race/simulation/Table.h"

namespace engine {
class Collider;
}

namespace flumeway {

class TubeSceneController;
enum class TubeType;
struct SlideTube;

// What bodies of the race world are, and what queries ask for.
struct SlidePhysicsCategories {
    static constexpr uint32_t Character = 1, SlideRide = 2, SlideOuterWall = 4, Contactable = 8;
};

struct SlideTubeFlags {
    enum : uint16_t {
        Booster = 1,
        Brake = 2,
        CutTube = 4,
        CutTubeEnd = 8,
        FirstTube = 16,
        FinishTube = 32,
        LaneFinishEnd = 64,
        DownwardStartOrEnd = 128,
    };
};

enum class SlideSurfaceKind : uint8_t { Ride, OuterWall };

struct SlideSurface {
    Handle<SlideTube> Tube;
    SlideSurfaceKind Kind = SlideSurfaceKind::Ride;
    int Layer = 0;
    engine::Ref<engine::Collider> Source;  // of the scene
    int Body = 0;                          // in the collision world
};

struct SlideTube {
    engine::SplineCurve Spline;  // that riders follow
    float ProgressLength = 0;    // what the tube counts for in the race
    TubeType Type{};
    uint16_t Flags = 0;
    bool Backward = false;  // riders go from the spline's end to its start
    engine::Ref<TubeSceneController> Source;
    std::vector<Handle<SlideSurface>> Surfaces;
};

// The tubes of the main chain or of one racing lane, in travel order; none where the race world has no such tube.
struct SlideLane {
    static constexpr int MainChainIndex = -1;
    int Index = MainChainIndex;
    bool IsComplete = false;  // it reaches its end
    std::vector<Handle<SlideTube>> Tubes;
};

}  // namespace flumeway
