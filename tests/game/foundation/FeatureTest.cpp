// Features: when they are on, what their records start with, and who is found by type.
#include "engine/data/Assets.h"
#include "engine/scene/Loop.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/CameraPositionRemoteConfig.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/records/PowerRecords.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/foundation/records/SlingshotRecords.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/sdk/TolvexAds.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <set>

#include <unistd.h>

using namespace flumeway;
using namespace engine;

namespace {

// Checks how feature records are filled from named profiles, when a feature counts as on, and what
// the records answer for odd values. FeatureManager::Start loads a profile over the records'
// defaults, and the tests then read the features through the one shared configuration. Two tests
// go through the shipped profiles and tables themselves, so a bad name or a shortened table fails
// here. The last builds records directly and needs no manager.
struct FeatureTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Assets::Mount("content");
    }
    void TearDown() override { Loop::Restart(); }
};

TEST_F(FeatureTest, IsOnFromItsFirstLevel) {
    EXPECT_FALSE(FeatureManager::HasConfiguration());
    // Before the first Start the level can be asked for and is 0, while asking for the
    // configuration throws.
    EXPECT_EQ(FeatureManager::CurrentLevel(), 0);
    EXPECT_THROW(FeatureManager::Configuration(), NoneReference);
    FeatureManager::Start("defaults");
    ASSERT_TRUE(FeatureManager::HasConfiguration());
    FeatureConfiguration& features = FeatureManager::Configuration();
    EXPECT_TRUE(features.HybridMeta && features.GemRevive && !features.Missions);

    int level = 8;
    // The level is handed over as a function and asked for on each check, so changing the captured
    // variable is enough to switch Missions on at level 9.
    FeatureManager::Initialize([&] { return level; }, [] { return 3; });
    EXPECT_FALSE(features.Missions);
    level = 9;
    EXPECT_TRUE(features.Missions && features.Missions.IsEnabled());
    // The record's own switch wins over the level: turned off, the feature stays off at level 9.
    features.Missions.Config().IsEnabled = false;
    EXPECT_FALSE(features.Missions);
    features.HybridMeta.Config().IsEnabled = false;
    EXPECT_TRUE(features.HybridMeta) << "always on";
    // The pointer is cast to the base type, so only a check at run time can tell that the record
    // does not belong to Cups.
    features.Cups.Initialize(std::shared_ptr<FeatureConfig>(std::make_shared<MissionsRemoteConfiguration>()));
    EXPECT_FALSE(features.Cups) << "a record of another type is none";

    // A second manager removes its own object, which leaves this Ref empty, and the first
    // configuration stays at the same address.
    const Ref<SceneObject> second = &SceneObject::Create("second").AddComponent<FeatureManager>().Owner();
    EXPECT_FALSE(second);
    EXPECT_EQ(&FeatureManager::Configuration(), &features);
}

