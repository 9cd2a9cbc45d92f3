// The interface without a device: the gallery's page of widgets, about 110 pictures and texts. Limits on the
// reference machine: StillPage 20 us, MovingPage 100 us.
#include "engine/interface/Interface.h"
#include "engine/data/Assets.h"
#include "engine/input/Screen.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/GlyphAtlas.h"
#include "engine/interface/Label.h"
#include "engine/picture/Graphics.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"

#include <benchmark/benchmark.h>

using namespace engine;

namespace {

// Starts assets, graphics and interface afresh and gives the copied page, which hangs below the
// canvas. Each caller restarts the loop when it is done.
SceneObject& Page() {
    Loop::Restart();
    Assets::Mount("content");
    Graphics::Start();
    Interface::Start();
    Screen::Set(1080, 1920);
    SceneObject& root = SceneObject::Create("Canvas");
    root.AddComponent<RectTransform>();
    root.AddComponent<Canvas>();
    root.AddComponent<CanvasScaler>();
    SceneObject& page = Copy(*Assets::Template("gallery/widgets"), &root);
    // The first layout and drawing happen here, outside the measured loops.
    Loop::RunFrames(3, 0.016f);
    return page;
}

// Nothing changes between the frames, so this is the price of a page that just stands there.
void StillPage(benchmark::State& state) {
    Page();
    for (auto _ : state) Loop::RunFrame(0.016f);
    Loop::Restart();
}
BENCHMARK(StillPage)->Unit(benchmark::kMicrosecond);

void MovingPage(benchmark::State& state) {  // everything slides to a side, as between tabs
    SceneObject& page = Page();
    float x = 0;
    for (auto _ : state) {
        // x grows by 0.25 with each frame, so each one finds the page in a new place.
        page.SetLocalPosition({x += 0.25f, 0, 0});
        Loop::RunFrame(0.016f);
    }
    Loop::Restart();
}
BENCHMARK(MovingPage)->Unit(benchmark::kMicrosecond);

// Measures the copy and its layout. The page from Page stays, so the copy is laid out beside it.
void OpenPage(benchmark::State& state) {
    SceneObject& page = Page();
    SceneObject* const root = page.Parent().Get();
    for (auto _ : state) {
        SceneObject& copy = Copy(*Assets::Template("gallery/widgets"), root);
        // Settles the layout inside the measured time; otherwise it would be left to the frame
        // below, which isn't counted.
        Layout::Settle();
        // Removing the copy isn't part of opening, and without it the pages would pile up and slow
        // the later rounds.
        state.PauseTiming();
        Destroy(&copy);
        Loop::RunFrame(0.016f);
        state.ResumeTiming();
    }
    Loop::Restart();
}
BENCHMARK(OpenPage)->Unit(benchmark::kMicrosecond);

void CountingLabel(benchmark::State& state) {  // a number that runs up, in a frame of its own
    SceneObject& page = Page();
    Label& label = *page.Find("Coins/Label")->GetComponent<Label>();
    int number = 0;
    for (auto _ : state) {
        // Counts up before it is shown, so each frame gets a text that differs from the last: 1,
        // 2, 3.
        label.SetText(std::to_string(++number));
        Loop::RunFrame(0.016f);
    }
    Loop::Restart();
}
BENCHMARK(CountingLabel)->Unit(benchmark::kMicrosecond);

void HitTest(benchmark::State& state) {
    Page();
    // A point half across the 1080 by 1920 screen that Page sets. DoNotOptimize keeps the compiler
    // from dropping the unused answer.
    for (auto _ : state) benchmark::DoNotOptimize(EventSystem::FrontAt({540, 900}));
    Loop::Restart();
}
BENCHMARK(HitTest)->Unit(benchmark::kMicrosecond);

// Needs no page: the letter is drawn once before the loop, and only the distances made from its
// bitmap are measured.
void DistanceField(benchmark::State& state) {  // of one letter that is seen for the first time
    const FontFace* const face = FontFace::Find("Noto Sans CJK JP", true);
    const FontFace::Bitmap bitmap = face->Draw(8000, GlyphAtlas::PixelsPerEm);
    for (auto _ : state)
        benchmark::DoNotOptimize(DistancesOf(bitmap.coverage, bitmap.width, bitmap.height, GlyphAtlas::Spread));
}
BENCHMARK(DistanceField)->Unit(benchmark::kMicrosecond);

}  // namespace
