// How dear a picture is to draw, told so that it holds on any machine: next to one plain textured triangle over the
// whole picture, both drawn in turn, many times, in the same frame.
#pragma once

#include <functional>
#include <string>

namespace engine {

struct DrawCounts;

struct DrawingCost {
    double time = 0, plainTime = 0;  // milliseconds by the clock
    double work = 0, plainWork = 0;  // milliseconds of all processors that took part
    double ownWork = 0, plainOwnWork = 0;  // of that, in the thread that draws
    int drawCalls = 0, triangles = 0;

    double Times() const { return plainTime > 0 ? time / plainTime : 0; }
    std::string ToText() const;

    // Of the next frame that is drawn: the medians of so many drawings.
    static void Measure(int drawings, std::function<void(const DrawingCost&)> then);

    static bool IsWanted();

private:
    friend class Drawing;
    static void Run(const std::function<DrawCounts()>& drawPicture);
};

}  // namespace engine
