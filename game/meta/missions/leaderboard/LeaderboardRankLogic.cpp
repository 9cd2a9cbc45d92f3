#include "game/meta/missions/leaderboard/LeaderboardRankLogic.h"

#include "engine/core/Random.h"

namespace flumeway {

using namespace engine;

LeaderboardRankLogic::LeaderboardRankLogic(Ref<LeaderboardRankData> data)
    : data(data), savedRank(LeaderboardConst::playerRankLeaderboardKey + data->configName, data->playerStartRank) {}

int LeaderboardRankLogic::GetPlayerRank() const {
    return Clamp(savedRank.Value(), LeaderboardConst::firstRank, LeaderboardConst::lastRank);
}

void LeaderboardRankLogic::Initialize(int previousScore, int newScore) {
    PreviousScore = previousScore;
    NewScore = newScore;
    RankUp = newScore > previousScore;
    PlayerRank = GetPlayerRank();
    RankStep = GetRankEarned(previousScore, newScore);
    NewRank = GetNextRankFromStep(previousScore, newScore, RankStep);
}

int LeaderboardRankLogic::GetRankEarned(int previousScore, int newScore) const {
    constexpr int SmallestDrop = 2, LargestDrop = 4;
    int step = data->GetRankForScore(newScore);
    if (data->allowRankRandomRange) step = Random::Range(int(data->rankRandomRange.x), int(data->rankRandomRange.y));
    if (newScore <= previousScore)
        step = Min(Random::Range(SmallestDrop, LargestDrop + 1), LeaderboardConst::lastRank - PlayerRank);
    return Clamp(step, 0, Max(0, PlayerRank - LeaderboardConst::firstRank));
}

int LeaderboardRankLogic::GetNextRank(int previousScore, int newScore) const {
    return GetNextRankFromStep(previousScore, newScore, GetRankEarned(previousScore, newScore));
}

int LeaderboardRankLogic::GetNextRankFromStep(int previousScore, int newScore, int rankStep) const {
    return newScore > previousScore ? PlayerRank - rankStep : PlayerRank + rankStep;
}

}  // namespace flumeway
