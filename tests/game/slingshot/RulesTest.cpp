#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/data/Preferences.h"
#include "game/foundation/records/SlingshotRecords.h"
#include "game/meta/cups/cups/CupConfiguration.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/modes/slingshot/rules/SlingshotReachModel.h"
#include "game/race/track/CustomLevelData.h"

namespace flumeway {

using namespace engine;

namespace {

class SlingshotRules : public testing::Test {
protected:
    SlingshotRules() { Preferences::DeleteAll(); }
    ~SlingshotRules() override { Destroy(config); }
    const Ref<SlingshotModeConfig> config = new SlingshotModeConfig();
};

TEST_F(SlingshotRules, AStatHasMilestonesCostsAndACap) {
    SlingshotStat stat({.Key = "Speed", .InitialValue = 10, .IncreasePerLevel = 0.5f}, 0);
    std::vector<bool> milestones;
    stat.OnLevelChanged.Add([&](bool isMilestone) { milestones.push_back(isMilestone); });
    for (const auto& [level, cost, value] :
         {std::tuple{0, 100, 10.0f}, {5, 500, 12}, {6, 500, 17.5f}, {7, 500, 18}, {99, 0, 27}}) {
        stat.SetLevel(level);
        EXPECT_EQ(stat.GetCostForNextLevel(), cost) << level;
        EXPECT_EQ(stat.Value(), value) << level;
    }
    EXPECT_EQ(milestones, (std::vector{false, true, false, true}));
    const SlingshotStat capped({.Key = "Speed", .LevelsPerMilestone = 0}, 9);
    EXPECT_EQ(Preferences::GetInt("SlingshotStat.Speed"), 9);
    EXPECT_EQ(capped.CurrentMilestoneProgress(), 0);
}

TEST_F(SlingshotRules, TheLastPoolDecidesTheHighestLevel) {
    config->LevelData = new CustomLevelData();
    config->LevelData->Elements.resize(3);
    EXPECT_EQ(SlingshotReachModel::GetPoolDistance(*config, 13), 1161.5f);
    EXPECT_EQ(SlingshotReachModel::GetStatMaxLevel(*config, 14), 97);
    EXPECT_EQ(SlingshotReachModel::GetCheatStatLevel(*config, 14), 92);
    EXPECT_EQ(SlingshotReachModel::GetStatMaxLevel(*config, 1), 51);
    EXPECT_NEAR(SlingshotReachModel::GetStatLevelForReach(1500), 118.98f, 0.01f);
    EXPECT_NEAR(SlingshotReachModel::GetMaxReach(40), 602.84f, 0.01f);
    Destroy(config->LevelData);
}

TEST_F(SlingshotRules, AnOldLevelIsTakenOverAndANewOneKeepsOnlyTheBestScore) {
    Preferences::SetInt("SlingshotDifficultyLevelV2", 5);
    config->DifficultyConfig.CurrentObjective = SlingshotObjective::ReachDistance;
    SlingshotDifficultyManager progress(config);
    EXPECT_FALSE(Preferences::Has("SlingshotDifficultyLevelV2"));
    EXPECT_EQ(progress.CurrentWorldId(), "01_beach");  // without any cups
    progress.BestDistance.SetValue(7);
    progress.BestScore.SetValue(8);
    for (const auto& [distance, level] : {std::pair{599, 4}, {600, 5}}) {
        progress.SetDistanceReached(distance);
        progress.SetLandedOnPool(true);
        progress.TryIncreaseDifficultyLevel();
        EXPECT_EQ(progress.CurrentDifficultyLevel(), level);
    }
    EXPECT_EQ(progress.BestDistance.Value(), 0);
    EXPECT_EQ(progress.BestScore.Value(), 8);
}

TEST_F(SlingshotRules, ALevelThatCannotBeIsBroughtBack) {
    for (const auto& [stored, level] : {std::pair{2147483647, 13}, {14, 13}, {13, 13}, {-7, 0}}) {
        Preferences::SetInt("SlingshotDifficultyLevel", stored);
        EXPECT_EQ(SlingshotDifficultyManager(config, 13).CurrentDifficultyLevel(), level);
    }
}

TEST_F(SlingshotRules, AWindowHoldsItsLastDayWhole) {
    SlingshotEventRemoteConfig event;
    const auto skinAt = [&](DateTime time) {
        return SlingshotEventReward::TryGetActiveEvent(event, time)
            .value_or(SlingshotEventReward::ActiveEvent())
            .SkinId;
    };
    EXPECT_EQ(skinAt({2026, 10, 31, 23, 59, 59}), "");
    EXPECT_EQ(skinAt({2026, 11, 30, 23, 59, 59}), "character_39");
    EXPECT_EQ(skinAt({2026, 12, 1}), "character_40");
    EXPECT_EQ(skinAt({2027, 1, 1}), "");
    for (const auto& [start, skin] :
         {std::pair{" 01/11/2026 ", "character_39"}, {"1/11/2026", ""}, {"01-11-2026", ""}, {"01/12/2026", ""}}) {
        event.StartDate = start;
        EXPECT_EQ(skinAt({2026, 11, 15}), skin) << start;
    }
    EXPECT_EQ(SlingshotEventReward::FormatEndDate({2026, 11, 30}, "FR"), "NOVEMBRE 30");
    EXPECT_EQ(SlingshotEventReward::FormatEndDate({2026, 11, 30}, "fr"), "NOVEMBER 30");
}

TEST_F(SlingshotRules, TheCooldownEndsToTheSecondAlsoAfter2038) {
    int64_t now = 2'200'000'000;
    SlingshotEventCooldown([&] { return now; }).MarkCompleted();
    const SlingshotEventCooldown stored([&] { return now; });
    now += 72 * 3600 - 1;
    EXPECT_EQ(stored.GetRemaining(72), TimeSpan::FromSeconds(1));
    EXPECT_FALSE(stored.IsOnCooldown(0));
    ++now;
    EXPECT_FALSE(stored.IsOnCooldown(72));
    EXPECT_TRUE(stored.isResetPending());
}

TEST_F(SlingshotRules, PoolRewardsAreReadLeniently) {
    using enum SlingshotPoolRewardType;
    for (const auto& [text, type] : {std::pair{"Slingshot_Tickets", SlingshotTickets},
                                     {"sling-coin", SlingCoins},
                                     {"CARD PACK", CardPacks},
                                     {"coin", None}})
        EXPECT_EQ(SlingshotPoolRewards::ParseType(text), type) << text;
    const std::string table = SlingshotRemoteConfig().SlingshotPoolRewardsJson;
    EXPECT_EQ(SlingshotPoolRewards::GetRewards(table, 3).at(2).RewardAmount, 37000);
    EXPECT_TRUE(SlingshotPoolRewards::GetRewards(table, 15).empty());
    const LogCapture log;
    EXPECT_TRUE(SlingshotPoolRewards::GetRewards("{", 1).empty());
    EXPECT_EQ(log.Count("Invalid SlingshotPoolRewardsJson"), 1);
}

struct NotingFtueHost : ISlingshotFtueHost {
    explicit NotingFtueHost(std::string& steps) : steps(steps) {}
    bool isLegacyFtueCompleted() const override { return isCompleted; }
    void SetLegacyFtueCompleted(bool value) override { isCompleted = value; }
    void TrackFtueStep(std::string_view step, std::string_view via) override { steps += Format("{0}({1})", step, via); }

    std::string& steps;
    bool isCompleted = false;
};

TEST_F(SlingshotRules, TheFirstTimeFlowShowsUpgradesOnlyAfterAMiss) {
    for (const auto& [isNew, hits, expected] : {std::tuple{true, true, "first_launch()completed(lucky_shot)"},
                                                {true, false, "first_launch()show_upgrades()completed(next_launch)"},
                                                {false, false, ""}}) {
        std::string steps;
        SlingshotFtueController ftue(std::make_unique<NotingFtueHost>(steps), isNew, "Step");
        ftue.Reset();
        EXPECT_EQ(ftue.isExitHidden(), isNew);
        for (int shot = 0; shot < 2; ++shot) {
            ftue.EnsureStarted();
            ftue.OnLaunched();
            ftue.OnRunFinished(hits);
            ftue.OnEndPopupClosed();
        }
        EXPECT_EQ(steps, expected);
        EXPECT_TRUE(ftue.isCompleted());
    }
}

}  // namespace

}  // namespace flumeway
