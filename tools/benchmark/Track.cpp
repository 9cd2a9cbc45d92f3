// Laying a race's track of 2,000 units in each of the generator's ways, with its copy in the race world: all of it
// takes below 3 ms of processor time, and no frame more than 4. The first track of a launch, which builds every kind
// of tube, is as good, but only the first row of a run shows it: later ones find warm memory.
#include "engine/core/Memory.h"
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/picture/Graphics.h"
#include "engine/scene/Loop.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/bridge/DotsRaceSimulation.h"
#include "game/race/flow/mechanics/ColorManager.h"
#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/SceneManager.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <thread>

using namespace flumeway;
using namespace engine;

namespace {

enum Way { Codes, Linear, Patterns };

void SetUp(Way way) {
    Loop::Restart();
    FetchMemoryAhead();
    Assets::Mount("content");
    Graphics::Start();
    FeatureManager::Start("defaults");
    LevelGenerationRemoteConfig& generation = FeatureManager::Configuration().LevelGeneration.Config();
    generation.isEnabled = way != Codes;
    generation.laneCount = 1;
    SceneObject::Create("Race").AddComponent<RaceManager>().raceNumber = 2;
    SceneObject::Create("Game").AddComponent<GameManager>().SetEnabled(false);
    SceneObject& levels = SceneObject::CreateInactive("Levels");
    levels.AddComponent<LevelManager>().DefaultLevelGenerator =
        Copy(*Assets::Template("track/track")).GetComponent<SceneManager>();
    levels.SetActive(true);
    LevelManager::Instance()->SetLevelLoaded(true);
    if (way == Linear) SceneManager::Instance()->_elementsRepository = nullptr;
    std::this_thread::sleep_for(std::chrono::milliseconds(200));  // a game is longer under way when it needs a track
}

// The longest frame, from the one that asks for the track to the one that has copied its end into the race world.
double LayTrack(uint32_t seed) {
    SceneManager& track = *SceneManager::Instance();
    LevelRandom::Set(seed);
    double longest = 0;
    const auto measure = [&](auto frame) {
        const double start = Time::ThreadMilliseconds();
        frame();
        longest = Max(longest, Time::ThreadMilliseconds() - start);
    };
    measure([&] {
        DotsRaceSimulation::PrepareForRace();
        ColorManager::Instance()->Init();
        LevelMechanicsManager::Instance()->ForceMechanic(LevelMechanicType(7));
        track.Generate();
    });
    while (!track.IsTrackComplete()) measure([] { Loop::RunFrame(1.0f / 60); });
    measure([] { Loop::RunFrame(1.0f / 60); });
    return longest;
}

void GenerateTrack(benchmark::State& state) {
    SetUp(Way(state.range(0)));
    std::vector<double> longest;
    for (auto _ : state) {
        longest.push_back(LayTrack(uint32_t(longest.size()) % 100 + 1));
        state.PauseTiming();
        SceneManager::Instance()->Clear();
        Loop::RunFrame(0);
        state.ResumeTiming();
    }
    state.counters["longest_frame_of_1st_ms"] = longest.front();
    state.counters["of_2nd"] = longest[1];
    state.counters["of_200th"] = longest.back();
    state.counters["of_all_but_1st"] = *std::max_element(longest.begin() + 1, longest.end());
    Loop::Restart();
}
BENCHMARK(GenerateTrack)
    ->ArgName("codes_linear_patterns")
    ->DenseRange(Codes, Patterns)
    ->Iterations(200)
    ->Unit(benchmark::kMillisecond);

}  // namespace
