#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/input/Screen.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"
#include "game/debug/player/Hand.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/TutorialSlowMotion.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/CameraFOVAdjustment.h"
#include "game/presentation/camera/ClosedTubeOrbit.h"
#include "game/presentation/camera/FovManager.h"
#include "game/presentation/camera/RigGlide.h"
#include "game/presentation/effects/FoamCurtain.h"
#include "game/race/track/PoolController.h"
#include "game/race/track/TubeSceneController.h"
#include "game/ui/loading/LoadingView.h"
#include "tests/support/Ride.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;

namespace {

struct CameraTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Time::UseManualClock(0);
        Graphics::Start();
        Assets::Mount("content");
        Screen::Set(1080, 1920);
        FeatureManager::Start("defaults");
    }
    void TearDown() override { Loop::Restart(); }
    static CameraController& Rig() {
        return *Copy(*Assets::Template("variants/CameraController")).GetComponent<CameraController>();
    }
};

TEST_F(CameraTest, TurnsAboutClosedTubes) {
    const Vector3 ahead = Vector3::Forward();
    EXPECT_NEAR(ClosedTubeOrbit::RiderAngle({0, -2, 5}, ahead, 7), 0, 1e-3);
    EXPECT_NEAR(ClosedTubeOrbit::RiderAngle({2, 0, 0}, ahead, 7), 90, 1e-3);
    EXPECT_NEAR(ClosedTubeOrbit::RiderAngle({-2, 0, 0}, ahead, 7), -90, 1e-3);
    EXPECT_EQ(ClosedTubeOrbit::RiderAngle({0, 0, 3}, ahead, 7), 7) << "on the axis there is no angle";
    EXPECT_TRUE(NearlyEqual(ClosedTubeOrbit::OrbitAround({0, -1, 0}, {0, 0, 0}, ahead, 90), Vector3(1, 0, 0)));
}

// As where a slide splits into lanes.
TEST_F(CameraTest, GlidesToAPlaceThatLeapsAside) {
    constexpr float Ride = 0.6f, Leap = 4;  // metres; the first in each step
    RigGlide glide;
    Vector3 place, at;
    for (int step = 0; step < 100; ++step) {
        Loop::RunFrame(0.02f);
        place += Vector3(step == 20 ? Leap : 0, 0, Ride);
        const Vector3 before = std::exchange(at, glide.Stay(place));
        if (step > 0) EXPECT_LT(Abs(at.x - before.x), Leap / 8) << step;
        EXPECT_NEAR(at.z, place.z, 1e-3f) << step;
    }
    EXPECT_NEAR(at.x, Leap, 0.1f);
}

TEST_F(CameraTest, ShakesLeaveNothingBehind) {
    CameraController& rig = Rig();
    const Ref<SceneObject> lens = &rig.camera->Owner();
    Loop::RunFrame(0.02f);
    const Vector3 still = lens->LocalPosition();
    rig.ShakeCameraOnImpact(0, 1, 10);
    rig.ShakeCameraOnImpact(0.3f, 0.5f, 10);
    bool moved = false;
    for (int i = 0; i < 30; ++i) {
        Loop::RunFrame(0.02f);
        moved |= !NearlyEqual(lens->LocalPosition(), still);
    }
    EXPECT_TRUE(moved);
    EXPECT_TRUE(NearlyEqual(lens->LocalPosition(), still));
}

TEST_F(CameraTest, AimsAtAPoint) {
    CameraController& rig = Rig();
    rig.FocusOnTarget({0, 0, 0});
    EXPECT_NEAR(rig.camera->Owner().Position().y, 2.226, 1e-3);
    EXPECT_NEAR(rig.camera->Owner().Position().z, -9.063, 1e-3);
    const LogCapture log;
    rig.StartCamera();
    EXPECT_TRUE(log.Has("SetLevelStartView called before camera target was set"));
}

