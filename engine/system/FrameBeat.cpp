#include "engine/system/FrameBeat.h"

#include <algorithm>

namespace engine {

FrameBeat::Clock::time_point FrameBeat::Next(Clock::time_point frameStart, Clock::time_point now, int frameRate,
                                             int displayRate) {
    constexpr std::chrono::milliseconds Early(2);
    const auto length = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(1.0 / frameRate));
    if (displayRate * 10 < frameRate * 11) {
        last = frameStart + length;  // on the display's beat: a slower rate that follows keeps to that
        return last - Early;
    }
    return last = std::max(last + length, now);  // one that was late is not made up for
}

}  // namespace engine
