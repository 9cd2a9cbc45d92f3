// The player's rank on one board, and where a showing takes it: up when the score has grown, else a little down.
#pragma once

#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/meta/missions/leaderboard/LeaderboardData.h"

namespace flumeway {

class LeaderboardRankLogic {
public:
    explicit LeaderboardRankLogic(engine::Ref<LeaderboardRankData> data);
    const LeaderboardRankData& Data() const { return *data; }

    // What is stored.
    int GetPlayerRank() const;
    void SaveNewRank() const { savedRank.SetValue(NewRank); }
    void ResetRank() const { savedRank.SetValue(data->playerStartRank); }

    // A showing. Each question about the ranks earned draws anew.
    void Initialize(int previousScore, int newScore);
    int GetRankEarned(int previousScore, int newScore) const;
    int GetNextRank(int previousScore, int newScore) const;
    int GetNextRankFromStep(int previousScore, int newScore, int rankStep) const;

    int PlayerRank = 0;  // when it began
    int NewRank = 0;
    int RankStep = 0;  // never below 0
    int PreviousScore = 0;
    int NewScore = 0;
    bool RankUp = false;

private:
    engine::Ref<LeaderboardRankData> data;
    PlayerPrefsInt savedRank;
};

}  // namespace flumeway
