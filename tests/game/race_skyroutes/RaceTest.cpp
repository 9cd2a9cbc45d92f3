// Flight routes in a race: when they hang there, who takes what, and what is told of it.
#include "engine/data/Assets.h"
#include "engine/data/Json.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/space/Collider.h"
#include "game/debug/SkyRoutePilot.h"
#include "game/presentation/world/Surroundings.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/skyroutes/FlyingRouteRules.h"
#include "game/race/skyroutes/SkyAirItem.h"
#include "game/race/skyroutes/SkyAirItemsProvider.h"
#include "game/race/skyroutes/SkyRouteProgressTracker.h"
#include "game/race/skyroutes/SkyRouteTerrainCheck.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/SceneManager.h"
#include "game/sdk/analytics/AnalyticsManager.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "tests/support/Ride.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

std::shared_ptr<const SkyRoutePlan> Plan() { return SceneManager::Instance()->SkyRoutes().Plan(); }

template <class T>
std::vector<Ref<T>> Hanging() {
    const Ref<SceneObject> container = SceneManager::Instance()->Owner().Find("SkyRoutes");
    return container ? container->FindAllBelow<T>(true) : std::vector<Ref<T>>();
}

std::vector<Vector3> PlacesOfPickups() {
    std::vector<Vector3> places;
    for (const Ref<CollectableController>& pickup : Hanging<CollectableController>())
        places.push_back(pickup->Owner().Position());
    return places;
}

void Wait(const Ride& ride, int frames) {
    while (frames-- > 0) ride.Frame();
}

TEST(SkyRouteRaceTest, AllHangsThereFromTheStartAndInTheNextAttemptToo) {
    const Ride ride(5, 1.0f / 60, Gaps | Pads);
    ride.Until([] { return Plan() != nullptr; }, 5);
    EXPECT_THAT(PlacesOfPickups(), IsEmpty()) << "nothing before the race";
    ride.Start();
    Wait(ride, 5);
    const std::shared_ptr<const SkyRoutePlan> plan = Plan();
    const std::vector<Vector3> places = PlacesOfPickups();
    EXPECT_GE(places.size(), 3u);
    EXPECT_EQ(int(places.size()), plan->GetItemCount());

    std::vector<std::string> told;
    TolvexBrumeServices::Get<AnalyticsManager>().EventTracked.Add(
        [&](const AnalyticsEvent& event) { told.push_back(event.name); });
    Hanging<CollectableController>().front()->Collect();
    EventBus::OnRestartLevel.Raise();
    EventBus::OnCountDownStart.Raise();
    EXPECT_THAT(told, ElementsAre("flying_route_entered", "flying_route_ended"));
    Wait(ride, 2);
    EXPECT_THAT(PlacesOfPickups(), IsEmpty());
    EventBus::OnCountDownFinish.Raise();
    Wait(ride, 5);
    EXPECT_EQ(Plan(), plan) << "the same routes";
    EXPECT_EQ(PlacesOfPickups(), places);
}

TEST(SkyRouteRaceTest, WhoFliesThroughABoosterIsFasterForAWhile) {
    const Ride ride(5, 0.02f, Gaps);
    FlyingRoutesDebug::Current().ForceMode = ESkyForceMode::BOOSTERS;
    EventBus::OnLevelGenerated.Raise();
    ride.Until([] { return Plan() != nullptr; }, 5);
    ride.Start();
    Wait(ride, 5);
    const std::vector<Ref<SkyAirItem>> items = Hanging<SkyAirItem>();
    ASSERT_GE(items.size(), 1u);

    CharController& rider = Ride::Player();
    CharacterBody& body = rider.charRigidController->Body();
    rider.ForceControlJump();
    Wait(ride, 20);
    const float before = body.LinearVelocity().XZ().Length();
    body.SetPosition(items.front()->Owner().Position());
    Wait(ride, 3);
    EXPECT_NEAR(body.LinearVelocity().XZ().Length(), before * 1.4f, 0.1f);
    ASSERT_FALSE(rider.IsOnTube());
    body.SetPosition(body.Position() + Vector3{0, 200, 0});
    Wait(ride, 80);
    EXPECT_NEAR(body.LinearVelocity().XZ().Length(), before, 0.1f);
}

