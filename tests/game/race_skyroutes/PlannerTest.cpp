// Plans of flight routes for real tracks, and what must hold for each of them.
#include "engine/data/Assets.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/skyroutes/FlightArcParamsFactory.h"
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/SceneManagerSkyRouteLevelView.h"
#include "game/race/skyroutes/planning/SkyRouteDiagnostics.h"
#include "game/race/skyroutes/planning/SkyRouteFlight.h"
#include "game/race/skyroutes/planning/SkyRouteGeometry.h"
#include "game/race/skyroutes/planning/SkyRoutePlanner.h"
#include "game/race/track/SceneManager.h"
#include "tests/support/Ride.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;

namespace {

// A finished track, and plans for it.
class Track {
public:
    // The track has to exist before the view and the arc parameters are made from it, and both
    // also need the rules. Members are initialised in the order of their declaration, so that
    // order must stay.
    explicit Track(int seed, int mechanics = Gaps | Pads)
        : ride(seed, 1.0f / 60, mechanics),
          rules(*Assets::Get<FlyingRouteRules>(FlyingRouteRules::ADDRESS)),
          view(*SceneManager::Instance(), rules),
          arcParams(FlightArcParamsFactory::CreateFromRuntime(rules)) {}

    SkyRoutePlan Plan(const SkyRoutePlanSettings& settings, uint32_t seed = 77) const {
        // Each plan starts its own random numbers from the seed, so earlier plans for the same
        // track have no influence on it.
        SystemRouteRandom random(seed);
        return SkyRoutePlanner(view, random, rules, arcParams, settings, seed).Plan();
    }

