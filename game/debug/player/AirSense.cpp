#include "game/debug/player/AirSense.h"

#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/simulation/RacePhysics.h"
#include "game/race/skyroutes/FlightArcParamsFactory.h"
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/SkyLaneBuilder.h"
#include "game/race/skyroutes/planning/FlightArcSimulator.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/SceneManager.h"

#include "engine/data/Assets.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

constexpr float FloorBelowCourse = 1, RimAside = 4.5f;  // metres

float HeadingOf(Vector3 way) { return Atan2(way.x, way.z) / DegreesToRadians; }
Vector3 WayOf(float heading) { return Quaternion::Euler(0, heading, 0) * Vector3::Forward(); }

}  // namespace

AirSense::AirSense() : course(SkyLaneBuilder::Build(0, SceneManager::Instance()->Tubes())) {
    const Ref<FlyingRouteRules> rules = Assets::Get<FlyingRouteRules>("FlyingRouteRules");
    const FlightArcParams flight = FlightArcParamsFactory::CreateFromRuntime(*rules);
    speed = FlightArcSimulator(flight).GetStartSpeed({0, 0, rules->launchSpeed}) * flight.forwardSpeed;
    gravity = -flight.gravityForce;
    topFall = flight.velocityLimitY;
    jumpClimb = rules->jumpVerticalSpeed;
    if (const Ref<PoolController> water = GameManager::Instance()->poolController) pool = water->PoolWater->Position();
}

Glide AirSense::After(Glide glide, float seconds) const {
    const float climb = Max(-topFall, glide.climb - gravity * seconds);
    glide.position += (WayOf(glide.heading) * speed + Vector3::Up() * ((glide.climb + climb) / 2)) * seconds;
    glide.climb = climb;
    return glide;
}

float AirSense::SecondsToFall(float climb, float drop) const {
    const float squared = climb * climb + 2 * gravity * drop;
    if (squared < 0) return -1;
    if (squared <= topFall * topFall) return (climb + Sqrt(squared)) / gravity;
    return (climb + topFall) / gravity + (squared - topFall * topFall) / (2 * gravity * topFall);
}

AirSense::Landing AirSense::FindLanding(const Glide& glide, float mostNeed) const {
    constexpr float TurnRadius = 20, PoolBeyond = 60, LongestGlide = 7;
    Landing best;
    const auto consider = [&](Vector3 place, float distance) {
        const float seconds = SecondsToFall(glide.climb, glide.position.y - place.y);
        if (seconds <= 0 || seconds > LongestGlide) return;
        const Vector3 way = place - glide.position;
        const float turn = Abs(DeltaAngle(glide.heading, HeadingOf(way))) * DegreesToRadians;
        const float need = (way.XZ().Length() + TurnRadius * (turn - Sin(turn))) / (speed * seconds);
        if (need <= mostNeed || need < best.need) best = {place, distance, need, seconds};
    };
    constexpr int Unfit = ESkyTubeFlags::CLOSED | ESkyTubeFlags::RAMP_LIP;
    for (const SkyLaneSample& sample : course.samples)
        if (!(sample.flags & Unfit)) consider(sample.position - Vector3::Up() * FloorBelowCourse, sample.distance);
    if (pool) consider(*pool, course.Length() + PoolBeyond);
    return best;
}

Vector3 AirSense::ChooseLanding(const Glide& glide) const {
    constexpr float MostNeed = 0.96f;
    const Landing landing = FindLanding(glide, MostNeed);
    return landing.need < Infinity ? landing.place : glide.position + WayOf(glide.heading);
}

int AirSense::NearestSample(Vector3 place) const {
    const auto away = [&](const SkyLaneSample& sample) { return (sample.position - place).LengthSquared(); };
    return int(std::ranges::min_element(course.samples, {}, away) - course.samples.begin());
}

// Looks along the straight way there, without its two ends.
bool AirSense::IsWayFree(const Glide& glide, const Landing& landing, const CharController& rider) const {
    constexpr int Pieces = 8;
    constexpr float Room = 2;
    const auto at = [&](int piece) {
        const float part = float(piece) / Pieces;
        Vector3 point = Lerp(glide.position, landing.place, part);
        point.y = After(glide, landing.seconds * part).position.y;
        return point;
    };
    RaceHit hit;
    for (int piece = 1; piece < Pieces - 1; ++piece) {
        const Vector3 way = at(piece + 1) - at(piece);
        if (RacePhysics::SphereCast(at(piece), Room, way, hit, way.Length(), rider.layerMask, TriggerRule::Ignore))
            return false;
    }
    return true;
}

std::optional<AirSense::Jump> AirSense::FindJump(const CharController& rider, float seconds) const {
    constexpr float MostNeed = 0.85f, LeastGain = 45, TrailWithin = 7, TrailSoon = 90;  // the last three in metres
    constexpr int NoTakeOff = ESkyTubeFlags::CLOSED | ESkyTubeFlags::CUT_TUBE | ESkyTubeFlags::FINISH_SCENE;
    const int here = NearestSample(rider.GetCurrentPosition());
    const float distance = course[here].distance + rider.CurrentSpeed() * seconds;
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
            const float ahead = course[route->launchSampleIndex].distance - edge.distance;
            if (ahead < -TrailWithin || ahead > TrailSoon) continue;
            if (ahead > 0 || route->isRampLaunch) return {};
            return Jump{sideOf(route->neutralArc[route->neutralArc.size() / 3]), route};
        }

    Glide glide{edge.position, heading, jumpClimb};
    const Landing landing = FindLanding(glide, MostNeed);
    const float gain = landing.distance - edge.distance - rider.CurrentSpeed() * landing.seconds;
    if (landing.need > MostNeed || gain < LeastGain) return {};
    const float side = sideOf(landing.place);
    glide.position += WayOf(heading + 90 * side) * RimAside;
    if (!IsWayFree(glide, landing, rider)) return {};
    return Jump{side, nullptr};
}

std::shared_ptr<const SkyRoute> AirSense::FindTrail(const Glide& glide) const {
    constexpr float Near = 25;  // metres
    if (const auto plan = SceneManager::Instance()->SkyRoutes().Plan())
        for (const auto& route : plan->routes)
            if (Distance(route->launchPosition, glide.position) < Near) return route;
    return nullptr;
}

// A shape is flown through its middle.
std::optional<Vector3> AirSense::NextCoin(const SkyRoute& trail, const Glide& glide) const {
    constexpr float LookAhead = 9, LostBeyond = 9;  // metres
    const auto away = [&](Vector3 point) { return (point - glide.position).LengthSquared(); };
    const auto nearest = std::ranges::min_element(trail.neutralArc, {}, away);
    if (trail.items.empty() || Abs(nearest->y - glide.position.y) > LostBeyond) return {};
    const float flown = float(nearest - trail.neutralArc.begin()) / float(trail.neutralArc.size());
    const float from = flown + LookAhead / trail.arcLength;
    Vector3 sum;
    int count = 0;
    float first = Infinity;
    for (const SkyRouteItem& item : trail.items)
        if (item.arcT >= from) first = Min(first, item.arcT);
    for (const SkyRouteItem& item : trail.items)
        if (item.arcT >= first && (trail.isShapeRoute || item.arcT < first + LookAhead / trail.arcLength))
            sum += item.position, ++count;
    if (count == 0) return {};
    return sum / float(count);
}

}  // namespace flumeway