TEST(SkyRouteRaceTest, WhereTheRulesGiveAnAirMagnetItDrawsCoinsInFlightOnly) {
    for (const bool isGiven : {true, false}) {
        const Ride ride(5, 0.02f, Gaps);
        ride.Until([] { return Plan() != nullptr; }, 5);
        FlyingRouteRules::Current()->airMagnetEnabled = isGiven;
        FlyingRouteRules::Current()->airMagnetBoxEdge = 25;
        ride.Start();
        Wait(ride, 5);
        CharController& rider = Ride::Player();
        const Ref<SceneObject> magnet = rider.CharVisualContainer->Find("SkyAirMagnetCollider");
        ASSERT_EQ(bool(magnet), isGiven);
        EXPECT_FALSE(magnet && magnet->IsActive()) << "on the slide";

        const std::vector<Ref<CollectableController>> pickups = Hanging<CollectableController>();
        const auto coin = std::ranges::find_if(pickups, [](const auto& one) { return one->Owner().HasTag("coin"); });
        ASSERT_NE(coin, pickups.end());
        const Vector3 outOfReach = (*coin)->Owner().Position() + Vector3{0, 11, 0};
        rider.ForceControlJump();
        Wait(ride, 20);
        for (int i = 0; i < 60; ++i) {
            rider.charRigidController->Body().SetPosition(outOfReach);
            ride.Frame();
        }
        EXPECT_EQ(!*coin, isGiven);
    }
}

// The whole chain: planned on copies, flown by the real rider with its real steering.
TEST(SkyRouteRaceTest, WhoSteersAsPlannedTakesWhatHangsThere) {
    int routes = 0, takenWell = 0;
    for (const int seed : {6, 8, 9, 14}) {
        const Ride ride(seed, 1.0f / 60, Gaps);
        ride.Start();
        Wait(ride, 5);
        CharController& rider = Ride::Player();
        PlayerController::Instance()->IsInvisible = true;  // a flight that misses does not end the race
        const std::shared_ptr<const SkyRoutePlan> plan = Plan();
        for (const auto& route : plan->routes) {
            const size_t before = PlacesOfPickups().size();
            const float launch = SkyRoutePilot::LaunchDistance(*route);
            rider.ReviveCharacter(launch - 12, false);
            ride.Until([&] { return route->isRampLaunch ? !rider.IsOnTube() : Ride::Distance() >= launch; }, 5);
            if (!route->isRampLaunch) rider.ForceControlJump();
            for (int i = 0; i < 300 && !rider.IsOnTube(); ++i) {
                SkyRoutePilot::Steer(*route);
                ride.Frame();
            }
            Wait(ride, 120);
            ++routes;
            takenWell += (before - PlacesOfPickups().size()) * 2 >= route->items.size();
        }
    }
    EXPECT_GE(routes, 5);
    EXPECT_GE(takenWell * 5, routes * 4) << "half of the things and more, on most routes";
}

class Sink final : public IFlyingRouteAnalyticsSink {
public:
    explicit Sink(std::vector<std::string>& told) : told(told) {}
    void Track(std::string_view eventName, const Json& payload) override {
        told.push_back(std::string(eventName) + " " + payload.ToText());
    }
    std::vector<std::string>& told;
};

