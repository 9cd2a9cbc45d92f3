// Small slides for tests and measurements: built without a scene.
#pragma once

#include "game/race/simulation/RaceWorld.h"
#include "game/race/simulation/SlideWorld.h"

#include <cmath>

namespace flumeway {

// A bend that sinks by one in ten, from the given place on; riders go towards rising z at first.
inline engine::SplineCurve Bend(engine::Vector3 from = {}, float length = 60, float turn = 30) {
    std::vector<engine::SplinePoint> points(4);
    for (int i = 0; i < 4; ++i) {
        const float part = float(i) / 3, angle = turn * part * engine::DegreesToRadians;
        points[size_t(i)].position = from + engine::Vector3{turn * part * part * length / 90, -0.1f * length * part, length * part} +
                                     engine::Vector3{engine::Sin(angle), 0, 0};
    }
    engine::SplineCurve spline;
    spline.Build(points, engine::SplineType::Hermite, 20, {});
    return spline;
}

// A half-pipe of 6 units across, its floor 2 units below the spline, with its outer wall below it.
inline std::vector<SlideSurfaceSource> HalfPipe(const engine::SplineCurve& spline) {
    SlideSurfaceSource ride{.Kind = SlideSurfaceKind::Ride, .Layer = 9, .Spline = &spline};
    ride.Section = engine::SlideSection::Tube(12, 180, 6, 0);
    ride.Section.offset = {0, 1, 0};
    SlideSurfaceSource wall = ride;
    wall.Kind = SlideSurfaceKind::OuterWall;
    wall.Section = engine::SlideSection::Tube(12, 180, 6.4f, 0);
    wall.Section.offset = ride.Section.offset;
    return {ride, wall};
}

inline Handle<SlideTube> AddTube(RaceWorld& world, const engine::SplineCurve& spline, bool backward = false) {
    return SlideWorld::CreateTube(world, {.Spline = spline, .ProgressLength = spline.Length(), .Backward = backward}, HalfPipe(spline));
}

}  // namespace flumeway
