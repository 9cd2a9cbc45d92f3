/*
 * Turns dates into counts from the start of 1970 and back, and spans into short texts. The
 * ConvertTo methods go through SinceEpoch, which brings local dates to UTC first, while
 * ToUnixTimestamp subtracts the date as it stands. At two hours ahead of UTC, the local 02:00 of
 * the first day is 0 for the former and 7200 for the latter.
 */
#include "game/foundation/data/DateTimeExtensions.h"

#include "game/foundation/texts/TimeTexts.h"

namespace flumeway {

using namespace engine;

namespace {

const DateTime epochStart(1970, 1, 1, 0, 0, 0, DateTime::Kind::Utc);

TimeSpan SinceEpoch(DateTime date) { return (date.kind == DateTime::Kind::Local ? date.ToUtc() : date) - epochStart; }

}  // namespace

double Extentions::ToUnixTimestamp(DateTime date) { return (date - epochStart).TotalSeconds(); }

std::string DateTimeExtensions::ToDayTime(DateTime date) { return date.ToText("hh:mm tt"); }

std::string DateTimeExtensions::FormatTimeSpan(TimeSpan timeSpan) {
    const int hours = int(timeSpan.TotalHours());
    if (timeSpan.TotalHours() < 1) return FormatTime("{0}m", timeSpan.Minutes());
    return timeSpan.Minutes() > 0 ? FormatTime("{0}h:{1}m", hours, timeSpan.Minutes()) : FormatTime("{0}h", hours);
}

std::string DateTimeExtensions::FormatDaysHoursMinutes(TimeSpan timeSpan) {
    // A span below zero is shown as "0h 0m 0s".
    const TimeSpan span = std::max(timeSpan, TimeSpan());
    if (span.Days() < 1) return FormatTime("{0}h {1}m {2}s", span.Hours(), span.Minutes(), span.Seconds());
    return FormatTime("{0}d {1}h {2}m", span.Days(), span.Hours(), span.Minutes());
}

int64_t DateTimeExtensions::ConvertToEpochTimestamp(DateTime dateTime) {
    // Integer division drops the fraction towards zero, so ToDateTime brings back whole seconds
    // only.
    return SinceEpoch(dateTime).ticks / TimeSpan::TicksPerSecond;
}
int64_t DateTimeExtensions::ConvertToEpochTimestampMillis(DateTime dateTime) {
    return SinceEpoch(dateTime).ticks / (TimeSpan::TicksPerSecond / 1000);
}
DateTime DateTimeExtensions::ToDateTime(int64_t epoch) {
    return (epochStart + TimeSpan{epoch * TimeSpan::TicksPerSecond}).ToLocal();
}

}  // namespace flumeway
