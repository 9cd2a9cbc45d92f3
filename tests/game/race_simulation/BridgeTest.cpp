// The race world and the scene together, through whole frames.
#include "tests/support/RaceScene.h"

#include "engine/core/Random.h"
#include "game/race/bridge/DotsContactSync.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/flow/phases/GameManager.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;
using testing::ElementsAre;

namespace {

// Drives a scene of slides, riders and triggers together with the race simulation, and checks from
// the outside what riders do and hear. SetUp restarts the loop, puts the clock under manual
// control and prepares the simulation before the scene exists, then lays four tubes. A test adds
// riders and triggers, advances with Steps and reads positions, while Listen gathers a body's
// messages in told, in the order they come. Percent reads the simulation's own pose rather than
// the scene's.
struct BridgeTest : testing::Test {
    std::optional<RaceScene> race;
    std::vector<std::string> told;

    void SetUp() override {
        Loop::Restart();
        Time::UseManualClock(0);
        DotsRaceSimulation::PrepareForRace();
        race.emplace();
        for (int i = 0; i < 4; ++i) race->AddTube();
    }
    void TearDown() override { Loop::Restart(); }
    void Listen(CharController& rider) {
        static_cast<TellingBody&>(*rider.charRigidController).tell = [this](std::string what) {
            told.push_back(std::move(what));
        };
    }
    static double Percent(CharController& rider) {
        SlideRiderPose pose;
        return DotsRaceSimulation::TryGetRiderPose(rider.pathFollower, pose) ? pose.Percent : -1;
    }
};

TEST_F(BridgeTest, RidersFollowTheSlides) {
    TestBot& bot = race->AddRider<TestBot>(25);
    TestPlayer& player = race->AddRider<TestPlayer>(15, 0, 0.5);
    EXPECT_LT(Distance(player.pathFollower->Owner().Position(),
                       race->tubes[0]->splineComputer->Curve().Evaluate(0.5).position),
              1e-4f)
        << "placed within the call";
    Listen(bot);
    Steps(1);  // builds the slides' surfaces
    float passed = 0;
    for (int step = 1; step <= 200; ++step) {
        const Vector3 before = bot.pathFollower->Owner().Position();
        bot.SetCurrentRotation(30 * Sin(float(step) / 20));
        Steps(1);
        passed += Distance(before, bot.pathFollower->Owner().Position());
        ASSERT_NEAR((bot.charRigidContainer->Position() - bot.charControlGo->Position()).Length(), 2, 0.12f) << step;
    }
    // 25 units a second for 200 steps of 0.02 s make 100; the sum is of straight hops between
    // steps, which fall a little short on bends.
    EXPECT_NEAR(passed, 100, 1);
    EXPECT_THAT(told, ElementsAre("on Tube0", "+Body", "-Body", "on Tube1", "off Tube0", "on Tube2", "off Tube1",
                                  "on Tube3", "off Tube2"))
        << "and overtakes the player";
    EXPECT_NEAR(Percent(player), 0.5, 0.03) << "60 units on, two tubes further";
}

TEST_F(BridgeTest, RestsInTheMenuFiftyStepsAfterEachChange) {
    SceneObject::Create("Game").AddComponent<GameManager>().SetEnabled(false);
    TestPlayer& player = race->AddRider<TestPlayer>(1);
    // Counts the steps that change the percent at all, however little; a world at rest must leave
    // the very same number.
    const auto stepsMoved = [&](int steps) {
        int moved = 0;
        for (int i = 0; i < steps; ++i) {
            const double before = Percent(player);
            Steps(1);
            moved += Percent(player) != before;
        }
        return moved;
    };
    // Adding the player was the first change: 50 of the 80 steps move it and the other 30 do not.
    // At 1 unit a second it covers 1 unit, so it is far from the end of the slides and not stopped
    // by it.
    EXPECT_EQ(stepsMoved(80), 50);
    const float time = RaceDeterminism::Time();
    EXPECT_EQ(stepsMoved(10), 0);
    EXPECT_NEAR(RaceDeterminism::Time() - time, 0.2f, 1e-4f) << "the clock goes on";
    // The trigger lies far from the rider, so its mere arrival, not a touch, starts another 50
    // steps.
    race->AddTrigger("Coin", {0, 50, 0});
    EXPECT_EQ(stepsMoved(80), 50);
    GameManager::SetGameStarted(true);
    EXPECT_EQ(stepsMoved(80), 80);
}

TEST_F(BridgeTest, TellsWhatIsTouchedInOrder) {
    TestBot& bot = race->AddRider<TestBot>(25);
    race->AddTrigger("Coin", race->PlaceAt(10));
    race->AddTrigger("Untagged", race->PlaceAt(12), "Untagged");
    BoxCollider& off = race->AddTrigger("Off", race->PlaceAt(14));
    off.SetEnabled(false);
    BoxCollider& moved = race->AddTrigger("Moved", {500, 0, 0}, "gem");
    Listen(bot);
    Steps(10);
    // After 10 steps the bot is 5 units along, so the trigger is still ahead at 20 when it jumps
    // there from afar; 40 more steps bring the bot to 25.
    moved.Owner().SetPosition(race->PlaceAt(20));
    Steps(40);
    EXPECT_THAT(told, ElementsAre("on Tube0", "+Coin", "-Coin", "+Moved", "-Moved"));

    told.clear();
    off.SetEnabled(true);
    // Off lies 11 units behind the bot by now, so it is the stretching along the way that brings
    // it within reach.
    off.Owner().SetLocalScale({8, 8, 40});
    Steps(1);
    EXPECT_THAT(told, ElementsAre("+Off")) << "it is on, and has grown";
    off.SetEnabled(false);
    Steps(1);

    // What comes in the middle of a race is there in the same step.
    told.clear();
    race->AddTrigger("Sudden", bot.charRigidContainer->Position());
    Steps(1);
    EXPECT_THAT(told, ElementsAre("+Sudden"));

    told.clear();
    RaceScene::Launch(bot, {0, 20, 0});
    const Vector3 start = bot.charRigidContainer->Position();
    Steps(20);
    // The sphere starts to sense with the launch, which gives a second entry beside the box's; the
    // two sensors then leave separately, with the slide lost in between.
    EXPECT_THAT(told, ElementsAre("+Sudden", "-Sudden", "off Tube0", "-Sudden")) << "its sphere senses too";
    // 20 steps make 0.4 s, so the height is 8 - 0.785 = 7.215. Stepping takes gravity into the
    // velocity before it moves the body, which drops it by 0.824 instead, still within the margin.
    const float time = 0.4f, height = bot.charRigidContainer->Position().y - start.y;
    EXPECT_NEAR(height, 20 * time - 9.81f * time * time / 2, 0.05f) << "flies with the engine's gravity";
}

TEST_F(BridgeTest, ReportsTriggersThatNobodyCanTouch) {
    TestBot& bot = race->AddRider<TestBot>(25);
    LogCapture log;
    BoxCollider& dead = race->AddTrigger("Lost", {}, "coin", &bot.Owner());
    race->AddTrigger("LostToo", {}, "coin", &bot.Owner());
    BoxCollider& stranger = race->AddTrigger("Stranger", {}, "Untagged");
    BoxCollider& coin = race->AddTrigger("Coin", {});
    Steps(1);
    EXPECT_EQ(log.Count("cannot be touched"), 1);
    const DotsContactSync& contacts = DotsRaceSimulation::Contacts();
    EXPECT_EQ(contacts.DescribeContact(&dead), "root ignored");
    EXPECT_EQ(contacts.DescribeContact(&stranger), "rejected");
    EXPECT_EQ(contacts.DescribeContact(&coin), "proxy on");
    coin.SetEnabled(false);
    Steps(1);
    EXPECT_EQ(contacts.DescribeContact(&coin), "proxy off");
}

TEST_F(BridgeTest, AnswersGameplayQueries) {
    // Speed 0 keeps the bot on the second tube, away from the boxes at 10, so it cannot get into
    // their casts.
    TestBot& bot = race->AddRider<TestBot>(0, 1, 0.5);
    BoxCollider& coin = race->AddTrigger("Coin", race->PlaceAt(10));
    BoxCollider& rock = race->AddTrigger("Rock", race->PlaceAt(10), "obstacle");
    rock.SetTrigger(false);
    // Rock sits inside Coin with the same centre, so a ray from above meets Coin first unless
    // triggers are left out.
    rock.SetSize({0.5f, 0.5f, 0.5f});
    const Vector3 above = race->PlaceAt(10) + Vector3{0, 1.4f, 0}, down = Vector3::Down();
    RaceHit hit;
    EXPECT_FALSE(RacePhysics::Raycast(above, down, hit, 10, LayerMask::All())) << "nothing is built yet";
    Steps(2);

    struct Case {
        const char* what;
        LayerMask layers;
        TriggerRule triggers;
        const char* hit;
    };
    for (const Case& c : {Case{"triggers too", LayerMask::All(), TriggerRule::Collide, "Coin"},
                          Case{"triggers as usual", LayerMask::All(), TriggerRule::UseGlobal, "Coin"},
                          Case{"no triggers", LayerMask::All(), TriggerRule::Ignore, "Rock"},
                          Case{"slides alone", {1u << TubeLayer}, TriggerRule::Collide, "Slide"}}) {
        EXPECT_TRUE(RacePhysics::Raycast(above, down * 3, hit, Infinity, c.layers, c.triggers)) << c.what;
        EXPECT_EQ(hit.collider->Owner().Name(), c.hit) << c.what;
        EXPECT_NEAR(Distance(above, hit.point), hit.distance, 1e-4f) << c.what;
        EXPECT_GT(hit.normal.y, 0.8f) << c.what;
    }
    EXPECT_TRUE(RacePhysics::Raycast(race->PlaceAt(10), down, hit, 10, LayerMask::All(), TriggerRule::Collide));
    EXPECT_EQ(hit.collider->Owner().Name(), "Slide") << "rays leave the boxes that they start in";
    EXPECT_FALSE(RacePhysics::Raycast(above, {}, hit, 10, LayerMask::All()));
    EXPECT_FALSE(RacePhysics::Raycast(above, down, hit, 0, LayerMask::All()));
    EXPECT_TRUE(RacePhysics::SphereCast(race->PlaceAt(10), 0.1f, down, hit, 1, {1u}, TriggerRule::Collide))
        << "starts inside";
    EXPECT_TRUE(hit.distance == 0 && hit.point == Vector3{} && hit.normal == Vector3::Up());
    // Either box may be the one found, since they share their centre.
    EXPECT_LT(Distance(hit.boundsCenter(), race->PlaceAt(10)), 1e-3f);

    const RaceQuery toBot =
        RacePhysics::Query(RaceQueryShape::Ray, bot.charRigidContainer->Position() + Vector3{0, 3, 0}, 0, down, 2.5f,
                           {1u << RacerBoxLayer}, TriggerRule::Collide, {});
    EXPECT_TRUE(RacePhysics::CastOne(toBot, hit));
    RaceQuery ignoring = toBot;
    ignoring.IgnoreRacer = RacePhysics::RacerOf(&bot);
    EXPECT_FALSE(RacePhysics::CastOne(ignoring, hit)) << "its own box";

    std::vector<Ref<Collider>> found;
    RacePhysics::OverlapSphere(race->PlaceAt(10), 3, LayerMask::All(), TriggerRule::Collide, found);
    EXPECT_EQ(found.size(), 4u) << "both boxes, the slide and its shell";
    // The list still holds the four from before; exactly one afterwards shows that it is replaced
    // and that coin does not find itself. The mask of layer 0 leaves the slide out.
    RacePhysics::OverlapCollider(coin, {1u}, TriggerRule::Collide, found);
    EXPECT_THAT(found, ElementsAre(Ref<Collider>(&rock)));
}

// Whatever ends, at whatever moment of a step: the others ride on as if nothing had been.
TEST_F(BridgeTest, AnythingMayEndAtAnyMoment) {
    std::vector<std::vector<Vector3>> ways;
    // Five endings times five moments: run % 5 picks what ends and run / 5 when. Run 12, for
    // example, destroys the second bot's body from within that body's own message. Run 0 ends
    // nothing and gives the way that the others must match.
    for (int run = 0; run < 25; ++run) {
        SetUp();
        // The witness goes from 3 to 19 units in 40 steps, so it stays on the first tube, while
        // the other riders, the coins and the tube that ends are on the second.
        TestBot& witness = race->AddRider<TestBot>(20, 0, 0.1);
        TestBot& first = race->AddRider<TestBot>(18, 1, 0.5);
        TestBot& second = race->AddRider<TestBot>(22, 1, 0.4);
        std::vector<Ref<Collider>> coins;
        for (int i = 0; i < 30; ++i) coins.push_back(&race->AddTrigger("Coin", race->PlaceAt(30 + float(i))));
        // These are called again at later steps, so the ones that destroy look first whether their
        // object is still there. The riders are held by Ref copies, because a plain reference
        // would outlive the object.
        const std::function<void()> ends[] = {
            [] {},
            [&, rider = Ref<CharController>(&first)] {
                if (rider) Destroy(&rider->Owner());
            },
            [&, rider = Ref<CharController>(&second)] {
                if (rider) Destroy(rider->charRigidController);
            },
            [&] {
                if (race->tubes[1]) Destroy(&race->tubes[1]->Owner());
            },
            [&] {
                for (const Ref<Collider>& coin : coins)
                    if (coin) Destroy(&coin->Owner());
            },
        };
        const auto end = [&, run] {
            if (RaceDeterminism::Time() > 0.2f) ends[run % 5]();
        };
        switch (run / 5) {
            case 0: RaceDeterminism::StepStarted().Add(end); break;
            case 1: first.afterPose = end; break;
            case 2: static_cast<TellingBody&>(*second.charRigidController).tell = [end](std::string) { end(); }; break;
            case 3: Loop::Triggers().Add(end); break;
            case 4: Loop::Sync().Add(end); break;
        }
        LogCapture log;
        std::vector<Vector3> way;
        for (int step = 0; step < 40; ++step) {
            Steps(1);
            way.push_back(witness.charRigidContainer->Position());
        }
        EXPECT_EQ(log.Count("xception"), 0) << run << ": " << (log.Lines().empty() ? "" : log.Lines().back().text);
        ways.push_back(way);
        EXPECT_EQ(way, ways[0]) << run;
        race.reset();
    }
}

}  // namespace
