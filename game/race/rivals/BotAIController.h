// What decides for a smart bot, and can be switched off.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class SmartBotController;

class BotAIController : public engine::Component {
    COMPONENT_TYPE(BotAIController, engine::Component)

public:
    virtual void Init(SmartBotController& controller) = 0;  // before each race; leaves it switched off
    virtual void EnableBehavior() = 0;
    virtual void DisableBehavior() = 0;
};

}  // namespace flumeway
