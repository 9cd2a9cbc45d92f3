// What riders do to each other, and what their speed and their place on the grid are made of.
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "engine/space/Collider.h"
#include "engine/space/SplineFollower.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharsIteractionManager.h"
#include "game/race/rivals/AdaptiveRivalHistory.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"
#include "tests/support/Ride.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace flumeway;

namespace {

BotController& Rival(size_t index) { return *BotManager::Instance()->Bots[index]; }

float StartOfFirstClosedTube() {
    float before = 0;
    for (const Ref<TubeSceneController>& tube : LevelManager::Instance()->LevelGenerator->Tubes()) {
        if (tube->GetTubeType() == TubeType::Closed) return before;
        before += tube->Length();
    }
    throw std::runtime_error("no closed tube");
}

TEST(RivalsTest, ABumpThatEndsInAClosedTubeFreesTheSteering) {
    constexpr int Roofs = 1;  // the level mechanic
    const Ride ride(8, 1.0f / 60, Roofs);
    ride.Start();
    BotController& bot = Rival(3);
    CharController& rider = *bot.characterController;
    const float closed = StartOfFirstClosedTube();
    rider.ReviveCharacter(closed - 20, false);
    ride.Until([&] { return rider.pathFollower->FollowerDistancePassed > closed - 4; }, 5);
    rider.SnapControlRoll(0);
    rider.BumpToLeft(14, nullptr, false);
    EXPECT_FALSE(bot.ControlEnabled);
    ride.Until([&] { return bot.ControlEnabled; }, 1);
    EXPECT_TRUE(rider.IsOnClosedTube());
    EXPECT_EQ(rider.CharacterInteractionStatus(), CharInteractionStatus::Normal);
}

TEST(RivalsTest, WhoPushesARivalOffIsCreditedOnceAndOnlyForASecond) {
    const Ride ride(5);
    ride.Start();
    for (int i = 0; i < 120; ++i) ride.Frame();
    CharController &player = Ride::Player(), &pushed = *Rival(0).characterController,
                   &late = *Rival(7).characterController;
    pushed.BumpToRight(40, &player, false);
    ride.Until([&] { return !pushed.IsOnTube(); }, 1);
    for (int i = 0; i < 30; ++i) ride.Frame();
    EXPECT_EQ(player.Tally().killedAmount, 1);

    late.BumpToRight(8, &player, false);
    for (int i = 0; i < 75; ++i) ride.Frame();
    ASSERT_TRUE(late.IsOnTube());
    late.JumpFromBump();
    EXPECT_FALSE(late.IsOnTube());
    EXPECT_EQ(player.Tally().killedAmount, 1) << "more than a second ago";

    ASSERT_FALSE(Rival(0).TriggeredGameOver);
    PlayerController::Instance()->GameOver(false);
    ride.Until([] { return Rival(0).TriggeredGameOver; }, 4);  // or he would fall for ever
    SceneObject& sea = SceneObject::Create("Sea");
    sea.SetTag("gameOver");
    Rival(1).characterController->charRigidController->HandleTriggerEnter(&sea.AddComponent<BoxCollider>());
    EXPECT_TRUE(Rival(1).TriggeredGameOver);
    sea.SetTag("poolWater");
    Rival(2).characterController->ReachedLastTube();
    Rival(2).characterController->charRigidController->HandleTriggerEnter(sea.GetComponent<BoxCollider>());
    EXPECT_TRUE(Rival(2).characterController->enteredPool());
}

TEST(RivalsTest, WhomAWaterJetThrowsUpFliesBackOrIsBroughtBack) {
    constexpr float LongestFlight = 19;  // seconds: a glide from the top of the course down to the sea
    constexpr float First = 4, Last = 26, Every = 1.2f;
    int flights = 0, falls = 0;
    for (const int seed : {4, 8, 12}) {
        const Ride ride(seed);
        ride.Start();
        CharsIteractionManager::Instance()->CheckingEnabled = false;  // whom the player pushes off is lost
        const float revival = FeatureManager::Configuration().SmartBots.Config().BotsReviveDuration = 15;
        std::vector<float> takeOffs(BotManager::Instance()->Bots.size(), -1);
        int jets = 0;
        ride.Until([&] {
            const float now = RaceDeterminism::Time();
            if (now > First + Every * float(jets) && now < Last)
                Rival(size_t(jets++) % takeOffs.size()).characterController->JetStreamTriggered();
            for (size_t i = 0; i < takeOffs.size(); ++i) {
                const bool isAway = !Rival(i).characterController->IsOnTube();
                if (isAway && takeOffs[i] < 0) takeOffs[i] = now, ++flights;
                if (takeOffs[i] < 0) continue;
                const float absence = now - takeOffs[i];
                if (absence > LongestFlight + revival) throw std::runtime_error("a rival stays away");
                if (isAway) continue;
                falls += absence > revival;
                takeOffs[i] = -1;
            }
            return now > Last + LongestFlight + revival;
        });
    }
    EXPECT_GE(flights, 30);
    EXPECT_LE(falls, flights / 6) << "one in twenty forgets to steer, and decides three times in a flight";
}

TEST(RivalsTest, TheyTakeOnThePlayersSpeedButNotHisBumps) {
    const Ride ride(5, Time::FixedStep());
    ride.Start();
    CharsIteractionManager::Instance()->CheckingEnabled = false;
    ride.Until([] { return RaceDeterminism::Time() > 0.5f; });
    const auto speed = [] { return Abs(Rival(0).characterController->pathFollower->splineFollower->followSpeed); };
    const float before = speed();
    Ride::Player().SetDefaultSpeed(Ride::Player().DefaultSpeed() + 10);
    ride.Frame();
    EXPECT_NEAR(speed(), before + 10, 0.5f);

    Ride::Player().SetSpeed(-20);  // as at an obstacle
    for (int i = 0; i < 5; ++i) ride.Frame();
    EXPECT_GT(speed(), before + 5);
    for (int i = 0; i < 100; ++i) ride.Frame();
    EXPECT_LT(speed(), before) << "he rides on slowly, and they with him";
}

// Where all rivals are after forty seconds.
std::vector<Vector3> Field(float frameSeconds, bool hasObstacles) {
    const Ride ride(8, frameSeconds, 0, hasObstacles);
    ride.Start();
    std::vector<Vector3> places;
    RaceDeterminism::StepStarted().Add([&] {
        const float off = 40 * Sin(RaceDeterminism::Time()) - Ride::Player().GetCurrentRotation();
        PlayerController::Instance()->ControlPlayer({Clamp(0.3f * off, -5.0f, 5.0f), 0});
        if (!places.empty() || RaceDeterminism::Time() < 40) return;
        for (const Ref<BotController>& bot : BotManager::Instance()->Bots)
            places.push_back(bot->characterController->GetCurrentPosition());
    });
    ride.Until([&] { return !places.empty(); });
    return places;
}

TEST(RivalsTest, WhoLeadsNearTheEndStaysInSight) {
    const Ride ride(5, Time::FixedStep());
    ride.Start();
    ride.Until([] { return GameManager::Instance()->GetPlayerProgressPercent(&Ride::Player()) > 90; });
    const Ref<CharController> leader = RaceManager::Instance()->GetLeaderNotFinished();
    EXPECT_LT(leader->pathFollower->FollowerDistancePassed - Ride::Distance(), 40) << "metres ahead";
}

TEST(RivalsTest, TheSameSeedIsTheSameRace) {
    const std::vector<Vector3> field = Field(1.0f / 30, false), among = Field(1.0f / 60, true);
    EXPECT_EQ(field.size(), 8u);
    EXPECT_EQ(Field(1.0f / 144, false), field) << "at another frame rate";
    EXPECT_EQ(Field(1.0f / 60, true), among) << "among obstacles";
}

TEST(RivalsTest, TheLastRacesTellHowStrongARivalIs) {
    using History = AdaptiveRivalHistory;
    EXPECT_EQ(History::Append("0101010101", true), "1010101010");
    EXPECT_EQ(History::GetBand("11011", 5, 3), History::BandHot);
    EXPECT_EQ(History::GetBand("10100", 5, 3), History::BandNormal);
    EXPECT_EQ(History::GetBand("00000", 5, 3), History::BandCold);
    EXPECT_EQ(History::GetBand("111", 5, 3), History::BandWarmUp);
    EXPECT_EQ(History::GetStreakChaserCount("11111", 3, 1, 3), 3);
    EXPECT_EQ(History::GetStreakChaserCount("1110", 3, 1, 3), 1);
    EXPECT_EQ(History::GetStreakChaserCount("1101", 3, 1, 3), 0);
}

TEST(RivalsTest, TheirSpeedIsASumWithAFloor) {
    const Ride ride(5);
    CharController& rider = *Rival(0).characterController;
    const auto pushed = [&] { return Abs(rider.pathFollower->splineFollower->followSpeed); };
    const float own = rider.followSpeed;
    rider.SetRaceSpeed(0);
    rider.SetDifficultySpeed(0);
    rider.SetDefaultSpeed(0);
    EXPECT_EQ(rider.CurrentSpeed(), Max(5.0f, own)) << "nobody stands still";
    rider.SetDefaultSpeed(20);
    rider.SetRaceSpeed(4);
    EXPECT_EQ(pushed(), own + 24);
    rider.SetPowerTierSpeed(1, 0, 2);
    rider.SetSpeed(3);
    EXPECT_EQ(pushed(), own + 24 + 1 + 2 * 3) << "a power tier doubles what is gained";
    rider.SetSpeed(-3);
    EXPECT_EQ(pushed(), own + 24 + 1 - 3) << "but not what is lost";
    rider.StartBotSharkRide(1);
    rider.SetSpeed(0);
    EXPECT_FLOAT_EQ(pushed(), (own + 25) * 1.2f);
    rider.EndBotSharkRide();
    rider.CopySpeedWithDelta(rider, -1000);
    EXPECT_EQ(pushed(), 5);
}

TEST(RivalsTest, TheGridHasItsOrder) {
    const Ride ride(5);
    const Ref<GameManager> game = GameManager::Instance();
    const float spacing = GameManager::GetStartGridSpacing(), last = game->GetPlayerRaceStartOffset(9, 9);
    EXPECT_EQ(game->GetPlayerRaceStartOffset(1, 9), last + 8 * spacing);
    EXPECT_EQ(game->GetTotalPlayersStartOffset(), last + float(game->GetBotsCountForCurrentRace()) * spacing);

    LevelManager::Instance()->DefaultLevelGenerator->ForcedPlayerPosition = 20;
    const LogCapture log;
    EXPECT_EQ(game->GetPlayerPositionForCurrentRace(9), 9);
    EXPECT_TRUE(log.Has("ForcedPlayerPosition 20 exceeds race size (9 racers)"));

    const auto& ahead = game->FindAvailableEnemies(3, *Rival(4).characterController->pathFollower);
    ASSERT_EQ(ahead.size(), 3u);
    for (size_t i = 0; i < ahead.size(); ++i) EXPECT_EQ(ahead[i]->BotIndex, 5 + int(i)) << "the nearest first";
}

}  // namespace
