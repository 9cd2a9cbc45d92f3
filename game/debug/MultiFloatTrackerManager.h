// Named series of values, for whoever tries something out: record them in the code in question, and read Data().
#pragma once

#include "engine/core/Maths.h"

#include <map>
#include <string>

namespace flumeway {

struct FloatDataPoint {
    float Time = 0;  // seconds since the tracking began
    float Value = 0;
};

struct MultiFloatTrackerManager {
    static constexpr size_t MaxDataPointsPerSeries = 1000;
    struct Series {
        std::vector<FloatDataPoint> points;  // the oldest goes when it is full
        engine::Color color;
    };

    static bool IsTracking();
    static void StartTracking();
    static void StopTracking();
    static void Record(const std::string& seriesId, float value);  // only while it is tracking
    static void ClearData();
    static const std::map<std::string, Series>& Data();
    static engine::Vector2 GetOverallMinMax();  // 0 and 1 without values
};

}  // namespace flumeway
