// The seven power-ups and the shark in a race.
#include "engine/input/Input.h"
#include "engine/picture/Animator.h"
#include "engine/picture/Material.h"
#include "engine/picture/Renderer.h"
#include "engine/space/Collider.h"
#include "game/features/powerups/PowerupController.h"
#include "game/features/powerups/rider/PlayerShark.h"
#include "game/foundation/TutorialSlowMotion.h"
#include "game/race/braids/BraidSection.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/rivals/SmartBotRubberBanding.h"
#include "game/ui/loading/LoadingView.h"
#include "tests/support/CountedMemory.h"
#include "tests/support/LaneRide.h"
#include "tests/support/PowerRide.h"

#include <gtest/gtest.h>

using namespace engine;
using namespace flumeway;
using enum PowerUpType;

namespace {

PowerUpsManager& Powers() { return *PowerUpsManager::Instance(); }
bool PowerRuns() { return Powers().IsAnyBoosterEffectActive(*PlayerController::Instance()); }

// The only one left in the race, on the player's line.
CharController& LoneRivalAhead(const PowerRide& ride, float lead) {
    SmartBotRubberBanding::Instance()->Deactivate();
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots) {
        bot->characterController->SetActiveCharacter(false);
        if (bot != BotManager::Instance()->Bots[0]) bot->characterController->FreezeCharacter();
    }
    ride.Wait(1);
    BotController& bot = *BotManager::Instance()->Bots[0];
    bot.DisableControl();
    bot.characterController->ReviveCharacter(Ride::Distance() + lead, false);
    bot.characterController->SnapControlRoll(0);
    bot.characterController->SetActiveCharacter(true);
    return *bot.characterController;
}

TEST(PowerEffectsTest, EachDoesItsOwnToTheRivalAhead) {
    enum Outcome { Nothing, Bumped, Stands, ThrownOff, PassedThrough, Faster };
    const struct {
        PowerUpType type;
        float lead, slowerBy;  // of the rival: metres, metres a second
        Outcome outcome;
    } rows[] = {{None, 25, 0, Nothing},        {Freeze, 60, 0, Stands},   {RubberDuck, 25, 0, ThrownOff},
                {Shock, 25, 0, ThrownOff},     {None, 12, 8, Bumped},     {Giant, 12, 8, ThrownOff},
                {Ghost, 12, 8, PassedThrough}, {Shark, 12, 8, ThrownOff}, {Wave, 200, 0, Faster}};
    for (const auto& row : rows) {
        SCOPED_TRACE(EnumName(row.type));
        const PowerRide ride(PowerWay::Gauge);
        ride.Start();
        CharController &player = Ride::Player(), &rival = LoneRivalAhead(ride, row.lead);
        const float speed = player.CurrentSpeed();
        if (row.type != None) player.PowerUpTriggered(row.type);
        Outcome outcome = Nothing;
        int standing = 0;  // frames
        for (int step = 0; step < 125 && outcome != ThrownOff && outcome != Stands; ++step) {
            const float before = rival.pathFollower->FollowerDistancePassed;
            rival.CopySpeedWithDelta(player, -row.slowerBy);
            ride.Frame();
            const float at = rival.pathFollower->FollowerDistancePassed;
            standing = at == before ? standing + 1 : 0;
            if (!rival.IsOnTube()) outcome = ThrownOff;
            else if (standing > 25) outcome = Stands;
            else if (rival.BumperChar()) outcome = Bumped;
            else if (outcome == Nothing && at < Ride::Distance()) outcome = PassedThrough;
            else if (outcome == Nothing && player.CurrentSpeed() > speed + 15) outcome = Faster;
        }
        EXPECT_EQ(outcome, row.outcome);
        EXPECT_TRUE(player.IsOnTube());
    }
}

