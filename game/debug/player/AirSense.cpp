/*
 * Predicts glides by stepping a small flight model and chooses landings and take-offs from the
 * results. The constructor reads the course, the flight's constants and the pool; FeelSpeed must
 * then run before a glide is worked out, since the level speed starts at 0. ChooseLanding sifts
 * the course's samples by a closed formula for the fall and passes the rest to Foresee, which
 * repeats After, steered by AimFor and TurnRate, until the glide sinks below its goal. FindJump
 * weighs planned trails first and such a free glide second.
 */
#include "game/debug/player/AirSense.h"

#include "game/race/bridge/RacePhysics.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/skyroutes/FlightArcParamsFactory.h"
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/SkyLaneBuilder.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/SceneManager.h"

#include "engine/data/Assets.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

// PoolBeyond places the pool 80 metres past the course's end, so that it can be ranked by distance
// like a place on the slide.
constexpr float RimAside = 4.5f, PoolBeyond = 80;          // metres
constexpr float ForeseeStep = 0.08f, LongestGlide = 5.8f;  // seconds

// Heading 0 points along +z and 90 along +x; height is ignored. WayOf is the inverse, with length
// 1.
float HeadingOf(Vector3 way) { return Atan2(way.x, way.z) / DegreesToRadians; }
Vector3 WayOf(float heading) { return {Sin(heading * DegreesToRadians), 0, Cos(heading * DegreesToRadians)}; }
Vector3 SurfaceOf(const SkyLaneSample& sample) { return sample.position + Vector3::Up() * sample.roofHeight; }

}  // namespace

AirSense::AirSense() : course(SkyLaneBuilder::Build(0, SceneManager::Instance()->Tubes())) {
    const Ref<FlyingRouteRules> rules = Assets::Get<FlyingRouteRules>("FlyingRouteRules");
    flight = FlightArcParamsFactory::CreateFromRuntime(*rules);
    jumpSpeed = rules->jumpTubeLocalSpeed / rules->playerJumpZSpeedDivisor;
    // The flight's parameters hold gravity as a negative number, while the formulas here expect it
    // above 0.
    gravity = -flight.gravityForce;
    topFall = flight.velocityLimitY;
    jumpClimb = rules->jumpVerticalSpeed;
    // Without a pool controller this stays empty, and ChooseLanding then never offers the approach
    // beyond the last sample, for which AimFor and Foresee read the pool unchecked.
    if (const Ref<PoolController> water = GameManager::Instance()->poolController) pool = water->PoolWater->Position();
}

void AirSense::FeelSpeed(const CharController& rider) {
    // In the air the real take-off counts, since the flight keeps the speed it began with.
    const Vector3 takeOff = rider.IsOnTube() ? Vector3{0, 0, jumpSpeed} : rider.charRigidController->JumpStartVelocity;
    speed = FlightArcSimulator(flight).GetStartSpeed(takeOff) * flight.forwardSpeed * rider.PowerTierLaunchMultiplier;
}

float AirSense::TurnRate(const Glide& glide, Vector3 aim) {
    constexpr float Eagerness = 6;  // per second: how much of the error it takes out
    constexpr float Quickest = 140;
    // An error of 10 degrees gives 60 degrees per second; from about 23 degrees on, the cap of 140
    // holds.
    return Clamp(DeltaAngle(glide.heading, HeadingOf(aim - glide.position)) * Eagerness, -Quickest, Quickest);
}

Glide AirSense::After(Glide glide, float seconds, float turnRate) const {
    constexpr float DivePull = 10;  // times the dive's speed; a step of it comes on top of the quickest fall
    const float pull = glide.isDiving ? DivePull * flight.diveSpeed : 0, turn = turnRate * seconds;
    // Falling is negative, so Max limits it. With topFall 20, a pull of 100 and a fixed step of
    // 0.02, a dive may reach -22.
    const float climb = Max(-topFall - pull * flight.fixedDeltaTime, glide.climb - (gravity + pull) * seconds);
    // The step follows the heading halfway through the turn and the mean of old and new climb,
    // which keeps long steps close to the true curve.
    glide.position += (WayOf(glide.heading + turn / 2) * speed + Vector3::Up() * ((glide.climb + climb) / 2)) * seconds;
    glide.heading += turn;
    glide.climb = climb;
    return glide;
}

