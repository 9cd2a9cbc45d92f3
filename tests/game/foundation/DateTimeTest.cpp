// Dates: their stored form, counters, schedules, and the game's clock with its offsets.
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/data/Preferences.h"
#include "engine/scene/Loop.h"
#include "game/debug/CheatsManager.h"
#include "game/foundation/data/CronTabUtility.h"
#include "game/foundation/data/DateTimeExtensions.h"
#include "game/foundation/data/DateTimeUtility.h"
#include "game/foundation/data/RealDateTime.h"

#include <gmock/gmock.h>

using namespace flumeway;
using namespace engine;
using Form = DateTimeUtility::TimeFormat;

namespace {

// Covers the helpers that store dates, shorten time spans, read cron expressions and shift the
// game's clock. Most checks pass fixed values straight to static functions and compare the result.
// The storage test goes through the preferences, and the clock test through a manual clock, cheat
// offsets and a component run by the loop, so each test starts and ends with the same reset.
struct DateTimeTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Assets::Mount("content");
        Preferences::DeleteAll();
    }
    void TearDown() override { SetUp(); }
};

TEST_F(DateTimeTest, AreStoredAndReadBack) {
    const DateTime date(2025, 12, 24, 10, 0, 0, DateTime::Kind::Utc);
    // The set takes in a UTC and a local date as well as the earliest and latest ones, where a
    // time zone shift could leave the valid range.
    for (const DateTime& one :
         {date, date.ToLocal(), DateTime(1, 1, 1, 0, 0, 0, DateTime::Kind::Local), DateTime::Maximum()}) {
        DateTimeUtility::SaveDateTime("date", one);
        const DateTime read = DateTimeUtility::LoadDateTime("date", {});
        // The kind is checked beside the date, since a date that came back without it would later
        // be converted wrongly.
        EXPECT_TRUE(read == one && read.kind == one.kind) << one.ticks;
    }
    const LogCapture log;
    // A missing key is the normal case on a first launch: the fallback is returned and nothing is
    // logged.
    EXPECT_EQ(DateTimeUtility::LoadDateTime("missing", date), date);
    EXPECT_TRUE(log.Lines().empty());
    // A date written out as month/day/year is still accepted, and loading it replaces the text
    // with the tick count.
    Preferences::SetText("date", "12/24/2025 10:00:00");
    EXPECT_EQ(DateTimeUtility::LoadDateTime("date", {}), date);
    EXPECT_EQ(Preferences::GetText("date"), std::to_string(date.ticks)) << "stored anew";
    // One is no number, one fits 64 bits but lies beyond the last valid date, and one does not fit
    // 64 bits at all. Each must give the fallback.
    for (const char* const damaged : {"soon", "4611686018427387903", "99999999999999999999"}) {
        Preferences::SetText("date", damaged);
        EXPECT_EQ(DateTimeUtility::LoadDateTime("date", date), date) << damaged;
    }
    // Three damaged values and the written-out date make four: that date also fails as a number
    // before it is read as text.
    EXPECT_EQ(log.Count("Error on loading DateTime from binary: "), 4);
    EXPECT_EQ(DateTime::Parse("Wed, 24 Dec 2025 10:00:00 GMT"), date);
    // February has no 31st, so the result is empty instead of rolling over into March.
    EXPECT_EQ(DateTime::ParseExact("31/02/2025", "dd/MM/yyyy"), std::nullopt);
}

