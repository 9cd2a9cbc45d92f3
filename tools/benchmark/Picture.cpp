// Drawing. Limits on the reference machine, at 540 by 960 with LP_NUM_THREADS=4: 8 times a plain pass; 150 draw calls;
// 150,000 triangles; no allocation in a frame. With GALLIUM_NOOP=1 the driver does nothing and the time is our own, at
// most 1.5 ms. tools/picture_cost.json tells the same of moments of a real race.
#include "engine/core/Memory.h"
#include "engine/data/Assets.h"
#include "engine/picture/DrawingCost.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Window.h"
#include "engine/scene/Loop.h"
#include "engine/scene/SceneObject.h"
#include "game/debug/Gallery.h"

#include <benchmark/benchmark.h>

#include <GLES3/gl3.h>

using namespace engine;

namespace {

void RaceStage(benchmark::State& state) {
    Loop::Restart();
    Assets::Mount("content");
    if (!Window::Open({.offscreen = true, .waitForDisplay = false}))
        return state.SkipWithError("there is no graphics device");
    Graphics::Start();
    SceneObject::Create("Gallery").AddComponent<flumeway::Gallery>();
    for (int i = 0; i < 60; ++i) Loop::RunFrame(1.0f / 60);  // the driver compiles what it needs
    const int64_t before = allocations;
    int64_t frames = 0;
    for ([[maybe_unused]] auto _ : state) {
        Loop::RunFrame(1.0f / 60);
        glFinish();
        ++frames;
    }
    state.counters["allocations"] = double(allocations - before) / double(frames);
    DrawingCost::Measure(60, [&](const DrawingCost& cost) {
        state.counters["plain passes"] = cost.QuietTimes();
        state.counters["by the clock"] = cost.Times();
        state.counters["draw calls"] = cost.drawCalls;
        state.counters["triangles"] = cost.triangles;
    });
    Loop::RunFrame(1.0f / 60);
    Window::Close();
    Loop::Restart();
}
BENCHMARK(RaceStage)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->MinTime(2);

}  // namespace
