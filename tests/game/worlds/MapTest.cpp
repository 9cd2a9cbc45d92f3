// The progression map: its arithmetic, its ribbon, and that each reward on it is given once.
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cups/map/ProgressionMapHud.h"
#include "game/meta/cups/map/ProgressionMapInGameHud.h"
#include "game/meta/cups/map/ProgressionMapManager.h"
#include "game/meta/cups/map/ProgressionMapProgress.h"
#include "game/meta/cups/map/ProgressionMapScreen.h"
#include "game/meta/cups/map/UIPathProgressBar.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/ui/views/UIManager.h"
#include "tests/game/cups/CupGame.h"
#include "tests/support/Ride.h"

#include <gtest/gtest.h>

using namespace flumeway;
using namespace engine;
using Map = ProgressionMapProgress;

namespace {

struct MapRulesTest : testing::Test {
    MapRulesTest() {
        Program::Start({.isHeadless = true});
        FeatureManager::Start("map");
    }
    ~MapRulesTest() override { Program::End(); }
    static void SetAreas(std::string json) {
        FeatureManager::Configuration().ProgressionMap.Renew();
        FeatureManager::Configuration().ProgressionMap.Config().ProgressionAreasJson = std::move(json);
    }
};

TEST_F(MapRulesTest, PlacesWinAndLoseStars) {
    for (const auto& [spots, place, stars] :
         {std::tuple(16, 1, 15), {16, 10, 7}, {16, 16, 1}, {16, 17, 0}, {8, 5, 8}, {3, 2, 10}, {3, 0, 0}, {0, 1, 0}})
        EXPECT_EQ(Map::CalculateWinStars(15, spots, place), stars) << place << " of " << spots;
    for (const auto& [field, place, stars] : {std::tuple(32, 16, 0), {32, 17, 1}, {32, 32, 10}, {17, 17, 10}})
        EXPECT_EQ(Map::CalculateLoseStars(10, 16, field, place), stars) << place << " of " << field;
}

TEST_F(MapRulesTest, AnAreaOnceReachedStaysAndTheListBeginsAgain) {
    EXPECT_FALSE(Map::ApplyDelta(54));
    EXPECT_TRUE(Map::WillUnlockNextArea(1));
    EXPECT_TRUE(Map::ApplyDelta(66));
    EXPECT_FALSE(Map::ApplyDelta(-500));
    EXPECT_EQ(std::pair(Map::Stars(), Map::AreaIndex()), std::pair(0, 2));
    Map::ApplyDelta(55 + 14 * 65 + 12);
    const AreaNode* node = nullptr;
    int number = 0;
    EXPECT_TRUE(Map::TryGetNextLockedNode(Map::Stars(), node, number));
    EXPECT_EQ(std::tuple(Map::Iteration(), Map::AreaIndex(), number), std::tuple(2, 0, 47));
    EXPECT_EQ(std::pair(Map::GetStarsSinceLastUnlockedNode(), Map::GetStarsBetweenLastAndNextNode()), std::pair(2, 15));
    EXPECT_FLOAT_EQ(Map::GetMapPointPosition(), 45);
    EXPECT_FLOAT_EQ(Map::GetMapPointPosition(20), 1 + 10 / 15.0f);

    Map::MarkRewardClaimed(11, "coins");
    EXPECT_TRUE(Map::IsRewardClaimed(11, "coins") && !Map::IsRewardClaimed(1, "coins"));
    Map::Reset();
    EXPECT_TRUE(Map::Stars() == 0 && Map::Iteration() == 1 && !Map::IsRewardClaimed(11, "coins"));
}

TEST_F(MapRulesTest, OddAreasGiveNeutralAnswers) {
    for (const char* const json : {" ", "{broken", R"({"_progressionAreas": [{}]})"}) {
        SetAreas(json);
        EXPECT_TRUE(Map::GetNodeRewards().empty() && Map::GetStarsBetweenLastAndNextNode(5) == 0) << json;
        EXPECT_EQ(Map::GetCurrentMaxLoseStars(), 0) << json;
    }
    SetAreas(R"({"_progressionAreas": [{"_areaNodes": [{"_requiredRaceStars": 5, "_maxLoseRaceStars": 2},
        {"_requiredRaceStars": 5, "_maxLoseRaceStars": 7}, {"_requiredRaceStars": 5}]}, {"_areaNodes": [{}]}]})");
    EXPECT_EQ(Map::GetCurrentMaxLoseStars(), 2);
    Map::ApplyDelta(10);
    EXPECT_EQ(Map::GetCurrentMaxLoseStars(), 7);
    EXPECT_EQ(Map::GetAreaOrdinalForStars(1000), 1) << "an area without stars is never left";
}