TEST_F(DateTimeTest, CountersAreShort) {
    const TimeSpan day = TimeSpan::FromDays(1), hour = TimeSpan::FromHours(1), minute = TimeSpan::FromMinutes(1),
                   second = TimeSpan::FromSeconds(1);
    // The forms differ at the edges: two hours give "2h0m" or "2h" depending on whether a zero
    // part is kept, 25 hours and a minute lose their day as "01:01:00", and a negative span
    // becomes "0s".
    const std::vector<std::tuple<TimeSpan, Form, std::string>> cases{
        {day + hour + hour + hour, Form::TwoLargestDenominations, "1d3h"},
        {{}, Form::TwoLargestDenominations, "0s"},
        {hour + hour, Form::TwoLargestDenominations, "2h0m"},
        {hour + hour, Form::TwoLargestNonZero, "2h"},
        {minute + second, Form::TwoLargestNonZero, "1m1s"},
        {day + hour + minute, Form::HourMinuteSecond, "01:01:00"},
        {-second, Form::HourMinuteSecondPositive, "0s"},
        {day + second, Form::LargestDenomination, "1.00:00:01"},
    };
    for (const auto& [span, format, text] : cases) EXPECT_EQ(DateTimeUtility::FormatTimeSpan(span, format), text);
    // Days are folded into the hours here, so 1 day and 2 hours read as 26h.
    EXPECT_EQ(DateTimeUtility::FormatTimeRemaining(day + hour + hour), "26h 0m 0s");
    // The flag leaves out the seconds: 1h 1m 1s becomes "1h 1m".
    EXPECT_EQ(DateTimeUtility::FormatTimeRemaining(hour + minute + second, true), "1h 1m");
    EXPECT_EQ(DateTimeUtility::FormatTimeRemaining({5}), "");
    EXPECT_EQ(DateTimeExtensions::FormatTimeSpan(day + hour), "25h");
    EXPECT_EQ(DateTimeExtensions::FormatDaysHoursMinutes(-day), "0h 0m 0s");
    EXPECT_EQ(Extentions::ToUnixTimestamp(DateTime(1970, 1, 2)), 86400);
    // Going to a date and back must return the same number of seconds, so both directions have to
    // use the same epoch and time zone.
    EXPECT_EQ(DateTimeExtensions::ConvertToEpochTimestamp(DateTimeExtensions::ToDateTime(12345)), 12345);
}

TEST_F(DateTimeTest, SchedulesGoByWholeHours) {
    const DateTime monday(2025, 3, 10, 11), mondayAtTen(2025, 3, 10, 10);
    // At 11:00 the 10:00 slot has passed, yet the "next" date is still today's. Callers cannot
    // assume that the result lies ahead of the date they passed.
    EXPECT_EQ(CronTabUtility::GetNextDateFromCron(monday, "0 10 * * 1"), mondayAtTen) << "over, but today's";
    EXPECT_EQ(CronTabUtility::GetNextDateFromCron(monday, "0 10 * * 2"), mondayAtTen + TimeSpan::FromDays(1));
    // Searching back from March 2025 has to cross the year boundary to reach 24 December 2024.
    EXPECT_EQ(CronTabUtility::GetLastDateFromCron(monday, "0 10 24 12 *"), DateTime(2024, 12, 24, 10));
    // The hour must be a plain number; a wildcard there is refused.
    EXPECT_THROW(CronTabUtility::GetNextDateFromCron(monday, "0 * * * 1"), std::invalid_argument);
    // 31 February never comes and no day has such an hour. Both have to end in an exception and
    // not in an endless search.
    for (const char* const never : {"0 10 31 2 *", "0 511111111 * * *"})
        EXPECT_THROW(CronTabUtility::GetNextDateFromCron(monday, never), std::invalid_argument) << never;
    // This one describes the days for display, and a wrong number of fields gives a message as the
    // result instead of an exception.
    for (const auto& [expression, days] :
         std::map<std::string, std::string>{{"0 10 * * 1,3", "Monday, Wednesday"},
                                            {"0 10 * * 1-5", "From Monday to Friday"},
                                            {"0 10 * *", "Invalid Cron expression format."},
                                            {"0 10 * * *", "Every day"}})
        EXPECT_EQ(CronTabUtility::GetDaysFromCronExpression(expression), days);
}

TEST_F(DateTimeTest, TheGamesClockCanBeShifted) {
    Time::UseManualClock(DateTime(2026, 1, 1, 12).ticks);
    const DateTime now = RealDateTime::LocalNow();
    CheatsManager::RealTimeOffsetHours.SetValue(1.5f);
    CheatsManager::RealTimeOffsetSeconds.SetValue(-30);
    // The manual clock stands still between the two readings, so the difference is the offsets
    // alone: 1.5 hours are 5400 seconds, less 30 makes 5370. The tolerance allows for rounding.
    EXPECT_NEAR((RealDateTime::LocalNow() - now).TotalSeconds(), 90 * 60 - 30, 1e-3);

    const LogCapture log;
    SceneObject::Create("clock").AddComponent<RealDateTime>();
    Loop::RunFor(20, 0.5f);
    EXPECT_FALSE(RealDateTime::IsSynced());
    // The failed fetch is logged once however long the loop runs on, and the clock stays unsynced.
    EXPECT_EQ(log.Count("Real Date Time: Failed to fetch time from Google. Error: offline"), 1);
}

}  // namespace
