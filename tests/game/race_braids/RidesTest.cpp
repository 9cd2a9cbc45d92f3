// Races with lanes in the whole game, as a player's cups bring them.
#include "tests/game/race_braids/Survey.h"
#include "tests/support/LaneRide.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/space/Collider.h"
#include "game/race/braids/BraidDebug.h"
#include "game/race/braids/LaneMeasures.h"
#include "game/race/braids/custom/CustomLaneChecks.h"
#include "game/race/braids/downhill/DownhillBraidDesigns.h"
#include "game/race/braids/downhill/DownhillBraids.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/mechanics/ObstacleTrampManager.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/CustomLevelData.h"
#include "game/race/track/Targets.h"

#include <set>

using namespace flumeway;
using namespace engine;

namespace {

void ExpectFallFloorBelowAllSlides(const Ride& ride) {
    const SceneObject& finish = LaneRide::Track().FinishTube()->Owner();
    ride.Until([&] { return bool(finish.Find("Fall floor")); }, 1);
    LaneLine slides;
    for (const auto& tube : LaneRide::Track().AllSlides())
        std::ranges::copy(LaneMeasures::SampleCentreLine(*tube), back_inserter(slides));
    float least = Infinity;
    for (const SceneObject* const step : finish.Find("Fall floor")->Children()) {
        const Vector3 half = step->GetComponent<BoxCollider>()->Size() / 2, middle = step->Position();
        for (const Vector3 point : slides)
            if (Abs(point.x - middle.x) < half.x && Abs(point.z - middle.z) < half.z)
                least = Min(least, point.y - middle.y - half.y);
    }
    EXPECT_GT(least, 8);
    // Whoever glides straight away from the start meets it, unless he comes down beside the course.
    const float foot = LaneRide::Track().FinishTube()->LastPoint().position.y;
    for (float heading = 0; heading < 360; heading += 20) {
        const Vector3 glide = Quaternion::Euler(0, heading, 0) * Vector3{0, -2.4f, 3.4f};
        const auto& steps = finish.Find("Fall floor")->Children();
        Vector3 at = LaneRide::Track().StartingTube()->LastPoint().position + Vector3::Up() * 20;
        const auto holds = [&](const SceneObject* step) {
            return step->GetComponent<Collider>()->WorldBounds().Contains(at);
        };
        while (at.y > foot && std::ranges::none_of(steps, holds)) at += glide;
        const auto isBeside = [&](Vector3 point) { return Distance(point, at) < 120; };
        EXPECT_TRUE(at.y > foot || std::ranges::any_of(slides, isBeside)) << "at a heading of " << heading;
    }
}

// A design has its own level seed: neither the player's salt nor any other chance may spoil it.
TEST(DownhillDesignsTest, AllAreBuiltWhole) {
    for (int seed = 1; seed <= SeedsOfLanes(1); ++seed) {
        const LaneRide ride;
        Random::Seed(seed);
        RaceManager::RerollCuratedSeedSalt();
        FeatureManager::Configuration().DownhillBraids.Config().LevelOrder = DownhillBraidLevelOrder::EveryLevel;
        FeatureManager::Configuration().CustomCupLevels.Config().isEnabled = false;
        for (int design = 1; design <= DownhillBraidDesigns::Count; ++design) {
            SCOPED_TRACE(Format("design {0}, seed {1}", design, seed));
            ride.SkipToRace(design);
            const TrackBraids& braids = LaneRide::Track().Braids();
            EXPECT_TRUE(braids.IsDownhillBraidRace());
            EXPECT_EQ(braids.Downhill().PartsMissed(), 0);
            Survey(LaneRide::Track()).ExpectSound();
            ExpectFallFloorBelowAllSlides(ride);
        }
    }
}

// On a lane that ends high up, it would hang in the way of everybody's last jump.
TEST(AuthoredLanesTest, InheritNoKillZoneFromAnEarlierTracksFinish) {
    const LaneRide ride;
    const auto killZones = [] {
        return std::ranges::count_if(LaneRide::Track().AllSlides(), [](const auto& tube) {
            const Ref<SceneObject> zone = tube->Owner().Find("KillZone");
            return zone && zone->IsActiveInTree();
        });
    };
    ride.SkipToRace(10);
    EXPECT_EQ(killZones(), 1);
    ride.SkipToRace(11);
    EXPECT_EQ(killZones(), 0);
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
    const LaneRide ride;
    *BraidDebug::ForcedStartFraction = 0.1f;  // where there is room for any
    ride.SkipToRace(GetParam().race, GetParam().seed);
    Survey(LaneRide::Track()).ExpectSound();
    ride.StartUndisturbed();
    const auto& sections = LaneRide::Track().Braids().BraidSections();
    Watch watch;
    RaceDeterminism::StepStarted().Add([&] {
        watch.Step();
        const auto isNear = [](const auto& section) { return Abs(section->StartDistance() - Ride::Distance()) < 45; };
        Hold(std::ranges::any_of(sections, isNear) ? GetParam().roll : 0);
    });
    ride.Until([] { return Ride::Player().enteredPool() || !GameManager::GameStarted(); });
    EXPECT_TRUE(Ride::Player().enteredPool()) << Ride::Distance();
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

TEST(RacingLanesTest, RunFromTheStartToThePoolAndAreRidden) {
    const LaneRide ride;
    LaneRide::UseRacingLanes();
    SceneManager& track = LaneRide::Track();
    int lanes = 0, arrived = 0, ofMainTrack = 0;
    const auto countObstacles = [] { return ObstacleTrampManager::Instance()->NumberOfObstaclesSpawned(); };
    EventBus::OnLevelGenerated.Add([&] { ofMainTrack = countObstacles(); });  // before the other lanes get theirs
    for (int seed = SeedsOfLanes(8); seed >= 1; --seed) {
        SCOPED_TRACE(seed);
        track.Clear();
        ride.SkipToRace(4, seed);
        EXPECT_GE(track.LaneCount(), 2);
        EXPECT_EQ(countObstacles(), ofMainTrack);
        const Survey survey(track);
        EXPECT_LT(survey.gap, 0.001f) << survey.worst;
        EXPECT_LT(survey.kink, 3);
        EXPECT_GT(survey.nearest, 5);
        for (int i = 1; i < track.LaneCount(); ++i, ++lanes) {
            const TubeSceneController& last = *track.GetLaneSequence(i)->back();
            const Vector3 apart = last.GetLastPointPosition() - track.FinishTube()->GetLastPointPosition();
            arrived += last.isLaneFinishEnd;
            EXPECT_LT(apart.XZ().Length(), 200) << "lane " << i;
        }
    }
    EXPECT_GE(arrived, 0.98f * float(lanes));
    ride.StartUndisturbed();
    Watch watch;
    RaceDeterminism::StepStarted().Add([&] { watch.Step(); });
    ride.Until([] { return Ride::Player().enteredPool() || !GameManager::GameStarted(); });
    EXPECT_TRUE(Ride::Player().enteredPool()) << Ride::Distance();
    for (int i = 0; i < track.LaneCount(); ++i) {
        const auto isRidden = [&](const auto& tube) { return watch.riddenByRivals.contains(tube.Get()); };
        EXPECT_TRUE(std::ranges::any_of(*track.GetLaneSequence(i), isRidden)) << "lane " << i;
    }
}

TEST(RacingLanesTest, EndInThePoolForRivalsToo) {
    for (const int seed : {0, 2}) {  // the authored ones; and some from which not all rivals hop down to the main track
        SCOPED_TRACE(seed);
        const LaneRide ride;
        if (seed) LaneRide::UseRacingLanes();
        ride.SkipToRace(seed ? 16 : 11, seed);
        ride.StartUndisturbed();
        // The pool takes nobody once the race is over, so the player waits.
        ride.Until([] { return Ride::Distance() > LevelManager::Instance()->GetTotalTubesLength() - 100; }, 150);
        Ride::Player().FreezeCharacter();
        const float end = RaceDeterminism::Time() + 25, flight = 5;
        std::map<const CharController*, float> leaps;
        int gliders = 0;
        ride.Until([&] {
            for (const Ref<BotController>& bot : BotManager::Instance()->Bots)
                if (bot->FinishedRace && leaps.emplace(bot->characterController.Get(), RaceDeterminism::Time()).second)
                    gliders += bot->characterController->GetCharacterStatus() == CharacterStatus::ControlJumped;
            return RaceDeterminism::Time() > end || !GameManager::GameStarted();
        });
        std::erase_if(leaps, [&](const auto& leap) { return leap.second + flight > RaceDeterminism::Time(); });
        for (const auto& [rival, time] : leaps) EXPECT_TRUE(rival->enteredPool()) << "leapt at " << time;
        EXPECT_GT(leaps.size(), BotManager::Instance()->Bots.size() / 2);
        EXPECT_GT(gliders, 0) << "only the main finish has the finish jump";
    }
}

// On the first of these tracks the player touches a slide on the way.
TEST(RacingLanesTest, ThrowThePlayerIntoThePoolFromAnyHeight) {
    for (int seed = 23; seed < 23 + SeedsOfLanes(2); ++seed) {
        SCOPED_TRACE(seed);
        const LaneRide ride;
        LaneRide::UseRacingLanes();
        ride.SkipToRace(4, seed);
        ride.StartUndisturbed();
        PathFollower& follower = *Ride::Player().pathFollower;
        const TubeList& lane = *LaneRide::Track().GetLaneSequence(1 + seed % 2);
        follower.SetLaneSequence(&lane);
        follower.SetFollowOffsetDistance(follower.SequenceTotalLength() - 30);
        ride.Until([] { return Ride::Player().enteredPool() || RaceDeterminism::Time() > 40; });
        EXPECT_TRUE(Ride::Player().enteredPool());
    }
}

int LaneNearestTo(Vector3 place) {
    std::vector<float> distances;
    for (int i = 0; i < LaneRide::Track().LaneCount(); ++i) {
        LaneLine lane;
        for (const auto& tube : *LaneRide::Track().GetLaneSequence(i))
            std::ranges::copy(LaneMeasures::SampleCentreLine(*tube), back_inserter(lane));
        distances.push_back(LaneLines::ClosestApproach({place}, lane, 0));
    }
    return int(std::ranges::min_element(distances) - distances.begin());
}

TEST(RacingLanesTest, AreJoinedBySkyRoutes) {
    const LaneRide ride;
    LaneRide::UseRacingLanes();
    int across = 0;
    for (int seed = 1; seed <= SeedsOfLanes(1); ++seed) {
        LaneRide::Track().Clear();
        ride.SkipToRace(4, seed);
        ride.Until([] { return bool(LaneRide::Track().SkyRoutes().Plan()); });
        for (const auto& route : LaneRide::Track().SkyRoutes().Plan()->routes) {
            if (route->landingLaneIndex < 0 || route->landingLaneIndex == route->laneIndex) continue;
            ++across;
            EXPECT_EQ(LaneNearestTo(route->launchPosition), route->laneIndex) << seed;
            EXPECT_EQ(LaneNearestTo(route->landingPosition), route->landingLaneIndex) << seed;
        }
    }
    EXPECT_GT(across, 0);
}

TEST(SideStrandsTest, AreInTheWayOfNoSkyRoute) {
    const LaneRide ride;
    for (const auto& [race, seed] : {std::pair{6, 0}, {9, 901}, {12, 1202}, {14, 1401}}) {
        ride.SkipToRace(race, seed);
        SceneManager& track = LaneRide::Track();
        ride.Until([&] { return bool(track.SkyRoutes().Plan()); });
        LaneLine strands;
        for (const auto& section : track.Braids().BraidSections())
            for (int chain = 1; chain < 3; ++chain)
                for (size_t i = 1; i + 1 < section->PiecesOf(chain).size(); ++i)
                    std::ranges::copy(LaneMeasures::SampleCentreLine(*section->PiecesOf(chain)[i]),
                                      back_inserter(strands));
        ASSERT_FALSE(strands.empty() || track.SkyRoutes().Plan()->routes.empty()) << race;
        for (const auto& route : track.SkyRoutes().Plan()->routes)
            EXPECT_GT(LaneLines::ClosestApproach(route->neutralArc, strands, 0), 3.8f) << race;
    }
}

TEST(LaneChangesTest, ThePlayerRollsOverOnTheFloorOfASplit) {
    const LaneRide ride;
    ride.SkipToRace(6);
    ride.StartUndisturbed();
    const float split = LaneRide::Track().Braids().BraidSections()[0]->StartDistance();
    Watch watch;
    RaceDeterminism::StepStarted().Add([&] {
        watch.Step();
        Hold(Ride::Distance() > split - 3 && Ride::Player().pathFollower->BraidFloorSwitches() == 0 ? -80 : 0);
    });
    ride.Until([&] { return Ride::Distance() > split + 100; });
    EXPECT_EQ(Ride::Player().pathFollower->BraidChoices(), "L");
    EXPECT_EQ(Ride::Player().pathFollower->BraidFloorSwitches(), 1);
    EXPECT_TRUE(Ride::Player().IsOnTube());
}

TEST(LaneChangesTest, WhoLandsOnAnotherLaneRidesItIntoThePool) {
    for (const int race : {4, 6, 11, 16}) {  // a shortcut, an authored arm, an authored and a generated racing lane
        SCOPED_TRACE(race);
        const LaneRide ride;
        if (race == 16) LaneRide::UseRacingLanes();
        ride.SkipToRace(race, race == 16 ? 3 : 0);
        ride.StartUndisturbed();
        SceneManager& track = LaneRide::Track();
        const Ref<TubeSceneController> goal = track.LaneCount() > 0 ? *std::next(track.GetLaneSequence(2)->begin(), 9)
                                                                    : track.Braids().BraidSections()[0]->PiecesOf(1)[1];
        CharController& rider = Ride::Player();
        ride.Until([] { return Ride::Distance() > 150; });
        rider.ForceControlJump();
        ride.Until([&] { return rider.TubeCollisionCheckingEnabled(); });
        rider.charRigidController->Body().SetPosition(goal->splineComputer->Curve().Evaluate(0.5).position +
                                                      Vector3::Up());
        ride.Until(
            [&] {
                if (!rider.IsOnTube()) rider.charRigidController->Body().SetLinearVelocity({0, -40, 0});
                return rider.IsOnTube();
            },
            1);
        EXPECT_EQ(rider.pathFollower->CurrentSpline(), goal);
        Watch watch;
        RaceDeterminism::StepStarted().Add([&] {
            watch.Step();
            Hold(0);
        });
        ride.Until([&] { return rider.enteredPool(); }, 120);
    }
}

float MainDistanceOf(Ref<TubeSceneController> wanted) {
    float distance = 0;
    for (const auto& tube : LaneRide::Track().Tubes()) {
        if (tube == wanted) break;
        distance += tube->Length();
    }
    return distance;
}

TEST(LaneRanksTest, RidersLevelOnDifferentLanesAreLevelInTheRace) {
    for (const int race : {6, 7, 14}) {
        SCOPED_TRACE(race);
        const LaneRide ride;
        ride.SkipToRace(race);
        ride.StartUndisturbed();
        const auto& sections = LaneRide::Track().Braids().BraidSections();
        std::map<const PathFollower*, Ref<TubeSceneController>> tubeOf;
        std::set<int> chains;
        // However long its lane was, a rider that leaves it is as far as one beside it on the track.
        const auto look = [&](const PathFollower& follower) {
            const Ref<TubeSceneController> tube = follower.CurrentSpline();
            const Ref<TubeSceneController> before = std::exchange(tubeOf[&follower], tube);
            for (const auto& section : sections)
                for (int chain = 1; chain < 3 && tube != before; ++chain) {
                    const LaneChain& pieces = section->PiecesOf(chain);
                    if (pieces.empty() || before != pieces.back() || tube != section->ExitTubeOf(chain)) continue;
                    chains.insert(chain);
                    EXPECT_NEAR(follower.RaceSortDistance, MainDistanceOf(tube), 4) << "chain " << chain;
                }
        };
        RaceDeterminism::StepStarted().Add([&] {
            Hold(0);
            RaceManager::Instance()->ForceUpdateRacePositions();
            for (const Ref<BotController>& bot : BotManager::Instance()->Bots)
                if (bot->characterController->IsOnTube()) look(*bot->characterController->pathFollower);
        });
        ride.Until([&] { return chains.size() == 2; }, 60);
    }
}

TEST(LaneChangesTest, TheMagnetLaysItsCoinsOnThePlayersLane) {
    const LaneRide ride;
    ride.SkipToRace(4);
    ride.StartUndisturbed();
    const BraidSection& section = *LaneRide::Track().Braids().BraidSections()[0];
    const LaneChain& lane = section.PiecesOf(1);
    RaceDeterminism::StepStarted().Add([&] { Hold(Abs(section.StartDistance() - Ride::Distance()) < 45 ? 40 : 0); });
    ride.Until([&] { return Ride::Player().pathFollower->CurrentSpline() == lane[2]; }, 60);
    const auto coinsOnLane = [&] {
        size_t count = 0;
        for (const auto& tube : lane) count += tube->Owner().FindAllBelow<CoinController>(true).size();
        return count;
    };
    const size_t before = coinsOnLane();
    PowerUpsManager::Instance()->StartMagnetPowerUp(true);
    EXPECT_EQ(coinsOnLane(), before + 6);
}

TEST(LaneChangesTest, ACloudCatchesThePlayerWhoMissesThemAll) {
    const LaneRide ride;
    ride.SkipToRace(2);
    ride.StartUndisturbed();
    CharController& rider = Ride::Player();
    ride.Until([] { return Ride::Distance() > 80; });
    rider.ForceControlJump();
    ride.Until([&] { return rider.TubeCollisionCheckingEnabled(); });
    rider.charRigidController->Body().SetPosition(rider.GetCurrentPosition() + Vector3(-60, 0, -120));
    const SceneObject& floor = *LaneRide::Track().FinishTube()->Owner().Find("Fall floor");
    const int steps = floor.ChildCount();
    ride.Until([&] { return floor.ChildCount() > steps; }, 20);
    EXPECT_LT(Distance(floor.Child(steps)->Position(), rider.GetCurrentPosition()), 3);
}

TEST(AuthoredLevelsTest, StopGrowingWhenTheTrackIsCleared) {
    const LaneRide ride;
    SceneManager& track = LaneRide::Track();
    for (const int race : {6, 11, 17}) {
        ride.SkipToRace(race);
        track.Clear();
        track.Generate();
        track.Clear();
        for (int i = 0; i < 20; ++i) ride.Frame();
        EXPECT_THAT(track.AllSlides(), testing::IsEmpty()) << race;
    }
}

TEST(AuthoredLevelsTest, HaveTheirPickupsAgainForASecondTry) {
    const LaneRide ride;
    ride.SkipToRace(17);
    const auto pickups = [] {
        std::vector<Ref<CollectableController>> all;
        for (const auto& tube : LaneRide::Track().Tubes())
            std::ranges::copy(tube->Owner().FindAllBelow<CollectableController>(true), back_inserter(all));
        return all;
    };
    EXPECT_THAT(LaneRide::Track().Transform().FindAllBelow<CoinTarget>(true), testing::IsEmpty()) << "the tubes' own";
    const CustomLevelData& level = *LaneRide::Track().Content().GetCupMappedLevelData();
    size_t authored = level.ManualCollectables.size();
    for (const auto& placed : level.CollectablePatterns) authored += placed.pattern.Placements.size();
    ASSERT_GT(authored, 0);
    EXPECT_EQ(pickups().size(), authored);
    ride.StartUndisturbed();
    ride.Until([&] { return pickups().size() < authored; }, 20);
    LaneRide::Track().Content().RestorePreservedRaceContent();
    EXPECT_EQ(pickups().size(), authored);
}

TEST(AuthoredLevelsTest, NumberTheElementsOfTheirLanesFromAThousand) {
    const LaneRide ride;
    const Ref<CustomLevelData> level = Assets::Get<CustomLevelData>("track/levels/Delta");
    level->BraidSections[0].MergeMode = BraidMergeMode::Auto;
    for (BraidLane& lane : level->BraidSections[0].LaneElements) lane.Elements.push_back("Tube straight");
    level->CollectablePatterns = {{.pattern = {.Placements = {{{3, 1}, "CollectableCoin"}}}, .tubeIndex = 1002}};
    ride.SkipToRace(6);
    const auto pickups = LaneRide::Track().Transform().FindAllBelow<CollectableController>(true);
    ASSERT_EQ(pickups.size(), 1);
    EXPECT_EQ(pickups[0]->Owner().Parent().Get(),
              &LaneRide::Track().Braids().BraidSections()[0]->PiecesOf(2)[3]->Owner());
}

TEST(AuthoredLevelsTest, AreToldWhereTheirLanesRunIntoEachOther) {
    const LaneRide ride;
    ride.SkipToRace(6);
    const BraidSection& section = *LaneRide::Track().Braids().BraidSections()[0];
    std::array<LaneLine, 3> samples;
    for (int slot = 0; slot < 3; ++slot) {
        const LaneChain& pieces = section.PiecesOf(section.ChainForSlot(slot));
        for (size_t i = 1; i + 1 < pieces.size(); ++i) CustomLaneChecks::SampleTube(*pieces[i], samples[slot]);
    }
    CustomLaneChecks checks(1);
    checks.CollectLaneCrossings(samples, {}, {});
    EXPECT_THAT(checks.errors, testing::IsEmpty());
    for (Vector3& point : samples[2] = samples[0]) point.y -= 10;
    checks.CollectLaneCrossings(samples, {}, {});
    EXPECT_THAT(checks.errors, testing::Contains(testing::StartsWith("Section 1: the left and right lanes overlap")));
}

TEST(AuthoredLevelsTest, AreToldWhatIsWrongWithTheJumpsOfTheirLanes) {
    const LaneRide ride;
    SceneManager& track = LaneRide::Track();
    const auto takeOff = track.SpawnLevelElement("Tube cut start"), landing = track.SpawnLevelElement("Tube cut end");
    const auto plain = track.SpawnLevelElement("Tube straight");
    const std::pair<LaneChain, const char*> cases[] = {
        {{plain, takeOff, landing, plain}, "^$"},
        {{plain, takeOff, plain}, "^Section 2, right lane, element 1: a jump start must be followed"},
        {{plain, landing, plain}, "element 1: a landing .Tube cut end. must follow"},
        {{takeOff, landing}, "the lane starts with a jump.*the lane ends on a landing"},
        {{track.FinishTube()}, "a start or finish piece cannot be in a lane"}};
    for (const auto& [pieces, expected] : cases) {
        CustomLaneChecks checks(2);
        checks.CheckLanePieces(2, pieces);
        std::string all;
        for (const auto& messages : {checks.errors, checks.warnings})
            for (const std::string& message : messages) all += message;
        EXPECT_THAT(all, testing::ContainsRegex(expected));
    }
}

void ExpectRideToPool(const LaneRide& ride) {
    ride.StartUndisturbed();
    RaceDeterminism::StepStarted().Add([] { Hold(0); });
    ride.Until([] { return Ride::Player().enteredPool() || !GameManager::GameStarted(); });
    EXPECT_TRUE(Ride::Player().enteredPool()) << Ride::Distance();
}

// The authored level of race 6 has a section with a nested one, and a third from the catalog.
TEST(BadLanesTest, AreReportedAndLeaveATrackThatCanBeRidden) {
    struct Case {
        std::function<void(CustomLevelData&)> spoil;
        const char* message;
        size_t sections;
    };
    const Case cases[] = {
        {[](auto& level) { level.BraidSections[2].BraidIds[0] = "BR_None"; },
         "Section 3: Unknown or invalid braid Id 'BR_None' (braid 1)", 2},
        {[](auto& level) { level.BraidSections[0].AfterElementIndex = 99; },
         "Section 2: not built because its parent section 1 has an error", 1},
        {[](auto& level) { level.BraidSections[1].ParentLane = 4; }, "Section 2: ParentLane 4 is not 1 (left)", 2},
        {[](auto& level) { level.BraidSections[2].AfterElementIndex = 2; }, "(both are left out)", 0},
        {[](auto& level) { level.BraidSections[0].MergeOffset.y = 0; }, "invalid manual merge", 3},
        {[](auto& level) { level.Curves[0].Points.clear(); }, "curve not built", 3},
        {[](auto& level) { level.Elements[4] = "Tube none"; }, "'Tube none' could not be resolved", 3},
        {[](auto&) { LaneRide::Track().braidCatalog = nullptr; }, "", 0},
    };
    for (const Case& bad : cases) {
        SCOPED_TRACE(bad.message);
        const LaneRide ride;
        const LogCapture log;
        const Ref<CustomLevelData> level = Assets::Get<CustomLevelData>("track/levels/Delta");
        bad.spoil(*level);
        ride.SkipToRace(6);
        EXPECT_TRUE(log.Has(bad.message));
        EXPECT_EQ(LaneRide::Track().Braids().BraidSections().size(), bad.sections);
        EXPECT_TRUE(LaneRide::Track().Tubes().back()->isFinishScene);
        Survey(LaneRide::Track()).ExpectSound();
        ExpectRideToPool(ride);
    }
}

TEST(BadLanesTest, ASpoiltAuthoredLevelStillLeadsToThePool) {
    const std::pair<std::function<void(CustomLevelData&)>, const char*> cases[] = {
        {[](auto& level) { level.BakedLevelTemplate = "environments/04_winter/roulette"; },
         "falling back to the run-time build"},
        {[](auto& level) { level.BakedLevelTemplate = "models/cloud_1"; }, "is missing BakedLevelInfo/lane data"},
        {[](auto& level) { level.DecoElements.emplace_back().Address = "models/none"; }, "models/none"},
        {[](auto& level) { level.BakedLevelTemplate.clear(), level.Elements.push_back("Tube none"); },
         "ends without its last element"},
    };
    for (const auto& [spoil, message] : cases) {
        SCOPED_TRACE(message);
        const LaneRide ride;
        const LogCapture log;
        const Ref<CustomLevelData> level = Assets::Get<CustomLevelData>("track/levels/Corkscrew");
        spoil(*level);
        ride.SkipToRace(17);
        EXPECT_TRUE(log.Has(message));
        Survey(LaneRide::Track()).ExpectSound();
        ride.StartUndisturbed();
        Ride::Player().pathFollower->SetFollowOffsetDistance(LaneRide::Track().SpawnedSceneLength() - 100);
        ride.Until([] { return Ride::Player().enteredPool(); }, 20);
    }
}

TEST(BadLanesTest, WithoutAJunctionTheRaceStillLeadsToThePool) {
    const std::pair<int, const char*> cases[] = {
        {3, "BR_Merge_Funnel"}, {10, "BR_Merge_SideJoin"}, {15, "BR_Split_Fan"}};
    for (const auto& [race, missing] : cases) {
        SCOPED_TRACE(Format("race {0} without {1}", race, missing));
        const LaneRide ride;
        const LogCapture log;
        BraidCatalog& catalog = *LaneRide::Track().braidCatalog;
        for (auto* const segments : {&catalog.splits, &catalog.merges})
            std::erase_if(*segments, [&](const auto& segment) { return segment->id == missing; });
        ride.SkipToRace(race);
        EXPECT_TRUE(log.Has("parts kept as track"));
        EXPECT_GT(LaneRide::Track().Braids().Downhill().PartsMissed(), 0);
        Survey(LaneRide::Track()).ExpectSound();
        ExpectRideToPool(ride);
    }
}

}  // namespace