TEST_F(MapRulesTest, TheRibbonEndsAtItsProgress) {
    RectTransform& root = RectTransform::Create("Ribbon", nullptr);
    UIPathProgressBar& bar = root.Owner().AddComponent<UIPathProgressBar>();
    UIPathProgressBar::Stations stations;
    for (const Vector2 place : {Vector2(0, 0), Vector2(200, 100), Vector2(-200, 300), Vector2(0, 900)}) {
        stations.push_back(&RectTransform::Create("Station", &root.Owner()));
        stations.back()->SetAnchoredPosition(place);
    }
    bar.SetPathPoints(stations);
    bar._roundedCaps = false;
    bar.SetProgress(bar.GetProgressAtPointIndex(2));
    const std::vector<FlatVertex>& corners = bar.CurrentMesh().vertices;
    const Vector3 left = corners[corners.size() - 2].position, right = corners.back().position;
    EXPECT_NEAR(Distance((left + right) / 2, Vector3(-200, 300, 0)), 0, 0.1f);
    EXPECT_NEAR(Distance(left, right), bar._width, 0.01f);
    EXPECT_NEAR(corners.back().uv.y, bar.Progress(), 1e-4f);
    EXPECT_EQ(std::pair(bar.GetProgressAtPointIndex(-1), bar.GetProgressAtPointIndex(9)), std::pair(0.0f, 1.0f));
    bar.SetProgress(5, 0);
    EXPECT_TRUE(bar.CurrentMesh().vertices.empty());
}

TEST(MapViewsTest, RewardsAreGivenOnceHoweverEarlyOneLeaves) {
    const Ride ride(3);
    Loop::RunFor(2);
    CurrencyManager& balances = *CurrencyManager::Instance();
    const int coins = balances.GetBalance(CurrencyType::Coins), gems = balances.GetBalance(CurrencyType::Gems);
    const Ref<CardData> card = CardManager::Instance()->GetCardData("character_9");
    ASSERT_FALSE(card->IsUnlocked());
    Map::ApplyDelta(57);
    int closings = 0;
    const auto visit = [&](float seconds) {
        ProgressionMapManager::Instance()->OpenProgressionMapScreen(false, [&] { ++closings; });
        Loop::RunFor(seconds);
        UIManager::Instance()->Clean();
        Loop::RunFor(4);
        return std::tuple(balances.GetBalance(CurrencyType::Coins) - coins,
                          balances.GetBalance(CurrencyType::Gems) - gems, card->IsUnlocked(), Map::LastSeenStars());
    };
    EXPECT_EQ(visit(1.2f), std::tuple(100, 0, false, 0));
    EXPECT_EQ(visit(4), std::tuple(100, 15, true, 57));
    EXPECT_EQ(visit(4), std::tuple(100, 15, true, 57));
    EXPECT_EQ(closings, 3);
}

TEST(MapViewsTest, TheLevelNeverFallsWhereAnAreaBeginsAnew) {
    const CupGame game(1, 1, "map");
    for (const auto& [race, level] : {std::pair{2, 2}, {3, 3}, {1, 3}}) {
        game.Finish(1);
        EliminationRaceManager::LeaveToNextRace();
        game.Until([] { return !GameManager::GameStarted(); });
        EXPECT_EQ(std::pair(game.Cups().CurrentRaceInCup(), FeatureManager::CurrentLevel()), std::pair(race, level));
    }
}

TEST(MapViewsTest, DisplaysFollowWhatARaceBrought) {
    const Ride ride(3);
    Loop::RunFor(3);
    Map::ApplyDelta(20);
    ProgressionMapHud& menu = *Copy(*Assets::Template("ui/map/widget")).GetComponent<ProgressionMapHud>();
    menu.Owner().SetActive(false);
    Map::ApplyDelta(7);
    menu.Owner().SetActive(true);
    Loop::RunFor(0.3f);
    EXPECT_TRUE(menu._areaNodeNumber->Text() == "2" && menu._fillBar->FillAmount() > 10 / 15.0f);
    Loop::RunFor(1);
    EXPECT_TRUE(menu._areaNodeNumber->Text() == "3" && menu._raceStarsCount->Text() == "2/30");
    EXPECT_NEAR(menu._fillBar->FillAmount(), 2 / 30.0f, 1e-4f);
    EXPECT_TRUE(menu._rewardPreview->IsEnabled());
    Map::MarkRewardClaimed(2, "skin");
    menu.RefreshRaceStars();
    EXPECT_FALSE(menu._rewardPreview->IsEnabled()) << "given before stars were lost";
    Map::ApplyDelta(938);
    menu.RefreshRaceStars();
    EXPECT_TRUE(menu._areaNodeNumber->Text() == "46" && !menu._rewardPreview->IsEnabled()) << "no promise";

    auto& result = *Copy(*Assets::Template("ui/map/result")).GetComponent<ProgressionMapInGameHud>();
    for (const auto& [amount, gained, text, stars] :
         {std::tuple(4, true, "4", 4u), {3, false, "-3", 0u}, {0, false, "0", 0u}}) {
        result.ShowResult(amount, gained, "Beach Area");
        Loop::RunFor(1);
        EXPECT_EQ(result._raceStarsCount->Text(), text);
        EXPECT_EQ(result._raceStarsSpawnArea->Owner().FindAllBelow<Image>().size(), stars);
    }
}

}  // namespace
