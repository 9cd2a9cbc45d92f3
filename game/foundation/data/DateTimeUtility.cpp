/*
 * Keeps dates in the preferences as the number from ToBinary, and writes spans as counter texts.
 * Loading tries that number first, then a written date, then falls back to the default.
 */
#include "game/foundation/data/DateTimeUtility.h"

#include "engine/core/Log.h"
#include "engine/data/Preferences.h"
#include "game/foundation/texts/TimeTexts.h"

#include <charconv>

namespace flumeway {

using namespace engine;

void DateTimeUtility::SaveDateTime(const std::string& key, DateTime dateTime) {
    Preferences::SetText(key, std::to_string(dateTime.ToBinary()));
}

DateTime DateTimeUtility::LoadDateTime(const std::string& key, DateTime defaultValue) {
    // This is a view, not a copy: keep its uses ahead of SaveDateTime, which writes the same key.
    const std::string_view text = Preferences::PeekText(key);
    if (text.empty()) return defaultValue;
    int64_t data = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), data);
    // The number must fill the text: "2025-03-07" starts with a readable 2025 but leaves a rest,
    // so it goes on to Parse.
    if (error == std::errc() && end == text.data() + text.size()) {
        if (const auto date = DateTime::FromBinary(data)) return *date;
    }
    Log::Error("Error on loading DateTime from binary: {0} holds {1}", key, text);
    const std::optional<DateTime> written = DateTime::Parse(text);
    if (!written) return defaultValue;
    SaveDateTime(key, *written);
    return *written;
}

std::string DateTimeUtility::DateTimeToStringFormat(DateTime dateTime) {
    return dateTime.ToText("MM/dd/yyyy HH:mm:ss");
}

std::string DateTimeUtility::FormatTimeRemaining(TimeSpan timeRemaining, bool hideSecondsOver1Hour) {
    const bool hasHours = timeRemaining.TotalHours() >= 1;
    std::string text;
    if (hasHours) text += FormatTime("{0}h ", int(timeRemaining.TotalHours()));
    // Tests the total, not the part, so a zero between hours and seconds stays: 3605 seconds give
    // "1h 0m 5s".
    if (timeRemaining.TotalMinutes() >= 1) text += FormatTime("{0}m ", timeRemaining.Minutes());
    if (timeRemaining.TotalSeconds() >= 1 && !(hideSecondsOver1Hour && hasHours))
        text += FormatTime("{0}s", timeRemaining.Seconds());
    // A space is left at the end when the seconds were hidden. Less than one second gives an empty
    // text.
    if (text.ends_with(' ')) text.pop_back();
    return text;
}

std::string DateTimeUtility::FormatTimeSpan(TimeSpan span, TimeFormat format) {
    const int days = span.Days(), hours = span.Hours(), minutes = span.Minutes(), seconds = span.Seconds();
    const bool zeroToo = format == TimeFormat::TwoLargestDenominations;
    // Only neighbouring units are paired: one day and five minutes give "1d0h" with zeroToo and
    // "1d" without, never the minutes.
    const auto pair = [&](const char* both, const char* one, int large, int small) {
        return small > 0 || zeroToo ? FormatTime(both, large, small) : FormatTime(one, large);
    };
    switch (format) {
        case TimeFormat::TwoLargestDenominations:
        case TimeFormat::TwoLargestNonZero:
            if (days >= 1) return pair("{0}d{1}h", "{0}d", days, hours);
            if (hours >= 1) return pair("{0}h{1}m", "{0}h", hours, minutes);
            if (minutes >= 1) return pair("{0}m{1}s", "{0}m", minutes, seconds);
            return seconds >= 1 ? FormatTime("{0}s", seconds) : FormatTime(Zero);
        case TimeFormat::HourMinuteSecondPositive:
            // All four parts must be used up before "0s" is shown; otherwise the case shares the
            // clock text below.
            if (days <= 0 && hours <= 0 && minutes <= 0 && seconds < 1) return FormatTime(Zero);
            [[fallthrough]];
        case TimeFormat::HourMinuteSecond: return Format("{0:00}:{1:00}:{2:00}", hours, minutes, seconds);
        default: return span.ToText();
    }
}

}  // namespace flumeway
