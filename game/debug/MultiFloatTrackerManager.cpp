/*
 * Keeps named series of timed values in one shared tracker, which lasts between calls. Record adds
 * points while tracking is on, and Data and GetOverallMinMax read them whether it is on or off.
 */
#include "game/debug/MultiFloatTrackerManager.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"

namespace flumeway {

using namespace engine;

namespace {

struct Tracker {
    std::map<std::string, MultiFloatTrackerManager::Series> data;
    bool isTracking = false;
    double startTime = 0;
};
Static<Tracker> tracker;

constexpr Color palette[] = {{0, 1, 0}, {0.2f, 0.6f, 1}, {1, 0.92156863f, 0.015686275f}, {1, 0.5f, 0.2f}, {0, 1, 1},
                             {1, 0, 1}, {1, 1, 1}};

}  // namespace

bool MultiFloatTrackerManager::IsTracking() { return tracker->isTracking; }
// A second start while tracking leaves time zero alone. A start after a stop moves it but keeps
// the points recorded earlier, with their old times.
void MultiFloatTrackerManager::StartTracking() {
    if (!std::exchange(tracker->isTracking, true)) tracker->startTime = Time::Now();
}
void MultiFloatTrackerManager::StopTracking() { tracker->isTracking = false; }

void MultiFloatTrackerManager::Record(const std::string& seriesId, float value) {
    if (!tracker->isTracking) return;
    // Chosen by the number of series so far, so the eighth repeats the first colour. An existing
    // series keeps its own, since try_emplace then ignores the new one.
    const Color next = palette[tracker->data.size() % std::size(palette)];
    Series& series = tracker->data.try_emplace(seriesId, Series{{}, next}).first->second;
    series.points.push_back({float(Time::Now() - tracker->startTime), value});
    if (series.points.size() > MaxDataPointsPerSeries) series.points.erase(series.points.begin());
}

// Restarts the clock too, but leaves tracking on or off as it was.
void MultiFloatTrackerManager::ClearData() {
    tracker->data.clear();
    tracker->startTime = Time::Now();
}

const std::map<std::string, MultiFloatTrackerManager::Series>& MultiFloatTrackerManager::Data() {
    return tracker->data;
}

Vector2 MultiFloatTrackerManager::GetOverallMinMax() {
    // Starts inverted so that the first point sets both ends; still inverted at the end means
    // there were no points.
    Vector2 range{Infinity, -Infinity};
    for (const auto& [id, series] : tracker->data)
        for (const FloatDataPoint& point : series.points)
            range = {std::min(range.x, point.Value), std::max(range.y, point.Value)};
    return range.x > range.y ? Vector2(0, 1) : range;
}

}  // namespace flumeway
