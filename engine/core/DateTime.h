// Dates and spans of time, in ticks of 100 ns; dates count from the beginning of year 1. A date knows whether
// it is meant in UTC or in the device's time zone; the zone can change between writing and reading.
#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

struct TimeSpan {
    static constexpr int64_t TicksPerSecond = 10'000'000;
    static constexpr int64_t TicksPerMinute = 60 * TicksPerSecond;
    static constexpr int64_t TicksPerHour = 60 * TicksPerMinute;
    static constexpr int64_t TicksPerDay = 24 * TicksPerHour;

    int64_t ticks = 0;

    constexpr auto operator<=>(const TimeSpan&) const = default;
    constexpr TimeSpan operator+(TimeSpan b) const { return {ticks + b.ticks}; }
    constexpr TimeSpan operator-(TimeSpan b) const { return {ticks - b.ticks}; }
    constexpr TimeSpan operator-() const { return {-ticks}; }

    // Its parts as they are written beside each other, and the whole in one unit.
    constexpr int Days() const { return int(ticks / TicksPerDay); }
    constexpr int Hours() const { return int(ticks / TicksPerHour % 24); }
    constexpr int Minutes() const { return int(ticks / TicksPerMinute % 60); }
    constexpr int Seconds() const { return int(ticks / TicksPerSecond % 60); }
    constexpr double TotalHours() const { return double(ticks) / double(TicksPerHour); }
    constexpr double TotalMinutes() const { return double(ticks) / double(TicksPerMinute); }
    constexpr double TotalSeconds() const { return double(ticks) / double(TicksPerSecond); }

    static constexpr TimeSpan FromDays(double value) { return {int64_t(value * double(TicksPerDay))}; }
    static constexpr TimeSpan FromHours(double value) { return {int64_t(value * double(TicksPerHour))}; }
    static constexpr TimeSpan FromMinutes(double value) { return {int64_t(value * double(TicksPerMinute))}; }
    static constexpr TimeSpan FromSeconds(double value) { return {int64_t(value * double(TicksPerSecond))}; }

    std::string ToText() const;  // "-1.02:03:04.5000000": days and fraction only where there are any
};

struct DateTime {
    enum class Kind : uint8_t { Unspecified = 0, Utc = 1, Local = 2 };
    static constexpr int64_t MaximumTicks = 3'155'378'975'999'999'999;  // the end of year 9999

    int64_t ticks = 0;
    Kind kind = Kind::Unspecified;

    DateTime() = default;
    explicit DateTime(int64_t ticks, Kind kind = Kind::Unspecified) : ticks(ticks), kind(kind) {}
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, Kind kind = Kind::Unspecified);
    static DateTime UtcNow();
    static DateTime Now();  // local
    static DateTime Minimum() { return DateTime(0); }
    static DateTime Maximum() { return DateTime(MaximumTicks); }

    bool operator==(const DateTime& b) const { return ticks == b.ticks; }  // as written, whatever the kinds are
    auto operator<=>(const DateTime& b) const { return ticks <=> b.ticks; }
    DateTime operator+(TimeSpan span) const { return DateTime(ticks + span.ticks, kind); }
    DateTime operator-(TimeSpan span) const { return DateTime(ticks - span.ticks, kind); }
    TimeSpan operator-(DateTime b) const { return {ticks - b.ticks}; }

    int Year() const { return Calendar().year; }
    int Month() const { return Calendar().month; }  // from 1
    int Day() const { return Calendar().day; }
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    int DayOfWeek() const { return int((ticks / TimeSpan::TicksPerDay + 1) % 7); }  // 0: Sunday
    TimeSpan TimeOfDay() const { return {ticks % TimeSpan::TicksPerDay}; }
    DateTime Date() const { return DateTime(ticks - TimeOfDay().ticks, kind); }

    DateTime ToLocal() const;  // an unspecified date counts as UTC
    DateTime ToUtc() const;    // an unspecified date counts as local

    // One number that keeps the moment and the kind, for storing.
    int64_t ToBinary() const;
    static std::optional<DateTime> FromBinary(int64_t data);  // none outside the calendar

    // Patterns of dd MM yyyy HH hh mm ss tt; everything else stands for itself.
    std::string ToText(std::string_view pattern) const;
    static std::optional<DateTime> ParseExact(std::string_view text, std::string_view pattern);
    // "12/24/2025 10:00:00", "2025-12-24T10:00:00Z", "Wed, 24 Dec 2025 10:00:00 GMT", also without a time.
    static std::optional<DateTime> Parse(std::string_view text);

private:
    struct Days {
        int year, month, day;
    };
    Days Calendar() const;
};

}  // namespace engine
