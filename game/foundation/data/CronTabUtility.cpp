/*
 * Finds the nearest day, today included, that fits a five-field schedule, and puts a schedule's
 * weekdays into words. The last and the next date share Search, which takes the hour from the
 * expression and steps a day back or forward until IsCrontabMatch agrees; the interval check and
 * the remaining time build on both. Lists and ranges of weekdays are read only by
 * GetDaysFromCronExpression: the matching throws when it compares one.
 */
#include "game/foundation/data/CronTabUtility.h"

#include "engine/core/Format.h"

#include <charconv>
#include <stdexcept>

namespace flumeway {

using namespace engine;

namespace {

std::vector<std::string> Split(const std::string& text, char divider) {
    // Starts with one empty part, so the result is never empty: "" gives one part, "1,,3" gives
    // three.
    std::vector<std::string> parts(1);
    for (const char c : text) {
        if (c == divider) parts.emplace_back();
        else parts.back() += c;
    }
    return parts;
}

std::optional<int> Number(const std::string& text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be used up: "5x", " 5" and "" give nothing, and so does a number too
    // large for int.
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}
int NumberOrThrow(const std::string& text) {
    if (const auto number = Number(text)) return *number;
    throw std::invalid_argument("a schedule's field is no number: " + text);
}

std::string DayName(int day) {
    constexpr const char* names[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    return day >= 0 && day < 7 ? names[day] : std::to_string(day);
}

DateTime Search(DateTime from, const std::string& expression, int stepInDays) {
    const std::vector<std::string> fields = Split(expression, ' ');
    // The hour cannot be "*" here, because the candidate is built from it. With fewer than two
    // fields at() throws std::out_of_range.
    const int hour = NumberOrThrow(fields.at(1));
    if (hour < 0 || hour > 23) throw std::invalid_argument("no day has the hour of the schedule " + expression);
    DateTime candidate = from.Date() + TimeSpan::FromHours(hour);
    constexpr int allDates = 41 * 366;  // February 29 falls on each day of the week within 40 years
    for (int day = 0; day < allDates; ++day) {
        if (CronTabUtility::IsCrontabMatch(candidate, fields)) return candidate;
        candidate = candidate + TimeSpan::FromDays(stepInDays);
    }
    throw std::invalid_argument("no day matches the schedule " + expression);
}

}  // namespace

bool CronTabUtility::IsCrontabMatch(DateTime time, const std::vector<std::string>& fields) {
    // The 0 fills the minute's place, so that parts and fields share their indices.
    const int parts[] = {0, time.Hour(), time.Day(), time.Month(), time.DayOfWeek()};
    for (size_t i = 1; i < 5; ++i)
        if (fields.at(i) != "*" && NumberOrThrow(fields[i]) != parts[i]) return false;
    return true;
}

DateTime CronTabUtility::GetLastDateFromCron(DateTime currentTime, const std::string& crontabExpression) {
    return Search(currentTime, crontabExpression, -1);
}
DateTime CronTabUtility::GetNextDateFromCron(DateTime currentTime, const std::string& crontabExpression) {
    return crontabExpression.empty() ? DateTime::Minimum() : Search(currentTime, crontabExpression, 1);
}
bool CronTabUtility::CheckIfDateIsInsideCronTabInterval(DateTime currentTime, const std::string& start,
                                                        const std::string& end) {
    // With "0 10 * * *" and "0 18 * * *", noon lies between today's two hours and is inside. At
    // 9:00 the start found is today's 10:00, still ahead, so the answer is false.
    return currentTime >= GetLastDateFromCron(currentTime, start) &&
           currentTime <= GetNextDateFromCron(currentTime, end);
}
TimeSpan CronTabUtility::TimeMissingToNextCronTab(DateTime currentTime, const std::string& crontab) {
    return GetNextDateFromCron(currentTime, crontab) - currentTime;
}

std::string CronTabUtility::GetDaysFromCronExpression(const std::string& cronExpression) {
    const std::vector<std::string> fields = Split(cronExpression, ' ');
    if (fields.size() != 5) return "Invalid Cron expression format.";
    const std::string& days = fields[4];
    if (days == "*") return "Every day";
    if (days.find('-') != std::string::npos) {
        const std::vector<std::string> ends = Split(days, '-');
        // A dash was found, so Split gave at least two parts and ends[1] exists. "1-5" becomes
        // "From Monday to Friday"; "1-3-5" is refused below.
        const auto from = Number(ends[0]), to = Number(ends[1]);
        if (ends.size() != 2 || !from || !to) return "No specific days matched the Cron expression.";
        return Format("From {0} to {1}", DayName(*from), DayName(*to));
    }
    std::string names;
    for (const std::string& part : Split(days, ',')) {
        if (const auto day = Number(part)) names += (names.empty() ? "" : ", ") + DayName(*day);
    }
    return names;
}

}  // namespace flumeway
