// What bots decide from what they sense.
#include "game/race/rivals/BotBrain.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;

namespace {

constexpr float Always = 1, Never = -1;  // a chance of 0 still passes when the draw is exactly 0

struct Case {
    const char* what;
    std::function<void(BotBrain&, BotBrainInput&)> given;
    std::optional<float> rotation;  // none: no steer
};

TEST(BotBrainTest, SteersByWhatItSenses) {
    const auto opponentAt = [](float rotation) {
        return [=](BotBrain&, BotBrainInput& input) {
            input.Senses.Opponent = input.Senses.HasOpponentRotation = true;
            input.Senses.OpponentRotation = rotation;
        };
    };
    const auto with = [](auto first, auto then) {
        return [=](BotBrain& brain, BotBrainInput& input) { first(brain, input), then(brain, input); };
    };
    const auto bump = [](BotBrain& brain, BotBrainInput&) { brain.Profile.BumpChance = Always; };
    const auto avoid = [](BotBrain& brain, BotBrainInput&) { brain.Profile.AvoidPlayerChance = Always; };
    const auto obstacle = [](BotObstacleSide side, float rotation) {
        return [=](BotBrain& brain, BotBrainInput& input) {
            brain.Profile.AvoidObstaclesChance = Always;
            input.Senses.Obstacle = true;
            input.Senses.ObstacleSide = side;
            input.Rotation = rotation;
        };
    };
    const auto landing = [](Vector3 point) {
        return [=](BotBrain& brain, BotBrainInput& input) {
            brain.Profile.LandChance = Always;
            input.OnTube = false;
            input.Senses.Land = true;
            input.Senses.LandPoint = point;
        };
    };
    // Speed 100 for a tenth of a second: a move at full speed turns by 10 degrees.
    const Case cases[] = {
        {"bumps to the right", with(opponentAt(30), bump), 10},
        {"never to the left", with(opponentAt(-30), bump), std::nullopt},
        {"nor too far away", with(opponentAt(80), bump), std::nullopt},
        {"does not bump new players",
         with(with(opponentAt(30), bump),
              [](BotBrain& brain, BotBrainInput& input) {
                  input.FtueRace = true;
                  brain.Profile.AvoidPlayerChance = Always;
              }),
         -10},
        {"leaves an opponent on the right", with(opponentAt(20), avoid), -10},
        {"leaves an opponent on the left", with(opponentAt(-20), avoid), 10},
        {"passes an obstacle on the left", obstacle(BotObstacleSide::Left, 0), 50},
        {"passes one in the middle on its own side", obstacle(BotObstacleSide::Center, -5), -50},
        {"goes between two", obstacle(BotObstacleSide::LeftRight, 20), 10},
        {"stays on the slide", obstacle(BotObstacleSide::Left, 48), 50},
        {"turns towards a landing", landing({-5, -3, 5}), -10},
        {"not when it heads there", landing({0.1f, -3, 5}), std::nullopt},
        {"nor when it is behind", landing({5, 0, -5}), std::nullopt},
        {"nor when it is there", landing({0.6f, -9, 0.6f}), std::nullopt},
    };
    for (const Case& c : cases) {
        BotBrain brain{.Profile = {Never, Never, Never, Never, Never, Never, Never, {1, 1}}, .Speed = 100};
        BotBrainInput input{.Interval = 0.1f, .OnTube = true, .Random = 12345};
        c.given(brain, input);
        const BotSteer steer = BotBrainLogic::Evaluate(brain, input);
        EXPECT_EQ(steer.Steer, c.rotation.has_value()) << c.what;
        EXPECT_NEAR(steer.Rotation, c.rotation.value_or(0), 1e-4f) << c.what;
    }
}

TEST(BotBrainTest, KeepsADecisionForItsReactionTime) {
    BotBrain brain{.Profile = {.BumpChance = 0.5f, .ReactionTime = {1, 1}}, .Speed = 100};
    BotBrainInput input{.Interval = 0.02f, .OnTube = true, .Random = 99};
    input.Senses.Opponent = true;
    int changes = 0;
    bool last = false;
    for (int step = 0; step < 50 * 60; ++step) {
        input.Time = float(step) * 0.02f;
        BotBrainLogic::Evaluate(brain, input);
        changes += brain.Bump.Result != std::exchange(last, brain.Bump.Result);
    }
    EXPECT_GT(changes, 10);
    EXPECT_LT(changes, 60) << "at most one change in a second";
}

TEST(BotBrainTest, WandersWithinTheSlideAndRepeatsFromTheSameChance) {
    std::vector<float> first;
    for (int run = 0; run < 2; ++run) {
        BotBrain brain{.Speed = 60};
        BotBrainInput input{.Interval = 0.02f, .OnTube = true, .Random = 7};
        std::vector<float> way;
        for (int step = 0; step < 3000; ++step) {
            input.Time = float(step) * 0.02f;
            const BotSteer steer = BotBrainLogic::Evaluate(brain, input);
            if (steer.Steer) input.Rotation = steer.Rotation;
            way.push_back(input.Rotation);
        }
        const auto [low, high] = std::minmax_element(way.begin(), way.end());
        EXPECT_GT(*high - *low, 40);
        EXPECT_LE(Max(*high, -*low), 45) << "it turns round before the edge";
        if (run == 0) first = way;
        EXPECT_EQ(way, first);
    }
}

}  // namespace