TEST(PowerEffectsTest, WhoIsFrozenInTheAirHangsThereUntilTheThaw) {
    const PowerRide ride(PowerWay::Gauge);
    ride.Start();
    CharController& rival = LoneRivalAhead(ride, 60);
    const auto flies = [&] {
        const Vector3 before = rival.GetCurrentPosition();
        ride.Wait(0.5f);
        return Distance(rival.GetCurrentPosition(), before) > 1;
    };
    rival.ForceControlJump();
    ride.Until([&] { return rival.TryStartAirRescueFlight(60, 20); }, 1);
    ASSERT_TRUE(flies());
    Ride::Player().PowerUpTriggered(Freeze);
    ride.Wait(0.1f);
    EXPECT_FALSE(flies());
    const float tookOff = rival.pathFollower->FollowerDistancePassed;
    ride.Until([] { return !Powers().isFreezed; });
    EXPECT_TRUE(flies());
    EXPECT_EQ(rival.pathFollower->FollowerDistancePassed, tookOff) << "he does not ride on below himself";
}

TEST(PowerEffectsTest, TheWavesWaterStaysOnTheSlide) {
    const PowerRide ride(PowerWay::Pickups);
    ride.Start();
    Ride::Player().PowerUpTriggered(Wave);
    const auto water = [] { return Ride::Player().CharVisualContainer->Parent()->Find("Wave look(Clone)"); };
    ride.Until([&] { return bool(water()); });
    EXPECT_EQ(water()->LocalScale(), Vector3::One());
    Ride::Player().ForceControlJump();
    ride.Until([&] { return water()->LocalScale() == Vector3(); }, 0.5f);
}

TEST(PowerEffectsTest, TheSharkAlsoBitesWhomThePlayerTouchesAsItComes) {
    const PowerRide ride(PowerWay::Gauge);
    ride.Start();
    CharController &player = Ride::Player(), &rival = LoneRivalAhead(ride, 12);
    const auto ridesUntil = [&](auto isReached) {
        for (int step = 0; step < 125 && !isReached(); ++step) {
            rival.SnapControlRoll(player.GetCurrentRotation());
            rival.CopySpeedWithDelta(player, rival.BumperChar() ? 0 : -8);
            ride.Frame();
        }
        return isReached();
    };
    ASSERT_TRUE(ridesUntil([&] { return bool(rival.BumperChar()); }));
    ASSERT_TRUE(rival.IsOnTube());
    player.PowerUpTriggered(Shark);
    EXPECT_TRUE(ridesUntil([&] { return !rival.IsOnTube(); }));
}

TEST(PowerEffectsTest, TheMagnetBringsCoins) {
    int coins[2] = {};
    for (const bool hasMagnet : {false, true}) {
        const PowerRide ride(PowerWay::Gauge);
        ride.Start();
        LoneRivalAhead(ride, 200);
        PlayerController::Instance()->CoinCollected.Add([&coins, hasMagnet](int count) { coins[hasMagnet] += count; });
        if (hasMagnet) Ride::Player().PowerUpTriggered(Magnet);
        for (int step = 0; step < 250; ++step, ride.Frame()) Ride::Player().SetCurrentRotation(50);
    }
    EXPECT_GE(coins[true], coins[false] + 6);
}

TEST(PowerEffectsTest, TheMagnetLaysItsCoinsOnThePlayersOwnLane) {
    int coins[2] = {};
    for (const bool hasMagnet : {false, true}) {
        const LaneRide ride;
        ride.SkipToRace(6);
        ride.StartUndisturbed();
        CharController& rider = Ride::Player();
        const auto steerTo = [&](float roll) {
            PlayerController::Instance()->ControlPlayer({Clamp(0.3f * (roll - rider.GetCurrentRotation()), -5, 5), 0});
        };
        const float split = LaneRide::Track().Braids().BraidSections()[0]->StartDistance();
        ride.Until([&] {
            const bool turns = Ride::Distance() > split - 3 && rider.pathFollower->BraidFloorSwitches() == 0;
            steerTo(turns ? -80 : 0);
            return Ride::Distance() > split + 60;
        });
        float along = 0;
        ASSERT_FALSE(rider.pathFollower->GetBraidStrandTubesAhead(3, along).empty());
        PlayerController::Instance()->CoinCollected.Add([&coins, hasMagnet](int count) { coins[hasMagnet] += count; });
        if (hasMagnet) rider.PowerUpTriggered(Magnet);
        for (int step = 0; step < 200; ++step, ride.Frame()) steerTo(0);
    }
    EXPECT_GE(coins[true], coins[false] + 6);
}

