/*
 * Turns the config's parallel lists into a checked schedule and finds the base season and the
 * event for a date. Dates are numbers of the form month * 100 + day, so 25 December is 1225; they
 * compare in calendar order but cannot be subtracted. Spans are therefore counted through the day
 * of the year. The resolver relies on TryCreate having sorted the base seasons by start.
 */
#include "game/meta/cups/seasons/SeasonSchedule.h"

#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/PlainText.h"

#include <algorithm>
#include <charconv>
#include <numeric>

namespace flumeway {

using namespace engine;

namespace {

constexpr int DaysOfMonths[] = {31, 28, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
constexpr int LeapDay = 229;

// The whole text must be a number: an empty one, a sign, an inner space or an overflow fails.
bool ParseDigits(std::string_view text, unsigned& number) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size();
}

}  // namespace

std::optional<SeasonSchedule> SeasonSchedule::TryCreate(const SeasonsRemoteConfig& config) {
    std::vector<SeasonBaseSeasonEntry> bases;
    // Entries pair up by index, and those beyond the shorter list are ignored. A blank id or a bad
    // date drops only its own entry.
    for (size_t i = 0; i < std::min(config.BaseSeasonIds.size(), config.BaseSeasonStarts.size()); ++i) {
        SeasonBaseSeasonEntry entry{std::string(PlainText::Trim(config.BaseSeasonIds[i]))};
        if (!entry.Id.empty() && TryParseMmDd(config.BaseSeasonStarts[i], entry.StartMmDd)) bases.push_back(entry);
    }
    if (bases.empty()) return std::nullopt;
    // Of two seasons with the same start the one declared later wins, as the sort keeps their
    // order and the resolver takes the last match.
    std::ranges::stable_sort(bases, {}, &SeasonBaseSeasonEntry::StartMmDd);

    std::vector<SeasonEventSeasonEntry> events;
    const size_t count = std::min({config.EventIds.size(), config.EventStarts.size(), config.EventEnds.size()});
    for (size_t i = 0; i < count; ++i) {
        SeasonEventSeasonEntry entry{.Id = std::string(PlainText::Trim(config.EventIds[i])),
                                     .DeclarationIndex = int(i)};
        if (entry.Id.empty() || !TryParseMmDd(config.EventStarts[i], entry.StartMmDd) ||
            !TryParseMmDd(config.EventEnds[i], entry.EndMmDd))
            continue;
        entry.InclusiveSpanDays = GetInclusiveSpanDays(entry.StartMmDd, entry.EndMmDd);
        events.push_back(entry);
    }
    return SeasonSchedule(std::move(bases), std::move(events));
}

bool SeasonSchedule::TryParseMmDd(std::string_view text, int& mmDd) {
    const std::string_view date = PlainText::Trim(text);
    const size_t dash = date.find('-');
    unsigned month = 0, day = 0;
    if (dash == std::string::npos || !ParseDigits(date.substr(0, dash), month) ||
        !ParseDigits(date.substr(dash + 1), day) || month < 1 || month > 12 || day < 1)
        return false;
    // The month is already known to be 1 to 12, which the index needs. 2-29 passes in every year,
    // 2-30 does not; mmDd is written only on success.
    if (day > unsigned(DaysOfMonths[month - 1]) && !(month == 2 && day == 29)) return false;
    mmDd = int(month * 100 + day);
    return true;
}

int SeasonSchedule::ToDayOfYear(int mmDd) {
    if (mmDd == LeapDay) return 60;  // as the first of March
    // The days of the full months before, plus the day: 1225 gives 334 + 25 = 359.
    return std::accumulate(DaysOfMonths, DaysOfMonths + std::clamp(mmDd / 100 - 1, 0, 11), mmDd % 100);
}

int SeasonSchedule::GetInclusiveSpanDays(int startMmDd, int endMmDd) {
    // An end before the start lies in the next year: 1220 to 105 is 5 + 365 - 354 + 1 = 17 days. A
    // single day counts as 1.
    return ToDayOfYear(endMmDd) + (endMmDd < startMmDd ? 365 : 0) - ToDayOfYear(startMmDd) + 1;
}

bool SeasonSchedule::IsEventActive(int todayMmDd, int startMmDd, int endMmDd) {
    const bool hasBegun = todayMmDd >= startMmDd, goesOn = todayMmDd <= endMmDd;
    // Across the new year one of the two conditions is enough: for 1220 to 105, both 1225 and 103
    // are inside and 601 is not.
    return endMmDd >= startMmDd ? hasBegun && goesOn : hasBegun || goesOn;
}

SeasonIds SeasonResolver::Resolve(const SeasonSchedule& schedule, DateTime localDate) {
    const int today = SeasonSchedule::ToMmDd(localDate);
    const std::string base = ResolveBaseSeasonId(schedule, today);
    return {schedule.HasBaseSeasons() ? ResolveActiveEventId(schedule, today).value_or(base) : base, base};
}

std::string SeasonResolver::ResolveBaseSeasonId(const SeasonSchedule& schedule, int mmDd) {
    if (!schedule.HasBaseSeasons()) return SeasonsRemoteConfig::DefaultSeasonId;
    // With starts at 301, 601, 901 and 1201, the date 115 matches none and keeps the last season,
    // while 715 ends at the one from 601.
    const SeasonBaseSeasonEntry* latest = &schedule.BaseSeasons().back();  // runs on from the year before
    for (const SeasonBaseSeasonEntry& entry : schedule.BaseSeasons())
        if (mmDd >= entry.StartMmDd) latest = &entry;
    return latest->Id;
}

std::optional<std::string> SeasonResolver::ResolveActiveEventId(const SeasonSchedule& schedule, int todayMmDd) {
    // The shortest event wins, so one of 3 days shows through another of 17 around it. Equal spans
    // go to the one declared first.
    const auto rank = [](const SeasonEventSeasonEntry& entry) {
        return std::pair(entry.InclusiveSpanDays, entry.DeclarationIndex);
    };
    const SeasonEventSeasonEntry* best = nullptr;
    for (const SeasonEventSeasonEntry& entry : schedule.EventSeasons())
        if (SeasonSchedule::IsEventActive(todayMmDd, entry.StartMmDd, entry.EndMmDd) &&
            (!best || rank(entry) < rank(*best)))
            best = &entry;
    return best ? std::optional(best->Id) : std::nullopt;
}

}  // namespace flumeway
