// Races with lanes in the whole game, as a player's cups bring them.
#include "tests/game/race_braids/Survey.h"
#include "tests/support/PowerRide.h"

#include "game/debug/player/Hand.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/race/braids/BraidDebug.h"
#include "game/race/braids/downhill/DownhillBraidDesigns.h"
#include "game/race/braids/downhill/DownhillBraids.h"
#include "game/race/flow/bots/BotManager.h"
#include "game/race/flow/phases/RaceManager.h"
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
    FeatureManager::Configuration().CustomCupLevels.Config().isEnabled = false;
    for (int design = 1; design <= DownhillBraidDesigns::Count; ++design) {
        SCOPED_TRACE(design);
        SkipToRace(ride, design);
        const TrackBraids& braids = RiddenTrack().Braids();
        EXPECT_TRUE(braids.IsDownhillBraidRace());
        EXPECT_EQ(braids.Downhill().PartsMissed(), 0);
        Survey(RiddenTrack()).ExpectSound();
    }
}

// A race in which nothing throws the player off the slide.
void StartUndisturbed(const Ride& ride) {
    PowerRide::SkipTutorial();
    ride.Start();
    CharsIteractionManager::Instance()->CheckingEnabled = false;
    for (const Ref<TubeSceneController>& tube : RiddenTrack().AllSlides())
        for (SceneObject* const thing : tube->Owner().Children())
            if (thing->HasTag("obstacle") || thing->HasTag("pendulum") || thing->HasTag("jetstream"))
                thing->SetActive(false);
}

void Hold(float roll) {
    if (!Ride::Player().IsOnTube()) return;
    PlayerController::Instance()->ControlPlayer(
        {Clamp(0.3f * (roll - Ride::Player().GetCurrentRotation()), -5.0f, 5.0f), 0});
}

// Watches every rider while the race runs: nobody leaps or goes back on a slide.
struct Watch {
    std::set<const TubeSceneController*> riddenByRivals;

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
        const Seen before = std::exchange(seen, {rider.charRigidContainer->Position(), follower.FollowerDistancePassed,
                                                 isRiding ? seen.steps + 1 : 0});
        if (seen.steps < 30) return;
        EXPECT_LT(Distance(seen.place, before.place), 4) << "at " << seen.distance;
        EXPECT_GE(seen.distance, before.distance - 0.5f);
        if (!rider.IsPlayer()) riddenByRivals.insert(follower.CurrentSpline().Get());
    }
    std::map<const CharController*, Seen> riders;
};

struct Course {
    const char* name;
    int race;
    float roll;         // that the player holds at every split
    const char* first;  // the lanes that it then takes
    uint32_t seed = 0;  // where the race has none of its own
};
class LaneRidesTest : public testing::TestWithParam<Course> {};

TEST_P(LaneRidesTest, LeadWhereThePlayerSteersAndIntoThePool) {
    const Ride ride(0);
    *BraidDebug::ForcedStartFraction = 0.1f;  // where there is room for any
    if (GetParam().seed) RaceManager::ForceNextLevelSeed(GetParam().seed);
    SkipToRace(ride, GetParam().race);
    Survey(RiddenTrack()).ExpectSound();
    StartUndisturbed(ride);
    const auto& sections = RiddenTrack().Braids().BraidSections();
    Watch watch;
    RaceDeterminism::StepStarted().Add([&] {
        watch.Step();
        const auto isNear = [](const auto& section) { return Abs(section->StartDistance() - Ride::Distance()) < 45; };
        Hold(std::ranges::any_of(sections, isNear) ? GetParam().roll : 0);
    });
    ride.Until([] { return Ride::Player().enteredPool || !GameManager::GameStarted(); });
    EXPECT_TRUE(Ride::Player().enteredPool) << Ride::Distance();
    EXPECT_THAT(Ride::Player().pathFollower->BraidChoices(), testing::StartsWith(GetParam().first));
    std::set<int> chains;
    for (const auto& section : sections)
        for (int chain = 0; chain < 3; ++chain)
            for (const Ref<TubeSceneController>& tube : section->PiecesOf(chain))
                if (watch.riddenByRivals.contains(tube.Get())) chains.insert(chain);
    EXPECT_TRUE(sections.empty() || chains.size() >= 2) << "rivals spread over the lanes";
}

INSTANTIATE_TEST_SUITE_P(Courses, LaneRidesTest,
                         testing::Values(Course{"Intro", 2, -40, "L"}, Course{"Shortcuts", 3, 45, "R"},
                                         Course{"SideFork", 4, 40, "RR"}, Course{"Catalog", 5, 0, "C", 1},
                                         Course{"Nested", 6, 0, "CCC"}, Course{"Tunnels", 7, 45, "R"},
                                         Course{"Intertwined", 9, -40, "L", 1}, Course{"AuthoredLanes", 11, 0, ""},
                                         Course{"Distinct", 15, -40, "LL"}, Course{"Baked", 17, 0, ""}),
                         [](const auto& info) { return info.param.name; });

}  // namespace
