#include "tests/game/race_riders/Ride.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/space/SplineFollower.h"
#include "game/race/flow/RaceManager.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace flumeway;

namespace {

TEST(RideTest, RidesFromTheStartIntoThePool) {
    for (const int seed : {1, 7, 23}) {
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

TEST(RideTest, DoesNotDependOnTheFrameRate) {
    std::vector<Vector3> places[2];
    for (const int i : {0, 1}) {
        const Ride ride(5, i == 0 ? 1.0f / 30 : 1.0f / 144);
        ride.Start();
        float next = 5;
        ride.Until([&] {
            if (RaceDeterminism::Time() >= next) {
                next += 5;
                places[i].push_back(Ride::Player().GetCurrentPosition());
            }
            return places[i].size() == 8;
        });
    }
    for (size_t i = 0; i < places[0].size(); ++i)  // frames end within a step of each other
        EXPECT_LT(Distance(places[0][i], places[1][i]), 2.0f) << i;
}

}  // namespace
