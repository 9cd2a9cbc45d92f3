// Advertisements, whatever becomes of their answers.
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/data/Preferences.h"
#include "engine/interface/Selectable.h"
#include "engine/picture/Graphics.h"
#include "engine/scene/Loop.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/GamePause.h"
#include "game/foundation/MonetizationGate.h"
#include "game/foundation/data/PlayerDataManager.h"
#include "game/foundation/records/ServiceRecords.h"
#include "game/sdk/TolvexBrume.h"
#include "game/sdk/analytics/AnalyticsRecords.h"
#include "game/sdk/local/LocalAnswers.h"
#include "game/services/AdsController.h"

#include <gmock/gmock.h>

using namespace flumeway;
using namespace engine;
using testing::ElementsAre;

namespace {

struct AdsTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Time::UseManualClock(0);
        Graphics::Start();  // knows how to load pictures
        Assets::Mount("content");
        Preferences::DeleteAll();
        FeatureManager::Start("defaults");
        ads = &SceneObject::Create("ads").AddComponent<AdsController>();
    }
    void TearDown() override { SetUp(); }

    void StartServices() {
        TolvexBrume::Start();
        Loop::RunFor(1);
        ASSERT_TRUE(TolvexBrume::IsRewardedVideoAvailable());
    }
    void Interstitial(std::string name = "x") {
        ads->ShowInterstitial(
            {}, [this, name] { ended.push_back(name); }, true, name);
    }
    bool Rewarded(std::string name = "x", bool isContinuation = false) {
        return ads->ShowRewarded(
            [this, name](bool earned) { ended.push_back(name + (earned ? " earned" : " not earned")); }, name,
            isContinuation);
    }
    static void Wait(float seconds) { Loop::RunFor(seconds, 0.25f); }
    static bool NothingIsHeld() {
        return !GamePause::IsPaused() && !MonetizationGate::IsBusy() && Time::Scale() == 1 && Loop::HasFocus();
    }

    Ref<AdsController> ads;
    std::vector<std::string> ended;
};

TEST_F(AdsTest, AnyAnswerEndsEachShowOnceAndLetsGoOfEverything) {
    StartServices();
    struct Case {
        const char* what;
        LocalAnswer answer;
        float interstitialEnds, rewardedEnds;  // seconds after the request
        bool isEarned;
    };
    const Case cases[] = {
        {"inside the call", {.after = -1}, 0, 0, true},
        {"soon", {.after = 5}, 5, 5, true},
        {"failure", {.success = false, .after = 5}, 5, 5, false},
        {"twice", {.after = 5, .late = 0.5f, .times = 2}, 5.5f, 5.5f, true},
        {"late, after the page has gone", {.after = 5, .late = 30}, 8, 35, true},
        {"never, though the page has gone", {.after = 5, .times = 0}, 8, 600, false},
        {"never, and the page stays", {.after = 700, .times = 0}, 45, 600, false},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        for (const bool isRewarded : {false, true}) {
            SCOPED_TRACE(isRewarded ? "rewarded" : "interstitial");
            Wait(1);
            ended.clear();
            LocalAnswers::Tell(isRewarded ? "rewarded" : "interstitial", one.answer);
            if (isRewarded) EXPECT_TRUE(Rewarded());
            else Interstitial();
            const float ends = isRewarded ? one.rewardedEnds : one.interstitialEnds;
            if (ends > 0) {
                EXPECT_TRUE(GamePause::IsPaused() && !Loop::HasFocus());
                EXPECT_EQ(MonetizationGate::IsBusy(), isRewarded);
                Wait(ends - 1);
                EXPECT_THAT(ended, ElementsAre());
                EXPECT_EQ(MonetizationGate::IsBusy(), isRewarded && ends < 6) << "no payment waits for a late answer";
                Wait(1.5f);
            }
            EXPECT_THAT(ended, ElementsAre(!isRewarded ? "x" : one.isEarned ? "x earned" : "x not earned"));
            Wait(800);  // whatever still comes
            EXPECT_EQ(ended.size(), 1u);
            EXPECT_TRUE(NothingIsHeld());
        }
    }
}

