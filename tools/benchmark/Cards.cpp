// The skin shop with the whole catalogue, drawn, its portraits made as they come into view. Limit on the reference
// machine: no frame above 8 ms. Run it with GALLIUM_NOOP=1: then the driver does nothing, and the time is our own.
#include "engine/core/Time.h"
#include "engine/interface/ScrollView.h"
#include "engine/picture/Window.h"
#include "engine/scene/Loop.h"
#include "engine/system/Program.h"
#include "game/app/StartGame.h"
#include "game/debug/ChosenRace.h"
#include "game/meta/shop/skins/SkinShopScreen.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/views/UIManager.h"
#include "game/ui/widgets/TabBarView.h"

#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <cstdlib>

namespace {

using namespace engine;
using namespace flumeway;

constexpr int FramesOfTab = 120, Frames = 3 * FramesOfTab;

// Opens it for the first time in a run, and scrolls each of its tabs from the first card to the last.
void Browse(std::array<double, Frames>& quickest) {
    SkinShopScreen& shop = *UIManager::Instance()->GetScreen<SkinShopScreen>();
    ScrollView& list = *shop.FindBelow<ScrollView>(true);
    for (int frame = 0; frame < Frames; ++frame) {
        const double start = Time::ThreadMilliseconds();
        if (frame == 0) NavigationBar::Instance()->OpenTab<SkinShopScreen>();
        else if (frame % FramesOfTab == 0) shop.FindBelow<TabBarView>()->SetActiveTab(frame / FramesOfTab);
        else list.SetVerticalPosition(1 - float(frame % FramesOfTab) / (FramesOfTab - 1));
        Loop::RunFrame(1.0f / 60);
        quickest[size_t(frame)] = std::min(quickest[size_t(frame)], Time::ThreadMilliseconds() - start);
        glFinish();  // nothing else keeps a slow driver from queueing gigabytes of frames
    }
}

// The runs are alike, so each frame counts with its quickest: what else the machine did falls out.
void OpenSkinShop(benchmark::State& state) {
    if (!std::getenv("GALLIUM_NOOP")) return state.SkipWithError("it measures our own time: set GALLIUM_NOOP=1");
    std::array<double, Frames> frames;
    frames.fill(Infinity);
    for (auto _ : state) {
        Program::Start({.isOffscreen = true, .seed = 11});
        Window::Close();
        if (!Window::Open({.offscreen = true, .waitForDisplay = false}))  // this one draws every frame
            return state.SkipWithError("there is no graphics device");
        ChosenRace::Choose(11, 0, false);  // and so the menu comes first
        StartGame();
        for (int frame = 0; frame < 160; ++frame) {
            Loop::RunFrame(0.05f);
            glFinish();
        }
        Browse(frames);
        Program::End();
    }
    state.counters["opening_frame_ms"] = frames.front();
    std::ranges::sort(frames);
    state.counters["median_frame_ms"] = frames[Frames / 2];
    state.counters["slowest_frame_ms"] = frames.back();
}
BENCHMARK(OpenSkinShop)->Unit(benchmark::kMillisecond)->Iterations(3);

}  // namespace
