// One report, with all slots, the event and the skins' missions listening. Nothing completes.
#include "tests/support/MissionGame.h"

#include <benchmark/benchmark.h>

namespace {

using flumeway::MissionsType;

void ReportMission(benchmark::State& state, MissionsType type, int amount) {
    const flumeway::MissionGame game;
    game.Play(R"({"mission": 1}, {"wait": 6})");  // it asks for few coins; this one for more than there will be:
    game.Tally("mission_7");
    const int saves = engine::Preferences::SaveCount();
    for (auto _ : state) flumeway::MissionsReportController::ReportMission(type, amount);
    game.Wait(6);
    state.counters["saves"] = engine::Preferences::SaveCount() - saves;
}
BENCHMARK_CAPTURE(ReportMission, for_nobody, MissionsType::Fountains, 1)->Iterations(200'000);
BENCHMARK_CAPTURE(ReportMission, for_a_slot_and_a_skin, MissionsType::Coins, 1)->Iterations(200'000);
BENCHMARK_CAPTURE(ReportMission, for_the_event, MissionsType::Speed_Boost, 0)->Iterations(200'000);

}  // namespace
