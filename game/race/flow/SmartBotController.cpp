/*
 * Lists a smart bot's two references as fields, each under a name that differs from its member's.
 */
#include "game/race/flow/SmartBotController.h"

#include "game/race/flow/SimpleBehaviourTreeAIController.h"
#include "game/race/flow/SmartBotSensors.h"

namespace flumeway {

FIELDS(SmartBotController, FIELD_AS(Sensors, "_sensors"), FIELD_AS(DotsSimpleAI, "_simpleAIController"))

}  // namespace flumeway