// What happens asks for some: a coin, a knock-out, a message. Between those nothing may.
TEST(PowerEffectsTest, RunningAsksForNoMemory) {
    for (const PowerUpType type : RealPowerUpTypes) {
        const PowerRide ride(PowerWay::Gauge);
        ride.Start();
        LoneRivalAhead(ride, 200);
        Ride::Player().PowerUpTriggered(type);
        ride.Wait(0.5f);
        int calm = 0, longestCalm = 0;  // frames in a row
        for (int frame = 0; frame < 100; ++frame) {
            const int64_t before = allocations;
            ride.Frame();
            calm = allocations == before ? calm + 1 : 0;
            longestCalm = Max(longestCalm, calm);
        }
        EXPECT_GE(longestCalm, 3) << EnumName(type);
    }
}

TEST(PowerEffectsTest, AtTheEndOfTheFreeContentTheGameBeginsAnew) {
    const LaneRide ride;
    ride.SkipToRace(6);
    Powers().MaxOutAllPowerUpsV2();
    GameManager::ResetGameOnFreeContentReached();
    ride.Until([] { return LevelManager::Instance()->IsLoaded() && !LoadingView::Instance()->Owner().IsActive(); });
    EXPECT_EQ(CupManager::Instance()->GetCurrentRaceNumber(), 1);
    EXPECT_TRUE(
        std::ranges::any_of(RealPowerUpTypes, [](PowerUpType type) { return Powers().IsPowerUpV2Locked(type); }));
    ride.Start();
}

// All that a power-up may change.
std::string Traces() {
    const PlayerController& player = *PlayerController::Instance();
    const CharController& rider = Ride::Player();
    std::string traces = Format(
        "scale {0:F3} height {1:F3} box {2:F3} time {3}", rider.charRigidController->Owner().LocalScale().x,
        rider.CharVisualContainer->LocalPosition().y, PlayerShark::Instance()->playerCollider->Size().x, Time::Scale());
    const std::pair<bool, const char*> flags[] = {{player.isGhost, " ghost"},
                                                  {player.isOnWave, " wave"},
                                                  {rider.SharkModeEnabled(), " shark"},
                                                  {Powers().isShieldOn, " giant"},
                                                  {Powers().isFreezed, " frost"}};
    for (const auto& [isSet, name] : flags)
        if (isSet) traces += name;
    for (const Ref<Renderer>& renderer : rider.CharVisualContainer->FindAllBelow<Renderer>(true))
        if (!renderer->materials.empty() && renderer->materials[0] &&
            renderer->materials[0]->Name().ends_with("Ghostly"))
            traces += " clear";
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots)
        if (const Ref<SceneObject> ice = bot->characterController->CharVisualContainer->FindBelow("Block");
            ice && ice->IsActiveInTree())
            traces += " ice";
    return traces;
}

TEST(PowerEffectsTest, NoneLeavesATraceHoweverItEnds) {
    const std::pair<const char*, void (*)(const Ride&)> ends[] = {
        {"death", [](const Ride&) { PlayerController::Instance()->GameOver(false); }},
        {"finish",
         [](const Ride& ride) {
             Ride::Player().ReviveCharacter(LevelManager::Instance()->GetTotalTubesLength() - 5, false);
             ride.Until([] { return Ride::Player().isFinishJump(); }, 1);
         }},
        {"leaving", [](const Ride&) { GameManager::Instance()->GameAborted(); }}};
    const float stages[] = {0, 2.4f, 3.6f};  // just taken, late in the roulette, running
    for (const PowerUpType type : RealPowerUpTypes) {
        for (size_t end = 0; end < std::size(ends); ++end) {
            const float seconds = stages[(end + size_t(type)) % std::size(stages)];
            SCOPED_TRACE(Format("{0}, ended by {1} after {2} s", EnumName(type), ends[end].first, seconds));
            const PowerRide ride(PowerWay::Pickups);
            ride.Start();
            ride.Wait(0.5f);
            const std::string before = Traces();
            Ride::Player().PowerUpTriggered(type);
            ride.Wait(seconds);
            ends[end].second(ride);
            ride.Wait(1.4f);
            EXPECT_EQ(Traces(), before);
            ride.Until([] { return !Powers().isPowerupCollected; }, 8);
        }
    }
}

