#include "tests/game/race_riders/Ride.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/space/SplineFollower.h"
#include "game/race/flow/RaceManager.h"
#include "game/race/riders/CharsIteractionManager.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace flumeway;

namespace {

TEST(RideTest, RidesFromTheStartIntoThePool) {
    for (const int seed : {1, 7, 23, 99, 150, 312, 444, 587, 731, 1000}) {
        const Ride ride(seed);
        ride.Start();
        Input::Press({270, 300});
        float last = Ride::Distance(), longest = 0, ridden = 0, byClock = 0;
        double lastTime = RaceDeterminism::Time();
        ride.Until([&] {
            const float seconds = float(RaceDeterminism::Time() - lastTime), speed = Abs(Ride::Player().pathFollower->splineFollower->followSpeed);
            const float step = Ride::Distance() - last;
            if (Ride::Player().IsOnTube() && GameManager::GameStarted()) {
                EXPECT_GE(step, -0.01f) << "seed " << seed << " at " << last;
                longest = std::max(longest, step - speed * seconds);
                ridden += step;
                byClock += speed * seconds;
            }
            last = Ride::Distance();
            lastTime = RaceDeterminism::Time();
            Input::Move({270 + 60 * Sin(float(lastTime)), 300});
            return Ride::Player().enteredPool;
        });
        EXPECT_LT(longest, 1.5f) << "no jump at a hand-over from tube to tube";
        EXPECT_NEAR(ridden / byClock, 1, 0.01f) << "seed " << seed;
        EXPECT_TRUE(Ride::Player().CharacterAlive);
    }
}

// Where the player is after exactly 60 seconds of race time.
Vector3 PlaceAfterAMinute(int seed, float frameSeconds, const std::function<void(float)>& inStep, const std::function<void(float)>& inFrame,
                          bool hasRivals = true) {
    const Ride ride(seed, frameSeconds);
    ride.Start();
    CharsIteractionManager::Instance()->CheckingEnabled = hasRivals;
    Vector3 place;
    bool isOver = false;
    RaceDeterminism::StepStarted().Add([&] {
        const float now = RaceDeterminism::Time();
        if (isOver || (isOver = now >= 60)) return;
        place = Ride::Player().GetCurrentPosition();
        if (inStep) inStep(now);
    });
    if (inFrame) Input::Press({270, 300});
    ride.Until([&] {
        if (inFrame) inFrame(RaceDeterminism::FrameTime() + frameSeconds);  // when the next frame looks at the finger
        return isOver;
    });
    return place;
}

TEST(RideTest, EqualInputsLeadToTheSamePlaceAtEveryFrameRate) {
    const auto drag = [](float now) { PlayerController::Instance()->ControlPlayer({2.5f * Sin(now * 1.3f), 0}); };
    const Vector3 place = PlaceAfterAMinute(5, 1.0f / 30, drag, nullptr);
    EXPECT_GT(place.Length(), 100);
    EXPECT_EQ(PlaceAfterAMinute(5, 1.0f / 144, drag, nullptr), place);
}

TEST(RideTest, AFingerSteersAlikeAtEveryFrameRate) {
    const auto finger = [](float now) { Input::Move({270 + 60 * Sin(now), 300}); };
    int apart = 0;
    for (const int seed : {1, 7, 150, 444}) {
        const auto distance = [&](bool hasRivals) {
            return Distance(PlaceAfterAMinute(seed, 1.0f / 30, nullptr, finger, hasRivals),
                            PlaceAfterAMinute(seed, 1.0f / 144, nullptr, finger, hasRivals));
        };
        EXPECT_LT(distance(false), 0.1f) << "seed " << seed;
        apart += distance(true) > 0.5f;
    }
    EXPECT_LE(apart, 1) << "a rival is touched or not: a hair's breadth may decide, but seldom";
}

}  // namespace
