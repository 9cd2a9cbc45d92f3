#include "game/meta/missions/leagues/tower/LeaguesSceneView.h"
#include "game/meta/missions/leagues/tower/ScrollCamera.h"
#include "game/ui/views/UIManager.h"
#include "tests/support/MissionGame.h"

#include <gtest/gtest.h>

namespace flumeway {

using namespace engine;

TEST(Leagues, TheTowerFollowsFromTheRecordOrElseFromItsDefaults) {
    const MissionGame game;
    LeaguesConfiguration& tower = game.Leagues().Configuration();
    const auto describe = [&] {
        std::string text = Format("{0} steps to {1}:", tower.Steps.size(), tower.GetTotalXpRequired());
        for (const int index : {1, 2, 3, 6, 8, 16, 45}) {
            const LeaguesStepData& step = *tower.GetStepData(index);
            text += Format(" {0}", step.IsRankStep()
                                       ? step.RankId
                                       : Format("{0} {1}", step.RewardAmount(), EnumName(step.GetRewardType())));
        }
        return text;
    };
    const std::function<void(LeaguesRemoteConfig&)> faults[] = {[](auto& record) { record.Pattern = {}; },
                                                                [](auto& record) { record.Pattern = {0}; },
                                                                [](auto& record) { record.Pattern = {1}; },
                                                                [](auto& record) { record.XPRequirementBase = 0; },
                                                                [](auto& record) { record.RewardDefinition = "{"; },
                                                                [](auto& record) { record.RewardDefinition = R"({"Data":[]})"; }};
    const std::string expected = "45 steps to 37740: 600 Coins rank_1 15 Gems 15 CardPack 750 Coins 940 Coins rank_27";
    EXPECT_EQ(describe(), expected);
    for (const auto& spoil : faults) {
        const LogCapture log;
        LeaguesRemoteConfig record;
        spoil(record);
        tower.Initialize(record);
        EXPECT_TRUE(log.Has("the defaults hold"));
        EXPECT_EQ(describe(), expected);
    }
}

TEST(Leagues, RankAndStepsFollowTheExperience) {
    const MissionGame game;
    const struct {
        int xp;
        const char* rank;
        size_t pending;
        float toNextRank, steps;
    } cases[] = {{0, "Bronze", 0, 0, 0},
                 {155, "Bronze", 0, 155.0f / 470, 0.5f},
                 {470, "Silver I", 2, 0, 2},
                 {800, "Silver I", 3, 0.5f, 3 + 10.0f / 340},
                 {50'000, "Grand Champion III", 45, 1, 45}};
    for (const auto& one : cases) {
        CurrencyManager::Instance()->GetCurrency(CurrencyType::XP)->SetBalance(one.xp);
        game.Leagues().UpdateState(false);
        EXPECT_EQ(game.Leagues().CurrentRank()->RankName, one.rank);
        EXPECT_EQ(game.Leagues().CompletedSteps().size(), one.pending);
        EXPECT_NEAR(game.Leagues().CurrentStepProgress(), one.toNextRank, 1e-4) << one.xp;
        EXPECT_NEAR(game.Leagues().TotalProgress() * 45, one.steps, 1e-4) << one.xp;
    }
}

TEST(Leagues, WhoWaitsForTheScreenHearsOnceAndAfterItsPacks) {
    const MissionGame game;
    int finished = 0;
    CurrencyManager::Instance()->GetCurrency(CurrencyType::XP)->SetBalance(2050);
    game.Leagues().UpdateState(false);
    game.Leagues().OpenLeaguesScreen(false, [&] { ++finished; });
    game.Play(R"({"until": "screen CardPackScreen"})");
    EXPECT_EQ(finished, 0);
    game.Play(R"({"onward": "menu"})");
    EXPECT_EQ(finished, 1);
}

TEST(Leagues, OnlyATapOnTheTowerItselfLeavesIt) {
    const MissionGame game;
    const auto isShown = [] { return UIManager::Instance()->CurrentScreen()->GetType().name == "LeaguesScreen"; };
    const auto height = [] { return MissionGame::Leagues().SceneView()->FindBelow<ScrollCamera>(true)->Position().y; };
    const std::string drag =
        R"({"press": [0.5, 0.85]}, {"drag": [0.5, 0.1], "seconds": 0.4}, {"release": true}, {"wait": 1})";
    game.Play(R"({"tap": "Leagues"}, {"wait": 2})");
    EXPECT_GT(height(), 1000) << "the first visit begins at the top";
    game.Play(R"({"wait": 5}, )" + drag);
    EXPECT_GT(height(), 100);
    game.Play(R"({"tap": "Down"}, {"wait": 2})");
    EXPECT_TRUE(isShown());
    EXPECT_EQ(height(), 0);
    game.Play(drag + R"(, {"tap": "Back"}, {"wait": 2})");
    EXPECT_FALSE(isShown());
    game.Play(R"({"tap": "Leagues"}, {"wait": 2}, {"tap": [0.5, 0.5]}, {"wait": 2})");
    EXPECT_FALSE(isShown());
}

}  // namespace flumeway
