// Tracks with each family of lanes, in the whole game: laying one takes below 30 ms of processor time and no frame more
// than 4, and a second of a race on it at most a fifth more than on the plain track of the first row.
#include "tests/support/LaneRide.h"

#include "engine/async/Task.h"
#include "engine/core/Time.h"
#include "game/race/braids/BraidDebug.h"
#include "game/race/flow/mechanics/ColorManager.h"
#include "game/race/track/LevelRandom.h"

#include <benchmark/benchmark.h>

using namespace flumeway;
using namespace engine;

namespace {

struct LaneFamily {
    const char* name;
    int race;
    uint32_t seed = 0;
};
constexpr LaneFamily LaneFamilies[] = {
    {"plain", 16, 1},       {"braided", 16, 1},      {"downhill", 4}, {"downhill", 7},  {"downhill", 10},
    {"intertwined", 16, 1}, {"racing lanes", 16, 1}, {"downhill", 3}, {"downhill", 13}, {"downhill", 15},
    {"authored list", 6},   {"authored lanes", 11},  {"baked", 17}};
constexpr int RacedFamilies = 7;  // the first ones: each is the first round of its cup, with as many riders

void GoToLanes(const LaneRide& ride, benchmark::State& state) {
    const LaneFamily& family = LaneFamilies[state.range(0)];
    const std::string_view name = family.name;
    state.SetLabel(family.name);
    FeatureManager::Configuration().BraidedLanes.Config().IsEnabled = name != "plain";
    *BraidDebug::ForceMultiLane = true;
    *IntertwinedDebug::ForceRace = name == "intertwined";
    if (name == "racing lanes") LaneRide::UseRacingLanes();
    ride.SkipToRace(family.race, family.seed);
}

void GenerateLanes(benchmark::State& state) {
    const LaneRide ride;
    GoToLanes(ride, state);
    GameManager::Instance()->SetEnabled(false);  // no race is prepared on them
    SetWorkersInline(false);                     // sky routes are planned beside the frames, as in a window
    SceneManager& track = LaneRide::Track();
    std::vector<double> longest, whole;
    for (auto _ : state) {
        state.PauseTiming();
        FinishWorkers();
        track.Clear();
        ride.Frame();
        LevelRandom::Set(RaceManager::Instance()->CurrentLevelSeed);
        ColorManager::Instance()->Init();
        state.ResumeTiming();
        longest.push_back(0);
        whole.push_back(-Time::ThreadMilliseconds());
        int dressingFrames = 3;
        for (bool isFirst = true;
             isFirst || !track.IsTrackComplete() || track.IsBuildingLanes() || dressingFrames-- > 0; isFirst = false) {
            const double start = Time::ThreadMilliseconds();
            if (isFirst) track.Generate();
            else ride.Frame();
            longest.back() = Max(longest.back(), Time::ThreadMilliseconds() - start);
        }
        whole.back() += Time::ThreadMilliseconds();
    }
    std::ranges::sort(longest);
    state.counters["median_longest_frame_ms"] = longest[longest.size() / 2];
    state.counters["quickest_ms"] = std::ranges::min(whole);  // other programs disturb this least
    state.counters["tubes"] = double(track.AllSlides().size());
}
BENCHMARK(GenerateLanes)->DenseRange(0, std::size(LaneFamilies) - 1)->Iterations(11)->Unit(benchmark::kMillisecond);

void RaceOnLanes(benchmark::State& state) {
    const LaneRide ride;
    GoToLanes(ride, state);
    ride.StartUndisturbed();
    for (auto _ : state) ride.Until([] { return Ride::Player().enteredPool() || !GameManager::GameStarted(); });
    state.counters["x_real_time"] = benchmark::Counter(RaceDeterminism::Time(), benchmark::Counter::kIsRate);
    state.counters["race_seconds"] = RaceDeterminism::Time();
}
BENCHMARK(RaceOnLanes)->DenseRange(0, RacedFamilies - 1)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
