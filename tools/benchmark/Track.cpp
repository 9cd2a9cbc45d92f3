// Laying a race's track of 2,000 units, with its copy in the race world: all of it (below 60 ms of processor time), and the longest frame while it is
// spread over frames (2 ms of placing while a race runs, 4 before it starts).
#include "engine/data/Assets.h"
#include "engine/picture/Graphics.h"
#include "engine/scene/Loop.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/flow/ColorManager.h"
#include "game/race/flow/GameManager.h"
#include "game/race/flow/LevelMechanics.h"
#include "game/race/flow/RaceManager.h"
#include "game/race/simulation/DotsRaceSimulation.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/SceneManager.h"

#include <benchmark/benchmark.h>

#include <ctime>

using namespace flumeway;
using namespace engine;

namespace {

void SetUp(bool patterns) {
    Loop::Restart();
    Assets::Mount("content");
    Graphics::Start();
    FeatureManager::Start("defaults");
    FeatureManager::Configuration().LevelGeneration.Config().isEnabled = patterns;
    SceneObject::Create("Race").AddComponent<RaceManager>().raceNumber = 2;
    SceneObject::Create("Game").AddComponent<GameManager>();
    SceneObject& levels = SceneObject::CreateInactive("Levels");
    levels.AddComponent<LevelManager>().DefaultLevelGenerator = Copy(*Assets::Template("track/track")).GetComponent<SceneManager>();
    levels.SetActive(true);
    LevelManager::Instance()->SetLevelLoaded(true);
}

double ProcessorMs() {  // of this thread: others may be busy
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) * 1e-6;
}

void GenerateTrack(benchmark::State& state) {
    SetUp(state.range(0) == 1);
    const Ref<SceneManager> track = SceneManager::Instance();
    uint32_t seed = 0;
    double longestFrame = 0;  // once every kind of tube was built
    for (auto _ : state) {
        if (seed == 10) longestFrame = 0;
        LevelRandom::Set(seed++ % 100 + 1);
        DotsRaceSimulation::PrepareForRace();
        ColorManager::Instance()->Init();
        LevelMechanicsManager::Instance()->ForceMechanic(LevelMechanicType(7));
        track->Generate();
        while (!track->IsTrackComplete()) {
            const double start = ProcessorMs();
            Loop::RunFrame(1.0f / 60);
            longestFrame = Max(longestFrame, ProcessorMs() - start);
        }
        state.PauseTiming();
        track->Clear();
        Loop::RunFrame(0);
        state.ResumeTiming();
    }
    state.counters["longest frame (ms)"] = longestFrame;
    Loop::Restart();
}
BENCHMARK(GenerateTrack)->ArgName("patterns")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
