#include "engine/data/Preferences.h"
#include "game/meta/missions/leaderboard/Leaderboard.h"
#include "game/meta/missions/leaderboard/WorldwideLeaderboardScreen.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/sdk/local/LocalAnswers.h"
#include "tests/game/cups/CupGame.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;

namespace {

class LeaderboardTest : public testing::Test {
protected:
    static constexpr const char* RankKey = "LeaderboardPlayerRankWORLDWIDE";

    void SetUp() override {
        UIManager::Instance()->OpenScreenAsync<WorldwideLeaderboardScreen>();
        game.Until(CupGame::Shown<WorldwideLeaderboardScreen>);
        screen = game.Shown<WorldwideLeaderboardScreen>();
        board = screen->worldwideLeaderboard;
        board->ResetLeaderboardProgress();
    }
    void Show(int rank, int step, int points) {
        Preferences::SetInt(RankKey, rank);
        board->_layout->_leaderboardRankData->allowRankRandomRange = true;
        board->_layout->_leaderboardRankData->rankRandomRange = {float(step), float(step)};
        RaceManager::Instance()->AssignScore(points);
        screen->ShowLeaderboard([this] { ++ended; });
        game.Wait(0.05f);
    }
    // By their height on the screen, from the top.
    std::vector<int> Ranks() const {
        std::vector<LeaderboardLayoutUI::Slot> rows = board->_layout->Column().Slots();
        rows.push_back(board->_layout->Column().PlayerSlot());
        std::ranges::sort(rows, std::greater(), [](const auto& row) { return row->Owner().Position().y; });
        std::vector<int> ranks;
        for (const auto& row : rows) ranks.push_back(row->Rank());
        return ranks;
    }

    CupGame game{3};
    Ref<WorldwideLeaderboardScreen> screen;
    Ref<Leaderboard> board;
    int ended = 0;
};

TEST_F(LeaderboardTest, EveryClimbEndsInAnUnbrokenColumnInsideTheTable) {
    const struct {
        int rank, step, points;
    } cases[] = {{1, 50, 10}, {2, 50, 10}, {5, 2, 10},      {6, 1, 10},     {7, 0, 10},   {40, 2, 10},
                 {40, 0, 0},  {3, 0, 0},   {5000, 486, 10}, {9999, 20, 10}, {9999, 0, 0}, {10000, 8, 10}};
    for (const auto& one : cases) {
        SCOPED_TRACE(Format("from {0} by {1}", one.rank, one.step));
        Show(one.rank, one.step, one.points);
        EXPECT_EQ(screen->rvButtonObject->IsActive(), one.rank > 1) << "a video for nothing";
        game.Until(
            [&] {
                EXPECT_THAT(Ranks(), testing::Each(testing::AllOf(testing::Ge(1), testing::Le(10000))));
                return !board->_layout->IsAnimating();
            },
            10);
        const std::vector<int> ranks = Ranks();
        for (size_t i = 1; i < ranks.size(); ++i)
            EXPECT_EQ(ranks[i], ranks[i - 1] + 1) << testing::PrintToString(ranks);
        std::set<std::string> names;
        for (const auto& rival : board->_layout->Column().Slots())
            EXPECT_TRUE(names.insert(rival->_playerName->Text()).second) << rival->_playerName->Text();
        if (one.points > 0) EXPECT_EQ(Preferences::GetInt(RankKey), Max(1, one.rank - one.step));
        else EXPECT_GT(Preferences::GetInt(RankKey), one.rank);
        board->Stop();
    }
}

TEST_F(LeaderboardTest, LeavingAtAnyMomentSavesTheRankAndCallsBackOnce) {
    for (const float seconds : {0.0f, 0.3f, 2.0f, 4.6f, 9.0f}) {
        ended = 0;
        Show(5000, 100, 10);
        game.Wait(seconds);
        for (int i = 0; i < 3; ++i) board->Next();
        game.Wait(1);
        EXPECT_EQ(ended, 1) << seconds;
        EXPECT_TRUE(board->_canvas->IsEnabled()) << "nothing covers it yet";
        EXPECT_EQ(Preferences::GetInt(RankKey), 4900) << seconds;
    }
}

TEST_F(LeaderboardTest, OneVideoCountsThePointsAgainAndClimbsOn) {
    Show(5000, 100, 30);
    game.Wait(1.5f);
    const LeaderboardLayoutUI::Slot player = board->_layout->Column().PlayerSlot();
    player->nameChanged.Raise("Ann");
    for (const bool isWatched : {false, true, true}) {
        LocalAnswers::Tell("rewarded", {.success = isWatched});
        board->RvDoublePoint();
        game.Wait(1);
    }
    EXPECT_EQ(player->_playerName->Text(), "Ann");
    EXPECT_EQ(screen->NewScore(), 60);
    EXPECT_EQ(Preferences::GetInt(RankKey), 4800) << "the game may end before the climb does";
    board->Stop();
    EXPECT_EQ(Preferences::GetInt(RankKey), 4800);
    EXPECT_EQ(ended, 1);
}

TEST(LeaderboardAgainTest, WhoWasFirstBeginsAnewAndStillClimbs) {
    constexpr const char* RankKey = "LeaderboardPlayerRankWORLDWIDE";
    CupGame game{3};
    UIManager::Instance()->OpenScreenAsync<WorldwideLeaderboardScreen>();
    game.Until(CupGame::Shown<WorldwideLeaderboardScreen>);
    Preferences::SetInt(RankKey, 1);
    for (const int points : {80'000, 100}) RaceManager::Instance()->AssignScore(points);
    game.Shown<WorldwideLeaderboardScreen>()->ShowLeaderboard(nullptr);
    game.Wait(0.05f);
    EXPECT_LT(Preferences::GetInt(RankKey), 9500 - 10) << "some 500 races to the top, not thousands";
}

TEST(LeaderboardLeagueTest, RivalsAboveAreInHigherLeaguesAndThoseBelowInLowerOnes) {
    for (const auto& [rank, league] : {std::pair{1, 9}, {2500, 3}, {5001, 3}, {10000, 0}})
        EXPECT_EQ(LeaderboardPlayerSlot::LeagueIndexOfRival(rank, 5000, 3, 10), league) << rank;
}

}  // namespace