TEST_F(FeatureTest, RecordsAreReadOverTheirDefaultsAndFoundByType) {
    FeatureManager::Start("lanes");
    FeatureConfiguration& features = FeatureManager::Configuration();
    EXPECT_TRUE(features.LevelGeneration && features.ChaseCamera.Config().IsEnabled)
        << "its own fields, and those of live";
    // The profile turns off this one field, and the fields it does not name keep their defaults.
    EXPECT_FALSE(features.BraidedLanes.Config().IsEnabled);
    EXPECT_TRUE(features.BraidedLanes.Config().MultiLaneEnabled) << "field by field";
    EXPECT_THAT(features.BraidedLanes.Config().RaceTableRaces, testing::ElementsAre(2, 3));

    EXPECT_EQ(FeatureManager::GetFeatureTypes(features).at("BraidedLanes"), "BraidedLanesRemoteConfig");
    // The lookup returns the feature's own record and not a copy, so a change made through it
    // takes effect. Where no record is found the result is null.
    EXPECT_EQ(features.GetConfigOfType("BraidedLanesRemoteConfig"), &features.BraidedLanes.Config());
    EXPECT_EQ(features.GetConfigOfType("MissionsRemoteConfiguration"), nullptr);
    // A feature that already has its record refuses another one, since that would replace what
    // others may point to.
    EXPECT_THROW(features.InitializeConfig(features.BraidedLanes, std::make_shared<BraidedLanesRemoteConfig>()),
                 std::invalid_argument);

    // The reference from before stays valid across Start. What the lanes profile switched on is
    // off again, so nothing is carried from one profile to the next.
    FeatureManager::Start("defaults");
    EXPECT_FALSE(features.LevelGeneration);
    const LogCapture log;
    // An unknown name is logged and the built-in defaults are used, which here brings back the
    // BraidedLanes that the first profile had turned off.
    FeatureManager::Start("nowhere");
    EXPECT_TRUE(log.Has("There is no remote configuration named nowhere") && features.HybridMeta);
    EXPECT_TRUE(features.BraidedLanes.Config().IsEnabled) << "what ships with the game stands in";

    // The process id in the name keeps test runs at the same time from sharing the folder.
    const std::string folder = testing::TempDir() + "flumeway-profiles-" + std::to_string(getpid());
    std::filesystem::create_directories(folder + "/config");
    // This is valid JSON but a list, while a profile has to be an object of records. It must be
    // treated like a broken file, with the defaults in place.
    std::ofstream(folder + "/config/list.json") << "[1, 2, 3]";
    Assets::Mount(folder);
    FeatureManager::Start("list");
    EXPECT_TRUE(log.Has("The remote configuration list is broken") && features.BraidedLanes.Config().IsEnabled);
    std::filesystem::remove_all(folder);
}

TEST_F(FeatureTest, ProfilesNameOnlyWhatRecordsHave) {
    FeatureManager::Start("defaults");
    // These two records belong to no feature, so the loop below would not find them, yet profiles
    // may name them.
    std::map<std::string, const FieldTable*, std::less<>> records{
        {"CameraPositionRemoteConfig", &CameraPositionRemoteConfig::Fields()},
        {"AdsMediationConfig", &AdsMediationConfig::Fields()}};
    for (const auto& [name, feature] : FeatureManager::Configuration().Features())
        records[std::string(feature->RecordType())] = &feature->Record()->RecordFields();
    for (const std::string& address : Assets::AddressesBelow("config")) {
        // The tables hold rows and not records, so the name check does not apply to them.
        if (address.starts_with("config/tables/")) continue;
        const Json profile = Json::Parse(Assets::Text(address));
        for (size_t i = 0; i < profile.Size(); ++i) {
            const std::string& record = profile.Keys()[i];
            // This key names a parent profile instead of a record, so the check is that the parent
            // exists.
            if (record == "extends") {
                EXPECT_TRUE(Assets::Exists("config/" + profile[i].AsText())) << address;
                continue;
            }
            // The test has to stop here on an unknown record: the lookup by brackets below would
            // insert a null table and then use it.
            ASSERT_TRUE(records.contains(record)) << address << ": " << record;
            for (const std::string& field : profile[i].Keys())
                EXPECT_TRUE(records[record]->Find(field)) << address << ": " << record << "." << field;
        }
    }
}

