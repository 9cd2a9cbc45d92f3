// The rules by which lanes are planned and chosen, without a track.
#include "engine/data/Assets.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Mesh.h"
#include "engine/scene/Loop.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/braids/BraidRouter.h"
#include "game/race/braids/JunctionSurface.h"
#include "game/race/braids/catalog/BraidPlanner.h"
#include "game/race/braids/downhill/DownhillBraidDesigns.h"
#include "game/race/braids/geometry/LaneShape.h"

#include <gmock/gmock.h>

#include <map>

using namespace flumeway;
using namespace engine;

namespace {

TEST(BraidPlannerTest, DrawsFromAStreamThatTheLevelsSeedFixes) {
    EXPECT_EQ(BraidRandom::SeedOf(0, BraidPlanner::PlanSalt), 0x94EC64DB);
    EXPECT_EQ(BraidRandom::SeedOf(12345, BraidPlanner::PlanSalt), 0x85E25F43);
}

TEST(BraidPlannerTest, PlansFitTheTrackAndBringTheMainLaneBackToTheCentre) {
    Loop::Restart();
    Assets::Mount("content");
    Graphics::Start();
    const BraidCatalog& catalog = *Assets::Get<BraidCatalog>("track/lanes/Catalog");
    const BraidedLanesRemoteConfig config;
    int crossings = 0;
    for (uint32_t seed = 0; seed < 300; ++seed) {
        const int race = 3 + int(seed % 4);
        const BraidPlanner planner{catalog, config, seed, race, 2000};
        const std::optional<BraidPlan> plan = planner.Plan();
        ASSERT_TRUE(plan) << seed;
        EXPECT_EQ(plan->Segments.front()->kind, BraidKind::Split);
        EXPECT_EQ(plan->Segments.back()->kind, BraidKind::Merge);
        EXPECT_LE(plan->StartDistance + plan->SectionLength, 2000 - config.EndMarginLength);
        int slot = BraidCatalog::CentreSlot;
        for (size_t i = 1; i + 1 < plan->Segments.size(); ++i) {
            EXPECT_LE(plan->Segments[i]->minRace, race);
            slot = plan->Segments[i]->ExitSlot(slot);
            crossings += plan->Segments[i]->hasCrossing;
        }
        EXPECT_EQ(slot, BraidCatalog::CentreSlot) << seed;
    }
    EXPECT_GT(crossings, 50);
    Loop::Restart();
}

TEST(BraidRouterTest, RivalsShareTheLanesByTheirWeights) {
    std::array<int, 3> taken{};
    for (int racer = 0; racer < 3000; ++racer)
        ++taken[BraidRouter::WeightedSlot(BraidRouter::HashedUnitValue(85, racer, racer % 3), 1, 0, 2)];
    EXPECT_NEAR(taken[0], 1000, 90);
    EXPECT_EQ(taken[1], 0);
}

TEST(BraidRouterTest, ChoicesKeepALetterForEachSection) {
    EXPECT_EQ(BraidRouter::RecordChoice("L", 2, 'R', true), "LXR");
    EXPECT_EQ(BraidRouter::RecordChoice("LXR", 0, 'C', false), "LXR");
    EXPECT_EQ(BraidRouter::RecordChoice("LXR", 1, 'C', false), "LCR");
    EXPECT_EQ(BraidRouter::ChoicesForSections("L", 3), "LXX");
}

// Each lane runs north for a while, then turns by so many degrees a metre.
TEST(LaneShapeTest, RefusesBendsHooksAndCrossingsInWhichASlideWouldBeTorn) {
    struct Turn {
        float degreesPerMetre, metres;
    };
    struct Case {
        const char* name;
        std::vector<Turn> turns;
        float grade, endHeading;
        bool canBeRidden;
    };
    const Case cases[] = {
        {"a wide bend", {{0, 40}, {3, 60}, {0, 40}}, 0.3f, 180, true},
        {"a hairpin", {{0, 40}, {15, 12}, {0, 40}}, 0.3f, 180, false},
        {"a hook at its start", {{40, 1}, {0, 80}}, 0.3f, 40, false},
        {"a hook at its end", {{0, 80}}, 0.3f, 60, false},
        {"an end that is met from ahead", {{0, 80}}, 0.3f, 180, false},
        {"a loop into itself", {{0, 60}, {3, 120}, {0, 60}}, 0.02f, 0, false},
        {"a loop that passes below itself", {{0, 60}, {3, 120}, {0, 60}}, 0.3f, 0, true},
    };
    for (const Case& lane : cases) {
        LaneLine points{{0, 0, 0}};
        float heading = 0;
        for (const auto& [turn, metres] : lane.turns)
            for (float way = 0; way < metres; way += 0.5f) {
                heading += turn / 2;
                points.push_back(points.back() + Quaternion::Euler(0, heading, 0) * Vector3(0, -lane.grade, 1) * 0.5f);
            }
        const LaneEnd start{points.front(), Vector3::Forward()};
        const LaneEnd end{points.back(), Quaternion::Euler(0, lane.endHeading, 0) * Vector3::Forward()};
        EXPECT_EQ(LaneShape::CanBeRidden(points, start, end), lane.canBeRidden) << lane.name;
    }
}

// Lamps stand along a slide's rims.
TEST(JunctionTest, HasOneRimOnEachSide) {
    Loop::Restart();
    Assets::Mount("content");
    Graphics::Start();
    for (const char* const name : {"BR_Merge_Funnel", "BR_Merge_SideJoin", "BR_Split_Fan"}) {
        const MeshData& shell =
            Assets::Get<JunctionShape>(Format("track/lanes/floors/{0}", name))->GetMeshes().shell->Data();
        std::map<std::pair<float, float>, float> rims;  // by side and place along it: how far aside
        for (size_t i = 0; i < shell.uvs.size(); ++i) {
            const Vector2 uv = shell.uvs[i];
            if (Abs(uv.x) != 1) continue;
            const float aside = shell.vertices[i].x;
            EXPECT_EQ(rims.try_emplace({uv.x, uv.y}, aside).first->second, aside) << name << ", " << uv.y;
        }
        EXPECT_GT(rims.size(), 30u) << name;
    }
    Loop::Restart();
}

TEST(DownhillOrderTest, NamesADesignOrNoneForEachRace) {
    using Order = DownhillBraidLevelOrder;
    const std::array<int, 3> rows[] = {{Order::EveryLevel, 14, 14},
                                       {Order::EveryLevel, 15, 0},
                                       {0, 1, 4},
                                       {0, 12, 0},
                                       {Order::Curated, 3, 5},
                                       {Order::Curated, 5, 0},
                                       {Order::Curated, 16, 0},
                                       {Order::CuratedV2, 19, 12},
                                       {Order::CuratedV2, 0, 0}};
    for (const auto& [order, race, design] : rows)
        EXPECT_EQ(Order::LevelFor(order, race), design) << order << ", " << race;
}

}  // namespace
