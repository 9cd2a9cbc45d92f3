// A race is the same whether and however fast it is drawn, on any processor, and however many came before it.
#include "engine/core/Format.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/scene/SmoothMotion.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powerups/rider/RiderPowerUps.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/PowerRecords.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/mechanics/MovingObstacles.h"
#include "game/race/flow/mechanics/ObstacleTrampManager.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/track/TubeSceneController.h"
#include "tests/support/Ride.h"

#include <gtest/gtest.h>

#include <bit>
#include <set>

using namespace engine;
using namespace flumeway;

namespace {

constexpr int AllMechanics = 63;

struct Standing {
    Vector3 place;
    float roll = 0;
    float speed = 0;
    float charge = 0;  // of the player's shark
    bool operator==(const Standing&) const = default;
};
using Step = std::vector<Standing>;  // the player's, then those of his rivals

struct Conditions {
    float framesPerSecond = 60;
    PowerUpType power = PowerUpType::None;  // comes to the player after six seconds
    bool isDrawn = false;                   // the riders' pictures part
    bool hasSharks = false;                 // they come to the player as soon as they are charged
};

// The prepared race, from its start. The player never touches the screen.
std::vector<Step> Record(Ride& ride, float seconds, const Conditions& conditions = {}) {
    constexpr float PowerUpAfter = 6;
    std::vector<Step> steps;
    bool isOver = false, waitsForPower = conditions.power != PowerUpType::None;
    const EventToken recording = RaceDeterminism::StepStarted().Add([&] {
        if (RaceDeterminism::Time() > seconds || (!steps.empty() && !GameManager::GameStarted())) isOver = true;
        if (isOver || !GameManager::GameStarted()) return;
        if (waitsForPower && RaceDeterminism::Time() > PowerUpAfter) {
            waitsForPower = false;
            Ride::Player().GetComponent<RiderPowerUps>()->PowerUp(conditions.power);
        }
        Step& step = steps.emplace_back();
        const auto add = [&](const CharController& rider) {
            step.push_back({rider.GetCurrentPosition(), rider.currRot(), rider.CurrentSpeed()});
        };
        add(Ride::Player());
        if (const PowerTiersSession* const tiers = PowerTiersRuntime::ActiveSession())
            step.front().charge = tiers->Gauge.Charge();
        for (const Ref<BotController>& bot : BotManager::Instance()->Bots) add(*bot->characterController);
    });
    ride.Start();
    ride.frameSeconds = 1 / conditions.framesPerSecond;
    ride.Until([&] { return isOver || !GameManager::GameStarted(); });
    RaceDeterminism::StepStarted().Remove(recording);
    return steps;
}

std::vector<Step> Race(int seed, const Conditions& conditions = {}) {
    // Coins in the sky charge the shark. They are drawn from the date, so there only the race itself has other frames.
    Ride ride(seed, 1 / (conditions.hasSharks ? 60 : conditions.framesPerSecond), AllMechanics, true);
    if (conditions.hasSharks) {
        FeatureManager::Configuration().PowerUps.Config().FirstAppearance = 0;
        FeatureManager::Configuration().PowerTiers.Config().SharkAutoActivate = true;
    }
    SmoothMotion::SetShown(conditions.isDrawn);
    return Record(ride, conditions.hasSharks ? 100 : 45, conditions);
}

std::string FirstToPart(const std::vector<Step>& one, const std::vector<Step>& other) {  // empty when nobody does
    const auto [a, b] = std::ranges::mismatch(one, other);
    if (a == one.end() || b == other.end()) return one.size() == other.size() ? "" : "one race is longer";
    const size_t rider = size_t(std::ranges::mismatch(*a, *b).in1 - a->begin());
    const Standing &left = a->at(rider), &right = b->at(rider);
    const char* const what = left.roll != right.roll       ? "roll"
                             : left.speed != right.speed   ? "speed"
                             : left.charge != right.charge ? "charge"
                                                           : "place";
    return Format("rider {0} in step {1}, by its {2}", rider, a - one.begin(), what);
}

TEST(FrameRateTest, AllRidersAreTheSameToTheBitInEveryStep) {
    for (const int seed : {8, 10}) {
        const std::vector<Step> usual = Race(seed);
        ASSERT_GT(usual.size(), 1000u) << "seed " << seed;
        for (const float rate : {30.0f, 144.0f})
            EXPECT_EQ(FirstToPart(usual, Race(seed, {.framesPerSecond = rate})), "")
                << "seed " << seed << " at " << rate;
        EXPECT_EQ(FirstToPart(usual, Race(seed, {.isDrawn = true})), "") << "drawn, seed " << seed;
    }
}

TEST(FrameRateTest, PowerUpsKeepToTheRaceClock) {
    const auto check = [](int seed, Conditions conditions) {
        const std::vector<Step> usual = Race(seed, conditions);
        for (const float rate : {25.0f, 30.0f, 144.0f}) {
            conditions.framesPerSecond = rate;
            EXPECT_EQ(FirstToPart(usual, Race(seed, conditions)), "")
                << (conditions.hasSharks ? "sharks" : EnumName(conditions.power)) << " at " << rate;
        }
    };
    for (const PowerUpType power : RealPowerUpTypes) check(8, {.power = power});
    check(3, {.hasSharks = true});  // to the pool
}

// What is meant to go on from race to race begins anew here: the turns of some obstacles, the date that the sky routes are
// drawn from, and the help in a player's very first race.
void HoldWhatGoesOn() {
    ObstacleTrampManager& obstacles = *ObstacleTrampManager::Instance();
    obstacles.ClosedTubeObstacles.resize(1);
    while (obstacles.MovingObstacleConfig->GetRotationDirection() != 1) {}
    FeatureManager::Configuration().FlyingCollectibles.Config().IsEnabled = false;
    RaceSettings races = DataManager::GetRaceSettings();
    races.RaceNum = 1;
    DataManager::SetRaceSettings(races);
}

// Of each rider, how his picture leans on his body, and which effects are on.
using Looks = std::vector<std::pair<int, std::set<std::string>>>;
Looks LooksOfAll() {
    Looks looks;
    for (const Ref<CharController>& rider : RaceManager::Instance()->RacingCharacters()) {
        auto& [degrees, effects] = looks.emplace_back();
        degrees = RoundToInt(rider->CharVisualContainer->LocalEuler().x);
        for (const Ref<ParticleSystem>& effect : rider->charRigidContainer->FindAllBelow<ParticleSystem>())
            effects.insert(effect->Owner().Name());
    }
    return looks;
}

void Wait(const Ride& ride, float seconds) {
    const float end = RaceDeterminism::Time() + seconds;
    ride.Until([=] { return RaceDeterminism::Time() > end; });
}

void UseEverythingThenFall(const Ride& ride) {
    for (const PowerUpType power : RealPowerUpTypes) {
        Ride::Player().GetComponent<RiderPowerUps>()->PowerUp(power);
        Wait(ride, 1);
    }
    PlayerController::Instance()->GameOver(false);
    GameManager::Instance()->DoRevive(true, true);
}

// Half of the rivals sit there with the player. The others are far behind, and boosted.
void EndInPool(const Ride& ride) {
    const std::vector<Ref<BotController>>& bots = BotManager::Instance()->Bots;
    const float track = Ride::Player().pathFollower->SequenceTotalLength();
    for (size_t i = 0; i < bots.size(); ++i)
        bots[i]->characterController->SetFollowOffset(i % 2 == 0 ? track - 70 : 100);
    Wait(ride, 5);
    ride.ToPool();
    Wait(ride, 4);
    for (const Ref<BotController>& bot : bots) bot->characterController->Boost(nullptr, 100, true, false, false);
    EliminationRaceManager::TransitionToMainMenu();
    ride.Until(&Ride::IsReady);
}

TEST(LaterRaceTest, NothingIsLeftOfTheRacesBefore) {
    Ride ride(8, 1.0f / 60, AllMechanics, true);
    Looks looks;  // in the first race
    EventBus::OnRaceSettled.Add(&HoldWhatGoesOn);
    EventBus::OnRaceStart.Add([&] {
        if (looks.empty()) looks = LooksOfAll();
        else EXPECT_EQ(LooksOfAll(), looks);
    });
    GameManager::Instance()->OpenMenu();
    ride.Until(&Ride::IsReady);
    const std::vector<Step> first = Record(ride, 30);
    const std::vector<Ref<BotController>> rivals = BotManager::Instance()->Bots;
    UseEverythingThenFall(ride);
    EndInPool(ride);

    GameManager::Instance()->WorldEnvironmentsReady();  // as where a cup brings another world
    ride.Start();
    EndInPool(ride);
    EXPECT_EQ(FirstToPart(first, Record(ride, 30)), "");
    EXPECT_TRUE(BotManager::Instance()->Bots == rivals) << "it decides who comes first where two arrive in one step";
}

void Mix(uint64_t& sum, std::initializer_list<float> values) {
    for (const float value : values) sum = (sum ^ std::bit_cast<uint32_t>(value)) * 1099511628211u;
}

// After tuning tracks or riding on purpose, store the new sums, and see them hold under `./test arm64` too.
TEST(ProcessorTest, ATrackAndARaceGiveTheStoredSums) {
    constexpr int Seed = 8;
    uint64_t track = 0, race = 0;
    {
        const Ride ride(Seed, 1.0f / 60, AllMechanics, true);
        for (const Ref<TubeSceneController>& tube : LevelManager::Instance()->Tubes())
            for (const SplineSample& sample : tube->splineComputer->Curve().Samples())
                Mix(track, {sample.position.x, sample.position.y, sample.position.z, sample.up.x, sample.up.z});
    }
    for (const Step& step : Race(Seed)) {
        uint64_t sum = 0;
        for (const Standing& rider : step)
            Mix(sum, {rider.place.x, rider.place.y, rider.place.z, rider.roll, rider.speed});
        race = (race ^ sum) * 1099511628211u;
    }
    EXPECT_EQ(track, 8139742168743486231u);
    EXPECT_EQ(race, 8800426403839644558u);
}

}  // namespace
