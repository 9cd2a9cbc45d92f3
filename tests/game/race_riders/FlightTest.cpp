// Leaving the slide and coming back to it: jumps, landings at speed, bumps, falls and the pool.
#include "engine/core/Log.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"
#include "tests/support/Ride.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;
using testing::ElementsAre;

namespace {

// Puts the player on the slide at that distance and gives him 30 frames to settle, so that a test
// starts from a steady ride.
void PlaceOnSlide(const Ride& ride, float distance) {
    Ride::Player().ReviveCharacter(distance, false);
    for (int i = 0; i < 30; ++i) ride.Frame();
}

TEST(RiderFlightTest, NoSlideIsPassedThroughHoweverFastTheFall) {
    const Ride ride(5);
    ride.Start();
    CharController& rider = Ride::Player();
    // Forty places, 45 m apart, from 150 m to 1905 m. The offset to the side goes through -2, -1,
    // 0, 1 and 2 m, so the middle and both sides are hit.
    for (int i = 0; i < 40; ++i) {
        PlaceOnSlide(ride, 150 + float(i) * 45);
        ASSERT_TRUE(rider.IsOnTube()) << i;
        const Vector3 aside = rider.charRigidContainer->Right() * (float(i % 5) - 2);
        Vector3 course;  // of the slide, a little ahead
        bool isPastEnd = false;
        ASSERT_TRUE(
            rider.pathFollower->TryGetTrackPointAhead(rider.GetCurrentPosition(), 10, Infinity, 0, course, isPastEnd));
        rider.ForceControlJump();
        // After a jump the rider isn't checked against the slide for a while. Moved over it
        // earlier, he would fall through for that reason alone.
        ride.Until([&] { return rider.TubeCollisionCheckingEnabled(); });
        rider.charRigidController->Body().SetPosition(course + aside + Vector3::Up() * 12);
        for (int frame = 0; frame < 60 && !rider.IsOnTube(); ++frame) {
            Vector3 speed = rider.charRigidController->Body().LinearVelocity();
            // Set anew in every frame, so that the fall stays at 60 m a second while the speed
            // along the ground is kept. In a sixtieth of a second that is a metre, and the 12 m
            // take 0.2 s.
            speed.y = -60;
            rider.charRigidController->Body().SetLinearVelocity(speed);
            ride.Frame();
        }
        EXPECT_TRUE(rider.IsOnTube()) << "fell through at " << 150 + i * 45 << " m";
    }
}

TEST(RiderFlightTest, EveryFlightEnds) {
    for (const int seed : {2, 5, 8}) {
        const Ride ride(seed, 1.0f / 60, Gaps);
        ride.Start();
        CharController& rider = Ride::Player();
        int flights = 0;
        float takeOff = 0;
        bool wasOnTube = true;
        ride.Until([&] {
            // Take-off and landing are found by comparing with the frame before. Less than 0.4 s
            // between them would mean that he touched the slide he had just left.
            if (wasOnTube && !rider.IsOnTube()) takeOff = RaceDeterminism::Time(), ++flights;
            if (!wasOnTube && rider.IsOnTube()) {
                EXPECT_GT(RaceDeterminism::Time() - takeOff, 0.4f) << "landed on the slide it left";
            }
            wasOnTube = rider.IsOnTube();
            return rider.enteredPool() || !rider.CharacterAlive();
        });
        // The last flight ends in the water and not on a slide, but it counts, since flights are
        // counted at take-off.
        EXPECT_GE(flights, 3) << "gaps, and the jump into the pool; seed " << seed;
    }
}

TEST(RiderFlightTest, AFlyingPlayerRanksWhereHeWillLandUntilHeFalls) {
    const Ride ride(5);
    ride.Start();
    PlaceOnSlide(ride, 300);
    CharController& rider = Ride::Player();
    // Course and distance are taken while he is still on the slide, as the flight below is built
    // from them.
    const Vector3 start = rider.GetCurrentPosition(), ahead = rider.pathFollower->Owner().Forward();
    const float distance = Ride::Distance();
    rider.ForceControlJump();
    rider.charRigidController->Body().SetPosition(start + Vector3::Up() * 6);
    rider.charRigidController->Body().SetLinearVelocity(ahead * 25);
    ride.Frame();
    RaceManager::Instance()->ForceUpdateRacePositions();
    // One frame at 25 m a second is far less than 12 m at any usual frame rate, so the rank must
    // come from where he will land and not from where he is.
    EXPECT_GT(rider.pathFollower->RaceSortDistance, distance + 12);
    // Once he has fallen, the landing no longer counts, and he ranks at the distance where he left
    // the slide.
    PlayerController::Instance()->GameOver(false);
    RaceManager::Instance()->ForceUpdateRacePositions();
    EXPECT_NEAR(rider.pathFollower->RaceSortDistance, distance, 1) << "what he revives at follows from his rank";
}

// A finger that turns the flying rider towards the slide ahead, no quicker than a hand would.
void Aim() {
    constexpr float LookAhead = 25, Gain = 0.06f, QuickestDrag = 6;  // pixels a frame
    const CharController& rider = Ride::Player();
    Vector3 target;
    bool isPastEnd = false;
    const Vector3 at = rider.GetCurrentPosition();
    // On the slide, or with no point of the track ahead, the finger rests.
    if (rider.IsOnTube() || !rider.pathFollower->TryGetTrackPointAhead(at, LookAhead, Infinity, 0, target, isPastEnd))
        return;
    // Height is left out, as the finger turns the rider but doesn't lift him.
    const Vector2 way = (target - at).XZ(), heading = rider.charRigidContainer->Forward().XZ();
    // The shortest turn from his heading to the target, with its sign. At 0.06 pixels a degree an
    // error of 50 degrees gives a drag of 3, and from 100 degrees on it stays at 6.
    const float error =
        DeltaAngle(Atan2(heading.x, heading.y) * RadiansToDegrees, Atan2(way.x, way.y) * RadiansToDegrees);
    PlayerController::Instance()->ControlPlayer({Clamp(error * Gain, -QuickestDrag, QuickestDrag), 0});
}

// What a hand does in every frame, and where it should lead on a track with gaps.
bool ReachesThePool(int seed, const std::function<void()>& hand) {
    const Ride ride(seed, 1.0f / 60, Gaps);
    ride.Start();
    ride.Until([&] {
        hand();
        return Ride::Player().enteredPool() || !Ride::Player().CharacterAlive();
    });
    return Ride::Player().enteredPool();
}

TEST(RiderFlightTest, LandingsAreSafeUnlessOneSteersAway) {
    // Drags as fast as Aim may at most, but to one side through the whole flight.
    const auto steerAway = [] {
        if (!Ride::Player().IsOnTube()) PlayerController::Instance()->ControlPlayer({6, 0});
    };
    for (const int seed : {2, 5, 8, 13, 21, 34}) {
        EXPECT_TRUE(ReachesThePool(seed, Aim)) << "seed " << seed;
        // No steering at all must also bring him to the pool, so the track itself leads from gap
        // to gap.
        EXPECT_TRUE(ReachesThePool(seed, [] {})) << "seed " << seed << ", asleep";
        EXPECT_FALSE(ReachesThePool(seed, steerAway)) << "seed " << seed;
    }
}

TEST(RiderFlightTest, WhoLandsAskewOnTheLastMetresStillComesDownInThePool) {
    // How far he is turned from the course of the slide, in degrees, and how many metres before
    // its end he comes down.
    for (const auto& [yaw, beforeEnd] : {std::pair(-70.0f, 1.0f), {35.0f, 3.0f}, {80.0f, 6.0f}}) {
        const Ride ride(5);
        ride.Start();
        CharController& rider = Ride::Player();
        PlaceOnSlide(ride, 300);
        rider.ForceControlJump();
        // Waits until the slide is felt again after the jump, but for no more than 150 frames.
        for (int i = 0; i < 150 && !rider.TubeCollisionCheckingEnabled(); ++i) ride.Frame();
        const Pose end = SceneManager::Instance()->FinishTube()->LastPoint();
        // Keeps the compass direction of the slide's end and drops its slope and bank, so he is
        // upright and turned by the yaw.
        const Quaternion facing = Quaternion::Euler(0, end.rotation.ToEuler().y + yaw, 0);
        CharacterBody& body = rider.charRigidController->Body();
        // One metre above the slide and the given metres before its end, then 4 m back against his
        // own facing. With a yaw of 80 degrees those 4 m are 3.9 m to the side and 0.7 m along the
        // slide.
        body.SetPosition(end.position + end.rotation * Vector3{0, 1, -beforeEnd} - facing * Vector3::Forward() * 4);
        body.SetLinearVelocity({0, -24, 0});
        rider.charRigidContainer->SetRotation(facing);
        ride.Until([&] { return rider.enteredPool(); }, 10);
        // Even so it must count as the jump at the finish, and he must come down within 10 m of
        // the water's position.
        EXPECT_TRUE(rider.isFinishJump()) << yaw;
        const Vector3 water = GameManager::Instance()->poolController->PoolWater->Position();
        EXPECT_LT(Distance(rider.GetCurrentPosition(), water), 10) << yaw;
    }
}

TEST(RiderFlightTest, WhoLandsFacesAlongTheSlideAtOnce) {
    constexpr float Elsewhere = 60, Along = 5;  // degrees
    const Ride ride(5, 0.02f);
    ride.Start();
    PlaceOnSlide(ride, 300);
    CharController& rider = Ride::Player();
    const Vector3 tookOff = rider.pathFollower->Owner().Forward();
    rider.ForceControlJump();
    ride.Until([&] { return rider.TubeCollisionCheckingEnabled(); });
    const TubeList& tubes = SceneManager::Instance()->Tubes();
    // Looks for a slide that runs at more than 60 degrees to the one he left. Had he kept his old
    // heading, he would miss the limit of 5 degrees by far.
    const auto there = std::ranges::find_if(tubes, [&](const Ref<TubeSceneController>& tube) {
        return Angle(tube->LastPoint().rotation * Vector3::Forward(), tookOff) > Elsewhere;
    });
    ASSERT_NE(there, tubes.end());
    const Pose end = (*there)->LastPoint();
    // In the frame of that slide's end: 3 m above it and 10 m before it, so there is slide left to
    // land on.
    rider.charRigidController->Body().SetPosition(end.Point({0, 3, -10}));
    rider.charRigidController->Body().SetLinearVelocity({0, -10, 0});
    ride.Until([&] { return rider.IsOnTube(); }, 3);
    // Measured in the very frame in which he lands, without time to turn.
    EXPECT_LT(Angle(rider.charRigidContainer->Forward(), rider.pathFollower->Owner().Forward()), Along);
}

// As where the wall between two lanes ends under him.
TEST(RiderFlightTest, WhoIsPutOnTheFarWallIsSeenToGlideThere) {
    // The body may leap but the figure that is seen may not: it must move less than 2 m in each
    // frame, while the body goes more than 3 m in the first.
    constexpr float Leap = 3, Glide = 2;  // metres in a frame
    const Ride ride(5, 0.02f);
    ride.Start();
    PlaceOnSlide(ride, 300);
    CharController& rider = Ride::Player();
    const SceneObject& figure = rider.charVisualController->humanoidController->Owner();
    for (const float size : {1.0f, 2.0f}) {  // also a giant
        rider.CharVisualContainer->SetLocalScale(Vector3::One() * size);
        // From one wall to the other, with 50 frames between to come to rest. Without them the
        // figure could still be gliding from the round before.
        rider.SnapControlRoll(-80);
        for (int i = 0; i < 50; ++i) ride.Frame();
        const Vector3 body = rider.charRigidContainer->Position();
        rider.SnapControlRoll(80);
        Vector3 seen = figure.Position();
        ride.Frame();
        EXPECT_GT(Distance(rider.charRigidContainer->Position(), body), Leap);
        for (int i = 0; i < 50; ++i, ride.Frame()) {
            EXPECT_LT(Distance(figure.Position(), seen), Glide) << i << ", size " << size;
            seen = figure.Position();
        }
    }
}

TEST(RiderFlightTest, WhoTouchesASlideFromBelowIsSeenToLeapOutOfItsWater) {
    constexpr float Below = 6, Leap = 1, Settled = 0.01f;  // metres
    const Ride ride(5, 0.02f);
    ride.Start();
    PlaceOnSlide(ride, 300);
    CharController& rider = Ride::Player();
    const SceneObject& figure = rider.charVisualController->humanoidController->Owner();
    const SceneObject& place = *rider.CharVisualContainer;
    // Where the figure sits in its container during a steady ride. It has to be back there at the
    // end.
    const Vector3 seated = figure.LocalPosition();
    Vector3 course;  // of the slide, a little ahead
    bool isPastEnd = false;
    // The spot is 200 m ahead, so he doesn't come up under the slide he has just left.
    ASSERT_TRUE(rider.pathFollower->TryGetTrackPointAhead(place.Position(), 200, Infinity, 0, course, isPastEnd));
    rider.ForceControlJump();
    ride.Until([&] { return rider.TubeCollisionCheckingEnabled(); });
    // He starts 6 m under the slide and is driven up at 15 m a second until he touches it, which
    // takes about 0.4 s.
    rider.charRigidController->Body().SetPosition(course + Vector3::Down() * Below);
    for (int i = 0; i < 50 && !rider.IsOnTube(); ++i, ride.Frame())
        rider.charRigidController->Body().SetLinearVelocity(Vector3::Up() * 15);
    ASSERT_TRUE(rider.IsOnTube());
    float highest = 0;
    // The height of the figure above its container, along the container's own up, as the slide may
    // be banked. The highest of 50 frames must pass 1 m, and afterwards it must sit within a
    // centimetre of its old place.
    for (int i = 0; i < 50; ++i, ride.Frame())
        highest = Max(highest, Dot(figure.Position() - place.Position(), place.Up()));
    EXPECT_GT(highest, Leap);
    EXPECT_LT(Distance(figure.LocalPosition(), seated), Settled);
}

TEST(RiderFlightTest, ARivalWhoStandsAsHeLandsIsSeenWhereHeStands) {
    constexpr float Ahead = 0.5f;  // metres
    const Ride ride(5);
    ride.Start();
    for (int i = 0; i < 60; ++i) ride.Frame();
    CharController& rival = *BotManager::Instance()->Bots[0]->characterController;
    rival.SetLandAheadPosition(Ride::Distance() + 50);
    // He is stopped while still in the air, so he stands from the moment he lands.
    rival.Pause(true);
    ride.Until([&] { return rival.IsOnTube(); }, 5);
    const SceneObject& figure = rival.charVisualController->humanoidController->Owner();
    for (int i = 0; i < 10; ++i) {
        ride.Frame();
        // The figure may not run on ahead of its container: along the track it must stay within
        // half a metre in each of the ten frames.
        const Vector3 away = figure.Position() - rival.CharVisualContainer->Position();
        EXPECT_LT(Dot(away, rival.pathFollower->Owner().Forward()), Ahead) << i;
    }
}

TEST(RiderFlightTest, BumpsPushWithinTheirLimitAndGiveTheSteeringBack) {
    const Ride ride(5);
    ride.Start();
    PlaceOnSlide(ride, 300);
    CharController& rider = Ride::Player();
    const Ref<PlayerController> player = PlayerController::Instance();
    // To the right and then to the left from where that left him, so the roll is read anew before
    // each bump.
    for (const bool toRight : {true, false}) {
        const float before = rider.GetCurrentRotation();
        toRight ? rider.BumpToRight(15, nullptr, false) : rider.BumpToLeft(15, nullptr, false);
        // Steering is taken away at once, in the same frame, and has to come back by itself.
        EXPECT_FALSE(player->IsControlEnabled());
        ride.Until([&] { return player->IsControlEnabled(); }, 3);
        EXPECT_TRUE(rider.IsOnTube()) << "a soft bump throws nobody off";
        // Turned by the sign, so that both sides pass the same check: a bump to the left that
        // changes the roll by -8 counts as 8.
        EXPECT_GT((rider.GetCurrentRotation() - before) * (toRight ? 1 : -1), 5);
        EXPECT_EQ(rider.CharacterInteractionStatus(), CharInteractionStatus::Normal);
    }
}

TEST(RiderFlightTest, TellsOfTheFinishInItsOrder) {
    const Ride ride(5);
    std::vector<std::string> told;
    // The handlers are in place before the start, so an event that comes too early would be in the
    // list as well.
    EventBus::OnFinishJumpStart.Add([&] { told.push_back("jump"); });
    EventBus::OnEnterPool.Add([&] { told.push_back("pool"); });
    EventBus::OnGameCompleted.Add([&] { told.push_back("completed"); });
    ride.Start();
    PlaceOnSlide(ride, 2000);
    ride.Until([] { return Ride::Player().enteredPool(); });
    // Rides on for 60 frames, as the race isn't completed at the moment he enters the water. An
    // event told twice would also show up in the list.
    for (int i = 0; i < 60; ++i) ride.Frame();
    EXPECT_THAT(told, ElementsAre("jump", "pool", "completed")) << "each once";
    EXPECT_GE(RaceManager::Instance()->GetPlayerFinishPosition(), 0);
    EXPECT_FALSE(GameManager::GameStarted());
}

TEST(RiderFlightTest, AFallenPlayerComesBackOntoTheSlide) {
    const Ride ride(5);
    ride.Start();
    PlaceOnSlide(ride, 600);
    CharController& rider = Ride::Player();
    int falls = 0;
    EventBus::OnDie.Add([&] { ++falls; });
    PlayerController::Instance()->GameOver(false);
    // No frame is run between the call and the checks: the fall is told once, and both the rider
    // and the game stop at once. The revival below takes effect in the same way.
    EXPECT_EQ(falls, 1);
    EXPECT_FALSE(rider.CharacterAlive());
    EXPECT_FALSE(GameManager::GameStarted());
    GameManager::Instance()->DoRevive(true, true);
    EXPECT_TRUE(GameManager::GameStarted());
    const float revived = Ride::Distance();
    for (int i = 0; i < 120; ++i) ride.Frame();
    EXPECT_TRUE(rider.CharacterAlive() && rider.IsOnTube());
    // 120 frames are two seconds at 60 a second, so 40 m asks for an average of 20 m a second and
    // not just for a rider who stands on the slide.
    EXPECT_GT(Ride::Distance() - revived, 40) << "and rides on";
}

TEST(RiderFlightTest, AJumpOfTheRaceBeforeDoesNotLandInTheNext) {
    const Ride ride(5);
    ride.Start();
    PlaceOnSlide(ride, 600);
    // He is in the air when the race is aborted, so his landing is still to come.
    Ride::Player().ForceControlJump();
    GameManager::Instance()->GameAborted();
    EliminationRaceManager::TransitionToMainMenu();
    // The same ride goes back to the menu and into a second race. Nothing of the open jump may
    // reach its score: no landing and no coins.
    ride.Until(&Ride::IsReady);
    ride.Start();
    EXPECT_EQ(ScoreManager::Instance()->LandedOnTube(), 0);
    EXPECT_EQ(ScoreManager::Instance()->CurrentGameBonusCoins(), 0);
}

}  // namespace
