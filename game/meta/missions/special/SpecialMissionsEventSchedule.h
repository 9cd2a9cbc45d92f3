// When the event runs: from a fixed day, or every week from a weekday. All its times are UTC.
#pragma once

#include "engine/core/DateTime.h"

namespace flumeway {

struct SpecialMissionsRemoteConfiguration;

struct SpecialMissionsWindow {
    engine::DateTime start;
    engine::DateTime end;  // the first moment after it

    bool Contains(engine::DateTime moment) const { return start <= moment && moment < end; }
};

struct SpecialMissionsEventSchedule {
    static constexpr std::string_view StartDateFormat = "dd/MM/yyyy";
    static constexpr std::string_view AutoEventIdFormat = "dd_MM_yyyy";

    // Of weekly ones, the running or else the next. None where the day cannot be read.
    static std::optional<SpecialMissionsWindow> TryGetSchedule(const SpecialMissionsRemoteConfiguration& config,
                                                               engine::DateTime utcNow);
    static std::string GetEventId(const SpecialMissionsRemoteConfiguration& config,
                                  engine::DateTime utcNow);  // may be empty
    static std::string ToEventId(engine::DateTime startingDate) { return startingDate.ToText(AutoEventIdFormat); }
    static std::optional<int> TryParseAutoStartDay(std::string_view autoStartDay);  // 0: Sunday
};

}  // namespace flumeway
