#include "game/meta/missions/ConsecutivePlayDaysTracker.h"

#include "engine/core/Static.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/foundation/data/RealDateTime.h"

#include <utility>

namespace flumeway {

using namespace engine;

namespace {

constexpr std::string_view Pattern = "yyyy-MM-dd";

Static<std::optional<DateTime>> _reportedDay;  // in this run of the program, which may last for days

PlayerPrefsInt PlayDaysStreak() { return {"Missions_ConsecutivePlayDays_Streak"}; }

// Flights move the calendar. A date that comes again has been counted. One that the flight skips is not missed until it
// is over, too, in the zone where the last date was written down. Older saves have dates of UTC, and no zone.
void Count(DateTime now) {
    const PlayerPrefsString lastDate("Missions_ConsecutivePlayDays_LastDate");
    const PlayerPrefsInt lastZone("Missions_ConsecutivePlayDays_LastZone");  // minutes ahead of UTC
    const DateTime today = now.Date(), utc = now.ToUtc();
    const TimeSpan day = TimeSpan::FromDays(1);
    const std::optional<DateTime> last = DateTime::ParseExact(lastDate.Value(), Pattern);
    if (last == today || last == today + day) return;
    const DateTime there = (utc + TimeSpan::FromMinutes(lastZone.Value())).Date();
    if (last < today && last >= std::min(today, there) - day) PlayDaysStreak().Add(1);
    else PlayDaysStreak().SetValue(0);
    lastDate.SetValue(today.ToText(Pattern));
    lastZone.SetValue(int((now - utc).TotalMinutes()));
}

}  // namespace

void ConsecutivePlayDaysTracker::TryRegisterPlayDay() {
    const DateTime now = RealDateTime::LocalNow();
    if (std::exchange(*_reportedDay, now.Date()) == now.Date()) return;
    Count(now);
    ReportCurrentStreak();
}

void ConsecutivePlayDaysTracker::ReportCurrentStreak() {
    MissionsReportController::ReportMission(MissionsType::Play_Days_Consecutive, PlayDaysStreak().Value());
}

}  // namespace flumeway
