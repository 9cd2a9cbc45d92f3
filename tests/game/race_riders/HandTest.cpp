// The race as a finger meets it: jumping, flying for coins and shortcuts, and missing.
#include "game/debug/player/Hand.h"

#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/rivals/SmartBotController.h"
#include "game/race/rivals/SmartBotSensors.h"
#include "game/race/skyroutes/planning/SkyRoutePlan.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"
#include "tests/support/Ride.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace flumeway;

namespace {

// Each call builds its own Ride, so two styles given the same seed start from the same race.
// inFrame runs ahead of each hand.Play(), and the ride ends when Play() returns false.
HandOutcome RideWith(
    HandStyle style, int seed, const std::function<void()>& inFrame = [] {}) {
    const Ride ride(seed, 1.0f / 60, Gaps, true);
    ride.Start();
    Hand hand(style);
    ride.Until([&] { return inFrame(), !hand.Play(); });
    return hand.Outcome();
}

TEST(HandTest, WhoFliesAlongTheCoinsTakesThemAndSavesTime) {
    int trails = 0, items = 0, collected = 0, seenShortcuts = 0;
    // Adds one for each rival in each frame that has a triggered Jump sensor. The sum therefore
    // counts sightings, not different shortcuts, and is only good for comparing with zero.
    const auto watchRivals = [&] {
        for (const Ref<BotController>& bot : BotManager::Instance()->Bots)
            seenShortcuts += bot->FindBelow<SmartBotSensors>()->GetTriggeredSensor(
                                 SmartBotSensorCategory::Jump, SmartBotSensors::TriggeredSensorType::Any) != nullptr;
    };
    float saved = 0;  // seconds
    for (const int seed : {1, 4, 6}) {
        SCOPED_TRACE(seed);
        // The sliding ride is over and torn down before the flying one begins. Only the first is
        // watched.
        const HandOutcome slid = RideWith(HandStyle::Middle, seed, watchRivals), flown = RideWith(HandStyle::Fly, seed);
        ASSERT_TRUE(slid.hasFinished && flown.hasFinished);
        EXPECT_LT(flown.seconds, slid.seconds);
        saved += slid.seconds - flown.seconds;
        // Three trails with 20 items between them allow 23 collected.
        EXPECT_LE(flown.trailItemsCollected, flown.trailItems + flown.trails)
            << "each pays once; a landing may bring one more";
        trails += flown.trails;
        items += flown.trailItems;
        collected += flown.trailItemsCollected;
    }
    // The bound is on the sum of the three seeds, 24 seconds. One seed may save less than 8 if the
    // others make up for it, but none may save nothing.
    EXPECT_GT(saved, 3 * 8);
    EXPECT_GE(trails, 5);
    // More than two thirds, in whole numbers: of 30 items 21 are enough, as 63 > 60, and 20 are
    // not.
    EXPECT_GT(collected * 3, items * 2);
    EXPECT_GT(seenShortcuts, 0) << "rivals see places to jump to, too";
}

TEST(HandTest, TheFloorThatEndsAMissLiesBelowEveryRoute) {
    // Summed over all four seeds, so that the test can't pass on plans without pads.
    int pads = 0;
    for (const int seed : {2, 34, 40, 49}) {
        const Ride ride(seed, 1.0f / 60, 63, true);
        ride.Start();
        const SceneManager& track = *SceneManager::Instance();
        const auto routes = SceneManager::Instance()->SkyRoutes().Plan()->routes;
        for (const auto& route : routes) pads += int(route->padHits.size());
        for (const SceneObject* const step : track.FinishTube()->Owner().Find("Fall floor")->Children()) {
            Bounds near = step->GetComponent<Collider>()->WorldBounds();
            // Moves a copy of the box without stretching it: a step between heights 0 and 1 is
            // checked as one between 6 and 7.
            near.center.y += 6;
            for (const auto& route : routes)
                ASSERT_TRUE(std::ranges::none_of(route->neutralArc, [&](Vector3 at) { return near.Contains(at); }))
                    << "seed " << seed;
        }
    }
    EXPECT_GE(pads, 2);
}

TEST(HandTest, AThumbFromTheMiddleJumpsAtOnceAndAMissEndsSoon) {
    constexpr float Frame = 1.0f / 60, ToTheEdge = 0.46f;
    const Ride ride(7);
    ride.Start();
    CharsIteractionManager::Instance()->CheckingEnabled = false;
    CharController& rider = Ride::Player();
    for (int i = 0; i < 12; ++i) {
        // Places run from 200 to 1630, and the side changes with each, beginning with the negative
        // one.
        const float place = 200 + 130 * float(i), side = i % 2 ? 1 : -1;
        SCOPED_TRACE(place);
        rider.ReviveCharacter(place, false);
        for (int frame = 0; frame < 20; ++frame) ride.Frame();
        Finger finger;
        // Drag() returns the signed part it moved. Times side it is positive, so way grows towards
        // 0.46 on both sides, with one frame after each part. The margin of 0.001 keeps rounding
        // from prolonging the loop.
        for (float way = 0; way < ToTheEdge - 0.001f; ride.Frame())
            way += side * finger.Drag(side * (ToTheEdge - way), Frame);
        for (int frame = 0; frame < 20 && rider.IsOnTube(); ++frame) ride.Frame();
        EXPECT_FALSE(rider.IsOnTube()) << "at a roll of " << rider.currRot();
        // The finger stays down until the rider has been checked.
        finger.Lift();
    }

    // Turned away from the course, high above the sea.
    rider.ReviveCharacter(150, false);
    for (int frame = 0; frame < 20; ++frame) ride.Frame();
    rider.ForceControlJump();
    for (int frame = 0; frame < 30; ++frame) ride.Frame();
    rider.charRigidContainer->SetEuler({0, rider.charRigidContainer->Euler().y - 120, 0});
    ride.Until([&] { return !rider.CharacterAlive(); }, 4);
}

}  // namespace
