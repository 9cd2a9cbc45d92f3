// Races repeat, to the last bit: at every frame rate, and on processors without the newer instructions.
#include "tests/support/OwnProcess.h"
#include "tests/support/RaceScene.h"

#include "game/race/rivals/SimpleBehaviourTreeAIController.h"
#include "game/race/rivals/SmartBotBehaviorProfile.h"
#include "game/race/rivals/SmartBotController.h"
#include "game/race/rivals/SmartBotSensors.h"
#include "game/race/track/ObstacleController.h"

#include <gmock/gmock.h>
#include <bit>

using namespace engine;

namespace flumeway {

// In view of the camera at all times, and fed by the race's clock.
class TraceSensors : public SmartBotSensors {
    COMPONENT_TYPE(TraceSensors, SmartBotSensors)

public:
    // Race time, not frame time, decides when the sensors are due, so their updates fall on the
    // same steps at every frame rate.
    bool DotsIsDue() const override { return RaceDeterminism::Time() > last + 0.33f; }
    bool DotsIsOnScreen() const override { return true; }
    void DotsUpdated() override {
        SmartBotSensors::DotsUpdated();
        last = RaceDeterminism::Time();
    }

private:
    float last = 0;
};
FIELDS(TraceSensors)

class TraceMind : public SimpleBehaviourTreeAIController {
    COMPONENT_TYPE(TraceMind, SimpleBehaviourTreeAIController)

public:
    bool DotsUseHighDetail() const override { return true; }
};
FIELDS(TraceMind)

namespace {

void MakeSmart(TestBot& bot) {
    SmartBotController& controller = bot.Owner().AddComponent<SmartBotController>();
    TraceMind& mind = bot.Owner().AddComponent<TraceMind>();
    mind.DotsLoopActive = mind.DotsIsEnabled = true;
    TraceSensors& sensors = bot.Owner().AddComponent<TraceSensors>();
    // One profile serves the bots of every race traced in this process.
    static Ref<SmartBotBehaviorProfile> profile;
    if (!profile) profile = new SmartBotBehaviorProfile();
    controller.BehaviorProfile = profile;
    controller._simpleAIController = &mind;
    controller.Speed = 90;
    controller.Sensors = &sensors;
    bot.botController = &controller;
    using Category = SmartBotSensorCategory;
    for (const Category category : {Category::Obstacle, Category::Player, Category::Jump, Category::Land}) {
        SceneObject& probe = SceneObject::Create("Probe", bot.charControlGo.Get());
        probe.SetLocalPosition({0, -1.2f, 1});
        // Looking for players is done with a sphere on the racers' box layer; the other three
        // categories use lines on layer 0.
        const SmartBotSensorType type =
            category == Category::Player ? SmartBotSensorType::Sphere : SmartBotSensorType::Line;
        const uint32_t layers = category == Category::Player ? 1u << RacerBoxLayer : 1u;
        sensors.SensorSets.push_back(
            {.Category = category, .Sensors = {{.Size = 6, .Transform = &probe, .Type = type, .layerMask = {layers}}}});
    }
}

// Where everybody was after each of the first 1,500 steps, as one number.
uint64_t Trace(float frameSeconds) {
    Loop::Restart();
    Time::UseManualClock(0);
    Log::SetLevel(LogLevel::Error);
    DotsRaceSimulation::PrepareForRace();
    RaceScene race;
    for (int i = 0; i < 12; ++i) race.AddTube();
    for (int i = 0; i < 60; ++i) {
        // A rock every 6 units, the last at 354, in turn at -1, 0 and 1 to the side; obstaclePos
        // comes from the same i % 3.
        BoxCollider& rock = race.AddTrigger("Rock", race.PlaceAt(float(i) * 6, float(i % 3) - 1), "obstacle");
        rock.Owner().AddComponent<ObstacleController>().obstaclePos = ObstacleController::ObstaclePos(i % 3);
    }
    for (int i = 0; i < 8; ++i) {
        TestBot& bot = race.AddRider<TestBot>(18 + float(i), size_t(i), 0.1, [](TestBot& bot) { MakeSmart(bot); });
        // Bots 6 and 7 start in flight, so that flying is part of the trace too.
        if (i >= 6) RaceScene::Launch(bot, {float(i), 12, 25});
    }
    TestPlayer& player = race.AddRider<TestPlayer>(24);

    uint64_t trace = 14695981039346656037u;
    int steps = 0;
    float turns = 0;
    // Runs once a step, not once a frame, so steering and record do not depend on the frame rate.
    // It holds references to the locals here and must not be called after the return.
    RaceDeterminism::StepStarted().Add([&] {
        player.SetCurrentRotation(60 * Sin(RaceDeterminism::Time()));  // the same inputs for every step
        // A frame of 1/20 s holds 2.5 steps on average, so the last one can run past 1500; what
        // comes then must stay out of the trace.
        if (++steps > 1500) return;
        for (const Ref<CharController>& rider : race.riders) {
            if (rider->charType() == CharController::CharType::Bot) turns += Abs(rider->currRot());
            const Vector3 place = rider->charRigidContainer->Position();
            // Takes the bits of each float, so that a difference in the last one shows.
            // Multiplying after each value makes the order count as well.
            for (const float value : {place.x, place.y, place.z, rider->currRot()})
                trace = (trace ^ std::bit_cast<uint32_t>(value)) * 1099511628211u;
        }
    });
    while (steps < 1500) Loop::RunFrame(frameSeconds);
    EXPECT_GT(turns, 10000) << "the bots steer";
    Loop::Restart();
    return trace;
}

TEST(TraceTest, IsTheSameAtEveryFrameRate) {
    const uint64_t trace = Trace(1.0f / 60);
    EXPECT_EQ(Trace(1.0f / 20), trace);
    EXPECT_EQ(Trace(1.0f / 144), trace);
}

// Prints its trace for the test below, which runs it in a process of its own.
TEST(TraceTest, DISABLED_Print) { std::printf("trace %llx\n", static_cast<unsigned long long>(Trace(1.0f / 60))); }

TEST(TraceTest, IsTheSameOnLesserProcessors) {
    const auto run = [](std::string_view settings) {
        return LinesOfOwnTest("TraceTest.DISABLED_Print", "trace ", settings);
    };
    const std::vector<std::string> trace = run("");
    // Without this, two runs that print nothing would compare as equal below.
    EXPECT_EQ(trace.size(), 1u);
    // glibc reads this variable when a process starts, which is why the trace is made in a process
    // of its own. It changes which variants of glibc's functions are chosen, not the race's own
    // code.
    EXPECT_EQ(run("GLIBC_TUNABLES=glibc.cpu.hwcaps=-AVX2,-AVX,-FMA,-FMA4,-AVX512F,-AVX2_Usable,-FMA_Usable"), trace);
}

}  // namespace
}  // namespace flumeway
