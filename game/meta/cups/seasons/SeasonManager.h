// The season of the year, or the event that stands in for it, by the local date. Seasonal content follows its id.
#pragma once

#include "engine/async/Coroutine.h"
#include "engine/core/StaticEvent.h"

#include <string>

namespace flumeway {

struct SeasonsRemoteConfig;

struct SeasonManager {
    static constexpr const char* CRASH_KEY_SEASON = "season";
    static constexpr float FOREGROUND_ROLLOVER_CHECK_INTERVAL_SECONDS = 60;
    // With the new id. A change that somebody has seen by asking for an id is not announced any more.
    inline static engine::StaticEvent<std::string> onSeasonChanged;

    static void Initialize(const SeasonsRemoteConfig& config);
    static std::string currentSeasonId();  // "default" while seasons are off
    static std::string baseSeasonId();     // the same, whatever event runs

    static void StartForegroundRolloverWatch(engine::CancelToken destroyToken);
    static void StopForegroundRolloverWatch();
    static void RecomputeOnApplicationResume();

    // For the debug page.
    static void CheatForceSeason(std::string_view seasonId);  // blank: none
    static void CheatCycleForceSeason();                      // through the base seasons, then the events
};

}  // namespace flumeway
