#include "game/race/flow/SmartBotBehaviorProfile.h"

namespace flumeway {

FIELDS(SmartBotBehaviorProfile, MoveChance, AvoidObstaclesChance, AvoidPlayerChance, BumpChance, KillChance, JumpChance, LandChance,
       ReactionTime)

}  // namespace flumeway