TEST(PowerEffectsTest, EachRunsOutAndCanComeAgain) {
    const PowerRide ride(PowerWay::Gauge);
    PowerRide::SkipTutorial();
    ride.Start();
    LoneRivalAhead(ride, 60);
    const std::string before = Traces();
    const SceneObject& seat = *PlayerShark::Instance()->m_sharkCharAnchor;
    std::vector<float> seatHeights;
    const auto noteSeat = [&] {
        seatHeights.push_back(Ride::Player().CharVisualContainer->ToLocal(seat.Position()).y);
    };
    for (const PowerUpType type : {Shark, Shark, Giant, Giant, Wave, Wave, Ghost, Freeze}) {
        SCOPED_TRACE(EnumName(type));
        Ride::Player().ReviveCharacter(60, false);
        Ride::Player().PowerUpTriggered(type);
        ride.Wait(1.5f);
        EXPECT_NE(Traces(), before);
        if (type == Shark) noteSeat();
        ride.Until([] { return !PowerRuns(); }, 8);
        ride.Wait(1);
        EXPECT_EQ(Traces(), before);
        EXPECT_TRUE(PlayerController::Instance()->IsControlEnabled());
    }
    EXPECT_NEAR(seatHeights[1], seatHeights[0], 0.15f) << "the second shark swims as high as the first";

    Ride::Player().PowerUpTriggered(Shark);
    ride.Until([] { return PlayerShark::Instance()->IsExiting(); }, 8);
    ride.Wait(0.5f);
    Ride::Player().PowerUpTriggered(Shark);
    ride.Wait(1.5f);
    noteSeat();
    EXPECT_NEAR(seatHeights[2], seatHeights[0], 0.15f) << "so does one that comes while the last dives away";
}

TEST(PowerEffectsTest, OneThatBeginsInAJumpOrABoostLeavesTheRiderAsHeWas) {
    const auto look = [] {
        const CharController& rider = Ride::Player();
        return Format("{0}, boost {1}",
                      rider.charVisualController->humanoidController->animator->CurrentState().name.Text(),
                      rider.charRigidController->Owner().FindBelow("Water boost(Clone)")->IsActive());
    };
    const std::pair<PowerUpType, void (*)(CharController&)> rows[] = {
        {Shark, [](CharController& rider) { rider.ForceControlJump(); }},
        {Wave, [](CharController& rider) { rider.Boost(nullptr, -1, true, false, false); }}};
    const PowerRide ride(PowerWay::Gauge);
    ride.Start();
    LoneRivalAhead(ride, 200);
    const std::string before = look();
    for (const auto& [type, begin] : rows) {
        SCOPED_TRACE(EnumName(type));
        Ride::Player().ReviveCharacter(60, false);
        begin(Ride::Player());
        ride.Wait(0.3f);
        EXPECT_NE(look(), before);
        Ride::Player().PowerUpTriggered(type);
        ride.Until([] { return !PowerRuns(); }, 8);
        ride.Wait(0.5f);
        EXPECT_EQ(look(), before);
    }
}

class PickupWatch : public Component {
    COMPONENT_TYPE(PickupWatch, Component)

public:
    std::vector<std::pair<float, float>>* seen = nullptr;

protected:
    void OnPhysicsStep() override {
        const size_t count = Powers().allPowerups.size();
        if (count > std::exchange(known, count))
            seen->emplace_back(RaceDeterminism::Time(), Powers().LastPowerupDistance());
    }
    size_t known = 0;
};
FIELDS(PickupWatch)

TEST(PowerEffectsTest, PickupsAreTheSameAtAnyFrameRate) {
    std::vector<std::pair<float, float>> seen[2];  // race time, distance
    for (const int rate : {30, 144}) {
        const PowerRide ride(PowerWay::Pickups, 1.0f / float(rate));
        ride.Start();
        LoneRivalAhead(ride, 200);
        SceneObject::Create("Watch").AddComponent<PickupWatch>().seen = &seen[rate == 144];
        ride.Until([] { return RaceDeterminism::Time() > 15; });
        GameManager::SetGameStarted(false);  // as by a fall
        ride.Until([] { return RaceDeterminism::Time() > 25; });
        GameManager::SetGameStarted(true);
        ride.Until([] { return RaceDeterminism::Time() > 34; });
    }
    ASSERT_FALSE(seen[0].empty());
    EXPECT_GT(seen[0].back().first, 25) << "none came after the revival";
    EXPECT_EQ(seen[0], seen[1]);
}