TEST_F(FeatureTest, DefaultTextsAndTablesAreWhole) {
    SkinMissionsRemoteConfig skins;
    std::set<std::string> tables;
    // Each text is paired with its number of rows. A 0 sets no exact number and only asks for more
    // than one.
    const std::pair<std::string, size_t> texts[] = {{SkinMissionsRemoteConfig::DefaultSkinMissionsJson(), 103},
                                                    {skins.MainMenuMissionsJson, 0},
                                                    {skins.CardPackGuarantedSkinsInOrderJson, 0},
                                                    {skins.CardPackSkinsPoolJson, 27},
                                                    {LeaguesRemoteConfig().RewardDefinition, 3},
                                                    {ProgressionMapRemoteConfig().ProgressionAreasJson, 15},
                                                    {SlingshotRemoteConfig().SlingshotPoolRewardsJson, 14},
                                                    {SpecialMissionsRemoteConfiguration().SpecialMissionsInOrder, 8}};
    for (const auto& [text, rows] : texts) {
        // The rows are the first member of the parsed object, whatever its key is.
        const size_t found = Json::Parse(text)[0].Size();
        EXPECT_TRUE(rows ? found == rows : found > 1) << found << " rows: " << text;
        // A text that is already in the set means two records were given the same table by
        // mistake.
        EXPECT_TRUE(tables.insert(text).second) << "each has its own: " << text;
    }
    std::set<std::string> rewarded;
    // No skin may be empty or be the reward of two missions.
    for (const SkinMission& row : skins.GetSkinMissions())
        EXPECT_TRUE(!row.skinId.empty() && rewarded.insert(row.skinId).second) << row.skinId;
    {
        const LogCapture log;
        // A missing table gives an empty text and a log line, so a record can still be built.
        EXPECT_EQ(RecordTable("nowhere"), "");
        EXPECT_TRUE(log.Has("The table config/tables/nowhere cannot be read"));
    }

    const PowerTiersRemoteConfig tiers;
    EXPECT_EQ(tiers.CoinPrices[98], 10400);
    // The index starts at 0 and the count goes up between 29 and 30, so a shift by one in the
    // table would show.
    EXPECT_TRUE(tiers.RvCounts[0] == 0 && tiers.RvCounts[29] == 1 && tiers.RvCounts[30] == 2);
    // The chosen levels sit at the steps: 20 and 34 share the price of 40, and 35 is the first to
    // cost 60.
    for (const auto& [level, gems] :
         std::map<int, int>{{0, 0}, {2, 10}, {3, 15}, {6, 20}, {10, 30}, {20, 40}, {34, 40}, {35, 60}})
        EXPECT_EQ(tiers.GemPrices[size_t(level)], gems) << level;
}