    // Must stay the first member: it is built before the others and destroyed after them.
    const Ride ride;
    const FlyingRouteRules& rules;
    const SceneManagerSkyRouteLevelView view;
    const FlightArcParams arcParams;
};

SkyRoutePlanSettings FiveRoutes() {
    SkyRoutePlanSettings settings;
    // Equal limits fix the number of routes that is aimed for. A track may still offer fewer.
    settings.minQuantity = settings.maxQuantity = 5;
    settings.coinCap = 50;
    settings.gemCap = 1;
    return settings;
}

SkyAirItemPlan Booster(float multiplier) {
    SkyAirItemPlan booster;
    booster.id = "air_booster";
    booster.slot = ESkyAirSlot::FIRST;
    booster.effects = {{ESkyAirEffect::FLIGHT_SPEED, multiplier, 1}};
    // Forced, so that chance does not decide whether it is used, and marked as bending the path,
    // so that the planned arc has to allow for it.
    booster.isForced = booster.affectsPlannedPath = true;
    return booster;
}

// How near a rider comes to each thing along a route, who steers and bounces as the route says.
std::vector<float> FlyPast(const SkyRoute& route, const Track& track) {
    // Flies the route again with a simulator of its own and notes the smallest distance to each
    // item. It uses only what the route tells: launch, aims, air events and pad hits.
    const Vector3 ahead = route.launchForward;
    FlightArcSimulator rider(track.arcParams);
    rider.Reset(route.launchPosition,
                route.isRampLaunch ? SkyRouteJumpLaunchModel::GetRampLaunchVelocity(ahead, track.rules)
                                   : SkyRouteJumpLaunchModel::GetLaunchVelocity(ahead, track.rules),
                ESkyArcMode::NEUTRAL);
    size_t pad = 0;
    // Aims at the next pad while there is one and afterwards at the end of the route. It has to be
    // called again after each bounce.
    const auto steer = [&] {
        const Vector3 target = pad < route.padHits.size() ? route.padHits[pad].position : route.aimTarget;
        if (route.hasAimTarget) rider.SetAimTarget(target, route.aimMaxYawRate, route.aimSteerDelay);
    };
    steer();
    // An item that the rider never gets near keeps a huge distance and fails the check.
    std::vector<float> nearest(route.items.size(), Infinity);
    // Steps count from 1, because events and pad hits are numbered by the steps already flown when
    // they happen.
    for (int step = 1; step <= int(route.neutralArc.size()); ++step) {
        rider.Step();
        // An event either gives a new aim or changes the speed, and it takes effect from the next
        // step on.
        for (const SkyRouteAirEvent& event : route.airEvents) {
            if (event.step != step) continue;
            if (event.hasRetarget)
                rider.SetAimTarget(event.retargetPosition, event.retargetYawRate, event.retargetDelay);
            else rider.ApplySpeedModifier(event.multiplier, event.duration);
        }
        if (pad < route.padHits.size() && route.padHits[pad].step == step) {
            rider.ApplyPadBoost(route.padHits[pad].forward, route.padHits[pad].yForce);
            // Has to come before steer, which would otherwise aim at the pad just left.
            ++pad;
            steer();
        }
        for (size_t i = 0; i < nearest.size(); ++i)
            nearest[i] = Min(nearest[i], Distance(rider.position, route.items[i].position));
    }
    return nearest;
}

TEST(SkyRoutePlannerTest, AllThatIsPlannedCanBePickedUp) {
    int routes = 0, intoPool = 0, overPads = 0, offRamps = 0, boosted = 0;
    // One track rarely has every kind of route, so the counts are gathered over twelve.
    for (const int seed : {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12}) {
        const Track track(seed);
        SkyRoutePlanSettings settings = FiveRoutes();
        settings.airItems = {Booster(1.5f)};
        const SkyRoutePlan plan = track.Plan(settings);
        EXPECT_LE(plan.coinCount, 50);
        EXPECT_LE(plan.gemCount, 1);
        // The totals have to match what really hangs along the routes after all caps.
        EXPECT_EQ(plan.coinCount + plan.gemCount + plan.powerUpCount, plan.GetItemCount());
        for (const auto& route : plan.routes) {
            const std::vector<float> nearest = FlyPast(*route, track);
            for (size_t i = 0; i < nearest.size(); ++i)
                EXPECT_LE(nearest[i], track.rules.skyPickupRadius)
                    << seed << ", thing " << i << " of " << SkyRoutePlayerLog::DescribeRoute(*route, -1, plan);
            ++routes;
            intoPool += route->kind == ESkyRouteKind::POOL;
            overPads += !route->padHits.empty();
            offRamps += route->isRampLaunch;
            boosted += !route->airEvents.empty();
        }
    }
    // The checks above say nothing about kinds of route that do not occur, so each kind has to
    // turn up a few times.
    EXPECT_GE(routes, 20);
    EXPECT_GE(intoPool, 2);
    EXPECT_GE(overPads, 2);
    EXPECT_GE(offRamps, 4);
    EXPECT_GE(boosted, 2);
}

// Writes the counts, scores, items and arc points of a plan as one text. Two plans can then be
// compared as a whole, and a difference shows up in the test's output.
std::string Describe(const SkyRoutePlan& plan, bool withAirItems = true) {
    std::string text = ToText(float(plan.coinCount));
    // The rejections belong to it as well: they show whether the search itself took the same way.
    for (const int count : plan.rejectionCounts) text += Format(" {0}", count);
    const auto add = [&](Vector3 at) { text += Format(" {0} {1} {2}", at.x, at.y, at.z); };
    for (const auto& route : plan.routes) {
        text += "\n" + SkyRoutePlayerLog::DescribeRoute(*route, -1, plan) +
                Format(" {0} {1}", route->score, route->arcLength);
        for (const SkyRouteItem& item : route->items) add(item.position);
        for (const Vector3& point : route->neutralArc) add(point);
        if (withAirItems) text += Format(" {0} {1}", route->airItems.size(), route->airEvents.size());
    }
    return text;
}

TEST(SkyRoutePlannerTest, ASeedGivesOnePlan) {
    const Track track(5);
    SkyRoutePlanSettings settings = FiveRoutes();
    settings.shapeRoutesEnabled = true;
    settings.shapeSize = 45;
    settings.airItems = {Booster(1.3f)};
    const std::string plan = Describe(track.Plan(settings, 9));
    EXPECT_EQ(Describe(track.Plan(settings, 9)), plan);
    // Guards against a planner that repeats its plans only because it ignores the seed.
    EXPECT_NE(Describe(track.Plan(settings, 10)), plan);
}

// A booster that stops every flight is tried on each route. The same item without a place for it changes nothing.
TEST(SkyRoutePlannerTest, AFlightThatFailsLeavesNoTrace) {
    const Track track(5);
    SkyRoutePlanSettings stopping = FiveRoutes(), placeless = FiveRoutes();
    stopping.airItems = placeless.airItems = {Booster(0.001f)};
    // At a thousandth of the speed for 60 s the rider hardly gets forward, so flights with this
    // item cannot reach their goal.
    stopping.airItems[0].effects[0].duration = 60;
    // No launch is ever this far along, so the item is not tried at all.
    placeless.airItems[0].minLaunchDistance = Infinity;
    const SkyRoutePlan plan = track.Plan(stopping);
    int refused = 0;
    for (const int count : plan.airRefusalCounts) refused += count;
    // Shows that the booster was really tried and refused. Otherwise the comparison below would
    // prove nothing.
    EXPECT_GE(refused, 2);
    // Both plans use the same seed. They agree only if a refused try leaves neither a changed
    // route nor a shifted row of random draws behind.
    EXPECT_EQ(Describe(plan), Describe(track.Plan(placeless)));
}

TEST(SkyRoutePlannerTest, SettingsAndTheDebugMenuDecide) {
    const Track track(5);
    SkyRoutePlanSettings settings = FiveRoutes();
    settings.shapeRoutesEnabled = true;
    settings.shapeSize = 20;
    // Reads the settings anew at each call, so the changes below take effect without another
    // lambda.
    const auto shapes = [&] { return track.Plan(settings).shapeRouteCount; };
    const int usual = shapes();
    EXPECT_TRUE(usual >= 1 && usual <= track.rules.maxShapeRoutesPerLevel) << usual;
    settings.shapeTutorialSuppressed = true;
    EXPECT_EQ(shapes(), 0);
    // The tutorial still suppresses shapes here, so this shows that the debug menu goes before it.
    settings.debug.ForceMode = ESkyForceMode::SHAPES;
    EXPECT_GE(shapes(), usual);

    // Starts afresh, which also takes back the forced mode and the shapes.
    settings = FiveRoutes();
    settings.blockPowerUps = true;
    EXPECT_EQ(track.Plan(settings).powerUpCount, 0);
    settings.isReviewMode = true;
    const SkyRoutePlan review = track.Plan(settings);
    // A review shows more routes than the limit of 5 in the settings allows.
    EXPECT_GT(review.routes.size(), 5u);
    EXPECT_THAT(review.routes.front()->debugInfo, testing::HasSubstr("launch L0 s="));
    // The review has to be off again, because it does not keep to the quantity that is tested
    // next.
    settings.isReviewMode = false;
    settings.minQuantity = settings.maxQuantity = 0;
    EXPECT_EQ(track.Plan(settings).routes.size(), 0u);
}

// The routes are tuned to how riders jump in the game.
TEST(SkyRoutePlannerTest, RealJumpsFollowThePlannedArc) {
    // Without gaps and pads the rider meets nothing that would bend a plain jump.
    const Track track(5, 0);
    track.ride.Start();
    CharController& rider = Ride::Player();
    for (const float place : {300.0f, 700.0f, 1300.0f}) {
        rider.ReviveCharacter(place, false);
        for (int i = 0; i < 30; ++i) track.ride.Frame();
        // Place and direction are taken before the jump, since the planner knows only the slide
        // and not the velocity a rider really gets.
        const Vector3 from = rider.GetCurrentPosition();
        const Vector3 ahead = rider.pathFollower->Owner().Forward();
        FlightArcSimulator planned(track.arcParams);
        planned.Reset(from, SkyRouteJumpLaunchModel::GetLaunchVelocity(ahead, track.rules), ESkyArcMode::NEUTRAL);
        std::vector<Vector3> arc;
        for (int i = 0; i < 200; ++i) arc.push_back(planned.Step());
        rider.ForceControlJump();
        float farthest = 0;
        for (int i = 0; i < 150; ++i) {
            track.ride.Frame();
            if (rider.IsOnTube()) break;
            float nearest = Infinity;
            // Compares with the whole arc and not with one step of it. Only the path has to agree,
            // not the moment at which the rider gets to each point.
            for (const Vector3& point : arc) nearest = Min(nearest, Distance(point, rider.GetCurrentPosition()));
            farthest = Max(farthest, nearest);
        }
        // Half the pickup radius leaves the other half for the distance between an item and the
        // planned arc.
        EXPECT_LT(farthest, track.rules.skyPickupRadius / 2) << place;
    }
}

}  // namespace