void DoubleTap(const PowerRide& ride) {
    for (int tap = 0; tap < 2; ++tap) {
        Input::Press({270, 300});
        ride.Frame();
        Input::Release();
        ride.Frame();
    }
}

void LiftBothThumbsAndPutOneBack(const PowerRide& ride) {
    Input::Press({100, 300}, 1);
    Input::Press({440, 300}, 2);
    ride.Wait(0.5f);
    Input::Release(1);
    ride.Wait(0.1f);
    Input::Release(2);
    ride.Wait(0.1f);
    Input::Press({100, 300}, 1);
    ride.Wait(0.1f);
    Input::Release(1);
    ride.Wait(0.5f);
}

TEST(PowerEffectsTest, TheFirstFullGaugeHoldsTheRaceUntilTheDoubleTapOrItsEnd) {
    for (const bool isLeft : {false, true}) {
        const PowerRide ride(PowerWay::Tiers);
        ride.Start();
        ride.Until([] { return TutorialSlowMotion::IsActive(); }, 12);
        ride.Wait(2);
        EXPECT_LT(Time::Scale(), 0.1f);
        if (isLeft) GameManager::Instance()->GameAborted();
        else DoubleTap(ride);
        ride.Wait(1);
        EXPECT_EQ(Time::Scale(), 1);
        EXPECT_EQ(Ride::Player().SharkModeEnabled(), !isLeft);
        EXPECT_EQ(PowerUpView::IsGaugeFtueDone(), !isLeft);
    }
}

TEST(PowerEffectsTest, AGaugeThatWasFullAtAFallCanBeSetOffAfterTheRevival) {
    for (const PowerWay way : {PowerWay::Gauge, PowerWay::Tiers}) {
        const PowerRide ride(way);
        PowerRide::SkipTutorial();
        ride.Start();
        ride.Wait(1);
        if (way == PowerWay::Gauge) Powers().Gauge.AddPoints(1000);
        ride.Until([] { return PowerUpView::Instance()->IsAwaitingActivation(); }, 12);
        PlayerController::Instance()->GameOver(false);
        ride.Wait(2);
        GameManager::Instance()->DoRevive(true, true);
        ride.Wait(1);
        LiftBothThumbsAndPutOneBack(ride);
        EXPECT_FALSE(PowerRuns()) << "that is no double tap";
        DoubleTap(ride);
        ride.Until(PowerRuns, 3);
    }
}

TEST(PowerEffectsTest, AnUpgradedSharkComesByItselfAfterItsTutorial) {
    const PowerRide ride(PowerWay::SharkUpgrades);
    ride.Start();
    ride.Until([] { return TutorialSlowMotion::IsActive(); }, 12);
    ride.Until([] { return Ride::Player().SharkModeEnabled(); }, 6);
    ride.Until([] { return Time::Scale() == 1; }, 1);
    ride.Until([] { return !PowerRuns(); }, 6);
    EXPECT_TRUE(PowerLevelStore::Load().SharkTutorialDone);
}

TEST(PowerEffectsTest, ARivalRidesASharkForAWhile) {
    const PowerRide ride(PowerWay::Tiers);
    PowerRide::SkipTutorial();
    PowerTiersDebug::Switches().ForceBotShark = true;
    ride.Start();
    const BotSharkRide& shark = PowerTiersRuntime::Instance()->BotShark();
    ride.Until([&] { return bool(shark.Bot()); }, 10);
    const CharController& rival = *shark.Bot()->characterController;
    EXPECT_TRUE(rival.IsBotSharkRiding());
    ride.Until([&] { return !shark.Bot(); }, 4.1f);
    EXPECT_FALSE(rival.IsBotSharkRiding());
}

}  // namespace
