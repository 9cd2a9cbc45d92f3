// The player's finger and what the player is told.
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/interface/Canvas.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RiderRecords.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/GameInputManager.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/track/PoolController.h"
#include "game/ui/VirtualJoystick.h"
#include "game/ui/notifications/InGameNotificationManager.h"
#include "game/ui/notifications/NotifInfo.h"
#include "tests/support/Ride.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;
using testing::ElementsAre;

namespace {

// Keeps the text of each notification in order of arrival, repeats included, so that a test can
// compare the whole list.
class HeardNotifications : public NotificationViewBase {
    COMPONENT_TYPE(HeardNotifications, NotificationViewBase)

public:
    void NewNotif(const NotifInfo& info) override { heard.push_back(info.Text()); }
    std::vector<std::string> heard;
};
FIELDS(HeardNotifications)

TEST(PlayerTest, CoinsAreAnnouncedAndAddUpWithinAFlight) {
    const Ride ride(5);
    auto& notifications = SceneObject::Create("Notifications").AddComponent<InGameNotificationManager>();
    auto& view = notifications.Owner().AddComponent<HeardNotifications>();
    notifications._newNotificationView = &view;
    ride.Start();
    PlayerController& player = *PlayerController::Instance();
    // False leaves a coin out of the flight's sum. The next two add up to 1 and then 1 + 2 = 3.
    // Landing ends that sum, so the last coin is announced as 1, not as 4.
    player.CoinCollect(1, false);
    player.CoinCollect(1, true);
    player.CoinCollect(2, true);
    player.CharacterLanded(true, true);
    player.CoinCollect(1, true);
    EXPECT_THAT(view.heard, ElementsAre(" +1", "Flight coins +1", "Flight coins +3", "Flight coins +1"));
}

// Rides to the finish jump, pushes the body into the water, and returns the bonus coins gained in
// between. offMiddle is how far from the middle, measured level, he may be when he starts to drop.
double BonusForDive(float offMiddle) {
    const Ride ride(5);
    ride.Start();
    ride.Until([] { return Ride::Player().isFinishJump(); });
    const ScoreManager& score = *ScoreManager::Instance();
    // Read only once the finish jump has begun, so that bonus coins from the ride before it don't
    // count.
    const double before = score.CurrentGameBonusCoins();
    CharRigidController& body = *Ride::Player().charRigidController;
    ride.Until(
        [&] {
            // The velocity is set anew in each frame until he is in the water. From 4 to the side
            // it is 12 sideways and 6 up, and it slows sideways as he nears the middle. Within
            // offMiddle he falls straight down at 10.
            const Vector3 way =
                GameManager::Instance()->poolController->PoolWater->Position() - body.Owner().Position();
            if (!Ride::Player().enteredPool())
                body.Body().SetLinearVelocity(way.XZ().Length() > offMiddle ? Vector3{way.x, 2, way.z} * 3
                                                                            : Vector3{0, -10, 0});
            return Ride::Player().enteredPool();
        },
        20);
    return score.CurrentGameBonusCoins() - before;
}

TEST(PlayerTest, WhoDivesIntoThePoolsMiddleEarnsABonusOnce) {
    // Compared for equality, so a bonus paid twice before the dive is over would fail as 10.
    for (const float offMiddle : {1.0f, 0.1f}) EXPECT_EQ(BonusForDive(offMiddle), 5) << offMiddle << " m";
}

TEST(PlayerTest, ADragIsADirectionFromWhereItBegan) {
    const Ride ride(5);
    const Ref<GameInputManager> input = GameInputManager::Instance();
    // The frame between moving and reading lets the manager take in the new place.
    const auto direction = [&](Vector2 finger) {
        Input::Move(finger);
        ride.Frame();
        return Vector2{input->TouchDirectionX, input->TouchDirectionY};
    };
    // Both turns put the finger at the same share of the screen: 30 of 960 pixels, then 60 of
    // 1920. The direction has to be equal, whatever the number of pixels.
    for (const int sharpness : {1, 2}) {  // a thumb of the same way
        Screen::Set(540 * sharpness, 960 * sharpness);
        Input::Press(Vector2(250, 250) * float(sharpness));
        ride.Frame();
        EXPECT_EQ(direction(Vector2(250, 220) * float(sharpness)), Vector2(0, -0.8f)) << sharpness;
        Input::Release();
        ride.Frame();
    }
    // From here the screen is still the 1080 by 1920 of the loop's last turn. That is why 60
    // pixels down give -0.8 below, as 30 did on the small one.
    Input::Press({500, 500});
    ride.Frame();
    EXPECT_EQ(direction({500, 495}), Vector2(0, 0)) << "too short to count";
    EXPECT_EQ(direction({500 - 216, 900}), Vector2(-0.5f, 1));
    // The next drag still counts from (500, 500), where the first finger went down. Counted from
    // (100, 100) it would point up and to the side.
    Input::Press({100, 100}, 1);
    ride.Frame();
    EXPECT_EQ(direction({500, 440}), Vector2(0, -0.8f)) << "a second finger takes nothing over";
    Input::Release();
    ride.Frame();
    ride.Frame();
    EXPECT_FALSE(input->IsTouchActive());
    EXPECT_EQ(input->TouchDirectionY, 0);
}

TEST(PlayerTest, AFingerSteersNothingWhileTheGameIsPaused) {
    const Ride ride(5);
    ride.Start();
    // Two frames, because a single one may pass without a step of the race.
    const auto rollAfterDragTo = [&](float x) {
        Input::Move({x, 300});
        ride.Frame();
        ride.Frame();
        return Ride::Player().GetCurrentRotation();
    };
    Input::Press({270, 300});
    ride.Frame();
    TimeFactor pause(0);
    // The 100 pixels dragged during the pause must be lost, not saved up. The same place after the
    // pause therefore gives a roll of 0, and 10 pixels more turn the rider again.
    rollAfterDragTo(370);
    pause.End();
    EXPECT_EQ(rollAfterDragTo(370), 0);
    EXPECT_GT(rollAfterDragTo(380), 1);
}

TEST(PlayerTest, AStickUnderTheFingerGlidesAndDives) {
    const Ride ride(5);
    FeatureManager::Configuration().VirtualJoystick.Config().isEnabled = true;
    ride.Start();
    const Ref<VirtualJoystick> stick = VirtualJoystick::Registered();
    Input::Press({270, 300});
    ride.Frame();
    EXPECT_EQ(stick->InputDirection(), Vector2()) << "it lies on the slide";
    Ride::Player().ForceControlJump();
    // The finger's way for a full push. With a range of 50 and a scale of 2 it is 100 pixels, so
    // direction(0.5f) puts the finger at a height of 350.
    const float unit = stick->handleRange * stick->FindAbove<Canvas>()->ScaleFactor();  // pixels
    const auto direction = [&](float up) {
        Input::Move({270, 300 + up * unit});
        ride.Frame();
        return stick->InputDirection().y;
    };
    EXPECT_NEAR(direction(0.5f), 0.5f, 0.01f);
    ride.Until(
        [then = RaceDeterminism::Time()] { return RaceDeterminism::Time() > then; });  // not every frame has a step
    EXPECT_NEAR(Ride::Player().charRigidController->GliderForwardSpeed, 1.25f, 0.01f) << "half a dive";
    EXPECT_EQ(direction(0.09f), 0) << "too short to count";
    // Three full pushes down count as one.
    EXPECT_EQ(direction(-3), -1);
    Input::Release();
    ride.Frame();
    EXPECT_EQ(stick->InputDirection().y, 0);
}

TEST(PlayerTest, WhoHitsAnObstacleAsHeLandsFromADiveSitsUprightAgain) {
    const Ride ride(5);
    ride.Start();
    CharController& rider = Ride::Player();
    rider.SetFollowOffset(300);
    ride.Frame();
    rider.ForceControlJump();
    Input::Press({270, 600});
    // Each deadline is worked out once, when its lambda is made, and kept in it. The wait also
    // lets the press be seen at 600 before the finger moves, so the drag down has its full 300
    // pixels.
    ride.Until([then = RaceDeterminism::Time() + 0.4f] { return RaceDeterminism::Time() > then; });
    Input::Move({270, 300});
    ride.Until([&] { return rider.charRigidController->DiveIntensity() > 0.5f; }, 2);
    ride.Until([&] { return rider.IsOnTube(); }, 4);
    // Played by hand in the moment of landing, while the lean of the dive may still be on the
    // model.
    rider.PlayAirObstacleSpin();  // nothing else hits who lands so well that he boosts
    ride.Until([then = RaceDeterminism::Time() + 2] { return RaceDeterminism::Time() > then; });
    const SceneObject& model = rider.charVisualController->humanoidController->Owner();
    // The rotation is local, so the slope of the slide doesn't count as a lean.
    EXPECT_LT(Angle(model.LocalRotation() * Vector3::Up(), Vector3::Up()), 1);
}

// Three flights from the same seed differ only in where the finger goes: to a height of 100, 300
// or 500. Back and forward are measured against the middle one, since a glider may sink in all
// three.
TEST(PlayerTest, WhereFlyingHasAStickPullingItBackHoldsTheRiderUp) {
    const auto heightAfterFlight = [](float up) {
        const Ride ride(5, 1.0f / 60, 0, false, "joystick");
        ride.Start();
        Ride::Player().ForceControlJump();
        // Read before another frame runs, so it is the height from which the flight begins.
        const float take = Ride::Player().GetCurrentPosition().y;
        Input::Press({270, 300});
        ride.Frame();
        Input::Move({270, 300 + up * 200});
        ride.Until([end = RaceDeterminism::Time() + 1.5f] { return RaceDeterminism::Time() >= end; });
        return Ride::Player().GetCurrentPosition().y - take;
    };
    const float back = heightAfterFlight(-1), middle = heightAfterFlight(0), forward = heightAfterFlight(1);
    EXPECT_GT(back, middle + 2);
    EXPECT_LT(forward, middle - 2);
}

}  // namespace
