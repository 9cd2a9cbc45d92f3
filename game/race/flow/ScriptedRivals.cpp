/*
 * Steers the bots from outside, once in each step of the race's simulation. A rival in the air is
 * turned back towards the slide; one on the slide first gets a speed that draws it to its place
 * before or behind the player, then a line across the bowl that gives way to its neighbours. What
 * a rival must remember from step to step is in rides, under the bot's index, so the order of the
 * bots has to stay the same during a race.
 */
#include "game/race/flow/ScriptedRivals.h"

#include "engine/core/Time.h"
#include "game/race/flow/BotManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/GameManager.h"
#include "game/race/flow/RaceManager.h"
#include "game/race/riders/BotCharController.h"
#include "game/race/riders/BotController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

using namespace engine;

FIELDS(ScriptedRivals)

namespace {

// The slide across, in metres: a flat bowl below its spline.
constexpr float HalfWidth = 4.7f, Depth = 1.3f;
// About 80 degrees of roll, below the 85 at which AsideAt cuts off.
constexpr float MaxAside = 3.4f;  // nobody rides on the rim

// The roll is the angle at the spline between straight down and the point of the bowl so far
// aside. At 2.35 m, half the width, the bowl is 0.975 m deep, which gives about 67 degrees.
float RollAt(float aside) {
    const float share = aside / HalfWidth;
    return Atan2(aside, Depth * (1 - share * share)) * RadiansToDegrees;
}
// The inverse of RollAt, by solving its quadratic equation for the share of the width. The roll is
// clamped because the tangent grows without bound towards 90 degrees.
float AsideAt(float roll) {
    constexpr float Steepest = 85;
    const float slope = Depth / HalfWidth * Tan(Clamp(roll, -Steepest, Steepest) * DegreesToRadians);
    // In the middle the formula would divide by zero.
    return Abs(slope) < 0.001f ? 0 : HalfWidth * (Sqrt(1 + 4 * slope * slope) - 1) / (2 * slope);
}

// Away from who rides beside it or close ahead; past who rides high on a wall only on the inner side.
float Evasion(const CharController& own, const CharController& other) {
    // The push in metres grows as the gap shrinks. With the other in the middle, the own place 1 m
    // aside and 4.5 m between them along the track, it is (3 - 1) * 0.5 = 1 m further out.
    constexpr float Room = 3, Near = 9;
    const float along = Abs(own.pathFollower->FollowerDistancePassed - other.pathFollower->FollowerDistancePassed);
    if (along > Near) return 0;
    const float othersAside = AsideAt(other.GetCurrentRotation()),
                aside = AsideAt(own.GetCurrentRotation()) - othersAside;
    if (Abs(aside) > Room) return 0;
    // With the other more than 0.4 m from the middle there is not room enough outside it, so the
    // way leads inside even if the rival is now on the outer side.
    const float side = Abs(othersAside) > MaxAside - Room ? -Sign(othersAside) : Sign(aside);
    return (Room - side * aside) * (1 - along / Near) * side;
}

}  // namespace

// Both hooks are taken off again in OnDisable, so that enabling anew does not steer twice in a
// step.
void ScriptedRivals::OnEnable() {
    EventBus::OnRaceStart.Add(this, &ScriptedRivals::TakeOver);
    RaceDeterminism::StepStarted().Add(this, &ScriptedRivals::Step);
}
void ScriptedRivals::OnDisable() {
    EventBus::OnRaceStart.Remove(this, &ScriptedRivals::TakeOver);
    RaceDeterminism::StepStarted().Remove(this, &ScriptedRivals::Step);
}
void ScriptedRivals::TakeOver() { BotManager::Registered()->ActivateBots(true, true); }

// Back to the slide, which is looked for now and then.
void ScriptedRivals::Fly(BotCharController& rival, Ride& ride) {
    constexpr float LookAhead = 25, LookEvery = 0.2f, QuickestTurn = 1.2f;  // metres, seconds, degrees a step
    const float now = RaceDeterminism::Time();
    // The second test is for a clock that was put back. With nextLook at 80.2 from an earlier race
    // and the time now 3, it looks at once instead of waiting.
    if (now >= ride.nextLook || now < ride.nextLook - LookEvery) {
        ride.nextLook = now + LookEvery;
        const Vector3 at = rival.GetCurrentPosition();
        Vector3 target;
        bool isPastEnd = false;
        // If no point of the track is found, the rival is not turned in this step, and until the
        // next look it keeps its former course.
        if (!rival.pathFollower->TryGetTrackPointAhead(at, LookAhead, Infinity, 0, target, isPastEnd)) return;
        const Vector2 way = (target - at).XZ();
        ride.course = Atan2(way.x, way.y) * RadiansToDegrees;
    }
    const float off = DeltaAngle(rival.charRigidContainer->Euler().y, ride.course);
    rival.ControlCharacter(0, Clamp(off, -QuickestTurn, QuickestTurn), 0);
}