TEST_F(AdsTest, WhatAVideoPaysIsSavedAtOnce) {
    StartServices();
    for (const bool isEarned : {false, true}) {
        LocalAnswers::Tell("rewarded", {.success = isEarned, .after = -1});
        const int before = Preferences::SaveCount();
        Rewarded();
        EXPECT_EQ(Preferences::SaveCount() > before, isEarned);
        Wait(1);
    }
}

TEST_F(AdsTest, ALateAnswerTouchesOnlyItsOwnShow) {
    StartServices();
    LocalAnswers::Tell("interstitial", {.after = 50});
    LocalAnswers::Tell("interstitial", {.after = 20});
    Interstitial("first");
    Wait(46);
    EXPECT_THAT(ended, ElementsAre("first")) << "it counts as over";
    Interstitial("second");
    Wait(3);
    EXPECT_TRUE(GamePause::IsPaused());
    EXPECT_EQ(ended.size(), 1u);
    Wait(30);
    EXPECT_THAT(ended, ElementsAre("first", "second"));
    EXPECT_TRUE(NothingIsHeld());
}

TEST_F(AdsTest, OneAtATime) {
    StartServices();
    const LogCapture log;
    for (const bool isProtected : {false, true}) {
        SCOPED_TRACE(isProtected);
        FeatureManager::Configuration().adsConfig.Config().RvInFlightProtection = isProtected;
        ended.clear();
        LocalAnswers::Tell("interstitial", {.after = 20});
        Interstitial("first");
        Wait(10);
        EXPECT_EQ(ads->IsAdShowPending(), isProtected);
        Interstitial("second");
        EXPECT_THAT(ended, ElementsAre("second"));
        EXPECT_EQ(log.Count("ShowInterstitial dropped: previous show still pending (type=second)"), isProtected + 1);
        if (isProtected) {
            EXPECT_TRUE(Rewarded("third"));
            EXPECT_THAT(ended, ElementsAre("second", "third not earned"));
            EXPECT_TRUE(log.Has("ShowRewarded blocked: ad show still pending (placement=third)"));
        }
        Wait(11);
        EXPECT_EQ(ended.back(), "first");
        EXPECT_TRUE(NothingIsHeld());

        ended.clear();
        LocalAnswers::Tell("rewarded", {.after = 20});
        EXPECT_TRUE(Rewarded("video"));
        EXPECT_FALSE(Rewarded("refused")) << "the gate is taken, and nobody is called back";
        LocalAnswers::Tell("interstitial", {.after = 1});
        Interstitial("");
        if (isProtected) {
            EXPECT_TRUE(log.Has("ShowInterstitial blocked: rewarded show still pending (type=null)"));
            EXPECT_TRUE(LocalAnswers::Take("interstitial")) << "nobody asked";
        }
        Wait(21);
        EXPECT_THAT(ended, ElementsAre("", "video earned"));
        EXPECT_TRUE(NothingIsHeld());
    }
}

TEST_F(AdsTest, AnOldVideoDoesNotFreeTheGateOfItsSuccessor) {
    StartServices();
    const LogCapture log;
    LocalAnswers::Tell("rewarded", {.after = 300});
    EXPECT_TRUE(Rewarded("old"));
    Wait(61);
    EXPECT_FALSE(GamePause::IsPaused()) << "the game goes on after a minute";
    Wait(139);
    EXPECT_TRUE(Rewarded("new")) << "the gate is free again";
    EXPECT_THAT(ended, ElementsAre("new not earned"));
    EXPECT_TRUE(log.Has("ShowRewarded blocked: rewarded still pending (placement=new)"));
    EXPECT_FALSE(MonetizationGate::IsBusy());
    EXPECT_TRUE(MonetizationGate::TryBegin()) << "a purchase";
    Wait(101);
    EXPECT_EQ(ended.back(), "old earned");
    EXPECT_TRUE(MonetizationGate::IsBusy()) << "still the purchase's";

    LocalAnswers::Tell("rewarded", {.after = 1});
    EXPECT_TRUE(Rewarded("part of it", true));
    Wait(2);
    EXPECT_EQ(ended.back(), "part of it earned");
    EXPECT_TRUE(MonetizationGate::IsBusy());
}

