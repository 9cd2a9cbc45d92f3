// A race in which nothing is created asks for no memory.
#include "tests/support/CountedMemory.h"
#include "tests/support/RaceScene.h"

using namespace engine;
using namespace flumeway;

namespace {

// Fills a race with slides, coins and riders, one of them in flight, and runs 300 steps before the
// count is set to zero, so that what is still growing at first is not charged to the next 300.
TEST(StepMemoryTest, StepsAskForNoMemory) {
    Loop::Restart();
    Time::UseManualClock(0);
    DotsRaceSimulation::PrepareForRace();
    RaceScene race;
    for (int i = 0; i < 20; ++i) race.AddTube();
    for (int i = 0; i < 200; ++i) race.AddTrigger("Coin", race.PlaceAt(float(i) * 3));
    race.AddRider<TestPlayer>(25);
    for (size_t i = 1; i < 9; ++i) race.AddRider<TestBot>(20, i, 0.5);
    RaceScene::Launch(static_cast<TestBot&>(*race.riders[5]), {0, 10, 30});
    Steps(300);
    allocations = 0;
    Steps(300);
    EXPECT_EQ(allocations, 0);
    Loop::Restart();
}

}  // namespace