TEST(SkyRouteRaceTest, TheAnalyticsAreToldOfRoutesThatWereFlown) {
    SkyRoutePlan plan(7, 5, 1);
    for (int i = 0; i < 2; ++i) {
        plan.routes.push_back(std::make_shared<SkyRoute>());
        plan.routes.back()->landingPosition = {0, 0, 100};
        plan.routes.back()->exitForward = Vector3::Forward();
        plan.routes.back()->items.resize(4);
        plan.routes.back()->airItems = {{.itemIndex = 3}};
    }
    std::vector<std::string> told;
    const auto analytics = std::make_shared<FlyingRouteAnalytics>(std::make_unique<Sink>(told), 7, 5, 0, 1);
    const auto tracker = std::make_shared<SkyRouteProgressTracker>(analytics, CancelToken());
    analytics->TrackSpawned(plan);
    analytics->TrackSpawned(plan);
    analytics->OnItemCollected(1, 2);
    analytics->OnItemCollected(1, 3);
    tracker->OnAirItemTriggered(0, 0);
    tracker->Tick(true, {0, 0, 99});
    EXPECT_EQ(told.size(), 3u) << "the route goes on";
    tracker->Tick(true, {0, 0, 101});
    analytics->OnItemCollected(1, 0);
    tracker->EndOpenRoutes();
    EXPECT_THAT(told, ElementsAre(HasSubstr("\"air_items_spawned\":\"item_3:2\""),
                                  HasSubstr("flying_route_entered {\"route_seed\":7,\"level_seed\":5,\"cup_index\":0"),
                                  HasSubstr("flying_air_item_triggered"), HasSubstr("\"items_collected\":2")));
    EXPECT_TRUE(tracker->HasOpenRoutes()) << "nobody entered the first one";
}

TEST(SkyRouteRaceTest, ARouteThroughTerrainIsDropped) {
    const Ride ride(5);
    ride.Until([] { return Plan() != nullptr; }, 5);
    SkyRoutePlan plan = *Plan();
    ASSERT_GE(plan.routes.size(), 2u);
    const std::shared_ptr<SkyRoute> blocked = plan.routes.front();
    SceneObject& rock = SceneObject::Create("Rock");
    rock.SetLayer(Layers::Find("Terrain"));
    rock.SetPosition(blocked->neutralArc[blocked->neutralArc.size() / 2]);
    rock.AddComponent<BoxCollider>().SetSize({4, 4, 4});
    SkyRouteTerrainCheck::RemoveBlockedRoutes(plan, LayerMask::Of({"Terrain"}));
    EXPECT_EQ(plan.routes.size(), Plan()->routes.size() - 1);
    EXPECT_THAT(plan.routes, testing::Not(testing::Contains(blocked)));
    EXPECT_EQ(plan.coinCount, Plan()->coinCount - CountItems(blocked->items, ESkyItemType::COIN));
}

TEST(SkyRouteRaceTest, AGiantGivesWayToARoute) {
    const Ride ride(5);
    ride.Until([] { return Plan() != nullptr; }, 5);
    const auto standing = [&] {
        const Ref<Surroundings> scenery = Scenes::FindComponent<Surroundings>();
        scenery->SetEnabled(false);  // so that it is laid anew
        scenery->SetEnabled(true);
        Wait(ride, 30);
        std::vector<Vector3> places;
        for (SceneObject* const thing : Scenes::FindObject("Things")->Children())
            if (thing->IsActive() && thing->Name().find("giant") != std::string::npos)
                places.push_back(thing->Position());
        return places;
    };
    std::vector<Vector3> giants = standing();
    ASSERT_GE(giants.size(), 12u);
    Plan()->routes.front()->neutralArc.push_back(giants.back() + Vector3(10, -60, 0));  // through its stem
    giants.pop_back();
    EXPECT_EQ(standing(), giants);
}