float AirSense::SecondsToFall(float climb, float drop) const {
    const float squared = climb * climb + 2 * gravity * drop;
    if (squared < 0) return -1;
    if (squared <= topFall * topFall) return (climb + Sqrt(squared)) / gravity;
    return (climb + topFall) / gravity + (squared - topFall * topFall) / (2 * gravity * topFall);
}

int AirSense::NearestSample(Vector3 place) const {
    const auto away = [&](const SkyLaneSample& sample) { return (sample.position - place).LengthSquared(); };
    return int(std::ranges::min_element(course.samples, {}, away) - course.samples.begin());
}

float AirSense::DistanceAt(Vector3 place) const { return course[NearestSample(place)].distance; }

// As seen from above, on the stretch that an approach leads to.
int AirSense::SampleBelow(Vector3 place, int approach) const {
    // Height is left out of the comparison, so the window keeps a stretch passing above or beneath
    // from being picked. Approach 10 searches samples 6 to 25.
    constexpr int Before = 4, Beyond = 16;  // samples
    const auto away = [&](const SkyLaneSample& sample) { return (sample.position - place).XZ().LengthSquared(); };
    const auto first = course.samples.begin();
    return int(std::ranges::min_element(first + Max(0, approach - Before),
                                        first + Min(course.Count(), approach + Beyond), {}, away) -
               first);
}

Vector3 AirSense::AimFor(const Glide& glide, int approach) const {
    constexpr int LookAhead = 2;  // samples
    constexpr float Near = 22;    // metres
    if (approach == course.Count()) return *pool;
    const int below = SampleBelow(glide.position, approach);
    const bool isNear = (course[below].position - glide.position).XZ().Length() < Near;
    // Far away the glide heads for the approach itself. Once near the slide it aims two samples
    // past the one below, which turns it along the slide.
    return course[Min(isNear ? below + LookAhead : approach, course.Count() - 1)].position;
}

AirSense::Landing AirSense::Foresee(Glide glide, int approach) const {
    constexpr float LastMetres = 6;       // a landing there easily overshoots
    constexpr float PoolToSlide = 0.35f;  // the pool is so much wider
    // The loop is bounded at 11.6 seconds, twice the longest fall that ChooseLanding accepts.
    for (float seconds = 0; seconds < 2 * LongestGlide; seconds += ForeseeStep) {
        const bool toPool = approach == course.Count();
        // For the pool this sample merely gives the reference something to bind to.
        const SkyLaneSample& below = course[toPool ? approach - 1 : SampleBelow(glide.position, approach)];
        const Vector3 off = glide.position - (toPool ? *pool : SurfaceOf(below));
        // A rising glide has not landed, even if it is still beneath the surface just after a
        // jump.
        if (glide.climb < 0 && off.y < 0) {
            // Coming down 7 metres from the pool's middle counts as a miss of 2.45, just inside
            // the limit of IsSafe.
            if (toPool)
                return {approach, off.XZ().Length() * PoolToSlide, course.Length() + PoolBeyond, seconds,
                        glide.isDiving};
            const Vector2 way = below.forward.XZ().Normalized();
            // The y of way holds the world's z. The first value is the distance across the slide,
            // the second the distance along it.
            const float aside = Abs(off.x * way.y - off.z * way.x), along = Abs(Dot(off.XZ(), way));
            // Half a spacing along the slide is free, because samples stand that far from the
            // midpoint between them. With a spacing of 4, 3 metres along count as 1.
            const float miss = Max(aside, along - SkyRouteConstants::LANE_SAMPLE_SPACING / 2);
            const bool isFit =
                !(below.flags & ESkyTubeFlags::RAMP_LIP) && below.distance < course.Length() - LastMetres;
            // The added 4.5 alone exceeds the 2.5 that IsSafe allows, so a ramp's lip or the last
            // metres never pass.
            return {approach, isFit ? miss : miss + RimAside, below.distance, seconds, glide.isDiving};
        }
        glide = After(glide, ForeseeStep, TurnRate(glide, AimFor(glide, approach)));
    }
    // Never came down in time: the infinite miss loses to every real landing.
    return {approach, Infinity};
}

