#include "game/race/rivals/SmartBotBehaviorProfile.h"

namespace flumeway {

FIELDS(SmartBotBehaviorProfile, MoveChance, AvoidObstaclesChance, AvoidPlayerChance, BumpChance, KillChance, JumpChance,
       LandChance, Accuracy, MoveSpeed, ReactionTime, CrowdingChance, AirTimeDurationBeforeRespawn,
       LandAheadOfPlayerChance)

}  // namespace flumeway
