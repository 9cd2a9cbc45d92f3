// Dates as seconds since 1970, and short texts of spans.
#pragma once

#include "engine/core/DateTime.h"

namespace flumeway {

struct Extentions {
    static double ToUnixTimestamp(engine::DateTime date);  // as it is written: no date is converted to another zone
};

struct DateTimeExtensions {
    static std::string ToDayTime(engine::DateTime date);                   // "02:05 PM"
    static std::string FormatTimeSpan(engine::TimeSpan timeSpan);          // "45m", "2h:5m", "26h"
    static std::string FormatDaysHoursMinutes(engine::TimeSpan timeSpan);  // "2h 5m 7s", "1d 2h 5m"
    // Of the moment that the date means; an unspecified date counts as UTC.
    static int64_t ConvertToEpochTimestamp(engine::DateTime dateTime);
    static int64_t ConvertToEpochTimestampMillis(engine::DateTime dateTime);
    static engine::DateTime ToDateTime(int64_t epoch);  // local
};

}  // namespace flumeway
