// The clock of a race and its streams of chance.
#include "engine/core/Time.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/simulation/RaceSimulationWorld.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;

namespace {

// Checks the parts that make a race repeatable: numbered streams of chance, the streams given to
// racers, the step clock and waits on that clock. SetUp begins a world with steps of 0.02 s and
// then a race with seed 1; a test may begin another race to start the streams afresh. Time moves
// by Tick, called by hand or by a component's physics step.
struct RaceDeterminismTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        RaceSimulationWorld::Begin(0.02f);
        RaceDeterminism::BeginRace(1);
    }
    void TearDown() override { Loop::Restart(); }
};

TEST_F(RaceDeterminismTest, StreamsDependOnTheSeedAlone) {
    struct Case {
        uint32_t seed;
        int stream;
        std::vector<float> values;
    };
    // The last case expects what seed 1 gives, so a seed of 0 counts as 1 for this stream.
    for (const Case& c :
         {Case{1, 1, {0.93516171f, 0.82027400f, 0.66781712f}}, Case{1, 1000, {0.22284901f, 0.00381482f, 0.32435298f}},
          Case{12345, 2, {0.26593530f}}, Case{0, 1, {0.93516171f}}}) {
        RaceDeterminism::BeginRace(c.seed);
        for (const float value : c.values) {
            RaceDeterminism::Value(5);  // another stream changes nothing
            EXPECT_NEAR(RaceDeterminism::Value(c.stream), value, 5e-9f) << c.seed << ", " << c.stream;
        }
    }

    const uint32_t state = RaceDeterminism::GetStream(3);
    EXPECT_EQ(RaceDeterminism::Range(3, 5, 5), 5);
    EXPECT_EQ(RaceDeterminism::GetStream(3), state) << "no choice, no draw";
    for (int i = 0; i < 1000; ++i) {
        // The bounds come the wrong way round and still mean 1 to 3, with 3 itself left out.
        const float number = RaceDeterminism::Range(3, 3.0f, 1.0f);
        ASSERT_TRUE(number >= 1 && number < 3);
        const int whole = RaceDeterminism::Range(3, -2, 2);
        ASSERT_TRUE(whole >= -2 && whole < 2);
    }
    std::vector<int> list{1, 2, 3, 4, 5, 6, 7, 8};
    RaceDeterminism::Shuffle(3, list);
    EXPECT_THAT(list, testing::UnorderedElementsAre(1, 2, 3, 4, 5, 6, 7, 8));
}

TEST_F(RaceDeterminismTest, RacersGetStreamsInTheOrderTheyCome) {
    const Ref<CharController> a = &SceneObject::CreateInactive("a").AddComponent<BotCharController>(),
                              b = &SceneObject::CreateInactive("b").AddComponent<BotCharController>();
    EXPECT_EQ(RaceDeterminism::StreamOf(a), 0);
    RaceDeterminism::RegisterRacer(a);
    RaceDeterminism::RegisterRacer(nullptr);
    RaceDeterminism::RegisterRacer(b);
    // A racer that comes again keeps its number, and the null before b uses none up, so b gets
    // 1001.
    RaceDeterminism::RegisterRacer(a);
    EXPECT_EQ(RaceDeterminism::StreamOf(a), 1000);
    EXPECT_EQ(RaceDeterminism::StreamOf(b), 1001);
    EXPECT_EQ(RaceDeterminism::StreamOf(nullptr), 0);
}

TEST_F(RaceDeterminismTest, TheClockCountsStepsAndStaysEvenWhenTheirLengthChanges) {
    int started = 0, steps = 0;
    RaceDeterminism::RaceClockStarted().Add([&] { ++started; });
    RaceDeterminism::StepStarted().Add([&] { ++steps; });
    for (int i = 0; i < 100; ++i) RaceDeterminism::Tick();
    EXPECT_FLOAT_EQ(RaceDeterminism::Time(), 2);
    // Changing the step must not revalue those already counted: 100 * 0.02 + 0.01 is 2.01, while
    // 101 steps at the new length would make 1.01.
    Time::SetFixedStep(0.01f);
    RaceDeterminism::Tick();
    EXPECT_FLOAT_EQ(RaceDeterminism::Time(), 2.01f);
    EXPECT_EQ(steps, 101);
    RaceDeterminism::StartRaceClock();
    EXPECT_EQ(RaceDeterminism::Time(), 0);
    EXPECT_EQ(started, 1);

    RaceSimulationWorld::End();
    RaceDeterminism::StartRaceClock();
    EXPECT_EQ(started, 1) << "there is no race";
}

class Waiter : public Component {
    COMPONENT_TYPE(Waiter, Component)
public:
    static constexpr int ExecutionOrder = -1000;
    std::vector<std::string> seen;
    Routine Until(float time) {
        co_await RaceDeterminism::WaitUntilTime(time);
        seen.push_back("time " + std::to_string(int(RaceDeterminism::Time() * 100 + 0.5f)));
    }
    Routine Steps() {
        // Equal bounds leave nothing to chance: 0.05 s is 2.5 steps, so the wait ends with the
        // third, at 0.06.
        co_await RaceDeterminism::WaitRandomStepSeconds(4, 0.05f, 0.05f);
        seen.push_back("third step " + std::to_string(int(RaceDeterminism::Time() * 100 + 0.5f)));
    }

protected:
    void OnPhysicsStep() override { RaceDeterminism::Tick(); }
};
FIELDS(Waiter)

TEST_F(RaceDeterminismTest, WaitsEndWithSteps) {
    Waiter& waiter = SceneObject::Create("waiter").AddComponent<Waiter>();
    // A time that is already reached does not suspend the routine, so seen is filled before any
    // step runs.
    waiter.StartRoutine(waiter.Until(0));
    EXPECT_THAT(waiter.seen, testing::ElementsAre("time 0")) << "it was over already";
    // 0.09 falls between steps, so the wait ends at 0.10 with the fifth; the other, started later,
    // ends first.
    waiter.StartRoutine(waiter.Until(0.09f));
    waiter.StartRoutine(waiter.Steps());
    Loop::RunFor(1, 0.005f);
    EXPECT_THAT(waiter.seen, testing::ElementsAre("time 0", "third step 6", "time 10"));
}

}  // namespace