// Each has a place of its own in the field, which it changes slowly with others, in each race in another way.
float ScriptedRivals::LeadOf(size_t index) const {
    constexpr float Spacing = 11, Change = 16, LeastLead = 8;  // metres
    // Centred on the player: of five rivals the first belongs 22 m behind and the last 22 m ahead,
    // before the slow change.
    const float own = float(index), middle = float(rides.size() - 1) / 2;
    const float mood = float(RaceDeterminism::GetStream(RaceDeterminism::RubberBandingStream) % 628) / 100;
    const float lead = Spacing * (own - middle) + Change * Sin(RaceDeterminism::Time() * 0.2f + own * 2.4f + mood);
    // Nobody settles beside the player: a lead of 3 m becomes 8, one of -3 becomes -8.
    return Sign(lead) * Max(Abs(lead), LeastLead);
}

void ScriptedRivals::KeepPace(BotCharController& rival, const CharController& player, float lead) {
    constexpr float SpeedForMetre = 0.12f, MaxSpeedChange = 4, Acceleration = 5;
    const Ref<RaceManager> race = RaceManager::Registered();
    const bool isFirstRace = !race || !race->ObstaclesEnabled;  // these are easy
    const float water = player.minWaterSpeed + player.maxWaterSpeed * (isFirstRace ? 0.5f : 0.75f);
    const float behind =
        player.pathFollower->FollowerDistancePassed + lead - rival.pathFollower->FollowerDistancePassed;
    // The pull towards its place is 1.2 for 10 m behind and reaches its limit of 4 at about 33 m.
    const float wanted = player.DefaultSpeed + player.followSpeed + water - rival.followSpeed +
                         Clamp(behind * SpeedForMetre, -MaxSpeedChange, MaxSpeedChange);
    const float step = Acceleration * Time::FixedStep();
    // From standstill it gets its speed at once; after that the speed changes by at most 5 in a
    // second.
    rival.SetRaceSpeed(rival.raceSpeed == 0 ? wanted : MoveTowards(rival.raceSpeed, wanted, step));
}

void ScriptedRivals::Steer(BotCharController& rival, Ride& ride, float own, float evasion) {
    constexpr float Wander = 2.3f, ThrownOut = 0.09f, BendRate = 4, SidewaysSpeed = 4.5f, LeapAngle = 0.1f;
    const float now = RaceDeterminism::Time(), step = Time::FixedStep();
    const float heading = rival.pathFollower->Owner().Euler().y;
    // Stores the new heading while it reads the old one, so this must run just once a step.
    const float turned = DeltaAngle(std::exchange(ride.heading, heading), heading) * DegreesToRadians;
    const float bend = Abs(turned) < LeapAngle ? turned / step * rival.CurrentSpeed() : 0;  // else it was put here
    ride.bend = Lerp(ride.bend, bend, BendRate * step);

    // In a bend to the right the line shifts left, up the outer wall: a bend of 20 moves it 1.8 m.
    const float wish = Wander * Sin(now * (0.4f + 0.05f * own) + own * 1.7f) - ThrownOut * ride.bend;
    // To evade, it starts from where it is and not from its line, else the line could pull it back
    // into the other.
    const float aside = AsideAt(rival.GetCurrentRotation()), line = evasion == 0 ? wish : aside + evasion;
    const float next = MoveTowards(aside, Clamp(line, -MaxAside, MaxAside), SidewaysSpeed * step);
    rival.ControlCharacter(RollAt(next), 0, 0);
}

void ScriptedRivals::Step() {
    const Ref<PlayerController> player = PlayerController::Registered();
    const Ref<BotManager> bots = BotManager::Registered();
    if (!GameManager::GameStarted() || !player || !bots) return;
    const CharController& rider = *player->characterController;
    // Entries that stay keep what they remember; new ones begin at zero.
    rides.resize(bots->Bots.size());
    for (size_t i = 0; i < rides.size(); ++i) {
        const Ref<BotController>& bot = bots->Bots[i];
        if (!bot || !bot->ControlEnabled) continue;
        BotCharController& rival = *bot->characterController;
        if (!rival.IsOnTube()) {
            Fly(rival, rides[i]);
            continue;
        }
        KeepPace(rival, rider, LeadOf(i));
        // Only the rivals give way; the player is never moved. Pushes from several neighbours add
        // up, and Steer limits the result to the bowl.
        float evasion = Evasion(rival, rider);
        for (size_t k = 0; k < rides.size(); ++k)
            if (k != i && bots->Bots[k]) evasion += Evasion(rival, *bots->Bots[k]->characterController);
        Steer(rival, rides[i], float(i), evasion);
    }
}

}  // namespace flumeway
