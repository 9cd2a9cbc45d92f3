// Flights that are foretold: the rules of the simulated rider, and that real riders keep to them.
#include "game/race/riders/CharRigidController.h"
#include "game/race/skyroutes/FlightArcParamsFactory.h"
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/planning/SkyRouteFlight.h"
#include "tests/support/Ride.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;
using testing::FloatNear;

namespace {

// Lets a real rider jump, waits until it flies at its steady speed, then starts a simulated arc
// from the same state and compares the two positions frame by frame.
TEST(FlightArcTest, ARiderWhoTouchesNothingIsWhereTheArcSays) {
    const Ride ride(5, FlightArcParams::DEFAULT_FIXED_DELTA_TIME);  // a step in each frame
    ride.Start();
    CharController& rider = Ride::Player();
    rider.ReviveCharacter(400, false);
    for (int i = 0; i < 30; ++i) ride.Frame();
    rider.ForceControlJump();

    const FlyingRouteRules rules;
    FlightArcSimulator arc(FlightArcParamsFactory::CreateFromRuntime(rules));
    CharacterBody& body = rider.charRigidController->Body();
    const Vector3 launch = rider.charRigidController->JumpStartVelocity;
    // The simulator turns the launch velocity into a flying speed, and the rider's own forward
    // speed scales it. Reaching this speed tells when the launch is over.
    const float flyingSpeed = arc.GetStartSpeed(launch) * rider.charRigidController->ForwardSpeed;
    const auto isInControl = [&] { return Abs(body.LinearVelocity().XZ().Length() - flyingSpeed) < 0.01f; };
    ride.Until(isInControl, 5);

    const Vector3 first = body.LinearVelocity();  // of the step that comes
    ride.Frame();
    // Reset expects a launch velocity, not the flying speed reached by now. So the heading comes
    // from the current flight and the length from the launch.
    const Vector2 heading = first.XZ().Normalized() * launch.XZ().Length();
    // The rider has already moved with the velocity in first, and the arc takes gravity off before
    // it moves. Its first step therefore matches the rider's next frame.
    arc.Reset(rider.GetCurrentPosition(), {heading.x, first.y, heading.y}, ESkyArcMode::NEUTRAL);
    int steps = 0;
    for (; !rider.IsOnTube() && rider.CharacterAlive() && steps < 200; ++steps) {
        ride.Frame();
        // A frame that ends on the tube is no longer free flight, so it is left out of the
        // comparison.
        if (rider.IsOnTube()) break;
        ASSERT_LT(Distance(arc.Step(), rider.GetCurrentPosition()), 0.001f) << "after " << steps << " steps";
    }
    // Without a minimum, a rider who lands at once would pass with nothing compared.
    EXPECT_GT(steps, 25);
}

// Holds parameters that a test may change between launches. Each launch starts a new simulator at
// the origin.
struct Flight {
    FlightArcParams params = FlightArcParams::CreateDefault(22);
    FlightArcSimulator Launch(Vector3 velocity, ESkyArcMode mode = ESkyArcMode::NEUTRAL) const {
        FlightArcSimulator simulator(params);
        simulator.Reset({}, velocity, mode);
        return simulator;
    }
};

void Step(FlightArcSimulator& simulator, int steps) {
    while (steps-- > 0) simulator.Step();
}

TEST(FlightArcTest, GravityGrowsAndFallsAreLimited) {
    Flight flight;
    FlightArcSimulator upright = flight.Launch({0, 5, 0});
    // Gravity takes 0.16 off the speed before the step of 0.02 s moves the rider: 0.02 * 4.84 =
    // 0.0968.
    EXPECT_THAT(upright.Step().y, FloatNear(0.02f * (5 - 0.16f), 1e-6f));
    EXPECT_EQ(upright.position.XZ(), Vector2()) << "who takes off upright stays above the place";

    flight.params.flyingGravityRamp = 0.5f;
    FlightArcSimulator heavy = flight.Launch({0, 0, 10});
    // After 99 steps the next one ends at 2 s, where a ramp of 0.5 gives 1 + 0.5 * 2 = 2 times the
    // first 0.16. The fall is then near 24, far from the limit of 80.
    Step(heavy, 99);
    const float before = heavy.velocity.y;
    heavy.Step();
    EXPECT_THAT(heavy.velocity.y - before, FloatNear(-0.32f, 1e-4f)) << "twice as heavy after 2 s";
    for (const float speed : {-200.0f, 200.0f}) {
        FlightArcSimulator quick = flight.Launch({0, speed, 0});
        quick.Step();
        EXPECT_EQ(quick.velocity.y, Sign(speed) * 80);
    }
}

TEST(FlightArcTest, TurnsToTheRightAndTowardsItsAim) {
    const Flight flight;
    FlightArcSimulator turning = flight.Launch({0, 0, 5});
    turning.SetYawRate(90);
    // 50 steps are one second, so 90 degrees per second turn straight ahead into right. The launch
    // speed of 5 has become a flying speed of 10.
    Step(turning, 50);
    EXPECT_THAT(turning.velocity.x, FloatNear(10, 1e-3f));
    EXPECT_THAT(turning.velocity.z, FloatNear(0, 1e-3f));

    for (const float side : {-60.0f, 60.0f}) {
        FlightArcSimulator aiming = flight.Launch({0, 0, 5});
        aiming.SetAimTarget({side, 0, 60}, 30, 0.5f);
        // 24 steps are 0.48 s, just short of the delay of 0.5 s.
        Step(aiming, 24);
        EXPECT_EQ(aiming.velocity.x, 0) << "steers later";
        Step(aiming, 11);
        // All 11 further steps steer, each by 30 * 0.02 = 0.6 degrees, which makes 6.6.
        EXPECT_THAT(Abs(SignedAngle(Vector3::Forward(), {aiming.velocity.x, 0, aiming.velocity.z}, Vector3::Up())),
                    FloatNear(6.6f, 0.1f))
            << "no quicker than it may";
        float nearest = Infinity;
        for (int i = 0; i < 700; ++i) {
            const Vector3 at = aiming.Step();
            nearest = Min(nearest, Distance(at.XZ(), {side, 60}));
        }
        // Only the ground distance counts, as the rider keeps falling. At a speed of 10 one step
        // covers 0.2 m.
        EXPECT_LT(nearest, 0.2f);
    }
}

TEST(FlightArcTest, DivesBounceAndWaitForTheirRelease) {
    Flight flight;
    flight.params.verticalDiveEnabled = true;
    FlightArcSimulator calm = flight.Launch({0, 7, 5}), diving = flight.Launch({0, 7, 5}, ESkyArcMode::DIVE);
    Step(calm, 49);
    Step(diving, 49);
    EXPECT_EQ(calm.position, diving.position) << "nobody dives in the first second";
    // Gravity at its first strength would take only about 14 off in these 89 steps, so a speed
    // below -50 must come from the dive.
    Step(diving, 40);
    const float diveSpeed = diving.velocity.y;
    EXPECT_LT(diveSpeed, -50);
    diving.ApplyPadBoost({0, 0, 1}, 2);
    const float bounce = diving.velocity.y;
    EXPECT_GT(bounce, 20 + 6.5f) << "a dive adds to the bounce";
    Step(diving, 45);
    EXPECT_THAT(diving.velocity.y, FloatNear(bounce, 1e-3f)) << "neither gravity nor dive for a second";
    Step(diving, 50);
    EXPECT_GT(diving.velocity.y, 0) << "the dive stays locked";
}

TEST(FlightArcTest, SpeedModifiersMultiplyAndTheOldestGoes) {
    SkyAirSpeedModifiers modifiers;
    // There is room for four, so the fifth pushes out the first. At time 0 that leaves 2 * 1 * 1 *
    // 0.5 = 1, and from time 1 on only 0.5.
    for (const float multiplier : {3.0f, 2.0f, 1.0f, 1.0f, 0.5f})
        modifiers.Add(multiplier, multiplier == 2 ? 1.0f : 5.0f);
    EXPECT_EQ(modifiers.GetMultiplier(0), 1) << "3 was dropped";
    EXPECT_EQ(modifiers.GetMultiplier(1), 0.5f) << "2 has expired";

    FlightArcSimulator boosted = Flight().Launch({0, 0, 5});
    boosted.ApplySpeedModifier(1.5f, 0.1f);
    Step(boosted, 1);
    EXPECT_EQ(boosted.velocity.z, 15);
    // Six steps make 0.12 s, past the 0.1 s of the modifier, so the speed is back from 15 to 10.
    Step(boosted, 5);
    EXPECT_EQ(boosted.velocity.z, 10);
}

}  // namespace
