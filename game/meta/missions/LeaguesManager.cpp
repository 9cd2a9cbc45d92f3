#include "game/meta/missions/LeaguesManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(LeaguesManager)

bool LeaguesManager::IsPendingCompletedRank() const {
    NOT_BUILT_YET();
    return false;
}
bool LeaguesManager::ShouldAutoOpenForPendingRank() const {
    NOT_BUILT_YET();
    return false;
}
void LeaguesManager::ReportLeagueMissionProgress() { NOT_BUILT_YET(); }
void LeaguesManager::OpenLeaguesScreen(bool, std::function<void()>) { NOT_BUILT_YET(); }

}  // namespace flumeway
