/*
 * Converts dates between a count of ticks since 1 January of year 1, calendar fields, text and a
 * 64-bit stored form. Parse picks a pattern and ParseExact reads the text by it into Parts, whose
 * Date checks the ranges before a DateTime is built. The kind says whether the ticks are local or
 * UTC; local dates are stored as UTC and get the local offset back when read.
 */
#include "engine/core/DateTime.h"

#include "engine/core/Time.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <chrono>

namespace engine {
namespace {

using std::chrono::sys_days;

constexpr auto firstDay = sys_days(std::chrono::year(1) / 1 / 1);
constexpr std::array<std::string_view, 12> months = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                                     "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};

std::string TwoDigits(int value) { return {char('0' + value / 10), char('0' + value % 10)}; }

bool ReadNumber(std::string_view text, int& value) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // from_chars stops at the first character that is no digit and accepts a minus, so both the
    // end and the sign are checked.
    return error == std::errc() && end == text.data() + text.size() && !text.empty() && text[0] != '-';
}

struct Parts {
    int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
    bool afternoon = false, halfDay = false;

    std::optional<DateTime> Date() const {
        const std::chrono::year_month_day date = std::chrono::year(year) / month / day;
        // ok() refuses days that the month doesn't have, such as 30 February. The constructor
        // doesn't check, so this has to come first.
        if (!date.ok() || year < 1 || year > 9999 || minute > 59 || second > 59 || hour > (halfDay ? 12 : 23))
            return std::nullopt;
        // On the half-day clock 12 counts as 0: 12 AM becomes 0, 12 PM 12 and 03 PM 15. Without
        // "hh" in the pattern, AM and PM have no effect.
        return DateTime(year, month, day, halfDay ? hour % 12 + (afternoon ? 12 : 0) : hour, minute, second);
    }
};

}  // namespace

std::string TimeSpan::ToText() const {
    const TimeSpan size{ticks < 0 ? -ticks : ticks};
    std::string text = ticks < 0 ? "-" : "";
    if (size.Days() > 0) text += std::to_string(size.Days()) + '.';
    text += TwoDigits(size.Hours()) + ':' + TwoDigits(size.Minutes()) + ':' + TwoDigits(size.Seconds());
    if (const int64_t fraction = size.ticks % TicksPerSecond) {
        const std::string digits = std::to_string(fraction);
        // Leading zeros keep the place value: 5000 ticks are written as .0005000.
        text += '.' + std::string(7 - digits.size(), '0') + digits;
    }
    return text;
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, Kind kind) : kind(kind) {
    const auto date = sys_days(std::chrono::year(year) / month / day);
    ticks = (date - firstDay).count() * TimeSpan::TicksPerDay + hour * TimeSpan::TicksPerHour +
            minute * TimeSpan::TicksPerMinute + second * TimeSpan::TicksPerSecond;
}

DateTime::Days DateTime::Calendar() const {
    const std::chrono::year_month_day date(firstDay + std::chrono::days(ticks / TimeSpan::TicksPerDay));
    return {int(date.year()), int(unsigned(date.month())), int(unsigned(date.day()))};
}

DateTime DateTime::UtcNow() { return DateTime(Time::UtcTicks(), Kind::Utc); }
DateTime DateTime::Now() { return UtcNow().ToLocal(); }

DateTime DateTime::ToLocal() const {
    // Whatever isn't marked local is taken as UTC here, while ToUtc takes whatever isn't marked
    // UTC as local.
    return kind == Kind::Local ? *this : DateTime(ticks + Time::LocalOffsetTicks(ticks), Kind::Local);
}
DateTime DateTime::ToUtc() const {
    if (kind == Kind::Utc) return *this;
    // The offset is looked up by UTC ticks, which aren't known yet, so a first guess finds them
    // roughly. If +1 hour turns to +2 at 01:00 UTC, local 01:30 first gets +2 and the guess 23:30
    // of the day before; the offset there is +1, which gives the right 00:30.
    const int64_t guess = ticks - Time::LocalOffsetTicks(ticks);
    return DateTime(ticks - Time::LocalOffsetTicks(guess), Kind::Utc);  // the offset that held then
}

// Bits 0 to 61 hold the ticks, of UTC for a local date; bits 62 and 63 the kind.
constexpr int64_t tickRange = int64_t(1) << 62;

