// What stands on the track, ridden into by the player.
#include "tests/support/Ride.h"

#include "engine/data/Assets.h"
#include "engine/picture/Mesh.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/space/Collider.h"
#include "game/presentation/effects/FxObject.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/mechanics/MovingObstacles.h"
#include "game/race/flow/mechanics/NearTubeSpawnManager.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/ObstacleController.h"
#include "game/race/track/PathFollowerUtils.h"
#include "game/race/track/PendulumObstacleController.h"
#include "game/race/track/RaceGemManager.h"
#include "game/race/track/TubeSceneController.h"

#include <gtest/gtest.h>

using namespace flumeway;
using namespace engine;

namespace {

constexpr int CutTubes = 2, BouncePads = 16;  // level mechanics

TEST(Props, WhoDoesNotSteerOverAGapLandsOnTheSideOfTheNextSlide) {
    const Ride ride(684, 1.0f / 60, CutTubes);
    ride.Start();
    const TubeList& tubes = LevelManager::Instance()->Tubes();
    const auto gap = std::find_if(tubes.begin(), tubes.end(), [](const auto& tube) { return tube->isCutTube; });
    ASSERT_NE(gap, tubes.end());
    CharController& player = Ride::Player();
    player.SetFollowOffset((*gap)->DistanceFromStart() + 10);
    ride.Until([&] { return player.GetCharacterStatus() != CharacterStatus::OnTube; }, 10);
    ride.Until([&] { return player.GetCharacterStatus() == CharacterStatus::OnTube || !player.CharacterAlive(); }, 10);
    const Ref<TubeSceneController> next = *std::next(gap);
    EXPECT_EQ(player.pathFollower->CurrentSpline(), next);
    EXPECT_NEAR(Ride::Distance(), next->DistanceFromStart() + 25, 15) << "where the slide is wide";
    EXPECT_GT(Abs(player.GetCurrentRotation()), 30) << "a perfect landing takes steering";
}

// On the track's spline, looking the way that riders travel.
Pose OnTrack(float distance) {
    const PathFollowerUtils::Place place = PathFollowerUtils::FindTube(distance);
    const SplineCurve& curve = place.tube->splineComputer->Curve();
    return PoseOn(curve, curve.PercentAt(distance - place.distanceBefore), SplineDirection::Forward);
}

// A copy of a template as obstacles are placed: on the floor of the slide, that far ahead of the player.
SceneObject& PutAhead(const char* address, float distance) {
    constexpr float Floor = 1.69f;  // below the spline
    const Pose pose = OnTrack(Ride::Distance() + distance);
    SceneObject& thing =
        Copy(*Assets::Template(address), pose.position - pose.rotation * Vector3::Up() * Floor, pose.rotation);
    thing.SetParent(&PathFollowerUtils::FindTube(Ride::Distance() + distance).tube->Owner());
    return thing;
}

struct OnTheSlide : testing::Test {
    OnTheSlide() {
        ride.Start();
        player.SetFollowOffset(170);
        ride.Frame();
    }
    const Ride ride{684, 1.0f / 60, BouncePads};
    CharController& player = Ride::Player();
};

// How far from a place the nearest running effect of that name is.
float DistanceToEffect(std::string_view name, Vector3 place) {
    float least = Infinity;
    for (const Ref<FxObject>& effect : Scenes::FindComponents<FxObject>())
        if (effect->IsSpawned() && effect->Owner().Name().starts_with(name))
            least = Min(least, Distance(effect->Owner().Position(), place));
    return least;
}

// Neither is seen where its root stands.
TEST_F(OnTheSlide, GemsAndObstaclesBurstWhereTheyAreSeen) {
    RaceGemController& gem = *Copy(*RaceGemManager::Instance()->raceGemTemplate).GetComponent<RaceGemController>();
    gem.Init();
    ride.Frame();
    gem.Collect();
    EXPECT_LT(DistanceToEffect("Gem burst", gem.visualObject->Position()), 1.2f);

    ObstacleController& ball = *PutAhead("track/obstacles/Spiky ball left", 25).GetComponent<ObstacleController>();
    ball.BreakObstacle(nullptr);
    EXPECT_LT(DistanceToEffect("Obstacle break", ball.VisualContainer->Position()), 1.2f);
}

TEST_F(OnTheSlide, ThePendulumBumps) {
    SceneObject& pendulum = PutAhead("track/obstacles/Pendulum", 25);
    pendulum.GetComponent<PendulumObstacleController>()->maxAngle = 0;  // always in the middle
    ride.Until([&] { return player.CharacterInteractionStatus() == CharInteractionStatus::BumpedToRight; }, 3);
    EXPECT_LT(Distance(player.GetCurrentPosition(), pendulum.Position()), 4);
}

TEST_F(OnTheSlide, BladesBreakOnceAndTurnByTheRaceClock) {
    SceneObject& wheel = PutAhead("track/obstacles/Paddle wheel", 25);
    wheel.SetLocalRotation(wheel.LocalRotation() * Quaternion::Euler(0, 90, 0));
    MovingObstacleBlades& blades = *wheel.GetComponent<MovingObstacleBlades>();
    blades.Initialize(0);
    int hits = 0;
    EventBus::OnWallHit.Add([&] { ++hits; });
    ride.Until([&] { return hits > 0; }, 3);
    const Ref<BoxCollider> upright = blades.bladesInfo[0].collider;
    EXPECT_TRUE(upright->GetComponent<MovingObstacleSingleBlade>()->IsBroken());
    Loop::RunFrames(30, 1.0f / 60);
    EXPECT_FALSE(upright->IsEnabled()) << "it stands above the hub, but it is broken";
    EXPECT_EQ(hits, 1);

    blades.Initialize(-1);
    Loop::RunFrame(1.0f / 60);
    const Quaternion turned = Quaternion::Euler(-36 * RaceDeterminism::FrameTime(), 0, 0);
    EXPECT_LT(Angle(blades.anchor->LocalRotation(), turned), 0.1f);
}

TEST_F(OnTheSlide, PadsThrowUpWhoFallsOnThemAndLeaveSlidesFree) {
    const Ref<SceneObject> inTheWay = &PutAhead("track/props/Bounce pad", 40);
    Loop::RunFrames(10, 1.0f / 60);
    EXPECT_FALSE(inTheWay) << "a slide runs through it";

    SceneObject& whale = PutAhead("track/obstacles/Jet stream", 25);
    whale.SetPosition(whale.Position() - whale.Right() * 2.6f);
    ride.Until([&] { return player.GetCharacterStatus() != CharacterStatus::OnTube; }, 3);
    const auto fallen = [&, before = Infinity]() mutable {
        return std::exchange(before, player.GetCurrentPosition().y) > player.GetCurrentPosition().y;
    };
    ride.Until(fallen, 5);
    Copy(*Assets::Template("track/props/Bounce pad"), player.GetCurrentPosition() - Vector3(0, 1, 0), Quaternion());
    const float height = player.GetCurrentPosition().y;
    ride.Until([&] { return player.GetCurrentPosition().y > height + 4; }, 2);

    Loop::RunFrames(60, 1.0f / 60);
    const std::vector<Ref<SceneObject>>& beside = NearTubeSpawnManager::Instance()->SpawnedObjects();
    EXPECT_FALSE(beside.empty());
    EXPECT_EQ(std::count(beside.begin(), beside.end(), nullptr), 0) << "those beside the slide stay";
}

TEST_F(OnTheSlide, PickupsThatThePlayerPassedComeAgain) {
    const Ref<CollectableController> gem =
        Copy(*Assets::Template("track/pickups/CollectableGem")).GetComponent<CollectableController>();
    gem->Setup(20, 2, 10);
    const float track = player.pathFollower->SequenceTotalLength();
    // The player's place, and where the gem is afterwards, in percent of the track.
    for (const auto& [here, there] : {std::pair{0.205f, 0.0f}, {0.212f, 0.3f}, {0.32f, 0.4f}, {0.42f, 0.4f}}) {
        player.SetFollowOffset(track * here);
        Loop::RunFrames(5, 1.0f / 60);
        EXPECT_LT(Distance(gem->Owner().Position(), there > 0 ? OnTrack(track * there).position : Vector3()), 5)
            << here;
    }
    int told = 0;
    gem->onCollected = [&](Ref<CollectableController>) { ++told; };
    gem->Collect();
    gem->Collect();
    EXPECT_EQ(told, 1);
    Loop::RunFrames(15, 1.0f / 60);
    EXPECT_FALSE(gem) << "it shrank away";
}

TEST_F(OnTheSlide, WithTheFirstGemAllOthersGo) {
    const auto put = [] {
        return Copy(*Assets::Template("track/pickups/CollectableGem")).GetComponent<CollectableController>();
    };
    const Ref<CollectableController> taken = put(), left = put();
    player.PickupGem(taken, 1);
    Loop::RunFrames(15, 1.0f / 60);
    EXPECT_FALSE(left);
    bool isSent = false;
    ride.Until([&] {
        isSent |= !RaceGemManager::Instance()->CurrentGems.empty();
        return RaceDeterminism::Time() > RaceGemManager::Instance()->spawnTimeMinMax.y + 1;
    });
    EXPECT_FALSE(isSent);
}

TEST_F(OnTheSlide, AWallsVolumeIsToldAndARoofThrowsOff) {
    int walls = 0;
    EventBus::OnWallAvoid.Add([&] { ++walls; });
    for (const auto& [tag, ahead] : {std::pair("WallAvoid", 20.0f), {"roof", 40.0f}}) {
        SceneObject& volume = SceneObject::Create(tag);
        volume.SetTag(tag);
        volume.SetPosition(OnTrack(Ride::Distance() + ahead).position);
        BoxCollider& box = volume.AddComponent<BoxCollider>();
        box.SetSize({8, 8, 8});
        box.SetTrigger(true);
    }
    const float start = Ride::Distance();
    ride.Until([&] { return !player.IsOnTube(); }, 3);
    EXPECT_NEAR(Ride::Distance() - start, 35, 5);
    EXPECT_EQ(walls, 1);
}

void PutWhaleAhead(float distance) {
    SceneObject& whale = PutAhead("track/obstacles/Jet stream", distance);
    whale.SetPosition(whale.Position() - whale.Right() * 2.6f);  // it swims to the right, the player in the middle
}

TEST_F(OnTheSlide, TheWhaleThrowsRidersUp) {
    PutWhaleAhead(25);
    ride.Until([&] { return player.GetCharacterStatus() != CharacterStatus::OnTube; }, 3);
    const float height = player.GetCurrentPosition().y;
    ride.Until([&] { return player.GetCurrentPosition().y > height + 3; }, 2);
}

TEST_F(OnTheSlide, WhoComesBackBesideTheWhaleIsNotThrownAgain) {
    PlayerController::Instance()->GameOver(false);
    GameManager::Instance()->DoRevive(true, true);
    PutWhaleAhead(8);
    const float revived = Ride::Distance();
    ride.Until([&] { return Ride::Distance() > revived + 20 || !player.IsOnTube(); }, 2);
    EXPECT_TRUE(player.IsOnTube());
}

// What something takes up across the slide.
struct Span {
    float left = Infinity, right = -Infinity;