TEST_F(CameraTest, FieldOfViewFitsTheScreenAndItsMoments) {
    const std::pair<Vector2, float> screens[] = {
        {{1080, 1920}, 70}, {{1152, 1920}, 70}, {{1440, 1920}, 60}, {{820, 1920}, 75}};
    for (const auto& [size, expected] : screens) {
        Screen::Set(int(size.x), int(size.y));
        CameraController& rig = Rig();
        EXPECT_FLOAT_EQ(rig.cameraFOVAdjustment->TargetFOV(), expected * WideTubeFieldOfView()) << size.x;
        Destroy(&rig.Owner());
    }
    CameraController& rig = Rig();
    Screen::Set(1080, 1920);
    Loop::RunFor(0.1f);
    EXPECT_FLOAT_EQ(rig.camera->fieldOfView, 70 * WideTubeFieldOfView()) << "the window has changed its shape";
    const float rest = rig.cameraFOVAdjustment->TargetFOV();
    const Ref<AnimatedFOVManager> pulses =
        Copy(*Assets::Template("variants/AnimatedFOV")).GetComponent<AnimatedFOVManager>();
    Loop::RunFor(0.1f);
    pulses->DoAnimatedFOV(AnimatedFOVType::Obstacles);  // would stop by itself
    pulses->StopAnimatedFOV();
    Loop::RunFor(1);
    EXPECT_FLOAT_EQ(rig.camera->fieldOfView, rest);
    pulses->DoAnimatedFOV(AnimatedFOVType::Obstacles);
    pulses->DoAnimatedFOV(AnimatedFOVType::Speed_Boost);  // the first one's timer must not end the second
    Loop::RunFor(2);
    EXPECT_FLOAT_EQ(rig.camera->fieldOfView, 84 * WideTubeFieldOfView());
    pulses->Kill();
    Loop::RunFrame(0.02f);
    EXPECT_FLOAT_EQ(rig.camera->fieldOfView, rest);
}

// From the start through flights and roofed slides to the middle of the pool, or to a fall.
void KeepsThePlayerInThePictureWithoutAJolt(bool isChased) {
    constexpr float Step = 0.02f;
    struct Case {
        int seed, mechanics;
        HandStyle hand;
        float mostChange;  // metres per second, in one step; a take-off alone adds 19 to the rider's
    };
    for (const auto& [seed, mechanics, style, mostChange] :
         {Case{7, 0, HandStyle::Idle, 25}, Case{22, 0, HandStyle::Fly, 30}, Case{23, 7, HandStyle::Fly, 30}}) {
        const Ride ride(seed, Step, mechanics);
        *ChaseCameraDebug::ForceOff = !isChased;
        ride.Start();
        const CharController& rider = Ride::Player();
        const Ref<Camera> camera = CameraController::Instance()->camera;
        const Ref<FoamCurtain> foam = Scenes::FindComponent<FoamCurtain>();
        ASSERT_EQ(CameraController::Instance()->ChaseCameraMode(), isChased ? ChaseCameraModes::Chase : "");
        Vector3 before = camera->Owner().Position(), speed;
        int outside = 0;
        float worst = 0, worstAt = 0, seconds = 0;
        // A blow can halt the rider, and a landing across a slide turn him: the camera goes with him.
        Vector3 way = rider.GetForwardVector() * rider.CurrentSpeed();
        float jerk = 0;
        const auto look = [&] {  // when the frame would be drawn
            const Vector3 place = camera->Owner().Position(), now = (place - std::exchange(before, place)) / Step;
            const Vector3 wayNow = rider.GetForwardVector() * rider.CurrentSpeed();
            jerk = Max(jerk / 2, Distance(wayNow, std::exchange(way, wayNow)));
            const float change = (now - std::exchange(speed, now)).Length() - jerk;
            if (foam->IsCovering()) return;  // it hides where the picture is cut
            if (change > worst) worst = change, worstAt = seconds;
            const Vector3 head = camera->WorldToViewport(rider.CharVisualContainer->Position() + Vector3::Up() * 0.8f);
            outside += head.z <= 0 || head.x < 0 || head.x > 1 || head.y < 0 || head.y > 1;
        };
        Hand hand(style);
        const EventToken watching = Loop::Picture().Add(look);
        for (float over = 0; over < 8 && seconds < 200; seconds += Step) {
            hand.Play();
            ride.Frame();
            if (!GameManager::GameStarted()) over += rider.enteredPool() ? Step : 8;
        }
        Loop::Picture().Remove(watching);
        EXPECT_LT(worst, mostChange) << "track " << seed << ", after " << worstAt << " s";
        EXPECT_EQ(outside, 0) << "steps, on track " << seed;
    }
}
TEST(CameraRideTest, KeepsThePlayerInThePictureWithoutAJolt) { KeepsThePlayerInThePictureWithoutAJolt(false); }
TEST(CameraRideTest, ChasesThePlayerWithoutAJolt) { KeepsThePlayerInThePictureWithoutAJolt(true); }

