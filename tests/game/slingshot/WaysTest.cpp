#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "game/debug/player/Controls.h"
#include "game/debug/player/SlingshotSteps.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/SlingshotRecords.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/meter/RVMeterController.h"
#include "game/modes/slingshot/SlingshotCurrency.h"
#include "game/modes/slingshot/SlingshotEventReward.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/modes/slingshot/views/SlingshotEndPopup.h"
#include "game/presentation/audio/AudioManager.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/sdk/local/LocalAnswers.h"
#include "game/ui/indicators/StaysInPicture.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/views/PopupManager.h"
#include "game/ui/views/UIManager.h"
#include "tests/support/Ride.h"

namespace flumeway {

using namespace engine;

namespace {

class SlingshotWays : public testing::Test {
protected:
    SlingshotWays() {
        EXPECT_TRUE(Mode().StartSlingshotMode(true));
        game.Until(
            [] { return Mode().CurrentPhase == SlingshotPhase::Idle && !LoadingView::Instance()->Owner().IsActive(); });
    }
    static SlingshotModeManager& Mode() { return *SlingshotModeManager::Instance(); }
    static bool IsInMenu() {
        return GameManager::IsMainMenuActive() && LevelManager::IsNormalMode() && LevelManager::Instance()->IsLoaded();
    }
    void Pull(float share) const {
        const Task<> finger = SlingshotSteps::Pull(share, 0, false);
        game.Until([&] { return finger.IsOver(); });
    }

