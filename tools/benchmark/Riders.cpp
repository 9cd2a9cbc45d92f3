// A race of nine riders from the start into the pool, as fast as one core can.
#include "tools/benchmark/SkyRoutes.h"

#include <benchmark/benchmark.h>

namespace {

void WholeRace(benchmark::State& state) {
    double raced = 0;
    for (auto _ : state) {
        state.PauseTiming();
        {
            const flumeway::Ride ride(11);
            state.counters["in_the_air"] = flumeway::DrawSameSkyRoutes(ride);
            ride.Start();
            state.ResumeTiming();
            ride.Until([] { return flumeway::Ride::Player().enteredPool(); });
            raced += flumeway::RaceDeterminism::Time();
            state.PauseTiming();
        }
        state.ResumeTiming();
    }
    state.counters["x_real_time"] = benchmark::Counter(raced, benchmark::Counter::kIsRate);
}
BENCHMARK(WholeRace)->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
