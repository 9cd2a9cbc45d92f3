#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/interface/Image.h"
#include "engine/scene/Loop.h"
#include "engine/system/Program.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/cups/seasons/SeasonManager.h"
#include "game/meta/cups/seasons/SeasonSchedule.h"
#include "game/meta/cups/seasons/SeasonalSpriteBinder.h"

#include <gmock/gmock.h>

using namespace flumeway;
using namespace engine;

namespace {

struct SeasonTest : testing::Test {
    SeasonTest() {
        Program::Start({.isHeadless = true});
        config.IsEnabled = true;
        config.EventIds = {"feast", " eve ", "twin", "", "broken", "spooky"};
        config.EventStarts = {"12-20", "12-31", "12-31", "01-01", "02-30", "10-25"};
        config.EventEnds = {"01-05", "01-01", "01-01", "12-31", "03-01", "11-02", "spare"};
    }
    ~SeasonTest() override { Program::End(); }
    static void SetDay(int month, int day) { Time::UseManualClock(DateTime(2024, month, day, 12).ticks); }
    SeasonsRemoteConfig config;
};

TEST_F(SeasonTest, TheShortestEventStandsInForTheSeason) {
    SeasonManager::Initialize(config);
    const std::tuple<int, int, std::string, std::string> days[] = {
        {1, 5, "feast", "winter"},   {1, 6, "winter", "winter"},  {2, 29, "winter", "winter"},
        {3, 19, "winter", "winter"}, {3, 20, "spring", "spring"}, {10, 30, "spooky", "autumn"},
        {12, 20, "feast", "autumn"}, {1, 1, "eve", "winter"}};
    for (const auto& [month, day, current, base] : days) {
        SetDay(month, day);
        EXPECT_EQ(SeasonManager::currentSeasonId(), current) << month << "-" << day;
        EXPECT_EQ(SeasonManager::baseSeasonId(), base) << month << "-" << day;
    }
    int day = 0;
    EXPECT_TRUE(SeasonSchedule::TryParseMmDd(" 2-29 ", day) && day == 229);
    for (const char* const text : {"02-30", "13-01", "03 - 20", "+3-20", "0320", "-20", "03-", "3--2"})
        EXPECT_FALSE(SeasonSchedule::TryParseMmDd(text, day)) << text;

    const LogCapture log;
    config.BaseSeasonStarts = {"soon"};
    SeasonManager::Initialize(config);
    EXPECT_TRUE(SeasonManager::currentSeasonId() == "default" && log.Has("No valid base seasons"));
}

TEST_F(SeasonTest, ANewDayAndAForcedSeasonAreAnnounced) {
    SetDay(6, 20);
    SeasonManager::Initialize(config);
    std::vector<std::string> heard;
    SeasonManager::onSeasonChanged.Add([&](std::string id) { heard.push_back(id); });
    SeasonManager::StartForegroundRolloverWatch({});
    SetDay(6, 21);
    Loop::RunFor(125, 0.25f);
    SeasonManager::CheatForceSeason("spooky");
    EXPECT_EQ(SeasonManager::baseSeasonId(), "autumn");
    SeasonManager::CheatCycleForceSeason();
    SeasonManager::CheatForceSeason(" ");
    EXPECT_THAT(heard, testing::ElementsAre("summer", "spooky", "spring", "summer"));
}

TEST_F(SeasonTest, APictureFollowsTheSeasonWhileItIsShown) {
    SceneObject& object = SceneObject::CreateInactive("Icon");
    Image& image = object.AddComponent<Image>();
    const Ref<Sprite> usual = Assets::Get<Sprite>("ui/icons/star");
    image.SetSprite(usual);
    object.AddComponent<SeasonalSpriteBinder>()._addressSuffix = "/card";
    object.SetActive(true);
    const auto shownIn = [&](const char* season, bool staysShown) {
        SeasonManager::CheatForceSeason(season);
        object.SetActive(staysShown);
        Loop::RunFrames(5);
        return image.GetSprite();
    };
    const Ref<Sprite> wintry = shownIn("environments/04_winter", true);
    EXPECT_TRUE(wintry && wintry != usual);
    EXPECT_TRUE(shownIn("without", true) == usual);
    EXPECT_TRUE(shownIn("environments/13_autumn", false) == usual) << "it came too late";
}

}  // namespace
