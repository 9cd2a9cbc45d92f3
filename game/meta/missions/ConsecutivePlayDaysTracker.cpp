#include "game/meta/missions/ConsecutivePlayDaysTracker.h"

#include "engine/core/Static.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/data/PlayerPrefsVar.h"

#include <utility>

namespace flumeway {

using namespace engine;

namespace {

Static<bool> _reportedThisSession;

PlayerPrefsInt PlayDaysStreak() { return {"Missions_ConsecutivePlayDays_Streak"}; }

}  // namespace

void ConsecutivePlayDaysTracker::TryRegisterPlayDay() {
    if (std::exchange(*_reportedThisSession, true)) return;
    constexpr std::string_view Pattern = "yyyy-MM-dd";
    const PlayerPrefsString lastDate("Missions_ConsecutivePlayDays_LastDate");
    const DateTime today = DateTime::UtcNow().Date();
    const std::optional<DateTime> last = DateTime::ParseExact(lastDate.Value(), Pattern);
    if (last != today) {
        if (last == today - TimeSpan::FromDays(1)) PlayDaysStreak().Add(1);
        else PlayDaysStreak().SetValue(0);
        lastDate.SetValue(today.ToText(Pattern));
    }
    ReportCurrentStreak();
}

void ConsecutivePlayDaysTracker::ReportCurrentStreak() {
    MissionsReportController::ReportMission(MissionsType::Play_Days_Consecutive, PlayDaysStreak().Value());
}

}  // namespace flumeway
