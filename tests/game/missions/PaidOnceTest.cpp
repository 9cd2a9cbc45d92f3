// The game ends in each of the waits between earning a reward and getting it.
#include "game/meta/cards/CardManager.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "tests/support/MissionGame.h"

#include <gtest/gtest.h>

namespace flumeway {

using namespace engine;

namespace {

constexpr int OddCoins = 251, OddGems = 17;  // no pack holds these amounts

void UseOddAmounts() {
    MissionsManager::Config().CoinsRewardAmount = OddCoins;
    MissionsManager::Config().GemsRewardAmount = OddGems;
    LeaguesRemoteConfig& tower = FeatureManager::Configuration().Leagues.Config();
    tower.Pattern = {2, 1, 2, 1, 2, 0, 0, 0, 0, 0};
    tower.RewardDefinition = R"({"Data":[{"RewardType":1,"BaseAmount":251},{"RewardType":3},{"RewardType":3}]})";
}

// Gains and opened packs are counted in the store, so the counts end where all else does.
void CountRewards() {
    CurrencyManager::Instance()->CurrencyBalanceChanged.Add([](CurrencyType, int amount, Ref<SceneObject>) {
        Preferences::SetInt(Format("Gains of {0}", amount), Preferences::GetInt(Format("Gains of {0}", amount)) + 1);
    });
    MissionGame::Tally("mission_58");
}

int GainsOf(int amount) { return Preferences::GetInt(Format("Gains of {0}", amount)); }
int PacksOpened() { return Preferences::GetInt("Tally_mission_58_Progress"); }

constexpr const char* UntilAllIsGiven = R"({"onward": "menu"}, {"wait": 2}, {"onward": "menu"})";

}  // namespace

TEST(PaidOnce, AClaimThatFillsTheTrack) {
    for (const float seconds : {0.5f, 1.9f, 2.9f, 4.2f}) {  // medals fly; the bar fills; between bubbles; in the pack
        SCOPED_TRACE(seconds);
        MissionGame game(CountRewards, UseOddAmounts);
        MissionsRewardManager::Instance()->AddProgress(3);  // owed, and not shown yet
        game.Play(R"({"mission": 2}, {"tap": "Missions"}, {"tap": "Claim"})");
        game.Wait(seconds);
        game.Restart();
        if (game.Daily().MissionAt(2)->IsComplete()) game.Play(R"({"tap": "Missions"}, {"tap": "Claim"}, {"wait": 5})");
        game.Play(UntilAllIsGiven);
        game.Play(R"({"tap": "Missions"}, {"wait": 1})");
        EXPECT_EQ(std::tuple(GainsOf(OddCoins), GainsOf(OddGems), PacksOpened()), std::tuple(1, 1, 1));
        EXPECT_EQ(MissionsRewardManager::Instance()->RewardProgress(), 1) << "is carried into the second track";
        EXPECT_EQ(MissionsRewardManager::Instance()->GetTotalAmount(), 10);
    }
}

TEST(PaidOnce, AClimbOverTwoPacksAndTwoRanks) {
    for (const char* const until : {R"({"wait": 1})", R"({"wait": 3.5})",
                                    R"({"until": "screen CardPackScreen"}, {"wait": 1})", R"({"onward": "menu"})"}) {
        SCOPED_TRACE(until);
        MissionGame game(CountRewards, UseOddAmounts);
        game.Play(std::string(R"({"xp": 790}, )") + until);
        game.Restart();
        game.Play(UntilAllIsGiven);
        EXPECT_EQ(std::tuple(GainsOf(OddCoins), PacksOpened()), std::tuple(1, 2));
        EXPECT_EQ(game.Leagues().CurrentRank()->RankName, "Silver II");
        EXPECT_FALSE(game.Leagues().IsPendingCompletedSteps());
        EXPECT_TRUE(OwedRewards::All().empty());
    }
}

TEST(PaidOnce, AnEventsClaimWhoseScreenIsLeftAtOnce) {
    for (const float seconds : {0.4f, 1.3f, 2.15f}) {  // medals fly; the bar fills; the pack is about to come
        SCOPED_TRACE(seconds);
        const MissionGame game(CountRewards);
        game.Play(R"({"mission": 0, "event": true}, {"tap": "SpecialMissions"}, {"tap": "Claim"})");
        game.Wait(seconds);
        game.Play(R"({"tap": "Back"}, {"until": "screen CardPackScreen", "within": 5}, {"onward": "menu"})");
        EXPECT_EQ(PacksOpened(), 1);
        EXPECT_EQ(SpecialMissionsRewardManager::Instance()->RewardProgress(), 1);
    }
}

TEST(PaidOnce, TheEventsLastClaimThoughTheNextEventHasBegun) {
    for (const float seconds :
         {0.5f, 1.6f, 3.0f, 20.0f}) {  // medals fly; the grant waits; in a pack; at that pack's end
        SCOPED_TRACE(seconds);
        MissionGame game(CountRewards, UseOddAmounts);
        for (int claim = 0; claim < 4; ++claim) SpecialMissionsRewardManager::Instance()->AddCompletedMission();
        game.Play(R"({"mission": 1, "event": true}, {"tap": "SpecialMissions"}, {"tap": "Claim"})");
        game.Wait(seconds);
        game.Restart(7 * 24);
        if (game.Special().IsClaimOnlySession())
            game.Play(R"({"tap": "SpecialMissions"}, {"tap": "Claim"}, {"wait": 3})");
        game.Play(UntilAllIsGiven);
        EXPECT_EQ(CardManager::Instance()->GetCardData("character_38")->CardCount.Value(), 1);
        EXPECT_EQ(PacksOpened(), 1);
        EXPECT_EQ(game.Special().SessionEventId(), "20_01_2026");
        EXPECT_TRUE(game.Special().IsEventActive());
    }
}

// Its result is credited while the managers start.
TEST(PaidOnce, ACupWonBeforeTheGameEndedCountsForAllMissions) {
    MissionGame game([] {
        for (const char* const mission : {"mission_7", "mission_21"}) MissionGame::Tally(mission);
    });
    for (const int slot : {0, 1}) game.Special().ChangeMission(slot);  // the second asks for coins now
    game.Play(R"({"cup": 5, "round": 3}, {"tap": "Play"}, {"finish": 1}, {"wait": 1})");
    const auto coins = [] {
        std::vector<int> counts{MissionGame::Balance(CurrencyType::Coins)};
        for (const char* const counter :
             {"Tally_mission_7", "SpecialMissionsData_13_01_2026_mission_8", "SkinMissionProgress_character_37"})
            counts.push_back(Preferences::GetInt(std::string(counter) + "_Progress"));
        return counts;
    };
    const std::vector<int> before = coins();
    game.Restart();
    const std::vector<int> after = coins();
    EXPECT_GE(after[0], before[0] + 100);
    for (size_t i = 1; i < after.size(); ++i) EXPECT_EQ(after[i] - before[i], after[0] - before[0]) << i;
    EXPECT_EQ(Preferences::GetInt("Tally_mission_21_Progress"), 1);
}

}  // namespace flumeway
