// The calendar of seasons: base seasons that follow each other through the year, and events that stand in for them
// between two days. A day is written as month * 100 + day.
#pragma once

#include "engine/core/DateTime.h"

#include <optional>
#include <string>
#include <vector>

namespace flumeway {

struct SeasonsRemoteConfig;

struct SeasonBaseSeasonEntry {
    std::string Id;
    int StartMmDd = 0;
};

struct SeasonEventSeasonEntry {
    std::string Id;
    int StartMmDd = 0;
    int EndMmDd = 0;  // belongs to it; before the start where it runs over the year's end
    int InclusiveSpanDays = 0;
    int DeclarationIndex = 0;  // in the remote record
};

class SeasonSchedule {
public:
    static constexpr int NonLeapYear = 2023;  // in which days are checked and counted

    SeasonSchedule(std::vector<SeasonBaseSeasonEntry> baseSeasons, std::vector<SeasonEventSeasonEntry> eventSeasons)
        : _baseSeasons(std::move(baseSeasons)), _eventSeasons(std::move(eventSeasons)) {}
    // Entries without an id or a readable day are left out. None where no base season is left.
    static std::optional<SeasonSchedule> TryCreate(const SeasonsRemoteConfig& config);

    bool HasBaseSeasons() const { return !_baseSeasons.empty(); }
    const std::vector<SeasonBaseSeasonEntry>& BaseSeasons() const { return _baseSeasons; }  // by their starts
    const std::vector<SeasonEventSeasonEntry>& EventSeasons() const { return _eventSeasons; }

    static int ToMmDd(engine::DateTime date) { return date.Month() * 100 + date.Day(); }
    static bool TryParseMmDd(std::string_view text, int& mmDd);  // "03-20"
    static int ToDayOfYear(int mmDd);
    static int GetInclusiveSpanDays(int startMmDd, int endMmDd);
    static bool IsEventActive(int todayMmDd, int startMmDd, int endMmDd);

private:
    std::vector<SeasonBaseSeasonEntry> _baseSeasons;
    std::vector<SeasonEventSeasonEntry> _eventSeasons;
};

struct SeasonIds {
    std::string current;  // an event's, or the base season's
    std::string base;
};

struct SeasonResolver {
    static SeasonIds Resolve(const SeasonSchedule& schedule, engine::DateTime localDate);
    static std::string ResolveBaseSeasonId(const SeasonSchedule& schedule, int mmDd);
    // The shortest that runs on that day; of equal ones the first.
    static std::optional<std::string> ResolveActiveEventId(const SeasonSchedule& schedule, int todayMmDd);
};

}  // namespace flumeway