std::optional<AirSense::Landing> AirSense::ChooseLanding(const Glide& glide, float wantedDistance) const {
    constexpr float MostSpare = 70, MostShort = 10, MissCounts = 15;  // metres of way; of distance for one of miss
    std::optional<Landing> best;
    const auto fault = [&](const Landing& landing) {
        // Pairs compare their first part first, so a landing that passes IsSafe beats one that
        // does not, and among failures the smaller miss wins. Otherwise a metre of miss costs 15
        // of distance: 1 metre aside and 10 from the wish scores 25, better than a perfect one 30
        // away.
        return std::pair(landing.IsSafe() ? 0 : landing.miss,
                         Abs(landing.distance - wantedDistance) + landing.miss * MissCounts);
    };
    for (int approach = 0; approach < course.Count() + int(pool.has_value()); ++approach) {
        const Vector3 way = (approach == course.Count() ? *pool : SurfaceOf(course[approach])) - glide.position;
        // Spare is how much farther the glide carries than the place is away. At 20 metres per
        // second and 3 seconds, a place 50 metres off leaves 10 and is tried; one 75 off leaves
        // -15 and is skipped.
        const float seconds = SecondsToFall(glide.climb, -way.y), spare = seconds * speed - way.XZ().Length();
        if (seconds <= 0 || seconds > LongestGlide || spare < -MostShort || spare > MostSpare) continue;
        const Landing landing = Foresee(glide, approach);
        if (!best || fault(landing) < fault(*best)) best = landing;
    }
    return best;
}

std::optional<AirSense::Landing> AirSense::ChooseDive(Glide glide, float wantedDistance) const {
    if (!flight.verticalDiveEnabled) return {};
    // Set on the copy, so the caller's glide is unchanged and the landing comes back with
    // needsDive.
    glide.isDiving = true;
    const std::optional<Landing> landing = ChooseLanding(glide, wantedDistance);
    return landing && landing->IsSafe() ? landing : std::nullopt;
}

// Without the flight's two ends, which touch slides.
bool AirSense::IsWayFree(Glide glide, const Landing& landing, const CharController& rider) const {
    constexpr float Room = 2;                 // metres
    constexpr float Step = 0.2f, End = 0.5f;  // seconds
    RaceHit hit;
    for (float seconds = 0; seconds + Step < landing.seconds - End; seconds += Step) {
        const Vector3 from = glide.position;
        glide = After(glide, Step, TurnRate(glide, AimFor(glide, landing.approach)));
        const Vector3 way = glide.position - from;
        // Early steps are flown but not cast; the first one checked starts at 0.6 seconds.
        if (seconds > End &&
            RacePhysics::SphereCast(from, Room, way, hit, way.Length(), rider.layerMask, TriggerRule::Ignore))
            return false;
    }
    return true;
}

