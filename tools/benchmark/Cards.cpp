// The skin shop with the whole catalogue, without a device. Limit on the reference machine: no frame above 8 ms.
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/meta/shop/skins/SkinShopScreen.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/views/UIManager.h"
#include "tests/support/Ride.h"

#include <benchmark/benchmark.h>

#include <ctime>

namespace {

// Opens it, and scrolls from its first card to its last.
void OpenSkinShop(benchmark::State& state) {
    using namespace flumeway;
    constexpr int Frames = 120;
    const Ride ride(11);
    ride.Until([] {
        return UIManager::Instance()->GetScreen<SkinShopScreen>() && CardPackManager::CanGrantSkinMissionRewards();
    });
    engine::Loop::RunFor(2);
    engine::ScrollView& list = *UIManager::Instance()->GetScreen<SkinShopScreen>()->FindBelow<engine::ScrollView>(true);
    double slowest = 0;
    for (auto _ : state) {
        for (int frame = 0; frame <= Frames; ++frame) {
            const std::clock_t start = std::clock();
            if (frame == 0) NavigationBar::Instance()->OpenTab<SkinShopScreen>();
            else list.SetVerticalPosition(1 - float(frame) / Frames);
            ride.Frame();
            slowest = std::max(slowest, 1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC);
        }
        state.PauseTiming();
        NavigationBar::Instance()->OpenTab<MainMenuScreen>();
        engine::Loop::RunFor(1);
        state.ResumeTiming();
    }
    state.counters["slowest_frame_ms"] = slowest;
}
BENCHMARK(OpenSkinShop)->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace
