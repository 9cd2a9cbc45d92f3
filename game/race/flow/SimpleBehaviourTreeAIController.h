// When, and how often, a smart bot makes up its mind.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class SimpleBehaviourTreeAIController : public engine::Component {
    COMPONENT_TYPE(SimpleBehaviourTreeAIController, engine::Component)

public:
    bool DotsLoopActive = false;          // the bot takes part in the race
    bool DotsIsEnabled = false;           // it may steer
    float DotsLowDetailWaitTime = 0.2f;   // seconds between decisions of a far, unseen bot
    virtual bool DotsUseHighDetail() const;  // it decides in every step
};

}  // namespace flumeway
