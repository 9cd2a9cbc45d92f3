// Whole tracks with each family of lanes. FLUME_SEEDS says how many seeds of each are tried.
#include "tests/game/race_braids/Survey.h"
#include "tests/support/TrackBench.h"

#include "game/foundation/records/RaceRecords.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/braids/BraidDebug.h"
#include "game/race/flow/mechanics/LevelMechanics.h"

using namespace flumeway;
using namespace engine;

namespace {

struct Family {
    const char* name;
    int raceNumber;
    BraidRaceType type;
    float leastShare;  // of the tracks, that have room for it
};

void Lay(TrackBench& bench, uint32_t seed, int raceNumber) {
    constexpr int Masks[] = {0, 1, 3, 5, 33, 23, 63};
    if (!bench.Track().Tubes().empty()) bench.Track().Clear();
    *BraidDebug::ForcedRaceNumber = raceNumber;
    bench.Race().CurrentLevelSeed = seed;
    bench.Race().ObstaclesEnabled = true;
    LevelMechanicsManager::Instance()->ForceMechanic(LevelMechanicType(Masks[seed % std::size(Masks)]));
    bench.Generate(seed, raceNumber - 1);
    ASSERT_TRUE(bench.Track().IsTrackComplete());
    ASSERT_TRUE(bench.Track().Tubes().back()->isFinishScene);
}

class LaneTracksTest : public testing::TestWithParam<Family> {};

TEST_P(LaneTracksTest, JoinWithoutASeamAndKeepClear) {
    const Family& family = GetParam();
    TrackBench bench("live");
    FeatureManager::Start("live", family.raceNumber);
    FeatureManager::Configuration().BraidedLanes.Config().MultiLaneChance = family.type == BraidRaceType::Multi;
    const int seeds = SeedsOfLanes(20);
    int built = 0;
    for (int seed = 1; seed <= seeds; ++seed) {
        SCOPED_TRACE(seed);
        Lay(bench, seed, family.raceNumber);
        built += bench.Track().Braids().BuiltBraidRaceType() == family.type;
        Survey(bench.Track()).ExpectSound();
    }
    EXPECT_GE(built, family.leastShare * float(seeds));
}

INSTANTIATE_TEST_SUITE_P(Families, LaneTracksTest,
                         testing::Values(Family{"Recorded", 2, BraidRaceType::Intro, 0.5f},
                                         Family{"Intro", 3, BraidRaceType::Intro, 0.8f},
                                         Family{"Single", 5, BraidRaceType::Single, 0.95f},
                                         Family{"Multi", 5, BraidRaceType::Multi, 0.8f},
                                         Family{"Intertwined", 9, BraidRaceType::Intertwined, 0.8f}),
                         [](const auto& info) { return info.param.name; });

TEST(LaneTracks, StayPlainWithAReasonWhereLanesCannotBeBuilt) {
    const std::pair<const char*, std::function<void(TrackBench&)>> cases[] = {
        {BraidSkipNoCatalog, [](TrackBench& bench) { bench.Track().braidCatalog = nullptr; }},
        {BraidSkipRaceTable,
         [](TrackBench&) { FeatureManager::Configuration().BraidedLanes.Config().RaceTableBraidIds[1] = "BR_None"; }},
        {BraidSkipNoRoom,
         [](TrackBench&) { FeatureManager::Configuration().BraidedLanes.Config().EndMarginLength = 5000; }},
        {BraidSkipSlideWidth,
         [](TrackBench&) { FeatureManager::Configuration().WideTube.Config().TubeWidthMultiplier = 1; }},
    };
    for (const auto& [reason, spoil] : cases) {
        TrackBench bench("live");
        spoil(bench);
        Lay(bench, 7, 3);
        EXPECT_EQ(bench.Track().Braids().BraidSkipReason(), reason);
        EXPECT_TRUE(bench.Track().Braids().SideTubes().empty());
        Survey(bench.Track()).ExpectSound();
    }
}

// Tubes come from pools and go back to them: a track must not depend on those before it, nor leave anything behind.
TEST(LaneTracks, RepeatWithTheirSeedAfterOthers) {
    TrackBench bench("live");
    FeatureManager::Start("live", 9);
    const auto ends = [&](uint32_t seed, int race) {
        Lay(bench, seed, race);
        std::vector<Vector3> all;
        for (const Ref<TubeSceneController>& tube : bench.Track().AllSlides())
            all.push_back(tube->GetLastPointPosition());
        EXPECT_EQ(Scenes::FindComponents<TubeSceneController>().size(), all.size());
        return all;
    };
    for (const int race : {5, 9}) {
        const std::vector<Vector3> first = ends(4, race);
        for (const uint32_t other : {5, 6, 7}) ends(other, 14 - race);
        EXPECT_EQ(ends(4, race), first);
    }
}

}  // namespace
