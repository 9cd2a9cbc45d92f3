#include "game/race/flow/ScriptedRivals.h"

#include "engine/core/Time.h"
#include "game/race/flow/BotManager.h"
#include "game/race/flow/GameManager.h"
#include "game/race/flow/RaceManager.h"
#include "game/race/riders/BotCharController.h"
#include "game/race/riders/BotController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/simulation/RaceDeterminism.h"

namespace flumeway {

using namespace engine;

namespace {

// The slide across, in metres: a flat bowl below its spline.
constexpr float HalfWidth = 4.7f, Depth = 1.3f;
constexpr float MaxAside = 3.4f;  // nobody rides on the rim

float RollAt(float aside) {
    const float share = aside / HalfWidth;
    return Atan2(aside, Depth * (1 - share * share)) * RadiansToDegrees;
}
float AsideAt(float roll) {
    constexpr float Steepest = 85;
    const float slope = Depth / HalfWidth * Tan(Clamp(roll, -Steepest, Steepest) * DegreesToRadians);
    return Abs(slope) < 0.001f ? 0 : HalfWidth * (Sqrt(1 + 4 * slope * slope) - 1) / (2 * slope);
}

struct Place {
    float along, aside;
};
Place PlaceOf(const CharController& rider) {
    return {rider.pathFollower->FollowerDistancePassed, AsideAt(rider.GetCurrentRotation())};
}

// Away from who rides beside it or close ahead; past who rides high on a wall only on the inner side.
float Evasion(Place own, Place other) {
    constexpr float Room = 3, Near = 9;
    const float along = Abs(own.along - other.along), aside = own.aside - other.aside;
    if (along > Near || Abs(aside) > Room) return 0;
    const float side = Abs(other.aside) > MaxAside - Room ? -Sign(other.aside) : Sign(aside);
    return (Room - side * aside) * (1 - along / Near) * side;
}

}  // namespace

// Back to the slide, which is looked for now and then.
void ScriptedRivals::Fly(BotCharController& rival, Ride& ride) {
    constexpr float LookAhead = 25, LookEvery = 0.2f, QuickestTurn = 1.2f;  // metres, seconds, degrees a step
    const float now = RaceDeterminism::Time();
    if (now >= ride.nextLook || now < ride.nextLook - LookEvery) {
        ride.nextLook = now + LookEvery;
        const Vector3 at = rival.GetCurrentPosition();
        Vector3 target;
        bool isPastEnd = false;
        if (!rival.pathFollower->TryGetTrackPointAhead(at, LookAhead, Infinity, 0, target, isPastEnd)) return;
        const Vector2 way = (target - at).XZ();
        ride.course = Atan2(way.x, way.y) * RadiansToDegrees;
    }
    const float off = DeltaAngle(rival.charRigidContainer->Euler().y, ride.course);
    rival.ControlCharacter(0, Clamp(off, -QuickestTurn, QuickestTurn), 0);
}

void ScriptedRivals::Step() {
    constexpr float Spacing = 11, Change = 16, LeastLead = 8, SpeedForMetre = 0.12f, MaxSpeedChange = 4,
                    Acceleration = 5;  // metres, seconds
    constexpr float Wander = 2.3f, ThrownOut = 0.09f, BendRate = 4, SidewaysSpeed = 4.5f;
    const Ref<PlayerController> player = PlayerController::Registered();
    const Ref<BotManager> bots = BotManager::Registered();
    if (!GameManager::GameStarted() || !player || !bots) return;
    const CharController& rider = *player->characterController;
    const float now = RaceDeterminism::Time(), step = Time::FixedStep(), middle = float(bots->Bots.size() - 1) / 2;
    const Ref<RaceManager> race = RaceManager::Registered();
    const float skill =
        race && race->ObstaclesEnabled ? 0.75f : 0.5f;  // of the speed that the water can give; first races are easy
    const float cruise = rider.DefaultSpeed + rider.followSpeed +
                         Lerp(rider.minWaterSpeed, rider.minWaterSpeed + rider.maxWaterSpeed, skill);
    const float mood =
        float(RaceDeterminism::GetStream(RaceDeterminism::RubberBandingStream) % 628) / 100;  // of this race
    rides.resize(bots->Bots.size());
    for (size_t i = 0; i < rides.size(); ++i) {
        const Ref<BotController>& bot = bots->Bots[i];
        if (!bot || !bot->ControlEnabled) continue;
        BotCharController& rival = *bot->characterController;
        if (!rival.IsOnTube()) {
            Fly(rival, rides[i]);
            continue;
        }
        const Place place = PlaceOf(rival);
        const float own = float(i), lead = Spacing * (own - middle) + Change * Sin(now * 0.2f + own * 2.4f + mood);
        const float wantedAlong = rider.pathFollower->FollowerDistancePassed + Sign(lead) * Max(Abs(lead), LeastLead);

        const float wanted = cruise - rival.followSpeed +
                             Clamp((wantedAlong - place.along) * SpeedForMetre, -MaxSpeedChange, MaxSpeedChange);
        rival.SetRaceSpeed(rival.raceSpeed == 0 ? wanted : MoveTowards(rival.raceSpeed, wanted, Acceleration * step));

        const float heading = rival.pathFollower->Owner().Euler().y,
                    turned = DeltaAngle(rides[i].heading, heading) * DegreesToRadians;
        rides[i].heading = heading;
        rides[i].bend = Lerp(rides[i].bend, turned / step * rival.CurrentSpeed(), BendRate * step);

        float evasion = Evasion(place, PlaceOf(rider));
        for (size_t k = 0; k < rides.size(); ++k)
            if (k != i && bots->Bots[k]) evasion += Evasion(place, PlaceOf(*bots->Bots[k]->characterController));
        const float wish = Wander * Sin(now * (0.4f + 0.05f * own) + own * 1.7f) - ThrownOut * rides[i].bend;
        const float line = evasion == 0 ? wish : place.aside + evasion;
        const float aside = MoveTowards(place.aside, Clamp(line, -MaxAside, MaxAside), SidewaysSpeed * step);
        rival.ControlCharacter(RollAt(aside), 0, 0);
    }
}

}  // namespace flumeway
