// When the next frame is due. Displays hold frames back to their own beat, so a frame is ready a little early. One that
// shows more pictures than are wanted would let them through at odd moments: there, the frames keep a beat themselves.
#pragma once

#include <chrono>

namespace engine {

class FrameBeat {
public:
    using Clock = std::chrono::steady_clock;
    Clock::time_point Next(Clock::time_point frameStart, Clock::time_point now, int frameRate, int displayRate);

private:
    Clock::time_point last;
};

}  // namespace engine