int64_t DateTime::ToBinary() const {
    const int64_t stored = kind == Kind::Local ? ToUtc().ticks : ticks;
    // The mask keeps the low 62 bits even of negative ticks, which a local date soon after the
    // calendar's beginning can have in UTC; FromBinary restores the sign.
    return int64_t(uint64_t(stored & (tickRange - 1)) | uint64_t(kind) << 62);
}
std::optional<DateTime> DateTime::FromBinary(int64_t data) {
    const int mark = int(uint64_t(data) >> 62);
    int64_t ticks = data & (tickRange - 1);
    // Marks 0 and 1 hold the ticks as they are; 2 and 3 are both read as local.
    if (mark < 2) return ticks <= MaximumTicks ? std::optional(DateTime(ticks, Kind(mark))) : std::nullopt;
    if (ticks > tickRange - TimeSpan::TicksPerDay) ticks -= tickRange;  // UTC was before the calendar's beginning
    const DateTime local = DateTime(ticks, Kind::Utc).ToLocal();
    // Checked after the conversion, since the offset can move a date across either end of the
    // range.
    return local.ticks >= 0 && local.ticks <= MaximumTicks ? std::optional(local) : std::nullopt;
}

std::string DateTime::ToText(std::string_view pattern) const {
    std::string text;
    const int hour = Hour();
    for (size_t i = 0; i < pattern.size();) {
        const auto is = [&](std::string_view mark) {
            return pattern.substr(i, mark.size()) == mark && (i += mark.size(), true);
        };
        // A match also moves `i` past the mark; what matches no mark is copied as it stands. For
        // "hh", hour 0 gives 12 and 13 gives 01.
        if (is("yyyy")) text += std::string(4 - std::to_string(Year()).size(), '0') + std::to_string(Year());
        else if (is("dd")) text += TwoDigits(Day());
        else if (is("MM")) text += TwoDigits(Month());
        else if (is("HH")) text += TwoDigits(hour);
        else if (is("hh")) text += TwoDigits((hour + 11) % 12 + 1);
        else if (is("mm")) text += TwoDigits(Minute());
        else if (is("ss")) text += TwoDigits(Second());
        else if (is("tt")) text += hour < 12 ? "AM" : "PM";
        else text += pattern[i++];
    }
    return text;
}

std::optional<DateTime> DateTime::ParseExact(std::string_view text, std::string_view pattern) {
    Parts parts;
    size_t at = 0;
    for (size_t i = 0; i < pattern.size();) {
        const auto is = [&](std::string_view mark) {
            return pattern.substr(i, mark.size()) == mark && (i += mark.size(), true);
        };
        const auto number = [&](size_t digits, int& value) {
            const std::string_view part = text.substr(std::min(at, text.size()), digits);
            // Moves on even when the text is too short, which is why the starts of substr are
            // limited to the text's size.
            at += digits;
            return part.size() == digits && ReadNumber(part, value);
        };
        bool good = true;
        if (is("yyyy")) good = number(4, parts.year);
        else if (is("dd")) good = number(2, parts.day);
        else if (is("MM")) good = number(2, parts.month);
        else if (is("HH")) good = number(2, parts.hour);
        else if (is("hh")) good = parts.halfDay = number(2, parts.hour);
        else if (is("mm")) good = number(2, parts.minute);
        else if (is("ss")) good = number(2, parts.second);
        else if (is("tt")) {
            parts.afternoon = text.substr(std::min(at, text.size()), 2) == "PM";
            good = parts.afternoon || text.substr(std::min(at, text.size()), 2) == "AM";
            at += 2;
        } else good = at < text.size() && text[at++] == pattern[i++];
        if (!good) return std::nullopt;
    }
    // Text left over after the pattern is refused too.
    return at == text.size() ? parts.Date() : std::nullopt;
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    if (const size_t comma = text.find(", "); comma != std::string_view::npos) {  // "Wed, 24 Dec 2025 10:00:00 GMT"
        text.remove_prefix(comma + 2);
        // The weekday before the comma is dropped unchecked. The month's name stands at 3 to 5 and
        // is replaced by its number, so "24 Dec 2025" becomes "24 12 2025" and fits a pattern of
        // digits.
        const auto month = std::ranges::find(months, text.substr(std::min<size_t>(3, text.size()), 3));
        if (month == months.end() || !text.ends_with(" GMT")) return std::nullopt;
        std::string digits(text.substr(0, text.size() - 4));
        digits.replace(3, 3, TwoDigits(int(month - months.begin()) + 1));
        std::optional<DateTime> date = ParseExact(digits, "dd MM yyyy HH:mm:ss");
        if (date) date->kind = Kind::Utc;
        return date;
    }
    const bool utc = text.ends_with('Z');
    if (utc) text.remove_suffix(1);
    // Month before day in the forms with slashes. A pattern has to fit the whole text, so a date
    // with a time isn't cut short by the pattern without one.
    for (const std::string_view pattern :
         {"MM/dd/yyyy HH:mm:ss", "MM/dd/yyyy", "yyyy-MM-ddTHH:mm:ss", "yyyy-MM-dd HH:mm:ss", "yyyy-MM-dd"}) {
        if (std::optional<DateTime> date = ParseExact(text, pattern)) {
            if (utc) date->kind = Kind::Utc;
            return date;
        }
    }
    return std::nullopt;
}

}  // namespace engine
