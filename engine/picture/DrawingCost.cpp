/*
 * Times a picture against a plain textured pass by drawing both in turn and comparing medians.
 * Measure stores a wish, IsWanted tells whether one is open, and Run serves it and hands the
 * result to its callback. There is one wish for the whole program, so a second Measure before Run
 * replaces the first.
 */
#include "engine/picture/DrawingCost.h"

#include "engine/core/Format.h"
#include "engine/data/Assets.h"
#include "engine/input/Screen.h"
#include "engine/picture/DrawList.h"
#include "engine/picture/FrameValues.h"
#include "engine/picture/Targets.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <ctime>
#include <vector>

namespace engine {
namespace {

struct Wish {
    int drawings = 0;
    std::function<void(const DrawingCost&)> then;
} wish;

double WorkOf(clockid_t whose) {
    timespec now{};
    clock_gettime(whose, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

// Sorts no further than the middle needs, so the values are left reordered. They must not be
// empty; of an even count the upper middle one is taken: 1, 2, 3, 4 gives 3.
double Median(std::vector<double>& values) {
    const auto middle = values.begin() + ptrdiff_t(values.size() / 2);
    std::nth_element(values.begin(), middle, values.end());
    return *middle;
}

struct Stopwatch {
    std::vector<double> clocks, owns, others;

    void Add(const std::function<void()>& draw) {
        // Waits for commands sent earlier, so that their work isn't counted here; the second
        // glFinish makes the clocks include all that draw() sent.
        glFinish();
        const double clock = WorkOf(CLOCK_MONOTONIC), own = WorkOf(CLOCK_THREAD_CPUTIME_ID),
                     all = WorkOf(CLOCK_PROCESS_CPUTIME_ID);
        draw();
        glFinish();
        clocks.push_back(WorkOf(CLOCK_MONOTONIC) - clock);
        owns.push_back(WorkOf(CLOCK_THREAD_CPUTIME_ID) - own);
        // Process time includes this thread's, which is taken off again: 10 ms in all with 4 ms of
        // our own leaves 6 ms.
        others.push_back(WorkOf(CLOCK_PROCESS_CPUTIME_ID) - all - owns.back());
    }
    DrawingCost::Spent Medians() { return {Median(clocks), Median(owns), Median(others)}; }
};

void DrawPlain(DrawList& list) {
    const Vector2 size = Screen::Size();
    list.Begin({}, Vector3::Forward());
    const Ref<Texture> picture = Assets::Get<Texture>("textures/data/waves");
    list.AddOverAll(picture.Get(), size);
    Targets::Bind(nullptr);
    glViewport(0, 0, int(size.x), int(size.y));
    Targets::ClearAll();
    FrameValues::SendFlat(size);
    list.Finish(DrawList::Sorting::AsAdded);
    list.DrawInOrder();
    Targets::BeginWindow();
}

}  // namespace

double DrawingCost::Times() const { return picture.clock / Max(plain.clock, 1e-6); }

double DrawingCost::QuietTimes() const {
    // Spreads the other threads' work over four: own 2 and others 16 count as 6 ms, and next to a
    // plain pass of 0.5 ms that is 12 times.
    const auto quiet = [](const Spent& spent) { return spent.own + spent.others / 4; };
    return quiet(picture) / Max(quiet(plain), 1e-6);
}

std::string DrawingCost::ToText() const {
    return Format(
        "{0:F1} times a plain pass, {1:F1} by the clock ({2:F1} ms; work {3:F1} and {4:F1} ms), {5} draw calls, {6} "
        "triangles",
        QuietTimes(), Times(), picture.clock, picture.own, picture.others, drawCalls, triangles);
}

void DrawingCost::Measure(int drawings, std::function<void(const DrawingCost&)> then) {
    wish = {drawings, std::move(then)};
}

bool DrawingCost::IsWanted() { return wish.drawings > 0; }

void DrawingCost::Run(const std::function<DrawCounts()>& drawPicture) {
    DrawList list;
    Stopwatch picture, plain;
    DrawCounts counts;
    for (int i = 0; i < wish.drawings; ++i) {
        plain.Add([&] { DrawPlain(list); });
        picture.Add([&] { counts = drawPicture(); });
    }
    DrawingCost cost{.picture = picture.Medians(), .plain = plain.Medians()};
    cost.drawCalls = counts.calls, cost.triangles = counts.triangles;
    // The wish is emptied before the callback runs, so a Measure called from within it stays in
    // force.
    std::exchange(wish, {}).then(cost);
}

}  // namespace engine
