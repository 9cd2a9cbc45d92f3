// Schedules of five fields, "0 10 * * 1": minute (passed over), hour, day, month, day of the week from 0, Sunday.
// A field is "*" or one number. What repeats does so at whole hours.
#pragma once

#include "engine/core/DateTime.h"

#include <vector>

namespace flumeway {

// All but the last throw std::invalid_argument for a field that is compared and is no number.
struct CronTabUtility {
    static bool IsCrontabMatch(engine::DateTime time, const std::vector<std::string>& fields);
    // Both search from today's hour by whole days, so the last one may still come and the next be over today.
    static engine::DateTime GetLastDateFromCron(engine::DateTime currentTime, const std::string& crontabExpression);
    static engine::DateTime GetNextDateFromCron(engine::DateTime currentTime, const std::string& crontabExpression);
    static bool CheckIfDateIsInsideCronTabInterval(engine::DateTime currentTime, const std::string& start,
                                                   const std::string& end);
    static engine::TimeSpan TimeMissingToNextCronTab(engine::DateTime currentTime, const std::string& crontab);
    static std::string GetDaysFromCronExpression(const std::string& cronExpression);  // "Monday, Wednesday"
};

}  // namespace flumeway
