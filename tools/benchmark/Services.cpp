// What one analytics event costs the main thread: its record, its signature and its line in the file.
#include "engine/scene/Loop.h"
#include "engine/system/Program.h"
#include "game/sdk/analytics/AnalyticsSettings.h"
#include "game/sdk/analytics/Tracker.h"

#include <benchmark/benchmark.h>

namespace {

void TrackEvent(benchmark::State& state) {
    using namespace flumeway;
    engine::Program::Start({.isHeadless = true});
    Tracker::Initialise(AnalyticsConfig(), "", "");
    const QirEventBasicParameters parameters{.userId = std::string(36, 'u'), .trackingKey = std::string(128, 'k')};
    for (auto _ : state)
        QirEvent::Create({.name = "jump", .context = R"({"cup":7,"level":"3","time":0.1})"}, parameters, {},
                         &Tracker::TrackEvent);
    Tracker::Shutdown();
    engine::Program::End();
}
BENCHMARK(TrackEvent)->Unit(benchmark::kMicrosecond)->Iterations(5000);

}  // namespace
