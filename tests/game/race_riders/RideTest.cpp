#include "tests/support/Ride.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/space/SplineFollower.h"
#include "game/debug/player/Hand.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace flumeway;

namespace {

TEST(RideTest, RidesFromTheStartIntoThePool) {
    for (const int seed : {1, 7, 23, 99, 150, 312, 444, 587, 731, 1000}) {
        const Ride ride(seed);
        ride.Start();
        BotManager::Instance()->DeleteBots();  // one of them might bump the rider off
        Hand hand(HandStyle::Aim);
        bool wasOnTube = true;
        float last = Ride::Distance(), longest = 0, ridden = 0, byClock = 0;
        double lastTime = RaceDeterminism::Time();
        ride.Until([&] {
            const float seconds = float(RaceDeterminism::Time() - lastTime),
                        speed = Abs(Ride::Player().pathFollower->splineFollower->followSpeed);
            const float step = Ride::Distance() - last;
            if (std::exchange(wasOnTube, Ride::Player().IsOnTube()) && wasOnTube && GameManager::GameStarted()) {
                EXPECT_GE(step, -0.01f) << "seed " << seed << " at " << last;
                longest = std::max(longest, step - speed * seconds);
                ridden += step;
                byClock += speed * seconds;
            }
            last = Ride::Distance();
            lastTime = RaceDeterminism::Time();
            return !hand.Play();
        });
        EXPECT_LT(longest, 1.5f) << "no jump at a hand-over from tube to tube";
        EXPECT_NEAR(ridden / byClock, 1, 0.01f) << "seed " << seed;
        EXPECT_TRUE(Ride::Player().enteredPool()) << "seed " << seed;
    }
}

TEST(RideTest, RivalsGlideFromSideToSideWithinTheirLimit) {
    const Ride ride(5);
    ride.Start();
    CharsIteractionManager::Instance()->CheckingEnabled = false;  // a push may carry them further
    const std::vector<Ref<BotController>>& bots = BotManager::Instance()->Bots;
    std::vector<Vector3> before(bots.size());
    int left = 0, right = 0, steps = 0;
    RaceDeterminism::StepStarted().Add([&] {
        for (size_t i = 0; i < bots.size(); ++i) {
            const CharController& rival = *bots[i]->characterController;
            const Vector3 at = rival.charRigidContainer->Position(), from = std::exchange(before[i], at);
            if (!rival.IsOnTube() || RaceDeterminism::Time() < 4) continue;
            const float speed = Distance(at, from) / Time::FixedStep();
            EXPECT_TRUE(speed > 15 && speed < 70)
                << i << " halts or leaps at " << rival.pathFollower->FollowerDistancePassed;
            EXPECT_LE(Abs(rival.GetCurrentRotation()), 50) << i;
            ++steps;
            left += rival.GetCurrentRotation() < -20;
            right += rival.GetCurrentRotation() > 20;
        }
    });
    ride.Until([] { return Ride::Player().enteredPool(); });
    EXPECT_GT(steps, 10000);
    EXPECT_GT(Min(left, right), steps / 10);
}

// Rivals do not touch each other, and pass through each other when their slots change. But no two stay together.
TEST(RideTest, RivalsSpreadOutAndPartAgainWhenTheyMeet) {
    for (const int seed : {5, 8}) {
        const Ride ride(seed);
        ride.Start();
        const std::vector<Ref<BotController>>& bots = BotManager::Instance()->Bots;
        std::vector<int> together(bots.size() * bots.size());  // steps, for each pair
        int met = 0, pairs = 0, longest = 0;
        RaceDeterminism::StepStarted().Add([&] {
            for (size_t i = 0; i < bots.size(); ++i)
                for (size_t k = 0; k < i; ++k) {
                    const CharController &one = *bots[i]->characterController, &other = *bots[k]->characterController;
                    if (!one.IsOnTube() || !other.IsOnTube()) continue;
                    int& steps = together[i * bots.size() + k];
                    steps = Distance(one.GetCurrentPosition(), other.GetCurrentPosition()) < 1.2f ? steps + 1 : 0;
                    longest = Max(longest, steps);
                    met += steps > 0;
                    ++pairs;
                }
        });
        Hand hand(HandStyle::Middle);
        ride.Until([&] { return !hand.Play(); });
        EXPECT_GT(pairs, 30000);
        EXPECT_LT(met, pairs / 12) << "seed " << seed;
        EXPECT_LT(float(longest) * Time::FixedStep(), 8) << "seconds: two changes of slots; seed " << seed;
    }
}

// Where the player is after exactly 60 seconds of race time.
Vector3 PlaceAfterAMinute(int seed, float frameSeconds, const std::function<void(float)>& inStep,
                          const std::function<void(float)>& inFrame, bool hasRivals = true) {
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
    const auto drag = [](float now) {
        const float off = 50 * Sin(now * 1.3f) - Ride::Player().GetCurrentRotation();
        PlayerController::Instance()->ControlPlayer({Clamp(0.3f * off, -5.0f, 5.0f), 0});
    };
    const Vector3 place = PlaceAfterAMinute(5, 1.0f / 30, drag, nullptr);
    EXPECT_GT(place.Length(), 100);
    EXPECT_EQ(PlaceAfterAMinute(5, 1.0f / 144, drag, nullptr), place);
}

// Without touching rivals: they ride as the player does, so that a hair's breadth may decide whether they meet.
TEST(RideTest, AFingerSteersAlikeAtEveryFrameRate) {
    const auto finger = [](float now) { Input::Move({270 + 35 * Sin(now), 300}); };
    for (const int seed : {1, 7, 150, 444})
        EXPECT_LT(Distance(PlaceAfterAMinute(seed, 1.0f / 30, nullptr, finger, false),
                           PlaceAfterAMinute(seed, 1.0f / 144, nullptr, finger, false)),
                  0.1f)
            << "seed " << seed;
}

}  // namespace
