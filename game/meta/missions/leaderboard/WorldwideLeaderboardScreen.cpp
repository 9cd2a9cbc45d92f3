#include "game/meta/missions/leaderboard/WorldwideLeaderboardScreen.h"

#include "game/meta/missions/leaderboard/Leaderboard.h"
#include "game/race/flow/EventBus.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(WorldwideLeaderboardScreen, topConfettiFxObject, rvButtonObject, worldwideLeaderboard, leaderboardLayout)

void WorldwideLeaderboardScreen::OnStart() {
    UIScreen::OnStart();
    leaderboardLayout->rankProgressionProcessed.Add(this, &WorldwideLeaderboardScreen::OnRankProgression);
    leaderboardLayout->rankUpdated.Add(this, &WorldwideLeaderboardScreen::OnRankUpdated);
}

void WorldwideLeaderboardScreen::SetPlayerScore(int currentScore, int lastRaceScore) {
    previousScore = currentScore - lastRaceScore;
    newScore = currentScore;
}

void WorldwideLeaderboardScreen::Open(bool, TransitionParams transitionParams) {
    UIScreen::Open(true, std::move(transitionParams));
    EventBus::OnWorldWideLeaderboardShow.Raise();
    topConfettiFxObject->SetActive(true);
}

void WorldwideLeaderboardScreen::ShowLeaderboard(std::function<void()> callback) {
    ResetWorldwideRvSession();
    worldwideLeaderboard->Show(previousScore, newScore, std::move(callback));
    if (leaderboardLayout->RankLogic().GetPlayerRank() == LeaderboardConst::firstRank) ShowPart(rvButtonObject, false);
}

void WorldwideLeaderboardScreen::ResetWorldwideRvSession() {
    _worldwideRvConsumed = false;
    SyncRvButtonVisibility();
}
void WorldwideLeaderboardScreen::MarkWorldwideRvConsumed() {
    _worldwideRvConsumed = true;
    SyncRvButtonVisibility();
}
void WorldwideLeaderboardScreen::SyncRvButtonVisibility() { ShowPart(rvButtonObject, !_worldwideRvConsumed); }

// So near the top a video would not be worth it.
void WorldwideLeaderboardScreen::OnRankUpdated() {
    constexpr int TooFewRanks = 6;
    if (leaderboardLayout->RankLogic().PlayerRank - newRanks > TooFewRanks) return;
    ShowPart(rvButtonObject, false);
    newRanks = 0;
}

}  // namespace flumeway
