/*
 * Lists the ten tuning values of a smart bot's behaviour profile as its fields.
 */
#include "game/race/flow/SmartBotBehaviorProfile.h"

namespace flumeway {

FIELDS(SmartBotBehaviorProfile, MoveChance, AvoidObstaclesChance, AvoidPlayerChance, BumpChance, KillChance, JumpChance,
       LandChance, Accuracy, MoveSpeed, ReactionTime)

}  // namespace flumeway
