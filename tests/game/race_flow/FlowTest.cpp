#include "engine/input/Input.h"
#include "engine/interface/Selectable.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/space/Collider.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/GemReviveManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/transports/TransportView.h"
#include "game/presentation/camera/ThinsNearby.h"
#include "game/presentation/effects/FoamCurtain.h"
#include "game/presentation/world/PoolWelcome.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/mechanics/MovingObstacles.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/flow/phases/ScoreManager.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/HumanoidController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"
#include "game/sdk/local/LocalAnswers.h"
#include "game/ui/hud/InGameScreen.h"
#include "game/ui/indicators/LeaderCrownView.h"
#include "game/ui/notifications/NewNotificationView.h"
#include "game/ui/race/ReviveScreen.h"
#include "game/ui/views/UIManager.h"
#include "tests/support/Ride.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace flumeway;

namespace {

template <class Pickup>
size_t CountOnSlides(SceneManager& track) {
    size_t count = 0;
    for (const Ref<TubeSceneController>& tube : track.AllSlides())
        count += tube->Owner().FindAllBelow<Pickup>(true).size();
    return count;
}

// What was raised, in its order.
class Journal {
public:
    template <class... Args>
    void Keep(StaticEvent<Args...>& event, const char* name) {
        event.Add([this, name](Args...) { text += std::string(text.empty() ? "" : " ") + name; });
    }
    std::string Take() { return std::exchange(text, {}); }

private:
    std::string text;
};

void KeepPhases(Journal& journal) {
    journal.Keep(GameManager::onMainMenuExited, "left");
    journal.Keep(EventBus::OnStartButton, "button");
    journal.Keep(EventBus::OnCountDownFinish, "counted");
    journal.Keep(EventBus::OnRaceStart, "race");
    journal.Keep(EventBus::OnDie, "die");
    journal.Keep(EventBus::OnRevive, "revive");
    journal.Keep(EventBus::OnFinishPosition, "finish");
    journal.Keep(EventBus::OnEnterPool, "pool");
    journal.Keep(EventBus::OnGameCompleted, "completed");
    journal.Keep(EventBus::OnReadyToRace, "ready");
    journal.Keep(GameManager::onMainMenuReady, "menu");
}

void RideToPool(const Ride& ride) {
    ride.Until([] { return GameManager::GameStarted(); });
    for (int i = 0; i < 60; ++i) ride.Frame();
    ride.ToPool();
}

size_t CountObjects() {
    size_t count = 0;
    for (Scene* const scene : Scenes::All())
        for (SceneObject* const root : scene->Roots()) count += root->FindAllBelow<Component>(true).size();
    return count;
}

TEST(FlowTest, RunsFromTheMenuToThePoolAndBack) {
    const Ride ride(7);
    Journal journal;
    KeepPhases(journal);
    GameManager& game = *GameManager::Instance();
    game.GameStartFromMainMenuBtn();
    game.GameStartFromMainMenuBtn();  // a double tap
    ride.Until([] { return GameManager::GameStarted(); });
    game.GameStartFromMainMenuBtn();
    EXPECT_EQ(journal.Take(), "left button counted race");
    RideToPool(ride);
    EliminationRaceManager::TransitionToMainMenuAfterWin();
    ride.Until(Ride::IsReady);
    EXPECT_EQ(journal.Take(), "finish pool completed ready menu");
    EXPECT_EQ(DataManager::GetRaceSettings().RaceNum, 1);
    EXPECT_FALSE(GameManager::IsNewPlayer());
}

TEST(FlowTest, PressedTooEarlyPlayStartsOneRaceOnceTheTrackStands) {
    const Ride ride(7);
    Journal journal;
    GameManager& game = *GameManager::Instance();
    game.OpenMenu();
    KeepPhases(journal);
    EXPECT_FALSE(Ride::IsReady());
    for (int i = 0; i < 3; ++i) game.GameStartFromMainMenuBtn();
    ride.Until([] { return GameManager::GameStarted(); });
    EXPECT_EQ(journal.Take(), "ready menu left button counted race");

    game.GameAborted();
    game.OpenMenu();
    game.GameStartFromMainMenuBtn();
    game.OpenMenu();  // whoever comes to the menu again has not pressed anything
    ride.Until(Ride::IsReady);
    for (int i = 0; i < 300; ++i) ride.Frame();
    EXPECT_TRUE(GameManager::IsMainMenuActive());
}

TEST(FlowTest, ARaceThatWasLeftWaitsOnItsTrack) {
    const Ride ride(7);
    const Ref<SceneManager> track = LevelManager::Instance()->DefaultLevelGenerator;
    const TubeList tubes = track->Tubes();
    const int generation = track->LevelContentGeneration();
    const size_t coins = CountOnSlides<CoinController>(*track);
    MovingObstacleSingleBlade& blade = *Copy(*Assets::Template("track/obstacles/Paddle wheel"), &tubes.back()->Owner())
                                            .FindBelow<MovingObstacleSingleBlade>(true);
    for (int i = 0; i < 2; ++i) {
        ride.Start();
        blade.SetBroken(true);
        for (int k = 0; k < 120; ++k) ride.Frame();
        const float before = Ride::Distance();
        for (int k = 0; k < 60; ++k) ride.Frame();
        EXPECT_GT(Ride::Distance(), before + 5) << "the race world still moves the riders";
        EXPECT_GE(RaceManager::Instance()->GetPlayerRacePosition(), 0);
        for (const Ref<TubeSceneController>& tube : tubes)
            if (const Ref<CoinController> coin = tube->Owner().FindBelow<CoinController>(true)) coin->Collect();
        PowerUpsManager::Instance()->SpawnStaticPowerups();
        GameManager::Instance()->GameAborted();
        EXPECT_EQ(GameManager::Instance()->gameEndReason, GameEndReason::Aborted);
        EliminationRaceManager::TransitionToMainMenu();
        ride.Until(Ride::IsReady);
        EXPECT_EQ(track->LevelContentGeneration(), generation);
        EXPECT_EQ(track->Tubes(), tubes);
        EXPECT_EQ(CountOnSlides<CoinController>(*track), coins);
        EXPECT_EQ(CountOnSlides<CollectableController>(*track), 0u);
        EXPECT_FALSE(blade.IsBroken());
    }
    EXPECT_EQ(DataManager::GetRaceSettings().RaceNum, 0);
}

TEST(FlowTest, AReplayStartsByItself) {
    const Ride ride(7);
    ride.Start();
    RideToPool(ride);
    GameManager& game = *GameManager::Instance();
    game.OnEndlessReplayClick();
    game.GenerateAndPlay();
    game.GenerateAndPlay();
    Journal journal;
    KeepPhases(journal);
    ride.Until([] { return GameManager::GameStarted(); });
    EXPECT_EQ(journal.Take(), "ready button counted race");
    EXPECT_FALSE(GameManager::IsMainMenuActive());
}

TEST(FlowTest, WithoutItsWorldTheRaceCanBeRidden) {
    const Ride ride(7);
    GameManager::Instance()->WorldEnvironmentLoadFailed("beach");
    ride.Start();
    for (int i = 0; i < 120; ++i) ride.Frame();
    EXPECT_GT(Ride::Distance(), 20);
    EXPECT_EQ(RaceManager::Instance()->RacingCharacters().size(), BotManager::Instance()->Bots.size() + 1);
}

// After the revive screen has opened.
ReviveScreen& Fall(const Ride& ride, int framesBefore = 60) {
    for (int i = 0; i < framesBefore; ++i) ride.Frame();
    PlayerController::Instance()->GameOver(false);
    EXPECT_FALSE(GameManager::GameStarted());
    const auto screen = [] { return UIManager::Instance()->GetScreen<ReviveScreen>(); };
    ride.Until([&] { return UIManager::Instance()->CurrentScreen() == Ref<UIScreen>(screen().Get()) && screen(); });
    return *screen();
}

TEST(FlowTest, AFallenPlayerComesBackForNothingThenForGemsOrGoesHome) {
    const Ride ride(7);
    NewFTUERemoteConfig& firstRaces = FeatureManager::Configuration().NewFTUEConfig.Config();
    firstRaces.FreeReviveRaceCount = 100;
    ride.Start();
    Journal journal;
    KeepPhases(journal);
    Fall(ride).Callback_OnFreeReviveButtonClicked();
    EXPECT_TRUE(GameManager::GameStarted() && Ride::Player().CharacterAlive());

    CurrencyManager& currencies = *CurrencyManager::Instance();
    const int gems = currencies.GetBalance(CurrencyType::Gems), cost = GemReviveManager::Instance()->GetGemCost();
    ReviveScreen& second = Fall(ride);
    EXPECT_TRUE(second.gemReviveButton->Owner().IsActive());
    EXPECT_FALSE(second.freeReviveButton->Owner().IsActive() || second.rvReviveButton->Owner().IsActive());
    bool isRefused = false;
    LocalAnswers::Tell("purchase", {.success = false, .reason = "UserCancelled"});
    EXPECT_TRUE(ReviveOffer::BuyGems([&](bool success) { isRefused = !success; }));
    ride.Until([&] { return isRefused; }, 5);
    EXPECT_TRUE(BotManager::Instance()->Bots[0]->characterController->IsPaused()) << "he may still come back";
    second.Callback_OnGemReviveButtonClicked();
    second.Callback_OnGemReviveButtonClicked();
    EXPECT_EQ(currencies.GetBalance(CurrencyType::Gems), gems - cost);
    EXPECT_TRUE(GameManager::GameStarted());
    EXPECT_EQ(journal.Take(), "die revive die revive");

    FeatureManager::Configuration().GemRevive.Config().IsEnabled = false;
    ReviveScreen& third = Fall(ride);  // and lets the time run out
    third.ShowGemRevive(true);
    EXPECT_FALSE(third.gemReviveButton->Owner().IsActive()) << "they are off, also after a lost video";
    ride.Until(Ride::IsReady);
    EXPECT_EQ(journal.Take(), "die ready menu");
    EXPECT_EQ(DataManager::GetRaceSettings().RaceNum, 0);
}

TEST(FlowTest, PlayingAgainAfterAFallCountsDownInSightOnAFinishedTrack) {
    const Ride ride(7);
    FeatureManager::Configuration().PlayAgainModeConfig.Config().IsEnabled = true;
    ride.Start();
    Journal journal;
    Fall(ride).Callback_OnRestartButtonClicked();
    KeepPhases(journal);
    ride.Until([] { return GameManager::GameStarted(); }, 30);
    EXPECT_EQ(journal.Take(), "ready menu left button counted race");
    const float start = Ride::Distance();
    ride.Until([&] { return Ride::Distance() > start + 20; }, 5);
}

TEST(FlowTest, TheBullseyePaysOnceARace) {
    const Ride ride(7);
    ride.Start();
    ScoreManager& scores = *ScoreManager::Instance();
    Collider& bullseye = *Scenes::FindComponent<PoolWelcome>()->bullseye->GetComponent<Collider>();
    for (int race = 0; race < 2; ++race) {
        scores.InitScore(true);
        for (int touch = 0; touch < 2; ++touch) Ride::Player().charRigidController->HandleTriggerEnter(&bullseye);
        EXPECT_EQ(scores.CurrentGameBonusCoins(), 5);
    }
}

TEST(FlowTest, TheWayIsMeasuredByTheWholeTrack) {
    const Ride ride(7);
    ride.Start();
    LevelManager::Instance()->DefaultLevelGenerator->AddSceneLength(1000);  // laid after the race was prepared
    PathFollower& path = *PlayerController::Rider()->pathFollower;
    path.FollowerDistancePassed = path.SequenceTotalLength();
    EXPECT_EQ(ScoreManager::Instance()->PlayerCompletionPercentage(), 1);
}

TEST(FlowTest, WhoDivesComesUpOnHisRingInTheMiddleOfTheStage) {
    const Ride ride(7);
    ride.Start();
    const CharController& rider = Ride::Player();
    const PoolWelcome& pool = *Scenes::FindComponent<PoolWelcome>();
    const auto isSeenAt = [&](const Ref<SceneObject>& place) {
        return Distance(rider.CharVisualContainer->Position(), place->Position()) < 1;
    };
    Ride::Player().SetFollowOffset(rider.pathFollower->SequenceTotalLength() - 30);
    const Ref<TransportBuoy> ring = TransportView::Of(rider)->currentBuoy;
    ride.Until([&] { return rider.enteredPool() && ring->IsVisible(); }, 20);
    ride.Frame();
    EXPECT_TRUE(isSeenAt(pool.stage));
    GameManager::Instance()->OpenMenu();
    EXPECT_TRUE(isSeenAt(rider.charRigidContainer));
}

TEST(FlowTest, WhoIsOvertakenAtThePoolLosesTheCrown) {
    const Ride ride(7);
    ride.Start();
    const LeaderCrownView& crown =
        *Ride::Player().charVisualController->humanoidController->Crown->FindBelow<LeaderCrownView>(true);
    Ride::Player().SetFollowOffset(Ride::Player().pathFollower->SequenceTotalLength() - 40);
    ride.Until([&] { return crown.IsShown(); }, 5);
    RaceManager::Instance()->OnCharReachFinishLine(BotManager::Instance()->Bots[0]->characterController);
    Ride::Player().PoolWaterEntered();
    ride.Until([] { return Scenes::FindComponent<FoamCurtain>()->IsCovering(); }, 5);
    EXPECT_FALSE(crown.IsShown());
}

// Who glides into the pool has the podium between himself and the camera, or round it.
TEST(FlowTest, NothingClosesBeforeTheCameraUntilFoamCoversIt) {
    const Ride ride(7);
    ride.Start();
    const auto open = [] {
        return std::ranges::count_if(Scenes::FindComponent<PoolWelcome>()->openings,
                                     [](const Ref<ThinsNearby>& thing) { return thing->IsEnabled(); });
    };
    Ride::Player().PoolWaterEntered();
    const FoamCurtain& foam = *Scenes::FindComponent<FoamCurtain>();
    for (; !foam.IsCovering(); ride.Frame()) ASSERT_EQ(open(), 2);
    EXPECT_EQ(open(), 0);
}

// The track would stand behind the trophy.
TEST(FlowTest, WhatThePoolsStageHidesIsThereInTheNextRace) {
    const Ride ride(7);
    const auto hidden = [] {
        const auto parts = SceneManager::Instance()->Owner().FindAllBelow<Renderer>(true);
        return std::ranges::count(parts, true, [](const Ref<Renderer>& part) { return part->forceOff; });
    };
    for (const bool isLeft : {true, false}) {  // the player's next try has the same track
        ride.Start();
        EXPECT_EQ(hidden(), 0);
        ride.ToPool();
        ride.Until([&] { return hidden() > 100; }, 10);
        if (isLeft) GameManager::Instance()->GameAborted();
        EliminationRaceManager::TransitionToMainMenu();
        ride.Until(Ride::IsReady);
    }
    ride.Start();
    EXPECT_EQ(hidden(), 0);
}

TEST(FlowTest, GoingHomeInTheMomentOfAFallLeadsToTheMenuOnce) {
    const Ride ride(7);
    ride.Start();
    const auto hud = [] { return UIManager::Instance()->GetScreen<InGameScreen>(); };
    ride.Until([&] { return hud() && UIManager::Instance()->CurrentScreen() == Ref<UIScreen>(hud().Get()); });
    Fall(ride);
    hud()->Callback_OnBackButtonClicked();
    ride.Until(Ride::IsReady);
    const int visit = GameManager::MainMenuSessionId();
    for (int i = 0; i < 10 * 60; ++i) ride.Frame();
    EXPECT_EQ(GameManager::MainMenuSessionId(), visit);
}

TEST(FlowTest, TheFirstRacesReviveByThemselves) {
    const Ride ride(7);
    NewFTUERemoteConfig& firstRaces = FeatureManager::Configuration().NewFTUEConfig.Config();
    firstRaces.FreeReviveRaceCount = 100;
    firstRaces.AutoReviveEnabled = true;
    ride.Start();
    Fall(ride);
    ride.Until([] { return GameManager::GameStarted(); }, 5);
    EXPECT_EQ(GemReviveManager::Instance()->NumberOfReviveUsed(), 0);
}

TEST(FlowTest, WithoutATimeTheOfferToReviveWaits) {
    const Ride ride(7);
    FeatureManager::Configuration().HybridMeta.Config().ReviveCountDownDuration = 0;
    ride.Start();
    ReviveScreen& screen = Fall(ride);
    for (int i = 0; i < 10 * 60; ++i) ride.Frame();
    EXPECT_TRUE(UIManager::Instance()->CurrentScreen() == Ref<UIScreen>(&screen));
    screen.Callback_OnRestartButtonClicked();
    ride.Until(Ride::IsReady);
}

TEST(FlowTest, WhoLandsWhileAFallenPlayerDecidesWaitsForHimToo) {
    const Ride ride(7);
    FeatureManager::Configuration().NewFTUEConfig.Config().FreeReviveRaceCount = 100;
    ride.Start();
    for (int i = 0; i < 60; ++i) ride.Frame();
    CharController& rival = *BotManager::Instance()->Bots[0]->characterController;
    const auto ridesOn = [&] {
        const float before = rival.pathFollower->FollowerDistancePassed;
        for (int i = 0; i < 30; ++i) ride.Frame();
        return rival.pathFollower->FollowerDistancePassed > before + 1;
    };
    CharController& leaper = *BotManager::Instance()->Bots[1]->characterController;
    float ahead = 100;
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots)
        bot->characterController->SetLandAheadPosition(Ride::Distance() + (ahead -= 6));
    leaper.ForceControlJump();
    ReviveScreen& screen = Fall(ride, 0);
    ride.Until([&] { return rival.IsOnTube() && leaper.IsOnTube(); }, 5);
    EXPECT_FALSE(ridesOn());
    const float fallenAt = Ride::Distance();
    screen.Callback_OnFreeReviveButtonClicked();
    EXPECT_GT(Ride::Distance(), fallenAt + 30);  // where his place is now
    EXPECT_TRUE(ridesOn());
}

