// A race is the same whether and however fast it is drawn, and on any processor.
#include "engine/core/Format.h"
#include "engine/scene/SmoothMotion.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powerups/rider/RiderPowerUps.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/PowerRecords.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/track/TubeSceneController.h"
#include "tests/support/Ride.h"

#include <gtest/gtest.h>

#include <bit>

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

// The player never touches the screen.
std::vector<Step> Race(int seed, const Conditions& conditions = {}) {
    constexpr float PowerUpAfter = 6;
    const float seconds = conditions.hasSharks ? 100 : 45, frameSeconds = 1 / conditions.framesPerSecond;
    // Coins in the sky charge the shark. They are drawn from the date, so there only the race itself has other frames.
    Ride ride(seed, conditions.hasSharks ? 1.0f / 60 : frameSeconds, AllMechanics, true);
    if (conditions.hasSharks) {
        FeatureManager::Configuration().PowerUps.Config().FirstAppearance = 0;
        FeatureManager::Configuration().PowerTiers.Config().SharkAutoActivate = true;
    }
    SmoothMotion::SetShown(conditions.isDrawn);
    std::vector<Step> steps;
    bool isOver = false, waitsForPower = conditions.power != PowerUpType::None;
    RaceDeterminism::StepStarted().Add([&] {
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
    ride.frameSeconds = frameSeconds;
    ride.Until([&] { return isOver || !GameManager::GameStarted(); });
    return steps;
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
