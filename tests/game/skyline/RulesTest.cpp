#include "game/meta/cups/skyline/SkylineCupAnalytics.h"
#include "game/meta/cups/skyline/authoring/SkylineClashRules.h"
#include "game/meta/cups/skyline/authoring/SkylineLayoutEdits.h"
#include "game/meta/cups/skyline/authoring/SkylineLayoutRules.h"

#include <gmock/gmock.h>

namespace flumeway {

using namespace engine;

using testing::ElementsAre;

TEST(SkylineRules, OnlyFreshOrLatchedPlayersOfTheFirstCupArePinned) {
    using Decision = SkylinePinDecision;
    const std::pair<void (*)(SkylinePinInput&), Decision> cases[] = {
        {[](SkylinePinInput&) {}, Decision::Pinned(423, true)},
        {[](SkylinePinInput& in) { in.RaceInCup = 3, in.IsLatched = true; }, Decision::Pinned(974, false)},
        {[](SkylinePinInput& in) { in.QualifiedRaces = 1; }, Decision::Skipped("late_assignment")},
        {[](SkylinePinInput& in) { in.HasCupOneRaceSeeds = true; }, Decision::Skipped("late_assignment")},
        {[](SkylinePinInput& in) { in.IsAreasActive = in.IsLatched = true; }, Decision::Skipped("areas")},
        {[](SkylinePinInput& in) { in.RaceInCup = 4; }, Decision::NotReported()},
        {[](SkylinePinInput& in) { in.CupNumber = 2; }, Decision::NotReported()}};
    for (const auto& entry : cases) {
        SkylinePinInput input{.Arm = SkylineCupArm::Seeds, .IsNormalMode = true, .CupNumber = 1, .RaceInCup = 1};
        entry.first(input);
        EXPECT_TRUE(SkylinePinGate::Decide(input) == entry.second) << &entry - cases;
    }
}

TEST(SkylineRules, FrameRatesRoundToEvenAndUnknownOnesAreLeftOut) {
    Json keys = Json::Object();
    SkylineCupAnalytics::AddRaceFinish({.IsReported = true}, 30.25f, -1, keys);
    EXPECT_EQ(keys["skyline_fps_med"].AsNumber(), 30.2);
    EXPECT_FALSE(keys.Has("skyline_fps_p10"));
}

TEST(SkylineRules, TheLaterEditWinsAndTakesOnlyTheFirstPieceOfItsKey) {
    const SkylinePlacement pieces[] = {{._kitId = "a", ._position = {10.004f, 0, 0}},
                                       {._kitId = "a", ._position = {9.996f, 0, 0}}};
    const SkylinePlacement moved{._kitId = "b"};
    const std::string key = "a@10.00,0.00,0.00";
    const SkylinePlacementEdit edits[] = {
        SkylinePlacementEdit::Remove(key, moved), SkylinePlacementEdit::Add("new", moved),
        SkylinePlacementEdit::Move(key, moved), SkylinePlacementEdit::Move("gone", moved)};
    std::vector<std::string> unmatched, keys;
    const auto result = SkylineLayoutEdits::Apply(pieces, edits, unmatched, &keys);
    ASSERT_THAT(keys, ElementsAre(key, key, "new"));
    EXPECT_EQ(result[0]._kitId + result[1]._kitId, "ba");
    EXPECT_THAT(unmatched, ElementsAre("gone"));
}

TEST(SkylineRules, ALayoutIsCheckedByRole) {
    using Role = SkylinePlacementRole;
    SkylinePolyline line;
    for (int z = 0; z <= 300; z += 10) line.push_back({0, 100, float(z)});
    const auto piece = [](Role role, float x, float z, float height) {
        return SkylinePlacement{
            ._kitId = "k", ._role = role, ._position = {x, 0, z}, ._footprint = {10, 10}, ._height = height};
    };
    const SkylinePlacement layout[] = {piece(Role::Fill, 0, 50, 90),         piece(Role::Fill, 0, 50, 90.1f),
                                       piece(Role::Clash, 0, 50, 200),       piece(Role::Statue, 50, 20, 200),
                                       piece(Role::Statue, 50, 160, 200),    piece(Role::FinishRoof, 0, 0, 35),
                                       piece(Role::FinishRoof, 0, 0, 35.1f), piece(Role::Backdrop, 1900, 0, 10)};
    EXPECT_THAT(SkylineLayoutRules::Validate(layout, {{line}, {20}, 100}),
                ElementsAre("#1 k (Fill) top 90.1 under a tube at y 100.0 at (0, 0, 50)",
                            "#4 k (Statue) track 1 passes 59 m from the statue at y 100",
                            "#6 k (FinishRoof) finish roof top 35.1 above every death plane + 15",
                            "#7 k (Backdrop) is beyond the far plane from track 1"));
}

TEST(SkylineRules, OnlyTightWholeTurnsAreLoopsAndOnlyLevelStretchesStraights) {
    const auto loopsOf = [](float radius, int degrees) {
        SkylinePolyline line;
        for (int angle = 0; angle <= degrees; angle += 5)
            line.push_back(Quaternion::Euler(0, float(angle), 0) * Vector3(radius, 0, 0) + Vector3(70, 0, 0));
        return SkylineClashRules::FindLoops(line);
    };
    ASSERT_EQ(loopsOf(20, 360).size(), 1u);
    EXPECT_NEAR(loopsOf(20, 360)[0].Centre.x, 70, 0.01);
    EXPECT_EQ(SkylineClashRules::TowerRadius(loopsOf(20, 360)[0]), 9);
    EXPECT_EQ(SkylineClashRules::TowerRadius(loopsOf(8, 360).at(0)), 0);
    EXPECT_TRUE(loopsOf(40, 360).empty() && loopsOf(15, 200).empty());
    for (const auto& [rise, count] : {std::pair(-1.1f, 1u), {-1.3f, 0u}, {0.5f, 1u}, {0.6f, 0u}})
        EXPECT_EQ(SkylineClashRules::FindStraights({{0, 0, 0}, {0, rise, 10}}, 10).size(), count) << rise;
}

}  // namespace flumeway
