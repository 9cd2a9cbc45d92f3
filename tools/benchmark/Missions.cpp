// One report, with all slots, the event and the skins' missions listening. Nothing completes.
#include "tests/support/MissionGame.h"

#include <benchmark/benchmark.h>

namespace {

// A kind that nobody waits for, and one that a slot and three skins count.
void ReportMission(benchmark::State& state, flumeway::MissionsType type) {
    const flumeway::MissionGame game;
    const int saves = engine::Preferences::SaveCount();
    for (auto _ : state) flumeway::MissionsReportController::ReportMission(type, 0);
    game.Wait(0.1f);
    state.counters["saves"] = engine::Preferences::SaveCount() - saves;
}
BENCHMARK_CAPTURE(ReportMission, unheard, flumeway::MissionsType::Fountains)->Iterations(200'000);
BENCHMARK_CAPTURE(ReportMission, counted, flumeway::MissionsType::Floating)->Iterations(200'000);
BENCHMARK_CAPTURE(ReportMission, in_the_event, flumeway::MissionsType::Speed_Boost)->Iterations(200'000);

}  // namespace
