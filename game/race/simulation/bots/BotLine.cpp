/*
 * Steers a bot across the slide by translating between three measures: the rider's roll in
 * degrees, metres aside from the middle, and the degrees a brain thinks in. In a step,
 * BrainRotation tells the brain where it is, MakeRoom adds up pushes from neighbours, and Ride
 * turns the brain's answer, those pushes and the throw of the bend into a new roll. Ride empties
 * the pushes and remembers the roll, by which the next BrainRotation notices that something else
 * has moved the rider.
 */
#include "game/race/simulation/bots/BotLine.h"

#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"

namespace flumeway {

using namespace engine;

namespace {

// The slide across, in metres: a flat bowl below its spline.
constexpr float HalfWidth = 4.7f, Depth = 1.3f;
constexpr float MaxAside = 3.7f;     // nobody rides on the rim
constexpr float BrainsLimit = 50;    // degrees: as far out as a brain steers
constexpr float ClosedDegrees = 22;  // around a closed slide, for a metre

// In the open bowl the angle grows fast near the middle and reaches 90 degrees at the rim. For
// 2.35 m, half of HalfWidth, the share is 0.5, the second argument 1.3 * 0.75 = 0.975, and the
// roll about 67 degrees.
float RollAt(float aside, bool isClosed) {
    if (isClosed) return aside * ClosedDegrees;
    const float share = aside / HalfWidth;
    return Atan2(aside, Depth * (1 - share * share)) * RadiansToDegrees;
}

// Inverse of RollAt. For the open bowl it solves slope * s * s + s - slope = 0 for the share s of
// HalfWidth: 67.5 degrees give a slope of about 0.67, s = 0.5 and so 2.35 m. The clamp keeps the
// tangent finite near 90 degrees, and the small-slope case avoids dividing by zero in the middle.
float AsideAt(float roll, bool isClosed) {
    if (isClosed) return roll / ClosedDegrees;
    constexpr float Steepest = 85;
    const float slope = Depth / HalfWidth * Tan(Clamp(roll, -Steepest, Steepest) * DegreesToRadians);
    return Abs(slope) < 0.001f ? 0 : HalfWidth * (Sqrt(1 + 4 * slope * slope) - 1) / (2 * slope);
}

}  // namespace

// Each rider is measured by the shape of its own slide, so the difference holds when one is in a
// closed tube and the other is not. One metre is 50 / 3.7, about 13.5 brain degrees.
float BotLine::BrainDegreesBetween(const CharController& rider, const CharController& other) {
    const float aside = AsideAt(other.GetCurrentRotation(), other.IsOnClosedTube()) -
                        AsideAt(rider.GetCurrentRotation(), rider.IsOnClosedTube());
    return aside * BrainsLimit / MaxAside;
}

float BotLine::BrainRotation(const CharController& rider) {
    // The exact comparison works because Ride copies currRot itself. The initial infinity makes
    // the first call take this branch too, and setting the heading here keeps Ride from reading a
    // change of slide as a bend.
    if (rider.currRot != roll) {  // it was bumped, or has landed
        own = AsideAt(rider.GetCurrentRotation(), rider.IsOnClosedTube());
        bend = 0;
        heading = rider.pathFollower->Owner().Euler().y;
    }
    // This is the wanted place, not the actual one, so the brain does not steer against the throw
    // of a bend.
    return own * BrainsLimit / MaxAside;
}

void BotLine::MakeRoom(const CharController& rider, const CharController& other) {
    constexpr float Length = 8, Width = 2.6f, Height = 3, Push = 4.0f;
    const Vector3 way = rider.charRigidContainer->Position() - other.charRigidContainer->Position();
    if (way.LengthSquared() > Length * Length || Abs(way.y) > Height) return;
    const Vector3 forward = rider.pathFollower->Owner().Forward();
    const float along = Abs(Dot(way, forward)), aside = forward.z * way.x - forward.x * way.z;
    if (along > Length || Abs(aside) > Width) return;
    // Almost in line, the side comes from the difference of the race streams, which changes its
    // sign when the two riders swap roles, so they part in opposite directions.
    const float side = Abs(aside) < 0.1f ? Sign(rider.RaceStream() - other.RaceStream()) : Sign(aside);
    // The push fades with distance both ways and adds up over several neighbours. With the other
    // rider 1 m to the left and 2 m along, it is 1.6 * 0.75 * 4 = 4.8 m/s to the right.
    room += side * (Width - Abs(aside)) * (1 - along / Length) * Push;
}

void BotLine::Ride(CharController& rider, float brainRotation, float seconds) {
    constexpr float ThrownOut = 0.09f, MaxThrown = 1.8f, BendRate = 4, LeapAngle = 0.1f, MaxRoom = 6, SidewaysSpeed = 6;
    const bool isClosed = rider.IsOnClosedTube();
    const float course = rider.pathFollower->Owner().Euler().y;
    const float turned = DeltaAngle(std::exchange(heading, course), course) * DegreesToRadians;
    // More than 0.1 radians, about 5.7 degrees, within one step counts as being placed elsewhere
    // rather than as a curve, and the bend then fades towards zero.
    const bool isPutHere = Abs(turned) > LeapAngle;
    bend = Lerp(bend, isPutHere ? 0 : turned / seconds * rider.CurrentSpeed(), BendRate * seconds);

    // Taking the room leaves zero behind, so a push lasts for one step unless MakeRoom is called
    // again.
    own = brainRotation * MaxAside / BrainsLimit + Clamp(std::exchange(room, 0.0f), -MaxRoom, MaxRoom) * seconds;
    own = Clamp(own, -MaxAside, MaxAside);
    const float thrown =
        Clamp(-ThrownOut * bend, -MaxThrown, MaxThrown);  // less, the further out the bot rides already
    // The throw shrinks towards the rim it points at and grows from the far side, which keeps the
    // wish within MaxAside. With a throw of 1.8 m, 1.85 m becomes 2.75 m, while 3.7 m stays 3.7 m.
    const float wish = own + thrown * (1 - own * Sign(thrown) / MaxAside);
    const float aside = AsideAt(rider.GetCurrentRotation(), isClosed);
    rider.ControlCharacter(RollAt(MoveTowards(aside, wish, SidewaysSpeed * seconds), isClosed), 0, 0);
    // Read back from the rider rather than kept from the request, so that BrainRotation compares
    // with what the controller really took.
    roll = rider.currRot;
}

}  // namespace flumeway
