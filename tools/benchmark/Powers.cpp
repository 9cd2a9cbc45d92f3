// What the powers cost: a whole race with and without tiers, and the worst frame of each power-up.
#include "engine/core/Time.h"
#include "game/debug/PowerSteps.h"
#include "tests/support/PowerRide.h"

#include <benchmark/benchmark.h>

namespace {

using namespace flumeway;

// A function of its own, for profilers to measure it without the start of the game.
[[gnu::noinline]] void RideToThePool(const Ride& ride, bool firesSharks) {
    engine::Task<> tap;
    ride.Until([&] {
        if (firesSharks && tap.IsOver() && PowerSteps::AwaitsDoubleTap()) tap = PowerSteps::DoubleTap();
        return Ride::Player().enteredPool();
    });
    benchmark::ClobberMemory();
}

// 0: without tiers; 1: with them, the bar left full; 2: every shark is fired.
// Also for each second raced, as tiers make the race shorter.
void WholeRaceWithTiers(benchmark::State& state) {
    double raced = 0, spent = 0;
    for (auto _ : state) {
        const PowerRide ride(state.range(0) ? PowerWay::Tiers : PowerWay::Gauge, 1.0f / 60);
        PowerRide::SkipTutorial();
        PowerTiersRuntime::Instance()->Progress().Data.Level = 30;
        ride.Start();
        const double start = Time::ThreadMilliseconds();
        RideToThePool(ride, state.range(0) == 2);
        spent += Time::ThreadMilliseconds() - start;
        raced += RaceDeterminism::Time();
    }
    state.counters["ms_a_race"] = spent / double(state.iterations());
    state.counters["ms_a_raced_second"] = spent / raced;
}
BENCHMARK(WholeRaceWithTiers)->DenseRange(0, 2)->Unit(benchmark::kMillisecond)->Iterations(5);

void FirstUseOfAPowerUp(benchmark::State& state) {
    const PowerUpType type = PowerUpType(state.range(0));
    double worst = engine::Infinity;  // of the calmest run
    for (auto _ : state) {
        const PowerRide ride(PowerWay::Gauge, 1.0f / 60);
        ride.Start();
        ride.Wait(2);
        double longest = 0;
        for (int frame = 0; frame < 120; ++frame) {
            const double start = Time::ThreadMilliseconds();
            if (frame == 0 && type != PowerUpType::None) Ride::Player().PowerUpTriggered(type);
            ride.Frame();
            longest = std::max(longest, Time::ThreadMilliseconds() - start);
        }
        worst = std::min(worst, longest);
    }
    state.SetLabel(std::string(engine::EnumName(type)));
    state.counters["worst_frame_ms"] = worst;
}
BENCHMARK(FirstUseOfAPowerUp)->DenseRange(0, 8)->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace
