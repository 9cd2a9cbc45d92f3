// A bot that senses what is around it and steers by a behaviour profile.
#pragma once

#include "game/race/riders/BotController.h"

namespace flumeway {

class SimpleBehaviourTreeAIController;
class SmartBotSensors;

class SmartBotController : public BotController {
    COMPONENT_TYPE(SmartBotController, BotController)

public:
    engine::Ref<SmartBotSensors> Sensors;
    engine::Ref<SimpleBehaviourTreeAIController> DotsSimpleAI;
    float DotsSpeed = 0;           // of its steering, in degrees per second
    bool DotsIsAccurate = false;
};

}  // namespace flumeway
