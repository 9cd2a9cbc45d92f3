// A cup's first round: 32 riders from the start into the pool, and the longest frame on the way to its start.
#include "engine/core/Time.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "tests/support/PowerRide.h"
#include "tools/benchmark/SkyRoutes.h"

#include <benchmark/benchmark.h>

namespace {

using namespace flumeway;

void GoToSecondCup(const Ride& ride, bool withRoulette) {
    PowerRide::SkipTutorial();  // it would hold the race until a double tap
    CupManager::Instance()->CompleteCurrentCup();
    CupRouletteManager::wasCurrentCupFailedOrLeft = !withRoulette;
    GameManager::Instance()->OpenMenu();
    ride.Until(GameManager::IsMainMenuTransitionFinished);
}

void WholeRound(benchmark::State& state) {
    double raced = 0;
    for (auto _ : state) {
        state.PauseTiming();
        {
            const Ride ride(0);
            GoToSecondCup(ride, false);
            state.counters["in_the_air"] = DrawSameSkyRoutes(ride);
            ride.Start();
            state.counters["riders"] = double(RaceManager::Instance()->RacingCharacters().size());
            state.ResumeTiming();
            ride.Until([] { return Ride::Player().enteredPool(); });
            raced += RaceDeterminism::Time();
            state.PauseTiming();
        }
        state.ResumeTiming();
    }
    state.counters["x_real_time"] = benchmark::Counter(raced, benchmark::Counter::kIsRate);
}
BENCHMARK(WholeRound)->Unit(benchmark::kMillisecond)->Iterations(5);

// Behind the roulette, with no cover over it, another world is loaded and 31 rivals are placed.
void RouletteToStart(benchmark::State& state) {
    double longest = 0;
    for (auto _ : state) {
        const Ride ride(0);
        GoToSecondCup(ride, true);
        engine::SetWorkersInline(false);
        GameManager::Instance()->GameStartFromMainMenuBtn();
        while (!GameManager::GameStarted()) {
            const double before = engine::Time::ThreadMilliseconds();
            ride.Frame();
            longest = std::max(longest, engine::Time::ThreadMilliseconds() - before);
        }
    }
    state.counters["longest_frame_ms"] = longest;
}
BENCHMARK(RouletteToStart)->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace
