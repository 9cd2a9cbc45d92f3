// The race world alone, without a scene: riding, flying and touching.
#include "tests/support/Slides.h"

#include "engine/core/Random.h"
#include "game/race/simulation/ContactWorld.h"
#include "game/race/simulation/SlideMath.h"

#include <gmock/gmock.h>
#include <map>
#include <numeric>

using namespace engine;
using namespace flumeway;

namespace {

// Runs the race world directly, with slides built from splines and no scene around them. The
// riding tests go through twice, forward and backward: Ride adds the one racer, and its rider is
// then steered by hand while StepFixed fills the pose. The flight tests work on a racer's flyer
// instead: they fill it in, call StepFlight and read back velocity, wall state and contact events.
// Where bodies are to meet slides or triggers, ScheduleFlightBuild comes after these are made and
// before the first step.
struct RidingTest : testing::TestWithParam<bool> {
    RaceWorld world;
    SplineCurve spline = Bend();
    Handle<SlideTube> tube = AddTube(world, spline, GetParam());

    // A backward rider starts at the far end with its control turned by 180 degrees. The reference
    // leads into the world's own racer, so a test can change the rider between steps and read what
    // the step made of it.
    SlideRider& Ride(float speed) {
        const Handle<Racer> racer = world.racers.Add({});
        SlideRider& rider = world.racers.Find(racer)->Rider;
        rider = {.Tube = tube,
                 .Percent = GetParam() ? 1.0 : 0.0,
                 .Speed = speed,
                 .Moving = true,
                 .ControlYaw = GetParam() ? 180.0f : 0.0f,
                 .RollRate = 5,
                 .YawSmoothRate = 18,
                 .NormalReactionRate = 15};
        world.ScheduleFlightBuild();
        return rider;
    }
    const SlideRiderPose& Pose() { return world.racers.Find({0, 1})->Pose; }
};
INSTANTIATE_TEST_SUITE_P(BothWays, RidingTest, testing::Bool(),
                         [](auto& info) { return info.param ? "Backward" : "Forward"; });

TEST_P(RidingTest, GoesAsFarAsItIsFast) {
    SlideRider& rider = Ride(20);
    float passed = 0;
    Vector3 last = GetParam() ? spline.Evaluate(1).position : spline.Evaluate(0).position;
    // 140 steps of 0.4 units make 56, which stops short of the end of the bend, so the pace can be
    // checked throughout.
    for (int step = 1; step <= 140; ++step) {
        world.StepFixed();
        passed += Distance(last, Pose().FollowerPosition);
        last = Pose().FollowerPosition;
        const float along = spline.DistanceAt(rider.Percent);
        ASSERT_NEAR(GetParam() ? spline.Length() - along : along, 20 * 0.02f * float(step), 0.02f) << step;
    }
    EXPECT_NEAR(passed, 20 * 0.02f * 140, 20 * 0.02f * 140 / 1000);
    const Vector3 course = Pose().FollowerRotation * Vector3::Forward();
    EXPECT_GT(course.z * (GetParam() ? -1 : 1), 0.5f) << "faces the way it goes";

    // With these steps the rider would have gone 96 units, more than the bend has; the percent
    // must stop at exactly 0 or 1 and not run past.
    for (int step = 0; step < 100; ++step) world.StepFixed();
    EXPECT_EQ(rider.Percent, GetParam() ? 0.0 : 1.0) << "and stops at the end";
}

TEST_P(RidingTest, StandsOnTheSweptSurfaceAndLeansWithIt) {
    SlideRider& rider = Ride(10);
    const SlideSection section = HalfPipeSection(6);
    for (int step = 0; step < 250; ++step) {
        rider.TargetRoll = 40 * Sin(float(step) / 30);
        world.StepFixed();
        ASSERT_TRUE(Pose().SurfaceHit) << step;
        SlideSurfaceHit exact;
        const Vector3 down = Pose().ControlRotation * Vector3::Down();
        // Casts against the mathematical section at the rider's place, and so gives a measure for
        // the hit that the world found by its own means.
        ASSERT_TRUE(SlideMath::RaycastSurface(section, spline.Evaluate(rider.Percent), Pose().ControlPosition, down, 10,
                                              exact));
        ASSERT_LT(Distance(exact.Point, Pose().VisualPosition), 0.01f) << step;
        ASSERT_LT(Angle(Pose().VisualRotation * Vector3::Up(), exact.Normal), 30) << step;
    }
}

TEST_P(RidingTest, SettlesWhereItWaits) {
    SlideRider& rider = Ride(10);
    rider.Moving = false;
    rider.TargetRoll = -35;
    const double percent = rider.Percent;
    for (int step = 0; step < 400; ++step) world.StepFixed();
    EXPECT_EQ(rider.Percent, percent);
    EXPECT_NEAR(DeltaAngle(rider.ControlRoll, -35), 0, 1e-3f);
    // A copy, since rider itself changes with the next step. The comparison is exact: smoothing
    // that keeps creeping towards its target would fail it.
    const SlideRider settled = rider;
    world.StepFixed();
    EXPECT_EQ(rider.ControlRoll, settled.ControlRoll);
    EXPECT_EQ(rider.VisualRoll, settled.VisualRoll) << "it does not tremble";
}

constexpr float PipeRadius = 6, BodyRadius = 1.5f;

// A straight closed pipe, 200 units long, of which only the outer wall exists.
Handle<SlideTube> AddPipe(RaceWorld& world, Quaternion rotation = {}) {
    const SplinePoint points[] = {{.position = rotation * Vector3{0, 0, -100}, .normal = rotation * Vector3::Up()},
                                  {.position = rotation * Vector3{0, 0, 100}, .normal = rotation * Vector3::Up()}};
    SplineCurve spline;
    spline.Build(points, SplineType::Hermite, 40, {});
    // The tube's third argument is the width across, hence twice the radius.
    const SlideSurfaceSource wall{.Kind = SlideSurfaceKind::OuterWall,
                                  .Shape = RideShape(spline, SlideSection::Tube(32, 360, PipeRadius * 2, 0))};
    return SlideWorld::CreateTube(world, {.Spline = spline}, {&wall, 1});
}

SlideFlyer Body(Vector3 position, Vector3 velocity) {
    return {.Active = true,
            .Simulated = true,
            .Position = position,
            .Velocity = velocity,
            .WallColliderEnabled = true,
            .SphereRadius = BodyRadius};
}

TEST(FlightTest, BodiesSlideAlongWallsAndNeverPassThem) {
    Random::Seed(5);
    RaceWorld world;
    AddPipe(world);
    world.ScheduleFlightBuild();
    const float room = PipeRadius - BodyRadius;  // of the body's middle
    for (int run = 0; run < 300; ++run) {
        const Handle<Racer> handle = world.racers.Add({});
        SlideFlyer& flyer = world.racers.Find(handle)->Flyer;
        const Vector2 start = Random::InsideUnitCircle() * (room - 0.1f);
        // 100 units a second are 2 units a step, more than the body's radius, so looking at the
        // end position alone could find the body's middle beyond the wall already.
        flyer = Body({start.x, start.y, 0}, Random::OnUnitSphere() * 100);
        flyer.UseGravity = true;
        flyer.Gravity = {0, -20, 0};
        // The pipe ends at z = 100 either way, and 60 steps of 2 units could carry a body out of
        // it, so a run stops at 90.
        for (int step = 0; step < 60 && Abs(flyer.Position.z) < 90; ++step) {
            world.StepFlight();
            ASSERT_LT(flyer.Position.XY().Length(), room + 0.01f) << "run " << run << ", step " << step;
        }
        world.racers.Remove(handle);
    }
}

TEST(FlightTest, OneWallHitWhilePressedOn) {
    RaceWorld world;
    AddPipe(world);
    world.ScheduleFlightBuild();
    SlideFlyer& flyer = world.racers.Find(world.racers.Add({}))->Flyer;
    flyer = Body({0, 0, -50}, {0, 0, 20});
    flyer.UseGravity = true;
    flyer.Gravity = {0, -10, 0};
    std::vector<int> hits;
    for (int step = 0; step < 150; ++step) {
        world.StepFlight();
        // WallHit marks the step of landing alone. Gravity presses the body on for the rest of the
        // 150 steps, and that must not count as another hit.
        if (flyer.WallHit) hits.push_back(step);
    }
    EXPECT_THAT(hits, testing::SizeIs(1));
    EXPECT_NEAR(Dot(flyer.WallNormal, Vector3::Up()), 1, 0.01f);
    EXPECT_NEAR(flyer.Velocity.z, 20, 0.01f) << "the wall takes nothing from the way along it";

    // Puts the body slightly into the wall and sends it off at once, to see that the wall neither
    // drops the touch nor brakes a body that is leaving.
    flyer.Position.y -= 0.01f;
    flyer.Velocity = {0, 30, 0};
    flyer.UseGravity = false;
    world.StepFlight();
    EXPECT_TRUE(flyer.TouchingWall) << "leaving it still counts as touching";
    EXPECT_EQ(flyer.Velocity, (Vector3{0, 30, 0})) << "but nothing holds it";
}

TEST(FlightTest, ForcesFollowMassDampingAndGravity) {
    struct Case {
        const char* what;
        SlideFlyer flyer;
        Vector3 velocity;
    };
    // In one step of 0.02 s the force adds 50 * 0.02 = 1 along z and the acceleration 1 along x,
    // while impulse and velocity change go in whole: {1 + 1, 2, 1 + 3}. Gravity is set but waits
    // for UseGravity.
    SlideFlyer pushed{.Active = true,
                      .Simulated = true,
                      .Velocity = {1, 0, 0},
                      .Force = {0, 0, 50},
                      .Acceleration = {50, 0, 0},
                      .Impulse = {0, 2, 0},
                      .VelocityChange = {0, 0, 3},
                      .Gravity = {0, -50, 0}};
    SlideFlyer heavy = pushed, massless = pushed, stopped = pushed, falling = pushed;
    // Mass divides force and impulse, not acceleration or velocity change: z gets 0.5 + 3, y gets
    // 1.
    heavy.Mass = 2;
    massless.Mass = 0;
    // 60 * 0.02 is 1.2, more than the whole velocity; the damping must stop at zero rather than
    // turn the body round.
    stopped.LinearDamping = 60;
    falling.UseGravity = true;
    for (const Case& c : {Case{"plain", pushed, {2, 2, 4}}, Case{"twice the mass", heavy, {2, 1, 3.5f}},
                          Case{"too heavy for forces", massless, {2, 0, 3}},
                          Case{"damped to a stop", stopped, {0, 0, 0}}, Case{"gravity", falling, {2, 1, 4}}}) {
        RaceWorld world;
        SlideFlyer& flyer = world.racers.Find(world.racers.Add({.Flyer = c.flyer}))->Flyer;
        world.StepFlight();
        EXPECT_TRUE(NearlyEqual(flyer.Velocity, c.velocity)) << c.what;
        EXPECT_TRUE(NearlyEqual(flyer.Position, c.velocity * 0.02f)) << c.what;
    }
}

// A racer flies over two slides and through a cloud of triggers; the world is filled in another order each time.
TEST(FlightTest, TouchesComeInTheSameOrderForAnyOrderOfBodies) {
    std::vector<std::vector<std::string>> stories;
    for (int order = 0; order < 6; ++order) {
        Random::Seed(order);
        RaceWorld world;
        std::vector<int> numbers(42);
        std::iota(numbers.begin(), numbers.end(), 0);
        // Order 0 stays unshuffled and is the story that the others are compared with.
        for (int i = 0; i < 42 && order > 0; ++i) std::swap(numbers[size_t(i)], numbers[size_t(Random::Range(i, 42))]);
        // Handles can depend on the order of creation, so stories are told in these numbers
        // instead.
        std::map<Handle<ContactProxy>, int> proxies;
        std::map<Handle<SlideTube>, int> tubes;
        for (const int number : numbers) {
            if (number >= 40) {
                const SplineCurve spline = number == 40 ? Bend({}, 60, 0) : Bend({0, -6, 60}, 60, 0);
                tubes[AddTube(world, spline)] = number;
                continue;
            }
            const float along = float(number / 2) * 5;
            // Two bodies share each distance along. Number 7, for example, gets along 15 and the
            // place {1.5, -2.5, 15}.
            const Vector3 place{float(number % 4) - 1.5f, -1 - along / 10, along};
            proxies[ContactWorld::CreateProxy(
                world, {.Layer = number % 2 ? 3 : 4, .IsTrigger = number % 3 > 0, .Enabled = number != 7},
                Shape::Sphere({}, 1), {place, {}})] = number;
        }
        world.ScheduleFlightBuild();
        SlideFlyer& flyer = world.racers.Find(world.racers.Add({}))->Flyer;
        // Sinks 4 for 40 forward, the slope of the slides, and 160 steps carry it 128 units, past
        // the end of both.
        flyer = Body({0, 0, -4}, {0, -4, 40});
        flyer.TubeSensor = Shape::Box({}, {1, 4.4f, 3});
        flyer.BoxLayerMask = 1 << 3 | 1 << 4;
        flyer.SphereLayerMask = 1 << 4;
        std::vector<std::string> story;
        for (int step = 0; step < 160; ++step) {
            world.StepFlight();
            for (const SlideTubeContactEvent& event : flyer.TubeEvents)
                story.push_back((event.Entered ? "on " : "off ") + std::to_string(tubes[event.Tube]));
            for (const RacerContactEvent& event : flyer.ContactEvents)
                story.push_back((event.Kind == ContactEventKind::Enter ? "+" : "-") +
                                std::to_string(proxies[event.Contact.Proxy]) +
                                (event.Contact.Sensor == RacerSensor::Box ? "b" : "s"));
        }
        stories.push_back(story);
    }
    // Keeps the comparison at the end from passing on stories in which hardly anything happened.
    EXPECT_GT(stories[0].size(), 60u);
    EXPECT_THAT(stories[0], testing::Contains("on 41"));
    EXPECT_THAT(stories[0], testing::Not(testing::Contains("+7b"))) << "it is disabled";
    EXPECT_THAT(stories[0], testing::Not(testing::Contains("+3s")))
        << "the sphere meets triggers of its own layers alone";
    for (const auto& story : stories) EXPECT_EQ(story, stories[0]);
}

TEST(FlightTest, ForgetsWithoutAWordWhatIsGone) {
    RaceWorld world;
    const Handle<ContactProxy> stays = ContactWorld::CreateProxy(world, {.Enabled = true}, Shape::Sphere({}, 1), {});
    const Handle<ContactProxy> goes = ContactWorld::CreateProxy(world, {.Enabled = true}, Shape::Sphere({}, 1), {});
    world.ScheduleFlightBuild();
    SlideFlyer& flyer = world.racers.Find(world.racers.Add({}))->Flyer;
    flyer.Active = true;
    flyer.TubeSensor = Shape::Box({}, {1, 1, 1});
    flyer.BoxLayerMask = 1;
    world.StepFlight();
    EXPECT_EQ(flyer.ContactEvents.size(), 2u);
    // A destroyed proxy leaves the contacts without an exit event; the one that stays gives one
    // when the flyer moves away below.
    ContactWorld::DestroyProxy(world, goes);
    world.StepFlight();
    EXPECT_TRUE(flyer.ContactEvents.empty());
    EXPECT_THAT(flyer.Contacts, testing::ElementsAre(RacerContact{stays, RacerSensor::Box}));
    flyer.Position = {5, 0, 0};
    world.StepFlight();
    EXPECT_THAT(flyer.ContactEvents,
                testing::ElementsAre(RacerContactEvent{{stays, RacerSensor::Box}, ContactEventKind::Exit}));

    flyer.Position = {};
    world.StepFlight();
    // Switching off clears contacts in silence, so one entry follows when the flyer is on again,
    // though it has not moved.
    flyer.Active = false;
    world.StepFlight();
    EXPECT_TRUE(flyer.ContactEvents.empty() && flyer.Contacts.empty());
    flyer.Active = true;
    world.StepFlight();
    EXPECT_EQ(flyer.ContactEvents.size(), 1u) << "and meets them again";
}

}  // namespace
