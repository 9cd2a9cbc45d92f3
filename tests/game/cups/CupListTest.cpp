#include "engine/core/Log.h"
#include "engine/data/Preferences.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Ownership.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/map/ProgressionMapProgress.h"
#include "game/meta/cups/screens/CupScreen.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "tests/game/cups/CupGame.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;
using testing::ElementsAre;

namespace {

// A manager of its own over five cups of three races, started anew as often as a test likes.
class CupListTest : public testing::Test {
protected:
    ~CupListTest() override { ExpectToldToRace(); }
    static void ExpectToldToRace() {
        const CupManager& cups = *CupManager::Instance();
        const RaceInCups& race = RaceInCups::Current().value();
        EXPECT_EQ(std::tuple(race.raceNumber, race.cupNumber, race.raceInCup, race.cupIndex, race.worldId),
                  std::tuple(cups.GetCurrentRaceNumber(), cups.CurrentCupNumber(), cups.CurrentRaceInCup(),
                             cups.CurrentCupIndex(), cups.CurrentCup()->GetWorldId()));
    }
    CupManager& Launch(std::string remoteCups = {}) {
        Destroy(&CupManager::Instance()->Owner());
        FeatureManager::Configuration().Cups.Config().Json = std::move(remoteCups);
        SceneObject& host = SceneObject::CreateInactive("Cups");
        CupManager& cups = host.AddComponent<CupManager>();
        cups.cupConfiguration = &UntilRestart(*new CupConfiguration);
        for (const char* const id : {"a", "b", "c", "d", "e"})
            cups.cupConfiguration->_cupSettings.push_back({.name = Format("Cup {0}", id), .worldId = id});
        host.SetActive(true);
        return cups;
    }
    static std::vector<int> Progress() {
        std::vector<int> all;
        for (const CupData& cup : CupManager::Instance()->Cups()) all.push_back(cup.GetProgress());
        return all;
    }
    CupGame game{1};
};

TEST_F(CupListTest, TheLastCupLeadsIntoTheSecondPass) {
    CupManager& cups = Launch();
    cups.OnCupUnlocked.Add([&](const CupData& cup) { EXPECT_EQ(RaceInCups::Current()->worldId, cup.GetWorldId()); });
    for (int race = 1; race <= 15; ++race) {
        ASSERT_EQ(cups.GetCurrentRaceNumber(), race);
        ExpectToldToRace();
        EXPECT_EQ(cups.GetCurrentCupWorldId(), cups.CurrentCup()->GetWorldId());
        cups.AddCurrentCupProgress();
    }
    for (const CupManager* const now : {&cups, static_cast<CupManager*>(nullptr)}) {
        const CupManager& manager = now ? *now : Launch();
        EXPECT_EQ(manager.GetCurrentRaceNumber(), 16);
        EXPECT_EQ(manager.CurrentCupNumber(), 6);
        EXPECT_EQ(manager.CurrentCup()->GetName(), "Cup a 2");
        EXPECT_THAT(Progress(), ElementsAre(1, 0, 0, 0, 0));
    }
    EXPECT_EQ(Preferences::GetInt("CupData_e_1_Progress"), 4);
}

TEST_F(CupListTest, ACupHasNoMoreRacesThanTheScreenCanShow) {
    const LogCapture reported;
    EXPECT_EQ(CupData({.name = "Endless", .levels = 1000000}, 1, {}).Settings.levels, 1000);
    EXPECT_TRUE(reported.Has("Endless"));
}

TEST_F(CupListTest, StoredValuesThatDisagreeAreBroughtInLine) {
    const struct {
        std::map<std::string, int> stored;
        std::vector<int> progress;
    } cases[] = {
        {{{"CupManager_currentCupNumber", 5}, {"CupData_a_1_Progress", 4}}, {4, 4, 4, 4, 1}},
        {{{"CupData_a_1_Progress", 9}, {"CupData_b_1_Progress", 2}, {"CupData_d_1_Progress", 3}}, {4, 2, 0, 0, 0}},
        {{{"CupData_Cup a_1_Progress", 3}}, {3, 0, 0, 0, 0}},  // under its name, by an older version
    };
    for (const auto& one : cases) {
        Preferences::DeleteAll();
        for (const auto& [key, value] : one.stored) Preferences::SetInt(key, value);
        Launch();
        EXPECT_EQ(Progress(), one.progress);
    }
}

TEST_F(CupListTest, ADamagedPassOrCupNumberIsWorkedOutFromTheOther) {
    for (int i = 0; i < 12; ++i) Launch().CompleteCurrentCup();
    for (const char* const key : {"CupManager_Iteration", "CupManager_currentCupNumber"})
        for (const std::optional<int> damage : {std::optional<int>(), {-7}, {std::numeric_limits<int>::max()}}) {
            SCOPED_TRACE(Format("{0} {1}", key, damage.value_or(0)));
            damage ? Preferences::SetInt(key, *damage) : Preferences::SetText(key, "noise");
            Preferences::SetText("CupData_a_3_Progress", "noise");  // a won cup's own may be damaged, too
            const CupManager& cups = Launch();
            ASSERT_EQ(cups.CurrentCupNumber(), 13);
            ASSERT_EQ(cups.CurrentCup()->GetName(), "Cup c 3");
        }
}

TEST_F(CupListTest, AfterAHardResetEveryPassIsPlayedAgain) {
    CupManager& cups = Launch();
    for (int i = 0; i < 12; ++i) cups.CompleteCurrentCup();
    cups.HardResetCupProgress();
    for (int race = 1; race <= 45; ++race) {
        ASSERT_EQ(cups.GetCurrentRaceNumber(), race);
        cups.AddCurrentCupProgress();
    }
}

TEST_F(CupListTest, RemoteCupsReplaceTheBuiltInOnesUnlessTheyCannotBePlayed) {
    const LogCapture log;
    EXPECT_EQ(Launch(R"({"_cupSettings": []})").CupCount(), 5);
    EXPECT_EQ(Launch(R"({"_cupSettings": [{"_name": "None", "_levels": 0}]})").CupCount(), 5);
    EXPECT_EQ(log.Count("the built-in ones stay"), 2);

    Preferences::SetInt("CupData_Cup a_1_Progress", 2);
    CupManager& single = Launch(R"({"_cupSettings": [{"_name": "Only", "_levels": 5, "_qualifyingSpots": [20, 10]}]})");
    EXPECT_THAT(Progress(), ElementsAre(2));
    EXPECT_EQ(single.CurrentCup()->Settings.GetQualifyingSpot(4), 10);
    single.CompleteCurrentCup();
    EXPECT_EQ(single.GetNextCupName(), "Only 3");
    EXPECT_EQ(CupScreen::PlayersPercent(0, 1), 70);
}

TEST_F(CupListTest, AreasFollowTheStarsIntoLoopedPasses) {
    ProgressionMapRemoteConfig& map = FeatureManager::Configuration().ProgressionMap.Config();
    map.IsEnabled = true;
    map.LoopedQualifyingPositions = {5, 4};
    Preferences::SetInt("ProgressionMap_UnlockedAreaOrdinal", ProgressionMapProgress::GetAreaCount() + 1);
    const CupManager& cups = Launch();
    EXPECT_EQ(cups.CurrentCupNumber(), ProgressionMapProgress::GetAreaCount() + 2);
    EXPECT_EQ(cups.CurrentCup()->GetName(), "Temple Area 2");
    EXPECT_THAT(cups.CurrentCup()->Settings.qualifyingSpots, ElementsAre(5, 4, 4));
    EXPECT_TRUE(cups.Cups()[0].IsCompleted() && !cups.Cups()[2].IsUnlocked());
}

TEST_F(CupListTest, ATimeWithAreasOrFewerCupsCostsNone) {
    constexpr const char* TwoCups = R"({"_cupSettings": [{"_worldId": "a"}, {"_worldId": "b"}]})";
    for (const int won : {2, 4, 5, 7}) {
        Preferences::DeleteAll();
        for (int i = 0; i < won; ++i) Launch().CompleteCurrentCup();
        EXPECT_EQ(Launch(TwoCups).GetCurrentRaceNumber(), 3 * won + 1);
        for (const auto& [hasAreas, remoteCups] : {std::pair(true, ""), {false, TwoCups}, {false, ""}}) {
            FeatureManager::Configuration().ProgressionMap.Config().IsEnabled = hasAreas;
            Launch(remoteCups);
        }
        EXPECT_EQ(CupManager::Instance()->CurrentCupNumber(), won + 1);
        EXPECT_EQ(CupManager::Instance()->GetCurrentRaceNumber(), 3 * won + 1);
    }
}

TEST_F(CupListTest, TheOfferWithoutAdsComesAfterTheFirstAndALaterCupOfADay) {
    CupManager& cups = Launch();
    EXPECT_FALSE(cups.ShouldShowNoAdsPopup());
    int offers = 0;
    for (int won = 1; won <= 8; ++won) {
        cups.CompleteCurrentCup();
        const bool isOffered = cups.ShouldShowNoAdsPopup();
        EXPECT_TRUE(isOffered || won > 1);
        offers += isOffered;
        cups.MarkNoAdsPopupShown();
        EXPECT_FALSE(cups.ShouldShowNoAdsPopup()) << "once";
    }
    EXPECT_EQ(offers, 2);
}

}  // namespace
