// Drawing. Limits on the reference machine, at 540 by 960 with LP_NUM_THREADS=4: RaceStage at most 8 times as long as
// PlainPass; 150 draw calls; 150,000 triangles; no allocation in a frame. With GALLIUM_NOOP=1 the driver does nothing
// and RaceStage shows our own time, at most 1.5 ms.
#include "engine/data/Assets.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Window.h"
#include "engine/scene/Loop.h"
#include "engine/scene/SceneObject.h"
#include "game/debug/Gallery.h"

#include <benchmark/benchmark.h>

#include <GLES3/gl3.h>

#include <atomic>
#include <cstdlib>
#include <new>

using namespace engine;

static std::atomic<int64_t> allocations;

#pragma GCC diagnostic ignored "-Wmismatched-new-delete"  // they are replaced together
void* operator new(size_t size) {
    allocations.fetch_add(1, std::memory_order_relaxed);
    if (void* const memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

namespace {

bool Begin(benchmark::State& state) {
    Loop::Restart();
    Assets::Mount("content");
    if (!Window::Open({.offscreen = true, .waitForDisplay = false})) {
        state.SkipWithError("there is no graphics device");
        return false;
    }
    Graphics::Start();
    return true;
}

void RunFrames(benchmark::State& state) {
    for (int i = 0; i < 10; ++i) Loop::RunFrame(1.0f / 60);
    const int64_t before = allocations;
    int64_t frames = 0;
    for ([[maybe_unused]] auto _ : state) {
        Loop::RunFrame(1.0f / 60);
        glFinish();
        ++frames;
    }
    state.counters["allocations"] = double(allocations - before) / double(frames);
    state.counters["draw calls"] = FrameTimings::Latest().drawCalls;
    state.counters["triangles"] = FrameTimings::Latest().triangles;
    Window::Close();
    Loop::Restart();
}

void PlainPass(benchmark::State& state) {
    if (!Begin(state)) return;
    Graphics::AboutToRender().Add([picture = Assets::Get<Texture>("textures/data/waves")] {
        const FlatVertex corners[] = {
            {{0, 0, 0}, {0, 0}, {}, {}}, {{1080, 0, 0}, {2, 0}, {}, {}}, {{0, 1920, 0}, {0, 2}, {}, {}}};
        const uint16_t indices[] = {0, 1, 2};
        Graphics::DrawOverScreen({.vertices = corners, .indices = indices, .texture = picture});
    });
    RunFrames(state);
}
BENCHMARK(PlainPass)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

void RaceStage(benchmark::State& state) {
    if (!Begin(state)) return;
    SceneObject::Create("Gallery").AddComponent<flumeway::Gallery>();
    RunFrames(state);
}
BENCHMARK(RaceStage)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

}  // namespace