    void Add(float x) {
        left = Min(left, x);
        right = Max(right, x);
    }
};

Span SeenAtRidersHeight(const SceneObject& thing) {
    Span seen;
    for (const Ref<MeshRenderer>& renderer : thing.FindAllBelow<MeshRenderer>())
        for (const Vector3& vertex : renderer->mesh->Data().vertices)
            if (const Vector3 place = renderer->Owner().World().Point(vertex); place.y > 0.2f && place.y < 2.2f)
                seen.Add(place.x);
    return seen;
}

TEST_F(OnTheSlide, ObstaclesStandWhereTheyAreHit) {
    for (const char* name : {"Side left", "Side right", "Roller", "Spinner", "Spiky ball", "Spiky ball left",
                             "Spiky ball right", "Jet stream", "Paddle wheel"}) {
        const SceneObject& obstacle = Copy(*Assets::Template("track/obstacles/" + std::string(name)), {}, {});
        Span hit;
        for (const Ref<BoxCollider>& box : obstacle.FindAllBelow<BoxCollider>())
            for (const float side : {-0.5f, 0.5f}) hit.Add((box->Owner().Position() + box->Size() * side).x);
        const Span seen = SeenAtRidersHeight(obstacle);
        EXPECT_NEAR(seen.left, hit.left, 0.5f) << name;
        EXPECT_NEAR(seen.right, hit.right, 0.5f) << name;
    }
}

}  // namespace
