// Races with lanes in the whole game, as a player's cups bring them.
#include "tests/game/race_braids/Survey.h"
#include "tests/support/Ride.h"

#include "game/debug/player/Hand.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/race/braids/BraidDebug.h"
#include "game/race/braids/downhill/DownhillBraidDesigns.h"
#include "game/race/braids/downhill/DownhillBraids.h"
#include "game/race/flow/bots/BotManager.h"
#include "game/race/riders/BotCharController.h"
#include "game/race/riders/BotController.h"
#include "game/race/riders/CharsIteractionManager.h"

#include <set>

using namespace flumeway;
using namespace engine;

namespace {

SceneManager& RiddenTrack() { return *LevelManager::Instance()->DefaultLevelGenerator; }

void SkipToRace(const Ride& ride, int raceNumber) {
    CupManager& cups = *CupManager::Instance();
    while (cups.GetCurrentRaceNumber() < raceNumber) {
        if (cups.CurrentCup()->IsLastRace()) cups.CompleteCurrentCup();
        else cups.AddCurrentCupProgress();
    }
    CupRouletteManager::wasCurrentCupFailedOrLeft = true;
    GameManager::Instance()->OpenMenu();
    ride.Frame();
    ride.Until([] { return GameManager::IsMainMenuTransitionFinished() && LevelManager::Instance()->IsLoaded(); });
}

TEST(DownhillDesignsTest, AllAreBuiltWhole) {
    const Ride ride(0);
    FeatureManager::Configuration().DownhillBraids.Config().LevelOrder = DownhillBraidLevelOrder::EveryLevel;
    for (int design = 1; design <= DownhillBraidDesigns::Count; ++design) {
        SCOPED_TRACE(design);
        SkipToRace(ride, design);
        const TrackBraids& braids = RiddenTrack().Braids();
        EXPECT_TRUE(braids.IsDownhillBraidRace());
        EXPECT_EQ(braids.Downhill().PartsMissed(), 0);
        const Survey survey(RiddenTrack());
        survey.ExpectSound();
        if (getenv("V")) printf("%d: %zu missed %d gap %.4f kink %.1f climb %.0f fall %.0f near %.1f len %.0f\n", design, braids.BraidSections().size(), braids.Downhill().PartsMissed(), survey.gap, survey.kink, survey.climb, survey.fall, survey.nearest, RiddenTrack().SpawnedSceneLength());
        if (getenv("T")) { int i = 0; for (auto& t : RiddenTrack().Tubes()) printf("%d %s|", i++, t->Owner().Name().c_str()); puts(""); }
    }
}

// Watches every rider while the race runs: nobody leaps, halts or goes back on a slide.
struct Watch {
    std::set<std::string> choices;
    int finished = 0;

    void Step() {
        for (const Ref<BotController>& bot : BotManager::Instance()->Bots) Look(*bot->characterController);
        Look(Ride::Player());
    }

private:
    struct Seen {
        Vector3 place;
        float distance = 0;
        int steps = 0;  // on a slide, in a row
    };
    void Look(const CharController& rider) {
        const PathFollower& follower = *rider.pathFollower;
        Seen& seen = riders[&rider];
        const bool isRiding = rider.IsOnTube() && follower.IsFollowing() && GameManager::GameStarted();
        const Seen before = std::exchange(
            seen, {rider.charRigidContainer->Position(), follower.FollowerDistancePassed, isRiding ? seen.steps + 1 : 0});
        if (seen.steps < 30) return;
        EXPECT_LT(Distance(seen.place, before.place), 4) << follower.CurrentSpline()->Owner().Name() << seen.distance << rider.IsPlayer();
        EXPECT_GE(seen.distance, before.distance - 0.5f) << follower.CurrentSpline()->Owner().Name() << rider.IsPlayer();
        if (!rider.IsPlayer() && !follower.BraidChoices().empty()) choices.insert(follower.BraidChoices().substr(0, 1));
    }
    std::map<const CharController*, Seen> riders;
};

struct Course {
    const char* name;
    int race;
    size_t lanes;  // at its first split
};
class LaneRidesTest : public testing::TestWithParam<Course> {};

TEST_P(LaneRidesTest, ThePlayerSteersIntoEachLaneAndReachesThePool) {
    std::set<char> taken;
    for (const float roll : {-40.0f, 0.0f, 40.0f}) {
        SCOPED_TRACE(roll);
        const Ride ride(0);
        SkipToRace(ride, GetParam().race);
        ASSERT_TRUE(RiddenTrack().Braids().HasBraidSections()) << RiddenTrack().Braids().BraidSkipReason();
        ride.Start();
        CharsIteractionManager::Instance()->CheckingEnabled = false;  // a push might carry the player off
        Watch watch;
        RaceDeterminism::StepStarted().Add([&] {
            watch.Step();
            const PathFollower& follower = *Ride::Player().pathFollower;
            if (static bool was = true; getenv("V") && std::exchange(was, Ride::Player().IsOnTube()) != Ride::Player().IsOnTube()) printf("race   %s %.0f %s %d roll %.0f\n", was ? "on" : "off", follower.FollowerDistancePassed, follower.CurrentSpline()->Owner().Name().c_str(), follower.CurrentSpline()->isCutTube, Ride::Player().GetCurrentRotation());
            bool isAtSplit = false;
            for (const auto& section : RiddenTrack().Braids().BraidSections())
                isAtSplit |= Abs(section->StartDistance() - 20 - follower.FollowerDistancePassed) < 40;
            const float off = (isAtSplit ? roll : 0) - Ride::Player().GetCurrentRotation();
            if (Ride::Player().IsOnTube()) PlayerController::Instance()->ControlPlayer({Clamp(0.3f * off, -5.0f, 5.0f), 0});
        });
        ride.Until([] { return Ride::Player().enteredPool || !GameManager::GameStarted(); });
        if (getenv("V")) printf("race %d roll %.0f: %s switches %d pool %d at %.0f of %.0f t %.0f rivals %zu\n", GetParam().race, roll, Ride::Player().pathFollower->BraidChoices().c_str(), Ride::Player().pathFollower->BraidFloorSwitches(), Ride::Player().enteredPool, Ride::Distance(), RiddenTrack().SpawnedSceneLength(), RaceDeterminism::Time(), watch.choices.size());
        EXPECT_TRUE(Ride::Player().enteredPool);
        EXPECT_EQ(watch.choices.size(), GetParam().lanes) << "rivals spread over the lanes";
        taken.insert(Ride::Player().pathFollower->BraidChoices()[0]);
    }
    EXPECT_EQ(taken.size(), GetParam().lanes);
}

INSTANTIATE_TEST_SUITE_P(Courses, LaneRidesTest,
                         testing::Values(Course{"Intro", 2, 3}, Course{"Shortcuts", 3, 3}, Course{"SideFork", 4, 3},
                                         Course{"Catalog", 5, 3}, Course{"Tunnels", 7, 3}, Course{"Intertwined", 9, 3}, Course{"Ten", 10, 3}, Course{"Thirteen", 13, 3},
                                         Course{"Distinct", 15, 3}),
                         [](const auto& info) { return info.param.name; });

}  // namespace
