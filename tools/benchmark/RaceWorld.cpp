// One physics step of the race world with nine racers: on their slides, and in the air among walls.
#include "tests/game/race_simulation/Slides.h"

#include "engine/core/Random.h"
#include "game/race/simulation/ContactWorld.h"

#include <benchmark/benchmark.h>

using namespace engine;
using namespace flumeway;

namespace {

constexpr int Racers = 9, Tubes = 100, Triggers = 500;
constexpr float TubeLength = 40;

// Three slides beside each other, with triggers along them.
struct Track {
    RaceWorld world;
    std::vector<Handle<SlideTube>> tubes;
    std::vector<Handle<ContactProxy>> boxes;

    Track() {
        Random::Seed(1);
        for (int i = 0; i < Tubes; ++i) {
            const float along = float(i / 3) * TubeLength;
            tubes.push_back(AddTube(world, Bend({float(i % 3) * 35, -along / 10, along}, TubeLength, 0)));
        }
        for (int i = 0; i < Triggers; ++i) {
            const float along = Random::Range(0.0f, TubeLength * Tubes / 3);
            const Vector3 place{float(i % 3) * 35 + Random::Range(-2.5f, 2.5f), -along / 10 - 1, along};
            ContactWorld::CreateProxy(world, {.IsTrigger = true, .Enabled = true}, Shape::Box({}, {1, 1, 1}), {place, {}});
        }
        world.BuildCollisions();
    }
    Racer& Add(int i) {
        Racer& racer = *world.racers.Find(world.racers.Add({}));
        SlideFlyer& flyer = racer.Flyer;
        flyer.Active = true;
        flyer.TubeSensor = Shape::Box({}, {1, 2, 3});
        flyer.SphereRadius = 1.5f;
        flyer.BoxLayerMask = flyer.SphereLayerMask = ~0u;
        boxes.push_back(ContactWorld::CreateProxy(world, {.IsTrigger = true, .Enabled = true, .Owner = {uint32_t(i), 1}},
                                                  Shape::Box({}, {1, 2, 3}), {}));
        flyer.SelfProxy = boxes.back();
        return racer;
    }
    void Step() {
        world.StepRiders();
        world.racers.Each([&](Handle<Racer> handle, Racer& racer) {
            if (!racer.Flyer.Simulated) racer.Flyer.Position = racer.Pose.VisualPosition;
            ContactWorld::MoveProxy(world, boxes[handle.index], {racer.Flyer.Position, racer.Flyer.Rotation});
        });
        world.BuildCollisions();
        world.StepFlight();
    }
};

void RaceWorldRiding(benchmark::State& state) {
    Track track;
    for (int i = 0; i < Racers; ++i) {
        track.Add(i).Rider = {.Percent = 0.1 * i, .Speed = 25, .Moving = true, .TargetRoll = 10.0f * float(i - 4), .RollRate = 5,
                              .YawSmoothRate = 18, .NormalReactionRate = 15};
        track.world.racers.Find({uint32_t(i), 1})->Rider.Tube = track.tubes[size_t(i)];
    }
    for (auto _ : state) {
        track.Step();
        track.world.racers.Each([&](Handle<Racer>, Racer& racer) {
            SlideRider& rider = racer.Rider;
            if (rider.Percent < 1) return;
            rider.Percent = 0;
            rider.Tube = track.tubes[(rider.Tube.index + 3) % 99];
        });
    }
}
BENCHMARK(RaceWorldRiding)->Unit(benchmark::kMicrosecond);

void RaceWorldFlying(benchmark::State& state) {
    Track track;
    for (int i = 0; i < Racers; ++i) {
        SlideFlyer& flyer = track.Add(i).Flyer;
        flyer.Simulated = flyer.WallColliderEnabled = flyer.UseGravity = true;
        flyer.Gravity = {0, -10, 0};
    }
    int step = 0;
    for (auto _ : state) {
        if (step++ % 100 == 0) {
            track.world.racers.Each([&](Handle<Racer>, Racer& racer) {
                const float along = Random::Range(0.0f, 1100.0f);
                racer.Flyer.Position = {Random::Range(0.0f, 70.0f), -along / 10 + 4, along};
                racer.Flyer.Velocity = {Random::Range(-5.0f, 5.0f), 0, 40};
            });
        }
        track.Step();
    }
}
BENCHMARK(RaceWorldFlying)->Unit(benchmark::kMicrosecond);

}  // namespace
