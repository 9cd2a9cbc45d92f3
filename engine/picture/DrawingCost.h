// How dear a picture is to draw, told so that it holds on any machine: next to one plain textured triangle over the
// whole picture, both drawn in turn, many times, in the same frame. At 540 by 960, with LP_NUM_THREADS=4, no moment of
// a race should cost more than 12 such triangles: the script tools/picture_cost.json measures them.
#pragma once

#include <functional>
#include <string>

namespace engine {

struct DrawCounts;

struct DrawingCost {
    struct Spent {  // milliseconds, medians
        double clock = 0;
        double own = 0;     // work of the thread that draws; a software driver prepares triangles in it
        double others = 0;  // work of the driver's threads
    };
    Spent picture, plain;
    int drawCalls = 0, triangles = 0;

    double Times() const;  // by the clock
    // The same on an idle machine whose driver has four threads: it hardly changes with what else runs.
    double QuietTimes() const;
    std::string ToText() const;

    // Of the next frame that is drawn.
    static void Measure(int drawings, std::function<void(const DrawingCost&)> then);
    static bool IsWanted();

private:
    friend class Drawing;
    static void Run(const std::function<DrawCounts()>& drawPicture);
};

}  // namespace engine
