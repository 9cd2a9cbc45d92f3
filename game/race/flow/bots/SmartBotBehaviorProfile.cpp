/*
 * Lists the chances, accuracy, speed and reaction time of a bot's profile as fields.
 */
#include "game/race/flow/bots/SmartBotBehaviorProfile.h"

namespace flumeway {

FIELDS(SmartBotBehaviorProfile, MoveChance, AvoidObstaclesChance, AvoidPlayerChance, BumpChance, KillChance, JumpChance,
       LandChance, Accuracy, MoveSpeed, ReactionTime)

}  // namespace flumeway
