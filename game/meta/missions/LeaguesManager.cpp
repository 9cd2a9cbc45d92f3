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

LeaguesXpRewardDefinition LeaguesManager::XpRewards() {
    NOT_BUILT_YET();
    return {};
}
int LeaguesManager::RankCount() {
    NOT_BUILT_YET();
    return 0;
}
int LeaguesManager::CurrentRankIndex() {
    NOT_BUILT_YET();
    return 0;
}
engine::Ref<engine::Sprite> LeaguesManager::RankIcon(int) {
    NOT_BUILT_YET();
    return nullptr;
}

}  // namespace flumeway