    const Ride game{1, 0.05f};
};

TEST_F(SlingshotWays, ARestartThatNeverBeginsLeadsToTheMenu) {
    const LogCapture log;
    Mode().OnRestarted();
    game.Until([] {
        GameManager::Instance()->GameInitialized = true;  // the race takes itself for started
        return LevelManager::Instance()->IsLoaded();
    });
    game.Until(IsInMenu, 30);
    EXPECT_EQ(log.Count("Slingshot: race never started 20s after the level loaded"), 1);
}

TEST_F(SlingshotWays, AWorldThatComesForTheLevelBeforeStartsNothing) {
    UIManager::Instance()->Clean();
    WorldManager::Instance()->LoadWorldEnvironment(Mode().CurrentWorldId());
    LevelManager::Instance()->SwitchToSlingshotMode();
    game.Until(SlingshotSteps::IsReadyToPull, 10);
}

TEST_F(SlingshotWays, ARefusedRestartLeadsToTheMenu) {
    Mode().SetEventCooldownRemainingSeconds(600);
    Mode().OnRestarted();
    game.Until(IsInMenu, 10);
    EXPECT_FALSE(Mode().StartSlingshotMode(true));
}

TEST_F(SlingshotWays, ATicketPopupThatCannotOpenLeavesTheLauncherUsable) {
    const LogCapture log;
    game.Until(SlingshotSteps::IsReadyToPull);
    CurrencyManager::Instance()->SetBalance(CurrencyType::SlingshotTicket, 0, {});
    Destroy(PopupManager::Instance()->_popupRoot);
    Pull(1);
    game.Until([&] { return log.Count("The root for new views is not assigned") > 0; }, 2);
    EXPECT_EQ(std::ranges::count(Control::All(), std::string_view("Back"), &Control::name), 1);
    CurrencyManager::Instance()->SetBalance(CurrencyType::SlingshotTicket, 1, {});
    Pull(1);
    EXPECT_EQ(Mode().CurrentPhase, SlingshotPhase::Flying);
}

TEST_F(SlingshotWays, ACallWhileThePlayerAimsIsNoShot) {
    game.Until(SlingshotSteps::IsReadyToPull);
    const int tickets = CurrencyManager::Instance()->GetBalance(CurrencyType::SlingshotTicket);
    const Task<> finger = SlingshotSteps::Pull(1, 0, true);
    game.Until([&] { return finger.IsOver(); });
    ASSERT_EQ(Mode().CurrentPhase, SlingshotPhase::Aiming);
    Input::LoseFocus();
    Loop::NotifyFocus(false);
    Loop::NotifyFocus(true);
    game.Until(SlingshotSteps::IsReadyToPull, 1);
    EXPECT_EQ(Mode().CurrentPhase, SlingshotPhase::Idle);
    EXPECT_EQ(CurrencyManager::Instance()->GetBalance(CurrencyType::SlingshotTicket), tickets);
    Screen::Set(2 * Screen::Width(), 2 * Screen::Height());  // the window is enlarged
    Pull(1);
    EXPECT_EQ(Mode().CurrentPhase, SlingshotPhase::Flying);
}

TEST_F(SlingshotWays, AGoalOfDistanceIsMetWithoutThePool) {
    SlingshotModeConfig& config = *Mode().ActiveConfig();
    config.DifficultyConfig.CurrentObjective = SlingshotObjective::ReachDistance;
    config.DifficultyConfig.BestPositionModeBaseDistance = 150;
    config.VelocityRandomizerConfig = {.CriticalMultiplierChance = 0};
    for (const auto& [share, level] : {std::pair(0.6f, 0), std::pair(1.0f, 1)}) {
        Mode().OnRestarted();
        game.Until([] { return !SlingshotSteps::IsReadyToPull(); });
        game.Until(SlingshotSteps::IsReadyToPull);
        Pull(share);
        game.Until([] { return Mode().TotalRewardAmount() > 0 && Situation::Now().screen == "SlingshotHUD"; });
        EXPECT_FALSE(Ride::Player().enteredPool());
        EXPECT_EQ(Mode().CurrentLevel(), level) << Mode().CurrentDistance();
    }
}

TEST_F(SlingshotWays, AShotEndsOnWhatIsSeen) {
    const Vector3 pool = GameManager::Instance()->PoolWater()->Position();
    struct Landing {
        const char* where;
        Vector3 place;
        std::optional<float> ground;  // none: in the pool
    };
    const Landing landings[] = {{"the pool", pool, {}},
                                {"its edge", pool + Vector3(-9.4f, 0, 9.4f), {}},
                                {"its rim", pool + Vector3(15.1f, 0, 0), -12.7f},
                                {"the sand at a corner", pool + Vector3(12.5f, 0, -12.5f), -13.5f},
                                {"the sea before the sand", pool + Vector3(0, 0, -36), -18.3f},
                                {"the sea beside the sand", pool + Vector3(-30, 0, -28), -18.3f},
                                {"the sea behind the island", pool + Vector3(23, 0, 85), -18.3f},
                                {"the meadow", {12, 0, 40}, -10.9f},
                                {"the meadow's end", {0, 0, 92}, -11.6f}};
    CharController& rider = Ride::Player();
    for (const Landing& landing : landings) {
        game.Until(SlingshotSteps::IsReadyToPull);
        CurrencyManager::Instance()->SetBalance(CurrencyType::SlingshotTicket, 1, {});
        Pull(0.6f);
        rider.charRigidContainer->SetPosition({landing.place.x, -5, landing.place.z});
        rider.charRigidController->Body().SetLinearVelocity({0, -40, 0});
        game.Until([] { return Mode().CurrentPhase == SlingshotPhase::Landed; }, 5);
        EXPECT_EQ(rider.enteredPool(), !landing.ground) << landing.where;
        EXPECT_EQ(AudioManager::Instance()->SFXAudioSource->Volume(), 1) << "a soft shot softens nothing else";
        if (landing.ground) EXPECT_NEAR(rider.charRigidContainer->Position().y, *landing.ground, 0.3f) << landing.where;
        Mode().SetDifficulty(0);
        game.Until([] { return !SlingshotSteps::IsReadyToPull(); });
    }
}

TEST_F(SlingshotWays, WhoReachesThePoolHighAboveItIsSeenUntilHeIsInTheWater) {
    const Vector3 pool = GameManager::Instance()->PoolWater()->Position();
    const SceneObject& body = *Ride::Player().charRigidContainer;
    const Ref<Camera> camera = CameraController::Instance()->MainCamera();
    game.Until(SlingshotSteps::IsReadyToPull);
    const Vector3 eye = camera->Owner().Position();
    Pull(0.6f);
    Ride::Player().charRigidContainer->SetPosition(pool + Vector3(0, 50, -15));
    Ride::Player().charRigidController->Body().SetLinearVelocity({0, 0, 20});
    game.Until([] { return Mode().CurrentPhase == SlingshotPhase::Landed; }, 2);
    ASSERT_GT(body.Position().y, pool.y + 20);
    game.Until(
        [&] {
            const Vector3 seen = camera->WorldToViewport(body.Position());
            EXPECT_TRUE(seen.z > 0 && seen.z < 20 && seen.y > 0 && seen.y < 0.5f) << seen.y << ", " << seen.z;
            return body.Position().y < pool.y;
        },
        2);
    game.Until([&] { return camera->Owner().Position().y < pool.y; }, 5);
    Mode().OnRestarted();
    game.Until([] { return !SlingshotSteps::IsReadyToPull(); });
    game.Until(SlingshotSteps::IsReadyToPull);
    EXPECT_LT(Distance(camera->Owner().Position(), eye), 0.1f) << "it no longer follows the last fall";
}

TEST_F(SlingshotWays, TheSignOverThePoolNeverHidesTheRider) {
    const Vector3 pool = GameManager::Instance()->PoolWater()->Position();
    const SceneObject& body = *Ride::Player().CharVisualContainer;
    const SceneObject& sign = Scenes::FindComponent<StaysInPicture>()->Owner();
    const Ref<Camera> camera = CameraController::Instance()->MainCamera();
    game.Until(SlingshotSteps::IsReadyToPull);
    Pull(0.6f);
    Ride::Player().charRigidContainer->SetPosition(pool + Vector3(0, 60, -50));
    Ride::Player().charRigidController->Body().SetLinearVelocity({0, -5, 30});
    game.Until([caughtUp = Time::Now() + 0.5] { return Time::Now() >= caughtUp; });  // the camera has
    game.Until(
        [&] {
            const Vector3 edge = RectTransform::Of(sign)->WorldCorners()[0];
            EXPECT_GT(camera->WorldToViewport(edge).y, camera->WorldToViewport(body.Position()).y);
            return Mode().CurrentPhase == SlingshotPhase::Landed;
        },
        5);
}

TEST_F(SlingshotWays, WhatIsCaughtAfterARunIsNeitherShownNorPaid) {
    game.Until(SlingshotSteps::IsReadyToPull);
    Pull(0.8f);
    game.Until([] { return Mode().RunReward().IsPending(); });
    const int gold = Mode().CollectedGold();
    PlayerController::Instance()->CoinCollect(50, false);
    EXPECT_EQ(Mode().CollectedGold(), gold);
    EXPECT_EQ(Mode().TotalRewardAmount(), Mode().RunReward().Amount());
}

TEST_F(SlingshotWays, NoVideoIsOfferedForCoinsThatGoWithTheEvent) {
    const auto isOnScreen = [](std::string_view name) {
        return std::ranges::count(Control::All(), name, &Control::name);
    };
    for (const bool endsEvent : {false, true}) {
        game.Until(SlingshotSteps::IsReadyToPull);
        CurrencyManager::Instance()->SetBalance(CurrencyType::SlingshotTicket, 1, {});
        Pull(0.7f);
        if (endsEvent) Mode().StartEventCooldownNow();  // as the last pool does
        game.Until([&] { return isOnScreen("Next") > 0; });
        EXPECT_EQ(std::ranges::any_of(Control::All(), &Control::showsVideo), !endsEvent);
        if (!endsEvent) Mode().OnRestarted();
    }
}

TEST_F(SlingshotWays, AVideoThatGivesNothingHoldsNobodyBack) {
    const auto coins = [] { return CurrencyManager::Instance()->GetBalance(SlingshotCurrency::Coins()); };
    const auto wait = [this](double seconds) {
        game.Until([end = Time::UnscaledNow() + seconds] { return Time::UnscaledNow() >= end; });
    };
    for (const LocalAnswer& answer : {LocalAnswer{.late = 20}, LocalAnswer{.times = 0}}) {
        game.Until(SlingshotSteps::IsReadyToPull);
        CurrencyManager::Instance()->SetBalance(CurrencyType::SlingshotTicket, 2, {});
        Pull(0.7f);
        const auto findPopup = [] { return Scenes::FindComponent<SlingshotEndPopup>(); };
        game.Until([&] {
            return findPopup() && std::ranges::count(Control::All(), std::string_view("Next"), &Control::name) > 0;
        });
        const int before = coins(), reward = Mode().RunReward().Amount();
        LocalAnswers::Tell("rewarded", answer);
        findPopup()->OnRVMeterButtonClicked();
        const int multiplier = findPopup()->FindBelow<RVMeterController>(true)->CurrentMultiplier();
        const Ref<SceneObject> next = Scenes::FindObject("Next");
        EventSystem::Current()->Select(next);  // pressed as the video begins
        wait(3);
        next->GetComponent<Button>()->Click();
        game.Until(SlingshotSteps::IsReadyToPull, 15);
        EXPECT_EQ(coins(), before + reward) << answer.late;
        wait(20);
        EXPECT_EQ(coins(), before + reward * (answer.times > 0 ? multiplier : 1)) << answer.late;
    }
}

TEST_F(SlingshotWays, ACardIsPromisedOnlyWhereALastPoolGivesIt) {
    SlingshotEventRemoteConfig& event = FeatureManager::Configuration().SlingshotEventConfig.Config();
    event.StartDate = "01/01/2000";
    event.EndDate = "31/12/9000";
    EXPECT_EQ(SlingshotEventReward::GetCurrentRewardSkinId(), event.RewardSkinId);
    FeatureManager::Configuration().SlingshotConfig.Config().LastReachablePoolLevel = 0;
    EXPECT_EQ(SlingshotEventReward::GetCurrentRewardSkinId(), "");
}

TEST_F(SlingshotWays, WithoutALevelItRefusesToStart) {
    const LogCapture log;
    const auto level = std::exchange(Mode().ActiveConfig()->LevelData, nullptr);
    EXPECT_FALSE(Mode().StartSlingshotMode(true));
    EXPECT_TRUE(LevelManager::Instance()->IsLoaded());
    Mode().ActiveConfig()->LevelData = level;
}

}  // namespace

}  // namespace flumeway
