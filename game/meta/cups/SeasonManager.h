// The season of the year, or the event that stands in for it.
#pragma once

#include "engine/async/Coroutine.h"

#include <string>

namespace flumeway {

struct SeasonsRemoteConfig;

struct SeasonManager {
    static void Initialize(const SeasonsRemoteConfig& config);
    static std::string currentSeasonId();  // "default" while seasons are off
    static void StartForegroundRolloverWatch(engine::CancelToken destroyToken);
    static void StopForegroundRolloverWatch();
    static void RecomputeOnApplicationResume();
};

}  // namespace flumeway
