// One physics step of a race with nine riders, 100 tubes and 500 triggers, scene and race world together: on the
// slides, below 50 us; in the air among walls, below 100 us. The counter tells the part of the race world's stages.
#include "tests/support/RaceScene.h"

#include "engine/core/Profiler.h"
#include "engine/core/Random.h"

#include <benchmark/benchmark.h>

using namespace engine;
using namespace flumeway;

namespace {

// Both benchmarks build the same BigRace and then time single steps of it, once with riders
// steered along the slides and once with bots thrown into the air. Its construction resets the
// loop, the clock and the random numbers, fills the scene and only then turns measuring on. Report
// has to follow the timed loop, since it divides what the markers gathered by the iterations and
// then turns measuring off.
constexpr int Riders = 9, Tubes = 100, Triggers = 500;

struct CleanStart {
    CleanStart() {
        Loop::Restart();
        Time::UseManualClock(0);
        Random::Seed(1);
        DotsRaceSimulation::PrepareForRace();
    }
};

struct BigRace {
    // Declared before the scene and so constructed before it: the scene is built on a restarted
    // loop with Random already seeded.
    CleanStart start;
    RaceScene scene;

    BigRace() {
        for (int i = 0; i < Tubes; ++i) scene.AddTube();
        // One every 30 * 100 / 500 = 6 units, from 0 to 2,994.
        for (int i = 0; i < Triggers; ++i)
            scene.AddTrigger("Coin", scene.PlaceAt(float(i) * 30 * Tubes / Triggers, Random::Range(-2.0f, 2.0f)));
        scene.AddRider<TestPlayer>(25, 0);
        for (int i = 1; i < Riders; ++i) scene.AddRider<TestBot>(25, size_t(i / 3), 0.1 * i);
        // Taken before measuring begins, so that the markers leave these steps out.
        Steps(5);
        ProfilerMarker::Measure(true);
    }
    void Report(benchmark::State& state) const {
        double seconds = 0;
        for (const ProfilerMarker* marker : ProfilerMarker::All())
            if (marker->Name().starts_with("DotsRace.")) seconds += marker->Seconds();
        state.counters["race_world_us"] = seconds * 1e6 / double(state.iterations());
        ProfilerMarker::Measure(false);
        Loop::Restart();
    }
};

void RaceStepRiding(benchmark::State& state) {
    BigRace race;
    float turn = 0;
    for (auto _ : state) {
        turn += 0.02f;
        for (const Ref<CharController>& rider : race.scene.riders) rider->SetCurrentRotation(40 * Sin(turn));
        Steps(1);
    }
    race.Report(state);
}
BENCHMARK(RaceStepRiding)->Unit(benchmark::kMicrosecond);

void RaceStepFlying(benchmark::State& state) {
    BigRace race;
    int step = 0;
    for (auto _ : state) {
        // True on the first pass too, so no step is timed before a launch.
        if (step++ % 100 == 0) {
            // Rider 0 is the TestPlayer, so the cast to TestBot holds only from 1 on.
            for (size_t i = 1; i < race.scene.riders.size(); ++i) {
                TestBot& bot = static_cast<TestBot&>(*race.scene.riders[i]);
                bot.charRigidContainer->SetPosition(race.scene.PlaceAt(Random::Range(0.0f, 2500.0f)) +
                                                    Vector3{0, 5, 0});
                RaceScene::Launch(bot, {Random::Range(-5.0f, 5.0f), 0, 40});
            }
        }
        Steps(1);
    }
    race.Report(state);
}
BENCHMARK(RaceStepFlying)->Unit(benchmark::kMicrosecond);

}  // namespace
