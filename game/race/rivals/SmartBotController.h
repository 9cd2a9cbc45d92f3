// A bot that senses what is around it and steers by a behaviour profile.
#pragma once

#include "game/race/rivals/BotController.h"

namespace flumeway {

class BotAIController;
class SimpleBehaviourTreeAIController;
class SmartBotSensors;

class SmartBotController : public BotController {
    COMPONENT_TYPE(SmartBotController, BotController)

public:
    engine::Ref<BotAIController> _simpleAIController;
    engine::Ref<SmartBotSensors> Sensors;
    float Speed = 0;          // of its steering, in degrees per second
    bool IsAccurate = false;  // it does not wander high up the walls

    void InitBot(int index, float offset, float rotation) override;
    void ActivateBotBehavior() override;  // a moment after the start, each bot at its own
    void EnableControl() override;
    void DisableControl() override;
    engine::Ref<SimpleBehaviourTreeAIController> DotsSimpleAI() const;  // none: something else decides for it

protected:
    void OnDisable() override;

private:
    engine::Routine Awake(float raceTime);
    void SetThinking(bool on);

    engine::RoutineHandle _activationSequence;
};

}  // namespace flumeway