std::optional<float> AirSense::FindJump(const CharController& rider, float seconds) const {
    constexpr float LeastGain = 60, TrailWithin = 8, TrailSoon = 250;  // metres
    constexpr float Late = 2;           // metres beyond a trail's start: who jumps early falls short
    constexpr float Unsteered = 0.35f;  // seconds after the jump
    constexpr int NoTakeOff = ESkyTubeFlags::FIRST_SCENE | ESkyTubeFlags::CLOSED | ESkyTubeFlags::CUT_TUBE;
    const int here = NearestSample(rider.GetCurrentPosition());
    // Samples are coarse, so the way past the nearest one is added. At sample 100, 1.5 metres
    // beyond it and at 20 metres per second, the rider is at 111.5 after half a second.
    const float beyond = Dot(rider.GetCurrentPosition() - course[here].position, course[here].forward);
    const float distance = course[here].distance + beyond + rider.CurrentSpeed() * seconds;
    int index = here;
    while (index + 1 < course.Count() && course[index].distance < distance) ++index;
    const SkyLaneSample& edge = course[index];
    if ((edge.flags | course[here].flags) & NoTakeOff) return {};
    const float heading = HeadingOf(edge.forward);
    const auto sideOf = [&](Vector3 place) {
        return DeltaAngle(heading, HeadingOf(place - edge.position)) < 0 ? -1.0f : 1.0f;
    };

    if (const auto plan = SceneManager::Instance()->SkyRoutes().Plan())
        for (const auto& route : plan->routes) {
            if (route->laneIndex != 0 || route->launchSampleIndex >= course.Count()) continue;
            // For a trail starting at 200 metres, a rider leaving at 190 gets 12 and waits for it,
            // one at 204 gets -2 and jumps, and one at 211 gets -9 and the trail is passed over.
            const float ahead = course[route->launchSampleIndex].distance + Late - distance;
            if (ahead < -TrailWithin || ahead > TrailSoon) continue;
            // No jump: the trail is still ahead, or its ramp does the launching.
            if (ahead > 0 || route->isRampLaunch) return {};
            return sideOf(route->neutralArc[route->neutralArc.size() / 3]);
        }

    Glide glide = After({edge.position, heading, jumpClimb}, Unsteered, 0);
    const std::optional<Landing> landing = ChooseLanding(glide, course.Length() + PoolBeyond);
    if (!landing || !landing->IsSafe()) return {};
    // Counts what the flight gains over staying on the slide: 200 metres in 4 seconds, against a
    // ride at 25 metres per second, gains 100.
    if (landing->distance - edge.distance - rider.CurrentSpeed() * landing->seconds < LeastGain) return {};
    const float side = sideOf(AimFor(glide, landing->approach));
    // The landing was chosen from the middle, but the rider leaves over the rim, so the same
    // approach is flown again from there.
    glide.position += WayOf(heading + 90 * side) * RimAside;
    if (!Foresee(glide, landing->approach).IsSafe() || !IsWayFree(glide, *landing, rider)) return {};
    return side;
}

std::shared_ptr<const SkyRoute> AirSense::FindTrail(Vector3 takeOff) const {
    constexpr float Near = 18;  // metres
    if (const auto plan = SceneManager::Instance()->SkyRoutes().Plan())
        for (const auto& route : plan->routes)
            if (Distance(route->launchPosition, takeOff) < Near) return route;
    return nullptr;
}

// On the line that the coins draw, a little ahead; a shape is flown through its middle.
std::optional<Vector3> AirSense::NextCoin(const SkyRoute& trail, Vector3 place) {
    constexpr size_t LookAhead = 16;  // steps of the flight
    constexpr float LostBeyond = 9;   // metres
    const auto away = [&](Vector3 point) { return (point - place).XZ().LengthSquared(); };
    const auto nearest = std::ranges::min_element(trail.neutralArc, {}, away);
    const size_t next = size_t(nearest - trail.neutralArc.begin()) + LookAhead;
    // With the nearest step at 40, a pad at step 50 is still ahead and becomes the aim, while one
    // at 40 is behind. This goes before the test for the arc's end, so a late pad is still aimed
    // at.
    for (const SkyRoutePadHit& pad : trail.padHits)  // a pad ahead is flown straight at
        if (size_t(pad.step) + LookAhead > next) return pad.position;
    // The size is tested first, which also keeps an empty arc from being read through nearest.
    if (next >= trail.neutralArc.size() || Abs(nearest->y - place.y) > LostBeyond) return {};
    return trail.neutralArc[next];
}

}  // namespace flumeway