TEST_F(FeatureTest, RecordsAnswerAtTheirEdges) {
    const FairRubberbandingRemoteConfig fair;
    // The first race gives the whole share to the second profile, and the graded shares begin with
    // race 2.
    EXPECT_EQ(fair.GetProfileDistributionForRace(1, 0), (ProfileShares{0, 1, 0, 0}));
    EXPECT_EQ(fair.GetProfileDistributionForRace(2, 0), (ProfileShares{0.4f, 0.3f, 0.2f, 0.1f}));
    EXPECT_EQ(fair.GetProfileDistributionForRace(2, 5), (ProfileShares{0.1f, 0.2f, 0.3f, 0.4f}));
    // A negative value gives no distribution at all instead of being raised to 0.
    EXPECT_EQ(fair.GetProfileDistributionForRace(2, -1), std::nullopt);
    FairRubberbandingRemoteConfig withoutAggressive;
    // Without its list this profile gets 0 and the others keep their shares. They are not scaled
    // up again, so the sum is 0.9.
    withoutAggressive.AggressiveProfileDistribution.clear();
    EXPECT_EQ(withoutAggressive.GetProfileDistributionForRace(2, 0), (ProfileShares{0.4f, 0.3f, 0.2f, 0}));
    const SmartBotsRemoteConfig smart;
    EXPECT_EQ(smart.GetProfileDistributionForRace(8, 5), (ProfileShares{0, 0.3f, 0.5f, 0.2f}));
    EXPECT_EQ(smart.GetProfileDistributionForRace(7, 5), (ProfileShares{0.6f, 0.2f, 0.2f, 0}));

    EarlyRaceEaseRemoteConfig ease;
    // One entry covers race 1 only. Its 0.05 is raised to the minimum of 0.1, and races beyond the
    // list get the neutral 1.
    ease.SceneLengthMultipliers = {0.05f};
    ease.PlayerStartPositionsByRace = {9, -1};
    EXPECT_FLOAT_EQ(ease.GetSceneLengthMultiplierForRace(1), 0.1f);
    EXPECT_FLOAT_EQ(ease.GetSceneLengthMultiplierForRace(4), 1);
    EXPECT_FLOAT_EQ(ease.GetSceneLengthMultiplierForRace(2), 1);
    {
        const LogCapture reported;
        // 1.12 without its point reads as 112. Such a value is dropped for 1 and logged, not cut
        // to the largest one allowed.
        ease.SceneLengthMultipliers = {112};
        EXPECT_FLOAT_EQ(ease.GetSceneLengthMultiplierForRace(1), 1) << "a point was lost";
        EXPECT_TRUE(reported.Has("112"));
    }
    // The 9 is held to the 6 that was passed in. A race beyond the list and the -1 both give 0.
    EXPECT_EQ(ease.GetPlayerStartPositionForRace(1, 6), 6);
    EXPECT_EQ(ease.GetPlayerStartPositionForRace(4, 6), 0);
    EXPECT_EQ(ease.GetPlayerStartPositionForRace(2, 6), 0);

    FlyingCollectiblesRemoteConfig flying;
    // The limits are the wrong way round on purpose: the getters put them in order, 3 and 5, and a
    // size of 0 falls back to 45.
    flying.MinQuantityPerRace = 5;
    flying.MaxQuantityPerRace = 3;
    flying.ShapeSize = 0;
    EXPECT_TRUE(flying.GetClampedMinQuantity() == 3 && flying.GetClampedMaxQuantity() == 5 &&
                flying.GetShapeSize() == 45);

    LevelGenerationRemoteConfig generation;
    {
        const LogCapture reported;
        // Too many lanes are cut to 30 and logged, so a typing error in a profile cannot flood the
        // track.
        generation.laneCount = 1000000;
        EXPECT_EQ(generation.GetLaneCount(), 30);
        EXPECT_TRUE(reported.Has("1000000"));
    }
    generation.laneRaceInterval = 3;
    EXPECT_TRUE(generation.IsLaneIntervalRace(3) && generation.IsLaneIntervalRace(6));
    // 0 is a multiple of 3 too, so it needs its own exclusion.
    EXPECT_FALSE(generation.IsLaneIntervalRace(0) || generation.IsLaneIntervalRace(4));
    generation.laneChance = 0.5f;
    int rolled = 0;
    // Neighbouring seeds must still spread evenly. Half of 100000 is 50000, and 1000 is over six
    // standard deviations of a fair roll, about 158 each.
    for (uint32_t seed = 0; seed < 100000; ++seed) rolled += generation.RollsLanes(seed, 7);
    EXPECT_NEAR(rolled, 50000, 1000);

    WideTubeRemoteConfig wide;
    // Both getters work from the same field but have different floors: 0.6 passes for the slide
    // and becomes 0.75 for the placement. Above, both stop at 3, and a value that is no number
    // gives 1.
    for (const auto& [scale, slide, placement] :
         std::vector<std::array<float, 3>>{{0.6f, 0.6f, 0.75f}, {5, 3, 3}, {NAN, 1, 1}}) {
        wide.SlideWidthScaleX = scale;
        EXPECT_FLOAT_EQ(wide.GetSlideWidthScaleX(), slide);
        EXPECT_FLOAT_EQ(wide.GetLateralPlacementScale(), placement);
    }

    const LogCapture log;
    DelayedUiElementsConfig delayed;
    // Only the first entry counts: the second has one part too many, the third has no number, and
    // the fourth repeats an id, where the earlier 1.5 wins over 9. Bad entries are logged and
    // skipped, and the rest is still read.
    delayed.ElementsData = {"next_1.5", "a_b_2", "back_soon", "next_9"};
    EXPECT_THAT(delayed.IdToDelayMap(), testing::ElementsAre(std::pair<const std::string, float>("next", 1.5f)));
    EXPECT_TRUE(log.Has("Delayed element a_b_2 has wrong format") && log.Has("Could not parse soon as float"));
}

}  // namespace
