// Small slides for tests and measurements: built without a scene.
#pragma once

#include "engine/space/SlideSurface.h"
#include "game/race/simulation/RaceWorld.h"
#include "game/race/simulation/SlideWorld.h"

#include <cmath>

namespace flumeway {

// A bend that sinks by one in ten, from the given place on; riders go towards rising z at first.
inline engine::SplineCurve Bend(engine::Vector3 from = {}, float length = 60, float turn = 30) {
    std::vector<engine::SplinePoint> points(4);
    for (int i = 0; i < 4; ++i) {
        const float part = float(i) / 3, angle = turn * part * engine::DegreesToRadians;
        points[size_t(i)].position =
            from + engine::Vector3{turn * part * part * length / 90, -0.1f * length * part, length * part} +
            engine::Vector3{engine::Sin(angle), 0, 0};
    }
    engine::SplineCurve spline;
    spline.Build(points, engine::SplineType::Hermite, 20, {});
    return spline;
}

inline engine::SlideSection HalfPipeSection(float size) {
    engine::SlideSection section = engine::SlideSection::Tube(12, 180, size, 0);
    section.offset = {0, 1, 0};
    return section;
}

// A half-pipe of 6 units across, its floor 2 units below the spline, with its outer wall below it.
inline std::vector<SlideSurfaceSource> HalfPipe(const engine::SplineCurve& spline) {
    const auto surface = [&](SlideSurfaceKind kind, float size) {
        return SlideSurfaceSource{.Kind = kind, .Layer = 9, .Shape = RideShape(spline, HalfPipeSection(size))};
    };
    return {surface(SlideSurfaceKind::Ride, 6), surface(SlideSurfaceKind::OuterWall, 6.4f)};
}

inline Handle<SlideTube> AddTube(RaceWorld& world, const engine::SplineCurve& spline, bool backward = false) {
    return SlideWorld::CreateTube(world, {.Spline = spline, .ProgressLength = spline.Length(), .Backward = backward},
                                  HalfPipe(spline));
}

}  // namespace flumeway
