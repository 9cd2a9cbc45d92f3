#include "engine/picture/DrawingCost.h"

#include "engine/core/Format.h"
#include "engine/data/Assets.h"
#include "engine/input/Screen.h"
#include "engine/picture/DrawList.h"
#include "engine/picture/FrameValues.h"
#include "engine/picture/Targets.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <vector>

namespace engine {
namespace {

struct Wish {
    int drawings = 0;
    std::function<void(const DrawingCost&)> then;
} wish;

struct Spent {
    std::vector<double> times, works, owns;

    static double OwnWork() {  // of this thread: a software driver prepares triangles in it
        timespec now{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
        return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
    }

    void Add(const std::function<void()>& draw) {
        using Clock = std::chrono::steady_clock;
        glFinish();
        const Clock::time_point start = Clock::now();
        const std::clock_t work = std::clock();
        const double own = OwnWork();
        draw();
        glFinish();
        times.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
        works.push_back(double(std::clock() - work) * 1000 / CLOCKS_PER_SEC);
        owns.push_back(OwnWork() - own);
    }
    static double Median(std::vector<double>& values) {
        const auto middle = values.begin() + ptrdiff_t(values.size() / 2);
        std::nth_element(values.begin(), middle, values.end());
        return *middle;
    }
};

void DrawPlain(DrawList& list) {
    const Vector2 size = Screen::Size();
    list.Begin({}, Vector3::Forward());
    const Ref<Texture> picture = Assets::Get<Texture>("textures/data/waves");
    const DrawList::Room room = list.AddFlat({.texture = picture.Get()}, 3, 3);
    for (uint32_t i = 0; i < 3; ++i) {
        const Vector2 corner(i == 1 ? 2.0f : 0.0f, i == 2 ? 2.0f : 0.0f);
        room.vertices[i] = {Vector3(corner.x * size.x, corner.y * size.y, 0), corner, {}, {}};
        room.indices[i] = room.first + i;
    }
    Targets::Bind(nullptr);
    glViewport(0, 0, int(size.x), int(size.y));
    Targets::Clear({0, 0, size.x, size.y}, true, true, Color::Black());
    FrameValues::SendFlat(size);
    list.Finish(DrawList::Sorting::AsAdded);
    list.DrawInOrder();
    Targets::Finish(nullptr);
}

}  // namespace

std::string DrawingCost::ToText() const {
    return Format("{0:F1} times a plain pass by the clock, {1:F1} by work ({2:F2} ms, {3:F2} ms, of it {4:F2} in this thread; plain {5:F2}, {6:F2}, {7:F2}; quiet {8:F1}); {9} draw calls, {10} triangles",
                  Times(), plainWork > 0 ? work / plainWork : 0, time, work, ownWork, plainTime, plainWork, plainOwnWork, (ownWork + (work - ownWork) / 4) / (plainOwnWork + (plainWork - plainOwnWork) / 4), drawCalls, triangles);
}

void DrawingCost::Measure(int drawings, std::function<void(const DrawingCost&)> then) { wish = {drawings, std::move(then)}; }

bool DrawingCost::IsWanted() { return wish.drawings > 0; }

void DrawingCost::Run(const std::function<DrawCounts()>& drawPicture) {
    DrawList list;
    Spent picture, plain;
    DrawCounts counts;
    for (int i = 0; i < wish.drawings; ++i) {
        plain.Add([&] { DrawPlain(list); });
        picture.Add([&] { counts = drawPicture(); });
    }
    DrawingCost cost;
    cost.time = Spent::Median(picture.times), cost.work = Spent::Median(picture.works);
    cost.plainTime = Spent::Median(plain.times), cost.plainWork = Spent::Median(plain.works);
    cost.ownWork = Spent::Median(picture.owns), cost.plainOwnWork = Spent::Median(plain.owns);
    cost.drawCalls = counts.calls, cost.triangles = counts.triangles;
    std::exchange(wish, {}).then(cost);
}

}  // namespace engine
