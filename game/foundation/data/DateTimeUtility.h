// Stored dates, and the texts of counters.
#pragma once

#include "engine/core/DateTime.h"
#include "engine/data/Fields.h"

namespace flumeway {

struct DateTimeUtility {
    enum class TimeFormat {
        LargestDenomination = 0,       // the whole span: "1.02:03:04"
        TwoLargestDenominations = 1,   // "1d3h", "2h0m"
        TwoLargestNonZero = 2,         // "1d3h", "2h"
        HourMinuteSecond = 3,          // "02:03:04", without the days
        HourMinuteSecondPositive = 4,  // the same, and "0s" for what is over
    };
    static constexpr const char* Zero = "0s";

    static void SaveDateTime(const std::string& key, engine::DateTime dateTime);
    // A stored text that is written as a date is read too, and stored anew. What is neither gives the default.
    static engine::DateTime LoadDateTime(const std::string& key, engine::DateTime defaultValue);
    static std::string DateTimeToStringFormat(engine::DateTime dateTime);  // "03/07/2025 14:05:09"
    static std::string FormatTimeRemaining(engine::TimeSpan timeRemaining,
                                           bool hideSecondsOver1Hour = false);  // "26h 0m 5s"
    static std::string FormatTimeSpan(engine::TimeSpan span, TimeFormat format);
};
ENUM_NAMES(DateTimeUtility::TimeFormat, LargestDenomination, TwoLargestDenominations, TwoLargestNonZero,
           HourMinuteSecond, HourMinuteSecondPositive)

}  // namespace flumeway
