/*
 * Works out the current and the base season id anew at each request and announces when the current
 * one has changed. A forced id goes first, then the schedule, then the default. The last result is
 * kept only to compare the next one with, not to save work. Changes are looked for at three
 * moments: when the watch sees a new day, when the application resumes and when an id is forced.
 */
#include "game/meta/cups/seasons/SeasonManager.h"

#include "engine/async/Task.h"
#include "engine/core/Static.h"
#include "game/foundation/data/RealDateTime.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/cups/seasons/SeasonSchedule.h"
#include "game/sdk/TolvexBrume.h"

namespace flumeway {

using namespace engine;

namespace {

struct Seasons {
    SeasonsRemoteConfig config;
    std::optional<SeasonSchedule> schedule;
    bool isEnabled = false;
    std::string forcedSeasonId;  // empty: none
    std::optional<SeasonIds> cachedIds;
    int cheatCycleIndex = -1;
};

Static<Seasons> seasons;
Static<std::optional<CancelSource>> rolloverWatch;

int TodayMmDd() { return SeasonSchedule::ToMmDd(RealDateTime::LocalNow()); }

// An event gets the base season of its first day, not of today; a base season is its own base. An
// id that the schedule lacks falls back to today's base, and without a schedule to itself.
std::string BaseOfForced(const std::string& id) {
    if (!seasons->schedule) return id;
    const SeasonSchedule& schedule = *seasons->schedule;
    for (const SeasonEventSeasonEntry& event : schedule.EventSeasons())
        if (event.Id == id) return SeasonResolver::ResolveBaseSeasonId(schedule, event.StartMmDd);
    for (const SeasonBaseSeasonEntry& base : schedule.BaseSeasons())
        if (base.Id == id) return id;
    return SeasonResolver::ResolveBaseSeasonId(schedule, TodayMmDd());
}

SeasonIds ComputeIds() {
    if (!seasons->forcedSeasonId.empty()) return {seasons->forcedSeasonId, BaseOfForced(seasons->forcedSeasonId)};
    // isEnabled is set only along with a schedule, so the optional holds a value here.
    if (seasons->isEnabled) return SeasonResolver::Resolve(*seasons->schedule, RealDateTime::LocalNow());
    return {SeasonsRemoteConfig::DefaultSeasonId, SeasonsRemoteConfig::DefaultSeasonId};
}

const SeasonIds& Recompute() { return seasons->cachedIds.emplace(ComputeIds()); }

void RecomputeAndNotify() {
    // Copied before Recompute overwrites it. The new id is a copy too, as a listener that asks for
    // an id replaces the cached one.
    const std::optional<SeasonIds> before = seasons->cachedIds;
    const std::string now = Recompute().current;
    // The first result has nothing to differ from and stays silent. A new base season under a
    // running event is not announced either.
    if (!before || before->current == now) return;
    TolvexBrume::SetCrashReportingCustomData(SeasonManager::CRASH_KEY_SEASON, now);
    SeasonManager::onSeasonChanged.Raise(now);
}

void Force(std::string_view seasonId) {
    seasons->forcedSeasonId = PlainText::Trim(seasonId);
    RecomputeAndNotify();
}

Task<> WatchRollover(CancelToken) {
    for (int day = TodayMmDd();;) {
        co_await UnscaledSeconds(SeasonManager::FOREGROUND_ROLLOVER_CHECK_INTERVAL_SECONDS);
        // Compares for a difference and not for a later date, so the step from 1231 to 101 counts
        // as well.
        if (std::exchange(day, TodayMmDd()) != TodayMmDd()) RecomputeAndNotify();
    }
}

}  // namespace

void SeasonManager::Initialize(const SeasonsRemoteConfig& config) {
    // Replaces the whole state, so a forced id, the cached ids and the place in the cheat cycle
    // are dropped.
    seasons = Seasons{.config = config, .schedule = SeasonSchedule::TryCreate(config)};
    seasons->isEnabled = config.IsEnabled && seasons->schedule;
    if (config.IsEnabled && !seasons->schedule)
        TolvexBrume::LogException(
            std::runtime_error("[SeasonManager] No valid base seasons after sanitizing remote config."));
    // Asking for the id also fills the cache, which gives later checks something to compare with.
    TolvexBrume::SetCrashReportingCustomData(CRASH_KEY_SEASON, currentSeasonId());
}

std::string SeasonManager::currentSeasonId() { return Recompute().current; }
std::string SeasonManager::baseSeasonId() { return Recompute().base; }

void SeasonManager::StartForegroundRolloverWatch(CancelToken destroyToken) {
    // Keeps it to one watch, however often this is called.
    StopForegroundRolloverWatch();
    CancelSource& source = rolloverWatch->emplace();
    source.CancelWith(destroyToken);
    WatchRollover(source.Token());
}

void SeasonManager::StopForegroundRolloverWatch() {
    if (std::optional<CancelSource> source = std::exchange(*rolloverWatch, std::nullopt)) source->Cancel();
}

// Skips the test for a new day and compares the ids themselves, as the watch's own day may be out
// of date after a pause.
void SeasonManager::RecomputeOnApplicationResume() { RecomputeAndNotify(); }

void SeasonManager::CheatForceSeason(std::string_view seasonId) {
    seasons->cheatCycleIndex = -1;
    Force(seasonId);
}

void SeasonManager::CheatCycleForceSeason() {
    std::vector<std::string> cycle;
    // Taken from the raw lists, so an id whose dates could not be read is in the cycle too.
    for (const std::vector<std::string>* const ids : {&seasons->config.BaseSeasonIds, &seasons->config.EventIds})
        for (const std::string& id : *ids)
            if (const std::string_view trimmed = PlainText::Trim(id); !trimmed.empty()) cycle.emplace_back(trimmed);
    if (cycle.empty()) return CheatForceSeason({});
    // From -1 the first step gives 0; with six ids, 5 leads back to 0. Force is called directly,
    // since CheatForceSeason would reset the index.
    seasons->cheatCycleIndex = (seasons->cheatCycleIndex + 1) % int(cycle.size());
    Force(cycle[size_t(seasons->cheatCycleIndex)]);
}

}  // namespace flumeway
