// Choosing what a rider sees of the first city, along its track. It must stay below 0.1 ms a frame.
#include "engine/data/Assets.h"
#include "engine/picture/Camera.h"
#include "engine/system/Program.h"
#include "game/meta/cups/skyline/SkylineTrackData.h"
#include "game/meta/cups/skyline/city/SkylineCullingPlanner.h"

#include <benchmark/benchmark.h>

using namespace engine;
using namespace flumeway;

namespace {

// Each pass moves the eye to the next point of the track, turns it towards the one after and
// selects instances from every batch of the city for that view. The city, the line and the result
// buffer are fetched or allocated before the loop, which keeps that work out of the time.
void CullCity(benchmark::State& state) {
    Program::Start({.isHeadless = true});
    const SkylineCityData& city = *Assets::Get<SkylineCityData>("environments/00_skyline/baked/city_1");
    const std::vector<Vector3>& line =
        Assets::Get<SkylineTrackData>("environments/00_skyline/baked/track_1")->_polyline;
    SceneObject& eye = SceneObject::Create("Eye");
    const Camera& camera = eye.AddComponent<Camera>();
    std::vector<int> visible(10000);
    size_t at = 0;
    for (auto _ : state) {
        // Stops one short of the last point, so that line[at + 1] exists: with 5 points it runs 1,
        // 2, 3, 0.
        at = (at + 1) % (line.size() - 1);
        eye.SetPosition(line[at]);
        eye.LookAt(line[at + 1]);
        const auto planes = camera.FrustumPlanes();
        for (const SkylineInstanceBatch& batch : city._batches)
            benchmark::DoNotOptimize(SkylineCullingPlanner::SelectInstances(batch, 2, planes, line[at], visible));
    }
    Program::End();
}
BENCHMARK(CullCity)->Unit(benchmark::kMicrosecond);

}  // namespace
