// How much of a frame a load in the background may spend on building what it has read.
#pragma once

namespace engine {

enum class LoadingPriority { Normal, High };

struct BackgroundLoading {
    static LoadingPriority Priority();
    static void SetPriority(LoadingPriority priority);  // also for the loads that are under way
    static double SecondsPerFrame();                    // of each load; one asset is never split
};

}  // namespace engine