TEST(SkyRouteRaceTest, SceneryThatAFreeFlightMeetsOpensUntilItIsPassed) {
    const Ride ride(5);
    ride.Start();
    PlayerController::Instance()->IsInvisible = true;  // a flight that misses does not end the race
    Ride::Player().ForceControlJump();
    Wait(ride, 20);
    const SceneObject& flyer = *Ride::Player().charRigidContainer;
    for (const char* const kind : {"giant", "boat"}) {
        const auto& things = Scenes::FindObject("Things")->Children();
        const auto thing = std::ranges::find_if(things, [&](const SceneObject* one) {
            return one->IsActive() && one->Name().find(kind) != std::string::npos;
        });
        ASSERT_NE(thing, things.end()) << kind;
        const Ref<Renderer> renderer = (*thing)->FindBelow<Renderer>();
        const Ref<Material> solid = renderer->GetMaterial();
        const auto isSolidFrom = [&](Vector3 away) {
            Ride::Player().charRigidController->Body().SetPosition((*thing)->Position() + away);
            Wait(ride, 10);
            return renderer->GetMaterial() == solid;
        };
        EXPECT_FALSE(isSolidFrom({0, 5, 0})) << kind;
        EXPECT_TRUE(isSolidFrom({0, 200, 0})) << kind;
        EXPECT_FALSE(isSolidFrom(Vector3(0, 5, 0) - flyer.Forward() * 45)) << kind << ": he flies into it";
        EXPECT_TRUE(isSolidFrom({0, 200, 0})) << kind;
        EXPECT_TRUE(isSolidFrom(Vector3(0, 5, 0) + flyer.Forward() * 90)) << kind << ": it is behind him";
    }
}

TEST(SkyRouteRaceTest, AirItemsWithMistakesAreRefused) {
    const auto fault = [](const std::string& items) {
        std::string reason;
        const Ref<SkyAirItemsConfiguration> parsed =
            SkyAirItemsProvider::TryParse("{\"items\": [" + items + "]}", reason);
        if (parsed) Destroy(parsed);
        return reason;
    };
    const std::string effects = "\"effects\": [{\"kind\": \"SPIN\", \"multiplier\": 0}]";
    EXPECT_EQ(fault("{\"id\": \"a\", " + effects + "}"), "");
    EXPECT_EQ(fault(""), "items is empty");
    EXPECT_EQ(fault("{\"id\": \"a\", " + effects + "}, {\"id\": \"a\", " + effects + "}"), "items[1] repeats the id a");
    EXPECT_EQ(fault("{\"id\": \"a\", \"slot\": \"middle\", " + effects + "}"), "items[0] a: unknown slot 'middle'");
    EXPECT_EQ(fault("{\"id\": \"a\"}"), "items[0] a: has no effects");
    EXPECT_EQ(fault("{\"id\": \"a\", \"effects\": [{\"multiplier\": 0}]}"),
              "items[0] a: effects[0] FLIGHT_SPEED needs a multiplier and a duration above 0");
    EXPECT_EQ(fault("null"), "items[0] is null");
    EXPECT_EQ(fault("{\"id\": \"a\", \"effects\": [null]}"), "items[0] a: effects[0] is null");
    EXPECT_EQ(fault("{"), "not valid JSON");

    std::vector<std::string> reports;
    SkyAirItemsProvider::SetErrorCallback([&](const std::string& message) { reports.push_back(message); });
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(SkyAirItemsProvider::Get("{}"));
    EXPECT_THAT(reports, ElementsAre("AirItemsJson rejected: items is empty")) << "once for each text";
    SkyAirItemsProvider::SetErrorCallback(nullptr);
}

TEST(SkyFlockTest, BirdsFlapUntilTheyAreScatteredOutwardsAndUp) {
    const Ride ride(5);
    SceneObject& item = Copy(*Assets::Template("track/sky/Air obstacle"));
    const Ref<SceneObject> flock = item.Find("Flock"), bird = flock->Child(1);
    const Vector3 rest = bird->LocalPosition();
    ride.Until([&] { return bird->LocalPosition().y > rest.y + 0.1f; }, 1);
    const Vector3 from = bird->LocalPosition();
    item.Find("Break")->SetActive(true);
    ride.Until([&] { return !flock->IsActive(); }, 1);
    const Vector3 way = (bird->LocalPosition() - from) * flock->WorldScale().x;
    EXPECT_NEAR(way.Length(), 6, 0.05f);
    EXPECT_TRUE(way.y > 4 && way.x * rest.x > 0);
    EXPECT_LT(bird->Child(0)->LocalScale().x, 0.1f);
}

}  // namespace
