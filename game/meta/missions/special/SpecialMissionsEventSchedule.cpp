#include "game/meta/missions/special/SpecialMissionsEventSchedule.h"

#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/texts/PlainText.h"

namespace flumeway {

using namespace engine;

std::optional<SpecialMissionsWindow> SpecialMissionsEventSchedule::TryGetSchedule(
    const SpecialMissionsRemoteConfiguration& config, DateTime utcNow) {
    constexpr int Week = 7, LongestDays = 36'500;
    const TimeSpan length = TimeSpan::FromDays(std::clamp(config.DurationDays, 0, LongestDays));
    DateTime start;
    if (config.AutoStartEnabled) {
        const std::optional<int> day = TryParseAutoStartDay(config.AutoStartDay);
        if (!day) return std::nullopt;
        start = utcNow.Date() - TimeSpan::FromDays((utcNow.DayOfWeek() - *day + Week) % Week);
        if (utcNow >= start + length) start = start + TimeSpan::FromDays(Week);
    } else {
        const std::optional<DateTime> date = DateTime::ParseExact(PlainText::Trim(config.StartDate), StartDateFormat);
        if (!date) return std::nullopt;
        start = *date;
    }
    start.kind = DateTime::Kind::Utc;
    return SpecialMissionsWindow{start, start + length};
}

std::string SpecialMissionsEventSchedule::GetEventId(const SpecialMissionsRemoteConfiguration& config,
                                                     DateTime utcNow) {
    if (!config.AutoStartEnabled) return config.EventId;
    const std::optional<SpecialMissionsWindow> window = TryGetSchedule(config, utcNow);
    return window ? ToEventId(window->start) : "";
}

std::optional<int> SpecialMissionsEventSchedule::TryParseAutoStartDay(std::string_view autoStartDay) {
    constexpr std::string_view Days[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    for (size_t day = 0; day < std::size(Days); ++day)
        if (PlainText::EqualsIgnoringCase(PlainText::Trim(autoStartDay), Days[day])) return int(day);
    return std::nullopt;
}

}  // namespace flumeway
