/*
 * Gathers the draw calls of each frame and keeps the contents of two frames: the one with the most
 * calls and the one with the most triangles. Between Begin and End, AddCall fills a list that
 * EndFrame weighs against both records, then empties for the next frame. EndFrame also notes the
 * thread's work and whether memory was allocated, and Report sums it all up. Everything lives in
 * one shared tally, which End leaves readable.
 */
#include "engine/picture/DrawingTally.h"

#include "engine/core/Format.h"
#include "engine/core/Memory.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/picture/DrawList.h"

#include <algorithm>
#include <map>

namespace engine {
namespace {

struct TalliedCall {
    const ShaderProgram* program;
    Ref<const Mesh> mesh;
    int triangles;
};
struct HeaviestFrame {
    int amount = 0;
    double second = 0;
    std::vector<TalliedCall> calls;
};
struct Tally {
    bool isRunning = false;
    double start = 0;      // seconds of the frames
    double workSoFar = 0;  // milliseconds
    int64_t allocationsSoFar = 0;
    int allocatingFrames = 0;
    std::vector<float> works;
    std::vector<TalliedCall> calls;
    HeaviestFrame byCalls, byTriangles;
};
Static<Tally> tally;

Json ContentOf(const HeaviestFrame& frame) {
    std::map<std::string, DrawCounts> sums;
    for (const TalliedCall& call : frame.calls) {
        // Calls with the same shader and mesh names are added up: two of 100 and 300 triangles
        // become "2: 400". A call without a mesh goes by its shader alone.
        DrawCounts& sum = sums[call.program->Source().name + (call.mesh ? " " + call.mesh->Name() : "")];
        ++sum.calls;
        sum.triangles += call.triangles;
    }
    Json content = Json::Object({{"second", frame.second}});
    for (const auto& [name, sum] : sums) content.Set(name, Format("{0}: {1}", sum.calls, sum.triangles));
    return content;
}

}  // namespace

void DrawingTally::Begin() {
    constexpr size_t FramesOfTenMinutes = 36000, PlentyOfCalls = 1000;
    *tally = {.isRunning = true, .start = Time::UnscaledNow(), .workSoFar = Time::ThreadMilliseconds()};
    // Room is made after the assignment above, which replaces the old vectors, and ahead of play,
    // so that growing lists don't themselves count as allocations until they pass these sizes.
    tally->works.reserve(FramesOfTenMinutes);
    for (auto* const calls : {&tally->calls, &tally->byCalls.calls, &tally->byTriangles.calls})
        calls->reserve(PlentyOfCalls);
}
void DrawingTally::End() { tally->isRunning = false; }
bool DrawingTally::IsRunning() { return tally->isRunning; }

void DrawingTally::AddCall(const ShaderProgram& program, const Mesh* mesh, int triangles) {
    // The program is kept as a plain pointer and its name is read only in Report, so it must live
    // until then.
    if (tally->isRunning) tally->calls.push_back({&program, mesh, triangles});
}

void DrawingTally::EndFrame() {
    if (!tally->isRunning) return;
    const auto offer = [](HeaviestFrame& heaviest, int amount) {
        // A tie keeps the earlier frame, and a frame without calls or triangles never becomes a
        // record.
        if (amount <= heaviest.amount) return;
        heaviest.amount = amount;
        heaviest.second = Time::UnscaledNow() - tally->start;
        heaviest.calls = tally->calls;
    };
    int triangles = 0;
    for (const TalliedCall& call : tally->calls) triangles += call.triangles;
    offer(tally->byCalls, int(tally->calls.size()));
    offer(tally->byTriangles, triangles);
    tally->calls.clear();
    // The first frames hold the steps that began the tally.
    if (std::exchange(tally->allocationsSoFar, allocations) != allocations && tally->works.size() > 2)
        ++tally->allocatingFrames;
    const double work = Time::ThreadMilliseconds();
    // Work is counted from one EndFrame to the next, the first time from Begin. Pushing it after
    // the allocation check above leaves the first three frames out of allocatingFrames.
    tally->works.push_back(float(work - std::exchange(tally->workSoFar, work)));
}

Json DrawingTally::Report() {
    std::vector<float> works = tally->works;
    std::ranges::sort(works);
    // Picks from the sorted times by position: of 200 frames, 99 percent is index 198. A percent
    // under 100 stays inside the list.
    const auto below = [&](size_t percent) { return works.empty() ? 0 : works[works.size() * percent / 100]; };
    return Json::Object({{"frames", int(works.size())},
                         {"drawCalls", tally->byCalls.amount},
                         {"triangles", tally->byTriangles.amount},
                         {"medianMs", below(50)},
                         {"slowMs", below(99)},
                         {"longestMs", works.empty() ? 0 : works.back()},
                         {"allocatingFrames", tally->allocatingFrames},
                         {"mostCalls", ContentOf(tally->byCalls)},
                         {"mostTriangles", ContentOf(tally->byTriangles)}});
}

}  // namespace engine