TEST_F(AdsTest, AbandonedVideosAreTold) {
    StartServices();
    LocalAnswers::Tell("rewarded", {.after = 1e6f});
    ads->onRewardedTimedOut.Add([&] { ended.push_back("timed out"); });
    ads->onRewardedTimedOut.Add([&] { throw std::runtime_error("of a handler"); });
    const LogCapture log;
    Rewarded();
    Wait(2);
    EXPECT_TRUE(TolvexBrume::IsRewardedVideoAvailable()) << "the next one is loaded";
    Wait(60);
    EXPECT_FALSE(TolvexBrume::IsRewardedVideoAvailable()) << "the player is back, and the next would be refused";
    Wait(539);
    EXPECT_THAT(ended, ElementsAre("timed out", "x not earned"));
    EXPECT_TRUE(TolvexBrume::IsRewardedVideoAvailable());
}

TEST_F(AdsTest, WithoutAdvertisementsEverythingEndsInsideTheCall) {
    Interstitial();
    EXPECT_TRUE(Rewarded());
    EXPECT_THAT(ended, ElementsAre("x", "x not earned"));
    EXPECT_TRUE(NothingIsHeld());
    const LogCapture log;
    EXPECT_TRUE(ads->ShowRewarded([](bool) { throw std::runtime_error("of a caller"); }, "x"));
    EXPECT_TRUE(log.Has("of a caller"));
    EXPECT_TRUE(NothingIsHeld());
}

TEST_F(AdsTest, APageAsksThePlayer) {
    StartServices();
    const auto press = [](const char* button) { Scenes::FindObject(button)->GetComponent<Button>()->Click(); };
    const std::pair<const char*, const char*> cases[] = {
        {"Reward", "x earned"}, {"Close", "x not earned"}, {"Fail", "x not earned"}, {"No answer", nullptr}};
    for (const auto& [button, end] : cases) {
        Wait(1);
        ended.clear();
        Rewarded();
        Wait(1);
        EXPECT_FALSE(Loop::HasFocus());
        press(button);
        EXPECT_TRUE(Loop::HasFocus());
        if (end) EXPECT_THAT(ended, ElementsAre(end));
        else EXPECT_THAT(ended, ElementsAre());
    }
    Wait(600);
    EXPECT_THAT(ended, ElementsAre("x not earned"));
    Rewarded();
    Wait(6);
    EXPECT_EQ(ended.back(), "x earned") << "nobody pressed anything";
    EXPECT_TRUE(NothingIsHeld());
}

TEST_F(AdsTest, InterstitialsKeepTheirDistance) {
    StartServices();
    const auto asks = [&] {
        ads->ShowInterstitial({}, {}, false, "x");
        return std::exchange(ended, {}).empty() && GamePause::IsPaused();
    };
    EXPECT_FALSE(asks()) << "not before some games";
    for (int i = 0; i < 3; ++i) TolvexBrume::OnGameFinished({});
    EXPECT_TRUE(asks());
    Wait(10);
    EXPECT_FALSE(asks());
    Wait(90);
    EXPECT_TRUE(asks());
}

TEST_F(AdsTest, TheFirstOpeningIsNotedOnce) {
    SceneObject::Create("data").AddComponent<PlayerDataManager>();
    StartServices();
    EXPECT_TRUE(PlayerDataManager::Instance()->Get<AdsData>().FirstOpenCheck);
    EXPECT_FALSE(PlayerDataManager::Instance()->Get<AdsData>().IsInterGradePeriodOver);
}

}  // namespace
