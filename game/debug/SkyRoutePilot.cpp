#include "game/debug/SkyRoutePilot.h"

#include "engine/core/Time.h"
#include "engine/system/Script.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/skyroutes/SkyLaneBuilder.h"
#include "game/race/skyroutes/planning/SkyRouteDiagnostics.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/SceneManager.h"

#include <algorithm>
#include <map>
#include <stdexcept>

namespace flumeway {

using namespace engine;

namespace {

std::shared_ptr<const SkyRoutePlan> Plan() { return SceneManager::Instance()->SkyRoutes().Plan(); }
CharController& Flyer() { return *PlayerController::Instance()->characterController; }

// On the planned flight, a little ahead.
Vector3 NextAim(const SkyRoute& route, Vector3 rider) {
    constexpr size_t LookAhead = 20;  // steps
    const auto nearest =
        std::ranges::min_element(route.neutralArc, {}, [&](Vector3 point) { return (point - rider).LengthSquared(); });
    return route.neutralArc[Min(size_t(nearest - route.neutralArc.begin()) + LookAhead, route.neutralArc.size() - 1)];
}

Task<> FlyRoute(Json step) {
    constexpr float RunUp = 12;  // metres
    const std::shared_ptr<const SkyRoutePlan> plan = Plan();
    const size_t index = size_t(step["route"].AsInteger());
    if (!plan || index >= plan->routes.size()) throw std::runtime_error("there is no such route");
    const std::shared_ptr<const SkyRoute> route = plan->routes[index];
    const float launch = SkyRoutePilot::LaunchDistance(*route);
    Flyer().ReviveCharacter(launch - RunUp, false);
    const auto isThere = [=] {
        return route->isRampLaunch ? !Flyer().IsOnTube() : Flyer().pathFollower->FollowerDistancePassed >= launch;
    };
    while (!isThere()) co_await NextFrame();
    if (!route->isRampLaunch) Flyer().ForceControlJump();  // off a ramp riders jump by themselves
    for (float left = step["seconds"].AsSingle(2); left > 0 && !Flyer().IsOnTube(); left -= Time::Delta()) {
        SkyRoutePilot::Steer(*route);
        co_await NextFrame();
    }
}

std::string DescribeRoutes() {
    const std::shared_ptr<const SkyRoutePlan> plan = Plan();
    if (!plan) return "no routes are planned";
    std::string text =
        Format("{0} routes of {1}, {2} things", plan->routes.size(), plan->routesRolled, plan->GetItemCount());
    if (const Ref<SceneObject> container = SceneManager::Instance()->Owner().Find("SkyRoutes"))
        text += Format(", {0} of them there", container->FindAllBelow<CollectableController>(true).size());
    for (const auto& route : plan->routes) text += "\n" + SkyRoutePlayerLog::DescribeRoute(*route, -1, *plan);
    text += "\nrefused:";
    for (int reason = 0; reason < int(plan->rejectionCounts.size()); ++reason)
        if (const int count = plan->rejectionCounts[size_t(reason)])
            text += Format(" {0} {1}", EnumName(ESkyRouteRejection(reason)), count);
    return text;
}

std::string CountRoutes() {
    const std::shared_ptr<const SkyRoutePlan> plan = Plan();
    if (!plan) throw std::runtime_error("no routes are planned");
    std::map<std::string, int> counts{{"rolled", plan->routesRolled}, {"padsOnTrack", plan->padsSeen}};
    counts["seed"] = int(plan->levelSeed);
    for (const SkyLaneSample& sample : SkyLaneBuilder::Build(0, SceneManager::Instance()->Tubes()).samples)
        counts["gapsOnTrack"] += (sample.flags & ESkyTubeFlags::RAMP_LIP) != 0;
    for (const auto& route : plan->routes) {
        const bool isShortcut = route->kind == ESkyRouteKind::SINGLE_LANE && !route->isRampLaunch;
        ++counts[isShortcut                           ? "shortcut"
                 : route->isRampLaunch                ? "ramp"
                 : route->kind == ESkyRouteKind::POOL ? "pool"
                                                      : "pad"];
        ++counts[route->isShapeRoute ? "shape" : "trail"];
        if (isShortcut) counts["skipped"] += RoundToInt(route->skippedTrack);
    }
    std::string text;
    for (const auto& [name, count] : counts) text += Format(R"({0}"{1}": {2})", text.empty() ? "{" : ", ", name, count);
    return text + "}";
}

}  // namespace

void SkyRoutePilot::AddSteps() {
    Script::AddStep("route", FlyRoute, "number seconds:number");
    Script::AddState("routes", DescribeRoutes);
    Script::AddState("route counts", CountRoutes);
    Script::AddCondition("routes", [](std::string_view) { return Plan() != nullptr; });
}

// A lane's samples count the gaps that riders jump over; the track does not.
float SkyRoutePilot::LaunchDistance(const SkyRoute& route) {
    const SkyLane lane = SkyLaneBuilder::Build(0, SceneManager::Instance()->Tubes());
    float distance = lane[route.launchSampleIndex].distance;
    for (int i = 0; i < route.launchSampleIndex; ++i)
        if (lane[i].flags & ESkyTubeFlags::RAMP_LIP) distance -= lane[i + 1].distance - lane[i].distance;
    return distance;
}

void SkyRoutePilot::Steer(const SkyRoute& route) {
    constexpr float Gain = 0.3f, QuickestDrag = 9;  // pixels a frame for each degree
    const Vector3 place = Flyer().GetCurrentPosition(), way = NextAim(route, place) - place;
    const Vector3 heading = Flyer().charRigidContainer->Forward();
    const float error = SignedAngle({heading.x, 0, heading.z}, {way.x, 0, way.z}, Vector3::Up());
    PlayerController::Instance()->ControlPlayer({Clamp(error * Gain, -QuickestDrag, QuickestDrag), 0});
}

}  // namespace flumeway
