// How a bot decides where to steer: a pure function of its brain, of what it senses, and of its own stream of chance,
// so that a race repeats the same decisions. Angles are degrees around the slide, positive to the right.
#pragma once

#include "engine/core/Maths.h"

#include <cstdint>

namespace flumeway {

enum class BotObstacleSide : uint8_t { None, Left, Center, Right, LeftRight };

struct BotProfile {  // chances from 0 to 1
    float MoveChance = 0, AvoidObstaclesChance = 0, AvoidPlayerChance = 0, BumpChance = 0, KillChance = 0,
          JumpChance = 0, LandChance = 0;
    engine::Vector2 ReactionTime;  // the two ends of a range in seconds
};

// A decision that holds for one reaction time.
struct BotGate {
    bool Result = false;
    float Next = 0;  // race time from which it is rolled again
};

struct BotBrain {
    BotProfile Profile;
    float Speed = 0;  // degrees per second
    bool Accurate = false;
    BotGate Bump, Kill, AvoidPlayer, AvoidObstacles, Jump, Land, MoveInAir;
    int MoveDirection = 0;  // -1 left, 0 to the centre, 1 right
    float MoveSpeedMultiplier = 1;
    float MoveNext = 0;
    int AirDirection = 0;
    float AirNext = 0;
};

struct BotSenses {
    BotObstacleSide ObstacleSide = BotObstacleSide::None;
    bool Obstacle = false, Opponent = false, HasOpponentRotation = false, Jump = false, Land = false;
    float OpponentRotation = 0;
    engine::Vector3 JumpPoint, LandPoint;
};

struct BotBrainInput {
    float Interval = 0;  // seconds until the next evaluation
    float Time = 0;      // of the race
    float Rotation = 0;  // of the bot, -180 to 180
    bool OnTube = false, PlayerOffTube = false, FtueRace = false;
    engine::Vector3 Position;
    engine::Quaternion Rotation3D;
    BotSenses Senses;
    uint32_t Random = 1;  // state of the bot's stream: each draw moves it on
};

struct BotSteer {
    bool Steer = false;  // when not, the bot goes straight on
    float Rotation = 0;  // the new one
    float Delta = 0;
};

class BotBrainLogic {
public:
    static BotSteer Evaluate(BotBrain& brain, BotBrainInput& input);
};

}  // namespace flumeway