TEST(CameraRideTest, LooksAlongTheSlideFromTheFirstPictureOfARevival) {
    constexpr float Aside = 25;  // degrees
    const Ride ride(7);
    ride.Start();
    Ride::Player().SetFollowOffset(600);
    ride.Until([] { return Ride::Distance() > 640; });
    PlayerController::Instance()->GameOver(false);
    for (int i = 0; i < 120; ++i) ride.Frame();
    SceneObject& rig = CameraController::Instance()->Owner();
    rig.SetLocalEuler({0, rig.LocalEuler().y + 120, 0});  // he fell in another direction
    GameManager::Instance()->DoRevive(true, true);
    const SceneObject &lens = CameraController::Instance()->Lens(), &slide = Ride::Player().pathFollower->Owner();
    int pictures = 0;
    const EventToken watching = Loop::Picture().Add([&] {
        EXPECT_LT(Abs(DeltaAngle(lens.Euler().y, slide.Euler().y)), Aside) << pictures;
        EXPECT_LT(Distance(lens.Position(), Ride::Player().CharVisualContainer->Position()), 12) << pictures;
        ++pictures;
    });
    Loop::RunFrame(0.001f);  // before the next step
    for (int i = 0; i < 30; ++i) ride.Frame();
    Loop::Picture().Remove(watching);
}

TEST(CameraRideTest, KeepsItsHeadWhenTimeSlowsDownInABend) {
    constexpr float Bend = 0.7f;  // degrees in a frame
    const Ride ride(7);
    ride.Start();
    const auto yaw = [] { return CameraController::Instance()->Lens().Euler().y; };
    float before = yaw();
    ride.Until([&] {
        const float last = std::exchange(before, yaw());
        return Abs(DeltaAngle(last, before)) > Bend && Ride::Distance() > 100;
    });
    TimeFactor slow(0.05f, true);
    TutorialSlowMotion::Begin(0.05f, 1);
    const float from = yaw();
    float turned = 0;
    for (float seconds = 0; seconds < 2; seconds += ride.frameSeconds) {
        ride.Frame();
        turned = Max(turned, Abs(DeltaAngle(from, yaw())));
    }
    slow.End();
    TutorialSlowMotion::End();
    EXPECT_LT(turned, 45);
}

TEST(CameraRideTest, StaysWithinThePoolsWallsBelowTheWater) {
    constexpr float Further = 13, Wall = 0.86f;  // metres; of the water's radius
    const Ride ride(3);
    ride.Start();
    Bounds water;
    GameManager::Instance()->poolController->TryGetWaterSurfaceBounds(water);
    SceneObject& body = *Ride::Player().charRigidContainer;
    ride.Until([&] { return Ride::Player().isFinishJump() && body.Position().y < water.center.y + 3; });
    const Vector3 ahead = body.Forward();
    body.SetPosition(body.Position() + Vector3(ahead.x, 0, ahead.z).Normalized() * Further);
    ride.Until([] { return Ride::Player().enteredPool(); });
    float widest = 0;
    for (float seconds = 0; seconds < 5; seconds += ride.frameSeconds) {
        ride.Frame();
        const Vector3 away = CameraController::Instance()->Lens().Position() - water.center;
        if (away.y < 0) widest = Max(widest, Vector3(away.x, 0, away.z).Length());
    }
    EXPECT_GT(widest, 0) << "it went below";
    EXPECT_LT(widest, water.extents.x * Wall);
}

TEST(CameraRideTest, ANewPlayersFirstRaceOpensOnHim) {
    Program::Start({.isHeadless = true, .seed = 7, .profile = "live"});
    StartGame();
    int pictures = 0, outside = 0;
    const EventToken watching = Loop::Picture().Add([&] {
        const Ref<GameManager> game = GameManager::Registered();
        if (!game || !game->GameInitialized || LoadingView::Instance()->IsCovering()) return;
        const Vector3 head = CameraController::Instance()->camera->WorldToViewport(
            Ride::Player().CharVisualContainer->Position() + Vector3::Up() * 0.8f);
        ++pictures;
        outside += head.z <= 0 || head.x < 0 || head.x > 1 || head.y < 0 || head.y > 1;
    });
    for (int frame = 0; frame < 1800 && !GameManager::GameStarted(); ++frame) Loop::RunFrame(1.0f / 60);
    Loop::Picture().Remove(watching);
    Program::End();
    EXPECT_GT(pictures, 60);
    EXPECT_EQ(outside, 0);
}

}  // namespace
