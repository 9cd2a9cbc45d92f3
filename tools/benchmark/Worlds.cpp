// The longest frame of the main thread, in its own processor time, while one world takes another's place in the menu.
// It must stay below 8 ms.
#include "engine/core/Time.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "tests/support/Ride.h"

#include <benchmark/benchmark.h>

#include <thread>

using namespace engine;
using namespace flumeway;

namespace {

void WorldChange(benchmark::State& state) {
    constexpr int Frames = 60;
    constexpr size_t CupWorlds = 15;  // the cities after them are loaded at the start, behind the cover
    const Ride ride(11);
    Loop::RunFor(2);
    SetWorkersInline(false);
    const std::vector<WorldSettings>& worlds = WorldManager::Instance()->Configuration()->GetWorldSettings();
    std::vector<double> longest;
    for (auto _ : state) {
        double& worst = longest.emplace_back();
        for (int frame = 0; frame < Frames; ++frame) {
            const double begin = Time::ThreadMilliseconds();
            if (frame == 0) WorldManager::Instance()->LoadWorldEnvironment(worlds[longest.size() % CupWorlds].Id());
            ride.Frame();
            worst = Max(worst, Time::ThreadMilliseconds() - begin);
            std::this_thread::sleep_for(std::chrono::milliseconds(4));  // the workers' turn
        }
    }
    std::ranges::sort(longest);
    state.counters["longest_frame_ms"] = longest.back();
    state.counters["median_of_worlds_ms"] = longest[longest.size() / 2];
}
BENCHMARK(WorldChange)->Unit(benchmark::kMillisecond)->Iterations(15);

}  // namespace