TEST(FlowTest, AFingerHeldToTheEndOfTheCountdownBoostsTheStart) {
    constexpr float Countdown = 3;
    const struct {
        float pressed, held;  // seconds
        bool boosts;
    } cases[] = {{1.5f, Countdown, true}, {2.4f, Countdown, false}, {0.3f, Countdown, false}, {0.3f, 2, false}};
    for (const auto& one : cases) {
        const Ride ride(7);
        bool isBoosted = false;
        EventBus::OnRaceStart.Add(
            [&] { isBoosted = Ride::Player().CharacterInteractionStatus() == CharInteractionStatus::Boosting; });
        float time = 0;
        EventBus::OnCountDownStart.Add([&] { time = 0; });
        GameManager::Instance()->GameStartFromMainMenuBtn();
        bool isPressed = false;
        ride.Until([&] {
            time += 1.0f / 60;
            const bool presses = time >= one.pressed && time < one.held;
            if (presses != std::exchange(isPressed, presses)) presses ? Input::Press({270, 300}) : Input::Release();
            return GameManager::GameStarted();
        });
        EXPECT_EQ(isBoosted, one.boosts) << one.pressed << " to " << one.held;
        bool isAnnounced = false;
        const auto isOpen = [&] {
            const Ref<NewNotificationView> view = Scenes::FindComponent<NewNotificationView>();
            isAnnounced = view && view->_middleNotifications.GetNotification(NotificationType::StartBoost);
            return view && RaceDeterminism::Time() > 0.3f;
        };
        ride.Until(isOpen, 2);
        EXPECT_EQ(isAnnounced, one.boosts) << one.pressed << " to " << one.held;
    }
}

TEST(FlowTest, TenRacesInARowLeaveNothingBehind) {
    const Ride ride(7);
    size_t objects = 0;
    for (int i = 0; i < 10; ++i) {
        ride.Start();
        RideToPool(ride);
        EliminationRaceManager::TransitionToMainMenuAfterWin();
        ride.Until(Ride::IsReady);
        for (int k = 0; k < 120; ++k) ride.Frame();
        if (i == 2) objects = CountObjects();
    }
    EXPECT_LT(CountObjects(), objects + objects / 20);
    EXPECT_EQ(RaceManager::GetCompletedRacesCount(), 10);
}

}  // namespace
