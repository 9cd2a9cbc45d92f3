/*
 * Markers enter themselves in one shared list when constructed, so that starting a measurement can
 * reset them all.
 */
#include "engine/core/Profiler.h"

#include <chrono>

namespace engine {

bool ProfilerMarker::measuring = false;

namespace {
// Built on first use, so markers that are statics in other files find it ready.
std::vector<ProfilerMarker*>& Markers() {
    static std::vector<ProfilerMarker*> markers;
    return markers;
}
}  // namespace

ProfilerMarker::ProfilerMarker(std::string_view name) : name(name) { Markers().push_back(this); }

const std::vector<ProfilerMarker*>& ProfilerMarker::All() { return Markers(); }

void ProfilerMarker::Measure(bool on) {
    measuring = on;
    // Ending keeps the sums, to be read afterwards.
    if (!on) return;
    for (ProfilerMarker* marker : Markers()) marker->seconds = marker->count = 0;
}

double ProfilerMarker::Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}  // namespace engine
