/*
 * Sweeps a sheet of foam over the picture, runs a function while everything is hidden, then clears
 * the sheet in the same direction. Sweep starts the routine Run, which goes on frame by frame and
 * hands the sheet's lower and upper edges to the shader through Show. OnCreate has to come first,
 * as it makes the sheet.
 */
#include "game/presentation/effects/FoamCurtain.h"

#include "engine/core/Time.h"
#include "engine/scene/Ownership.h"

namespace flumeway {

using namespace engine;

FIELDS(FoamCurtain, foam, coverSeconds, clearSeconds)

namespace {
constexpr float Out = 0.15f;  // of the picture, beyond its edge: the scallops are lower
}

void FoamCurtain::OnCreate() {
    constexpr float Everywhere = 1e5f;  // the shader lays it over the picture, wherever the camera is
    Mesh& mesh = Mesh::Create("foam curtain", {.vertices = {{-Everywhere, -Everywhere, 0},
                                                            {Everywhere, -Everywhere, 0},
                                                            {-Everywhere, Everywhere, 0},
                                                            {Everywhere, Everywhere, 1}},
                                               .indices = {0, 2, 1, 1, 2, 3}});
    sheet = &MeshRenderer::Add(Owner(), OwnedBy(*this, mesh), *foam);
    Clear();
}

void FoamCurtain::Show(float lower, float upper) {
    run += Time::Delta() * 3;
    sheet->SetEnabled(true);
    sheet->Properties().SetVector("_Sheet", {lower, upper, run, 0});
}

void FoamCurtain::Clear() {
    sweep.Stop();
    isCovering = false;
    // The sheet is tested because Clear may be called before OnCreate has made it.
    if (sheet) sheet->SetEnabled(false);
}

void FoamCurtain::Sweep(Way way, std::function<void()> behind) {
    // Stops a sweep under way, as two routines would move the same sheet. If that one had not yet
    // covered the picture, its function is never called.
    Clear();
    sweep = StartRoutine(Run(way, std::move(behind)));
}

// Both parameters are taken by value, so they live in the coroutine across its waits.
Routine FoamCurtain::Run(Way way, std::function<void()> behind) {
    constexpr int CoveredFrames = 3;  // others follow the camera a frame later
    const auto sweepOver = [this, way](float part, bool isClearing) {
        const float height = way == Way::Up ? Lerp(-Out, 1 + Out, part) : Lerp(1 + Out, -Out, part);
        // Going up, the foam lies below the moving edge while covering and above it while
        // clearing, so the edge travels upwards both times. Halfway, the edge is at 0.5 either
        // way.
        const bool isFoamBelow = (way == Way::Up) != isClearing;
        Show(isFoamBelow ? -1 : height, isFoamBelow ? height : 2);
    };
    for (float part = 0; part < 1; part += Time::Delta() / coverSeconds) {
        sweepOver(part, false);
        co_await NextFrame();
    }
    // The loop ends before a part of 1 is shown, so the full cover is set here.
    Show(-1, 2);
    // Set before the call, so that the function already finds the picture marked as covered.
    isCovering = true;
    behind();
    for (int i = 0; i < CoveredFrames; ++i) co_await NextFrame();
    isCovering = false;
    for (float part = 0; part < 1; part += Time::Delta() / clearSeconds) {
        sweepOver(part, true);
        co_await NextFrame();
    }
    sheet->SetEnabled(false);
}

}  // namespace flumeway
