// A race is the same whether and however fast it is drawn, and on any processor.
#include "engine/scene/SmoothMotion.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/PresentationRecords.h"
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

void Mix(uint64_t& sum, uint64_t bits) { sum = (sum ^ bits) * 1099511628211u; }
void Mix(uint64_t& sum, std::initializer_list<float> values) {
    for (const float value : values) Mix(sum, std::bit_cast<uint32_t>(value));
}

// For each step, a checksum over every rider's place, roll and speed. The player never touches the screen.
std::vector<uint64_t> Checksums(int seed, float framesPerSecond, bool isDrawn = false) {
    constexpr float Seconds = 45;
    const Ride ride(seed, 1 / framesPerSecond, AllMechanics, true);
    FeatureManager::Configuration().NewVFX.Config().HasNewKoOnScreen = false;  // that show holds its rival once a frame
    SmoothMotion::SetShown(isDrawn);
    std::vector<uint64_t> sums;
    bool isOver = false;
    RaceDeterminism::StepStarted().Add([&] {
        if (RaceDeterminism::Time() > Seconds || (!sums.empty() && !GameManager::GameStarted())) isOver = true;
        if (isOver || !GameManager::GameStarted()) return;
        uint64_t sum = 0;
        const auto add = [&](const CharController& rider) {
            const Vector3 place = rider.GetCurrentPosition();
            Mix(sum, {place.x, place.y, place.z, rider.currRot, rider.CurrentSpeed()});
        };
        add(Ride::Player());
        for (const Ref<BotController>& bot : BotManager::Instance()->Bots) add(*bot->characterController);
        sums.push_back(sum);
    });
    ride.Start();
    ride.Until([&] { return isOver || !GameManager::GameStarted(); });
    return sums;
}

TEST(FrameRateTest, AllRidersAreTheSameToTheBitInEveryStep) {
    for (const int seed : {8, 10}) {
        const std::vector<uint64_t> usual = Checksums(seed, 60);
        ASSERT_GT(usual.size(), 1000u) << "seed " << seed;
        for (const float rate : {30.0f, 144.0f}) {
            const std::vector<uint64_t> other = Checksums(seed, rate);
            const size_t equal = size_t(std::ranges::mismatch(usual, other).in1 - usual.begin());
            EXPECT_EQ(equal, usual.size()) << "steps, with seed " << seed << " at " << rate << " frames a second";
        }
        EXPECT_EQ(Checksums(seed, 60, true), usual) << "riders whose pictures part, with seed " << seed;
    }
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
    for (const uint64_t step : Checksums(Seed, 60)) Mix(race, step);
    EXPECT_EQ(track, 10487259960036549853u);
    EXPECT_EQ(race, 850724786260122641u);
}

}  // namespace
