// When, and how often, a smart bot makes up its mind. The race world does the thinking (see DotsBotBrains).
#pragma once

#include "game/race/rivals/BotAIController.h"

namespace flumeway {

class SimpleBehaviourTreeAIController : public BotAIController {
    COMPONENT_TYPE(SimpleBehaviourTreeAIController, BotAIController)

public:
    float _fallbackLowDetailWaitTime = 0.2f;  // where the remote configuration has none

    void Init(SmartBotController& controller) override;
    void EnableBehavior() override { DotsIsEnabled = true; }
    void DisableBehavior() override { DotsIsEnabled = false; }

    bool DotsLoopActive = false;             // the bot takes part in the race
    bool DotsIsEnabled = false;              // it may steer
    float DotsLowDetailWaitTime = 0.2f;      // seconds between decisions of a far, unseen bot
    virtual bool DotsUseHighDetail() const;  // it decides in every step

protected:
    void OnCreate() override;
    void OnDisable() override { DotsLoopActive = false; }

private:
    void OnCountDownStart() { DotsLoopActive = Owner().IsActiveInTree(); }

    engine::Ref<SmartBotController> _botController;
};

}  // namespace flumeway
