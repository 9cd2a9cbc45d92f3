// How likely a kind of bot is to do what, from 0 to 1, and how quickly it does it.
#pragma once

#include "engine/data/DataAsset.h"
#include "game/foundation/MinMaxPair.h"

namespace flumeway {

class SmartBotBehaviorProfile : public engine::DataAsset {
    OBJECT_TYPE(SmartBotBehaviorProfile, engine::DataAsset)

public:
    float MoveChance = 0.5f;  // in the air: to drift
    float AvoidObstaclesChance = 0.5f;
    float AvoidPlayerChance = 0.5f;  // or another opponent
    float BumpChance = 0.5f;
    float KillChance = 0.5f;        // that a bump is a forced one
    float JumpChance = 0.5f;        // to steer to a jump while the player is off the slide
    float LandChance = 0.5f;        // in the air: to steer to a landing
    float Accuracy = 0.5f;          // that a bot stays off the walls while nothing draws it there
    MinMaxPair MoveSpeed;           // degrees per second
    MinMaxPair ReactionTime{1, 3};  // seconds before a decision is rolled again

    // Kept in the asset; nothing reads them.
    float CrowdingChance = 0.5f;
    float AirTimeDurationBeforeRespawn = 10;
    float LandAheadOfPlayerChance = 0.2f;
};

}  // namespace flumeway
